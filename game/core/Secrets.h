#pragma once
#include "engine/data/Fields.h"

#include <cstdint>
#include <filesystem>
#include <string>

// Keys that the game and its server share, and the key of the player's files. They are settings: a release brings its
// own file, and for local play one is made once and kept, so that yesterday's files stay readable. Never log them.
struct Secrets {
    std::string saveKey, saveVector;            // 32 and 16 bytes, as hexadecimal digits
    std::string requestSalt;                    // 12 letters and digits
    std::int64_t requestTimeDifference = 0;     // 7 digits
    std::int64_t accessTokenTimeDifference = 0; // 7 digits
    FIELDS(Secrets, NoFields, saveKey, saveVector, requestSalt, requestTimeDifference, accessTokenTimeDifference)

    static const Secrets& current(); // those that this world was started with; empty if it got none

    static std::string randomText(int bytes); // as hexadecimal digits
    static Secrets make();
    // Throws std::runtime_error if the file is there but unusable: new keys would lock the player's files for ever.
    static Secrets loadOrMake(const std::filesystem::path& file);
};
