#pragma once
#include "game/model/TalentData.h"
#include "game/model/UserHero.h"

#include <string>

// Texts of skills, talents and messages with their tags filled in
namespace TagsConversionHelper {
std::string ConvertSkillTags(const UserHero& hero, const std::string& text); // "[atk_1.5]": 1.5 times his attack
std::string ConvertHeroNameTags(const UserHero& hero, std::string text);     // "[name]"
std::string ConvertMessageTags(const std::string& text);                     // a key among other words
std::string ConvertTalentTags(const UserHeroTalentData& talent);
std::string ConvertTalentTagsWithColor(const UserHeroTalentData& talent);      // its numbers in green
std::string replaceG11NText(const std::string& key, const Dict& replacements); // placeholder → key of what it becomes
} // namespace TagsConversionHelper
