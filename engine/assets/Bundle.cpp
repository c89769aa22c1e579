/*
 * Packs assets into one file and reads them back one at a time. The file is the mark, the length
 * of the index in four bytes, the index as JSON, and the assets' bytes end to end. Opening reads
 * and checks only the header and the index; each read then opens the file anew. So the file has to
 * stay unchanged at its path for as long as the bundle is used.
 */
#include "engine/assets/Bundle.h"

#include "engine/base/Log.h"
#include "engine/data/Value.h"

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

#include <cstring>
#include <fstream>

namespace {
constexpr char mark[8] = {'B', 'U', 'N', 'D', 'L', 'E', '0', '1'};
constexpr std::size_t headerSize = sizeof mark + sizeof(std::uint32_t);
} // namespace

Bundle::Bytes Bundle::pack(const std::map<std::string, Asset>& assets) {
    Dict index;
    std::uint64_t from = 0; // behind the index
    for (auto& [name, asset] : assets) {
        // Places count from the end of the index, whose length isn't known yet: assets of 10 and 5
        // bytes start at 0 and 10.
        index[name] = List{asset.kind, from, asset.bytes.size()};
        from += asset.bytes.size();
    }
    std::string text = boost::json::serialize(index);
    auto size = static_cast<std::uint32_t>(text.size());
    Bytes packed(mark, mark + sizeof mark);
    // The lowest byte goes first on every machine: a size of 300 becomes 44, 1, 0, 0.
    for (int byte = 0; byte < 4; ++byte) packed.push_back(static_cast<std::uint8_t>(size >> 8 * byte));
    packed.insert(packed.end(), text.begin(), text.end());
    // The bytes must follow in the order of the first loop, or the places in the index would be
    // wrong.
    for (auto& [name, asset] : assets) packed.insert(packed.end(), asset.bytes.begin(), asset.bytes.end());
    return packed;
}

std::shared_ptr<const Bundle> Bundle::open(const std::filesystem::path& file) try {
    std::ifstream in(file, std::ios::binary);
    std::uint8_t header[headerSize];
    if (!in.read(reinterpret_cast<char*>(header), headerSize) || std::memcmp(header, mark, sizeof mark) != 0)
        throw std::runtime_error("no bundle");
    std::uint32_t size = 0;
    for (int byte = 0; byte < 4; ++byte) size |= std::uint32_t(header[sizeof mark + byte]) << 8 * byte;
    std::uint64_t whole = std::filesystem::file_size(file), data = headerSize + std::uint64_t(size);
    if (data > whole) throw std::runtime_error("cut short");
    std::string text(size, '\0');
    in.read(text.data(), size);

    auto bundle = std::make_shared<Bundle>();
    bundle->_file = file;
    Value index = boost::json::parse(text);
    for (auto& [name, entry] : index.as_object()) {
        auto& parts = entry.as_array();
        Place place{std::string(parts.at(0).as_string()), parts.at(1).to_number<std::uint64_t>(),
                    parts.at(2).to_number<std::uint64_t>()};
        // Subtracting avoids an overflow that from + size could have. With 100 bytes of data, an
        // asset of 30 may start at 70 at most; the first test keeps the second subtraction from
        // going below zero.
        if (place.size > whole - data || place.from > whole - data - place.size) throw std::runtime_error("cut short");
        // From here on the place counts from the start of the file, as read needs it to seek.
        place.from += data;
        bundle->_places[name] = std::move(place);
    }
    return bundle;
} catch (const std::exception& error) {
    logWarning("bundle {} can't be opened: {}", file.filename().string(), error.what());
    return nullptr;
}

std::vector<std::string> Bundle::names() const {
    std::vector<std::string> all;
    for (auto& [name, place] : _places) all.push_back(name);
    return all;
}

std::string_view Bundle::kind(std::string_view name) const {
    auto found = _places.find(name);
    return found == _places.end() ? std::string_view() : found->second.kind;
}

std::optional<Bundle::Bytes> Bundle::read(std::string_view name) const {
    auto found = _places.find(name);
    if (found == _places.end()) return {};
    Bytes bytes(found->second.size);
    std::ifstream in(_file, std::ios::binary);
    in.seekg(static_cast<std::streamoff>(found->second.from));
    if (!in.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()))) return {};
    return bytes;
}
