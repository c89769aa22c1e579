/*
 * Plays the part of a client against a running game server: a test sends dictionaries of fields
 * with ask(), compares the replies, and then reads the account again to see what was really kept.
 * The fixture's token, device, time, zone, secrets and data folder are shared by the helpers, so
 * changing one of them changes who asks, when and from where. Most tests begin with join(), which
 * makes the account that user() reads afterwards; start() sets up the server anew over the same
 * data. server->change() reaches into the stored account directly, to prepare a state or to check
 * what no reply tells. The server's clock and the client's time are separate, so a test that moves
 * the one often has to set the other to it.
 */
#include "ServerFixture.h"
#include "engine/scene/World.h"
#include "game/core/DateTimeHelper.h"
#include "server/AccountStore.h"
#include "server/Certificate.h"

#include <sqlite3.h>

#include <fstream>

TEST_F(ServerTest, ANewPlayerPlaysSummonsAndBuys) {
    Dict joined = join();
    ASSERT_EQ(joined.at("suc"), 1);
    EXPECT_EQ(joined.at("i").at("uh").as_array().size(), 5u);
    Dict before = user();
    EXPECT_EQ(before.at("credit"), 3000);
    EXPECT_EQ(before.at("tutor_step"), 3);

    Dict started = ask({{"c", "g"}, {"a", "s"}, {"f", 900001}, {"h", 1}, {"m", 1}, {"i", {{"us", List()}}}});
    ASSERT_EQ(started.at("suc"), 1);
    // Compared with the energy read before, not with a fixed number: starting this mission costs
    // 3.
    EXPECT_EQ(started.at("i").at("us").at("energy").as_int64(), before.at("energy").as_int64() - 3);
    EXPECT_EQ(started.at("user_team").at("friend").at("hero_id"), 2);
    EXPECT_FALSE(started.at("user_team").at("friend").as_object().contains("user_hero_id"));
    auto& enemy = started.at("map_data").at("district").at("2").at("enemy").at("2").as_object();
    EXPECT_GT(enemy.at("hp").as_int64(), 0);

    Dict report{{"c", "g"},
                {"a", "e"},
                {"g", started.at("user_game_id")},
                {"m", 1},
                {"p", "[2,3]"},
                {"w", 1},
                {"l", 6},
                {"u", 0},
                {"o", "[]"},
                {"s", "{}"},
                {"r", R"({"coin": 150, "exp": 200})"}};
    Dict ended = ask(report);
    // A new player has 10000 coins, and the 150 from the report come on top.
    EXPECT_EQ(ended.at("reward").at("user_info").at("coin"), 10150);
    EXPECT_EQ(ended.at("reward").at("user_info").at("level"), 2);
    // After a restart of the client, the same mission is reported once more: told again, not given again.
    Dict again = ask(report);
    EXPECT_EQ(again.at("reward").at("reward"), ended.at("reward").at("reward"));
    EXPECT_EQ(user().at("coin"), 10150);

    Dict summoned = ask({{"c", "h"}, {"a", "c"}, {"s", 1}, {"m", 10}, {"i", {{"us", List()}}}});
    // Ten summons bring eleven heroes for 500 credits: 3000 before, 2500 after.
    EXPECT_EQ(summoned.at("reward").at("user_hero_list").as_array().size(), 11u);
    EXPECT_EQ(user().at("credit"), 2500);
    for (auto* way : {"f", "g"}) // only the banner that always stands gives heroes for nothing or for that ticket
        EXPECT_EQ(ask({{"c", "h"}, {"a", "c"}, {"s", 6}, {"m", 0}, {way, 1}}).at("suc"), 0);
    Dict bought = ask({{"c", "b"}, {"a", "b"}, {"p", 20}, {"q", 1}, {"i", {{"us", List()}}}});
    // 8000 coins more than the 10150 after the mission; the summon took none.
    EXPECT_EQ(bought.at("i").at("us").at("coin"), 18150);
    EXPECT_EQ(ask({{"c", "b"}, {"a", "b"}, {"p", 20}, {"q", 1}}).at("suc"), 0) << "only one for each newcomer";

    start(); // the account outlives the server
    EXPECT_EQ(user().at("credit"), 2510);
    // The five heroes of the start and the eleven summoned ones, read from what the new server
    // found stored.
    EXPECT_EQ(ask({{"i", {{"uh", List()}, {"tp", List()}}}}).at("i").at("uh").as_array().size(), 16u);
}

TEST_F(ServerTest, HeroesGrowAndLeave) {
    join();
    auto hero = [&](const Dict& reply) { return reply.at("reward").at("user_hero_list").at(0); };
    Dict trained = ask({{"c", "h"}, {"a", "u"}, {"s", 15}, {"h", 1}, {"m", 60}, {"l", 1}, {"x", 0}});
    EXPECT_EQ(hero(trained).at("level"), 5);
    // Training has just brought the hero to level 5, so this claim rests on the step above. It
    // must not pay coins, or the sum at the end of the coins' course would be wrong.
    EXPECT_EQ(ask({{"c", "a"}, {"a", "g"}, {"v", 32}}).at("suc"), 1) << "a task asked for three levels";
    EXPECT_EQ(ask({{"c", "h"}, {"a", "e"}, {"v", 1}, {"h", 1}}).at("suc"), 0) << "the crystals are missing";
    // Three crystals at 1500 coins apiece; the same request to evolve, refused a moment ago, then
    // succeeds.
    ask({{"c", "b"}, {"a", "b"}, {"p", 40}, {"q", 3}});
    Dict evolved = ask({{"c", "h"}, {"a", "e"}, {"v", 1}, {"h", 1}}).at("user_hero").as_object();
    EXPECT_EQ(evolved.at("hero_id"), 2);
    // Evolving changes which hero it is, not whose entry: user_hero_id stays 1, so a team that
    // names it still finds it.
    EXPECT_EQ(evolved.at("user_hero_id"), 1);
    // 1200 for training, 4500 for crystals and 2000 for evolving leave 2300. The refused attempt
    // to evolve cost nothing.
    EXPECT_EQ(user().at("coin"), 10000 - 60 * 20 - 3 * 1500 - 2000);

    // The items are put straight into the account, because no request in this test earns them.
    server->change(token, [](Account& account) { account.items[3002] = 99; });
    Dict taught = ask({{"c", "h"}, {"a", "k"}, {"h", 2}, {"g", {{"item", {{"3002", "99"}}}}}, {"i", {{"uh", List()}}}});
    ASSERT_EQ(taught.at("i").at("uh").as_array().size(), 1u) << "nobody else has changed";
    EXPECT_EQ(taught.at("i").at("uh").at(0).at("active_skill_level"), 2);
    EXPECT_EQ(ask({{"c", "h"}, {"a", "s"}, {"h", "[2]"}}).at("suc"), 0) << "it fights in the team";
    Dict sold = ask({{"c", "h"}, {"a", "s"}, {"h", "[5]"}});
    EXPECT_EQ(sold.at("reward").at("reward").at("coin"), 600);
    // The ids may be texts or numbers, and an empty text is an empty place. The team is named "2"
    // here but comes back as the number 2, and its default of 1 makes it the default team.
    Dict teams = ask({{"c", "h"},
                      {"a", "t"},
                      {"l",
                       {{"0",
                         {{"user_hero_team_id", "2"},
                          {"leader", 3},
                          {"member_1", ""},
                          {"member_2", 1},
                          {"member_3", ""},
                          {"default", 1}}}}},
                      {"i", {{"us", List()}, {"ut", List()}}}});
    EXPECT_EQ(teams.at("user_hero_team_id_list"), Value(List{2}));
    EXPECT_EQ(teams.at("i").at("us").at("default_hero_team_id"), 2);
    // Teams are listed from 0, so the second entry is team 2.
    EXPECT_EQ(teams.at("i").at("ut").at(1).at("leader"), 3);
}

TEST_F(ServerTest, EveryGiftIsGivenOnce) {
    join();
    Dict mails = ask({{"i", {{"ml", {{"last_user_message_id", 0}, {"last_message_ts", 0}, {"limit", 10}}}}}});
    std::string mail = boost::json::serialize(List{mails.at("i").at("ml").at(0).at("user_message_id")});
    ask({{"c", "h"}, {"a", "u"}, {"h", 1}, {"m", 2}}); // a level, which a daily task asks for
    Dict started = ask({{"c", "g"}, {"a", "s"}, {"f", 0}, {"h", 1}, {"m", 1}});
    ask({{"c", "g"}, {"a", "e"}, {"g", started.at("user_game_id")}, {"m", 1}, {"w", 1}, {"l", 4}});
    for (Dict claim : {Dict{{"c", "m"}, {"a", "g"}, {"u", mail}}, Dict{{"c", "q"}, {"a", "g"}, {"v", 2}},
                       Dict{{"c", "a"}, {"a", "g"}, {"l", "[101]"}}, Dict{{"c", "u"}, {"a", "g"}},
                       Dict{{"c", "r"}, {"a", "g"}, {"v", "LUCKYSEVEN"}}}) {
        // Some gifts pay coins and others credits, so the sum of both shows a gift of either kind.
        auto worth = [&] { return user().at("coin").as_int64() + user().at("credit").as_int64(); };
        auto before = worth();
        EXPECT_EQ(ask(claim).at("suc"), 1) << claim;
        EXPECT_GT(worth(), before) << claim;
        before = worth();
        // The second answer itself is left open, be it a refusal or an empty success; what counts
        // is that the sum stays the same.
        ask(claim);
        EXPECT_EQ(worth(), before) << claim;
    }
}

TEST_F(ServerTest, FriendsAndStars) {
    join();
    // Searches for one player and reads the status from the first hit. Below, 900003 goes from 3
    // to 1 and 900002 ends at 2, each by its own request.
    auto status = [&](int id) {
        return ask({{"c", "f"}, {"a", "s"}, {"u", id}}).at("search_list").at(0).at("friend_status");
    };
    EXPECT_EQ(status(900003), 3);
    ask({{"c", "f"}, {"a", "y"}, {"u", 900003}});
    EXPECT_EQ(status(900003), 1);
    ask({{"c", "f"}, {"a", "v"}, {"u", 900002}});
    EXPECT_EQ(status(900002), 2);

    // Asks anew at every call, since the state changes between calls; the result is null while no
    // extraction runs.
    auto extraction = [&] { return ask({{"i", {{"es", List()}, {"se", List()}}}}).at("i").at("se"); };
    EXPECT_TRUE(extraction().is_null());
    auto star = ask({{"i", {{"st", {{"type", 1}, {"constellation_id", 1}}}}}}).at("i").at("st").at(0);
    Dict begun =
        ask({{"c", "s"}, {"a", "e"}, {"s", star.at("star_id")}, {"p", 1}, {"i", {{"us", List()}, {"se", List()}}}});
    // The star itself tells what it needs, so the test holds whichever star is listed first. Power
    // begins at 10.
    EXPECT_EQ(begun.at("i").at("us").at("power"), 10 - star.at("requirement").at("power").as_int64());
    EXPECT_EQ(extraction().at("star_id"), star.at("star_id"));
    EXPECT_EQ(ask({{"c", "s"}, {"a", "e"}, {"s", 999}, {"p", 0}}).at("err_code"), "150006");
    // Must be read before the clock moves: it is the end as it stands with one player, and the
    // friend who comes within the two minutes brings it nearer.
    auto alone = extraction().at("end_ts").as_int64();
    server->moveClock(std::chrono::minutes(2));
    EXPECT_EQ(extraction().at("user_count"), 2) << "a friend has heard of it";
    EXPECT_LT(extraction().at("end_ts").as_int64(), alone);
    Dict finished = ask({{"c", "s"}, {"a", "i"}, {"u", begun.at("user_star_extract_id")}, {"g", 0}});
    EXPECT_FALSE(finished.at("reward").at("user_item_list").as_array().empty());
    EXPECT_TRUE(extraction().is_null());

    // The last request repeats the second one. One extraction finished above and two different
    // steps here make 3; counting the repetition as well would make 4.
    for (int together : {0, 1, 1}) ask({{"c", "u"}, {"a", "e"}, {"g", together}});
    server->change(token, [](Account& account) {
        EXPECT_EQ(account.done["star"], 3) << "the tutorial's two count for tasks like any other, once each";
    });
}

TEST_F(ServerTest, RefusesWhatIsNotAllowed) {
    EXPECT_EQ(ask({{"c", "g"}, {"a", "s"}, {"m", 1}}).at("err_code"), "100000") << "nobody is logged in";
    join();
    // Keeps the real token while a false one is in use. A token nobody has gets the same code as
    // no token at all.
    std::string mine = std::exchange(token, "somebody's");
    EXPECT_EQ(ask({{"i", {{"us", List()}}}}).at("err_code"), "100000");
    token = mine;
    struct {
        Dict fields;
        const char* why;
    } cases[] = {{{{"c", "g"}, {"a", "s"}, {"h", 1}, {"m", 3}}, "an earlier stage isn't finished"},
                 {{{"c", "g"}, {"a", "s"}, {"h", 9}, {"m", 1}}, "no such team"},
                 {{{"c", "g"}, {"a", "s"}, {"h", 1}, {"m", 999}}, "no such stage"},
                 {{{"c", "h"}, {"a", "c"}, {"s", 3}, {"m", 0}}, "no ticket"},
                 {{{"c", "h"}, {"a", "t"}, {"l", R"({"0": {"leader": "1", "member_1": "1"}})"}}, "one hero twice"},
                 {{{"c", "b"}, {"a", "b"}, {"p", 30}, {"q", 99}}, "not enough coins for all"},
                 {{{"i", "{damaged"}}, "unreadable sections"}};
    // A refusal must come before anything is paid: the credits read after the whole row are still
    // the 3000 of the start.
    for (auto& [fields, why] : cases) EXPECT_EQ(ask(fields).at("suc"), 0) << why;
    EXPECT_EQ(user().at("credit"), 3000);
    // Answered with success but without a reward, and the 999 credits that the report claims are
    // not booked.
    Dict lost = ask({{"c", "g"}, {"a", "e"}, {"g", 77}, {"m", 1}, {"w", 1}, {"r", R"({"credit": 999})"}});
    EXPECT_TRUE(lost.at("suc") == 1 && lost.at("reward").is_null()) << "an unknown mission earns nothing";
    EXPECT_EQ(user().at("credit"), 3000);
}

TEST_F(ServerTest, PasswordsOpenTheirAccountOnly) {
    join();
    EXPECT_EQ(ask({{"c", "u"}, {"a", "b"}, {"o", "tess"}, {"p", "secret"}}).at("suc"), 1);
    // Without the token, only name and password can tell which account is meant.
    token.clear();
    // A wrong password, an empty one and an unknown name, in this order.
    for (auto [name, password] : {std::pair("tess", "wrong"), {"tess", ""}, {"nobody", "secret"}})
        EXPECT_EQ(ask({{"c", "u"}, {"a", "l"}, {"o", name}, {"p", password}}).at("suc"), 0) << name << password;
    token = ask({{"c", "u"}, {"a", "l"}, {"o", "tess"}, {"p", "secret"}}).at("access_token").as_string();
    EXPECT_EQ(user().at("name"), "Tess");

    ask({{"c", "u"}, {"a", "r"}, {"o", "anna"}, {"p", "secret"}}); // which belongs to no device
    token.clear();
    device.clear();
    // Anna's account was made without a device, so its device is as empty as the one in this
    // proof. Two empty names must not count as a match, or this launch would open her account.
    EXPECT_EQ(ask({{"i", {{"lb", {{"yyy", deviceProof("test", time, "", secrets)}}}}}}).at("suc"), 0);
}

TEST_F(ServerTest, AccountsThatCannotBeReachedAreNeitherLostNorSaidToBeSaved) {
    join();
    // A second connection to the same database holds the lock, as another program would, while the
    // server tries to rename the player.
    sqlite3* other = nullptr;
    ASSERT_EQ(sqlite3_open((data / "accounts.sqlite").c_str(), &other), SQLITE_OK);
    // Closes the connection also when an ASSERT leaves the test early.
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> closer(other, sqlite3_close);
    // SQLite's immediate transaction keeps other writers out, the exclusive one usually readers as
    // well. So the server fails once while saving and once already while looking for the account.
    for (auto* lock : {"BEGIN IMMEDIATE", "BEGIN EXCLUSIVE"}) { // against writing, and against reading too
        ASSERT_EQ(sqlite3_exec(other, lock, nullptr, nullptr, nullptr), SQLITE_OK);
        Dict refused = ask({{"c", "u"}, {"a", "n"}, {"n", "Tom"}});
        EXPECT_EQ(refused.at("suc"), 0) << lock;
        // 100000 is the answer to an unknown token. An account that can't be read just now must
        // not look like one that doesn't exist.
        EXPECT_NE(refused.at("err_code"), "100000") << "which would log the player out";
        // Lets go of the lock before the next round, and before the name is read at the end.
        sqlite3_exec(other, "ROLLBACK", nullptr, nullptr, nullptr);
    }
    EXPECT_EQ(user().at("name"), "Tess");
}

TEST_F(ServerTest, ARepeatedRequestIsDoneOnce) {
    join();
    Dict summon{{"c", "h"}, {"a", "c"}, {"s", 1}, {"m", 0}};
    // ask() moves the time on, so it has to be put back for a request to be equal to an earlier
    // one.
    auto now = time;
    Dict first = ask(summon);
    time = now; // the same request again, as after a lost reply
    EXPECT_EQ(ask(summon), first);
    start();
    time = now;
    EXPECT_EQ(ask(summon), first) << "though the server was started anew";
    // Sent three times, paid once: 3000 less 50. The stored answer has to outlive the server for
    // this to hold after the restart.
    EXPECT_EQ(user().at("credit"), 2950);
    Dict order{{"c", "p"}, {"a", "p"}, {"k", 10}};
    auto payload = ask(order).at("payment_payload");
    // Takes back the step of the first order, so that both carry the same second. A summon
    // repeated like this gets its old answer, but an order gets a new payload.
    --time;
    EXPECT_NE(ask(order).at("payment_payload"), payload) << "two payments in one second are two";
}

TEST_F(ServerTest, AClockThatWasAheadTakesNothingAway) {
    join();
    Dict free{{"c", "h"}, {"a", "c"}, {"s", 1}, {"m", 0}, {"f", 1}}, bonus{{"c", "u"}, {"a", "g"}};
    Dict summon{{"c", "h"}, {"a", "c"}, {"s", 1}, {"m", 0}}, mission{{"c", "g"}, {"a", "s"}, {"h", 1}, {"m", 1}};
    // Done before the clock jumps, to give the day a first summon; the free one made 30 days ahead
    // is the second that is counted below.
    ask(summon);
    server->moveClock(std::chrono::days(30));
    time = server->time();
    for (auto& deed : {free, bonus, mission}) EXPECT_EQ(ask(deed).at("suc"), 1);
    // Leaves dates in the account that will lie 30 days in the future once the clock is back: the
    // newest letter and the end of the giant's round.
    server->change(token, [&](Account& account) {
        account.mails.back().sent = account.bossRoundEnd = time;
        account.bossDamage = 1;
    });
    server->moveClock(-std::chrono::days(30));
    user(); // the next launch
    time = server->time();
    // Both summons still belong to the current day, although the clock went back between them, and
    // the round's end has come down from 30 days ahead to less than a week.
    server->change(token, [&](Account& account) {
        EXPECT_EQ(account.since(account.day, "summon"), 2) << "the day goes on";
        EXPECT_LT(account.bossRoundEnd, time + 7 * DateTimeHelper::day);
    });
    Dict letter = ask({{"i", {{"ml", {{"limit", 1}}}}}}).at("i").at("ml").at(0).as_object();
    EXPECT_LE(letter.at("message_ts").as_int64(), server->time());
    // The last mission started 30 days from now, by the wrong clock; that must not keep a new one
    // from starting.
    EXPECT_EQ(ask(mission).at("suc"), 1);
    for (auto& gift : {free, bonus}) EXPECT_EQ(ask(gift).at("suc"), 0) << "not twice on a day";
    // Taken gifts stay taken for the day, but not for the 30 days that the clock was ahead: two
    // days later both are there again.
    server->moveClock(std::chrono::days(2));
    for (auto& gift : {free, bonus}) EXPECT_EQ(ask(gift).at("suc"), 1);
}

TEST_F(ServerTest, AStartOnAWrongDateLeavesEverythingAsItWas) {
    join();
    time = server->time();
    // Sets up the server with its clock the given number of days off the right date, then lets the
    // player come in. Zero days is the right date again.
    auto launch = [&](std::chrono::days later) {
        start(later);
        user();
        time = server->time(); // only now: the launch put the start of the last mission back to its own time
    };
    Dict free{{"c", "h"}, {"a", "c"}, {"s", 1}, {"m", 0}, {"f", 1}}, bonus{{"c", "u"}, {"a", "g"}};
    Dict summon{{"c", "h"}, {"a", "c"}, {"s", 1}, {"m", 0}}, mission{{"c", "g"}, {"a", "s"}, {"h", 1}, {"m", 1}};
    for (auto& deed : {free, bonus, summon, mission}) EXPECT_EQ(ask(deed).at("suc"), 1);
    // The payload of the order goes back inside the receipt below, which ties the payment to its
    // order.
    auto payload = ask({{"c", "p"}, {"a", "p"}, {"k", 10}}).at("payment_payload"); // thirty days of crystals
    Dict paid{{"c", "p"}, {"a", "v"}, {"p", "moon_crystals"}, {"r", {{"developerPayload", payload}}}};
    EXPECT_EQ(ask(paid).at("suc"), 1);
    // Things with a date that a wrong clock could end: a running round with damage in it, its end
    // a day from now and a theme open for one hour.
    server->change(token, [&](Account& account) {
        account.bossDamage = 7;
        account.bossRoundEnd = time + DateTimeHelper::day;
        account.unlockedThemes[6] = time + 3600;
    });
    user(); // the first letter comes

    // A picture of what must survive. Letters and the giant's damage are compared only when dated
    // is true, as they may rightly change when the server takes the wrong date for a real one.
    auto belongings = [&](bool dated) {
        Dict all;
        server->change(token, [&](Account& account) {
            all = {{"heroes", account.heroes.size()}, {"key", account.unlockedThemes[6]}};
            if (dated) all["letters"] = account.mails.size(), all["giant"] = account.bossDamage;
            // The size serves as a key that isn't used yet, since it grows with every entry: "2",
            // "3" and "4" without the dated entries, "4", "5" and "6" with them.
            for (auto* period : {&account.day, &account.week, &account.events.at(4)})
                all[std::to_string(all.size())] = {account.since(*period, "summon"), account.since(*period, "spend")};
        });
        return all;
    };
    // Days back from the tests' date in May 2033: about 63 years lead to 1970 and about 33 to
    // 2000.
    constexpr int year1970 = -23100, year2000 = -12000;
    for (auto& starts : {std::vector{year1970}, {year2000, year1970}, {-30}, {30}, {30, 31, 32}}) {
        SCOPED_TRACE(fmt::format("{} days ahead", fmt::join(starts, ", ")));
        // Only the two far dates count as lost; 30 days to either side might be a real date.
        bool lost = starts[0] < -1000; // else his letters and the giant's prize may come early
        auto before = belongings(lost);
        for (int days : starts) {
            launch(std::chrono::days(days));
            EXPECT_EQ(ask(mission).at("suc"), 1);
            // Thirty days off may pass for a new day, on which the gifts are due again, so only
            // the return to the right date is checked for those.
            if (!lost) continue;
            for (auto& gift : {free, bonus}) EXPECT_EQ(ask(gift).at("suc"), 0) << "not twice on a day";
            EXPECT_EQ(belongings(lost), before);
        }
        launch(std::chrono::days(0));
        EXPECT_EQ(ask(mission).at("suc"), 1);
        EXPECT_EQ(belongings(lost), before);
    }
}

TEST_F(ServerTest, NobodyComesWithATalentToJoinInWithHisOwnElement) {
    join();
    // Forty rounds of ten bring at least 400 heroes, who need both the credits and the room.
    server->change(token, [](Account& account) { account.credit = 50000, account.hero_limit = 1000; });
    for (int i = 0; i < 40; ++i) EXPECT_EQ(ask({{"c", "h"}, {"a", "c"}, {"s", 6}, {"m", 10}}).at("suc"), 1);
    int joinIn = 0;
    server->change(token, [&](Account& account) {
        constexpr int ofWood = 12, withWood = 8, ofFire = 2, withFire = 12; // heroes and talents
        for (auto& [id, hero] : account.heroes)
            for (auto& [slot, talent] : hero.talents) {
                // Counts both talents on whoever has them. Without one among all these heroes, the
                // two checks below would pass and prove nothing, which is why the count must be
                // above zero at the end.
                joinIn += talent.id == withWood || talent.id == withFire;
                EXPECT_FALSE(hero.hero_id == ofWood && talent.id == withWood);
                EXPECT_FALSE(hero.hero_id == ofFire && talent.id == withFire);
            }
    });
    EXPECT_GT(joinIn, 0) << "others do";
}

TEST_F(ServerTest, AClockThatIsWrongForAMomentSpoilsNoDay) {
    join();
    auto launch = [&](int day) {
        start(std::chrono::days(day));
        time = server->time();
        user();
    };
    auto summoned = [&] {
        int today = 0;
        server->change(token, [&](Account& account) { today = account.since(account.day, "summon"); });
        return today;
    };
    for (int day = 1; day < 4; ++day) {
        // First a day too far, then the right one: for day 2 the server starts on day 3 and then
        // on day 2. The glimpse of tomorrow must not use up today, nor may yesterday's summon
        // still count.
        for (int ahead : {1, 0}) launch(day + ahead);
        EXPECT_EQ(summoned(), 0) << "each day begins anew";
        EXPECT_EQ(ask({{"c", "h"}, {"a", "c"}, {"s", 1}, {"m", 0}}).at("suc"), 1);
        // The same the other way: for day 2 it starts on day 1, then on day 2 again, and the
        // summon made in between is still counted.
        for (int behind : {1, 0}) launch(day - behind);
        EXPECT_EQ(summoned(), 1) << "and goes on";
    }
}

TEST_F(ServerTest, WhoBeginsWithoutADateIsNewWhenItIsKnown) {
    start(-std::chrono::days(23100));
    join();
    start();
    // The account was made under a clock in 1970, so its date has to be replaced when the right
    // one is known. A minute is left for the run of the test.
    EXPECT_GE(user().at("create_ts").as_int64(), server->time() - 60);
}

TEST_F(ServerTest, TimeGoesForwardAlsoWhereNoDateIsKnown) {
    join();
    server->change(token, [](Account& account) { account.energy = 1; });
    server->moveClock(std::chrono::minutes(4)); // no energy yet
    // The first round goes from the right date to 1970, the second from one start in 1970 to the
    // next. Both must continue after the time last reached, not at what the clock says.
    for (int visit = 0; visit < 2; ++visit) {
        auto before = server->time();
        user();
        start(-std::chrono::days(23100));
        EXPECT_GT(server->time(), before) << "an equal request in the same second is a repeat";
    }
}

TEST_F(ServerTest, LandsOpenByTheDayOfWhereHeIsAndTasksBeginByThatOfHisHome) {
    constexpr int losAngeles = -8 * 60 * 60, taipei = 8 * 60 * 60, tuesdays = 121, wednesdays = 131; // stages
    auto open = [&](int stage) { return ask({{"c", "g"}, {"a", "s"}, {"h", 1}, {"m", stage}}).at("suc"); };
    // The same moment is a Tuesday in Los Angeles and already a Wednesday in Taipei. The stages
    // follow the place, while draw_date stays on the 17th in both.
    for (auto [place, stage, other] : {std::tuple(losAngeles, tuesdays, wednesdays), {taipei, wednesdays, tuesdays}}) {
        zone = place;
        start();
        // Joins in the first round only; the second uses the same account from another place.
        if (token.empty()) join();
        time = server->time();
        EXPECT_EQ(open(stage), 1) << place;
        EXPECT_EQ(open(other), 0) << place;
        EXPECT_EQ(ask({{"i", {{"ul", List()}}}}).at("i").at("ul").at("draw_date"), "2033-05-17") << "a Tuesday";
    }
    zone.reset(); // that of the machine
    // In TZ the sign is turned round: HERE-8 is eight hours ahead of UTC, like Taipei, and THERE8
    // eight behind, like Los Angeles.
    setenv("TZ", "HERE-8", 1);
    start();
    time = server->time();
    setenv("TZ", "THERE8", 1); // he has travelled while it slept
    // The running server keeps the place it started with, until the launch below reads it again.
    // Otherwise a land on the client's screen could close under the player.
    EXPECT_EQ(open(wednesdays), 1) << "as his game shows it";
    ask({{"i", {{"lb", List()}}}}); // it begins anew, as each day
    EXPECT_EQ(open(tuesdays), 1);
    EXPECT_EQ(open(wednesdays), 0);
    // The variable belongs to the whole process and would reach the tests that follow.
    unsetenv("TZ");
}

TEST_F(ServerTest, HowFarNewPlayersGetIsKeptOnce) {
    auto told = [](const char* kind, const char* what) {
        return Dict{{"c", "t"}, {"a", "a"}, {"x", kind}, {"p", what}};
    };
    Dict step = told("user_newbie_step", R"({"s": 12})"), click = told("ui_click", R"({"c": "film", "t": "open"})");
    EXPECT_EQ(ask(step).at("suc"), 1) << "the title tells it without an account";
    join();
    auto now = server->time();
    for (int time = 0; time < 2; ++time) {
        for (auto& fields : {step, click}) EXPECT_EQ(ask(fields).at("suc"), 1);
        server->moveClock(std::chrono::hours(1));
    }
    server->change(token, [&](Account& account) {
        // The second telling came an hour later, so a time before now + 3600 is that of the first.
        // Steps keep their first time, whereas clicks are counted, here 2, under both their names
        // joined by a slash.
        EXPECT_LT(account.newbieSteps["user_newbie_step"].at(12), now + 3600);
        EXPECT_EQ(account.clicks, (std::map<std::string, int>{{"film/open", 2}}));
    });
}

TEST_F(ServerTest, ServesOnlyWhoHasTheGamesKeys) {
    join();
    // The client gets new keys while the server keeps its own. This is refused with a code of its
    // own, although the token is right.
    Secrets own = std::exchange(secrets, Secrets::make());
    EXPECT_EQ(ask({{"i", {{"us", List()}}}}).at("err_code"), "100003");
    secrets = own;
    // Without a token the proof alone has to tell who is there, and a made-up one doesn't.
    token.clear();
    EXPECT_EQ(ask({{"i", {{"lb", {{"yyy", "guessed"}}}}}}).at("suc"), 0);
}

TEST_F(ServerTest, DamagedAccountsComeBackFromTheirCopy) {
    join();
    // Taken while the server still runs: the copy must exist from the first session on, not only
    // after an orderly end.
    std::filesystem::copy_file(data / "accounts.sqlite.copy", data / "killed.sqlite");
    EXPECT_TRUE(AccountStore(data / "killed.sqlite").byToken(token)) << "a first session may end at any moment";
    for (auto* content : {"nonsense", "", "missing"}) {
        server.reset(); // which keeps a copy
        // The stream is gone at the end of this statement, so the file is written and closed
        // before the server opens it. For "missing" it is removed again right after.
        std::ofstream(data / "accounts.sqlite") << content;
        if (content == std::string("missing")) std::filesystem::remove(data / "accounts.sqlite");
        start();
        EXPECT_TRUE(server->restored()) << content;
        EXPECT_EQ(user().at("name"), "Tess") << content;
        // A second start finds nothing to restore, which shows that the first one put a good file
        // back in place.
        start();
        EXPECT_FALSE(server->restored());
    }
    server.reset();
    sqlite3* accounts = nullptr;
    ASSERT_EQ(sqlite3_open((data / "accounts.sqlite").c_str(), &accounts), SQLITE_OK);
    // SQLite counts letters from 1, so this cuts off the first one. The database stays readable as
    // such; only the account's content is damaged, which a check of the file alone would not
    // notice.
    sqlite3_exec(accounts, "UPDATE account SET data = substr(data, 2)", nullptr, nullptr, nullptr);
    sqlite3_close(accounts);
    start();
    EXPECT_TRUE(server->restored()) << "one letter is enough to lose an account";
    EXPECT_EQ(user().at("name"), "Tess");
}

TEST_F(ServerTest, OneWrongLetterInItsKeyKeepsNobodyOut) {
    join();
    std::fstream key(data / "server.key");
    key.seekg(80); // in the half that is secret
    // Picks a letter that surely differs from the one there, so the key really changes and keeps
    // its length.
    char letter = static_cast<char>(key.peek() == 'A' ? 'B' : 'A');
    // A file stream needs a new position between reading and writing; peek() has not moved it, so
    // the same letter is replaced.
    key.seekp(80);
    key.put(letter);
    key.close();
    start();
    EXPECT_EQ(user().at("name"), "Tess");
}

TEST_F(ServerTest, ItsCertificateHoldsWhateverTheClockSays) {
    Certificate certificate(data);
    for (std::time_t date : {0L, 4'000'000'000L}) { // 1970 and 2096
        // X509_cmp_time gives a negative number for a date before the given one, a positive one
        // for a later date and 0 for an error, so an unreadable date fails here too.
        EXPECT_LT(X509_cmp_time(X509_get0_notBefore(certificate.x509()), &date), 0);
        EXPECT_GT(X509_cmp_time(X509_get0_notAfter(certificate.x509()), &date), 0);
    }
}

TEST_F(ServerTest, AServerThatCantStartLeavesTheGameItsWorld) {
    World game;
    server.reset();
    for (auto* file : {"accounts.sqlite", "accounts.sqlite.copy"}) std::filesystem::remove(data / file);
    // A folder in place of the database can't be opened as one, and with the copy gone there is
    // nothing to restore from.
    std::filesystem::create_directory(data / "accounts.sqlite");
    EXPECT_THROW(start(), std::runtime_error);
    // The game's world was the current one before the attempt and must be so again after the
    // failed start.
    EXPECT_EQ(World::currentOrNone(), &game);
}

TEST_F(ServerTest, HostsItsContentAndMakesTroubleOnRequest) {
    Dict lists = ask({{"i", {{"dh", List()}, {"text_zip_hash_list", List()}, {"ah", List()}}}}).at("i").as_object();
    httplib::Client files(server->fileAddress());
    for (auto& [name, list] : lists)
        for (auto& entry : list.at("list").as_array()) {
            // A file is asked for by its hash, and its length must be the one that the list
            // promises.
            auto file = files.Get("/" + std::string(entry.at("hash").as_string()));
            ASSERT_TRUE(file && file->status == 200);
            EXPECT_EQ(file->body.size(), entry.at("size").as_int64());
        }
    auto& entry = lists.at("dh").at("list").as_array()[0];
    std::string path = "/" + std::string(entry.at("hash").as_string()), whole = files.Get(path)->body;
    // The trouble ordered with next() meets a single answer: after the 500 the same file comes
    // whole again, and after the error code an empty request succeeds.
    server->next({.damage = true});
    EXPECT_NE(files.Get(path)->body, whole);
    server->next({.cut = true});
    EXPECT_FALSE(files.Get(path));
    server->next({.httpStatus = 500});
    EXPECT_EQ(files.Get(path)->status, 500);
    EXPECT_EQ(files.Get(path)->body, whole);
    // The database lies beside what is served, and a path that climbs out of the folder must not
    // reach it.
    EXPECT_EQ(files.Get("/../accounts.sqlite")->status, 404);

    server->next({.errorCode = "100001"});
    EXPECT_EQ(ask({}).at("err_code"), "100001");
    EXPECT_EQ(ask({}).at("suc"), 1);
}

// What one device shows would no longer be true after another one has played.
TEST_F(ServerTest, WhoPlaysOnAnotherDeviceStartsAnewOnTheFirst) {
    auto launch = [this] { return ask({{"i", {{"lb", {{"yyy", deviceProof("test", time, "device", secrets)}}}}}}); };
    // Asks as the given device and leaves its token in the fixture, so the next request comes from
    // that device too. An empty text means no error.
    auto errorOf = [this](const std::string& device) {
        token = device;
        Dict reply = ask({{"i", {{"us", List()}}}});
        return reply.contains("err_code") ? std::string(reply.at("err_code").as_string()) : "";
    };
    join();
    ask({{"c", "u"}, {"a", "b"}, {"o", "mira"}, {"p", "secret"}});
    std::string first = token;
    token.clear();
    std::string second(ask({{"c", "u"}, {"a", "l"}, {"o", "mira"}, {"p", "secret"}}).at("access_token").as_string());
    EXPECT_EQ(errorOf(second), "");
    // The login on the second device came later, so the first may not go on with what it shows.
    EXPECT_EQ(errorOf(first), "100001");
    // Comes from the first device, because errorOf(first) has just left its token in place.
    launch(); // the game starts anew there
    EXPECT_EQ(errorOf(first), "");
    EXPECT_EQ(errorOf(second), "100001");
}

TEST_F(ServerTest, TheGiantsPrizeComesOnceAfterItsRound) {
    join();
    // Counts the day by the player's own zone, which must be set here. Beginning on a Monday
    // leaves the round enough days for the check that it isn't over.
    auto monday = [&] { return DateTimeHelper::dayOfWeek(server->time() + *zone) == 1; };
    while (!monday()) server->moveClock(std::chrono::days(1));
    auto score = [&] { return ask({{"i", {{"uwb", {{"w", 8}}}}}}).at("i").at("uwb").as_object(); };
    // Counts the letters with the prize's title among up to 99, so that other letters don't
    // matter.
    auto letters = [&] {
        Dict reply = ask({{"i", {{"ml", {{"last_user_message_id", 0}, {"last_message_ts", 0}, {"limit", 99}}}}}});
        return std::ranges::count(reply.at("i").at("ml").as_array(), Value("[[message_giant_title]]"),
                                  [](auto& letter) { return letter.at("title"); });
    };
    EXPECT_EQ(score().at("rank"), "-");
    Dict started = ask({{"c", "g"}, {"a", "s"}, {"f", 0}, {"h", 1}, {"m", 81}});
    ASSERT_EQ(started.at("suc"), 1);
    ask({{"c", "g"},
         {"a", "e"},
         {"g", started.at("user_game_id")},
         {"m", 81},
         {"w", 1},
         {"l", 9},
         {"s", R"({"cumulative_damage": {"v": "99000000"}})"}});
    EXPECT_EQ(score().at("rank"), "1");
    EXPECT_EQ(letters(), 0) << "the round isn't over";
    server->moveClock(std::chrono::days(3 * 7)); // he stays away
    // Three weeks have passed but he fought in one round only, so there is one letter, not three.
    // The new round begins at 0, and a further week brings no second letter.
    EXPECT_EQ(letters(), 1);
    EXPECT_EQ(score().at("progress"), "0");
    server->moveClock(std::chrono::days(7));
    EXPECT_EQ(letters(), 1);
}
