/*
 * Compares the server's content lists with what the device holds and plans the downloads, the
 * deletions and the values to store. planContent() runs one Planner, whose plan() takes tables,
 * texts and bundles in turn, each from the reply or from the list remembered last time. The
 * compare methods start from a copy of the folder's contents, cross off sound files that are
 * listed and queue downloads for what is missing. They throw on a bad list, and plan() turns that
 * into an error and blank stored values.
 */
#include "game/launch/ContentManifest.h"

#include "engine/base/Log.h"
#include "game/core/JsonText.h"
#include "game/model/Entries.h"

#include <boost/json/serialize.hpp>

#include <span>

namespace {
using Kind = DownloadController::FileType;

// One listed file, checked as it is read, so that later code can rely on its hash and size. A size
// must be a JSON integer from 0 up: 12.5 or "12" throws, and the whole list is refused with it.
struct Entry {
    std::string name, hash;
    std::int64_t size = 0;

    Entry(const Dict& source, std::string_view nameKey) {
        readEntries(source, nameKey, name, "hash", hash);
        auto* bytes = source.if_contains("size");
        if (!bytes || !bytes->is_int64() || bytes->get_int64() < 0) throw std::invalid_argument(name + " has no size");
        size = bytes->get_int64();
        // It becomes a file name, and a part of an address.
        if (!DownloadController::isHash(hash)) throw std::invalid_argument(name + " has no hash");
    }
    bool isPortrait() const { return name.find("portrait") != name.npos; } // those are fetched when they are needed
};

// Used for names and for hashes, so two tables that share one hash make their list fail as well.
template <class T> void addOnce(std::map<std::string, T>& map, const std::string& key, T value) {
    if (!map.emplace(key, std::move(value)).second) throw std::invalid_argument(key + " is listed twice");
}

// Keeps references to the reply and the stored content, so both must outlive it. plan() moves the
// result out and is good for one call.
class Planner {
public:
    Planner(const Dict& reply, const StoredContent& stored, bool tutorialAssetsOnly)
        : _versions(objectAt(reply, "ver")),
          _sections(objectAt(reply, "i")),
          _stored(stored),
          _tutorialAssetsOnly(tutorialAssetsOnly) {}

    ContentPlan plan() {
        static constexpr std::string_view dataVersion[] = {"data_ver"}, textVersion[] = {"text_ver"},
                                          assetVersions[] = {"asset_ver", "sound_ver"};
        constexpr struct {
            std::string_view key, listKey, emptyMessage;
            std::span<const std::string_view> versionKeys;
            void (Planner::*compare)(const Dict&, const List&);
        } kinds[] = {
            {"dh", "data_db_hash_list", "Empty static data list", dataVersion, &Planner::compareTables},
            {"th", "text_zip_hash_list", "Empty text data list", textVersion, &Planner::compareTexts},
            {"ah", "asset_bundle_hash_list", "Empty asset bundle list", assetVersions, &Planner::compareBundles}};
        for (auto& kind : kinds) {
            auto* sent = _sections.if_contains(kind.key);
            Dict section = sent ? objectAt(_sections, kind.key) : parseJsonObject(storedText(kind.listKey));
            if (section.empty()) continue;
            try {
                auto& list = listAt(section, "list");
                if (textAt(section, "url").value_or("").empty() || list.empty())
                    throw std::invalid_argument(std::string(kind.emptyMessage));
                (this->*kind.compare)(section, list);
                // Comes after the comparison, so a list that throws isn't stored.
                if (sent) _plan.values[kind.listKey] = boost::json::serialize(section);
            } catch (const std::exception& error) {
                logError("{}: {}", kind.listKey, error.what());
                _plan.error = error.what();
                // The blanks replace what is stored, and the loop goes on with the next kind. If
                // several fail, the last message remains.
                _plan.values[kind.listKey] = "";
                for (auto key : kind.versionKeys) _plan.values[key] = "";
            }
        }
        // One failed list holds back all four new versions. Those of the failed kind are blank by
        // now, the others stay as stored.
        if (_plan.error.empty())
            for (auto* kind : {"data", "text", "asset", "sound"})
                _plan.values[std::string(kind) + "_ver"] = textAt(_versions, kind).value_or("");
        return std::move(_plan);
    }

private:
    // Say the folder has a sound, b damaged and c sound, and the list names a and b. Then a is
    // kept, b is fetched and also a stray, so that its bad file is deleted first, and c is a
    // stray.
    void compareTables(const Dict& section, const List& list) {
        ContentPlan::Names names;
        auto strays = folder(Kind::DBFile);
        std::vector<DLFile> files;
        for (auto& value : list) {
            Entry entry(value.as_object(), "table_name");
            addOnce(names, entry.name, entry.hash);
            addOnce(_plan.staticDataFileList, entry.hash, entry.size);
            keepOrFetch(section, entry, Kind::DBFile, strays, files);
        }
        _plan.tables = std::move(names);
        accept(std::move(files), strays, Kind::DBFile, true);
    }

    // Only the player's language counts. The others go when the texts have changed.
    void compareTexts(const Dict& section, const List& list) {
        std::string version = storedText("text_ver");
        // A reply without a text version counts as changed too. With 7 stored and 8 sent, the
        // files of other languages are deleted; with 7 and 7 they stay.
        bool changed = version.empty() || version != textAt(_versions, "text");
        ContentPlan::Names names;
        auto strays = folder(Kind::ZIP);
        std::vector<DLFile> files;
        for (auto& value : list) {
            Entry entry(value.as_object(), "language");
            addOnce(names, entry.name, entry.hash);
            if (entry.name != _stored.language) continue;
            _plan.staticZipDataFileList.emplace(entry.hash, entry.size);
            keepOrFetch(section, entry, Kind::ZIP, strays, files);
        }
        _plan.languages = std::move(names);
        accept(std::move(files), strays, Kind::ZIP, changed);
    }

    // The first time, a package brings most bundles at once: a small one for the tutorial, later the main one.
    void compareBundles(const Dict& section, const List& list) {
        auto* package = _stored.downloadedNtfp ? nullptr : section.if_contains(_tutorialAssetsOnly ? "tfp" : "ntfp");
        bool packed = package && package->is_object() && !textAt(package->get_object(), "hash").value_or("").empty();
        ContentPlan::Names names;
        std::int64_t unpacked = 0;
        if (packed) {
            for (auto& value : list) {
                Entry entry(value.as_object(), "bid");
                addOnce(names, entry.name, entry.hash);
                unpacked += entry.size;
            }
            // Bundles of 40 and 60 with a tutorial package of 25 give 75 for the main package; for
            // the tutorial package it stays 100.
            if (auto* tutorial = section.if_contains("tfp"); tutorial && !_tutorialAssetsOnly)
                unpacked -= Entry(tutorial->as_object(), "bid").size;
        }
        auto strays = folder(Kind::Asset_Bundle);
        std::vector<DLFile> files;
        for (auto& value : packed ? List{*package} : list) {
            Entry entry(value.as_object(), "bid");
            // With a package, names already holds the listed bundles, so a package whose bid is
            // among them throws.
            addOnce(names, entry.name, entry.hash);
            // Portraits stay out of the list that completeness is checked against, since they may
            // rightly be absent.
            if (!entry.isPortrait()) addOnce(_plan.assetDataFileList, entry.hash, entry.size);
            if (packed && !_stored.unpackedPackages.contains(entry.hash))
                files.push_back(download(section, entry, Kind::Asset_Bundle, true)); // even if its file is there
            else if (!entry.isPortrait() || _tutorialAssetsOnly || isThere(Kind::Asset_Bundle, entry))
                keepOrFetch(section, entry, Kind::Asset_Bundle, strays, files);
        }
        _plan.bundles = std::move(names);
        _plan.bundleAddress = section.at("url").as_string();
        _plan.unzipFileSize = unpacked;
        _plan.mainPackage = packed && !_tutorialAssetsOnly;
        // With a package the loop saw just that one entry, so loose bundles weren't crossed off
        // and mustn't be deleted.
        accept(std::move(files), strays, Kind::Asset_Bundle, !packed);
    }

    static DLFile download(const Dict& section, const Entry& entry, Kind type, bool compressed = false) {
        DLFile file;
        file.url = section.at("url").as_string();
        file.filename = entry.hash;
        file.filesize = entry.size;
        file.name = entry.name;
        file.compressed = compressed;
        file.type = type;
        return file;
    }
    bool isThere(Kind type, const Entry& entry) const {
        auto& files = folder(type);
        auto found = files.find(entry.hash);
        return found != files.end() && found->second;
    }
    // What is left of the strays afterwards is listed nowhere, or damaged.
    void keepOrFetch(const Dict& section, const Entry& entry, Kind type, StoredContent::Folder& strays,
                     std::vector<DLFile>& files) const {
        if (isThere(type, entry))
            strays.erase(entry.hash);
        else
            files.push_back(download(section, entry, type));
    }
    // Only of a list that is sound to its end
    void accept(std::vector<DLFile> files, const StoredContent::Folder& strays, Kind type, bool deleteStrays) {
        for (auto& file : files) _plan.dlFiles.push_back(std::move(file));
        if (deleteStrays && !_tutorialAssetsOnly)
            for (auto& [name, sound] : strays) _plan.strays.emplace_back(type, name);
    }

    const StoredContent::Folder& folder(Kind type) const {
        // The result is a reference, so an unknown type needs an empty folder that lives on.
        static const StoredContent::Folder none;
        auto found = _stored.folders.find(type);
        return found == _stored.folders.end() ? none : found->second;
    }
    std::string storedText(std::string_view key) const { return textAt(_stored.values, key).value_or(""); }

    const Dict &_versions, &_sections;
    const StoredContent& _stored;
    bool _tutorialAssetsOnly;
    ContentPlan _plan;
};
} // namespace

ContentPlan planContent(const Dict& reply, const StoredContent& stored, bool tutorialAssetsOnly) {
    return Planner(reply, stored, tutorialAssetsOnly).plan();
}
