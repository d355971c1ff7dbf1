#pragma once
#include "engine/core/describe.h"
#include "engine/core/lists.h"

// Look-ups in the rows of a table, which keep the order of its text, and in what was indexed of them.
namespace config {
using namespace engine;

// The row of a key or an id. Where there is none: no record, or a blank value.
template <class Key, class Row>
Row RowOf(const Dictionary<Key, Row>& rows, typename Dictionary<Key, Row>::Key key) {
    auto* row = rows.Find(key);
    return row ? *row : Row();
}
template <class Row>
Row RowOf(const OrderedMap<Row>& rows, int id) {
    return RowOf(rows, std::to_string(id));
}

// The list of a key, not copied. Where there is none: an empty one.
template <class Key, class List>
const List& ListOf(const Dictionary<Key, List>& lists, typename Dictionary<Key, List>::Key key) {
    static const List none;
    auto* list = lists.Find(key);
    return list ? *list : none;
}

// A row that can't be missing: it raises.
template <class Row>
const Row& RowAt(const OrderedMap<Row>& rows, std::string_view key) {
    if (auto* row = rows.Find(key)) return *row;
    Raise(ErrorKind::MissingKey, fmt::format("there is no {} for {}", Row::recordName, key));
}

template <class Row, class Test>
const Row* FindWhere(const OrderedMap<Row>& rows, Test test) {  // the first, or none
    for (auto& [key, row] : rows)
        if (test(row)) return &row;
    return nullptr;
}

template <class Row, class Record>
std::vector<Row> SortedBy(int Record::*column, const OrderedMap<Row>& rows) {
    auto sorted = ValuesOf(rows);
    std::ranges::stable_sort(sorted, {}, column);
    return sorted;
}

}
