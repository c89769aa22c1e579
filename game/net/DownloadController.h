#pragma once
#include "game/net/HttpClient.h"

#include <deque>
#include <filesystem>
#include <map>

struct DLFile;

// Fetches the server's content into folders of its own, each file under the SHA-1 of its bytes. A file takes that name
// only when it is whole, so what lies there is good. One object serves one batch.
class DownloadController {
public:
    enum FileType { DBFile, Asset_Bundle, ZIP }; // tables, bundles, texts

    static std::filesystem::path folderOf(FileType type);
    static bool isHash(std::string_view name); // the only names from outside that become files
    static bool checkFilesExistsAndVerify(FileType type, std::string_view name, bool verify);
    // Whether all these files (name → size) are there
    static bool checkFilesCompletion(FileType type, const std::map<std::string, std::int64_t>& files);

    // Two at a time; a file that fails four times ends the batch, and what arrived before stays.
    Returning<bool> downloadFilesBatch(std::vector<DLFile> files);
    float checkDownloadProgress() const; // 0 to 1
    bool IsDone() const { return !_underWay; }

private:
    struct File {
        std::string address;
        std::filesystem::path target;
        std::int64_t size = 0;
        int failures = 0;
        HttpClient::TransferPtr transfer; // while it is under way
    };
    void start(File file);
    void startWaiting();
    std::vector<File> takeFinished();

    bool _underWay = false;
    std::int64_t _allSize = 0, _arrived = 0;
    std::deque<File> _waiting;
    std::vector<File> _running;
};

struct DLFile {
    std::string url, filename; // the list's base address; the hash
    std::int64_t filesize = 0;
    std::string name;        // of the table, language or bundle
    bool compressed = false; // an archive of bundles
    DownloadController::FileType type = DownloadController::DBFile;
};

// Whether there is room, and the figures of it in megabytes. Nobody can ask for the free ones yet: always yes.
bool checkEnoughSpace(const std::vector<DLFile>& files, std::int64_t unzipFileSize, std::int64_t& freeSizeMB,
                      std::int64_t& totalSizeMB);

// Where a file of a list lies: its name relative to the list's address
std::string resolvedAddress(const std::string& base, const std::string& name);
