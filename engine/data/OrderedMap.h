/*
 * Keeps pairs in a vector and finds keys by walking it, so each lookup costs time in proportion to
 * the size. Its mapped_type makes it a map to Records.h and MessagePackWriter.h, which then keep
 * its order too.
 */
#pragma once
#include <algorithm>
#include <utility>
#include <vector>

// A small map that keeps the order in which its keys first came, for data whose order means something.
template <class Key, class T> class OrderedMap {
public:
    using key_type = Key;
    using mapped_type = T;

    // A new key goes to the end with an empty value; a known one keeps its place. The reference
    // holds only until the next insertion or removal.
    T& operator[](const Key& key) {
        auto known = find(key);
        return known != end() ? known->second : _entries.emplace_back(key, T()).second;
    }
    void emplace(Key key, T value) { // one that is there already stays
        if (!contains(key)) _entries.emplace_back(std::move(key), std::move(value));
    }
    auto find(const Key& key) { return std::ranges::find(_entries, key, &Entry::first); }
    auto find(const Key& key) const { return std::ranges::find(_entries, key, &Entry::first); }
    bool contains(const Key& key) const { return find(key) != end(); }
    void erase(const Key& key) {
        std::erase_if(_entries, [&](auto& entry) { return entry.first == key; });
    }
    // Keys can be written through these iterators, but must stay unique: lookups stop at the first
    // match.
    auto begin() { return _entries.begin(); }
    auto end() { return _entries.end(); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }
    bool empty() const { return _entries.empty(); }
    std::size_t size() const { return _entries.size(); }
    void clear() { _entries.clear(); }
    void reserve(std::size_t size) { _entries.reserve(size); }

private:
    using Entry = std::pair<Key, T>;
    std::vector<Entry> _entries;
};
