/*
 * Builds the flat list of texts that is posted for a request, and hashes it. requestEnvelope puts
 * the sender's entries first and the request's fields after them, and requestSignature walks the
 * result in that same order, so the order of insertion is part of what is signed. "ts" is the one
 * entry that is still a number while signing; it must not become text before that.
 */
#include "game/net/RequestEnvelope.h"

#include "engine/text/Utf8.h"
#include "game/core/HashHelper.h"
#include "game/core/ObjectExtensions.h"

#include <boost/json/serialize.hpp>
#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace {
// A JSON string in plain ASCII, as the server writes it when it checks the signature
void appendString(std::string& json, std::string_view text) {
    json += '"';
    for (std::size_t at = 0; at < text.size();) {
        char32_t c = nextCharacter(text, at);
        // The two strings match by index: a line feed is found at 4 in special, and escaped[4] is
        // 'n'. Codes from 128 up skip the search, since the cast would cut U+0122 down to a quote.
        constexpr std::string_view special = "\"\\\b\f\n\r\t", escaped = "\"\\bfnrt";
        if (auto known = c < 128 ? special.find(static_cast<char>(c)) : special.npos; known != special.npos)
            (json += '\\') += escaped[known];
        else if (c >= 32 && c <= 126)
            json += static_cast<char>(c);
        else if (c < 0x10000)
            json += fmt::format("\\u{:04x}", static_cast<unsigned>(c));
        else {
            // U+1F600 leaves 0xf600, which gives the pair d83d and de00.
            unsigned rest = static_cast<unsigned>(c) - 0x10000;
            json += fmt::format("\\u{:04x}\\u{:04x}", 0xd800 + (rest >> 10), 0xdc00 + (rest & 0x3ff));
        }
    }
    json += '"';
}

std::string withoutQuotes(std::string text) {
    std::erase(text, '"');
    return text;
}
} // namespace

Dict requestEnvelope(const std::string& deviceId, const std::string& accessToken, std::int64_t time,
                     const Dict& fields) {
    Dict envelope{{"d", deviceId}, {"e", "m"}, {"ts", time}};
    if (!accessToken.empty()) envelope["t"] = accessToken;
    for (auto& [key, value] : fields) {
        std::string_view name = key;
        if (constexpr std::string_view taken[] = {"d", "e", "t", "ts", "zz"}; std::ranges::count(taken, name))
            throw std::invalid_argument(fmt::format("a request's field can't be called \"{}\"", name));
        // Lists, objects and null travel as JSON inside a text, because requestSignature throws on
        // a value that is neither text nor an int64.
        bool isText = value.is_string() || value.is_number() || value.is_bool();
        envelope[name] = isText ? ObjectExtensions::ToText(value) : boost::json::serialize(value);
    }
    return envelope;
}

std::string requestSignature(const Dict& envelope, const Secrets& secrets) {
    std::string json = "{";
    for (auto& [name, value] : envelope) {
        if (json.size() > 1) json += ',';
        appendString(json, name);
        json += ':';
        if (auto* time = value.if_int64())
            json += std::to_string(*time);
        else
            appendString(json, value.as_string());
    }
    json += '}';
    // With "ts" 100 and a difference of 30, the hashed text ends in ts:100}, then 70, then the
    // salt.
    auto time = envelope.at("ts").as_int64();
    return HashHelper::SHA1::getHashByString(
        withoutQuotes(std::move(json)) + std::to_string(time - secrets.requestTimeDifference) + secrets.requestSalt);
}

std::string deviceProof(const std::string& userAgent, std::int64_t time, const std::string& deviceId,
                        const Secrets& secrets) {
    return HashHelper::SHA1::getHashByString(
        withoutQuotes(userAgent + std::to_string(time - secrets.accessTokenTimeDifference) + deviceId));
}

std::string describeRequest(const Dict& envelope) {
    // Masks a copy, because the envelope itself is still to be posted.
    Dict shown = envelope;
    for (auto* secret : {"t", "p", "k"})
        if (auto* value = shown.if_contains(secret)) *value = "***";
    return boost::json::serialize(shown);
}
