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
    void setLanguage(std::string language);
    void load(std::map<std::string, Table, std::less<>> tables); // by language
    void set(const std::string& language, std::string key, std::string text);
    unsigned version() const { return _version; } // another one after every change
    bool exists(std::string_view key) const { return find(key); }
    std::string get(std::string_view key) const;

private:
    const std::string* find(std::string_view key) const;
    unsigned _version = 0;
    std::string _language = "en";
    std::map<std::string, Table, std::less<>> _tables;
};

// The text of a key, in this world's language.
std::string localised(std::string_view key);
