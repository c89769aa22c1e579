/*
 * Looks keys up in the table of the current language, without falling back to another language's.
 * setLanguage(), load() and set() raise _version, so whoever keeps a text can tell that it may be
 * outdated.
 */
#include "engine/text/TextStore.h"

#include "engine/scene/World.h"

void TextStore::setLanguage(std::string language) {
    _language = std::move(language);
    ++_version;
}

void TextStore::load(std::map<std::string, Table, std::less<>> tables) {
    _tables = std::move(tables);
    ++_version;
}

void TextStore::set(const std::string& language, std::string key, std::string text) {
    _tables[language].insert_or_assign(std::move(key), std::move(text));
    ++_version;
}

std::string TextStore::get(std::string_view key) const {
    auto* text = find(key);
    return text ? *text : std::string(key);
}

// Points into the table rather than copying, so the result is to be used before the next load().
const std::string* TextStore::find(std::string_view key) const {
    auto table = _tables.find(_language);
    if (table == _tables.end()) return nullptr;
    auto text = table->second.find(key);
    return text == table->second.end() ? nullptr : &text->second;
}

std::string localised(std::string_view key) {
    return World::current().service<TextStore>().get(key);
}
