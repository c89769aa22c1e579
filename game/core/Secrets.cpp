#include "game/core/Secrets.h"

#include "engine/data/Records.h"
#include "engine/scene/World.h"
#include "game/core/WholeFile.h"

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include <fmt/format.h>
#include <openssl/rand.h>

#include <stdexcept>

namespace {
std::string randomBytes(int count) {
    std::string bytes(static_cast<std::size_t>(count), '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), count) != 1)
        throw std::runtime_error("no randomness for new keys");
    return bytes;
}
std::int64_t sevenDigits() {
    std::int64_t number = 0;
    for (unsigned char byte : randomBytes(4)) number = number * 256 + byte;
    return 1'000'000 + number % 9'000'000;
}
} // namespace

const Secrets& Secrets::current() {
    return World::current().service<Secrets>();
}

std::string Secrets::randomText(int bytes) {
    std::string text;
    for (unsigned char byte : randomBytes(bytes)) text += fmt::format("{:02x}", byte);
    return text;
}

Secrets Secrets::make() {
    return {randomText(32), randomText(16), randomText(6), sevenDigits(), sevenDigits()};
}

Secrets Secrets::loadOrMake(const std::filesystem::path& file) {
    Secrets secrets;
    if (auto text = readWholeFile(file)) {
        boost::system::error_code wrong;
        fromValue(boost::json::parse(*text, wrong), secrets);
        if (secrets.saveKey.size() != 64 || secrets.saveVector.size() != 32 || secrets.requestSalt.empty())
            throw std::runtime_error("the file of the keys is damaged");
        return secrets;
    }
    secrets = make();
    std::filesystem::create_directories(file.parent_path());
    writeWholeFile(file, boost::json::serialize(toValue(secrets)));
    std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    return secrets;
}
