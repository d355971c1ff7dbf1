#pragma once
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace config {

// The key under which tables keep a row: its numbers joined by "_", as in 3_1_10.
std::string RowKey(std::initializer_list<int> numbers);
std::vector<int> SplitNumbers(std::string_view key);            // raises when a part is no number

// Numbers inside table texts, written with "." in every language.
int ToInt(std::string_view text);
double ToDouble(std::string_view text);

std::vector<std::string> Split(std::string_view text, char separator);      // empty pieces stay

}
