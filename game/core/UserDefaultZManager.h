#pragma once
#include "engine/data/Value.h"
#include "engine/scene/World.h"

#include <array>
#include <limits>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

enum class FileType {
    UserDefault,    // the player's own values
    MapExploration, // map id → percentage
    MapCompletion,  // map id or progress tag → true
    ThemeExploration,
    AndroidLocalNotification,
    GlobalDefault // the device's, which outlive a logout
};

// Where the key/value files lie. Without one they last as long as the world.
class KeyValueFiles {
public:
    virtual ~KeyValueFiles() = default;
    virtual std::optional<Dict> read(FileType) = 0; // none if there is no readable file
    virtual void write(FileType, const Dict&) = 0;
    virtual void removePlayerFiles() = 0; // the player's kinds and his saved mission
};

// The game's small persistent store: a file for each kind, written through on every change. For any thread.
class UserDefaultZManager {
public:
    static UserDefaultZManager& GetInstance() { return World::current().service<UserDefaultZManager>(); }

    // What is stored, if it converts to a T; or the other value.
    template <class T> T Load(std::string_view tag, FileType kind, T otherwise = {}) {
        Value value = load(tag, kind);
        if constexpr (std::is_same_v<T, bool>) {
            return value.is_bool() ? value.get_bool() : otherwise;
        } else if constexpr (std::is_arithmetic_v<T>) {
            auto number = numberOf(value);
            if (!number || *number < std::numeric_limits<T>::lowest() || *number > std::numeric_limits<T>::max())
                return otherwise;
            return static_cast<T>(std::is_integral_v<T> ? rounded(*number) : *number);
        } else {
            return value.is_string() ? T(value.get_string()) : otherwise;
        }
    }
    template <class T> void Save(const T& value, std::string_view tag, FileType kind) {
        if constexpr (std::is_convertible_v<T, std::string_view>)
            save(boost::json::string(std::string_view(value)), tag, kind);
        else
            save(value, tag, kind);
    }
    void SaveMapExploration(Dict all) { replace(std::move(all), FileType::MapExploration); }
    void SaveMapCompletion(Dict all) { replace(std::move(all), FileType::MapCompletion); }
    void Remove(std::string_view tag, FileType kind);
    void ClearCache();      // the next access reads the files again
    void ClearPlayerData(); // all but what belongs to the device

private:
    static std::optional<long double> numberOf(const Value& value);
    static long double rounded(long double number);
    Value load(std::string_view tag, FileType kind);
    void save(Value value, std::string_view tag, FileType kind);
    void replace(Dict all, FileType kind);
    Dict& entries(FileType kind);

    std::mutex _lock;
    std::array<std::optional<Dict>, 6> _kinds;
};
