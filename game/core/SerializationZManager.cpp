#include "game/core/SerializationZManager.h"

#include "engine/base/Log.h"
#include "engine/data/MessagePack.h"
#include "game/core/HashHelper.h"
#include "game/core/WholeFile.h"

#include <openssl/evp.h>

#include <charconv>
#include <memory>
#include <stdexcept>

namespace {
constexpr std::string_view mission = "inGameData", missionBackup = "inGameData_backup";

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

SerializationZManager::SerializationZManager(const std::filesystem::path& persistentData, std::string deviceId,
                                             const Secrets& secrets)
    : _folder(persistentData / HashHelper::SHA1::getHashByString(deviceId + "tolmarininGameData")),
      _deviceId(std::move(deviceId)),
      _key(bytesOf(secrets.saveKey)),
      _vector(bytesOf(secrets.saveVector)) {
    std::filesystem::create_directories(_folder);
}

std::filesystem::path SerializationZManager::pathOf(std::string_view kind) const {
    return _folder / HashHelper::SHA1::getHashByString(std::string(kind) + _deviceId);
}

// AES-256 in blocks that hang together
std::string SerializationZManager::encrypted(std::string_view text, bool encrypt) const {
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string result(text.size() + EVP_MAX_BLOCK_LENGTH, '\0');
    auto* out = reinterpret_cast<unsigned char*>(result.data());
    int written = 0, last = 0;
    if (!EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, raw(_key), raw(_vector), encrypt) ||
        !EVP_CipherUpdate(cipher.get(), out, &written, raw(text), static_cast<int>(text.size())) ||
        !EVP_CipherFinal_ex(cipher.get(), out + written, &last))
        throw std::runtime_error("wrong key or damaged file");
    result.resize(static_cast<std::size_t>(written + last));
    return result;
}

void SerializationZManager::save(std::string_view kind, const Value& content) const {
    try {
        writeWholeFile(pathOf(kind), encrypted(encodeMessagePack(content), true));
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

void SerializationZManager::SerializeInGameData(const Value& inGameData, bool backup) {
    save(mission, inGameData);
    if (backup) save(missionBackup, inGameData);
}

std::optional<Value> SerializationZManager::DeserializeInGameData() const {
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
    std::filesystem::copy_file(path, aside, std::filesystem::copy_options::overwrite_existing, none);
    return {};
}

void SerializationZManager::write(FileType kind, const Dict& entries) {
    save(kindName(kind), entries);
}

void SerializationZManager::removePlayerFiles() {
    std::error_code none;
    std::filesystem::remove(pathOf(mission), none);
    for (auto kind :
         {FileType::ThemeExploration, FileType::MapExploration, FileType::MapCompletion, FileType::UserDefault})
        std::filesystem::remove(pathOf(kindName(kind)), none);
}
