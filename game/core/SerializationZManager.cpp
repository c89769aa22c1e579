/*
 * Keeps the mission and the key/value kinds as encrypted files, each under a hashed name. On the
 * way out, packed bytes go through encrypted and writeWholeFile; on the way in, through
 * readWholeFile, encrypted and decodeMessagePack. A mission without a backup is only laid into
 * _waiting, and a job writes it later. Whatever reads, replaces or removes the mission calls
 * writeWaiting first, so that no older one lands on the disk afterwards.
 */
#include "game/core/SerializationZManager.h"

#include "engine/base/Log.h"
#include "engine/data/MessagePack.h"
#include "engine/scene/Jobs.h"
#include "engine/scene/World.h"
#include "game/core/HashHelper.h"
#include "game/core/WholeFile.h"

#include <openssl/evp.h>

#include <charconv>
#include <memory>
#include <stdexcept>

namespace {
constexpr std::string_view mission = "inGameData", missionBackup = "inGameData_backup";

// These texts go into the hash that names the file: with another text, a file saved before would
// no longer be found.
std::string_view kindName(FileType kind) {
    switch (kind) {
    case FileType::UserDefault: return "userDefault";
    case FileType::MapExploration: return "ZQ_mapExploration";
    case FileType::MapCompletion: return "ZQ_mapCompletion";
    case FileType::ThemeExploration: return "ZQ_themeExploration";
    case FileType::AndroidLocalNotification: return "ZQ_androidLocalNotification";
    case FileType::GlobalDefault: return "ZQ_globalDefault";
    }
    return {};
}

// Two digits make one byte, so "1f" becomes 31 and 64 digits the 32 bytes of the key. An odd last
// digit is dropped.
std::string bytesOf(std::string_view hexadecimal) {
    std::string bytes;
    for (std::size_t i = 0; i + 1 < hexadecimal.size(); i += 2) {
        unsigned byte = 0;
        std::from_chars(hexadecimal.data() + i, hexadecimal.data() + i + 2, byte, 16);
        bytes += static_cast<char>(byte);
    }
    return bytes;
}
const unsigned char* raw(std::string_view bytes) {
    return reinterpret_cast<const unsigned char*>(bytes.data());
}
} // namespace

// _folder is declared before _deviceId and so is set first; it needs deviceId before that is moved
// away. Another device id leads to another folder.
SerializationZManager::SerializationZManager(const std::filesystem::path& persistentData, std::string deviceId,
                                             const Secrets& secrets)
    : _folder(persistentData / HashHelper::SHA1::getHashByString(deviceId + "tolmarininGameData")),
      _deviceId(std::move(deviceId)),
      _key(bytesOf(secrets.saveKey)),
      _vector(bytesOf(secrets.saveVector)) {
    std::filesystem::create_directories(_folder);
}

SerializationZManager::~SerializationZManager() {
    auto* world = World::currentOrNone();
    // The jobs hold a pointer to this object, so they have to be finished before its members go.
    if (auto* jobs = world ? world->serviceOrNone<Jobs>() : nullptr) jobs->finish();
    writeWaiting(); // what workers that went first have left
}

std::filesystem::path SerializationZManager::pathOf(std::string_view kind) const {
    return _folder / HashHelper::SHA1::getHashByString(std::string(kind) + _deviceId);
}

// AES-256 in blocks that hang together
std::string SerializationZManager::encrypted(std::string_view text, bool encrypt) const {
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Encrypting pads to the next full block of 16 bytes, and a full text gets one block more: 20
    // bytes become 32, and 32 become 48, which is just the room given here.
    std::string result(text.size() + EVP_MAX_BLOCK_LENGTH, '\0');
    auto* out = reinterpret_cast<unsigned char*>(result.data());
    int written = 0, last = 0;
    // OpenSSL gets no lengths for the key and the vector: it reads 32 and 16 bytes from these
    // pointers. When decrypting, the last step fails if the padding doesn't fit, as it mostly does
    // with a wrong key.
    if (!EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, raw(_key), raw(_vector), encrypt) ||
        !EVP_CipherUpdate(cipher.get(), out, &written, raw(text), static_cast<int>(text.size())) ||
        !EVP_CipherFinal_ex(cipher.get(), out + written, &last))
        throw std::runtime_error("wrong key or damaged file");
    result.resize(static_cast<std::size_t>(written + last));
    return result;
}

// A failure is only logged, so the caller doesn't learn of it.
void SerializationZManager::save(std::string_view kind, std::string_view packed) const {
    try {
        writeWholeFile(pathOf(kind), encrypted(packed, true));
    } catch (const std::exception& error) {
        logError("Serialization Exception:{} ,ex:{}", kind, error.what());
    }
}

std::optional<Value> SerializationZManager::load(std::string_view kind) const {
    auto bytes = readWholeFile(pathOf(kind));
    if (!bytes) return {};
    try {
        return decodeMessagePack(encrypted(*bytes, false));
    } catch (const std::exception& error) {
        logError("DeserializeInGameData Exception: {} ,ex:{}", kind, error.what());
        return {};
    }
}

void SerializationZManager::SerializeInGameData(std::string inGameData, bool backup) {
    if (backup) {
        // Takes an older mission out of _waiting and lets a write in progress end; otherwise a
        // worker could put the older one over this one.
        writeWaiting();
        save(mission, inGameData);
        return save(missionBackup, inGameData);
    }
    {
        std::lock_guard guard(_waitingLock);
        // Replaces one that nobody has written yet: if three come before a worker starts, the
        // first job writes the third and the other two find nothing.
        _waiting = std::move(inGameData);
    }
    // Counted before the job exists, so that saving() is true without a gap until the job is done.
    ++_unwritten;
    World::current().service<Jobs>().add([this] {
        writeWaiting();
        --_unwritten;
    });
}

// _writing is held during the whole save, so writes follow each other and a caller returns only
// after one that was under way. _waitingLock is held just for the exchange, so SerializeInGameData
// needn't wait for the disk.
void SerializationZManager::writeWaiting() {
    std::lock_guard one(_writing);
    std::unique_lock guard(_waitingLock);
    auto latest = std::exchange(_waiting, {});
    guard.unlock();
    if (latest) save(mission, *latest);
}

std::optional<Value> SerializationZManager::DeserializeInGameData() {
    writeWaiting();
    // Without the mission's file there is no mission, even if a backup lies there:
    // removePlayerFiles leaves the backup, and it must not bring a removed mission back.
    if (!std::filesystem::exists(pathOf(mission))) return {};
    auto saved = load(mission);
    return saved ? saved : load(missionBackup);
}

std::optional<Dict> SerializationZManager::read(FileType kind) {
    auto saved = load(kindName(kind));
    if (saved && saved->is_object()) return std::move(saved->get_object());
    // The next write starts anew, so what can't be read is kept aside.
    auto path = pathOf(kindName(kind)), aside = path;
    aside += ".damaged";
    std::error_code none;
    // If there was no file at all, the copy fails quietly into the error code. An earlier damaged
    // one is overwritten.
    std::filesystem::copy_file(path, aside, std::filesystem::copy_options::overwrite_existing, none);
    return {};
}

void SerializationZManager::write(FileType kind, const Dict& entries) {
    save(kindName(kind), encodeMessagePack(entries));
}

void SerializationZManager::removePlayerFiles() {
    // Empties _waiting first, or a worker could write the mission anew after its file is gone.
    writeWaiting();
    std::error_code none;
    std::filesystem::remove(pathOf(mission), none);
    for (auto kind :
         {FileType::ThemeExploration, FileType::MapExploration, FileType::MapCompletion, FileType::UserDefault})
        std::filesystem::remove(pathOf(kindName(kind)), none);
}
