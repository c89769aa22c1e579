#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>

// What the game says in the player's language. Texts are named by keys such as "[[common_ok_button]]"; a key without a
// text is shown itself.
class TextStore {
public:
    using Table = std::map<std::string, std::string, std::less<>>; // key → text

    const std::string& language() const { return _language; }
    void setLanguage(std::string language) {
        _language = std::move(language);
        ++_version;
    }
    void load(std::map<std::string, Table, std::less<>> tables) { // by language
        _tables = std::move(tables);
        ++_version;
    }
    void set(const std::string& language, std::string key, std::string text) {
        _tables[language].insert_or_assign(std::move(key), std::move(text));
        ++_version;
    }
    unsigned version() const { return _version; } // another one after every change
    bool exists(std::string_view key) const { return find(key); }
    std::string get(std::string_view key) const {
        auto* text = find(key);
        return text ? *text : std::string(key);
    }

private:
    const std::string* find(std::string_view key) const {
        auto table = _tables.find(_language);
        if (table == _tables.end()) return nullptr;
        auto text = table->second.find(key);
        return text == table->second.end() ? nullptr : &text->second;
    }
    unsigned _version = 0;
    std::string _language = "en";
    std::map<std::string, Table, std::less<>> _tables;
};

// The text of a key, in this world's language.
std::string localised(std::string_view key);
