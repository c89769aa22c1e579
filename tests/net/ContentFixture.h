/*
 * Prepares a client with nothing downloaded and asks the server for its tables, texts and bundles.
 * Each offer is kept twice: as DLFile lists that tests pass to download(), and as maps from name
 * to hash in InfoController, where the client's own code finds them. Files are stored under their
 * hash, so both must come from the same reply.
 */
#pragma once
#include "ConnectionFixture.h"

#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/net/AssetBundleManager.h"
#include "game/net/DownloadController.h"
#include "game/net/LocalizationHelper.h"

#include <boost/json/parse.hpp>

// A device with an empty folder, and what the server offers to download.
struct ContentTest : ConnectionTest {
    std::vector<DLFile> tables, texts, bundles;

    ContentTest() {
        // Set before folderOf() is called below, because the download folders lie inside this one.
        world.service<Device>().data = data / "device";
        Dict lists = ask({{"i", {{"dh", List()}, {"th", List()}, {"ah", List()}}}}).at("i").as_object();
        DBFileNames tableFiles{DownloadController::folderOf(DownloadController::DBFile), {}};
        TextFileNames textFiles;
        ABFileNames bundleFiles;
        // The three lists differ only in the key that holds the name. The hash serves as the file
        // name and as the value in the name map, which lets a name lead to its file.
        auto read = [&](const char* key, const char* called, auto type, auto& files, auto& names) {
            for (auto& entry : lists.at(key).at("list").as_array()) {
                std::string name(entry.at(called).as_string()), hash(entry.at("hash").as_string());
                files.push_back({.url = std::string(lists.at(key).at("url").as_string()),
                                 .filename = hash,
                                 .filesize = entry.at("size").to_number<std::int64_t>(),
                                 .name = name,
                                 .type = type});
                names[name] = hash;
            }
        };
        read("dh", "table_name", DownloadController::DBFile, tables, tableFiles.tableNameToHash);
        read("th", "language", DownloadController::ZIP, texts, textFiles.textNameToHash);
        read("ah", "bid", DownloadController::Asset_Bundle, bundles, bundleFiles.bundleNameToHash);
        auto& info = InfoController::GetInstance();
        // Stored only after read() has filled them in.
        info.setInstanceInfo(tableFiles);
        info.setInstanceInfo(textFiles);
        info.setInstanceInfo(bundleFiles);
    }
    bool download(std::vector<DLFile> files) {
        // Declared before the run, so it is destroyed after it and the coroutine never outlives
        // the controller it works for.
        DownloadController batch;
        Awaited run(batch.downloadFilesBatch(std::move(files)));
        EXPECT_TRUE(world.runUntil([&] { return !run.running(); }));
        // Done means that nothing is under way any more, which holds for a failed batch too.
        // Success is the value returned.
        EXPECT_TRUE(batch.IsDone());
        return run.value();
    }
    // Static, so a test can pass it as a predicate over a whole list.
    static bool has(const DLFile& file) {
        return DownloadController::checkFilesExistsAndVerify(file.type, file.filename, true);
    }
};
