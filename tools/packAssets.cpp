// Makes one bundle of readable sources: packAssets OUT FOLDER...
//
// art/ATLAS/…/name.svg or .png   becomes the sprite "…/name" of an atlas. An SVG may say on its root element which
// edges keep
//                                their size when it is stretched (data-border="left bottom right top") and how many
//                                pixels a unit has (data-density="2").
// skeletons/name.json, templates/….json, effects/….json, sounds/name.wav|ogg|score   go in by their kinds. A score is
// music
//                                or a noise written as text (see Score.h).
#include "engine/assets/Bundle.h"
#include "engine/assets/Picture.h"
#include "engine/data/Value.h"
#include "tools/Score.h"

#include <boost/json/serialize.hpp>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>
#include <iostream>
#include <regex>
#include <sstream>

namespace fs = std::filesystem;

namespace {
std::string readText(const fs::path& file) {
    std::stringstream text;
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return text.str();
}
Bundle::Bytes asBytes(const std::string& text) {
    return {text.begin(), text.end()};
}

struct Sprite {
    std::string name;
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

Sprite readSprite(const fs::path& file, std::string name) {
    Sprite sprite;
    sprite.name = std::move(name);
    std::string source = readText(file);
    Picture whole;
    if (file.extension() == ".svg") {
        std::smatch found;
        if (std::regex_search(source, found, std::regex("data-density=\"([0-9.]+)\"")))
            sprite.density = std::stof(found[1]);
        if (std::regex_search(source, found, std::regex("data-border=\"([^\"]+)\""))) sprite.border = found[1];
        whole = rasterise(file, source, sprite.density);
    } else {
        auto read = Picture::fromPng(asBytes(source));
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
    if (left >= right || sprite.border != "0 0 0 0") left = top = 0, right = whole.width, bottom = whole.height;
    sprite.left = left, sprite.top = top;
    sprite.picture = Picture(right - left, bottom - top);
    for (int y = top; y < bottom; ++y)
        std::memcpy(sprite.picture.at(0, y - top), whole.at(left, y), std::size_t(right - left) * 4);
    return sprite;
}

// Rows of falling height: simple, and tight enough for sprites of similar sizes.
Picture place(std::vector<Sprite>& sprites) {
    constexpr int gap = 4;
    std::ranges::stable_sort(sprites, std::greater(), [](auto& sprite) { return sprite.picture.height; });
    long long area = 0;
    int widest = 0;
    for (auto& sprite : sprites) {
        area += (long long)(sprite.picture.width + gap) * (sprite.picture.height + gap);
        widest = std::max(widest, sprite.picture.width + 2 * gap);
    }
    int width = 256;
    while (width < widest || (long long)width * width < area * 11 / 10) width *= 2;
    int x = gap, y = gap, row = 0;
    for (auto& sprite : sprites) {
        if (x + sprite.picture.width + gap > width) x = gap, y += row + gap, row = 0;
        sprite.x = x, sprite.y = y;
        x += sprite.picture.width + gap;
        row = std::max(row, sprite.picture.height);
    }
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

void packAtlas(const fs::path& folder, std::map<std::string, Bundle::Asset>& assets) {
    std::vector<fs::path> files;
    for (auto& file : fs::recursive_directory_iterator(folder))
        if (file.path().extension() == ".svg" || file.path().extension() == ".png") files.push_back(file.path());
    if (files.empty()) return;
    std::ranges::sort(files);
    std::vector<Sprite> sprites;
    for (auto& file : files)
        sprites.push_back(readSprite(file, fs::relative(file, folder).replace_extension().string()));
    Picture all = place(sprites);
    std::ranges::sort(sprites, {}, &Sprite::name);
    Dict list;
    for (auto& sprite : sprites) {
        std::istringstream border(sprite.border);
        float edges[4] = {};
        for (auto& edge : edges) border >> edge, edge *= sprite.density;
        list[sprite.name] = {
            {"area", {sprite.x, sprite.y, sprite.x + sprite.picture.width, sprite.y + sprite.picture.height}},
            {"border", {edges[0], edges[1], edges[2], edges[3]}},
            {"size", {sprite.width, sprite.height}},
            {"offset", {sprite.left, sprite.top}},
            {"scale", 1 / sprite.density}};
    }
    std::string name = folder.filename().string();
    assets[name] = {"atlas", asBytes(boost::json::serialize(list))};
    assets[name + ".png"] = {"picture", all.toPng()};
}
} // namespace

int main(int count, char** arguments) try {
    if (count < 3) {
        std::cerr << "packAssets OUT FOLDER...\n";
        return 2;
    }
    std::map<std::string, Bundle::Asset> assets;
    for (int i = 2; i < count; ++i) {
        fs::path root = arguments[i];
        if (fs::exists(root / "art"))
            for (auto& folder : fs::directory_iterator(root / "art"))
                if (folder.is_directory()) packAtlas(folder.path(), assets);
        for (auto [folder, kind] : {std::pair("skeletons", "skeleton"),
                                    {"templates", "template"},
                                    {"effects", "template"},
                                    {"sounds", "sound"}}) {
            if (!fs::exists(root / folder)) continue;
            for (auto& file : fs::recursive_directory_iterator(root / folder)) {
                auto extension = file.path().extension();
                std::string name =
                    std::string(kind) == "template" ? file.path().filename().string() : file.path().stem().string();
                if (extension == ".score")
                    assets[name] = {kind, renderScore(readText(file.path()), file.path().filename().string())};
                else if (extension == ".json" || extension == ".wav" || extension == ".ogg")
                    assets[name] = {kind, asBytes(readText(file.path()))};
            }
        }
    }
    fs::path out = arguments[1];
    if (out.has_parent_path()) fs::create_directories(out.parent_path());
    auto bytes = Bundle::pack(assets);
    std::ofstream(out, std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    std::cout << "packed " << assets.size() << " assets\n";
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
