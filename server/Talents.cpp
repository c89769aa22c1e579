/*
 * Changes the talents of an account's heroes on request: raises their levels, moves them to
 * another hero, removes them, or draws for one more slot. The handlers look up the hero, refuse
 * what isn't allowed by throwing Refusal, take the price from the rule tables and pay it through
 * the context before making the change it buys. talentTopic hands them out together with a section
 * that shows the bonuses awake draws with.
 */
#include "game/model/AwakeChance.h"
#include "server/Replies.h"
#include "server/Requests.h"

namespace {
constexpr int payWithItems = 1;

int elementOf(const Account::Hero& hero) {
    auto definition = Rules::tables().heroDataList.find(hero.hero_id);
    return definition ? definition->element : 0;
}
Account::Talent& talentAt(Account::Hero& hero, int slot) {
    auto talent = hero.talents.find(slot);
    if (talent == hero.talents.end()) throw Refusal("[[error_unknown]]");
    return talent->second;
}
// Text, because the price dictionaries have the rate as a key; upgrade turns it back into a
// number. A talent without a row counts as rate 1.
std::string rateOf(const Account::Talent& talent) {
    auto row = Rules::tables().heroTalentDataList.find(talent.id);
    return std::to_string(row ? row->rate : 1);
}

int groupOf(const Account::Talent& talent) {
    auto row = Rules::tables().heroTalentDataList.find(talent.id);
    return row ? row->group : 0;
}

void upgrade(RequestContext& context) {
    auto& hero = context.hero(context.number("h"));
    auto& talent = talentAt(hero, context.number("l"));
    int target = context.number("v");
    if (target <= talent.level) throw Refusal("[[error_unknown]]");
    // Levels are bought one at a time, each at its own price: from level 2 to v = 4, the steps for
    // 3 and 4 are paid. The level rises after its step is paid.
    for (; talent.level < target; ++talent.level) {
        auto step = Rules::tables().heroTalentLevelDataList.find(std::stoi(rateOf(talent)), talent.level + 1);
        if (!step) throw Refusal("[[common_reach_max_lv]]");
        if (context.number("o") == payWithItems)
            context.pay({{"item", step->tryGetOption1_subDict(elementOf(hero))}});
        else
            context.pay({{"credit", step->tryGetOption2_credit()}});
    }
}

// The giving hero leaves; each of its talents that is named goes to a free slot.
void inherit(RequestContext& context) {
    int from = context.number("s"), to = context.number("h");
    auto giver = context.takeHero(from);
    auto& hero = context.hero(to);
    Value slots = context.json("l");
    if (!slots.is_object()) throw Refusal("[[error_unknown]]");
    auto option = context.number("o") == payWithItems ? "1" : "2";
    if (!Rules::tables().heroTalentInheritRequirementDict.contains(option)) throw Refusal("[[error_unknown]]");
    // Talents placed in earlier passes are already in hero.talents, so two of one group, or two
    // for the same target, are refused as well.
    for (auto& [source, target] : convertedMap(slots.get_object())) {
        auto& talent = talentAt(giver, source);
        if (target < 1 || target > hero.slots || hero.talents.contains(target)) throw Refusal("[[error_unknown]]");
        for (auto& [slot, known] : hero.talents) // a hero has one of each kind
            if (groupOf(known) == groupOf(talent)) throw Refusal("[[common_talent_warning_4]]");
        // The price lies under option, then rate; paid with items it has one more layer, by the
        // element of the receiving hero.
        auto& price = objectAt(objectAt(Rules::tables().heroTalentInheritRequirementDict, option), rateOf(talent));
        context.pay(context.number("o") == payWithItems ? objectAt(price, std::to_string(elementOf(hero))) : price);
        hero.talents[target] = talent;
    }
}

void remove(RequestContext& context) {
    auto& hero = context.hero(context.number("h"));
    int slot = context.number("l");
    auto* price = Rules::tables().heroTalentRemoveRequirementDict.if_contains(rateOf(talentAt(hero, slot)));
    if (!price) throw Refusal("[[error_unknown]]"); // it stays for good
    context.pay(price->as_object());
    hero.talents.erase(slot);
}

// Each failure makes the next attempt likelier, and what was paid for stays until a place opens.
void awake(RequestContext& context) {
    auto& account = context.me();
    auto& hero = context.hero(context.number("h"));
    auto definition = Rules::tables().heroDataList.find(hero.hero_id);
    constexpr int allPlaces = 5;
    if (!definition || hero.slots >= allPlaces) throw Refusal("[[common_reach_max_lv]]");
    AwakeChance chance(AwakeChance::startOf(*definition, hero.slots + 1), account.awakeFailBonus,
                       account.awakeBoughtBonus);
    // Paid before the draw, so a failed attempt costs as much as a lucky one.
    context.pay(Rules::tables().heroTalentAwakeRequirementDict);
    bool success = context.rules.chance(chance.percent() / 100);
    hero.slots += success;
    // The bonus belongs to the account, not the hero: two failures add 0.05 + 0.05 = 0.1, which
    // then counts for whichever hero is tried next.
    constexpr double bonusOfFailure = 0.05;
    if (!success)
        account.awakeFailBonus += bonusOfFailure;
    else if (chance.start < 1) // a certain place needs no bonus and leaves it to the next
        account.awakeFailBonus = account.awakeBoughtBonus = 0;
    context.reply["awake_suc"] = success ? 1 : 0;
}

constexpr Topic::Action actions[] = {{"h", "p", upgrade}, {"h", "i", inherit}, {"h", "r", remove}, {"h", "a", awake}};
constexpr Topic::Section sections[] = {{"ab", [](const Rules&, Account& account, const Dict&) -> Value {
                                            return {{"fail", account.awakeFailBonus},
                                                    {"shop", account.awakeBoughtBonus}};
                                        }}};
} // namespace

Topic talentTopic() {
    return {actions, sections};
}
