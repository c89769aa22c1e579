/*
 * Fills the tags of localised texts with a hero's numbers and name, a talent's values or
 * replacements from the caller. Skill texts are scanned once for number tags, while other brackets
 * are copied unchanged; that is how "[name]" gets through to the name replacement that follows.
 * Both talent variants share one helper and differ only in the colour marks.
 */
#include "game/model/TagsConversionHelper.h"

#include "engine/text/TextStore.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/Texts.h"
#include "game/net/LocalizationHelper.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

namespace {
void replaceAll(std::string& text, std::string_view what, const std::string& by) {
    // The search goes on behind the inserted text, so a replacement may contain what it replaces,
    // as the coloured "-" does. `what` must not be empty, or the loop would not end.
    for (std::size_t at = 0; (at = text.find(what, at)) != text.npos; at += by.size())
        text.replace(at, what.size(), by);
}

std::string skillValue(const UserHero& hero, std::string_view name, std::string_view factor) {
    float number = 0;
    auto [end, error] = std::from_chars(factor.data(), factor.data() + factor.size(), number);
    // The whole factor has to be a number: "1.5x" gives "0" just as "x" does.
    if (error != std::errc() || end != factor.data() + factor.size()) return "0";
    float base = name == "atk" ? hero.realAtk() : name == "hp" ? hero.realHp() : 0;
    // Rounds down first, since the format alone would round to the nearest: 101 attack times 1.5
    // is 151.5 and shows as 151.
    return fmt::format("{:.0f}", std::floor(base * number));
}

std::string talentText(const UserHeroTalentData& talent, bool coloured) {
    std::string description = localised(fmt::format("[[hero_talent_{}_description]]", talent.talent_id));
    auto green = [&](const std::string& text) { return coloured ? "[00FF00FF]" + text + "[-]" : text; };
    // Has to come before the value goes in: the mark that ends a colour holds a "-" itself and
    // would be torn apart.
    if (coloured) replaceAll(description, "-", green("-"));
    replaceAll(description, "{{x}}", green(talent.displayValue()));
    std::string rate = localised(fmt::format("[[common_talent_rate_{}]]", talent.rate()));
    return filled(localised("[[common_talent_detail]]"), {rate, description});
}
} // namespace

std::string TagsConversionHelper::ConvertSkillTags(const UserHero& hero, const std::string& text) {
    std::string result;
    std::size_t from = 0;
    for (std::size_t open; (open = text.find('[', from)) != text.npos;) {
        // The last underscore before the bracket parts name and factor. A tag without one may find
        // an underscore of earlier text, which the comparison with `open` below rejects.
        auto close = text.find(']', open), line = text.rfind('_', close);
        result.append(text, from, open - from);
        // Without a closing bracket the rest is copied as it stands and the scan ends.
        from = close == text.npos ? text.size() : close + 1;
        if (close != text.npos && line != text.npos && line > open + 1 && line + 1 < close)
            result += skillValue(hero, std::string_view(text).substr(open + 1, line - open - 1),
                                 std::string_view(text).substr(line + 1, close - line - 1));
        else
            result.append(text, open, from - open);
    }
    return ConvertHeroNameTags(hero, result.append(text, from));
}

std::string TagsConversionHelper::ConvertHeroNameTags(const UserHero& hero, std::string text) {
    if (hero.heroData) replaceAll(text, "[name]", localised(hero.heroData->name));
    return text;
}

std::string TagsConversionHelper::ConvertMessageTags(const std::string& text) {
    return LocalizationHelper::GetLocalizedString(text);
}

std::string TagsConversionHelper::ConvertTalentTags(const UserHeroTalentData& talent) {
    return talentText(talent, false);
}

std::string TagsConversionHelper::ConvertTalentTagsWithColor(const UserHeroTalentData& talent) {
    return talentText(talent, true);
}

std::string TagsConversionHelper::replaceG11NText(const std::string& key, const Dict& replacements) {
    std::string text = localised(key);
    // The replacements work on the same text in turn, so a later placeholder is also found in what
    // an earlier one brought in.
    for (auto& [placeholder, replacement] : replacements)
        replaceAll(text, placeholder, localised(ObjectExtensions::ToText(replacement)));
    return text;
}
