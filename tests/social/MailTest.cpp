/*
 * Reads letters from server replies and then uses the mailbox as a player would: scrolling for
 * older pages, taking gifts, removing letters and meeting failures. The first two tests need no
 * server, only a World. Mailbox puts letters into the server's account before the screen is
 * opened, then compares the rows with that account. Its box pointer is set by open(), so letters()
 * and toEnd() may be called only after it.
 */
#include "game/features/social/MailRequests.h"
#include "game/features/social/MessageBoxController.h"
#include "game/features/social/UI_MailIconNode.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Tuto_Data.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"
#include "tests/social/SocialTest.h"

#include <gtest/gtest.h>

TEST(Letters, WhatCannotBeReadIsLeftOut) {
    World world;
    auto letter = [](int id, Value type, Value extra) {
        // The time falls as the number rises, 999 for letter 1 and 996 for letter 4, so a list in
        // rising numbers runs from new to old, as a page does.
        return Value{{"user_message_id", id}, {"type", type},   {"status", "unclaim"},
                     {"title", "T"},          {"content", "C"}, {"extra", extra},
                     {"valid_to", nullptr},   {"read", 2},      {"message_ts", 1000 - id}};
    };
    Dict reply{{"i",
                {{"ml",
                  {letter(1, "gift", R"({"reward": {"coin": 5}})"), letter(2, 9, nullptr), letter(3, 1, "{}"),
                   letter(4, "Party", nullptr)}}}}};
    auto request = ActionGetMessageList({7, (1LL << 32) + 5});
    // The time goes out in 32 bits, so 2^32 + 5 is sent as 5.
    EXPECT_EQ(request.fields.at("i"), R"({"ml":{"last_user_message_id":7,"last_message_ts":5,"limit":10}})");
    auto page = request.parse(reply);
    ASSERT_EQ(page.letters.size(), 2u);
    EXPECT_EQ(page.letters[0].reward->TryGetCoin(), 5);
    EXPECT_TRUE(page.letters[0].canBeTaken());
    // A 2 in "read" means unread.
    EXPECT_FALSE(page.letters[0].read);
    EXPECT_TRUE(page.letters[1].ContainReward() && !page.letters[1].reward);
    // Letter 4 was left out and still marks the end of the page, with its time 1000 - 4 = 996.
    // Counting from the last readable one would bring letter 4 again.
    EXPECT_EQ(page.end.last_user_message_id, 4) << "the next page follows the last one received";
    EXPECT_EQ(page.end.last_message_ts, 996);
    EXPECT_TRUE(page.end.more);
    EXPECT_FALSE(request.parse({}).end.more);
    // Two entries without number and time: there is nothing from which a next page could start.
    Dict damaged{{"i", {{"ml", {{{"title", "T"}}, {{"title", "T"}}}}}}};
    EXPECT_FALSE(request.parse(damaged).end.more) << "or the same page would be asked for without end";
}

TEST(Letters, TheirAge) {
    World world;
    // Minutes and hours are rounded up, days down: 61 seconds are 2 minutes and 86399 are 24
    // hours, but one second less than two days is still 1 day.
    std::pair<int, std::string> ages[] = {{0, "0 minute"},      {59, "1 minute"},         {61, "2 minutes"},
                                          {3599, "60 minutes"}, {3600, "1 hour"},         {86399, "24 hours"},
                                          {86400, "1 day"},     {2 * 86400 - 1, "1 day"}, {2 * 86400, "2 days"}};
    // Units of our own, so the test doesn't hang on the real texts. The {0} takes the plural's
    // "s".
    for (auto [key, unit] : {std::pair("[[common_last_login_minute]]", "minute{0}"),
                             {"[[common_last_login_time]]", "hour{0}"},
                             {"[[common_last_login_date]]", "day{0}"}})
        world.service<TextStore>().set("en", key, unit);
    for (auto& [age, text] : ages) EXPECT_EQ(MessageData::getMailTimeString(age), text) << age;
}

namespace {
struct Mailbox : SocialTest {
    MessageBoxController* box = nullptr;
    void open() {
        LobbySceneController::GetInstance().open("NotificationLayer");
        world.run(2);
        box = world.at("NotificationLayer").componentBelow<MessageBoxController>();
    }
    std::vector<const MessageData*> letters() {
        std::vector<const MessageData*> shown;
        // The pointers lead into the rows and are good only while these show the same letters.
        // Whatever is needed after a letter was taken has to be copied first.
        for (auto& row : box->bGrid->object().children()) shown.push_back(&row->component<UI_MessageNode>()->message());
        return shown;
    }
    int coinsWithLetters() { // what the player has, and what still waits for him
        int coins = 0;
        change([&](Account& account) {
            coins = account.coin;
            for (auto& letter : account.mails)
                if (!letter.claimed) coins += Reward(letter.reward).TryGetCoin().value_or(0);
        });
        return coins;
    }
    // The sum to compare with. A test has to set it before agree() is called.
    int coins = 0;
    void agree() override {
        SocialTest::agree();
        EXPECT_EQ(coinsWithLetters(), coins) << "each gift once";
    }
    // Brings the list to its lower end and drags 60 further, which is what asks for the next page.
    void toEnd() {
        box->scrollView->setProgress({0, 1});
        world.drag("NotificationLayer/scrollView", {0, 60});
        world.run(1);
    }
};
using enum MessageData::MessageType;
} // namespace

TEST_F(Mailbox, TheLettersPictureIsAsLargeAsItWasDrawn) {
    auto& node = PoolHelper::Spawn<UI_MailIconNode>(PoolType::UI, "UI_MailIconNode", &UIRoot::GetInstance().scene());
    // The same node is given two pictures one after the other. Its size has to follow the picture
    // and not stay at the first one's.
    node.init("nav_mail");
    auto letter = node.icon->size();
    node.init("badge");
    EXPECT_NE(node.icon->size(), letter);
}

TEST_F(Mailbox, OlderLettersComeAsThePlayerScrolls) {
    change([](Account& account) {
        for (int i = 0; i < 12; ++i) {
            // A copy and not a reference, because the insertion below can move the whole vector.
            // At least twelve letters must be there.
            auto older = account.mails[static_cast<std::size_t>(i)];
            older.id = account.newId();
            // Put before the last one, so the welcome stays at the end. It gets its new number
            // after all the others and so has the highest.
            account.mails.insert(account.mails.end() - 1, older);
        }
        account.mails.back().id = account.newId(); // the welcome stays the newest
    });
    open();
    shot("mail");
    auto first = letters().size();
    EXPECT_LE(first, 10u);
    int coins = User::current()->coin;
    // Copied now, because the row will show another letter once this one is taken.
    int id = letters()[0]->messageID; // the welcome
    press("bGrid/UI_MessageNode");
    shot("letter");
    press("MessagePopup/rightButton");
    world.run(2);
    EXPECT_GT(User::current()->coin, coins);
    world.run(3);
    for (int hero = 0; hero < 3; ++hero) {
        EXPECT_TRUE(world.shows("HeroFirstTimeAppearPopup")) << "everybody who came with the letter is presented";
        press("HeroFirstTimeAppearPopup/touchPanel");
    }
    world.run(1);
    EXPECT_FALSE(world.shows("HeroFirstTimeAppearPopup"));
    EXPECT_NE(letters()[0]->messageID, id) << "a letter that was taken leaves";

    // The condition does the scrolling: it goes to the end, then looks whether rows were added. It
    // stops at the first drag that brings nothing new.
    for (auto count = first; toEnd(), letters().size() > count;) count = letters().size();
    EXPECT_EQ(letters().size(), 20u) << "without invitations until the player knows of friends' stars";
    std::set<int> ids;
    for (auto* letter : letters()) EXPECT_TRUE(ids.insert(letter->messageID).second) << "twice";
    for (auto& row : box->bGrid->object().children()) {
        auto& beginning = *row->component<UI_MessageNode>()->msgLabel;
        EXPECT_LE(beginning.lineCount(beginning.text()), 2u) << "or it gets smaller than its neighbours";
    }
}

// Each of the two buttons acts on all letters at once, also on those that the list hasn't brought yet.
TEST_F(Mailbox, TwoTapsEmptyAFullBox) {
    change([](Account& account) {
        account.mails.clear();
        for (int i = 0; i < 500; ++i)
            account.mails.push_back({.id = account.newId(), .title = "T", .content = "C", .sent = i});
        // The numbers decide by their remainder: 0 has a coin, 1 is an invitation, 2 is a plain
        // letter without a gift.
        for (auto& mail : account.mails)
            if (mail.id % 3 == 0)
                mail.reward = {{"coin", 1}};
            else if (mail.id % 3 == 1)
                mail.type = 3; // invitations, of which a page shows one
    });
    Tuto_Data tutorial;
    // With this step done invitations are listed too, and the box has to cope with all three
    // kinds.
    tutorial.FinishTutor(Tuto_Step::Finished_STAR_EXTRACTION_GROUP);
    InfoController::GetInstance().setInstanceInfo(tutorial);
    open();
    EXPECT_LE(letters().size(), 10u);
    press("bGrid/receiveButton"); // this one leaves the list, not yet the box
    world.run(2);
    press("collectAllButton");
    world.run(2);
    shot("taken");
    change([](Account& account) {
        // Goes through all 500 in the account, most of which the list hasn't loaded.
        for (auto& mail : account.mails) EXPECT_TRUE(mail.reward.empty() || mail.claimed) << mail.id;
    });
    EXPECT_TRUE(std::ranges::any_of(letters(), &MessageData::wasTaken));
    // Keeps the address of the first row. If the second tap rebuilt the list, another object would
    // most likely stand there.
    auto& row = world.at("bGrid/UI_MessageNode");
    press("collectAllButton");
    world.run(2);
    EXPECT_EQ(&world.at("bGrid/UI_MessageNode"), &row) << "nothing to take, nothing moves";
    press("removeAllButton");
    shot("removeAll");
    press("GeneralPopup/rightButton");
    world.run(2);
    EXPECT_TRUE(letters().empty());
    shot("noMail");
    EXPECT_TRUE(world.shows("NotificationLayer/emptyLabel"));
    change([](Account& account) { EXPECT_TRUE(account.mails.empty()); });
}

TEST_F(Mailbox, LongLettersScrollAboveTheirGifts) {
    change([](Account& account) {
        Dict gift{{"coin", 1}, {"credit", 2}, {"energy", 3}, {"power", 1}, {"item", {{"1001", 1}, {"1002", 1}}}};
        // 120 letters without a space can't be wrapped between words, and the 60 words after them
        // make the text longer than its window.
        account.mails = {{.id = 1, .title = "Long", .content = std::string(120, 'a'), .reward = gift, .sent = 1}};
        for (int i = 0; i < 60; ++i) account.mails[0].content += " words";
    });
    open();
    press("bGrid/UI_MessageNode");
    shot("longLetter");
    auto& popup = world.at("MessagePopup");
    auto& text = world.at("MessagePopup/msgScrollView");
    auto gifts = areaBelow(world.at("MessagePopup/uiGrid"), popup);
    // The centre less half the height is the lower edge of the text's window, and y grows upwards.
    // That edge may touch the upper edge of the gifts but not go below it.
    EXPECT_GE(text.position().y - text.component<ScrollView>()->panel().size().y / 2, gifts->max.y);
}

TEST_F(Mailbox, FailuresLoseNothing) {
    // For the first try and its repetition, so the box opens empty with a question.
    server->next({.errorCode = "2000"});
    server->next({.errorCode = "2000"});
    open();
    world.run(6);
    EXPECT_TRUE(letters().empty());
    press("GeneralPopup/leftButton"); // not now
    toEnd();
    ASSERT_FALSE(letters().empty()) << "the next drag asks again";

    auto first = letters().size(), before = first;
    press("NotificationLayer/tabs[1]");
    server->next({.httpStatus = 500}); // the next try comes a little later
    press("NotificationLayer/tabs[0]");
    EXPECT_EQ(letters().size(), first) << "the old letters stay until the new ones are there";
    world.run(5);
    EXPECT_EQ(letters().size(), first);
    // Loads the remaining pages first, so that the refused removal below has more than one page to
    // bring back.
    do before = letters().size(), toEnd();
    while (letters().size() > before);
    press("removeAllButton");
    server->next({.errorCode = "2000"});
    server->next({.errorCode = "2000"});
    press("GeneralPopup/rightButton");
    world.run(6);
    press("GeneralPopup/okButton");
    EXPECT_EQ(letters().size(), first) << "what the server kept is back, from the first page on";
    // The list is at its first page again, and the last check counts from there.
    before = first;

    server->next({.errorCode = "2000"});
    server->next({.errorCode = "2000"});
    press("bGrid/receiveButton");
    world.run(6);
    press("GeneralPopup/leftButton");
    // Both tries were refused, so the gift is still to be had. The next tap finds an answering
    // server and the row leaves.
    EXPECT_TRUE(letters()[0]->canBeTaken());
    press("bGrid/receiveButton");
    world.run(2);
    EXPECT_EQ(letters().size(), before - 1);
}

TEST_F(Mailbox, InvitationsAndTooMuchEnergy) {
    Tuto_Data tutorial;
    tutorial.FinishTutor(Tuto_Step::Finished_STAR_EXTRACTION_GROUP);
    InfoController::GetInstance().setInstanceInfo(tutorial);
    User user = *User::current();
    // Full already, so the 5 of the letter would go above the maximum.
    user.energy = LocalSettingData::current()->maxEnergy;
    InfoController::GetInstance().setInstanceInfo(user);
    change([](Account& account) { // only these two, the newest last
        // The invitation was sent later and stands first. It has to be declined before the first
        // row's button belongs to the letter with the energy.
        account.mails = {{.id = 1, .title = "Dew", .content = "Dew", .reward = {{"energy", 5}}, .sent = 1},
                         {.id = 2, .type = 3, .title = "Dig", .content = "Dig", .sent = 2}};
    });
    open();
    ASSERT_EQ(letters().size(), 2u);
    press("bGrid/UI_MessageNode");
    shot("invitation");
    press("MessagePopup/leftButton");
    press("GeneralPopup/rightButton");
    ASSERT_EQ(letters().size(), 1u);
    press("bGrid/receiveButton");
    EXPECT_TRUE(world.shows("GeneralPopup"));
    // The player is asked first, and until he answers the letter keeps its gift.
    EXPECT_TRUE(letters()[0]->canBeTaken());
}

TEST_F(Mailbox, EveryMishap) {
    change([](Account& account) { account.bossDamage = account.bossRoundEnd = 1; }); // the giant writes, too
    // Comes before the sum is taken, so that a letter which the server writes on this request is
    // counted in it.
    ask({{"i", {{"us", List()}}}});
    coins = coinsWithLetters();
    everyMishap([this] {
        open();
        attempt("bGrid/receiveButton");
        attempt("collectAllButton");
        attempt("removeAllButton");
        attempt("GeneralPopup/rightButton");
    });
}
