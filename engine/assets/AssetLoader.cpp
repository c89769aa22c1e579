#include "engine/assets/AssetLoader.h"

#include "engine/anim/SkeletonData.h"
#include "engine/assets/Atlases.h"
#include "engine/base/Log.h"
#include "engine/data/Vectors.h"
#include "engine/scene/World.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Templates.h"

#include <boost/json/parse.hpp>

namespace {
std::string_view asText(const Bundle::Bytes& bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

struct PackedSprite {
    std::array<float, 4> area{}, border{};
    std::array<float, 2> size{}, offset{};
    float scale = 1;
    FIELDS(PackedSprite, NoFields, area, border, size, offset, scale)
};
} // namespace

std::shared_ptr<const Atlas> loadAtlas(const Bundle& bundle, const std::string& name) try {
    auto pixels = bundle.read(name + ".png");
    auto picture = pixels ? Picture::fromPng(*pixels) : nullptr;
    auto list = bundle.read(name);
    if (!picture || !list) throw std::runtime_error("no picture");
    auto atlas = std::make_shared<Atlas>();
    atlas->name = name;
    atlas->texture = std::make_shared<Texture>(std::move(*picture));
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
    }
    return atlas;
} catch (const std::exception& error) {
    logWarning("atlas {} can't be read: {}", name, error.what());
    return nullptr;
}

void installAssets(World& world, const Bundle& bundle) {
    for (auto& name : bundle.names()) {
        auto kind = bundle.kind(name);
        if (kind == "atlas") {
            if (auto atlas = loadAtlas(bundle, name)) world.service<Atlases>().add(std::move(atlas));
            continue;
        }
        if (kind != "skeleton" && kind != "template" && kind != "sound" && kind != "sequence") continue;
        auto bytes = bundle.read(name);
        if (!bytes) {
            logWarning("{} can't be read", name);
        } else if (kind == "skeleton") {
            if (auto skeleton = SkeletonData::read(name, asText(*bytes)))
                world.service<Skeletons>().all[name] = std::move(skeleton);
        } else if (kind == "sound") {
            world.service<Sounds>().add(name, *bytes);
        } else if (kind == "sequence") {
            boost::json::error_code error;
            boost::json::parse_options relaxed;
            relaxed.allow_comments = relaxed.allow_trailing_commas = true;
            auto read = boost::json::parse(asText(*bytes), error, {}, relaxed);
            if (error)
                logError("{} is no JSON: {}", name, error.message());
            else
                world.service<DataFiles>().byKind[std::string(kind)][name] = std::move(read);
        } else {
            try {
                world.service<Templates>().add(asText(*bytes), name);
            } catch (const TemplateError& error) {
                logError("{}", error.what());
            }
        }
    }
}
