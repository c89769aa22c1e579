#pragma once
#include "game/core/DatabaseZManager.h"
#include "game/core/TimeWindow.h"
#include "server/Rules.h"

// The static tables that change with the date, as clients download them: what begins anew every so many days has the
// dates of now, days begin when the server's do, and pages have the addresses of files on this machine. The same days
// give the same files.
// Another such table is a line in `turning`.
struct TurningTables {
    std::map<std::string, std::string> files; // their names in `folder`, by table
    TimeWindow right;                         // at other times there are other dates

    static TurningTables make(const Rules& rules, const DBFileNames& packed, const std::filesystem::path& pages,
                              const std::filesystem::path& folder, std::int64_t now);
};
