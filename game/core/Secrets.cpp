/*
 * Makes, checks and keeps the keys. loadOrMake reads the file and its copy, takes the first that
 * read accepts by its JSON, lengths and sum, and calls make only if neither file exists. Then it
 * brings both files to the same text, so that either can stand in for the other at a later start.
 */
#include "game/core/Secrets.h"

#include "engine/data/Records.h"
#include "engine/scene/World.h"
#include "game/core/HashHelper.h"
#include "game/core/WholeFile.h"

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include <fmt/format.h>
#include <openssl/rand.h>

#include <optional>
#include <stdexcept>

namespace {
std::string randomBytes(int count) {
    std::string bytes(static_cast<std::size_t>(count), '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), count) != 1)
        throw std::runtime_error("no randomness for new keys");
    return bytes;
}
// From 1,000,000 to 9,999,999, so the first digit is never 0: the four bytes 0, 0, 1, 0 are 256
// and give 1,000,256.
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
    // Without the leading zero a byte such as 0x0a would give one digit, and read would refuse a
    // key shorter than 64.
    for (unsigned char byte : randomBytes(bytes)) text += fmt::format("{:02x}", byte);
    return text;
}

Secrets Secrets::make() {
    return {randomText(32), randomText(16), randomText(6), sevenDigits(), sevenDigits()};
}

namespace {
// With one wrong letter they would lock all files. Keys that a release brings may come without a sum.
std::string sumOf(const Secrets& secrets) {
    return HashHelper::SHA1::getHashByString(boost::json::serialize(toValue(secrets)));
}

std::optional<Secrets> read(const std::filesystem::path& file) {
    auto text = readWholeFile(file);
    boost::system::error_code wrong;
    Secrets secrets;
    // A missing file counts as an empty text, which is no JSON, so it gives none just as a damaged
    // one does; loadOrMake tells the two apart by exists.
    auto saved = boost::json::parse(text.value_or(""), wrong);
    if (wrong || !fromValue(saved, secrets) || secrets.saveKey.size() != 64 || secrets.saveVector.size() != 32 ||
        secrets.requestSalt.empty())
        return {};
    auto* sum = saved.get_object().if_contains("sum");
    return !sum || *sum == Value(sumOf(secrets)) ? std::optional(secrets) : std::nullopt;
}
} // namespace

Secrets Secrets::loadOrMake(const std::filesystem::path& file) {
    auto copy = file;
    copy += ".copy";
    auto own = read(file), kept = read(copy);
    if (!own && !kept && (std::filesystem::exists(file) || std::filesystem::exists(copy)))
        throw std::runtime_error("the file of the keys is damaged");
    Secrets secrets = own ? *own : kept ? *kept : make();
    std::filesystem::create_directories(file.parent_path());
    Value saved = toValue(secrets);
    saved.get_object()["sum"] = sumOf(secrets);
    auto text = boost::json::serialize(saved);
    // If both hold this text already, nothing is written; a missing or damaged one is restored
    // from the good one.
    for (auto& path : {file, copy})
        if (readWholeFile(path) != text) writeWholeFile(path, text);
    return secrets;
}
