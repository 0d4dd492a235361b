#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace proto {

/// Whoever holds a record keeps it, also when a new dictionary has taken the place of its own.
template <class Record>
using RecordList = std::vector<std::shared_ptr<const Record>>;

/// Records by id.
template <class Record, class Key = int>
class Table {
public:
    Table() = default;
    /// Both in the order of the ids, each of which stands there once.
    Table(std::vector<Key> keys, RecordList<Record> records) : _keys(std::move(keys)), _records(std::move(records)) {}

    /// Null when there is none.
    std::shared_ptr<const Record> find(const Key& key) const {
        const auto found = std::lower_bound(_keys.begin(), _keys.end(), key);
        return found == _keys.end() || *found != key ? nullptr : _records[size_t(found - _keys.begin())];
    }
    /// In the order of the ids.
    const RecordList<Record>& all() const { return _records; }
    const std::vector<Key>& keys() const { return _keys; }

private:
    std::vector<Key> _keys;
    RecordList<Record> _records;
};

/// Where records lie, by their names.
using RecordsByName = std::unordered_map<std::string_view, const void*>;

/// Records by name.
template <class Record>
class NamedTable {
public:
    NamedTable() = default;
    NamedTable(std::shared_ptr<const void> memory, RecordsByName records)
        : _memory(std::move(memory)), _records(std::move(records)) {}

    /// Null when there is none.
    std::shared_ptr<const Record> find(std::string_view name) const {
        const auto found = _records.find(name);
        return found == _records.end() ? nullptr : share(found->second);
    }
    const RecordsByName& records() const { return _records; }

private:
    std::shared_ptr<const Record> share(const void* record) const {
        return {_memory, static_cast<const Record*>(record)};
    }

    std::shared_ptr<const void> _memory;
    RecordsByName _records;
};

/// Lists of records that share a key.
template <class Record, class Key = int>
class Groups {
public:
    /// Empty when nothing has this key.
    const RecordList<Record>& find(const Key& key) const {
        static const RecordList<Record> nothing;
        const auto found = _lists.find(key);
        return found == _lists.end() ? nothing : found->second;
    }

    std::map<Key, RecordList<Record>>& lists() { return _lists; }

private:
    std::map<Key, RecordList<Record>> _lists;
};

} // namespace proto
