// Replies that something on their way has damaged
#include "ContentFixture.h"

#include "game/model/ResponseParserHelper.h"

// Takes one real reply, spoils copies of it and feeds them to the decoder and the parser. Anything
// thrown but std::invalid_argument leaves the loop and fails the test.
TEST_F(ContentTest, DamagedRepliesDoNoHarm) {
    ASSERT_TRUE(download(tables));
    auto settings = std::make_shared<LocalSettingData>();
    settings->setupLocalSettingData();
    Dict wanted;
    for (auto* name :
         {"us", "ui", "uh", "ut", "ug", "uf", "uc", "se", "un", "uu", "ub", "pr", "usb", "mp", "tp", "tb", "ts", "sp"})
        wanted[name] = List();
    const std::string whole = encodeMessagePack(ask({{"i", wanted}}));
    ASSERT_GT(whole.size(), 1000u);

    auto shown = setLogSink([](LogLevel, std::string_view) {}); // thousands of complaints
    Random random(5);
    int readable = 0;
    for (int i = 0; i < 10000; ++i) {
        std::string damaged = whole;
        // The count runs down to 0 inclusive, so a draw of 2 overwrites three bytes and a draw of
        // 0 still overwrites one.
        for (int changes = random.below(3); changes >= 0; --changes)
            damaged[static_cast<std::size_t>(random.below(static_cast<int>(whole.size())))] =
                static_cast<char>(random.below(256));
        if (i % 4 == 0) damaged.resize(static_cast<std::size_t>(random.below(static_cast<int>(whole.size()))));
        try {
            Value reply = decodeMessagePack(damaged);
            ++readable;
            auto* sections = reply.is_object() ? reply.get_object().if_contains("i") : nullptr;
            // Every tenth reply that decodes goes on to the parser, provided that its i section is
            // still an object.
            if (sections && sections->is_object() && readable % 10 == 0)
                ResponseParserHelper::handleLoginUserData(sections->get_object(), settings);
        } catch (const std::invalid_argument&) { // what the connection takes for a failed request
        }
    }
    setLogSink(std::move(shown));
    EXPECT_GT(readable, 500);
    // The parser has been working on these same settings with damaged data, and must still accept
    // a whole reply with them.
    EXPECT_TRUE(ResponseParserHelper::handleLoginUserData(ask({{"i", wanted}}).at("i").as_object(), settings));
}
