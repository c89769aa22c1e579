#pragma once
#include "engine/data/Value.h"
#include "game/net/DownloadController.h"

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

// What the device holds before its content is compared with the server's
struct StoredContent {
    using Folder = std::map<std::string, bool>; // file name → its bytes are what the name says
    std::map<DownloadController::FileType, Folder> folders;
    Dict values;                 // of the player's key/value file: versions, and the last lists as JSON texts
    std::string language;        // the player's
    bool downloadedNtfp = false; // the main package was unpacked once; from then on bundles come one by one
    std::set<std::string> unpackedPackages; // hashes of those whose content is whole in the bundle folder
};

// What to do so that the device has what the server lists, and what the loaders need to know then
struct ContentPlan {
    std::vector<DLFile> dlFiles;
    std::vector<std::pair<DownloadController::FileType, std::string>> strays; // to be deleted

    using Names = std::map<std::string, std::string>; // table, language or bundle → file name
    using Sizes = std::map<std::string, std::int64_t>;
    Names tables, languages, bundles; // empty: no list, and what was known before stays
    Sizes staticDataFileList, staticZipDataFileList, assetDataFileList;

    std::int64_t unzipFileSize = 0; // what a package unpacks to
    std::string bundleAddress;
    bool mainPackage = false;
    Dict values; // to be stored, so that the next launch asks only for what has changed
    std::string error;
};

// The reply brings the lists that were asked for; the others are taken from the last time. A list that is empty or
// malformed gives an error and is forgotten, so that the next launch asks for it again. Before the end of the tutorial
// only its bundles are fetched, and nothing is deleted.
ContentPlan planContent(const Dict& reply, const StoredContent& stored, bool tutorialAssetsOnly);
