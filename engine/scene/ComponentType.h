/*
 * Lets templates handle component classes by strings alone. COMPONENT creates one static
 * ComponentTypeOf for a class, whose constructor enters it in a table that find() searches. From
 * there make() builds a component, preset() and bind() fill its members, unbound() tells which
 * references are still missing, and operation() turns a method's name into a call. All of this
 * walks the lists of FIELDS and OPERATIONS at run time, comparing names, while the types of the
 * members pick the code at compile time. A component must be passed to the type of its own class,
 * because the casts down to it are unchecked.
 */
#pragma once
#include "engine/data/Vectors.h"
#include "engine/scene/Object.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

// Components by name, as templates use them. A class lists what a template may preset and bind in FIELDS, what a button
// may call in OPERATIONS, and registers itself in its source file:
//
//     struct GeneralPopupController : PopupBaseControllerV2 {         // GeneralPopupController.h
//         Ref<Label> titleLabel;
//         void onCenterBtnClick();
//         FIELDS(GeneralPopupController, PopupBaseControllerV2, titleLabel)
//         OPERATIONS(GeneralPopupController, PopupBaseControllerV2, onCenterBtnClick)
//     };
//     COMPONENT(GeneralPopupController)                               // GeneralPopupController.cpp
//
// Classes without listed bases name NoFields and NoOperations.

struct NoOperations {
    template <class Visit> static constexpr void operations(Visit&&) {}
};

// The base comes first, so that in operation(), where the last match counts, a class's own entry
// replaces one of the same name from its base.
#define OPERATIONS(Class, Base, ...)                                                                                   \
    template <class Visit> static constexpr void operations(Visit&& visit) {                                           \
        Base::operations(visit);                                                                                       \
        FIELDS_EACH(FIELDS_VISIT, Class, __VA_ARGS__)                                                                  \
    }

// A Ref that templates may leave unbound. Any other Ref in FIELDS must find its node.
template <class T> struct OptionalRef : Ref<T> {
    using Ref<T>::Ref;
};

// What a template needs to know of a component class, without its header. Members are known without a leading
// underscore.
class ComponentType {
public:
    virtual ~ComponentType() = default;
    virtual std::unique_ptr<Component> make() const = 0;

    // Unknown: no member of that kind has the name. WrongType: the member is there, but the value
    // or node doesn't fit it.
    enum class Result { Done, Unknown, WrongType };
    virtual Result preset(Component& component, std::string_view member, const Value& value) const = 0;
    virtual Result bind(Component& component, std::string_view member, Object& node) const = 0;
    virtual bool isReference(std::string_view member) const = 0; // Ref or a list of them
    virtual std::vector<std::string_view> unbound(const Component& component) const = 0;
    // What a button calls; none for an unknown operation. It may take the node that asks, or a constant.
    virtual std::function<void()> operation(Component& component, std::string_view name, Object& node,
                                            const Value& argument) const = 0;
    virtual bool hasOperation(std::string_view name) const = 0;

    static const ComponentType* find(std::string_view name);

protected:
    // Registers `this` in the table, which keeps the bare pointer, so a type has to live as long
    // as anybody may look it up.
    explicit ComponentType(std::string_view name);
    // Takes off one underscore: `_titleLabel` is known as `titleLabel`, and asking for
    // `_titleLabel` finds nothing.
    static std::string_view memberName(std::string_view listed) {
        return listed.starts_with('_') ? listed.substr(1) : listed;
    }
};

namespace componentTypes {
// Sorts member types at compile time: plain values end here, references in the specialisations
// below, which also tell the target's class.
template <class T> struct Reference : std::false_type {};
template <class T> struct Reference<Ref<T>> : std::true_type {
    using Target = T;
    static constexpr bool optional = false, list = false;
};
// Needed although OptionalRef derives from Ref, since a specialisation for Ref<T> doesn't match
// classes derived from it.
template <class T> struct Reference<OptionalRef<T>> : Reference<Ref<T>> {
    static constexpr bool optional = true;
};
template <class T> struct Reference<std::vector<Ref<T>>> : Reference<Ref<T>> {
    static constexpr bool list = true;
};

// An Object member takes the node itself and so always fits; any other needs a component on that
// node, and null means there is none.
template <class T> T* targetOn(Object& node) {
    if constexpr (std::is_same_v<T, Object>)
        return &node;
    else
        return node.component<T>();
}
template <class T>
concept Presettable = requires(T& member, const Value& value) { fromValue(value, member); };
} // namespace componentTypes

template <class T> class ComponentTypeOf final : public ComponentType {
public:
    explicit ComponentTypeOf(std::string_view name) : ComponentType(name) {}
    std::unique_ptr<Component> make() const override { return std::make_unique<T>(); }

    Result preset(Component& component, std::string_view name, const Value& value) const override {
        Result result = Result::Unknown;
        eachMember(component, [&](std::string_view listed, auto& member) {
            using Member = std::remove_cvref_t<decltype(member)>;
            // References are passed over at compile time, so presetting one by name gives Unknown,
            // not WrongType.
            if constexpr (!componentTypes::Reference<Member>::value)
                if (listed == name) result = fromValue(value, member) ? Result::Done : Result::WrongType;
        });
        return result;
    }
    Result bind(Component& component, std::string_view name, Object& node) const override {
        Result result = Result::Unknown;
        eachReference(component, [&]<class Kind>(std::string_view listed, auto& member, Kind) {
            if (listed != name) return;
            auto* target = componentTypes::targetOn<typename Kind::Target>(node);
            result = target ? Result::Done : Result::WrongType;
            // A node that doesn't fit leaves the member as it was.
            if (!target) return;
            // A list grows by one with each call, so its order is that of the binding, and a node
            // bound twice stands in it twice. A single reference takes the latest node.
            if constexpr (Kind::list)
                member.emplace_back(target);
            else
                member = target;
        });
        return result;
    }
    bool isReference(std::string_view name) const override {
        bool found = false;
        // There is no component to look at here, so the member's type is read from the pointer to
        // member alone.
        if constexpr (HasFields<T>)
            T::fields([&](std::string_view listed, auto member) {
                using Member = std::remove_cvref_t<decltype(std::declval<T&>().*member)>;
                found |= componentTypes::Reference<Member>::value && memberName(listed) == name;
            });
        return found;
    }
    std::vector<std::string_view> unbound(const Component& component) const override {
        std::vector<std::string_view> names;
        // The cast only lets this share eachReference with bind(); nothing is changed.
        eachReference(const_cast<Component&>(component), [&]<class Kind>(std::string_view name, auto& member, Kind) {
            // An empty list is no mistake, nor is an empty OptionalRef, so neither is reported.
            if constexpr (!Kind::list && !Kind::optional)
                if (!member) names.push_back(name);
        });
        return names;
    }
    // The call holds plain references to the component and perhaps the node, so both must outlive
    // it. It comes back empty for an unknown name and also for an argument that can't be
    // converted; hasOperation() tells the two apart.
    std::function<void()> operation(Component& component, std::string_view name, Object& node,
                                    const Value& argument) const override {
        std::function<void()> call;
        auto& self = static_cast<T&>(component);
        eachOperation([&](std::string_view listed, auto method) {
            if (listed != name) return;
            // The method's signature decides: without parameters it ignores the argument, with an
            // Object& it gets the node, and otherwise its one parameter is converted from the
            // argument.
            if constexpr (std::is_invocable_v<decltype(method), T&>)
                call = [&self, method] { std::invoke(method, self); };
            else if constexpr (std::is_invocable_v<decltype(method), T&, Object&>)
                call = [&self, method, &node] { std::invoke(method, self, node); };
            else
                call = bindArgument(self, method, argument);
        });
        return call;
    }
    bool hasOperation(std::string_view name) const override {
        bool found = false;
        eachOperation([&](std::string_view listed, auto) { found |= listed == name; });
        return found;
    }

private:
    template <class Visit> static void eachMember(Component& component, Visit&& visit) {
        if constexpr (HasFields<T>) {
            auto& self = static_cast<T&>(component);
            T::fields([&](std::string_view listed, auto member) { visit(memberName(listed), self.*member); });
        }
    }
    // Hands on a Kind object besides the member, so that the visitor can ask for Target, list and
    // optional at compile time.
    template <class Visit> static void eachReference(Component& component, Visit&& visit) {
        eachMember(component, [&](std::string_view name, auto& member) {
            using Kind = componentTypes::Reference<std::remove_cvref_t<decltype(member)>>;
            if constexpr (Kind::value) visit(name, member, Kind());
        });
    }
    template <class Visit> static void eachOperation(Visit&& visit) {
        // A class that has no operations, not even inherited ones, simply offers none.
        if constexpr (requires { T::operations(visit); }) T::operations(visit);
    }
    // Owner is deduced apart from T because an inherited method's pointer names the base class.
    // Only non-const methods that return void and take one parameter match.
    template <class Owner, class Argument>
    static std::function<void()> bindArgument(T& self, void (Owner::*method)(Argument), const Value& value) {
        // Without const and reference, so that a `const std::string&` parameter gets a string of
        // its own, which the call keeps by copy.
        std::remove_cvref_t<Argument> argument{};
        // Converted once, here and not at each click, so a bad constant shows as soon as the
        // button is bound.
        if (!fromValue(value, argument)) return {};
        return [&self, method, argument] { (self.*method)(argument); };
    }
};

// The class name becomes both the registered string and part of a variable's name, so it must be a
// plain one without `::`.
#define COMPONENT(Class) static const ComponentTypeOf<Class> componentTypeOf##Class(#Class);
