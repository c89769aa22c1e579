#pragma once
#include "engine/data/Value.h"

#include <filesystem>
#include <string>
#include <vector>

// Readable sources of art, with names to fill in: $name stands for a value that the user of a source gives, or for one
// of the palette (palette.json). A drawing takes in others by
//
//     <include src="figures/$figure/head" transform="translate(3 12) scale(0.7)"/>
//
// with its upper left corner at the origin, or its middle with class="centred". data-leaf="#5bb98a" says what $leaf is
// in it.
class ArtSource {
public:
    explicit ArtSource(std::vector<std::filesystem::path> folders); // where drawings are looked for; the first has the
                                                                    // palette
    std::string svg(const std::filesystem::path& file, const Dict& values = {}) const;
    std::string filled(const std::filesystem::path& file, const Dict& values) const;
    std::string named(const std::string& text, const Dict& values) const; // the same for a short text

private:
    std::filesystem::path find(const std::string& name) const;
    std::vector<std::filesystem::path> _folders;
    Dict _palette;
};

std::string readText(const std::filesystem::path& file);
