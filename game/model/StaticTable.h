#pragma once
#include <array>
#include <cstddef>
#include <memory>
#include <unordered_map>
#include <vector>

// One for all tables, so that those with the same number of ids share a kind of map: each kind costs every file that
// reads it a few milliseconds.
struct RowIdHash {
    template <std::size_t count> std::size_t operator()(const std::array<int, count>& id) const {
        std::size_t hash = 0;
        for (int part : id) hash = hash * 1000003 + static_cast<std::size_t>(part);
        return hash;
    }
};

// A static table in memory, in its order, whose rows are found by their ids.
template <class Row, auto... id> class StaticTable {
public:
    using RowPtr = std::shared_ptr<const Row>;

    StaticTable() = default;
    StaticTable(std::vector<RowPtr> rows) : _rows(std::move(rows)) {
        for (std::size_t i = 0; i < _rows.size(); ++i) // the first row of an id counts
            _places.emplace(Key{(*_rows[i]).*id...}, i);
    }

    template <class... Ids>
        requires(sizeof...(Ids) == sizeof...(id))
    RowPtr find(Ids... ids) const { // null if there is none
        auto found = _places.find(Key{ids...});
        return found == _places.end() ? nullptr : _rows[found->second];
    }

    auto begin() const { return _rows.begin(); }
    auto end() const { return _rows.end(); }
    std::size_t size() const { return _rows.size(); }
    bool empty() const { return _rows.empty(); }
    const RowPtr& operator[](std::size_t index) const { return _rows[index]; }

private:
    using Key = std::array<int, sizeof...(id)>;
    std::vector<RowPtr> _rows;
    std::unordered_map<Key, std::size_t, RowIdHash> _places;
};
