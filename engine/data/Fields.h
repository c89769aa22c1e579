#pragma once
#include <strings.h>

#include <cstring>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

// A class names its members once, and that list serves database rows, snapshots, debug texts and templates:
//
//     struct Item : DataModelBase {
//         int item_id = 0;
//         ItemType type{};
//         FIELDS(Item, DataModelBase, item_id, type)
//     };
//     enum class ItemType { Material = 1, Ticket, Key };
//     ENUMERATORS(ItemType, Material, Ticket, Key)
//
// FIELDS goes last in a public part of the class. A class without a listed base names NoFields instead.
// ENUMERATORS goes beside the enumeration, outside any class.

struct NoFields {
    template <class Visit> static constexpr void fields(Visit&&) {}
};

template <class T>
concept HasFields = requires { T::fields([](std::string_view, auto) {}); };

// A recursion by __VA_OPT__ that expands to plain calls, eight a round: each round reads the whole text once more.
#define FIELDS_PARENS ()
#define FIELDS_EXPAND(...) FIELDS_EXPAND2(FIELDS_EXPAND2(FIELDS_EXPAND2(FIELDS_EXPAND2(__VA_ARGS__))))
#define FIELDS_EXPAND2(...) FIELDS_EXPAND1(FIELDS_EXPAND1(FIELDS_EXPAND1(FIELDS_EXPAND1(__VA_ARGS__))))
#define FIELDS_EXPAND1(...) __VA_ARGS__
#define FIELDS_EACH(macro, owner, ...) __VA_OPT__(FIELDS_EXPAND(FIELDS_STEP(macro, owner, __VA_ARGS__)))
#define FIELDS_STEP(macro, owner, first, ...) macro(owner, first) __VA_OPT__(FIELDS_STEP2(macro, owner, __VA_ARGS__))
#define FIELDS_STEP2(macro, owner, first, ...) macro(owner, first) __VA_OPT__(FIELDS_STEP3(macro, owner, __VA_ARGS__))
#define FIELDS_STEP3(macro, owner, first, ...) macro(owner, first) __VA_OPT__(FIELDS_STEP4(macro, owner, __VA_ARGS__))
#define FIELDS_STEP4(macro, owner, first, ...) macro(owner, first) __VA_OPT__(FIELDS_STEP5(macro, owner, __VA_ARGS__))
#define FIELDS_STEP5(macro, owner, first, ...) macro(owner, first) __VA_OPT__(FIELDS_STEP6(macro, owner, __VA_ARGS__))
#define FIELDS_STEP6(macro, owner, first, ...) macro(owner, first) __VA_OPT__(FIELDS_STEP7(macro, owner, __VA_ARGS__))
#define FIELDS_STEP7(macro, owner, first, ...) macro(owner, first) __VA_OPT__(FIELDS_STEP8(macro, owner, __VA_ARGS__))
#define FIELDS_STEP8(macro, owner, first, ...)                                                                         \
    macro(owner, first) __VA_OPT__(FIELDS_AGAIN FIELDS_PARENS(macro, owner, __VA_ARGS__))
#define FIELDS_AGAIN() FIELDS_STEP

#define FIELDS_VISIT(Class, member) visit(std::string_view(#member), &Class::member);
#define FIELDS(Class, Base, ...)                                                                                       \
    template <class Visit> static constexpr void fields(Visit&& visit) {                                               \
        Base::fields(visit);                                                                                           \
        FIELDS_EACH(FIELDS_VISIT, Class, __VA_ARGS__)                                                                  \
    }

template <class E> struct Enumerator {
    const char* name; // no string_view: its length costs the compiler more than all the rest
    E value;
};

// A span, but for what that costs each file to compile
template <class E> struct Enumerators {
    const Enumerator<E>* first;
    std::size_t count;
    const Enumerator<E>* begin() const { return first; }
    const Enumerator<E>* end() const { return first + count; }
};

#define ENUMERATORS_PAIR(Enum, name) {#name, Enum::name},
#define ENUMERATORS(Enum, ...)                                                                                         \
    inline Enumerators<Enum> enumerators(Enum) {                                                                       \
        static constexpr Enumerator<Enum> listed[] = {FIELDS_EACH(ENUMERATORS_PAIR, Enum, __VA_ARGS__)};               \
        return {listed, sizeof listed / sizeof *listed};                                                               \
    }

template <class E>
concept Enumerated = std::is_enum_v<E> && requires(E e) { enumerators(e); };

// Names travel in JSON, codes in the tables. An unknown code has an empty name, an unknown name no value.
template <Enumerated E> std::string_view enumName(E value) {
    for (auto& [name, listed] : enumerators(E{}))
        if (listed == value) return name;
    return {};
}

template <Enumerated E> std::optional<E> enumFromName(std::string_view name) {
    for (auto& [listed, value] : enumerators(E{}))
        if (listed == name) return value;
    return {};
}

template <Enumerated E> std::optional<E> enumFromAnyCase(std::string_view name) { // of letters
    for (auto& [listed, value] : enumerators(E{}))
        if (name.size() == std::strlen(listed) && strncasecmp(listed, name.data(), name.size()) == 0) return value;
    return {};
}

template <Enumerated E> std::optional<E> enumFromCode(long long code) {
    for (auto& [name, value] : enumerators(E{}))
        if (static_cast<long long>(value) == code) return value;
    return {};
}
