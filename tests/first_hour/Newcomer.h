/*
 * Plays the part of a beginner against a test server and prints a diary of what he does.
 * FirstHourTest drives it by calling the deeds again and again: a deed asks for or looks up the
 * current state, does at most one thing, and returns what that was, or an empty string, which ends
 * its turn. play() fights one stage and records the result in won and tries, which decide what
 * unlocked() opens next. Time passes only through pass(), which keeps the diary, the server and
 * the client on one clock. Deeds that fail for want of money leave a wish, and wishes can hold
 * back coins from levelUp().
 */
#pragma once
#include "engine/data/Sources.h"
#include "game/features/events/EventRecords.h"
#include "game/features/events/LoginBonus.h"
#include "game/features/events/TaskLists.h"
#include "game/features/growth/EvolutionPaths.h"
#include "game/features/missions/GoddessMissionLayer.h"
#include "game/features/missions/SideMissionLayer.h"
#include "game/features/missions/StageBonuses.h"
#include "game/features/social/MailRequests.h"
#include "game/features/talents/TalentRequests.h"
#include "game/model/HeroRequests.h"
#include "game/model/MissionRequests.h"
#include "game/model/Price.h"
#include "game/model/ThemeAccess.h"
#include "game/model/UserItem.h"
#include "game/net/ActionName.h"
#include "game/purchases/ShopRequests.h"
#include "tests/stages/StageFixture.h"

#include <fmt/ranges.h>

// Somebody who plays for the first time: he rolls three dice in a turn, takes every gift, and tries whatever is new. He
// notes when he did something first, and what he would have liked to do but couldn't pay.
struct Newcomer : StageTest {
    double minutes = 0; // of play, with the time that turns and screens take people
    std::set<int> won;
    std::map<int, int> tries;
    std::vector<double> news;     // when something happened for the first time
    std::set<std::string> known;  // what has
    std::set<std::string> wishes; // of which he knows
    std::set<int> met;            // heroes
    // Raised by wish() and respected by levelUp(). lookAround() sets it back to 0 at each round of
    // deeds, so a wish that was fulfilled or dropped doesn't block spending for long.
    int savedCoins = 0;           // for a wish that only coins are missing for
    bool weighsStages = true;     // tells how often he and luck would win each

    // Order matters here: the texts come first, the clock is set before the purse is filled, and
    // refresh() must run before the heroes are read, because the purse is written to the account
    // on the server and not to the client's data.
    Newcomer() {
        // The game's data names a text by a bracketed key, so a file a.json with an entry b is
        // stored under [[a_b]]. called() looks up exactly this form.
        for (auto& file : std::filesystem::directory_iterator("content/texts/en"))
            for (auto& [key, text] : Dict(parseSource(*readWholeFile(file)).as_object()))
                _texts[fmt::format("[[{}_{}]]", file.path().stem().string(), std::string_view(key))] = text.as_string();
        // Waits until the next eleven o'clock by the server's time. At 10:00 that is (39600 +
        // 86400 - 36000) % 86400 = 3600 seconds, at 12:00 it is 82800, and at eleven sharp 0.
        // Adding a day before the remainder keeps the difference from going negative.
        std::int64_t now = server->time(), day = DateTimeHelper::day, elevenOClock = 11 * 3600;
        pass(static_cast<double>((elevenOClock + day - now % day) % day)); // some lands are closed at night
        // pass() has counted the wait as play, so the diary starts again from zero.
        minutes = 0;
        auto purse = parseSource(*readWholeFile("content/server/account.json")).at("first_purse");
        server->change(token, [&](Account& account) { fromValue(purse, account); });
        refresh();
        // Whoever he owns from the start is no news; greet() reports only heroes that aren't in
        // this set.
        for (auto& hero : *UserHeroList::current()) met.insert(hero->heroId);
    }

    // A key without a text is returned as it stands, so plain names pass through and a missing
    // translation shows in the diary.
    std::string called(const std::string& key) { return _texts.contains(key) ? _texts[key] : key; }
    // Amounts of zero are left out, so 5 coins and 2 power read "5 coins, 2 power".
    std::string told(const Price& price) {
        std::string text;
        for (auto [amount, name] : {std::pair(price.coin, "coins"), {price.credit, "crystals"}, {price.power, "power"}})
            if (amount) text += fmt::format(", {} {}", amount, name);
        for (auto [id, quantity] : price.items)
            text += fmt::format(", {} {}", quantity, called(LocalSettingData::current()->itemList.find(id)->name));
        // Each part was added with a leading comma and space, which are cut off here. For a price
        // of nothing the text is empty and substr(2) would throw, hence the minimum.
        return text.substr(std::min<std::size_t>(2, text.size()));
    }
    void write(const std::string& text) { fmt::print("{:5.1f}  {}\n", minutes, text); }
    void writeNew(const std::string& what, const std::string& more) { // unless it isn't
        if (!known.insert(what).second) return;
        news.push_back(minutes);
        write(fmt::format("    NEW {}: {}", what, more));
    }

    // The diary keeps fractions of a minute, while the server moves by whole seconds. The client's
    // clock is then set from the server's, so that both agree on what is open, free or due.
    void pass(double seconds) {
        minutes += seconds / 60;
        server->moveClock(std::chrono::seconds(static_cast<int>(seconds)));
        DateTimeHelper::setLocalServerTime(server->time());
    }
    // Blocks until the request has finished by letting the world run meanwhile. The callers test
    // the answer before they use it, since a refused request brings no value.
    template <class Result> auto send(Request<Result> request) {
        auto asked = connection.send(std::move(request));
        until([&] { return !asked.running(); });
        return asked.value();
    }
    void refresh() { // what no reply brings along
        ResponseParserHelper::handleLoginUserData(
            ask({{"i", {{"us", List()}, {"ui", List()}, {"uh", List()}, {"ut", List()}}}}).at("i").as_object(),
            LocalSettingData::current());
    }

    // A feature that no stage is listed for is open from the start. For the others it is the
    // player's own record of wins that counts, not what the server thinks.
    bool unlocked(const std::string& feature) const {
        auto& stages = LocalSettingData::current()->gameFeatureUnlockedDict;
        return !stages.contains(feature) || won.contains(ObjectExtensions::ToInt(stages.at(feature)));
    }

    // --- Deeds. Each says what it was, or nothing if there was nothing to do.

    using Done = std::string;

    // Takes all gifts of the page in one request, so the next call finds nothing left and the
    // caller's loop goes on to another deed.
    Done readLetters() {
        std::vector<int> gifts;
        if (auto page = send(ActionGetMessageList({}, 0, 50)))
            for (auto& letter : page->letters)
                if (letter.canBeTaken()) gifts.push_back(letter.messageID);
        if (gifts.empty() || !send(ActionClaimMessageReward(gifts))) return {};
        return fmt::format("took {} gifts out of letters", gifts.size());
    }
    Done takeDailyGift() {
        auto bonus = InfoController::GetInstance().getInstanceInfo<UserLoginBonusInfo>();
        // Only a known bonus that isn't due yet stops him. Without any record of one he asks the
        // server, which decides.
        if (bonus && bonus->nextClaimTime() > DateTimeHelper::getCurrentTimeStamp()) return {};
        return send(ActionClaimLoginBonus()) ? "took the day's gift" : "";
    }
    // Claims one task per call and fetches the list afresh each time, as a claim can change the
    // state of other entries.
    Done claimTasks(std::string_view name) {
        auto& list = TaskList::find(name);
        auto entries = send(ActionGetTaskList(list));
        if (!entries) return {};
        // The claim is sent only for a claimable entry, since the state is tested first. If the
        // server refuses it, the search goes on with the next entry instead of giving up.
        for (auto& entry : *entries)
            if (entry.state() == ClaimEntry::State::Claimable &&
                send(list.sections[static_cast<std::size_t>(entry.section)].claim(entry.id)))
                return called(entry.name) + ": " + called(entry.description);
        return {};
    }
    Done claimStageGoals() {
        auto goals = send(ActionGetAchievementList());
        if (!goals) return {};
        auto ids = StageBonuses::claimable(*goals);
        return !ids.empty() && send(ActionClaimAchievementReward(ids)) ? fmt::format("{} goals of stages", ids.size())
                                                                       : "";
    }
    Done thankGoddess() {
        auto wishes = send(ActionGetUserGoddessMissionInfo());
        if (!wishes || wishes->notClaimedMissionIdList.empty()) return {};
        auto& ids = wishes->notClaimedMissionIdList;
        // The server wants the ids as one bracketed text, so 3 and 5 are sent as [3,5].
        Dict fields{{"c", "gm"}, {"a", "g"}, {"v", fmt::format("[{}]", fmt::join(ids, ","))}};
        return send(claimRequest(ActionName::ACTION_CLAIM_GODDESSMISSION_REWARD, ids, fields)) ? "a gift of the goddess"
                                                                                               : "";
    }
    Done finishSideMission() {
        auto card = send(ActionGetSideMissionList());
        if (!card || !SideMissionState(*card, DateTimeHelper::getCurrentTimeStamp()).done) return {};
        return send(ActionClaimSideMissionReward()) ? "a card of small tasks" : "";
    }
    Done trade() {
        auto events = send(ActionGetEventList());
        if (!events) return {};
        for (auto& event : *events)
            for (auto& task : event.eventTaskList)
                if (task.entry(static_cast<EventType>(event.type)).state() == ClaimEntry::State::Claimable &&
                    send(ActionClaimEventReward(event.id, task.event_task_id)))
                    return called(event.name) + ": " + called(task.name);
        return {};
    }

    Done takeBasket() { // which the tour through the lobby leads to, after the first stage
        // The name must be the one in the list of deeds, as writeNew() puts it into known. That
        // makes this a purchase he makes only once.
        if (won.empty() || known.contains("newcomer's basket")) return {};
        auto lists = send(ActionGetShopProductList(ShopProductType::HeroPackage));
        if (!lists) return {};
        for (auto& product : lists->shopProducts)
            if (product->product_ID == LocalSettingData::current()->tuto_gift_pack_id &&
                send(ActionBuyProduct(*product)))
                return "a basket of coins, almost free";
        return {};
    }

    // Tries the cheapest way first: a free summon, then a ticket, then a banner he can pay for,
    // and crystals last. A full roster rules out all of them.
    Done summon() {
        auto user = User::current();
        if (user->hero_limit <= std::ssize(*UserHeroList::current())) return {};
        bool isFree = user->hero_summon_free_ts + LocalSettingData::current()->heroSummonFreeInterval <=
                      DateTimeHelper::getCurrentTimeStamp();
        auto owned = Price::owned();
        constexpr int reserve = 60, ticket = 9001;
        // Exactly one of the last two arguments is true: a free summon leaves the ticket alone,
        // and a ticket is spent only when nothing is free.
        if (isFree || owned.items[ticket] > 0) return greet(send(ActionHeroSummon(1, 0, isFree, !isFree)));
        for (auto& banner : LocalSettingData::current()->summonPromoDataList)
            if (banner->type != 1 && banner->eventValid() && Price::of(banner->requirementDict).affordable())
                return greet(send(ActionHeroSummon(banner->hero_summon_id, 0, false, false)));
        auto first = LocalSettingData::current()->summonPromoDataList.find(1);
        // The reserve stays untouched: if a summon costs 50 crystals, he needs 110 before he
        // spends them.
        if (user->credit < first->credit() + reserve) return {};
        return greet(send(ActionHeroSummon(1, 0, false, false)));
    }
    Done callWithChips() {
        for (auto& chips : DatabaseZManager::getDataFromDB<SummonChipData>(QueryEnum::GetSummonChipList)) {
            auto price = Price::of(chips->requirementDict);
            if (price.affordable()) return greet(send(ActionHeroSummon(chips->hero_summon_id, 0, false, false)));
            // He wishes only for heroes whose chips he has begun to collect; otherwise the diary
            // would list everybody who can be called.
            if (Price::owned().items[chips->requirementItemId] > 0) wish("to call " + nameOf(chips->hero_id), price);
        }
        return {};
    }
    // Turns the heroes of a summon into the deed's text. A failed request or an empty list gives
    // an empty string, so it counts as nothing done.
    Done greet(Answer<std::vector<UserHeroPtr>> heroes) {
        std::string names;
        if (heroes)
            for (auto& hero : *heroes) {
                auto name = fmt::format("{} {}★", nameOf(hero->heroId), hero->heroData->rarity);
                names += (names.empty() ? "" : ", ") + name;
                // Somebody he has met before is named in the text but is not news again. Within
                // one draw of twins only the first counts.
                if (!met.insert(hero->heroId).second) continue;
                news.push_back(minutes);
                write("    met " + name);
            }
        return names.empty() ? "" : names + " came";
    }
    std::string nameOf(int hero_id) { return called(LocalSettingData::current()->heroDataList.find(hero_id)->name); }

    // The best of each element; the best of all leads. He counts in what they may become.
    std::vector<UserHeroPtr> best() {
        std::vector<UserHeroPtr> all(UserHeroList::current()->begin(), UserHeroList::current()->end()), team, others;
        // Attack weighs eight times as much as health, and what he has now is added to what he can
        // reach. With attack 100 of 300 and health 500 of 1500 a hero gets 400 * 8 + 2000 = 5200.
        // The sort is stable, so equals keep the order of the roster.
        std::ranges::stable_sort(all, std::greater(), [](auto& hero) {
            return (hero->realAtk() + hero->heroData->max_attack) * 8 + hero->realHp() + hero->heroData->max_hp;
        });
        // Since all are sorted, the first of each element is also its best, and the first in the
        // team is the best of all. Whoever shares an element with a stronger one waits in others,
        // still in order.
        for (auto& hero : all) {
            bool isNew = std::ranges::none_of(
                team, [&](auto& member) { return member->heroData->element == hero->heroData->element; });
            (isNew ? team : others).push_back(hero);
        }
        // With fewer than four elements in the roster, the next strongest fill the team whatever
        // their element.
        for (auto& hero : others)
            if (team.size() < 4) team.push_back(hero);
        return team;
    }
    // Also whoever is nearest to evolving, until he has seen how that goes
    std::vector<UserHeroPtr> favourites() {
        // The nearest is put in front and may then stand in the list twice. levelUp() and evolve()
        // stop at their first success, so the earlier place only means that he is served first.
        auto heroes = best();
        if (known.contains("evolve")) return heroes;
        UserHeroPtr nearest;
        std::size_t fewest = 100;
        for (auto& hero : *UserHeroList::current())
            for (auto& path : LocalSettingData::current()->evolveDataList)
                if (path->evolve_from == hero->heroId)
                    if (auto missing = priceOf(*path).lacking().items.size(); missing < fewest)
                        fewest = missing, nearest = hero;
        if (nearest) heroes.insert(heroes.begin(), nearest);
        return heroes;
    }
    Done chooseTeam() {
        auto heroes = best();
        // A copy: the client's own team isn't touched until the server has been asked and
        // refresh() has brought the result.
        UserHeroTeam team = *UserHeroTeam::list().front();
        bool changed = false;
        for (std::size_t place = 0; place < heroes.size(); ++place) {
            auto& member = team.teamHeroDict[UserHeroTeam::ownRolls[place]];
            // Compared before the place is overwritten. The same heroes in other places count as a
            // change too, since the first place leads.
            changed |= !member || member->userHeroId != heroes[place]->userHeroId;
            member = heroes[place];
        }
        // Without this the deed would report a better team each time it is called, and
        // lookAround() would repeat it up to its limit.
        if (!changed) return {};
        bool sent = static_cast<bool>(send(ActionManageTeam({{0, team}}, -1)));
        refresh();
        return sent ? "a better team" : "";
    }

    // --- Growth

    void wish(const std::string& what, const Price& price) {
        // Each wish is written once, but the savings are worked out on every call, because
        // savedCoins is reset in the meantime.
        auto lacking = price.lacking();
        if (wishes.insert(what).second) write(fmt::format("        lacks {} {}", told(lacking), what));
        // Saves only if coins are all that is lacking, and then the whole price, not just the
        // difference. With 3000 coins and a price of 5000, savedCoins becomes 5000, so levelUp()
        // finds 3000 - 5000 below zero and spends nothing.
        if (lacking.coin && lacking == Price{.coin = lacking.coin}) savedCoins = std::max(savedCoins, price.coin);
    }
    Done levelUp() {
        auto settings = LocalSettingData::current();
        int unit = ObjectExtensions::ToInt(settings->heroUpgradeRequirementDict.at("requirement").at("coin"));
        for (auto& hero : favourites()) {
            if (hero->reachedMaxLevel()) continue;
            auto row = settings->heroLevelDataList.find(hero->heroData->exp_type, hero->level);
            // Rounds up to whole units: with a unit of 10 and 95 points to go, (95 + 9) / 10 gives
            // 10 units, which cost 100 coins. He pays for full levels only.
            int units = (row->exp - hero->exp + unit - 1) / unit;
            if (units * unit > User::current()->coin - savedCoins) continue;
            if (send(ActionHeroUpgrade(hero->userHeroId, units, hero->level, hero->exp)))
                return fmt::format("{} learned", nameOf(hero->heroId));
        }
        return {};
    }
    Done evolve() {
        for (auto& hero : favourites())
            for (auto& path : LocalSettingData::current()->evolveDataList) {
                // Wishes are noted only for heroes who have reached their highest level, so what
                // is lacking is then a matter of price alone.
                if (path->evolve_from != hero->heroId || !hero->reachedMaxLevel()) continue;
                auto price = priceOf(*path);
                auto into = nameOf(path->evolve_into);
                if (!price.affordable())
                    wish("to make " + into, price);
                else if (send(ActionHeroEvolution(hero->userHeroId, *path)))
                    return fmt::format("{} became {}", nameOf(hero->heroId), into);
            }
        return {};
    }
    std::vector<UserHeroPtr> spare() { // nobody's favourites, the weakest first
        std::vector<UserHeroPtr> heroes;
        for (auto& hero : *UserHeroList::current())
            if (hero->teamList.empty() && !hero->locked) heroes.push_back(hero);
        // Rarity comes before level as long as levels stay below 1000: rarity 3 at level 50 gives
        // 3050 and goes before rarity 4 at level 1, which gives 4001.
        std::ranges::stable_sort(heroes, {}, [](auto& hero) { return hero->heroData->rarity * 1000 + hero->level; });
        return heroes;
    }
    // Looks for a recipe whose heroes are all at hand and only then at its price, so a wish to
    // merge means that just coins or items are lacking.
    Done merge() {
        for (auto& recipe : DatabaseZManager::getDataFromDB<HeroMergeData>(QueryEnum::GetHeroMergeList)) {
            std::vector<int> taken;
            int missing = 0;
            // The pair is a copy, so counting quantity down leaves the recipe as it is. What
            // remains of it is the number still missing; if two are needed and one is spare,
            // missing grows by 1.
            for (auto [hero_id, quantity] : recipe->requireHeroes) {
                for (auto& hero : spare())
                    if (quantity > 0 && hero->heroId == hero_id) taken.push_back(hero->userHeroId), --quantity;
                missing += quantity;
            }
            if (missing) continue;
            Price price{.coin = recipe->cost};
            for (auto [id, quantity] : recipe->requireItems) price.items[id] = quantity;
            if (!price.affordable())
                wish("to merge " + nameOf(recipe->hero_id), price);
            else if (send(ActionHeroMerge(recipe->hero_merge_id, taken)))
                return "merged " + nameOf(recipe->hero_id);
        }
        return {};
    }
    Done swallow() {
        constexpr int fiveStars = 5;
        auto heroes = best();
        if (!known.contains("awaken")) std::ranges::copy(spare(), std::back_inserter(heroes)); // he tries it on anybody
        for (auto& hero : heroes) {
            // Asks for the step after those he has already made. There is no row when no further
            // step exists, and such a hero is passed over.
            auto row =
                LocalSettingData::current()->heroSwallowDataList.find(hero->heroData->element, hero->swallowCount + 1);
            if (hero->heroData->grade < fiveStars || !row) continue;
            std::vector<int> meals;
            // spare() gives the weakest first, so these are eaten first. The hero himself has to
            // be left out, because he may be a spare one too while the player tries it on anybody.
            for (auto& meal : spare())
                if (meal != hero && std::ssize(meals) < row->swallowRequireGroupQty &&
                    std::ranges::count(hero->heroData->swallowRequireGroupList, meal->heroData->swallow_group))
                    meals.push_back(meal->userHeroId);
            Price price{.coin = row->coinRequired, .items = row->itemRequirementDict};
            // Too few meals end it before the price is looked at, so no wish is noted that coins
            // and items couldn't fulfil.
            if (std::ssize(meals) < row->swallowRequireGroupQty) continue;
            if (!price.affordable())
                wish("to awaken " + nameOf(hero->heroId), price);
            else if (send(ActionHeroSwallow(hero->userHeroId, meals, row->itemRequirementDict)))
                return nameOf(hero->heroId) + " awakened";
        }
        return {};
    }
    Done trainSkill() {
        constexpr int expOfBook = 100;
        auto settings = LocalSettingData::current();
        for (auto& hero : best()) {
            auto skill = settings->skillDataList.find(hero->heroData->active_skill_id);
            auto rows = DatabaseZManager::getDataFromDB<HeroSkillLevel>(
                QueryEnum::GetHeroSkillLevelByMaxLv_MaxLvExp_Lv,
                {skill->max_level, skill->max_level_exp, hero->activeSkillLevel});
            // The rows are tested before the first is used below.
            if (rows.empty() || hero->activeSkillLevel >= skill->max_level) continue;
            // The experience of a step is paid in books of 100, so 300 points take 3. The item
            // isn't known yet and is found in the loop below, by the hero's element.
            SkillStep step{0, rows[0]->exp / expOfBook, rows[0]->coin, rows[0]->skillCountdown};
            for (auto& item : settings->itemList)
                if (item->itemType() == Item::ItemType::SkillExpMaterial && item->subtype == hero->heroData->element)
                    step.itemId = item->item_id;
            Price price{.coin = step.coin, .items = {{step.itemId, step.books}}};
            if (!price.affordable())
                wish("to train the skill of " + nameOf(hero->heroId), price);
            else if (send(ActionActiveSkillUpgrade(hero->userHeroId, step)))
                return nameOf(hero->heroId) + "'s skill got better";
        }
        return {};
    }
    Done raiseTalent() { // at first he tries it on anybody
        for (auto& hero : known.contains("raise a talent") ? best() : spare())
            for (auto& [place, talent] : hero->talentDict) {
                auto quote = TalentQuote::toRaise(*hero->heroData, talent, talent.talent_lv + 1);
                if (!quote.items.affordable())
                    wish("to raise a talent of " + nameOf(hero->heroId), quote.items);
                else if (send(ActionTalentUpgrade(hero->userHeroId, place, talent.talent_lv + 1, TalentPayment::Items)))
                    return called(talent.heroTalentData->name) + " got better";
            }
        return {};
    }
    // Counts the whole roster, but parts only with spare heroes, one per call. Of three alike with
    // one in a team, one spare hero goes and the other stays, since two are kept.
    Done partWithSomebody(bool retire) { // of whom he has others
        std::map<int, int> count;
        for (auto& hero : *UserHeroList::current()) ++count[hero->heroId];
        constexpr int keep = 2;
        for (auto& hero : spare())
            if (count[hero->heroId] > keep) {
                std::vector<int> ids{hero->userHeroId};
                if (send(retire ? ActionHeroRetire(ids) : ActionHeroSell(ids)))
                    return fmt::format("{} {}", nameOf(hero->heroId), retire ? "retired" : "was sold");
            }
        return {};
    }

    // --- Missions

    Done useKey() {
        // The request comes last in the condition, so it is sent only for a closed theme that
        // takes a key, and when he owns enough of them.
        for (auto& theme : LocalSettingData::current()->themeList)
            if (auto key = ThemeKey::of(*theme); key.needed && ThemeKey::owned(key.item_id) >= key.needed &&
                                                 !ThemeAccess(*theme).isOpen() &&
                                                 send(ActionUnlockTheme(theme->theme_id)))
                return called(theme->name) + " is open";
        return {};
    }
    Done gatherStar() {
        auto summary = ask({{"i", {{"st", Dict()}, {"se", Dict()}}}}).at("i").as_object();
        if (!summary.at("se").is_null()) return {};
        for (auto& star : summary.at("st").as_array()) {
            Price price = Price::of(star.at("requirement").as_object());
            if (!price.affordable()) continue;
            auto reply = ask({{"c", "s"}, {"a", "e"}, {"s", star.at("star_id")}, {"p", 0}});
            refresh();
            if (reply.at("suc") == 1) return "began to gather a star";
        }
        return {};
    }
    static constexpr int lastStoryStage = 10;
    // He wins at least each second try. The story asks for some skill: there luck alone wins hardly any.
    void weigh(int map_id) {
        // RUNS sets the number of rehearsals, 5 if it is absent. More runs make the shares more
        // exact but take longer.
        auto* wanted = std::getenv("RUNS");
        int runs = wanted ? std::stoi(wanted) : 5;
        int beginner = rehearse(GoodPlayer(3), runs), lucky = rehearse(LuckyPlayer(), runs);
        write(fmt::format("        of {} tries he would win {}, and luck {}", runs, beginner, lucky));
        // Of 5 runs the beginner must win at least 3, since 2 * 2 is less than 5, and luck at most
        // 1. With 40 runs the limits are 20 and 8. The limit for luck holds only for the first ten
        // stages.
        EXPECT_GE(2 * beginner, runs) << "stage " << map_id;
        if (map_id <= lastStoryStage) EXPECT_LE(5 * lucky, runs) << "stage " << map_id;
    }
    // Plays a stage to its end, lets the time for it pass and keeps the record. Returns whether he
    // won; a defeat changes only tries, the clock and the diary.
    bool play(int map_id) {
        auto map = LocalSettingData::current()->mapList.find(map_id);
        constexpr int helper = 900001, rolls = 3, turnTime = 14, otherScreens = 50;
        enterMission(map_id, helper);
        if (weighsStages && !tries[map_id]) weigh(map_id);
        // Seeded after the rehearsals, so these can't shift the real game. Draw 2, stage 3 and the
        // first try give 20000 + 300 + 1 = 20301: the same draw repeats exactly, while a second
        // try meets other luck.
        run->random = Random(10000 * luck + static_cast<std::uint32_t>(100 * map_id + ++tries[map_id]));
        startBattle();
        // The name is qualified because play(int) hides the one of the base class.
        StageTest::play(GoodPlayer(rolls));
        bool success = run->leaderHero()->currentHp() > 0;
        // After a defeat the turns of the unfinished part are added. Ten turns then take 10 * 14 +
        // 50 = 190 seconds, a little over three minutes.
        int turns = run->totalTurn + (success ? 0 : run->currentTurn);
        pass(turns * turnTime + otherScreens);
        write(fmt::format(
            "{}{} in {} turns, with {:.0f}% left{} | level {}, {} coins, {} crystals, {} energy, {} heroes",
            success ? "won " : "LOST ", called(map->name), turns,
            100. * run->leaderHero()->currentHp() / run->leaderHero()->maxHp(),
            run->chestOpenedList.empty() ? "" : ", and a chest", User::current()->level, User::current()->coin,
            User::current()->credit, User::current()->energy, UserHeroList::current()->size()));
        bool isBoss = Themes::find(map->theme_id)->missionThemeType == MissionThemeType::WorldBoss; // whom all weaken
        // Must come before the insertion below, which would make a first win look like an old one.
        // The boss of all players counts as news at the first try, won or lost.
        if (isBoss ? tries[map_id] == 1 : success && !won.contains(map_id)) news.push_back(minutes);
        // Success is tested first, so a defeat never enters won. The insertion succeeds only for
        // the first win, which for a story stage must come by the third try.
        if (success && won.insert(map_id).second && map_id <= lastStoryStage)
            EXPECT_LE(tries[map_id], 3) << "stage " << map_id;
        return success;
    }

private:
    std::map<std::string, std::string> _texts;
};
