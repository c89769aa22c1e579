#pragma once
#include "server/Account.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

struct sqlite3;

// The accounts, in one SQLite file. A device has one account; whoever holds its token is the player.
class AccountStore {
public:
    explicit AccountStore(const std::filesystem::path& file);
    std::string language = "en"; // of new accounts
    int zone = 0;                // as well

    std::optional<Account> byToken(std::string_view token) const;
    std::optional<Account> byLogin(std::string_view column, std::string_view value) const; // "login" or "facebook"
    std::optional<Account> byId(int id) const;
    Account ofDevice(std::string_view device); // made if there is none
    Account create(std::string_view device);   // in place of the device's old one; empty if only a login finds it
    std::string newToken(const Account& account);
    void save(const Account& account);
    std::int64_t lastVisit() const; // of all players; 0 if there was none

    // What was answered to the latest requests, by what they asked
    std::optional<std::string> answerTo(const std::string& asked) const;
    void rememberAnswer(const std::string& asked, const std::string& reply);
    std::int64_t nextAnswer() { return ++_answers; } // its number: above all before, also those of earlier runs

    class Changes { // all or none
    public:
        explicit Changes(AccountStore& accounts) : _accounts(accounts) { _accounts.run("BEGIN"); }
        ~Changes();
        Changes(const Changes&) = delete;
        void keep();

    private:
        AccountStore& _accounts;
        bool _kept = false;
    };

    void keepCopy() const;                      // at each start and end of the server, after payments and the tutorial
    bool restored() const { return _restored; } // from that copy

private:
    void open(const std::filesystem::path& file);

    std::optional<Account> find(std::string_view condition, std::string_view value) const;
    void run(const std::string& sql, std::initializer_list<Value> parameters = {}) const;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> _database;
    std::int64_t _answers = 0;
    bool _restored = false;
};
