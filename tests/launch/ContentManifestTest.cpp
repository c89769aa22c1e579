/*
 * Checks how planContent() turns a server's reply and the content already on a device into files
 * to fetch, files to delete and values to store. Small builders make replies whose hashes are one
 * digit repeated, so that changes() can boil a plan down to a short string such as "+b-7-b". A
 * table of cases compares these strings; further tests cover a reply without lists, lists that
 * can't be used and replies damaged at random. The tests hand over plain data and look at the plan
 * that comes back.
 */
#include "game/launch/ContentManifest.h"

#include "engine/base/Log.h"

#include <boost/json/serialize.hpp>
#include <gtest/gtest.h>

#include <random>

namespace {
using Kind = DownloadController::FileType;

// Passes for a hash in the lists, and can be told from the others by its first character, the one
// part of a name that changes() keeps. Two entries of one list therefore need different digits.
std::string hash(char digit) {
    return std::string(40, digit);
}
// The key depends on the kind of list: "table_name", "language" or "bid". The default size of 10
// counts in the sum for unzipFileSize below.
Dict entry(std::string_view key, std::string_view name, char digit, std::int64_t size = 10) {
    return {{key, name}, {"hash", hash(digit)}, {"size", size}};
}
Dict list(List entries) {
    return {{"url", "http://host/"}, {"list", std::move(entries)}};
}
// The versions are the same in each reply. "d2" has to come back as data_ver, and "t2" decides
// whether the texts on the device are of the version that the server has.
Dict replyWith(Dict sections) {
    return {{"ver", {{"data", "d2"}, {"text", "t2"}, {"asset", "a2"}, {"sound", "s2"}}}, {"i", std::move(sections)}};
}

const Dict tables = list({entry("table_name", "tbl_hero", 'a'), entry("table_name", "tbl_map", 'b')});
const Dict texts = list({entry("language", "en", 'c'), entry("language", "fr", 'd')});
const Dict bundles =
    list({entry("bid", "figures", 'e', 70), entry("bid", "hero_portraits", 'f'), entry("bid", "bgm_1", '1', 30)});

// Names of the files as "+x" for those to be fetched (with "!" if they are archives) and "-x" for those to be deleted
std::string changes(const ContentPlan& plan) {
    std::string text;
    for (auto& file : plan.dlFiles) text += (file.compressed ? "!+" : "+") + file.filename.substr(0, 1);
    for (auto& [kind, name] : plan.strays) text += "-" + name.substr(0, 1);
    return text;
}

// The language is why of the two texts only 'c' is fetched and 'd' is not. Without folders the
// device counts as empty.
StoredContent device(Dict values = {}) {
    StoredContent stored;
    stored.language = "en";
    stored.values = std::move(values);
    return stored;
}
} // namespace

TEST(ContentManifest, KeepsWhatIsGoodFetchesWhatIsMissingAndDeletesTheRest) {
    auto withPackages = bundles;
    withPackages["tfp"] = entry("bid", "tutorial_package", '8', 40);
    withPackages["ntfp"] = entry("bid", "main_package", '9', 60);
    // The flag beside a hash tells whether the file is intact. With b false the plan is "+b-7-b":
    // b is fetched anew and its damaged file deleted, and 7 goes because no list names it.
    auto data = [](bool a, bool b) {
        return std::map<Kind, StoredContent::Folder>{
            {Kind::DBFile, {{hash('a'), a}, {hash('b'), b}, {hash('7'), true}}}};
    };
    auto assets = [](std::string names) {
        StoredContent::Folder folder;
        for (char name : names) folder[hash(name)] = true;
        return std::map<Kind, StoredContent::Folder>{{Kind::Asset_Bundle, folder}};
    };
    auto words = std::map<Kind, StoredContent::Folder>{{Kind::ZIP, {{hash('c'), true}, {hash('d'), true}}}};
    // The folders are what the device has before the plan is made. The members from tutorial on
    // have defaults, so that a case spells out only what it is about; as they are set by position,
    // a new member belongs at the end.
    struct {
        const char* what;
        Dict sections;
        std::map<Kind, StoredContent::Folder> folders;
        std::string changes;
        bool tutorial = false, downloadedNtfp = false;
        std::string unpacked, textVersion;
    } cases[] = {
        {"an empty device", {{"dh", tables}, {"th", texts}, {"ah", bundles}}, {}, "+a+b+c+e+1"},
        {"tables, one damaged, one stray", {{"dh", tables}}, data(true, false), "+b-7-b"},
        {"strays stay during the tutorial", {{"dh", tables}}, data(true, true), "", true},
        {"new texts: other languages go", {{"th", texts}}, words, "-d"},
        {"the same texts: they stay", {{"th", texts}}, words, "", false, false, "", "t2"},
        {"a portrait that is there stays", {{"ah", bundles}}, assets("ef17"), "-7"},
        {"portraits come with the tutorial", {{"ah", bundles}}, assets("e"), "+f+1", true},
        {"the tutorial's package", {{"ah", withPackages}}, assets("7"), "!+8", true},
        {"it is unpacked", {{"ah", withPackages}}, assets("8"), "", true, false, hash('8')},
        {"it wasn't unpacked", {{"ah", withPackages}}, assets("8"), "!+8", true},
        {"the main package", {{"ah", withPackages}}, assets("87"), "!+9"},
        {"after it, bundles come one by one", {{"ah", withPackages}}, assets("98e"), "+1-8-9", false, true},
    };
    for (auto& test : cases) {
        // An empty version differs from the "t2" of the reply, so the text in another language is
        // deleted ("-d"). With "t2" stored, the same files stay.
        StoredContent stored = device({{"text_ver", test.textVersion}});
        stored.folders = test.folders;
        stored.downloadedNtfp = test.downloadedNtfp;
        // Having the archive is not enough. With 8 in the folder but not in here, the plan is
        // "!+8" once more; with 8 in both, nothing is fetched.
        stored.unpackedPackages = {test.unpacked};
        ContentPlan plan = planContent(replyWith(test.sections), stored, test.tutorial);
        EXPECT_EQ(changes(plan), test.changes) << test.what;
        EXPECT_EQ(plan.error, "") << test.what;
        EXPECT_EQ(plan.values.at("data_ver"), "d2") << test.what;
    }
    ContentPlan plan = planContent(replyWith({{"ah", withPackages}}), device(), false);
    // The three bundles take 70 + 10 + 30, hero_portraits included though it isn't fetched by
    // itself, and the tutorial's package of 40 is taken off, which leaves 70.
    EXPECT_EQ(plan.unzipFileSize, 70 + 10 + 30 - 40);
    EXPECT_EQ(plan.bundles.size(), 4u);
    EXPECT_EQ(plan.assetDataFileList, (ContentPlan::Sizes{{hash('9'), 60}}));
    EXPECT_TRUE(plan.mainPackage);
}

TEST(ContentManifest, WorksFromTheStoredListsWhenNoneIsSent) {
    ContentPlan first = planContent(replyWith({{"dh", tables}, {"th", texts}}), device(), false);
    // The only lists here are those that the first plan left in its values. The device has no
    // files, so the same three are to be fetched again.
    ContentPlan again = planContent(replyWith({}), device(first.values), false);
    EXPECT_EQ(changes(again), "+a+b+c");
    EXPECT_EQ(again.tables, first.tables);
    EXPECT_EQ(again.languages, (ContentPlan::Names{{"en", hash('c')}, {"fr", hash('d')}}));
    EXPECT_TRUE(again.bundles.empty());
}

TEST(ContentManifest, ForgetsListsThatItCantUse) {
    // Spoils the first of two entries: the members in change are replaced or added, then the one
    // named by key is removed. An empty key removes nothing; any other has to be in the entry, as
    // stable_erase() may not be given the end.
    auto broken = [](Dict change, std::string_view key) {
        Dict first = entry("table_name", "tbl_hero", 'a');
        for (auto& [name, value] : change) first[name] = value;
        if (!key.empty()) first.stable_erase(first.find(key));
        return list({first, entry("table_name", "tbl_map", 'b')});
    };
    // In turn: no entries, no url, the same hash twice, the same name twice, a path for a hash, a
    // size that is text, a negative size, no hash, and an entry that isn't an object.
    for (Dict section :
         {list({}), Dict{{"list", tables.at("list")}}, broken({{"hash", hash('b')}}, ""),
          broken({{"table_name", "tbl_map"}}, ""), broken({{"hash", "../../../etc/passwd"}}, ""),
          broken({{"size", "10"}}, ""), broken({{"size", -1}}, ""), broken({}, "hash"), list({"tbl_hero"})}) {
        ContentPlan plan = planContent(replyWith({{"dh", section}, {"th", texts}}), device(), false);
        EXPECT_FALSE(plan.error.empty()) << boost::json::serialize(section);
        EXPECT_EQ(changes(plan), "+c") << "the others are good";
        EXPECT_EQ(plan.values.at("data_ver"), "");
        EXPECT_EQ(plan.values.at("data_db_hash_list"), "");
        EXPECT_FALSE(plan.values.contains("text_ver")) << "nothing counts as up to date";
    }
}

// Nothing that a server may send harms the device: whatever is planned has a hash for its name.
TEST(ContentManifest, WithstandsDamagedReplies) {
    // The fixed seed gives the generator the same sequence in each run, so that a failure can be
    // repeated.
    std::mt19937 random(7);
    // Needs n above 0, as n - 1 would wrap round to the largest number. That is why damage() looks
    // whether a container is empty before it picks from it.
    auto below = [&](std::size_t n) { return std::uniform_int_distribution<std::size_t>(0, n - 1)(random); };
    const Value junk[] = {nullptr, -1, 1.5, true, "", "..", List{1}, Dict{{"hash", 1}}, boost::json::string(5000, 'x')};
    // Walks down one random path. At each value there is one chance in six that junk replaces it;
    // otherwise it goes on into a random member or element, and a plain value at the end stays as
    // it is. The lambda is handed to itself because it has no name to call itself by.
    auto damage = [&](auto& self, Value& value) -> void {
        if (below(6) == 0) {
            value = junk[below(std::size(junk))];
        } else if (value.is_object() && !value.get_object().empty()) {
            auto& object = value.get_object();
            auto at = object.begin() + static_cast<std::ptrdiff_t>(below(object.size()));
            // The cast gives both branches the type void, as the conditional operator needs.
            below(8) == 0 ? void(object.stable_erase(at)) : self(self, at->value());
        } else if (value.is_array() && !value.get_array().empty()) {
            self(self, value.get_array()[below(value.get_array().size())]);
        }
    };
    auto shown = setLogSink([](LogLevel, std::string_view) {}); // thousands of complaints
    const Dict good = replyWith({{"dh", tables}, {"th", texts}, {"ah", bundles}});
    for (int round = 0; round < 20000; ++round) {
        Value reply = good;
        for (std::size_t changes = 1 + below(3); changes > 0; --changes) damage(damage, reply);
        // Junk may have replaced the whole reply, and get_object() throws for what isn't an
        // object.
        if (!reply.is_object()) continue;
        ContentPlan plan = planContent(reply.get_object(), device(), round % 2);
        for (auto& file : plan.dlFiles) EXPECT_TRUE(DownloadController::isHash(file.filename));
    }
    // The sink is shared by the whole program, so the former one has to come back for the tests
    // that follow.
    setLogSink(shown);
}
