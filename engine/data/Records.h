/*
 * Converts between C++ types and Values by choosing a branch at compile time from what a type
 * offers. Records are walked through their field list, and each member goes back through toValue
 * or fromValue, so nesting needs no code of its own. Reading is forgiving: what doesn't fit is
 * skipped or reported by false, not thrown by the branches for built-in types. The order of the
 * branches is part of the rules, since many types would satisfy several of them.
 */
#pragma once
#include "engine/data/Fields.h"
#include "engine/data/Value.h"

#include <concepts>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <vector>

// Any record with a field list to a Value and back, as the mission snapshot and the save files need it:
//
//     Value saved = toValue(hero);
//     fromValue(saved, hero);          // a missing or ill-typed entry leaves its member as it is
//
// Enumerations travel by name, maps with other keys than texts by the key's text, shared and unique records as their
// content (null for none). A type with rules of its own offers `Value toValue() const` and `void fromValue(const
// Value&)`.

template <class T> Value toValue(const T& source);
template <class T> bool fromValue(const Value& source, T& target);

namespace records {
// Both directions are required; a type with only one of them is treated by its other traits.
template <class T>
concept Custom = requires(const T& c, T& t, const Value& v) {
    { c.toValue() } -> std::convertible_to<Value>;
    t.fromValue(v);
};
// Meant for smart pointers: a raw pointer has no element_type and doesn't match.
template <class T>
concept Pointer = requires(T t) {
    typename T::element_type;
    t.reset();
    t.get();
};
template <class T>
concept Optional = requires(T t) {
    typename T::value_type;
    t.has_value();
};
template <class T>
concept Mapping = requires { typename T::mapped_type; };
// Strings and maps match this as well, which is why it is tried last.
template <class T>
concept Sequence = requires(T t) {
    typename T::value_type;
    t.begin();
    t.size();
};

template <class K> std::string keyText(const K& key) {
    if constexpr (Enumerated<K>)
        return std::string(enumName(key));
    else if constexpr (std::is_arithmetic_v<K>)
        return std::to_string(key);
    else
        return std::string(key);
}
// The way back from keyText. No value means that the text names no such key, and fromValue then
// leaves out the entry.
template <class K> std::optional<K> keyFromText(std::string_view text) {
    if constexpr (Enumerated<K>)
        return enumFromName<K>(text);
    else if constexpr (std::is_integral_v<K>) {
        try {
            // stoll throws both for text without a number, such as "x", and for a number too large
            // for long long.
            return static_cast<K>(std::stoll(std::string(text)));
        } catch (const std::exception&) {
            return {};
        }
    } else
        return K(text);
}
} // namespace records

// What the field list alone gives: for types that add something of their own in toValue() and fromValue().
template <HasFields T> Dict fieldsToValue(const T& source) {
    Dict entries;
    // Base members come first, so the map has the order of the field lists.
    T::fields([&](std::string_view name, auto member) { entries[name] = toValue(source.*member); });
    return entries;
}
template <HasFields T> bool fieldsFromValue(const Value& source, T& target) {
    auto* entries = source.if_object();
    if (!entries) return false;
    // Members look for their entries, not the other way round, so entries that no member is named
    // after are ignored. The result says only that the source was a map, even if some of its
    // entries didn't fit.
    T::fields([&](std::string_view name, auto member) {
        if (auto* entry = entries->if_contains(name)) fromValue(*entry, target.*member);
    });
    return true;
}

template <class T> Value toValue(const T& source) {
    // First of all, so that a type's own rules win over its field list. Such a toValue() can call
    // fieldsToValue, whereas toValue on itself would come straight back here.
    if constexpr (records::Custom<T>) {
        return source.toValue();
    } else if constexpr (std::is_same_v<T, Value> || std::is_same_v<T, Dict> || std::is_same_v<T, List>) {
        return source;
    } else if constexpr (std::is_same_v<T, bool> || std::is_floating_point_v<T>) {
        return source;
    } else if constexpr (std::is_integral_v<T>) {
        return static_cast<std::int64_t>(source);
    } else if constexpr (Enumerated<T>) {
        // A code without a listed name travels as an empty text. On the way back that finds no
        // enumerator, and the member keeps its value.
        return boost::json::string(enumName(source));
    } else if constexpr (std::is_enum_v<T>) {
        return static_cast<std::int64_t>(source);
    } else if constexpr (std::is_convertible_v<T, std::string_view>) {
        return boost::json::string(std::string_view(source));
    } else if constexpr (HasFields<T>) {
        return fieldsToValue(source);
    } else if constexpr (records::Pointer<T>) {
        return source ? toValue(*source) : Value();
    } else if constexpr (records::Optional<T>) {
        return source ? toValue(*source) : Value();
    } else if constexpr (records::Mapping<T>) {
        Dict entries;
        for (auto& [key, value] : source) entries[records::keyText(key)] = toValue(value);
        return entries;
    } else {
        static_assert(records::Sequence<T>, "no way from this type to a Value");
        List list;
        // The type is given outright so that a proxy from the iterator is converted to the element
        // first.
        for (const auto& item : source) list.push_back(toValue<typename T::value_type>(item));
        return list;
    }
}

// False if the entry doesn't fit the type; the target then keeps what it had (a list or map keeps its good entries).
template <class T> bool fromValue(const Value& source, T& target) {
    if constexpr (records::Custom<T>) {
        target.fromValue(source);
        return true;
    } else if constexpr (std::is_same_v<T, Value>) {
        target = source;
        return true;
    } else if constexpr (std::is_same_v<T, Dict>) {
        if (source.is_object()) target = source.get_object();
        return source.is_object();
    } else if constexpr (std::is_same_v<T, List>) {
        if (source.is_array()) target = source.get_array();
        return source.is_array();
    } else if constexpr (std::is_same_v<T, bool>) {
        if (source.is_bool()) target = source.get_bool();
        return source.is_bool();
    } else if constexpr (std::is_arithmetic_v<T>) {
        boost::system::error_code wrong;
        // to_number reports what T can't hold exactly: 300 for an 8-bit integer or 2.5 for an int
        // is refused, while 2.0 is read as 2.
        T number = source.is_number() ? source.to_number<T>(wrong) : T{};
        if (!source.is_number() || wrong) return false;
        target = number;
        return true;
    } else if constexpr (Enumerated<T>) {
        auto value = source.is_string() ? enumFromName<T>(source.get_string()) : std::nullopt;
        if (value) target = *value;
        return value.has_value();
    } else if constexpr (std::is_enum_v<T>) {
        // Any integer is taken here, as there is no list of names to check it against.
        if (source.is_int64()) target = static_cast<T>(source.get_int64());
        return source.is_int64();
    } else if constexpr (std::is_same_v<T, std::string>) {
        if (source.is_string()) target = std::string(source.get_string());
        return source.is_string();
    } else if constexpr (HasFields<T>) {
        return fieldsFromValue(source, target);
    } else if constexpr (records::Pointer<T>) {
        if (source.is_null()) return target.reset(), true;
        // The content is read into a fresh object, so a failure leaves the old one in place and
        // other holders of a shared record don't see it change. It also means that entries missing
        // from the source get their defaults, not the old content's values. remove_const allows
        // pointers to const records.
        auto made = std::make_unique<std::remove_const_t<typename T::element_type>>();
        if (!fromValue(source, *made)) return false;
        target = std::move(made);
        return true;
    } else if constexpr (records::Optional<T>) {
        if (source.is_null()) return target.reset(), true;
        typename T::value_type made{};
        if (!fromValue(source, made)) return false;
        target = std::move(made);
        return true;
    } else if constexpr (records::Mapping<T>) {
        auto* entries = source.if_object();
        if (!entries) return false;
        // Cleared only once the source is known to be a map. From {"7": 3, "x": 4} a map from int
        // to int gets 7 alone. If two texts give the same key, such as "7" and "07", emplace keeps
        // the first.
        target.clear();
        for (auto& [name, entry] : *entries) {
            typename T::mapped_type value{};
            auto key = records::keyFromText<typename T::key_type>(std::string_view(name));
            if (key && fromValue(entry, value)) target.emplace(std::move(*key), std::move(value));
        }
        return true;
    } else {
        static_assert(records::Sequence<T>, "no way from a Value to this type");
        auto* list = source.if_array();
        if (!list) return false;
        if constexpr (requires { target.clear(); }) {
            target.clear();
            for (auto& entry : *list) {
                typename T::value_type item{};
                // insert with a position works for vectors and sets alike; a set drops repeated
                // items.
                if (fromValue(entry, item)) target.insert(target.end(), std::move(item));
            }
        } else { // an array of fixed length
            // Two entries for an array of three leave the third element as it was; entries beyond
            // its length are ignored.
            for (std::size_t i = 0; i < std::min(list->size(), target.size()); ++i) fromValue((*list)[i], target[i]);
        }
        return true;
    }
}
