/*
 * Reads what content the device holds, has the plan made, applies it and installs the result.
 * compare() does the first part on a worker and leaves the plan in the struct, where isComplete()
 * and install() read it, so it must run before them. The downloads come between compare() and
 * isComplete() and are the owner's task. Versions, lists and the record of unpacked packages are
 * kept in the player's key/value files, from which the next comparison starts.
 */
#include "game/launch/ContentUpdate.h"

#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/scene/Jobs.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/HashHelper.h"
#include "game/core/InfoController.h"
#include "game/core/JsonText.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/net/ActionName.h"
#include "game/net/AnswerOrder.h"
#include "game/net/AssetBundleManager.h"
#include "game/net/LocalizationHelper.h"
#include "game/net/UIAtlasManager.h"

#include <boost/json/serialize.hpp>
#include <boost/json/value_from.hpp>

#include <algorithm>

using Kind = DownloadController::FileType;
namespace fs = std::filesystem;

namespace {
constexpr Kind folderTypes[] = {Kind::DBFile, Kind::ZIP, Kind::Asset_Bundle};

Dict unpackedPackages() { // names of their files, by their own names
    auto& files = UserDefaultZManager::GetInstance();
    return parseJsonObject(files.Load<std::string>("unpackedPackages", FileType::GlobalDefault));
}

StoredContent readStoredContent(const std::vector<Kind>& verified) {
    auto& files = UserDefaultZManager::GetInstance();
    StoredContent stored;
    for (auto* key : {"data_ver", "text_ver", "asset_ver", "sound_ver", "data_db_hash_list", "text_zip_hash_list",
                      "asset_bundle_hash_list"})
        stored.values[key] = files.Load<std::string>(key, FileType::UserDefault);
    stored.language = files.Load<std::string>("language", FileType::GlobalDefault);
    stored.downloadedNtfp = files.Load<bool>("downloadedNtfp", FileType::GlobalDefault);
    for (auto type : folderTypes) {
        bool verify = std::ranges::count(verified, type) > 0;
        // With an error code a missing folder gives an empty range instead of an exception, and
        // counts as holding nothing.
        std::error_code missing;
        for (auto& entry : fs::directory_iterator(DownloadController::folderOf(type), missing)) {
            std::string name = entry.path().filename();
            stored.folders[type][name] = DownloadController::checkFilesExistsAndVerify(type, name, verify);
        }
    }
    auto& bundles = stored.folders[Kind::Asset_Bundle];
    // A package counts as unpacked while its recorded files are all there and sound. The lookup
    // adds an absent name as false, which the planner reads like a damaged file.
    for (auto& [package, content] : unpackedPackages())
        if (std::ranges::all_of(content.as_array(), [&](auto& name) { return bundles[std::string(name.as_string())]; }))
            stored.unpackedPackages.insert(package);
    return stored;
}

void remember(const ContentPlan& plan) {
    auto& files = UserDefaultZManager::GetInstance();
    for (auto& [key, value] : plan.values) files.Save(std::string(value.as_string()), key, FileType::UserDefault);
}

// On a worker
void apply(const ContentPlan& plan) {
    // Runs before the downloads, so a damaged file is out of the way when its replacement comes.
    for (auto& [type, name] : plan.strays) {
        logInfo("{} isn't part of the content any longer", name);
        std::error_code kept; // it only takes space
        fs::remove(DownloadController::folderOf(type) / name, kept);
    }
    auto& info = InfoController::GetInstance();
    if (!plan.tables.empty())
        info.setInstanceInfo(DBFileNames{DownloadController::folderOf(Kind::DBFile), plan.tables});
    if (!plan.languages.empty()) info.setInstanceInfo(TextFileNames{plan.languages});
    if (!plan.bundles.empty()) {
        info.setInstanceInfo(ABFileNames{plan.bundles});
        AssetBundleManager::GetInstance().DownloadPath = plan.bundleAddress;
    }
    // A plan without an error isn't stored here but in install().
    if (!plan.error.empty()) remember(plan); // which forgets what is wrong
}
} // namespace

std::string downloadProblem() {
    constexpr std::uintmax_t hardlyAnything = 1'000'000;
    std::error_code unknown;
    // If the space can't be read, available is the largest value, so the player gets the ordinary
    // download message.
    bool full = fs::space(World::current().service<Device>().data, unknown).available < hardlyAnything;
    return full ? "[[popup_disk_full]]" : "[[common_download_fail]]";
}

void forgetContentVersions() {
    auto& files = UserDefaultZManager::GetInstance();
    for (auto* key : {"data_ver", "text_ver", "asset_ver", "sound_ver"}) files.Save("", key, FileType::UserDefault);
    // Without this record compareBundles() fetches a package again even if its file is there,
    // unless downloadedNtfp is set.
    files.Save("", "unpackedPackages", FileType::GlobalDefault);
}

Request<Dict> ActionGetInfo(const Dict& requestParams) {
    return {ActionName::ACTION_GETINFO, {{"i", boost::json::serialize(requestParams)}}, [](const Dict& reply) {
                return reply;
            }};
}

Routine ContentUpdate::compare() {
    // The worker gets copies, so it doesn't read the struct while this routine is suspended.
    plan = co_await onWorker([reply = reply, verified = verified, tutorialAssetsOnly = tutorialAssetsOnly] {
        auto plan = planContent(reply, readStoredContent(verified), tutorialAssetsOnly);
        apply(plan);
        return plan;
    });
    for (auto& file : plan.dlFiles) logInfo("{} is missing: {}, {} bytes", file.name, file.filename, file.filesize);
    // The names may come from this plan or have been set before; the error is for having neither.
    if (plan.error.empty() && !InfoController::GetInstance().getInstanceInfo<DBFileNames>())
        plan.error = "the server lists no tables";
}

// Where a package is used, the asset list holds just the package's own file and not the bundles in
// it.
bool ContentUpdate::isComplete() const {
    return DownloadController::checkFilesCompletion(DownloadController::DBFile, plan.staticDataFileList) &&
           DownloadController::checkFilesCompletion(DownloadController::ZIP, plan.staticZipDataFileList) &&
           DownloadController::checkFilesCompletion(DownloadController::Asset_Bundle, plan.assetDataFileList);
}

Routine ContentUpdate::install() {
    auto& files = UserDefaultZManager::GetInstance();
    auto language = files.Load<std::string>("language", FileType::GlobalDefault);
    auto texts = co_await LocalizationHelper::getDataDictByZipNameAsync(language);
    // Without a result the texts that are loaded now stay.
    if (texts) LocalizationHelper::updateLocalizationByDataDict(std::move(*texts));
    co_await AssetBundleManager::GetInstance().Initialize();
    remember(plan); // not before the files are there: a launch that is cut off asks for the lists again
    // From then on compareBundles() passes over packages and compares bundles one by one.
    if (plan.mainPackage) files.Save(true, "downloadedNtfp", FileType::GlobalDefault);
    auto settings = co_await onWorker([] { return LocalSettingData::read(); });
    {
        AnswerOrder::Reading reading(reply); // what is asked again after a restart gets its old answer
        ResponseParserHelper::handleLoginUserData(objectAt(reply, "i"), settings);
    }
    std::vector<std::string> icons;
    // An asset_key of h1 gives the name #h1-atlasicon.
    for (auto& hero : settings->heroDataList) icons.push_back("#" + hero->asset_key + "-atlasicon");
    co_await UIAtlasManager::Preload(std::move(icons));
}

void rememberUnpacked(const DLFile& package, const std::vector<std::string>& files) {
    // The new entry is merged in: other packages keep theirs, and the same hash gets its new file
    // list. Call it after the unpacking has succeeded, since readStoredContent() takes these names
    // as the package's whole content.
    Dict known = unpackedPackages();
    known[package.filename] = boost::json::value_from(files);
    UserDefaultZManager::GetInstance().Save(boost::json::serialize(known), "unpackedPackages", FileType::GlobalDefault);
}
