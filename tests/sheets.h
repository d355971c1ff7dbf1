#pragma once
#include <string>
#include <vector>

// Commands that draw contact sheets into a folder: NAME-1.png and so on. False for any other command.
//     clips MODEL NAME         all clips of a model, a row for each
//     effects FOLDER NAME      all effects below a folder, a row for each with its moments
//     templates FOLDER NAME    all pieces of the interface below a folder
bool DrawSheets(const std::vector<std::string>& words, const std::string& out);
