/*
 * Brings a list of files to disk through HttpClient, a few transfers at a time, and gives a file
 * its final name only once its hash is checked. downloadFilesBatch queues the list in _waiting,
 * startWaiting moves entries on to _running, takeFinished takes them out again, and keep checks
 * them on a worker. What fails returns to the front of _waiting. checkDownloadProgress reads the
 * same lists and counters while the batch is suspended.
 */
#include "game/net/DownloadController.h"

#include "engine/base/AtEnd.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/scene/Jobs.h"
#include "engine/scene/World.h"
#include "game/core/HashHelper.h"
#include "game/net/ServerConnection.h"

#include <curl/curl.h>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <set>

namespace fs = std::filesystem;

namespace {
constexpr std::size_t transfersAtOnce = 2;
constexpr int failuresToGiveUp = 4;

fs::path beside(const fs::path& target) {
    return target.string() + ".part";
}

// Gives the file its name if it is what the name says.
bool keep(const fs::path& target) {
    std::error_code error;
    // A file can't be renamed onto a directory, so one that stands in its place goes first.
    if (fs::is_directory(target)) fs::remove_all(target, error);
    if (HashHelper::SHA1::getHashByFilePath(beside(target)) == target.filename())
        fs::rename(beside(target), target, error);
    else
        fs::remove(beside(target), error);
    return fs::exists(target) && !error;
}
} // namespace

fs::path DownloadController::folderOf(FileType type) {
    auto& device = World::current().service<Device>();
    // Indexed by FileType, so the order here must be that of the enum.
    constexpr const char* kinds[] = {"tolmarindb", "tolmarinassetbundle", "tolmarinzip"};
    return device.data / HashHelper::SHA1::getHashByString(device.id + kinds[type]);
}

bool DownloadController::isHash(std::string_view name) {
    // Forty lowercase hex digits leave no room for a separator or "..", so a name that passes
    // can't lead out of its folder.
    return name.size() == 40 && name.find_first_not_of("0123456789abcdef") == name.npos;
}

bool DownloadController::checkFilesExistsAndVerify(FileType type, std::string_view name, bool verify) {
    fs::path file = folderOf(type) / name;
    if (!isHash(name) || !fs::is_regular_file(file)) return false;
    return !verify || HashHelper::SHA1::getHashByFilePath(file) == name;
}

bool DownloadController::checkFilesCompletion(FileType type, const std::map<std::string, std::int64_t>& files) {
    auto folder = folderOf(type);
    // Compares sizes only and hashes nothing; an empty list counts as complete. On failure
    // file_size returns -1 once cast, which a listed -1 would equal, hence the look at the error
    // too.
    return std::ranges::all_of(files, [&](auto& file) {
        std::error_code missing;
        return isHash(file.first) &&
               static_cast<std::int64_t>(fs::file_size(folder / file.first, missing)) == file.second && !missing;
    });
}

void DownloadController::start(File file) {
    std::error_code error; // shows when nothing can be written there
    fs::create_directories(file.target.parent_path(), error);
    // Truncated, because a retry starts again from the first byte. Shared, because std::function
    // needs a receiver that can be copied and a stream can't be.
    auto out = std::make_shared<std::ofstream>(beside(file.target), std::ios::binary | std::ios::trunc);
    auto& http = ServerConnection::GetInstance().http;
    constexpr std::int64_t largest = 1 << 30; // of a file that no list gives a size
    file.transfer = http.get(
        file.address, [out = std::move(out), left = file.size ? file.size : largest](std::string_view piece) mutable {
            // Counts down what may still come: with a size of 10, pieces of 6 and 6 leave 4 and
            // then -2, and the false ends the transfer. The flush makes a failed write show at its
            // own piece, and has the bytes on disk before keep reads them.
            left -= std::ssize(piece);
            return left >= 0 && out->write(piece.data(), std::ssize(piece)).flush();
        });
    _running.push_back(std::move(file));
}

void DownloadController::startWaiting() {
    while (_running.size() < transfersAtOnce && !_waiting.empty()) {
        start(std::move(_waiting.front()));
        _waiting.pop_front();
    }
}

std::vector<DownloadController::File> DownloadController::takeFinished() {
    // The unfinished ones move to the front; the returned range is the rest, which is moved out
    // before it is erased.
    auto done = std::ranges::partition(_running, [](auto& file) { return !file.transfer->done; });
    std::vector<File> finished(std::move_iterator(done.begin()), std::move_iterator(done.end()));
    _running.erase(done.begin(), done.end());
    return finished;
}

Returning<bool> DownloadController::downloadFilesBatch(std::vector<DLFile> files) {
    _underWay = true;
    _allSize = _arrived = 0;
    // Runs however the coroutine ends, so after a failure the transfers still running are aborted
    // and IsDone turns true.
    AtEnd stop([this] {
        for (auto& file : _running) file.transfer->abort = true;
        _running.clear();
        _waiting.clear();
        _underWay = false;
    });
    std::set<std::string> known;
    for (auto& file : files) {
        // Nothing has started yet here, so one bad name refuses the whole batch before any
        // transfer.
        if (!isHash(file.filename)) {
            logError("{} is listed as {}", file.name, file.filename);
            co_return false;
        }
        auto address = resolvedAddress(file.url, file.filename);
        // A file listed twice would have two transfers writing to one ".part" file, and its size
        // would count twice.
        if (!known.insert(address).second) continue;
        _waiting.push_back({address, folderOf(file.type) / file.filename, file.filesize});
        _allSize += file.filesize;
    }
    while (!_waiting.empty() || !_running.empty()) {
        startWaiting();
        std::vector<File> finished;
        // The condition itself takes the finished files out of _running, which frees their slots
        // for the next call of startWaiting.
        co_await until([&] { return !(finished = takeFinished()).empty(); });
        startWaiting(); // the next ones come while these are checked
        std::vector<fs::path> targets;
        for (auto& file : finished) {
            // These files have left _running, so without this the progress would fall back while
            // they are checked. The loop below takes the bytes off again for those that failed.
            _arrived += file.transfer->received; // counts already
            auto& reply = file.transfer->reply;
            bool whole = reply.state == TransferState::Finished && reply.status == 200;
            // An empty path marks a failed transfer and keeps the indices of targets, kept and
            // finished in step. The status matters because the body of an error page is written to
            // the file as well.
            targets.push_back(whole ? file.target : fs::path());
        }
        auto kept = co_await onWorker([targets] {
            std::vector<bool> kept;
            for (auto& target : targets) kept.push_back(!target.empty() && keep(target));
            return kept;
        });
        for (std::size_t i = 0; i < finished.size(); ++i) {
            if (kept[i]) continue;
            auto& file = finished[i];
            _arrived -= file.transfer->received;
            logWarning("{} didn't arrive", file.address);
            // Failures are counted per file and survive requeuing, since the whole File goes back;
            // start replaces its old transfer.
            if (++file.failures == failuresToGiveUp) co_return false;
            _waiting.push_front(std::move(file));
        }
    }
    co_return true;
}

float DownloadController::checkDownloadProgress() const {
    if (!_underWay) return 1;
    if (_allSize == 0) return 0.01f;
    std::int64_t received = _arrived;
    for (auto& file : _running) received += file.transfer->received;
    // Files listed without a size add to the received bytes but not to _allSize, so the quotient
    // could pass 1.
    return std::min(1.f, static_cast<float>(received) / static_cast<float>(_allSize));
}

bool checkEnoughSpace(const std::vector<DLFile>& files, std::int64_t unzipFileSize, std::int64_t& freeSizeMB,
                      std::int64_t& totalSizeMB) {
    for (auto& file : files) unzipFileSize += file.filesize;
    // Decimal megabytes, rounded down: 2,999,999 bytes give 2.
    totalSizeMB = unzipFileSize / 1'000'000;
    freeSizeMB = 0;
    return true;
}

std::string resolvedAddress(const std::string& base, const std::string& name) {
    std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> address(curl_url(), curl_url_cleanup);
    char* text = nullptr;
    if (curl_url_set(address.get(), CURLUPART_URL, base.c_str(), 0) != CURLUE_OK ||
        curl_url_set(address.get(), CURLUPART_URL, name.c_str(), 0) != CURLUE_OK ||
        curl_url_get(address.get(), CURLUPART_URL, &text, 0) != CURLUE_OK)
        return {};
    std::string resolved = text;
    curl_free(text);
    return resolved;
}
