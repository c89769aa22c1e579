/*
 * Appends the MessagePack form of a value to one growing string. The type, or for a Value its
 * kind, picks the branch; containers write a header with their size and then call write again for
 * each entry. Nothing is patched afterwards, so a size must be known before the first entry goes
 * out.
 */
#pragma once
#include "engine/data/Records.h"

#include <bit>
#include <cstdint>
#include <string>
#include <string_view>

// Writes MessagePack: Values, and records with a field list as `toValue` has them, without a Value on the way.
// Snapshots are made while the game runs, so this is by hand.
class MessagePackWriter {
public:
    std::string bytes;

    void write(const Value& value) {
        switch (value.kind()) {
        case boost::json::kind::null: return put(0xc0);
        case boost::json::kind::bool_: return write(value.get_bool());
        case boost::json::kind::int64: return write(value.get_int64());
        case boost::json::kind::uint64: return number(0xcf, value.get_uint64());
        case boost::json::kind::double_: return write(value.get_double());
        case boost::json::kind::string: return writeText(value.get_string());
        case boost::json::kind::array: return writeList(value.get_array());
        case boost::json::kind::object: return writeMap(value.get_object());
        }
    }
    template <class T>
        requires(!std::is_same_v<T, Value>)
    void write(const T& source) {
        // The order of the branches matters. A type's own toValue() goes before its field list,
        // bool before the integers, listed enumerations before plain ones, and texts before lists,
        // since a std::string would pass for a list of characters.
        if constexpr (records::Custom<T>)
            write(source.toValue());
        else if constexpr (std::is_same_v<T, bool>)
            put(source ? 0xc3 : 0xc2);
        else if constexpr (std::is_floating_point_v<T>)
            number(0xcb, std::bit_cast<std::uint64_t>(static_cast<double>(source)));
        else if constexpr (Enumerated<T>)
            writeText(enumName(source));
        else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
            writeInteger(static_cast<std::int64_t>(source));
        else if constexpr (std::is_convertible_v<T, std::string_view>)
            writeText(source);
        else if constexpr (HasFields<T>)
            writeFields(source);
        else if constexpr (records::Pointer<T> || records::Optional<T>)
            source ? write(*source) : put(0xc0);
        else if constexpr (records::Mapping<T>)
            writeMap(source);
        else
            writeList(source);
    }
    // For records that add entries of their own: so many follow.
    template <HasFields T> void writeFields(const T& source, std::size_t more = 0) {
        // The first pass only counts the fields, those of the bases included, because the header
        // comes first. The caller must then write exactly the `more` pairs it announced, or the
        // reader takes what follows for part of this map.
        T::fields([&](std::string_view, auto) { ++more; });
        length(0x80, 15, 0xdf, more);
        T::fields([&](std::string_view name, auto member) { writeText(name), write(source.*member); });
    }
    void writeText(std::string_view text) {
        length(0xa0, 31, 0xdb, text.size());
        bytes += text;
    }

private:
    void put(int byte) { bytes.push_back(static_cast<char>(byte)); }
    template <class Unsigned> void number(int tag, Unsigned value) { // the highest byte first
        put(tag);
        for (int shift = sizeof(value) * 8 - 8; shift >= 0; shift -= 8) put(static_cast<int>(value >> shift & 0xff));
    }
    // Small sizes share a byte with the tag: a map of 5 starts with 0x85. One of 16 no longer fits
    // and becomes 0xdf 00 00 00 10.
    void length(int shortTag, std::size_t shortest, int longTag, std::size_t size) {
        if (size <= shortest)
            put(shortTag | static_cast<int>(size));
        else
            number(longTag, static_cast<std::uint32_t>(size));
    }
    // From -32 to 127 the low byte is the whole number, so -1 is 0xff. 200 would be read as
    // negative that way, and takes 0xd2 and four bytes instead.
    void writeInteger(std::int64_t value) {
        if (-32 <= value && value < 128)
            put(static_cast<int>(value & 0xff));
        else if (INT32_MIN <= value && value <= INT32_MAX)
            number(0xd2, static_cast<std::uint32_t>(value));
        else
            number(0xd3, static_cast<std::uint64_t>(value));
    }
    template <class List> void writeList(const List& list) {
        length(0x90, 15, 0xdd, list.size());
        // Naming the element type turns whatever the iterator yields into a real element before
        // write picks its branch.
        for (const typename List::value_type& item : list) write(item);
    }
    template <class Map> void writeMap(const Map& entries) {
        length(0x80, 15, 0xdf, entries.size());
        for (auto& [key, value] : entries) {
            // Keys go out as texts even when they are numbers or enumerations, because the decoder
            // accepts no others.
            if constexpr (std::is_convertible_v<decltype(key), std::string_view>)
                writeText(key);
            else
                writeText(records::keyText(key));
            write(value);
        }
    }
};
