/*
 * Reads what claimed gifts have brought, updates the player's data with it and lets the gifts fly
 * to the lobby's bars. A request's parse function turns the reply into a Claim; claimAndFly wraps
 * that function so that flights and the presentation of heroes start as soon as the reply is read.
 * A shared hold keeps the bars at their old amounts from before the request until the last flight
 * has let go of it. The routines are started on the World, so they don't depend on the screen that
 * asked.
 */
#include "game/rewards/Claim.h"

#include "engine/input/Input.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/net/ActionName.h"
#include "game/net/ServerConnection.h"
#include "game/rewards/NewHero.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/RewardFlyIn.h"
#include "game/ui/UIRoot.h"

#include <boost/json/serialize.hpp>

using boost::json::serialize;

namespace {
constexpr float openingTime = 0.5f, flyingTime = 0.8f; // of a gift with several things, and to the bars

std::vector<HeroDataPtr> newAmong(const std::vector<UserHeroPtr>& changed) {
    std::vector<HeroDataPtr> heroes;
    for (auto& hero : changed)
        if (hero->isNew && hero->heroData) heroes.push_back(hero->heroData);
    return heroes;
}

// Several gifts may change the same stack or hero: the last state counts, and a stack that got empty is left out.
class Changes {
public:
    // Only collects; nothing reaches the player's data before apply().
    void add(const Dict& given) {
        merge(_items, listAt(given, "user_item_list"), "user_item_id");
        merge(_heroes, listAt(given, "user_hero_list"), "user_hero_id");
    }
    std::vector<HeroDataPtr> apply() { // and tells who is new
        std::erase_if(_items, [](const Value& stack) {
            int quantity = 0;
            readOptional(stack.get_object(), "qty", quantity);
            return quantity < 1;
        });
        if (!_items.empty()) ResponseParserHelper::update({{"user_item_list", List(_items.begin(), _items.end())}});
        if (_heroes.empty()) return {};
        return newAmong(
            ResponseParserHelper::updateUserHeroes({{"user_hero_list", List(_heroes.begin(), _heroes.end())}}, true));
    }

private:
    // A later entry replaces an earlier one with the same id and goes to the end: stack 5 with qty
    // 3, then stack 5 with qty 7, leaves one entry with 7. Entries need the id key, because at()
    // throws without it.
    static void merge(std::vector<Value>& all, const List& more, std::string_view id) {
        for (auto& entry : more) {
            if (!entry.is_object()) continue;
            std::erase_if(all, [&](const Value& known) { return known.at(id) == entry.at(id); });
            all.push_back(entry);
        }
    }
    std::vector<Value> _items, _heroes;
};

// Each result has what it gave; those of achievements have it under "reward", with the next achievement beside it.
Claim readResults(const std::vector<int>& ids, const Dict& results, bool nested) {
    // Goes by the order of the ids and skips those without a result. Rewards are added up over all
    // of them, while `next` is overwritten each time, so the last result read decides it.
    Claim claim;
    Changes changes;
    for (int id : ids) {
        auto* value = results.if_contains(std::to_string(id));
        if (!value || !value->is_object()) continue;
        auto& result = value->get_object();
        // Nested, the changed stacks and heroes lie beside the inner "reward", one level deeper:
        // result, "reward", "reward". Otherwise they lie in the result itself.
        auto& given = nested ? objectAt(result, "reward") : result;
        Reward& reward = claim.rewards[id] = Reward(objectAt(given, "reward"));
        claim.reward.addReward(reward);
        changes.add(given);
        claim.next = objectAt(result, "next");
    }
    claim.heroes = changes.apply();
    return claim;
}

Claim readClaim(const std::vector<int>& ids, const Dict& reply) {
    if (reply.contains("claim_result_list")) {
        auto& results = objectAt(reply, "claim_result_list");
        // The results are taken to be those of the first ids: with 11, 12 and 13 asked for and two
        // results, only 11 and 12 are looked up.
        return readResults({ids.begin(), ids.begin() + std::min(ids.size(), results.size())}, results, true);
    }
    if (reply.contains("reward_list")) {
        auto& rewards = objectAt(reply, "reward_list");
        std::vector<int> granted;
        // Here the reply's keys say which ids were granted, whatever was asked for. JSON keys are
        // text, hence the conversion.
        for (auto& [id, value] : rewards) granted.push_back(ObjectExtensions::ToInt(Value(id)));
        return readResults(granted, rewards, false);
    }
    if (!reply.contains("reward")) throw std::invalid_argument("reward is missing");
    Claim claim;
    if (auto given = ResponseParserHelper::updateReward(reply)) {
        claim.reward = std::move(given->reward);
        claim.heroes = newAmong(given->heroes);
    }
    // A single reward isn't divided among the ids: each gets the whole of it, so that whichever
    // icon is shown can let it fly. claim.reward still counts it once.
    for (int id : ids) claim.rewards[id] = claim.reward;
    return claim;
}

// Takes the reward and the hold by value, since both must last through the waits. The position is
// read before the first wait, and the icon isn't touched after it.
Routine fly(Ref<UI_MessageIconNode> icon, Reward reward, BarHold hold) {
    auto& picture = *icon->icon;
    glm::vec3 from = picture.object().worldPosition();
    Ref<Object> gift;
    if (picture.spriteName() == "gift" || picture.spriteName() == "parcel") {
        gift = PoolHelper::QuickSpawn(PoolType::UI, "OpenGift", &UIRoot::GetInstance().scene());
        gift->setWorldPosition(from);
        Object &fan = gift->child(0), &end = gift->child(1);
        createFlyingRewardSprite(picture, end, reward, *fan.component<Widget>());
        // The pieces now start from where the opened gift has put them, not from the icon.
        from = end.worldPosition();
        co_await seconds(openingTime);
    }
    TweenHelper::claimRewardEffect(LobbySceneController::GetInstance().bars().rewardTargets(), reward,
                                   {.coinFrom = from, .expFrom = from, .giftFrom = from});
    co_await seconds(flyingTime);
    // Let go before the fading, so that the bars needn't wait for it. If other flights share the
    // hold, the last of them frees the bars.
    hold.reset();
    if (!gift) co_return;
    co_await seconds(0.5f); // what has risen fades
    // Asked again, because the object may have gone during the wait.
    if (gift) gift->destroy();
}

Routine present(std::vector<HeroDataPtr> heroes, float flight) {
    {
        // The braces end the lock before the popup opens, which needs the player's taps.
        InputLock step;
        co_await seconds(flight);
    }
    co_await ShowNewHeroes(heroes);
}
} // namespace

Request<Claim> claimRequest(ActionName name, std::vector<int> ids, Dict fields) {
    fields["i"] = R"({"us":[]})";
    // The ids go into the parser, because a reply with a single "reward" doesn't name them.
    return {name, std::move(fields), [ids = std::move(ids)](const Dict& reply) {
                Claim claim = readClaim(ids, reply);
                // Applied after the gifts, so the account's state in the reply comes last.
                if (reply.contains("i")) ResponseParserHelper::update(objectAt(reply, "i"));
                return claim;
            }};
}

Request<Claim> ActionClaimAchievementReward(std::vector<int> achievement_id_list) {
    // Copied before the vector is moved away below.
    List ids(achievement_id_list.begin(), achievement_id_list.end());
    return claimRequest(ActionName::ACTION_CLAIM_ACHIEVEMENT_REWARD, std::move(achievement_id_list),
                        {{"c", "a"}, {"a", "g"}, {"l", serialize(ids)}});
}

Asked<Claim> claimAndFly(Request<Claim> request, ClaimIcons icons) {
    // The hold is taken now, before the request is sent, because parsing already changes the
    // amounts that the bars show. Each flight gets a copy of it; if none starts, the bars are free
    // once the request is gone.
    request.parse = [parse = std::move(request.parse), icons = std::move(icons), hold = holdBars()](const Dict& reply) {
        Claim claim = parse(reply);
        for (auto& [id, shown] : icons)
            if (auto given = claim.rewards.find(id); given != claim.rewards.end())
                for (auto& icon : shown)
                    if (icon) flyReward(*icon, given->second, hold);
        // Waits as long as the flight of the whole reward, so heroes appear after the gifts have
        // landed.
        if (!claim.heroes.empty()) World::current().start(present(claim.heroes, flightTime(claim.reward)));
        return claim;
    };
    return ServerConnection::GetInstance().ask(std::move(request), IfRefused::AskAgain);
}

void flyReward(UI_MessageIconNode& icon, const Reward& reward, BarHold hold) {
    // A caller without a hold gets one for this flight alone.
    World::current().start(fly(&icon, reward, hold ? std::move(hold) : holdBars()));
}

float flightTime(const Reward& reward) {
    // 0.5 + 0.8 = 1.3 seconds for several things, 0.8 for one.
    return reward.ContainMultipleRewards() ? openingTime + flyingTime : flyingTime;
}

BarHold holdBars() {
    return LobbySceneController::GetInstance().holdCounters();
}
