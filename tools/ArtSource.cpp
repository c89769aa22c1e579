/*
 * Builds complete SVG texts from drawings that name colours and include one another. `svg` reads a
 * file, fills in the $names from the given values or the palette, then puts each included drawing,
 * built the same way, in place of its tag. What cannot be found ends in an exception.
 */
#include "tools/ArtSource.h"

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

#include <fmt/core.h>

#include <fstream>
#include <regex>
#include <sstream>

namespace fs = std::filesystem;

// A file that cannot be opened gives an empty text and no error.
std::string readText(const fs::path& file) {
    std::stringstream text;
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return text.str();
}

namespace {
// Replacements are copied as they are and not searched again. The matches point into `text`, so
// `make` must not change it.
template <class Make> std::string replaced(const std::string& text, const std::regex& what, Make make) {
    std::string result;
    auto from = text.begin();
    for (std::sregex_iterator found(text.begin(), text.end(), what), end; found != end; ++found) {
        result.append(from, text.begin() + found->position());
        result += make(*found);
        from = text.begin() + found->position() + found->length();
    }
    return result.append(from, text.end());
}

// Included drawings must not mix up their gradients.
std::string withOwnIds(const std::string& svg, int number) {
    // Definitions and references get the same ending, so they still meet: in the second include
    // "sky" becomes "sky_2" in id and url alike.
    static const std::regex ids(R"re(( id="|url\(#|href="#)([A-Za-z0-9_]+))re");
    return replaced(svg, ids, [&](auto& found) { return found.str() + "_" + std::to_string(number); });
}
} // namespace

// The palette is read through _folders, which therefore has to be declared before it. An empty
// list of folders throws.
ArtSource::ArtSource(std::vector<fs::path> folders)
    : _folders(std::move(folders)),
      _palette(boost::json::parse(readText(_folders.at(0) / "palette.json")).as_object()) {}

// The first folder that has the drawing wins, so their order matters.
fs::path ArtSource::find(const std::string& name) const {
    for (auto& folder : _folders)
        if (fs::exists(folder / (name + ".svg"))) return folder / (name + ".svg");
    throw std::runtime_error("there is no drawing " + name);
}

std::string ArtSource::named(const std::string& source, const Dict& values) const {
    static const std::regex names(R"(\$([A-Za-z]+))");
    std::string text = source;
    // Three rounds resolve $a to $b to $c to a colour; a longer chain keeps its last name
    // unresolved.
    for (int depth = 0; depth < 3 && text.find('$') != std::string::npos; ++depth) // values may name others
        text = replaced(text, names, [&](auto& found) -> std::string {
            auto* value = values.if_contains(found[1].str());
            if (!value) value = _palette.if_contains(found[1].str());
            if (!value) throw std::runtime_error("nobody says what " + found.str() + " is");
            return value->is_string() ? std::string(value->as_string()) : boost::json::serialize(*value);
        });
    return text;
}

// The message names the included file itself, as `svg` calls this anew for each drawing.
std::string ArtSource::filled(const fs::path& file, const Dict& values) const try {
    return named(readText(file), values);
} catch (const std::exception& error) {
    throw std::runtime_error(file.string() + ": " + error.what());
}

std::string ArtSource::svg(const fs::path& file, const Dict& values) const {
    static const std::regex includes(R"re(<include src="([^"]+)"([^>]*)/>)re"), rootTags(R"(</?svg[^>]*>)"),
        own(R"re(data-([A-Za-z]+)="([^"]*)")re"), sizes(R"re(<svg[^>]* width="([0-9.]+)" height="([0-9.]+)")re");
    int count = 0;
    return replaced(filled(file, values), includes, [&](auto& found) {
        std::string place = found[2];
        // A copy, so data- attributes hold for this include and what lies below it, but not for
        // its neighbours.
        Dict given = values;
        for (std::sregex_iterator value(place.begin(), place.end(), own), end; value != end; ++value)
            given[(*value)[1].str()] = (*value)[2].str();
        std::string drawing = svg(find(found[1]), given);
        // The count starts anew in each drawing, but endings pile up: "sky_1" from a nested one
        // becomes "sky_1_2" here.
        std::string inner = withOwnIds(replaced(drawing, rootTags, [](auto&) { return ""; }), ++count);
        std::smatch size;
        // The size is read from `drawing`, as `inner` has lost its svg tag. A width of 40 and
        // height of 20 shift it by -20 and -10.
        if (place.find("centred") != std::string::npos && std::regex_search(drawing, size, sizes))
            inner = fmt::format("<g transform=\"translate({} {})\">{}</g>", std::stof(size[1]) / -2,
                                std::stof(size[2]) / -2, inner);
        return "<g" + place + ">" + inner + "</g>";
    });
}
