// terms HEADER CATEGORY.csv...: writes a function for each term of these categories, so that code with a
// misspelled term doesn't compile.
#include <cctype>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>

#include "engine/text/Csv.h"

namespace {
std::string Read(const char* path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
}

/// The function's name: the term's, as far as C++ allows, with a few exceptions.
std::string FunctionName(const std::string& term) {
    static const std::map<std::string, std::string> others = {
        {"CloudSave_Label_CooldownL", "CloudSave_label_CooldownL"},
        {"CloudSave_Label_CooldownS", "CloudSave_label_CooldownS"},
        {"Engagement_Event_Challenge_Bonus_Merge_Save_The_Dragon_Desc",
         "Engagement_Event_Challenge_Bonus_Merge_Save_The_Dr_1"},
        {"Engagement_Event_Challenge_Bonus_Merge_Save_The_Dragon_Title",
         "Engagement_Event_Challenge_Bonus_Merge_Save_The_Dr_2"},
        {"FirebaseLogoin_Label_Head", "Dialog_FirebaseLogoin_Label_Head"},
        {"WorldMapConfirm", "Dialog_WorldMapConfirm"},
        {"WorldMapConfirmLabel_Head", "Dialog_WorldMapConfirmLabel_Head"},
    };
    if (auto other = others.find(term); other != others.end()) return other->second;
    std::string name = term;
    for (char& c : name)
        if (!std::isalnum(uint8_t(c))) c = '_';
    return name;
}
}  // namespace

int main(int argc, char** argv) {
    if (argc < 3) return 2;
    std::string header = "#pragma once\n#include \"text/ScriptLocalization.h\"\n";
    for (int i = 2; i < argc; ++i) {
        std::string category = std::filesystem::path(argv[i]).stem();
        header += "\nnamespace ScriptLocalization::" + category + " {\n";
        std::vector<CsvRow> rows = ParseCsv(Read(argv[i]));
        // Otherwise, all code that names a term would fail to compile.
        if (rows.empty() || rows[0].cells[0] != "Term") {
            std::cerr << argv[i] << ":1:1: save the table in UTF-8, with commas between its cells\n";
            return 1;
        }
        for (size_t row = 1; row < rows.size(); ++row) {
            const std::string& term = rows[row].cells[0];
            header += "inline std::string " + FunctionName(term) + "() { return Get(\"" + category + "/" +
                      term + "\"); }\n";
        }
        header += "}\n";
    }
    // An unchanged file is left alone, so that new wording doesn't recompile anything.
    if (Read(argv[1]) != header) std::ofstream(argv[1]) << header;
}
