// Makes a bundle of readable sources: packAssets OUT SHARED_ART FOLDER [ATLAS...]
// The atlases named get a bundle of their own beside OUT, since they are downloaded at another time.
//
// art/ATLAS/…/name.svg or .png
//     becomes the sprite "…/name" of an atlas. An SVG may say on its root element which edges keep their size when it
//     is stretched (data-border="left bottom right top"), how many pixels a unit has (data-density="2"), and under
//     which other names it is known (data-names="stone_1-icon item_1001-icon"). It may name colours and take in other
//     drawings (see ArtSource.h). Pictures of one folder within an atlas, such as the parts of a figure, share a page
//     that is read only while one of them is shown; so does a large picture by itself.
// skeletons/name.json, templates/….json, effects/….json, sequences/name.json, lessons/name.json,
// sounds/name.wav|ogg|score
//     go in by their kinds. A score is music or a noise written as text (see Score.h).
// texts/LANGUAGE/CATEGORY.json
//     what the game says before its texts are downloaded becomes the table "Localization".
// series/KIND.json and series/KIND/(art|skeletons|effects)/…
//     make many of a kind: a list of values, and sources that are filled in with each of them, in their names too.
#include "engine/assets/Bundle.h"
#include "engine/assets/Picture.h"
#include "engine/data/Sources.h"
#include "tools/ArtSource.h"
#include "tools/Score.h"

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>
#include <iostream>
#include <iterator>
#include <regex>
#include <span>
#include <sstream>

namespace fs = std::filesystem;

namespace {
Bundle::Bytes asBytes(const std::string& text) {
    return {text.begin(), text.end()};
}

using Assets = std::map<std::string, Bundle::Asset>;

void add(Assets& assets, const std::string& name, std::string kind, Bundle::Bytes bytes) {
    if (!assets.try_emplace(name, std::move(kind), std::move(bytes)).second)
        throw std::runtime_error("two assets are called " + name);
}

struct Drawing {
    std::string name;
    fs::path file;
    Dict values;
};

struct Sprite {
    std::vector<std::string> names;
    Picture picture; // its transparent edges cut off
    int width, height, left, top;
    float density = 1;
    std::string border = "0 0 0 0"; // pixels
    int x = 0, y = 0;
};

Picture rasterise(const fs::path& file, const std::string& source, float density) {
    GError* error = nullptr;
    auto* handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(source.data()), source.size(), &error);
    if (!handle) throw std::runtime_error(file.string() + ": " + error->message);
    double width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle, &width, &height))
        throw std::runtime_error(file.string() + " needs width and height");
    Picture picture(static_cast<int>(std::ceil(width * density)), static_cast<int>(std::ceil(height * density)));
    auto* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.width, picture.height);
    auto* context = cairo_create(surface);
    RsvgRectangle area{0, 0, width * density, height * density};
    if (!rsvg_handle_render_document(handle, context, &area, &error))
        throw std::runtime_error(file.string() + ": " + error->message);
    cairo_surface_flush(surface);
    for (int y = 0; y < picture.height; ++y) {
        auto* row = reinterpret_cast<std::uint32_t*>(cairo_image_surface_get_data(surface) +
                                                     y * cairo_image_surface_get_stride(surface));
        for (int x = 0; x < picture.width; ++x) {
            std::uint32_t pixel = row[x], alpha = pixel >> 24;
            auto plain = [&](int shift) { // cairo's colours are multiplied by their alpha
                return static_cast<std::uint8_t>(
                    alpha ? std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) : 0);
            };
            auto* to = picture.at(x, y);
            to[0] = plain(16), to[1] = plain(8), to[2] = plain(0), to[3] = static_cast<std::uint8_t>(alpha);
        }
    }
    cairo_destroy(context);
    cairo_surface_destroy(surface);
    g_object_unref(handle);
    return picture;
}

Sprite readSprite(const Drawing& drawing, const ArtSource& art) {
    Sprite sprite;
    sprite.names = {drawing.name};
    auto& file = drawing.file;
    Picture whole;
    if (file.extension() == ".svg") {
        std::string source = art.svg(file, drawing.values);
        std::smatch found;
        if (std::regex_search(source, found, std::regex("data-density=\"([0-9.]+)\"")))
            sprite.density = std::stof(found[1]);
        if (std::regex_search(source, found, std::regex("data-names=\"([^\"]+)\""))) {
            std::istringstream names(found[1]);
            std::string end =
                std::regex_search(source, found, std::regex("data-names-end=\"([^\"]+)\"")) ? found[1].str() : "";
            for (std::string name; names >> name;) sprite.names.push_back(name + end);
        }
        if (std::regex_search(source, found, std::regex("data-border=\"([^\"]+)\""))) sprite.border = found[1];
        whole = rasterise(file, source, sprite.density);
    } else {
        auto read = Picture::fromPng(asBytes(readText(file)));
        if (!read) throw std::runtime_error(file.string() + " is damaged");
        whole = std::move(*read);
    }
    sprite.width = whole.width, sprite.height = whole.height;
    int left = whole.width, right = 0, top = whole.height, bottom = 0;
    for (int y = 0; y < whole.height; ++y)
        for (int x = 0; x < whole.width; ++x)
            if (whole.at(x, y)[3])
                left = std::min(left, x), right = std::max(right, x + 1), top = std::min(top, y),
                bottom = std::max(bottom, y + 1);
    int rim = 1; // clear pixels around it, for soft edges
    if (left >= right || sprite.border != "0 0 0 0") left = top = rim = 0, right = whole.width, bottom = whole.height;
    sprite.left = left - rim, sprite.top = top - rim;
    sprite.picture = Picture(right - left + 2 * rim, bottom - top + 2 * rim);
    for (int y = top; y < bottom; ++y)
        std::memcpy(sprite.picture.at(rim, y - top + rim), whole.at(left, y), std::size_t(right - left) * 4);
    return sprite;
}

// Rows of falling height: simple, and tight enough for sprites of similar sizes. What doesn't fit into a texture stays
// for the next page.
Picture place(std::vector<Sprite>& sprites, std::vector<Sprite>& left) {
    constexpr int gap = 8, largest = 4096;
    std::ranges::stable_sort(sprites, std::greater(), [](auto& sprite) { return sprite.picture.height; });
    long long area = 0;
    int widest = 0;
    for (auto& sprite : sprites) {
        area += (long long)(sprite.picture.width + gap) * (sprite.picture.height + gap);
        widest = std::max(widest, sprite.picture.width + 2 * gap);
    }
    int width = 256;
    while (width < largest && (width < widest || (long long)width * width < area * 11 / 10)) width *= 2;
    int x = gap, y = gap, row = 0;
    auto full = std::ranges::find_if(sprites, [&](auto& sprite) {
        if (x + sprite.picture.width + gap > width) x = gap, y += row + gap, row = 0;
        if (y + sprite.picture.height + gap > largest) return true;
        sprite.x = x, sprite.y = y;
        x += sprite.picture.width + gap;
        row = std::max(row, sprite.picture.height);
        return false;
    });
    left.assign(std::make_move_iterator(full), std::make_move_iterator(sprites.end()));
    sprites.erase(full, sprites.end());
    if (sprites.empty() && !left.empty()) throw std::runtime_error(left[0].names[0] + " is too large");
    Picture all(width, y + row + gap);
    for (auto& sprite : sprites)
        for (int line = -1; line <= sprite.picture.height; ++line) { // edges are doubled, so that nothing bleeds in
            int from = std::clamp(line, 0, sprite.picture.height - 1);
            auto* to = all.at(sprite.x, sprite.y + line);
            std::memcpy(to, sprite.picture.at(0, from), std::size_t(sprite.picture.width) * 4);
            std::memcpy(to - 4, to, 4);
            std::memcpy(to + std::size_t(sprite.picture.width) * 4, to + std::size_t(sprite.picture.width - 1) * 4, 4);
        }
    return all;
}

void packAtlas(const std::string& name, const std::vector<Drawing>& drawings, const ArtSource& art, Assets& assets) {
    constexpr int large = 360 * 360;                            // pixels
    std::map<std::string, std::vector<Sprite>> pages{{"", {}}}; // the first one is in memory with the atlas
    for (auto& drawing : drawings) {
        Sprite sprite = readSprite(drawing, art);
        auto folder = fs::path(sprite.names.front()).parent_path().string();
        bool alone = sprite.picture.width * sprite.picture.height >= large;
        pages[alone ? sprite.names.front() : folder].push_back(std::move(sprite));
    }
    std::map<std::string, Value> sorted; // the same sources give the same bytes
    while (!pages.empty()) {
        auto [page, sprites] = std::move(*pages.begin());
        pages.erase(pages.begin());
        std::vector<Sprite> left;
        Picture all = sprites.size() == 1 && !page.empty() ? sprites[0].picture : place(sprites, left);
        if (!left.empty()) pages[page + "+"] = std::move(left);
        for (auto& sprite : sprites) {
            std::istringstream border(sprite.border);
            float edges[4] = {};
            for (auto& edge : edges) border >> edge, edge *= sprite.density;
            for (auto& known : sprite.names) {
                if (sorted.contains(known)) throw std::runtime_error(name + " has two pictures " + known);
                sorted[known] = {
                    {"area", {sprite.x, sprite.y, sprite.x + sprite.picture.width, sprite.y + sprite.picture.height}},
                    {"border", {edges[0], edges[1], edges[2], edges[3]}},
                    {"size", {sprite.width, sprite.height}},
                    {"offset", {sprite.left, sprite.top}},
                    {"scale", 1 / sprite.density}};
                if (!page.empty()) sorted[known].as_object()["page"] = name + "/" + page + ".png";
            }
        }
        add(assets, page.empty() ? name + ".png" : name + "/" + page + ".png", "picture", all.toPng());
    }
    add(assets, name, "atlas", asBytes(boost::json::serialize(Value(Dict(sorted.begin(), sorted.end())))));
}

std::vector<fs::path> filesBelow(const fs::path& folder) {
    std::vector<fs::path> files;
    if (fs::exists(folder))
        for (auto& entry : fs::recursive_directory_iterator(folder))
            if (entry.is_regular_file()) files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

// Each folder in it is an atlas, but for "parts", from which drawings are only taken in.
void collectArt(const ArtSource& art, const fs::path& folder, const Dict& values,
                std::map<std::string, std::vector<Drawing>>& atlases) {
    for (auto& file : filesBelow(folder)) {
        fs::path inside = fs::relative(file, folder);
        std::string atlas = inside.begin()->string();
        if ((file.extension() != ".svg" && file.extension() != ".png") || atlas == "parts") continue;
        std::string name = fs::relative(file, folder / atlas).replace_extension().string();
        atlases[atlas].push_back({art.named(name, values), file, values});
    }
}

void collectAssets(const fs::path& folder, Assets& assets) {
    for (auto& [place, kind] : {std::pair("skeletons", "skeleton"),
                                {"templates", "template"},
                                {"effects", "template"},
                                {"sounds", "sound"},
                                {"sequences", "sequence"},
                                {"lessons", "lesson"}})
        for (auto& file : filesBelow(folder / place)) {
            auto extension = file.extension();
            std::string name = std::string(kind) == "template" ? file.filename().string() : file.stem().string();
            if (extension == ".score")
                add(assets, name, kind, renderScore(readText(file), file.filename().string()));
            else if (extension == ".json" || extension == ".wav" || extension == ".ogg")
                add(assets, name, kind, asBytes(readText(file)));
        }
}

// What the game says before it has downloaded its texts: the categories that popups and the launch need
void collectTexts(const fs::path& folder, Assets& assets) {
    Dict tables;
    for (auto& file : filesBelow(folder / "texts")) {
        std::string category = file.stem();
        if (category != "common" && category != "popup" && category != "tips") continue;
        Value texts = parseSource(readText(file));
        auto& table = tables[file.parent_path().filename().string()];
        if (table.is_null()) table = Dict();
        for (auto& [key, text] : texts.as_object())
            table.get_object()["[[" + category + "_" + std::string(key) + "]]"] = text;
    }
    if (!tables.empty()) add(assets, "Localization", "texts", asBytes(boost::json::serialize(tables)));
}

void write(const fs::path& out, const Assets& assets) {
    if (out.has_parent_path()) fs::create_directories(out.parent_path());
    auto bytes = Bundle::pack(assets);
    std::ofstream file(out, std::ios::binary);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    if (!file.flush()) throw std::runtime_error("can't write " + out.string());
    std::cout << out.filename().string() << " has " << assets.size() << " assets\n";
}
} // namespace

int main(int count, char** arguments) try {
    if (count < 4) {
        std::cerr << "packAssets OUT SHARED_ART FOLDER [ATLAS...]\n";
        return 2;
    }
    fs::path out = arguments[1], folder = arguments[3];
    ArtSource art({arguments[2], folder / "art"});
    Assets assets;
    std::map<std::string, std::vector<Drawing>> atlases;
    collectArt(art, folder / "art", {}, atlases);
    collectAssets(folder, assets);
    collectTexts(folder, assets);
    for (auto& list : filesBelow(folder / "series")) {
        fs::path kind = list.parent_path() / list.stem();
        if (list.extension() != ".json" || !fs::exists(kind)) continue;
        Value members = parseSource(readText(list));
        for (auto& values : members.as_array()) {
            collectArt(art, kind / "art", values.as_object(), atlases);
            for (auto& file : filesBelow(kind / "skeletons"))
                add(assets, art.named(file.stem().string(), values.as_object()), "skeleton",
                    asBytes(art.filled(file, values.as_object())));
            for (auto& file : filesBelow(kind / "effects"))
                add(assets, art.named(file.filename().string(), values.as_object()), "template",
                    asBytes(art.filled(file, values.as_object())));
        }
    }
    for (std::string apart : std::span(arguments + 4, arguments + count)) {
        Assets own;
        packAtlas(apart, atlases.at(apart), art, own);
        write(out.parent_path() / (apart + ".bundle"), own);
        atlases.erase(apart);
    }
    for (auto& [name, drawings] : atlases) packAtlas(name, drawings, art, assets);
    write(out, assets);
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
