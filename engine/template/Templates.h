#pragma once
#include "engine/data/Value.h"
#include "engine/scene/Object.h"

#include <filesystem>
#include <functional>
#include <map>
#include <stdexcept>
#include <string>

class ComponentType;

struct TemplateError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Screens as data: a file holds a tree of named nodes.
//
//     { "name": "GeneralPopup", "component": "GeneralPopupController", "panel": { "depth": 0 }, "children": [
//         { "name": "popupTitle", "label": { "style": "title" }, "at": [0, 180], "size": [600, 60] },
//         { "name": "okPanel", "children": [
//             { "use": "PrimaryButton", "name": "okButton", "at": [0, -180], "click": "onCenterBtnClick",
//               "set": { "caption": { "label": { "text": "[[common_ok]]" } } } } ] } ] }
//
// A node may have: name, at, size, scale, turn (degrees), active, layer, children; `use`, another template that it
// starts from, and `set`, what is different on the nodes in it; `component`, the name of a class (or a list of names);
// any component under its own name with a small first letter, holding its presets; `click`, the operation that a tap
// calls in the nearest component above that has it (or { "call": …, "with": … }). Texts that are keys, in double square
// brackets, are localised.
//
// Each Ref that a class lists is bound to the node of the same name below it, a list to name[0], name[1] and so on. A
// preset may name a path instead: below the node, or else below the nearest one above that leads there. The values of a
// `style` come from the file styles.json and yield to the node's.
class Templates {
public:
    void addFolder(const std::filesystem::path& folder);        // all its .json files; logs and leaves out broken ones
    void add(std::string_view text, const std::string& source); // throws TemplateError with file and place
    bool has(std::string_view name) const { return _templates.contains(name); }
    std::vector<std::string> names() const;

    // Throws TemplateError if there is no such template or something in it doesn't fit.
    Object& create(std::string_view name, Object& parent) const;

    std::function<int(std::string_view)> layerByName;

private:
    struct Entry {
        Dict root;
        std::string source;
    };
    struct Building;
    const Entry& find(std::string_view name, const std::string& askedBy) const;
    Dict expanded(const Dict& node, const std::string& place) const; // with what it uses and its styles
    void build(const Dict& node, Object& object, Building& building, const std::string& place) const;
    void preset(const ComponentType& type, Component& component, const Dict& values, Object& object, Building& building,
                const std::string& place) const;

    std::map<std::string, Entry, std::less<>> _templates;
    Dict _styles; // by component, then by style
};
