#pragma once
#include "game/core/Secrets.h"
#include "game/core/UserDefaultZManager.h"

#include <atomic>
#include <mutex>

// The player's save files: the mission in progress with its backup, and the key/value files. They lie encrypted in a
// folder of the device's own, under names that tell nothing. For any thread.
class SerializationZManager final : public KeyValueFiles {
public:
    SerializationZManager(const std::filesystem::path& persistentData, std::string deviceId, const Secrets& secrets);
    ~SerializationZManager();

    // The app provides them as the game's KeyValueFiles.
    static SerializationZManager& GetInstance() {
        return static_cast<SerializationZManager&>(*World::current().serviceOrNone<KeyValueFiles>());
    }

    // A mission in MessagePack. With a backup, which is read only if the newer file is damaged, both lie on the disk
    // when this returns. Otherwise a worker writes it, unless the next one comes first.
    void SerializeInGameData(std::string inGameData, bool backup);
    bool saving() const { return _unwritten > 0; }
    std::optional<Value> DeserializeInGameData();

    std::optional<Dict> read(FileType kind) override;
    void write(FileType kind, const Dict& entries) override;
    void removePlayerFiles() override; // with the mission, but not its backup

private:
    std::filesystem::path pathOf(std::string_view kind) const;
    void save(std::string_view kind, std::string_view packed) const;
    std::optional<Value> load(std::string_view kind) const; // none if it is missing or damaged
    std::string encrypted(std::string_view text, bool encrypt) const;
    void writeWaiting();

    std::filesystem::path _folder;
    std::string _deviceId;
    std::string _key, _vector;
    std::mutex _writing, _waitingLock;
    std::optional<std::string> _waiting; // the latest mission, until somebody writes it
    std::atomic<int> _unwritten = 0;
};
