#pragma once
#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

// Many assets in one file: a list of names, kinds and places, and then their bytes. What was loaded from a bundle stays
// usable when it is closed.
class Bundle {
public:
    using Bytes = std::vector<std::uint8_t>;
    struct Asset {
        std::string kind; // "atlas", "picture", "skeleton", "template", "sound", "texts"
        Bytes bytes;
    };
    static std::shared_ptr<const Bundle> open(const std::filesystem::path& file); // none, with a log line, if damaged
    static Bytes pack(const std::map<std::string, Asset>& assets);                // the same assets, the same bytes

    std::vector<std::string> names() const;
    std::string_view kind(std::string_view name) const; // empty if there is no such asset
    std::optional<Bytes> read(std::string_view name) const;

private:
    struct Place {
        std::string kind;
        std::uint64_t from = 0, size = 0;
    };
    std::filesystem::path _file;
    std::map<std::string, Place, std::less<>> _places;
};
