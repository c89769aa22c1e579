/*
 * Turns JSON into trees of objects. add parses a file and stores its templates by name; create
 * merges a template with what it uses, builds objects and components node by node, and collects
 * references and clicks in a Building. These are bound only when the whole tree stands, and in
 * this order: paths, then names for the members that no path has claimed, then a check for members
 * left unbound, then clicks. Misfits found on the way throw TemplateError with their place; create
 * destroys the half-built root before it passes the error on, while addFolder logs it and takes
 * the next file.
 */
#include "engine/template/Templates.h"

#include "engine/base/Log.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "engine/ui/Panel.h"
#include "engine/ui/TouchArea.h"

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

#include <algorithm>
#include <fstream>
#include <set>
#include <sstream>

namespace {
[[noreturn]] void fail(const std::string& place, const std::string& what) {
    throw TemplateError(place + ": " + what);
}

const Value* entry(const Dict& node, std::string_view key) {
    return node.if_contains(key);
}

// A missing key and a value that is no string both give the empty text, so callers need to test
// for that only.
std::string text(const Dict& node, std::string_view key) {
    auto* value = entry(node, key);
    return value && value->is_string() ? std::string(value->get_string()) : std::string();
}

std::string nameOf(const Dict& node) { // without one, that of the template it starts from
    std::string name = text(node, "name");
    return name.empty() ? text(node, "use") : name;
}

std::string className(std::string_view key) { // "touchArea" is a TouchArea
    std::string name(key);
    // toupper is undefined for negative values, which a plain char beyond ASCII may be; hence the
    // cast to unsigned first.
    name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
    return name;
}

// The second over the first: maps are joined, everything else replaced. Children come behind those that are there.
void lay(Dict& under, const Dict& over) {
    // Over { "label": { "text": "a", "style": "title" } }, a layer { "label": { "text": "b" } }
    // changes the text and keeps the style. A null is no map, so it replaces the whole entry;
    // build then skips it, and the component isn't made.
    for (auto& [key, value] : over) {
        auto* known = under.if_contains(key);
        if (known && known->is_object() && value.is_object())
            lay(known->get_object(), value.get_object());
        else if (known && key == "children")
            for (auto& child : value.as_array()) known->as_array().push_back(child);
        else
            under[key] = value;
    }
}

// What the node uses may be changed inside: "set": { "caption": { … } } reaches the nodes of that name.
bool layInside(Value& node, std::string_view name, const Dict& over) {
    // Only nodes below this one are compared, and all that have the name are changed. A child's
    // own `use` isn't expanded yet at this point, so nodes that it brings along aren't found here;
    // a "set" laid on that child reaches them when build expands it.
    auto* children = node.is_object() ? node.get_object().if_contains("children") : nullptr;
    if (!children || !children->is_array()) return false;
    bool found = false;
    for (auto& child : children->get_array())
        if (child.is_object() && nameOf(child.get_object()) == name)
            lay(child.get_object(), over), found = true;
        else
            found |= layInside(child, name, over);
    return found;
}

// build takes any key that isn't in this list for a component, so a new key of the node itself has
// to be added here as well.
constexpr std::string_view nodeKeys[] = {"name", "at",  "size",     "scale",     "turn",  "active", "layer",
                                         "use",  "set", "children", "component", "click", "style",  "comment"};
} // namespace

struct Templates::Building {
    struct Wish { // bound when the whole tree stands
        Component* component;
        const ComponentType* type;
        std::string member, path, place;
        // The node whose presets hold the path; the search starts there.
        Object* from;
    };
    struct Click {
        Object* object;
        std::string operation, place;
        Value argument;
    };
    // Only components that this build made from data are in here. The searches by name and for
    // operations pass over others.
    std::map<const Component*, const ComponentType*> types;
    std::vector<Wish> wishes;
    std::vector<Click> clicks;
    // Parents come before their children and siblings in the order of the file, which the check of
    // list numbers relies on.
    std::vector<std::pair<Object*, std::string>> nodes; // with their places

    void bindByPath(const Object& root) const;
    void bindByName(const Object& root) const;
    void bindClicks(const Object& root) const;

private:
    // The nearest component above the node that has a member of this name for one
    std::pair<Component*, const ComponentType*> ownerOf(const Object& node, std::string_view member,
                                                        const Object& root) const;
};

void Templates::Building::bindByPath(const Object& root) const {
    for (auto& wish : wishes) {
        Object* node = wish.path == "." ? wish.from : nullptr;
        // Each step up searches again below a wider node, so the nearest match wins. From root/a/b
        // the path is tried below b first, then below a. The walk ends at the root, so nothing
        // outside the template is bound.
        for (auto* above = wish.from; !node && above && above->isBelow(root); above = above->parent())
            node = above->find(wish.path);
        if (!node) fail(wish.place, "no node " + wish.path + " for " + wish.member);
        if (wish.type->bind(*wish.component, wish.member, *node) != ComponentType::Result::Done)
            fail(wish.place, wish.path + " isn't what " + wish.member + " wants");
    }
}

std::pair<Component*, const ComponentType*> Templates::Building::ownerOf(const Object& node, std::string_view member,
                                                                         const Object& root) const {
    // The walk starts at the parent, so a node isn't bound by name to a component of its own. If
    // no component wants the name, the empty pair tells bindByName to leave the node alone.
    for (auto* above = node.parent(); above && above->isBelow(root); above = above->parent())
        for (auto& component : above->components())
            if (auto type = types.find(component.get()); type != types.end() && type->second->isReference(member))
                return {component.get(), type->second};
    return {};
}

void Templates::Building::bindByName(const Object& root) const {
    // Full names are kept here, brackets included: item[0] and item[1] below one component pass, a
    // second item[0] fails.
    std::set<std::pair<const Component*, std::string>> named;
    std::map<std::pair<const Component*, std::string>, int> lastInList;
    for (auto& [object, place] : nodes) {
        auto bracket = object->name.find('[');
        // For item[2] the member is item. Without a bracket the position is npos, and substr
        // returns the whole name.
        std::string member = object->name.substr(0, bracket);
        auto [component, type] = ownerOf(*object, member, root);
        auto isHere = [&](auto& wish) { return wish.component == component && wish.member == member; };
        // A path for a member settles it, even for a list: nodes that merely have its name are
        // ignored then.
        if (!component || std::ranges::any_of(wishes, isHere)) continue;
        if (!named.emplace(component, object->name).second)
            fail(place, "another node of this name is bound to " + component->object().name);
        if (bracket != std::string::npos) { // a list is filled in the order of the file
            int number = std::atoi(object->name.c_str() + bracket + 1);
            auto last = lastInList.try_emplace({component, member}, -1).first;
            // The new number is stored and the one before it compared. Starting from -1, the order
            // 0, 1, 2 passes, while 0, 2, 1 fails at the last since 2 > 1.
            if (std::exchange(last->second, number) > number) fail(place, "stands after a later one");
        }
        if (type->bind(*component, member, *object) != ComponentType::Result::Done)
            fail(place, "isn't what the member of its name wants");
    }
}

void Templates::Building::bindClicks(const Object& root) const {
    for (auto& click : clicks) {
        std::function<void()> call;
        // The tapped node's own components are asked first, then those further up. The first that
        // returns a call for the operation gets the click.
        for (auto* above = click.object; !call && above && above->isBelow(root); above = above->parent())
            for (auto& component : above->components())
                if (auto type = types.find(component.get()); !call && type != types.end())
                    call = type->second->operation(*component, click.operation, *click.object, click.argument);
        if (!call) fail(click.place, "no operation " + click.operation);
        // build adds a TouchArea to each node with a click if it has none, so there is one here.
        click.object->component<TouchArea>()->authoredClick = std::move(call);
    }
}

void Templates::addFolder(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> files;
    // With an error code the iterator doesn't throw for a folder that can't be opened; it is at
    // its end at once, and no file is added.
    std::error_code missing;
    for (auto& file : std::filesystem::recursive_directory_iterator(folder, missing))
        if (file.path().extension() == ".json") files.push_back(file.path());
    // A directory is listed in no fixed order. Sorting settles which of two files with the same
    // template name comes first and keeps it; the other one gets the error.
    std::ranges::sort(files);
    for (auto& file : files) {
        std::stringstream content;
        content << std::ifstream(file).rdbuf();
        try {
            add(content.str(), file.filename().string());
        } catch (const TemplateError& error) {
            logError("{}", error.what());
        }
    }
}

void Templates::add(std::string_view content, const std::string& source) {
    boost::system::error_code error;
    boost::json::parse_options relaxed;
    relaxed.allow_comments = relaxed.allow_trailing_commas = true;
    Value parsed = boost::json::parse(content, error, {}, relaxed);
    if (error) fail(source, error.message());
    std::set<std::string> here; // the file may come again, but each of its templates once
    auto addOne = [&](const Value& root) {
        if (!root.is_object() || text(root.get_object(), "name").empty()) fail(source, "a template needs a name");
        std::string name = text(root.get_object(), "name");
        // The same source may replace its templates, so that a changed file can be added again. A
        // name held by another source is an error.
        if (auto known = _templates.find(name); known != _templates.end() && known->second.source != source)
            fail(source, known->second.source + " has a template " + name + " too");
        if (!here.insert(name).second) fail(source, "two templates are called " + name);
        _templates[name] = {root.get_object(), source};
    };
    // Styles are joined to those already known, not put in their place, so a style missing from a
    // file added again stays.
    if (source == "styles.json" && parsed.is_object())
        lay(_styles, parsed.get_object());
    else if (parsed.is_array())
        for (auto& root : parsed.get_array()) addOne(root);
    else
        addOne(parsed);
}

std::vector<std::string> Templates::names() const {
    std::vector<std::string> all;
    for (auto& [name, entry] : _templates) all.push_back(name);
    return all;
}

const Templates::Entry& Templates::find(std::string_view name, const std::string& askedBy) const {
    auto found = _templates.find(name);
    if (found == _templates.end()) fail(askedBy, "there is no template " + std::string(name));
    return found->second;
}

Dict Templates::expanded(const Dict& node, const std::string& place) const {
    constexpr int deepest = 60; // screens are less than half as deep
    // Each `use` adds a > to the place and each child a /, so a template that leads back to
    // itself, directly or through its children, makes the place grow until it fails here instead
    // of recursing without end.
    if (std::ranges::count_if(place, [](char c) { return c == '/' || c == '>'; }) > deepest)
        fail(place, "a template uses itself");
    std::string use = text(node, "use");
    Dict whole;
    if (!use.empty()) whole = expanded(find(use, place).root, place + ">" + use);
    // This comes before the node itself is laid on top, so `set` reaches what the used template
    // brought, not children that the node adds. Without a `use` there is nothing to change, and
    // any map in `set` fails.
    if (auto* set = entry(node, "set"); set && set->is_object()) {
        Value inner(std::move(whole));
        for (auto& [name, over] : set->get_object())
            if (over.is_object() && !layInside(inner, name, over.get_object()))
                fail(place, "sets something on " + std::string(name) + ", which isn't there");
        whole = std::move(inner.get_object());
    }
    // The node's own entries come last and win. Its children are still as written; build expands
    // each when it gets there.
    lay(whole, node);
    return whole;
}

Object& Templates::create(std::string_view name, Object& parent) const {
    auto& entry = find(name, "create");
    std::string source = entry.source + ": " + std::string(name);
    Object& root = parent.addChild(std::string(name));
    root.setBuilding(true);
    Building building;
    try {
        build(entry.root, root, building, source);
        building.bindByPath(root);
        building.bindByName(root);
        // Only after both ways of binding is it certain that a member got nothing.
        for (auto& [component, type] : building.types)
            for (auto missing : type->unbound(*component))
                fail(source, "nothing is called " + std::string(missing) + " below " + component->object().name);
        building.bindClicks(root);
    } catch (...) {
        root.destroy();
        throw;
    }
    root.setBuilding(false);
    return root;
}

void Templates::build(const Dict& node, Object& object, Building& building, const std::string& place) const {
    Dict whole = expanded(node, place);
    building.nodes.emplace_back(&object, place);

    glm::vec3 at(0);
    if (auto* value = entry(whole, "at")) {
        glm::vec2 flat;
        // Two numbers are tried first: [0, 180] becomes (0, 180, 0). Without "at" the node stands
        // at its parent's origin.
        if (fromValue(*value, flat))
            at = glm::vec3(flat, 0);
        else if (!fromValue(*value, at))
            fail(place, "\"at\" is two or three numbers");
    }
    object.setPosition(at);
    if (auto* value = entry(whole, "scale")) {
        glm::vec3 scale(1);
        // A single number scales all three axes: 2 gives (2, 2, 2).
        if (value->is_number())
            scale = glm::vec3(value->to_number<float>());
        else if (!fromValue(*value, scale))
            fail(place, "\"scale\" is one or three numbers");
        object.setScale(scale);
    }
    if (auto* value = entry(whole, "turn"); value && value->is_number())
        object.setRotation(glm::angleAxis(glm::radians(value->to_number<float>()), glm::vec3(0, 0, 1)));
    // Anything but true switches the node off; without the entry it is left as it was made.
    if (auto* value = entry(whole, "active")) object.setActive(value->is_bool() && value->get_bool());
    if (auto* value = entry(whole, "layer")) {
        if (value->is_string() && layerByName)
            object.layer = layerByName(std::string_view(value->get_string()));
        else
            fromValue(*value, object.layer);
    }

    std::vector<const ComponentType*> added;
    auto addComponent = [&](std::string_view name, const Dict& presets) {
        auto* type = ComponentType::find(name);
        if (!type) fail(place, "no component is called " + std::string(name));
        if (std::ranges::find(added, type) != added.end()) return; // its presets came under its own name
        added.push_back(type);
        auto made = type->make();
        // The reference is taken while made still holds the component, as the next line moves it
        // away.
        Component& component = *made;
        object.add(std::move(made));
        building.types[&component] = type;
        preset(*type, component, presets, object, building, place);
    };
    for (auto& [key, value] : whole) {
        if (std::ranges::find(nodeKeys, std::string_view(key)) != std::end(nodeKeys)) continue;
        if (value.is_null()) continue; // what the used template has and this one hasn't
        if (!value.is_object()) fail(place, "\"" + std::string(key) + "\" is neither a component nor known");
        Dict presets;
        auto* styles = _styles.if_contains(key);
        if (auto style = text(value.get_object(), "style"); !style.empty()) {
            auto* found = styles ? styles->get_object().if_contains(style) : nullptr;
            if (!found) fail(place, "no style " + style + " for " + std::string(key));
            // The style is the lower layer: with { "a": 1, "b": 2 } in the style and { "b": 3 } on
            // the node, the component gets a = 1 and b = 3.
            presets = found->get_object();
        }
        lay(presets, value.get_object());
        // What is left is set member by member, and "style" would be looked up as one of them.
        presets.erase("style");
        addComponent(className(key), presets);
    }
    if (auto* value = entry(whole, "component")) {
        if (value->is_array())
            for (auto& name : value->get_array()) addComponent(std::string_view(name.as_string()), {});
        else
            addComponent(std::string_view(value->as_string()), {});
    }
    // This has to come before the size, which is given to the touch area as its box.
    if (entry(whole, "click") && !object.component<TouchArea>()) addComponent("TouchArea", {});
    if (auto* value = entry(whole, "size")) {
        glm::vec2 size;
        if (!fromValue(*value, size)) fail(place, "\"size\" is two numbers");
        auto* widget = object.component<Widget>();
        auto* panel = object.component<Panel>();
        if (widget) widget->setSize(size);
        if (panel) panel->setSize(size);
        // With a widget on the node the size goes to the widget, and the area's box isn't set
        // here.
        if (auto* area = object.component<TouchArea>(); area && !widget) area->setBox({0, 0}, size);
    }
    if (auto* value = entry(whole, "click")) {
        // For a click written as a map, text gives the empty string, and "call" fills in the
        // operation below. The argument stays null unless there is a "with".
        Building::Click click{&object, text(whole, "click"), place, nullptr};
        if (value->is_object()) {
            click.operation = text(value->get_object(), "call");
            if (auto* with = entry(value->get_object(), "with")) click.argument = *with;
        }
        building.clicks.push_back(std::move(click));
    }
    if (auto* children = entry(whole, "children")) {
        if (!children->is_array()) fail(place, "\"children\" is a list");
        for (auto& child : children->get_array()) {
            if (!child.is_object()) fail(place, "a child is a node");
            std::string name = nameOf(child.get_object());
            // The child goes in unexpanded. Its name is that of the used template if it has none
            // itself, so it can still be bound by that name.
            build(child.get_object(), object.addChild(name), building, place + "/" + name);
        }
    }
}

void Templates::preset(const ComponentType& type, Component& component, const Dict& values, Object& object,
                       Building& building, const std::string& place) const {
    for (auto& [key, value] : values) {
        if (type.isReference(key)) {
            auto wish = [&](const Value& path) {
                // References are only noted, since the node that a path leads to may not be built
                // yet. A list gives one wish for each path, all for the same member, and they are
                // bound in the order written.
                building.wishes.push_back({&component, &type, key, std::string(path.as_string()), place, &object});
            };
            if (value.is_array())
                for (auto& path : value.get_array()) wish(path);
            else
                wish(value);
            continue;
        }
        // Only strings that start with two brackets are looked up as texts; other values reach the
        // component as they are.
        bool isKey = value.is_string() && value.get_string().starts_with("[[");
        auto result =
            type.preset(component, key, isKey ? Value(localised(std::string_view(value.get_string()))) : value);
        if (result == ComponentType::Result::Unknown) fail(place, "no member " + std::string(key));
        if (result == ComponentType::Result::WrongType)
            fail(place, std::string(key) + " can't be " + boost::json::serialize(value));
    }
}
