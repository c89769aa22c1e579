/*
 * Turns the entries of a bundle into assets that a world's services know, in two steps: readAsset
 * decodes an entry and returns a closure, and the closure puts the result into its service.
 * Decoding reads only the bundle, while the world is changed only when a closure runs.
 * installAssets does both at once for a whole bundle, except that it registers atlases with
 * ShippedAtlases, which calls loadAtlas later. An asset that can't be decoded is logged and yields
 * nothing, so the others still load.
 */
#include "engine/assets/AssetLoader.h"

#include "engine/anim/SkeletonData.h"
#include "engine/assets/Atlases.h"
#include "engine/assets/ShippedAtlases.h"
#include "engine/base/Log.h"
#include "engine/data/Vectors.h"
#include "engine/scene/World.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Templates.h"
#include "engine/text/TextStore.h"

#include <boost/json/parse.hpp>

namespace {
// The view borrows the bytes, so they have to outlive it.
std::string_view asText(const Bundle::Bytes& bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// Only the size is read now, as uvOf needs it before there are pixels. The closure keeps the
// compressed PNG, so the texture can be decoded again after its pixels were forgotten.
std::shared_ptr<Texture> textureOf(Bundle::Bytes png) {
    auto size = Picture::sizeOfPng(png);
    if (size.x <= 0) throw std::runtime_error("no picture");
    return std::make_shared<Texture>(size, [png = std::move(png)] {
        auto picture = Picture::fromPng(png);
        if (!picture) return picture;
        picture->multiplyAlpha();
        if (picture->wantsSmaller()) picture->addSmaller(); // here, since a worker may read it
        return picture;
    });
}

// A sprite as the atlas's JSON writes it. The four numbers of area are the left, top, right and
// bottom edges, not a corner and a size.
struct PackedSprite {
    std::array<float, 4> area{}, border{};
    std::array<float, 2> size{}, offset{};
    float scale = 1;
    std::string page;
    FIELDS(PackedSprite, NoFields, area, border, size, offset, scale, page)
};
} // namespace

std::shared_ptr<const Atlas> loadAtlas(const Bundle& bundle, const std::string& name) try {
    auto pixels = bundle.read(name + ".png");
    auto list = bundle.read(name);
    if (!pixels || !list) throw std::runtime_error("no picture");
    auto atlas = std::make_shared<Atlas>();
    atlas->name = name;
    atlas->texture = textureOf(std::move(*pixels));
    // Sprites that name the same page share one texture, and the page is read from the bundle
    // once.
    std::map<std::string, std::shared_ptr<Texture>> pages;
    Value sprites = boost::json::parse(asText(*list));
    for (auto& [sprite, entry] : sprites.as_object()) {
        PackedSprite from;
        fromValue(entry, from);
        AtlasSprite& to = atlas->sprites[sprite];
        to.area = {{from.area[0], from.area[1]}, {from.area[2], from.area[3]}};
        to.border = {from.border[0], from.border[1], from.border[2], from.border[3]};
        to.size = {from.size[0], from.size[1]};
        to.offset = {from.offset[0], from.offset[1]};
        to.scale = from.scale;
        if (from.page.empty()) continue;
        auto& own = pages[from.page];
        if (!own)
            if (auto bytes = bundle.read(from.page)) own = textureOf(std::move(*bytes));
        // One missing page fails the whole atlas, not just this sprite.
        if (!own) throw std::runtime_error("no picture " + from.page);
        to.own = own;
    }
    return atlas;
} catch (const std::exception& error) {
    logWarning("atlas {} can't be read: {}", name, error.what());
    return nullptr;
}

AssetInstall readAsset(const Bundle& bundle, const std::string& name) try {
    auto kind = bundle.kind(name);
    // A name that the bundle lacks has an empty kind and ends here without a log line.
    if (kind.empty() || kind == "picture") return {}; // pictures come with their atlas
    if (kind == "atlas") {
        auto atlas = loadAtlas(bundle, name);
        // loadAtlas has logged the reason already if there is no atlas.
        return atlas ? [atlas](World& world) { world.service<Atlases>().add(atlas); } : AssetInstall();
    }
    auto bytes = bundle.read(name);
    if (!bytes) throw std::runtime_error("its bundle is cut short");
    if (kind == "skeleton") {
        auto skeleton = SkeletonData::read(name, asText(*bytes));
        return skeleton ? [skeleton](World& world) { world.service<Skeletons>().all[skeleton->name] = skeleton; }
                        : AssetInstall();
    }
    if (kind == "sound")
        return [name, bytes = std::move(*bytes)](World& world) { world.service<Sounds>().add(name, bytes); };
    if (kind == "texts") {
        std::map<std::string, TextStore::Table, std::less<>> tables;
        fromValue(boost::json::parse(asText(*bytes)), tables);
        return [tables = std::move(tables)](World& world) { world.service<TextStore>().load(tables); };
    }
    if (kind == "sequence" || kind == "lesson") {
        boost::json::parse_options relaxed;
        relaxed.allow_comments = relaxed.allow_trailing_commas = true;
        // The kind is a view into the bundle's index, so the closure takes a string of its own: it
        // may run after the bundle is gone.
        return [name, kind = std::string(kind), data = boost::json::parse(asText(*bytes), {}, relaxed)](World& world) {
            world.service<DataFiles>().byKind[kind][name] = data;
        };
    }
    // Any other kind is taken for a template. It is added only when the closure runs, after
    // readAsset has returned, so the catch below can't see its errors and the closure needs one
    // itself.
    return [name, bytes = std::move(*bytes)](World& world) {
        try {
            world.service<Templates>().add(asText(bytes), name);
        } catch (const TemplateError& error) {
            logError("{}", error.what());
        }
    };
} catch (const std::exception& error) {
    logWarning("{} can't be read: {}", name, error.what());
    return {};
}

// The kind isn't known here, so the name is taken out of all three services. Texts, templates and
// data files stay.
void removeAsset(World& world, const std::string& name) {
    world.service<Atlases>().remove(name);
    world.service<Skeletons>().all.erase(name);
    world.service<Sounds>().remove(name);
}

void installAssets(World& world, const Bundle& bundle) {
    // The copy holds the index and the path, not the assets' bytes. The atlas loaders share it, so
    // they can still read the file when the caller's bundle is gone.
    auto kept = std::make_shared<Bundle>(bundle);
    for (auto& name : bundle.names())
        if (bundle.kind(name) == "atlas")
            world.service<ShippedAtlases>().add(name, [kept, name] { return loadAtlas(*kept, name); });
        else if (auto install = readAsset(bundle, name))
            install(world);
}
