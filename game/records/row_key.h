#pragma once
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace config {

// The key under which tables keep a row: its numbers joined by "_", as in 3_1_10.
std::string RowKey(std::initializer_list<int> numbers);
std::vector<int> SplitNumbers(std::string_view key);  // raises when a part is no number

}
