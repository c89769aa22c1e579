/*
 * Fills the TextStore with texts by category, under keys of the form "[[category_key]]", and puts
 * texts in place of such keys. A downloaded package is read by readTexts on a worker and comes
 * back as plain tables, which updateLocalizationByDataDict then puts into the store. readSources
 * builds the same kind of table from a folder of JSON files. Both ways share the list of
 * categories and add.
 */
#include "game/net/LocalizationHelper.h"

#include "engine/base/Log.h"
#include "engine/data/Sources.h"
#include "engine/scene/World.h"
#include "game/core/HashHelper.h"
#include "game/core/InfoController.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/UserDefaultZManager.h"
#include "game/core/WholeFile.h"
#include "game/core/ZipHelper.h"
#include "game/net/DownloadController.h"

#include <boost/json/parse.hpp>

namespace {
// Each name serves as the prefix of its keys and, hashed or with ".json", as the name of its file.
// A category that isn't listed here is not read.
constexpr const char* categories[] = {"achievement", "common",  "constellation", "dialog",      "enemy",
                                      "error",       "event",   "hero",          "item",        "map",
                                      "message",     "mission", "notification",  "payment",     "popup",
                                      "promotion",   "redeem",  "shop",          "sidemission", "star",
                                      "theme",       "tips",    "zone",          "horoscope",   "goddessmission"};

void add(TextStore::Table& table, const std::string& category, const Value& texts) {
    for (auto& [key, text] : texts.as_object())
        table["[[" + category + "_" + std::string(key) + "]]"] = ObjectExtensions::ToText(text);
}

TextStore::Table readPackage(const std::filesystem::path& package) {
    auto files = ZipHelper::read(package);
    TextStore::Table table;
    for (std::string category : categories) {
        // Inside the package a file is named by the SHA-1 of its category. One that is absent is
        // skipped, and its keys are simply not in the table.
        auto json = files.find(HashHelper::SHA1::getHashByString(category));
        if (json == files.end()) continue;
        // A raw line break within a JSON string would make the parser fail. Breaks that a text
        // really wants are written as an escape and stay.
        std::erase_if(json->second, [](char c) { return c == '\n' || c == '\r'; }); // texts may be broken over lines
        add(table, category, boost::json::parse(json->second));
    }
    return table;
}

// The try spans the whole function, so whatever the package or the parser throws is logged and
// becomes an empty optional. That is also the result without a list of names, while a language
// without a file gives an empty map.
std::optional<LocalizationHelper::Texts> readTexts(const std::string& language) try {
    auto names = InfoController::GetInstance().getInstanceInfo<TextFileNames>();
    if (!names) {
        logWarning("Text File Data Not Found");
        return {};
    }
    auto name = names->textNameToHash.find(language);
    if (name == names->textNameToHash.end()) {
        logWarning("No Text File found on language : {}", language);
        return LocalizationHelper::Texts();
    }
    using Download = DownloadController;
    // Looks only whether the file is there, without hashing it again.
    if (!Download::checkFilesExistsAndVerify(Download::ZIP, name->second, false)) return LocalizationHelper::Texts();
    return LocalizationHelper::Texts{{language, readPackage(Download::folderOf(Download::ZIP) / name->second)}};
} catch (const std::exception& error) {
    logError("the texts for {} can't be read: {}", language, error.what());
    return {};
}
} // namespace

void LocalizationHelper::initLocalization() {
    auto language = UserDefaultZManager::GetInstance().Load<std::string>("language", FileType::GlobalDefault);
    // Without a saved language the store keeps the one it has.
    if (!language.empty()) World::current().service<TextStore>().setLanguage(language);
}

JobResult<std::optional<LocalizationHelper::Texts>>
LocalizationHelper::getDataDictByZipNameAsync(std::string language) {
    return onWorker([language = std::move(language)] { return readTexts(language); });
}

void LocalizationHelper::updateLocalizationByDataDict(Texts texts) {
    auto& store = World::current().service<TextStore>();
    for (auto& [language, table] : texts) {
        // The language set last stays the current one; readTexts delivers a single one.
        store.setLanguage(language);
        for (auto& [key, text] : table) store.set(language, key, std::move(text));
    }
}

TextStore::Table LocalizationHelper::readSources(const std::filesystem::path& folder) {
    TextStore::Table table;
    for (std::string category : categories)
        if (auto source = readWholeFile(folder / (category + ".json"))) add(table, category, parseSource(*source));
    return table;
}

std::string LocalizationHelper::GetLocalizedString(const std::string& text) {
    std::string result;
    for (std::size_t from = 0;
         from < text.size();) { // line by line: one key a line, from its first to its last bracket
        // The line keeps its break: a "\n" at 3 gives 4. Without one, find returns npos and the
        // end is the text's size.
        auto end = std::min(text.find('\n', from), text.size() - 1) + 1;
        std::string_view line(text.data() + from, end - from);
        auto first = line.find("[["), last = line.rfind("]]");
        if (first != line.npos && last != line.npos && last > first)
            (result.append(line.substr(0, first)) += localised(line.substr(first, last + 2 - first))) +=
                line.substr(last + 2);
        else
            result += line;
        from = end;
    }
    return result;
}
