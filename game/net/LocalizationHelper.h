#pragma once
#include "engine/scene/Jobs.h"
#include "engine/text/TextStore.h"

#include <filesystem>
#include <map>
#include <optional>
#include <string>

// The package of texts for each language, by the names of their files. Kept in the info cache.
struct TextFileNames {
    std::map<std::string, std::string> textNameToHash;
};

// The game's texts. Those that popups and the launch need are there from the start, the others come in a package for
// each language.
namespace LocalizationHelper {
using Texts = std::map<std::string, TextStore::Table>; // by language

void initLocalization(); // the game speaks the player's language

// Unpacks and reads a language's package beside the main thread. Empty without a package, none if it is damaged.
JobResult<std::optional<Texts>> getDataDictByZipNameAsync(std::string language);
void updateLocalizationByDataDict(Texts texts);
TextStore::Table readSources(const std::filesystem::path& folder); // the same texts, from content/texts/LANGUAGE

std::string GetLocalizedString(const std::string& text); // with the text of the key in it, if any
} // namespace LocalizationHelper
