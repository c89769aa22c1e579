#pragma once
#include "game/core/Secrets.h"
#include "game/core/UserDefaultZManager.h"

// The player's save files: the mission in progress with its backup, and the key/value files. They lie encrypted in a
// folder of the device's own, under names that tell nothing. For any thread.
class SerializationZManager final : public KeyValueFiles {
public:
    SerializationZManager(const std::filesystem::path& persistentData, std::string deviceId, const Secrets& secrets);

    // The app provides them as the game's KeyValueFiles.
    static SerializationZManager& GetInstance() {
        return static_cast<SerializationZManager&>(*World::current().serviceOrNone<KeyValueFiles>());
    }

    // The backup is written when a mission starts, and read only if the newer file is damaged.
    void SerializeInGameData(const Value& inGameData, bool backup);
    std::optional<Value> DeserializeInGameData() const;

    std::optional<Dict> read(FileType kind) override;
    void write(FileType kind, const Dict& entries) override;
    void removePlayerFiles() override; // with the mission, but not its backup

private:
    std::filesystem::path pathOf(std::string_view kind) const;
    void save(std::string_view kind, const Value& content) const;
    std::optional<Value> load(std::string_view kind) const; // none if it is missing or damaged
    std::string encrypted(std::string_view text, bool encrypt) const;

    std::filesystem::path _folder;
    std::string _deviceId;
    std::string _key, _vector;
};
