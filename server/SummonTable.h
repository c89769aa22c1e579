#pragma once
#include "server/Rules.h"

// The static table of summons as clients download it: banners that begin anew every so many days have the dates of now,
// and their pages the addresses of files on this machine. The same days give the same file.
struct SummonTable {
    std::string hash;     // its name in `folder`
    std::int64_t rightTo; // after that there are other dates

    static SummonTable make(const Rules& rules, const std::filesystem::path& packed, const std::filesystem::path& pages,
                            const std::filesystem::path& folder, std::int64_t now);
};
