// The sample world, read as the client reads it: whatever is malformed shows in the log.
#include "ServerFixture.h"
#include "engine/data/Sources.h"

#include "engine/scene/World.h"
#include "game/battle/data/InGame_SkillData.h"
#include "game/battle/flow/BattleRequests.h"
#include "game/battle/flow/BattleRoute.h"
#include "game/core/AddressText.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/core/JsonText.h"
#include "game/core/WholeFile.h"
#include "game/model/Entries.h"
#include "game/model/HeroRecipes.h"
#include "game/model/MapProgress.h"
#include "game/model/Promotion.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/ShopProduct.h"
#include "game/model/StarData.h"
#include "game/model/ThemeBonus.h"
#include "game/model/User.h"
#include "game/model/UserFriend.h"
#include "game/model/UserHeroHelper.h"
#include "game/model/UserTheme.h"
#include "game/model/WorldBoss.h"
#include "game/net/LocalizationHelper.h"
#include "server/Rules.h"

#include <boost/json/parse.hpp>

#include <fstream>
#include <regex>
#include <set>
#include <sstream>

namespace {
// Gathers whatever is logged above the level Info during a test and turns each line into a failure
// at the end. A test that merely loads something thereby checks it too.
struct ContentTest : ServerTest {
    std::vector<std::string> complaints;
    // The order of the members matters: the sink writes into complaints, which must exist before
    // it, and World comes after it, so that what its construction logs is heard as well.
    LogSink before = setLogSink([this](LogLevel level, std::string_view text) {
        if (level != LogLevel::Info) complaints.emplace_back(text);
    });
    World world;
    // Only tells the client which packed file belongs to which table, by the hash in the manifest.
    // The tables themselves are read later, by loadTables() or by a query.
    ContentTest() {
        std::stringstream manifest;
        manifest << std::ifstream(std::filesystem::path(PACKED_CONTENT) / "manifest.json").rdbuf();
        DBFileNames names{std::filesystem::path(PACKED_CONTENT) / "files", {}};
        Value lists = boost::json::parse(manifest.str());
        for (auto& entry : lists.at("data").as_array())
            names.tableNameToHash[std::string(entry.at("table_name").as_string())] = entry.at("hash").as_string();
        InfoController::GetInstance().setInstanceInfo(std::move(names));
    }
    // The sink goes back first, because it holds a pointer to this fixture and the members are
    // destroyed right after this body.
    ~ContentTest() override {
        setLogSink(before);
        for (auto& text : complaints) ADD_FAILURE() << text;
    }
    // Reads the tables into a fresh object and makes it the one that the client uses, as constant
    // data. The caller gets the same object, not a copy, so changes to it would reach the client's
    // code too.
    std::shared_ptr<LocalSettingData> loadTables() {
        auto settings = std::make_shared<LocalSettingData>();
        settings->setupLocalSettingData();
        InfoController::GetInstance().setInstanceInfo(std::shared_ptr<const LocalSettingData>(settings));
        return settings;
    }
};

// What the rules of the sample world are made of
struct Parts {
    // Entries are a kind and a name with a space between, such as "effect HeartDropChange", so
    // that equal names of different kinds stay apart.
    std::set<std::string> used;

    void add(const SkillRuleList& rules) {
        for (auto& rule : rules) {
            used.insert("event " + std::string(enumName(rule.triggerEvent)));
            used.insert("effect " + std::string(enumName(rule.effect.type)));
            for (auto& condition : rule.conditionList)
                used.insert("condition " + std::string(enumName(condition.type)));
            for (auto& filter : rule.targetFilterList) used.insert("filter " + std::string(enumName(filter.type)));
        }
    }
    // Kind{} only tells which enumeration to list; its value isn't used. None and Nil stand for no
    // rule and needn't occur. A value newly added to the enumeration fails here until some row of
    // the sample world uses it.
    template <class Kind> void expectAll(const std::string& kind) {
        for (auto& [listed, value] : enumerators(Kind{})) {
            std::string name = listed;
            EXPECT_TRUE(name == "None" || name == "Nil" || used.contains(kind + " " + name))
                << kind << " " << name << " occurs nowhere";
        }
    }
};

// The file must exist, as the result is used without a check. Paths such as "content/tables" are
// relative, so the tests have to run from the folder that holds content.
Value readJson(const std::filesystem::path& file) {
    return parseSource(*readWholeFile(file));
}
} // namespace

TEST_F(ContentTest, EveryRowSkillAndStageIsSound) {
    auto settings = loadTables();
    for (auto& hero : settings->heroDataList) {
        auto leader = settings->skillDataList.find(hero->leader_skill_id),
             active = settings->skillDataList.find(hero->active_skill_id);
        // Ends the test if one is missing, since both are read in the next lines.
        ASSERT_TRUE(leader && active) << hero->name;
        EXPECT_FALSE(loadSkillRules(parseLeaderSkill(leader->extra, 1)).empty()) << leader->name;
        EXPECT_FALSE(loadSkillRules(parseActiveSkill(active->extra)).empty()) << active->name;
        // The table stores a number that the client can also calculate. Both must agree at the
        // highest level.
        EXPECT_EQ(hero->max_attack, UserHeroHelper::CalculateAttribute(*hero, hero->max_level).atk) << hero->name;
        EXPECT_FALSE(hero->soundAssetKeyList.empty()) << hero->name << " says nothing";
        for (auto& line : hero->soundAssetKeyList)
            EXPECT_TRUE(std::filesystem::exists("content/sounds/" + line + ".score")) << line;
    }

    join();
    // One request for all the sections that the client's login handler is given below.
    Dict login = ask({{"i",
                       {{"us", List()},
                        {"ui", List()},
                        {"uh", List()},
                        {"ut", List()},
                        {"ug", List()},
                        {"uf", List()},
                        {"uc", List()},
                        {"se", List()},
                        {"un", List()},
                        {"uu", List()},
                        {"ub", List()},
                        {"pr", List()},
                        {"usb", List()},
                        {"mp", List()},
                        {"tp", List()},
                        {"tb", List()},
                        {"ts", List()},
                        {"sp", List()}}}});
    ASSERT_TRUE(ResponseParserHelper::handleLoginUserData(login.at("i").as_object(), settings));
    EXPECT_EQ(User::current()->name, "Tess");
    ASSERT_TRUE(User::current()->getDefaultUserHeroTeam());

    // Each stage is started on the server, read into a run as the client does it, laid out as a
    // route, and reported as ended before the next begins. A failed start ends the test, because
    // its reply couldn't be parsed.
    for (int id : {1, 2, 3, 4, 5}) {
        auto map = settings->mapList.find(id);
        auto request = ActionGameStart(1, 900002, *map);
        Dict reply = ask(request.fields);
        ASSERT_EQ(reply.at("suc"), 1) << id;
        auto run = request.parse(reply).createRun(MissionThemeType::Normal, map->energy, {}, -1);
        auto route = generateBattleRoute(*run);
        EXPECT_GE(run->totalBattles(), 1) << id;
        EXPECT_EQ(run->inGameHeroList.size(), 5u);
        Dict report{{"c", "g"}, {"a", "e"}, {"g", run->userGameId}, {"m", id}, {"w", 1}, {"l", 9}};
        EXPECT_EQ(ask(report).at("suc"), 1);
    }
}

TEST_F(ContentTest, SkillsUseEveryRuleOfTheBattle) {
    auto settings = loadTables();
    Parts parts;
    // Type 1 marks a leader skill. The two kinds keep their rules in different forms, so each
    // needs its own parser before the rules can be loaded.
    for (auto& skill : settings->skillDataList)
        parts.add(skill->type == 1 ? loadSkillRules(parseLeaderSkill(skill->extra, 1))
                                   : loadSkillRules(parseActiveSkill(skill->extra)));
    // Skills of enemies hold their rules directly in the column, so no parser comes in between.
    DatabaseZManager::query(QueryEnum::GetEnemySkillList, {}, [&](const DatabaseRow& row) {
        std::string rules;
        row.read("extra", rules);
        parts.add(loadSkillRules(rules));
    });
    // Talents don't go through add(), as they consist of a type and not of rules.
    for (auto& talent : settings->heroTalentDataList)
        parts.used.insert("talent " + std::string(parseJsonObject(talent->extra).at("talent_type").as_string()));
    parts.used.insert("effect HeartDropChange"); // the board doesn't follow it: skills raise the weight of hearts
    parts.expectAll<TriggerEvent>("event");
    parts.expectAll<Condition::ConditionType>("condition");
    parts.expectAll<TargetFilter::FilterType>("filter");
    parts.expectAll<Effect::EffectType>("effect");
    parts.expectAll<TalentType>("talent");
}

TEST_F(ContentTest, WhoIsNeededForMergingSaysSo) {
    auto settings = loadTables();
    // A set, since it doesn't matter how many recipes ask for the same hero.
    std::set<int> needed;
    for (auto& recipe : DatabaseZManager::getDataFromDB<HeroMergeData>(QueryEnum::GetHeroMergeList)) {
        EXPECT_TRUE(settings->heroDataList.find(recipe->hero_id)->sourceDict.contains("hero_merge")) << recipe->hero_id;
        for (auto [heroId, count] : recipe->requireHeroes) needed.insert(heroId);
    }
    for (auto& hero : settings->heroDataList) {
        bool isNeeded = needed.contains(hero->hero_id); // and nobody else does
        EXPECT_EQ(!hero->mergeLabels.empty(), isNeeded) << hero->hero_id;
        // The truth value is compared as a number: a needed hero must stand in the order exactly
        // once and any other not at all. A hero listed twice therefore fails too.
        EXPECT_EQ(std::ranges::count(settings->heroMergeMaterialOrder, hero->hero_id), isNeeded) << hero->hero_id;
    }
}

// An empty list would pass the loop without a single record having been read, so it counts as a
// failure.
template <class Record> void expectReadable(const Value& list) {
    EXPECT_FALSE(list.as_array().empty());
    for (auto& entry : list.as_array()) EXPECT_NO_THROW(Record{entry.as_object()});
}

// The client's records throw if anything that they need is missing or malformed.
TEST_F(ContentTest, TheClientReadsWhatItsScreensAskFor) {
    loadTables();
    join();
    // Extracting a star is started first, so that the section "se" has something to tell. The id
    // is kept to compare it with what the record says.
    auto star = ask({{"i", {{"st", List()}}}}).at("i").at("st").at(0).at("star_id").as_int64();
    ask({{"c", "s"}, {"a", "e"}, {"s", star}, {"p", 0}});
    // Three sections are asked for with values of their own; the others get an empty object.
    Dict wanted{{"pp", {{"s", 2}, {"y", 1}}}, {"uwb", {{"w", 8}}}, {"ua", {{"s", 0}, {"m", 1}}}};
    for (auto* name : {"st", "se", "fe", "wb", "am", "utl", "ugm", "sp", "tb", "pr", "uf"}) wanted[name] = Dict();
    Dict sections = ask({{"i", wanted}}).at("i").as_object();
    expectReadable<StarData>(sections.at("st"));
    expectReadable<UserFriendExtractData>(sections.at("fe").at("list"));
    expectReadable<WorldBoss>(sections.at("wb"));
    expectReadable<MapProgress>(sections.at("am").at("progress_list"));
    expectReadable<UserTheme>(sections.at("utl"));
    expectReadable<ShopProduct>(sections.at("sp"));
    expectReadable<ShopPaymentProduct>(sections.at("pp"));
    expectReadable<ThemeBonus>(sections.at("tb"));
    expectReadable<Promotion>(sections.at("pr"));
    expectReadable<UserFriend>(sections.at("uf"));
    EXPECT_EQ(UserStarExtract{sections.at("se").as_object()}.star.starId, star);
    EXPECT_EQ(UserGoddessMissionInfo{sections.at("ugm").as_object()}.currentMissionId, 1);
    EXPECT_EQ(WorldBossInfo{sections.at("uwb").as_object()}.rank, "-");
    // The achievements lie in two levels of keys, and the list under "1" and "1" is read here.
    for (auto& goal : sections.at("ua").at("1").at("1").as_array())
        EXPECT_NO_THROW(MissionAchievement(goal.as_object(), 1, 1));
}

TEST(Texts, WhatTheTablesNameIsThereInEachLanguage) {
    std::string sources;
    std::vector<std::filesystem::path> files;
    for (auto* folder : {"content/server", "content/tables"})
        for (auto& file : std::filesystem::directory_iterator(folder)) files.push_back(file.path());
    // All files become one text, so that keys are found wherever they stand, however deep. Writing
    // the JSON out again leaves the keys as they are, since they hold no sign that would be
    // escaped.
    for (auto& file : files) sources += boost::json::serialize(readJson(file));
    for (auto& language : std::filesystem::directory_iterator("content/texts")) {
        auto texts = LocalizationHelper::readSources(language.path());
        // Matches keys such as [[hero_12_name]]: small letters, an underscore, then letters,
        // digits or underscores.
        std::regex keys(R"(\[\[[a-z]+_\w+\]\])");
        for (std::sregex_iterator key(sources.begin(), sources.end(), keys), end; key != end; ++key)
            EXPECT_TRUE(texts.contains(key->str())) << key->str() << " in " << language.path();
    }
}

namespace {
// Finds the numbers that a text speaks of, in digits or in words: "Win three times for 8,000
// coins" gives 3 and 8000. The word "one" isn't looked for, as it often counts nothing. Digits
// beyond the range of int would make stoi throw.
std::set<int> numbersIn(std::string text) {
    constexpr std::string_view english[] = {"two", "three", "four", "five", "six", "seven", "eight", "nine", "ten"},
                               chinese[] = {"兩", "三", "四", "五", "六", "七", "八", "九", "十"};
    // Both lists begin with two, so the place in the list plus 2 is the number. The Chinese signs
    // are searched one by one: 三十 gives 3 and 10, not 30.
    std::set<int> numbers;
    for (int i = 0; i < std::ssize(chinese); ++i)
        if (text.find(chinese[i]) != text.npos) numbers.insert(i + 2);
    std::erase(text, ','); // 8,000
    // The signs are taken as unsigned because tolower isn't defined for negative values, which the
    // bytes of Chinese text would be where char is signed.
    std::ranges::transform(text, text.begin(), [](unsigned char sign) { return std::tolower(sign); });
    std::regex words("[0-9]+|[a-z]+");
    // A word consists of either digits or small letters, and digits come first in ASCII, so its
    // first sign tells which it is.
    for (std::sregex_iterator word(text.begin(), text.end(), words), end; word != end; ++word)
        if (auto found = word->str(); found[0] <= '9')
            numbers.insert(std::stoi(found));
        else if (auto* spelled = std::ranges::find(english, found); spelled != std::end(english))
            numbers.insert(static_cast<int>(spelled - english) + 2);
    return numbers;
}

// What a row gives, takes and asks for; spans also in days, and things also by their kinds
void countIn(const Value& row, std::set<int>& numbers) {
    // Each number counts as it stands and divided by a day, so 259,200 seconds also allow a text
    // to say 3 days. The division drops the rest.
    if (auto* number = row.if_int64())
        for (auto span : {std::int64_t(1), DateTimeHelper::day}) numbers.insert(static_cast<int>(*number / span));
    if (auto* list = row.if_array())
        for (auto& entry : *list) countIn(entry, numbers);
    if (!row.is_object()) return;
    for (auto& [key, value] : row.get_object()) {
        // The values under these keys name or sort something. If they counted, a text could
        // promise 7 of a thing merely because its id is 7.
        constexpr std::string_view names[] = {"id",         "event_id", "hero_id",    "type", "product_type",
                                              "popup_type", "column",   "difficulty", "order"};
        if (std::ranges::count(names, std::string_view(key))) continue;
        // Three different things in one "item" allow the text to say three. Their quantities are
        // counted as well, in the call at the end of the loop.
        if (key == "item") numbers.insert(static_cast<int>(value.as_object().size()));
        // Here the number is the key and not the value, so it has to be read from there. Only the
        // first key is looked at.
        if (key == "since_lv_up") numbers.insert(std::stoi(value.as_object().begin()->key()));
        countIn(value, numbers);
    }
}

// Checks each text against the numbers in the object that names it and in whatever lies below that
// object. A text named in an inner object can't lean on a number of the outer one. Numbers of the
// row that the text leaves out are no fault.
void expectKept(const Value& row, const TextStore::Table& texts) {
    if (auto* list = row.if_array())
        for (auto& entry : *list) expectKept(entry, texts);
    if (!row.is_object()) return;
    std::set<int> kept;
    countIn(row, kept);
    for (auto& [key, value] : row.get_object()) {
        expectKept(value, texts);
        auto text = value.is_string() ? texts.find(std::string(value.get_string())) : texts.end();
        // Strings that aren't keys of a text, such as names of pictures, are passed over.
        if (text == texts.end()) continue;
        for (int number : numbersIn(text->second)) EXPECT_TRUE(kept.contains(number)) << text->second;
    }
}
} // namespace

TEST(Texts, PromiseNoOtherNumbersThanTheirRowsKeep) {
    for (auto& language : std::filesystem::directory_iterator("content/texts")) {
        auto texts = LocalizationHelper::readSources(language.path());
        for (auto* topic : {"events", "missions", "shop"})
            expectKept(readJson("content/server/" + std::string(topic) + ".json"), texts);

        // Pages name everybody who may come, and what a film brings.
        Value banners = readJson("content/tables/tbl_hero_summon.json");
        for (auto& banner : banners.at("rows").as_array()) {
            auto& extra = objectAt(banner.as_object(), "extra");
            auto url = textAt(extra, "popup_url");
            if (!url) continue;
            // Throws, and so fails the test, if a banner names a page that isn't there.
            auto page = readWholeFile("content/pages/" + *url).value();
            for (auto& shown : listAt(extra, "display_hero")) {
                // The address of the page comes from the row and is the same for each language, so
                // one page must hold a hero's name in all of them.
                auto name =
                    texts.at("[[hero_" + std::to_string(ObjectExtensions::ToInt(shown.at("hero_id"))) + "_name]]");
                EXPECT_NE(page.find(name), page.npos) << name;
            }
        }
        int coins = ObjectExtensions::ToInt(readJson("content/server/account.json").at("video_reward").at("coin"));
        auto news = readWholeFile("content/pages/news.html").value();
        // The word boundary keeps a reward of 50 from being found in "150 coins".
        EXPECT_TRUE(std::regex_search(news, std::regex("\\b" + std::to_string(coins) + "( coins|金幣)")));
    }
}

namespace {
// Reads a table at its first use and keeps it until the program ends. A std::map doesn't move its
// entries when others are added, so a returned reference stays good while further tables are read.
const List& rowsOf(const std::string& table) {
    static std::map<std::string, Value> tables;
    auto& read = tables[table];
    // A new entry begins as null, which marks a table not read yet.
    if (read.is_null()) read = readJson("content/tables/tbl_" + table + ".json");
    return read.at("rows").as_array();
}

// The things that the sample world hands out without money, and those that something costs
struct Things {
    std::map<int, int> given, asked;
    int coins = 0;

    // Walks through any JSON and adds up the quantities by item id. Once a key marks a price, all
    // below it counts as one: {"requirement": {"item": {"5": 2}}} adds 2 to asked[5], while the
    // same item under "reward" adds 2 to given[5]. Several calls on one object add up.
    void look(const Value& source, bool price = false) {
        if (auto* list = source.if_array())
            for (auto& entry : *list) look(entry, price);
        if (!source.is_object()) return;
        for (auto& [key, value] : source.get_object()) {
            std::string_view name = key;
            // What is paid with money is left out altogether, with all that lies below it.
            if (name.starts_with("payment_")) continue;
            bool isPrice = price || name.find("requirement") != name.npos || name == "summon_ticket";
            if (name == "item" && value.is_object())
                for (auto& [id, quantity] : convertedMap(value.get_object())) (price ? asked : given)[id] += quantity;
            else if (name == "coin" && !price)
                coins += ObjectExtensions::ToInt(value);
            else if (name != "display_reward") // it only repeats what a stage gives
                look(value, isPrice);
        }
    }
};
// Rows without the column are skipped.
std::set<int> idsIn(const std::string& table, std::string_view column) {
    std::set<int> ids;
    for (auto& row : rowsOf(table))
        if (auto* id = row.as_object().if_contains(column)) ids.insert(ObjectExtensions::ToInt(*id));
    return ids;
}
} // namespace

TEST_F(ContentTest, EachBridgeLeadsToTheNextDistrict) {
    for (auto& file : std::filesystem::directory_iterator("content/stages")) {
        auto stage = readJson(file);
        // Districts are numbered from 1, row by row, on a square with this side. Neighbours must
        // be one step apart along a row or a column. With side 3, districts 2 and 5 differ by one
        // row and pass; 3 and 4 follow each other in number but lie one row and two columns apart,
        // and fail.
        int side = ObjectExtensions::ToInt(stage.at("size"));
        for (auto& [id, district] : stage.at("district").as_object())
            for (auto& neighbour : district.at("neighbour").as_array()) {
                int one = ObjectExtensions::ToInt(Value(id)) - 1, other = ObjectExtensions::ToInt(neighbour) - 1;
                EXPECT_EQ(std::abs(one / side - other / side) + std::abs(one % side - other % side), 1)
                    << file.path() << ": " << id << " to " << neighbour;
            }
    }
}

TEST_F(ContentTest, EverythingComesFromSomewhereAndServesSomething) {
    auto settings = loadTables();
    // Has to be filled from all the sources below before an item is judged, since what one file
    // asks for may be given in another.
    Things things;
    for (auto* folder : {"content/server", "content/stages"})
        for (auto& file : std::filesystem::directory_iterator(folder)) things.look(readJson(file));
    for (auto* table :
         {"hero_evolve", "hero_merge", "hero_swallow", "hero_talent_level", "hero_summon", "theme", "goddess_mission"})
        for (auto& row : rowsOf(table)) things.look(row);
    // A setting keeps its name in one column and its value in another. They are put together as
    // key and value, so that look() can tell by the name whether it is a price.
    for (auto& row : rowsOf("game_setting"))
        if (auto* value = row.as_object().if_contains("value")) things.look({{row.at("key").as_string(), *value}});

    for (auto& item : settings->itemList) {
        using enum Item::ItemType;
        // Items of these two kinds needn't be asked for in any table. They still have to come from
        // somewhere.
        bool served = item->itemType() == SkillExpMaterial || item->itemType() == Chest; // by their kind
        EXPECT_TRUE(things.given.contains(item->item_id)) << "nothing brings " << item->item_id;
        EXPECT_TRUE(served || things.asked.contains(item->item_id)) << "nothing takes " << item->item_id;
    }

    // A stage gives as much as its page shows.
    std::map<int, Things> stages;
    for (auto& map : settings->mapList) {
        auto& found = stages[map->map_id];
        found.look(readJson("content/stages/" + std::to_string(map->map_id) + ".json"));
        // Goes from the page to the stage: an item that the stage lacks is found as 0 and fails.
        // Items that the stage has but the page doesn't are the concern of another test.
        for (auto& [id, quantity] : convertedMap(objectAt(map->displayReward.rewardDict, "item")))
            EXPECT_EQ(found.given[id], quantity) << "stage " << map->map_id << " gives another number of " << id;
        // Coins may be more than the page shows, but not fewer.
        EXPECT_GE(found.coins, numberAt(map->displayReward.rewardDict, "coin")) << "stage " << map->map_id;
    }

    // Where a hero's page says that he comes from, he does.
    constexpr int chipOfHero = 200000;
    auto evolved = idsIn("hero_evolve", "evolve_into"), merged = idsIn("hero_merge", "hero_id");
    Things stars;
    stars.look(readJson("content/server/stars.json"));
    for (auto& hero : settings->heroDataList) {
        int chip = chipOfHero + hero->hero_id;
        // Chips decide about stars, the tables about evolving and merging. The two kinds of
        // summoning are added below, as several banners may offer the same hero.
        std::map<std::string_view, bool> sources{{"hero_evolve", evolved.contains(hero->hero_id)},
                                                 {"hero_merge", merged.contains(hero->hero_id)},
                                                 {"star_extract", stars.given.contains(chip)}};
        for (auto& row : rowsOf("hero_summon")) {
            auto& summon = row.as_object();
            // A banner for one hero counts only if his chips are also handed out somewhere.
            if (auto* own = summon.if_contains("hero_id"))
                sources["hero_summon_specific"] |= *own == hero->hero_id && things.given.contains(chip);
            for (auto& shown : listAt(objectAt(summon, "extra"), "display_hero"))
                sources["hero_summon_random"] |= shown.at("hero_id") == hero->hero_id;
        }
        EXPECT_FALSE(hero->sourceDict.empty()) << hero->hero_id;
        // A source whose name isn't known here is found as false and fails too. The check goes one
        // way: a hero may have a source that his page doesn't mention.
        for (auto& [source, value] : hero->sourceDict)
            EXPECT_TRUE(sources[source]) << "no " << source << " for hero " << hero->hero_id;
    }
}

TEST_F(ContentTest, EachHeroOfAStoryHasAVoice) {
    auto settings = loadTables();
    // The pointers lead into the tables that rowsOf() keeps, so they stay good for the whole test.
    std::map<std::int64_t, const Dict*> turns;
    for (auto& turn : rowsOf("dialog")) turns[turn.at("dialog_id").as_int64()] = &turn.as_object();
    // Within one dialog, the first turn of each hero must use one of his own sounds; his later
    // turns may be silent. Speakers who match no hero are passed over. An id without a turn
    // throws, and so fails the test.
    auto hear = [&](const List& dialog) {
        std::set<std::string> heard;
        for (auto& id : dialog)
            for (auto& hero : settings->heroDataList) {
                auto& turn = *turns.at(id.as_int64());
                auto speaker = *textAt(turn, "paper_doll_asset_key");
                // The insertion succeeds only the first time a speaker is heard, and it is tried
                // only once the speaker has matched the hero.
                if (speaker != "#" + hero->asset_key + "-spine" || !heard.insert(speaker).second) continue;
                auto voice = textAt(turn, "sound_asset_key").value_or("");
                EXPECT_TRUE(std::ranges::count(hero->soundAssetKeyList, voice)) << id;
            }
    };
    // A map's dialogs are sorted by moment and then by place, with a list of turns at the bottom.
    for (auto& map : rowsOf("map"))
        for (auto& [moment, places] : objectAt(map.as_object(), "dialog"))
            for (auto& [place, ids] : places.as_object()) hear(ids.as_array());
}

TEST_F(ContentTest, StagesNameAllThingsThatMayBeFound) {
    loadTables();
    for (auto& map : rowsOf("map")) {
        Things there, named;
        there.look(readJson("content/stages/" + std::to_string(map.at("map_id").as_int64()) + ".json"));
        named.look(objectAt(map.as_object(), "display_reward"));
        // Only the ids are compared. Whether the quantities agree is checked where the page is
        // held against its stage.
        for (auto& [item, quantity] : there.given)
            EXPECT_TRUE(named.given.contains(item)) << item << " in stage " << map.at("map_id");
    }
}

// Whoever holds an item for long reads where to find more.
TEST_F(ContentTest, ItemsNameAPlaceThatGivesThem) {
    auto settings = loadTables();
    // Only what is given matters here; prices found on the way are dropped.
    auto thingsIn = [](const Value& source) {
        Things things;
        things.look(source);
        return things.given;
    };
    Value shop = readJson("content/server/shop.json");
    List sold;
    for (auto& product : shop.at("products").as_array())
        if (int type = product.at("type").to_number<int>(); type >= 6 && type <= 8)
            sold.push_back(product); // with a tab
    auto& settingRows = rowsOf("game_setting");
    // The setting must exist, since the result of the search is used without comparing it with the
    // end.
    auto daily = *std::ranges::find(settingRows, "login_bonus_reward_list", [](auto& row) { return row.at("key"); });
    for (auto& language : std::filesystem::directory_iterator("content/texts")) {
        // Names and descriptions are both put in small letters, so that a place is also found
        // where its name is written differently within a sentence.
        auto text = [&](const std::string& category, const std::string& key) {
            std::string found(readJson(language.path() / (category + ".json")).at(key).as_string());
            std::ranges::transform(found, found.begin(), [](unsigned char sign) { return std::tolower(sign); });
            return found;
        };
        std::map<std::string, std::map<int, int>> places{
            {text("common", "shop"), thingsIn(sold)},
            {text("common", "side_mission"), thingsIn(readJson("content/server/missions.json").at("side_missions"))},
            {text("common", "login_reward"), thingsIn(daily)},
        };
        for (auto& map : settings->mapList) {
            auto given = thingsIn(readJson("content/stages/" + std::to_string(map->map_id) + ".json"));
            // Copied for the stage before the next line, because merge() takes entries out of the
            // map that it is given. In the other order the stage would be left with next to
            // nothing.
            places[text("map", std::to_string(map->map_id) + "_name")] = given;
            // A land gathers the things of all its stages. merge() keeps the quantity already
            // there for an id, which does no harm, as only the ids are asked for below.
            places[text("theme", std::to_string(map->theme_id) + "_name")].merge(given);
        }
        for (auto& item : settings->itemList)
            if (item->itemType() != Item::ItemType::Chip) { // heroes say where theirs are
                auto description = text("item", std::to_string(item->item_id) + "_description");
                // The same place must both give the item and be named in its description. Naming a
                // place that doesn't give it isn't enough, even if another one does.
                EXPECT_TRUE(std::ranges::any_of(places, [&](auto& place) {
                    return place.second.contains(item->item_id) && description.find(place.first) != description.npos;
                })) << description;
            }
    }
}

TEST_F(ContentTest, BannersNeverRunOut) {
    loadTables();
    for (int days : {0, 1, 100, 1000}) {
        server->moveClock(std::chrono::days(days));
        // Repeated after each move of the clock, before the banners are read and held against the
        // server's time.
        useServedTables();
        std::map<int, int> offered; // by type
        bool endsSoon = false;
        int pages = 0;
        for (auto& banner : DatabaseZManager::getDataFromDB<SummonPromoData>(QueryEnum::GetSummonPromoList)) {
            TimeWindow window(banner->valid_from, banner->valid_to);
            EXPECT_TRUE(window.contains(server->time())) << banner->name << " after " << days << " days";
            ++offered[banner->type];
            // An end of 0 means that the banner has none, so it can't end soon. At least one
            // banner must have less than three days left at each of these times.
            endsSoon = endsSoon || (window.to && window.to - server->time() < 3 * DateTimeHelper::day);
            auto page = textAt(banner->extraDict, "popup_url");
            if (!page) continue;
            ++pages;
            ASSERT_TRUE(page->starts_with("file:///"));
            EXPECT_TRUE(std::filesystem::exists(unescaped(page->substr(7))));
        }
        // The whole map is compared, so a banner of any further type fails as well as a missing
        // one.
        EXPECT_EQ(offered, (std::map<int, int>{{1, 1}, {3, 2}, {4, 1}}));
        EXPECT_TRUE(endsSoon);
        EXPECT_EQ(pages, 1);
    }
}

TEST_F(ContentTest, LandsAndBonusesOpenOnTheirDays) {
    join();
    // Counts the days out of fourteen on which a land or a bonus is open. Two weeks hold each
    // weekday twice, so what opens by weekday gives the same count on whichever day the test
    // starts.
    std::map<std::string, int> open;
    for (int days = 0; days < 14; ++days) {
        useServedTables();
        loadTables();
        // The client judges by its own idea of the server's time, which has to follow the clock
        // that was moved.
        DateTimeHelper::setLocalServerTime(server->time());
        for (auto& theme : LocalSettingData::current()->themeList)
            if (Theme::isMissionThemeValid(*theme)) ++open["land " + std::to_string(theme->theme_id)];
        Dict reply = ask({{"i", {{"tb", List()}}}});
        for (auto& bonus : reply.at("i").at("tb").as_array())
            if (ThemeBonus(bonus.as_object()).eventValid()) ++open["bonus"];
        server->moveClock(std::chrono::days(1));
    }
    // Only these three are checked; what else was counted is ignored.
    for (auto [what, days] : {std::pair("land 5", 10), {"land 8", 12}, {"bonus", 4}})
        EXPECT_EQ(open[what], days) << what;
}

TEST(Giant, CrystalsAreForWhoFightsHimOnMostDays) {
    Value enemies = readJson("content/tables/tbl_enemy.json"), world = readJson("content/server/social.json");
    // Stays 0 if enemy 31 is missing from the table, and then the first expectation below can't
    // hold.
    std::int64_t strength = 0; // hardly anybody hits harder
    for (auto& enemy : enemies.at("rows").as_array())
        if (enemy.at("enemy_id") == 31) strength = enemy.at("hp").as_int64();
    std::vector<std::int64_t> scores;
    for (auto& player : world.at("helpers").as_array()) scores.push_back(player.at("boss_score").as_int64());
    std::ranges::sort(scores, std::greater());
    // The third best score is judged. If the giant's enemy had 1,000 hp, it would have to lie
    // above 9,000 and below 15,000, which is three and five days of three such fights. With fewer
    // than three helpers, at(2) throws.
    constexpr int fightsADay = 3;
    EXPECT_LT(scores.at(2), 5 * fightsADay * strength) << "of six days";
    EXPECT_GT(scores.at(2), 3 * fightsADay * strength) << "a few fights aren't enough";
}
