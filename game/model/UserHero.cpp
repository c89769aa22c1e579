/*
 * Turns the heroes in server replies into records and builds heroes that exist only to be shown.
 * Both reply constructors share readCommon, which links the hero to its definition in
 * LocalSettingData and parses the team, talent and skill texts. Shown heroes start in shownHero,
 * which derives attributes from definition and level; each factory then settles the active skill.
 * Skill levels come from spending experience against database rows in
 * calculateActiveSkillProperties. Swallow bonuses stay out of the stored attributes and are looked
 * up on request.
 */
#include "game/model/UserHero.h"

#include "engine/base/Log.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/JsonText.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/model/UserHeroHelper.h"
#include "game/model/UserHeroList.h"

#include <algorithm>
#include <cmath>

namespace {
// The rules of a skill are a text inside its object.
std::string_view extraOf(const Dict& skill) {
    // An absent entry is an error, but one that isn't a string counts as an empty text.
    auto* extra = skill.if_contains("extra");
    if (!extra) throw std::invalid_argument("extra is missing");
    return extra->is_string() ? std::string_view(extra->get_string()) : "";
}

UserHeroTalentData parseTalent(const Dict& source) {
    UserHeroTalentData talent;
    std::string type;
    readEntries(source, "talent_id", talent.talent_id, "talent_type", type, "args", talent.argsDict);
    readOptional(source, "level", talent.talent_lv);
    // The type may arrive as an enumerator's name or as a number in text, so "3" gives the
    // enumerator of value 3.
    auto known = enumFromName<TalentType>(type);
    talent.talent_type = known ? *known : static_cast<TalentType>(ObjectExtensions::ToInt(Value(type)));
    talent.heroTalentData = LocalSettingData::current()->heroTalentDataList.find(talent.talent_id);
    return talent;
}

// The text is a JSON object keyed by slot number. A malformed talent is logged and dropped, so one
// bad entry doesn't cost the player the whole hero.
OrderedMap<int, UserHeroTalentData> parseTalents(std::string_view text) {
    OrderedMap<int, UserHeroTalentData> talents;
    for (auto& [slot, talent] : parseJsonObject(text)) {
        if (!talent.is_object()) continue;
        try {
            talents.emplace(ObjectExtensions::ToInt(Value(slot)), parseTalent(talent.get_object()));
        } catch (const std::invalid_argument& error) {
            logError("the talent in slot {} is malformed: {}", std::string_view(slot), error.what());
        }
    }
    return talents;
}

int rounded(float value) { // halves to the even neighbour
    return static_cast<int>(std::nearbyint(value));
}

// The part of a skill's experience that comes from swallowing other heroes
int swallowExp(const SkillData& skill, int swallowCount) {
    // Proportional to the swallow count and capped at the skill's full experience: with 1000
    // experience and a maximum of 10 swallows, 3 give 300 and 12 still give 1000.
    auto most = static_cast<float>(LocalSettingData::current()->maxSwallowCount());
    auto whole = static_cast<float>(skill.max_level_exp);
    return rounded(std::min(static_cast<float>(swallowCount) / most * whole, whole));
}

// The rows are selected by maximum level and total experience, not by skill id, so skills that
// agree in both share a table.
auto levelsOf(const SkillData& skill) {
    return DatabaseZManager::getDataFromDB<HeroSkillLevel>(QueryEnum::GetHeroSkillLevelByMaxLv_MaxLvExp,
                                                           {skill.max_level, skill.max_level_exp});
}

// Common start of all shown heroes. An unknown id still gives a hero, logged and without
// definition or attributes, so callers must check heroData before using it. The active skill is
// left at zero for the caller to set.
std::shared_ptr<UserHero> shownHero(int hero_id, int level, int swallowCount) {
    auto settings = LocalSettingData::current();
    auto hero = std::make_shared<UserHero>();
    hero->heroData = settings->heroDataList.find(hero_id);
    hero->heroId = hero_id;
    hero->level = level;
    hero->swallowCount = swallowCount;
    hero->isDummyUserHero = true;
    if (!hero->heroData) {
        logError("Hero {} not found", hero_id);
        return hero;
    }
    if (auto row = settings->heroLevelDataList.find(hero->heroData->exp_type, level)) hero->nextLevelExp = row->exp;
    auto attributes = UserHeroHelper::CalculateAttribute(*hero->heroData, level);
    hero->hp = attributes.hp;
    hero->attack = attributes.atk;
    hero->criticalChance = hero->heroData->base_critical_chance;
    return hero;
}

std::shared_ptr<const SkillData> activeSkillOf(const UserHero& hero) {
    return hero.heroData ? LocalSettingData::current()->skillDataList.find(hero.heroData->active_skill_id) : nullptr;
}

void setActiveSkill(UserHero& hero, const UserHero::ActiveSkillProperties& properties) {
    hero.activeSkillLevel = properties.level;
    hero.activeSkillExp = properties.exp;
    hero.activeSkillCountdown = properties.countdown;
}
} // namespace

UserHero::UserHero(const Dict& source) {
    // The id must be read before readCommon, which hands it to the leader skill parser.
    readEntries(source, "user_hero_id", userHeroId, "exp", exp, "active_skill_exp", activeSkillExp, "lock", locked);
    readCommon(source);
    // At the maximum level there is no next one, so nextLevelExp stays 0 and no missing row is
    // logged.
    if (!heroData || level >= heroData->max_level) return;
    if (auto row = LocalSettingData::current()->heroLevelDataList.find(heroData->exp_type, level))
        nextLevelExp = row->exp;
    else
        logError("HeroLevelData not find during UserHero initialization: userHeroId => {}, level => {}, exp_type => {}",
                 userHeroId, level, heroData->exp_type);
}

// Ids, experience and the lock aren't read for another player's hero and keep their defaults, so
// his leader skills are parsed with a userHeroId of 0.
UserHero::UserHero(const Dict& source, FriendStatus friendStatus) : isFriendUserHero(true), friendStatus(friendStatus) {
    readCommon(source);
}

void UserHero::readCommon(const Dict& source) {
    readEntries(source, "hero_id", heroId, "level", level, "attack", attack, "hp", hp, "critical", critical,
                "critical_chance", criticalChance, "active_skill_level", activeSkillLevel, "active_skill_countdown",
                activeSkillCountdown);
    // Teams and talents arrive as JSON inside strings, so they are first read as text and then
    // parsed.
    std::string teams, talents;
    readOptional(source, "swallow_count", swallowCount, "damage_rate", damageRate, "defense_rate", defenseRate, "new",
                 isNew, "slot", talentSlot, "team", teams, "talent", talents);
    teamList = convertedList<int>(parseJsonArray(teams));
    talentDict = parseTalents(talents);
    heroData = LocalSettingData::current()->heroDataList.find(heroId);
    // A hero may lack either skill, but a skill that is present as an object must have its extra
    // entry, or the whole construction throws.
    if (auto* skill = source.if_contains("leader_skill"); skill && skill->is_object())
        leaderSkillDataList = parseLeaderSkill(extraOf(skill->get_object()), userHeroId);
    if (auto* skill = source.if_contains("active_skill"); skill && skill->is_object()) {
        readEntries(skill->get_object(), "name", activeSkillName, "description", activeSkillDesc);
        activeSkillDataList = parseActiveSkill(extraOf(skill->get_object()));
    }
}

// Looked up by element and swallow count on each call, so it follows the current settings; an
// unknown definition has no element and gives 0.
float UserHero::exHp() const {
    return heroData ? LocalSettingData::current()->swallowBonus(heroData->element, swallowCount).hp : 0;
}

float UserHero::exAttack() const {
    return heroData ? LocalSettingData::current()->swallowBonus(heroData->element, swallowCount).attack : 0;
}

float UserHero::exCriticalRate() const {
    return heroData ? LocalSettingData::current()->swallowBonus(heroData->element, swallowCount).criticalRate : 0;
}

std::string UserHero::CriticalChancePercentage() const {
    // The small addition keeps float error from costing a whole percent: 28.99999 shows as 29%.
    // Real fractions are still cut, so 0.256 shows as 25%.
    return fmt::format("{}%", static_cast<int>(std::floor(criticalChance * 100 + 0.0001f)));
}

// For another player's hero, any status except NotFriend passes, including the two kinds of
// invitation.
bool UserHero::isActiveSkillAvailible() const {
    return heroData && heroData->active_skill_id >= 1 && (!isFriendUserHero || friendStatus != FriendStatus::NotFriend);
}

// Counts by display_id rather than heroId, so different definitions that share a catalogue number
// are counted together.
int UserHero::count() const {
    return heroData ? UserHeroList::current()->count(heroData->display_id) : 0;
}

// Tells whether one of the hero's configured attribute bonuses asks for the player's zodiac.
// Heroes of others and dummies are excluded, as the bonus is matched against the logged-in player.
bool UserHero::checkIfSameZodiacWithUser(const UserHero& userHero) {
    if (userHero.isFriendUserHero || userHero.isDummyUserHero) return false;
    int zodiac = static_cast<int>(User::current()->horoscrope.type);
    auto settings = LocalSettingData::current();
    return std::ranges::any_of(listAt(settings->heroAttributeBonusDict, std::to_string(userHero.heroId)),
                               [zodiac](auto& bonus) {
                                   int wanted = 0;
                                   if (bonus.is_object())
                                       readOptional(objectAt(bonus.get_object(), "requirement"), "zodiac", wanted);
                                   // Without a zodiac requirement wanted stays 0, which must not
                                   // match a player whose zodiac is also 0.
                                   return wanted != 0 && wanted == zodiac;
                               });
}

// Spends experience to climb from the given level, with what is left over as the result's exp.
// With 250 experience at level 1 and rows costing 100, 120 and 200, the skill reaches level 3 with
// 30 left. The countdown starts at the maximum whatever the level, so reductions of levels below
// the starting one aren't included; the callers here start at 1.
UserHero::ActiveSkillProperties UserHero::calculateActiveSkillProperties(const SkillData& skill, int level, int exp) {
    int countdown = skill.max_countdown;
    // The database is queried only when there is something to spend and a level to gain.
    if (exp >= 1 && level < skill.max_level) {
        auto rows = levelsOf(skill);
        while (exp >= 1 && level < skill.max_level) {
            auto row = std::ranges::find(rows, level, &HeroSkillLevel::level);
            // A gap in the table ends the climb just as too little experience does.
            if (row == rows.end() || exp < (*row)->exp) break;
            ++level;
            exp -= (*row)->exp;
            // The row's value is added, so it takes a negative one to shorten the countdown; the
            // result is clamped to the skill's limits below.
            countdown += (*row)->skillCountdown;
        }
    }
    return {std::max(0, std::min(level, skill.max_level)), std::max(0, exp),
            std::max(skill.min_countdown, std::min(countdown, skill.max_countdown))};
}

std::shared_ptr<UserHero> UserHero::CreateDummyHero(int hero_id, int level, int swallowCount) {
    auto hero = shownHero(hero_id, level, swallowCount);
    if (auto skill = activeSkillOf(*hero)) {
        auto most = static_cast<float>(LocalSettingData::current()->maxSwallowCount());
        // The share of one swallowed hero is rounded before multiplying: 1000 experience over 30
        // swallows makes 33 each, so 3 swallows count 99.
        int expOfEach = rounded(static_cast<float>(skill->max_level_exp) / most);
        setActiveSkill(*hero, calculateActiveSkillProperties(*skill, 1, expOfEach * swallowCount));
    }
    return hero;
}

// Takes the maxima from the definition in place of the attributes shownHero calculates for the
// level. An unknown id gives a bare hero at level 1.
std::shared_ptr<UserHero> UserHero::atHisBest(int hero_id, int swallowCount) {
    auto data = LocalSettingData::current()->heroDataList.find(hero_id);
    auto hero = shownHero(hero_id, data ? data->max_level : 1, swallowCount);
    if (!data) return hero;
    hero->exp = hero->nextLevelExp;
    hero->hp = data->max_hp;
    hero->attack = data->max_attack;
    hero->critical = data->max_critical;
    hero->criticalChance = data->max_critical_chance;
    if (auto skill = activeSkillOf(*hero))
        setActiveSkill(*hero, {skill->max_level, skill->max_level_exp, skill->min_countdown});
    else
        setActiveSkill(*hero, {1, 0, 999});
    return hero;
}

// Previews what an existing hero would become. An unchanged active skill is carried over as it is,
// a different one is worked out again from the experience earned so far, and a hero who had none
// before starts the new skill at level 1.
std::shared_ptr<UserHero> UserHero::CreateDummyHero(int hero_id, const UserHero& before, int level, int swallowCount) {
    auto hero = shownHero(hero_id, level, swallowCount);
    auto skill = activeSkillOf(*hero), skillBefore = activeSkillOf(before);
    if (hero->heroData && before.heroData && hero->heroData->active_skill_id == before.heroData->active_skill_id) {
        setActiveSkill(*hero, {before.activeSkillLevel, before.activeSkillExp, before.activeSkillCountdown});
    } else if (skill && skillBefore) { // what was learned goes on counting, less what came from swallowing
        // Swallow experience depends on the skill, so the old share is replaced by the new one.
        // With 50 experience in the current level, 220 in the levels below, an old share of 200
        // and a new one of 0, the total is 50 - 200 + 220 = 70.
        int exp =
            before.activeSkillExp + swallowExp(*skill, swallowCount) - swallowExp(*skillBefore, before.swallowCount);
        // activeSkillExp covers only the current level, so the cost of the levels already passed
        // is added to get the total.
        for (auto& row : levelsOf(*skillBefore))
            if (row->level < before.activeSkillLevel) exp += row->exp;
        // Counting restarts at level 1 because the total now includes every level; a negative
        // total ends up as 0 experience.
        setActiveSkill(*hero, calculateActiveSkillProperties(*skill, 1, exp));
    } else if (skill) {
        setActiveSkill(*hero, {1, 0, skill->max_countdown});
    }
    return hero;
}
