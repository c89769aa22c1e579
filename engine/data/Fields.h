#pragma once
#include <array>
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

// A recursion by __VA_OPT__ that expands to plain calls: hundreds of members compile in a moment.
#define FIELDS_PARENS ()
#define FIELDS_EXPAND(...) FIELDS_EXPAND4(FIELDS_EXPAND4(FIELDS_EXPAND4(FIELDS_EXPAND4(__VA_ARGS__))))
#define FIELDS_EXPAND4(...) FIELDS_EXPAND3(FIELDS_EXPAND3(FIELDS_EXPAND3(FIELDS_EXPAND3(__VA_ARGS__))))
#define FIELDS_EXPAND3(...) FIELDS_EXPAND2(FIELDS_EXPAND2(FIELDS_EXPAND2(FIELDS_EXPAND2(__VA_ARGS__))))
#define FIELDS_EXPAND2(...) FIELDS_EXPAND1(FIELDS_EXPAND1(FIELDS_EXPAND1(FIELDS_EXPAND1(__VA_ARGS__))))
#define FIELDS_EXPAND1(...) __VA_ARGS__
#define FIELDS_EACH(macro, owner, ...) __VA_OPT__(FIELDS_EXPAND(FIELDS_STEP(macro, owner, __VA_ARGS__)))
#define FIELDS_STEP(macro, owner, first, ...)                                                                          \
    macro(owner, first) __VA_OPT__(FIELDS_AGAIN FIELDS_PARENS(macro, owner, __VA_ARGS__))
#define FIELDS_AGAIN() FIELDS_STEP

#define FIELDS_VISIT(Class, member) visit(std::string_view(#member), &Class::member);
#define FIELDS(Class, Base, ...)                                                                                       \
    template <class Visit> static constexpr void fields(Visit&& visit) {                                               \
        Base::fields(visit);                                                                                           \
        FIELDS_EACH(FIELDS_VISIT, Class, __VA_ARGS__)                                                                  \
    }

template <class E> using Enumerator = std::pair<std::string_view, E>;

#define ENUMERATORS_PAIR(Enum, name) Enumerator<Enum>{#name, Enum::name},
#define ENUMERATORS(Enum, ...)                                                                                         \
    constexpr auto enumerators(Enum) {                                                                                 \
        return std::to_array({FIELDS_EACH(ENUMERATORS_PAIR, Enum, __VA_ARGS__)});                                      \
    }

template <class E>
concept Enumerated = std::is_enum_v<E> && requires(E e) { enumerators(e); };

// Names travel in JSON, codes in the tables. An unknown code has an empty name, an unknown name no value.
template <Enumerated E> constexpr std::string_view enumName(E value) {
    for (auto& [name, listed] : enumerators(E{}))
        if (listed == value) return name;
    return {};
}

template <Enumerated E> constexpr std::optional<E> enumFromName(std::string_view name) {
    for (auto& [listed, value] : enumerators(E{}))
        if (listed == name) return value;
    return {};
}

template <Enumerated E> constexpr std::optional<E> enumFromCode(long long code) {
    for (auto& [name, value] : enumerators(E{}))
        if (static_cast<long long>(value) == code) return value;
    return {};
}
