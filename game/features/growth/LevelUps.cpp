/*
 * Keeps purchases that the server hasn't confirmed as units per hero, and works out the shown hero
 * and coins from the account plus those units. buy adds to waiting; the countdown of sendLater, or
 * send, leads to post, which moves waiting to sent and asks the server. The units go as the reply
 * is parsed, and a hero with none left loses his entry, which is how pending knows that all is
 * settled.
 */
#include "game/features/growth/LevelUps.h"

#include "engine/base/AtEnd.h"
#include "engine/base/Log.h"
#include "game/launch/Launch.h"
#include "game/model/Entries.h"
#include "game/model/HeroRequests.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/model/UserHeroHelper.h"
#include "game/model/UserHeroList.h"
#include "game/net/ServerConnection.h"

#include <fmt/format.h>

namespace {
constexpr double sendDelay = 2;

// The levels that so much experience brings him. Their gains come on top of his own strength, which the server knows
// better than the tables do.
UserHeroPtr trained(const UserHero& before, int exp) {
    // The climb happens on a copy, so the account's hero stays as the server last described him.
    auto hero = std::make_shared<UserHero>(before);
    auto& rows = LocalSettingData::current()->heroLevelDataList;
    hero->exp += exp;
    while (!hero->reachedMaxLevel()) {
        auto row = rows.find(hero->heroData->exp_type, hero->level);
        // Experience is used up level by level. With 30 at hand, 250 added and rows of 100 and
        // 150, 280 pays for both levels and 30 is left towards the third. A missing row ends the
        // climb too.
        if (!row || hero->exp < row->exp) break;
        hero->exp -= row->exp;
        auto gain = UserHeroHelper::gainOfLevel(*hero->heroData, hero->level);
        hero->hp += gain.hp;
        hero->attack += gain.atk;
        ++hero->level;
        auto next = rows.find(hero->heroData->exp_type, hero->level);
        // At the highest level nextLevelExp keeps its last value, so it can't serve to tell that
        // he is done; buy asks reachedMaxLevel for that.
        if (next && !hero->reachedMaxLevel()) hero->nextLevelExp = next->exp;
    }
    return hero;
}
} // namespace

LevelUps::LevelUps() {
    HeroChanges::GetInstance().addSource(this, *this);
    gameRestarts().add(this, [this] { _bought.clear(); });
}

UserHeroPtr LevelUps::shown(const UserHeroPtr& hero) const {
    auto bought = _bought.find(hero->userHeroId);
    if (bought == _bought.end()) return hero;
    // Units under way still count, since the account lacks them until the reply is parsed.
    int units = bought->second.waiting + bought->second.sent;
    return trained(*hero, units * UserHeroHelper::levelPrice().exp());
}

int LevelUps::coins() const {
    int units = 0;
    for (auto& [id, bought] : _bought) units += bought.waiting + bought.sent;
    return std::max(0, User::current()->coin - units * UserHeroHelper::levelPrice().coin);
}

int LevelUps::unitsToNextLevel(const UserHero& shown) const {
    if (shown.nextLevelExp <= 0) return 0; // there is no such level
    int exp = UserHeroHelper::levelPrice().exp();
    // Rounds up to whole units: 250 missing at 100 a unit gives (250 + 99) / 100 = 3. At least one
    // is charged, even if he already has the experience.
    return std::max(1, (shown.nextLevelExp - shown.exp + exp - 1) / exp);
}

int LevelUps::coinsToNextLevel(const UserHero& shown) const {
    return shown.reachedMaxLevel() ? 0 : unitsToNextLevel(shown) * UserHeroHelper::levelPrice().coin;
}

LevelUps::Share LevelUps::affordableShare(const UserHero& shown) const {
    auto unit = UserHeroHelper::levelPrice();
    // Division and multiplication drop the part of a unit: 1250 coins at 200 a unit give 1200.
    Share share{coins() / unit.coin * unit.coin};
    if (shown.nextLevelExp > 0)
        share.bar =
            static_cast<float>(shown.exp + share.coins * unit.expPerCoin) / static_cast<float>(shown.nextLevelExp);
    return share;
}

bool LevelUps::buy(const UserHeroPtr& hero) {
    // Priced from the shown hero, so that a second quick tap pays for the level after the one just
    // bought.
    auto now = shown(hero);
    int units = unitsToNextLevel(*now);
    if (now->reachedMaxLevel() || units == 0 || coinsToNextLevel(*now) > coins()) return false;
    _bought[hero->userHeroId].waiting += units;
    sendLater(hero->userHeroId);
    return true;
}

void LevelUps::sendLater(int userHeroId) {
    auto name = fmt::format("levels of hero {}", userHeroId);
    World& world = World::current();
    // Each tap starts the countdown anew under the hero's own name: taps at 0, 1 and 1.5 seconds
    // lead to one request at 3.5, and other heroes' countdowns run on.
    world.stopRoutine(name);
    world.start(after(sendDelay,
                      [this, userHeroId] {
                          auto bought = _bought.find(userHeroId);
                          if (bought == _bought.end() || bought->second.waiting == 0) return;
                          if (bought->second.sent > 0) return sendLater(userHeroId); // one after the other
                          World::current().start(post(userHeroId));
                      }),
                name);
}

bool LevelUps::pending() const {
    return !_bought.empty();
}

Routine LevelUps::send() {
    while (!_bought.empty()) {
        // Gathered first, because post can erase entries of the map being walked. Heroes with a
        // request under way are looked at again in the next frame.
        std::vector<int> idle;
        for (auto& [id, bought] : _bought)
            if (bought.sent == 0) idle.push_back(id);
        for (int id : idle) World::current().start(post(id));
        co_await nextFrame();
    }
}

Routine LevelUps::post(int userHeroId) {
    auto hero = UserHeroList::current()->find(userHeroId);
    auto& bought = _bought[userHeroId];
    // Taps made while the request travels collect in waiting again and go with the next one.
    bought.sent = std::exchange(bought.waiting, 0);
    // Runs from the parsing and again when the routine ends. The shared flag lets only the first
    // count; otherwise the second could wipe the sent units of a later request.
    auto answered = [this, userHeroId, done = std::make_shared<bool>()] {
        if (std::exchange(*done, true)) return;
        auto bought = _bought.find(userHeroId);
        if (bought == _bought.end()) return;
        bought->second.sent = 0;
        if (bought->second.waiting == 0) _bought.erase(bought);
    };
    AtEnd however(answered);
    if (!hero || bought.sent == 0) co_return;
    // The amount is copied into the request here. Don't use the reference after the wait, as the
    // reply may have erased its entry.
    auto request = ActionHeroUpgrade(userHeroId, bought.sent, hero->level, hero->exp);
    request.parse = [answered, parse = std::move(request.parse)](const Dict& reply) {
        answered(); // from here on the account has it
        return parse(reply);
    };
    if (co_await ServerConnection::GetInstance().ask(std::move(request))) co_return;
    logError("ActionHeroUpgrade Error: hero {}, level {}, experience {}", userHeroId, hero->level, hero->exp);
    _bought.clear(); // what was shown isn't true: the game begins anew with what the server has
    restartGame();
}
