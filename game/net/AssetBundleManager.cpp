/*
 * Finds downloaded assets by key, opens the bundles that hold them and installs them in the world.
 * Initialize reads the asset list into _places, which maps a key to its bundle and to the asset
 * inside. Load uses only bundles already on disk, while LoadAsync fetches a missing one first.
 * Both record the outcome in _asked: true for installed, false for a miss, which spares further
 * tries and warnings until a download or ClearCache removes it.
 */
#include "game/net/AssetBundleManager.h"

#include "engine/assets/AssetSource.h"
#include "engine/base/Log.h"
#include "engine/scene/Jobs.h"
#include "game/core/AssetKey.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/core/JsonText.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/UserDefaultZManager.h"
#include "game/net/ActionName.h"
#include "game/net/DownloadController.h"
#include "game/net/ServerConnection.h"

namespace {
// Assets are the objects with a name, at any depth.
template <class Visit> void eachAsset(const Value& from, const Visit& visit) {
    if (auto* list = from.if_array())
        for (auto& item : *list) eachAsset(item, visit);
    auto* object = from.if_object();
    if (!object) return;
    // A named object is taken as a whole: the search doesn't go into its members, so a name nested
    // inside it makes no asset of its own.
    if (auto* name = object->if_contains("name"); name && name->is_string())
        return visit(std::string(name->get_string()), *object);
    for (auto& [key, member] : *object) eachAsset(member, visit);
}

std::string textIn(const Dict& asset, std::string_view key) {
    auto* value = asset.if_contains(key);
    return value && value->is_string() ? std::string(value->get_string()) : std::string();
}

std::string fileOf(const std::string& bundle) { // empty if nobody knows it
    auto files = InfoController::GetInstance().getInstanceInfo<ABFileNames>();
    if (!files) return {};
    auto found = files->bundleNameToHash.find(bundle);
    return found == files->bundleNameToHash.end() ? std::string() : found->second;
}
} // namespace

AssetBundleManager::AssetBundleManager() {
    // The hook captures this manager, so the manager must exist as long as the hook can be called.
    // Names that aren't in the list are refused before Load, which would log each as not found.
    World::current().service<AssetSource>().load = [this](std::string_view name) {
        std::string key = "#" + std::string(name);
        return _places.contains(key) && Load(key);
    };
}

AssetBundleManager::Places AssetBundleManager::readPlaces() {
    Places places;
    DatabaseZManager::query(QueryEnum::GetAssetList, {}, [&](const DatabaseRow& row) {
        std::string assets;
        row.read("asset_bundle_info", assets);
        eachAsset(parseJson(assets), [&](const std::string& name, const Dict& asset) {
            std::string atlas = textIn(asset, "atlas");
            bool isSprite = !atlas.empty();
            // A sprite is loaded through its atlas, so its place names the atlas as the asset;
            // others use their own name. If a key comes twice, the first one stays.
            places.try_emplace(name, textIn(asset, "bid"), isSprite ? atlas : std::string(assetName(name)), isSprite);
        });
    });
    return places;
}

Routine AssetBundleManager::Initialize() {
    // The query and the parsing run on a worker into a separate map. The old places remain usable
    // until it is done, then cache and places are replaced with no wait between them.
    auto places = co_await onWorker(readPlaces);
    ClearCache();
    _places = std::move(places);
    logInfo("{} downloaded assets", _places.size());
}

void AssetBundleManager::ClearCache() {
    for (auto& [name, loaded] : _asked)
        if (loaded) removeAsset(World::current(), name);
    _asked.clear();
    _bundles.clear();
}

const AssetBundleManager::Place* AssetBundleManager::find(std::string_view assetKey) {
    auto found = _places.find(std::string(assetKey));
    if (found != _places.end()) return &found->second;
    // try_emplace succeeds only the first time, so an unknown asset is logged once and not at
    // every request.
    if (_asked.try_emplace(std::string(assetName(assetKey)), false).second)
        logWarning("Asset Not Found With Name :{}", assetKey);
    return nullptr;
}

std::string_view AssetBundleManager::atlasOf(std::string_view spriteKey) const {
    auto found = _places.find(std::string(spriteKey));
    return found != _places.end() && found->second.isSprite ? std::string_view(found->second.asset)
                                                            : std::string_view();
}

std::shared_ptr<const Bundle> AssetBundleManager::open(const std::string& name) {
    // An open bundle is kept and shared, so the file is checked and opened only once until the
    // cache is cleared.
    if (auto known = _bundles.find(name); known != _bundles.end()) return known->second;
    using Download = DownloadController;
    std::string file = fileOf(name);
    if (!Download::checkFilesExistsAndVerify(Download::Asset_Bundle, file, false)) return nullptr;
    auto path = Download::folderOf(Download::Asset_Bundle) / file;
    auto bundle = Bundle::open(path);
    if (bundle) return _bundles[name] = std::move(bundle);
    logWarning("the bundle {} is damaged", name);
    std::error_code kept;
    std::filesystem::remove(path, kept); // it is fetched again
    return nullptr;
}

void AssetBundleManager::forgetMisses(const std::string& bundle) {
    // Only misses are erased. An entry marked true has to stay, as ClearCache needs it to remove
    // the asset.
    for (auto& [key, place] : _places)
        if (auto asked = _asked.find(place.asset); place.bundle == bundle && asked != _asked.end() && !asked->second)
            _asked.erase(asked);
}

bool AssetBundleManager::install(const Place& place, const AssetInstall& asset) {
    if (asset) asset(World::current());
    // An empty install is recorded as a miss, and the same value tells the caller whether it
    // worked.
    return _asked[place.asset] = bool(asset);
}

bool AssetBundleManager::Load(std::string_view assetKey) {
    auto* place = find(assetKey);
    if (!place) return false;
    // The outcome is kept by asset and not by key, so sprites of one atlas share a single install.
    // An earlier miss returns false here without touching the disk.
    if (auto asked = _asked.find(place->asset); asked != _asked.end()) return asked->second;
    auto bundle = open(place->bundle);
    if (!bundle) logWarning("{} is in the bundle {}, which isn't here", assetKey, place->bundle);
    return install(*place, bundle ? readAsset(*bundle, place->asset) : AssetInstall());
}

Routine AssetBundleManager::findAddress() {
    Request<std::string> lists{
        ActionName::ACTION_GETINFO,
        {{"i", R"({"ah":[]})"}},
        [](const Dict& reply) { return ObjectExtensions::ToText(reply.at("i").at("ah").at("url")); },
        false};
    // If the request fails, DownloadPath keeps its old value and the second try uses that again.
    if (auto address = co_await ServerConnection::GetInstance().send(std::move(lists))) DownloadPath = *address;
}

Routine AssetBundleManager::fetch(std::string bundle) {
    std::string file = fileOf(bundle);
    if (file.empty()) co_return;
    DownloadController download;
    std::vector<DLFile> wanted{
        {.url = DownloadPath, .filename = file, .name = bundle, .type = DownloadController::Asset_Bundle}};
    bool complete = co_await download.downloadFilesBatch(wanted);
    // The first try uses the stored address. Only when it fails is a new one asked for and the
    // download repeated once.
    if (!complete) { // the server may have moved since the list was stored
        co_await findAddress();
        wanted[0].url = DownloadPath;
        complete = co_await download.downloadFilesBatch(wanted);
    }
    if (complete) {
        // Without this, Load would go on returning the earlier miss although the file is here now.
        forgetMisses(bundle);
        co_return;
    }
    logError("Failed to load assetbundle : {}", bundle);
    // Emptying the stored versions makes the client's list count as outdated, so that a wrong file
    // name or address can be replaced.
    for (auto* version : {"asset_ver", "sound_ver"}) // the next launch asks for the whole list
        UserDefaultZManager::GetInstance().Save("", version, FileType::UserDefault);
}

Routine AssetBundleManager::LoadAsync(std::string assetKey) {
    auto* found = find(assetKey);
    if (!found) co_return;
    Place place = *found; // the list may be read anew meanwhile
    // Unlike Load, this stops only for an installed asset. A recorded miss is tried again, since
    // the bundle can now be fetched.
    if (auto asked = _asked.find(place.asset); asked != _asked.end() && asked->second) co_return;
    if (!open(place.bundle)) {
        auto& fetching = _fetching[place.bundle];
        // Requests for the same bundle share one download: the first starts it, and those that
        // come while it runs wait for it too.
        if (!fetching.running()) fetching = World::current().start(fetch(place.bundle));
        co_await RoutineHandle(fetching);
    }
    // The bundle is opened again because the wait doesn't tell whether the download succeeded. If
    // it is still null, install records a miss.
    auto bundle = open(place.bundle);
    AssetInstall asset;
    // Only the reading is done on the worker, and the captured pointer keeps the bundle alive even
    // if the cache is cleared meanwhile. The world is changed afterwards, in install.
    if (bundle) asset = co_await onWorker([bundle, name = place.asset] { return readAsset(*bundle, name); });
    install(place, asset);
}
