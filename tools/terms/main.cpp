// terms HEADER CATEGORY.csv...: writes a function for each term of these categories, so that code which asks
// for a term that is not there does not compile.
#include <cctype>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "engine/text/Csv.h"

namespace {
std::string Read(const char* path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
}
}  // namespace

int main(int argc, char** argv) {
    if (argc < 3) return 2;
    std::string header = "#pragma once\n#include \"text/ScriptLocalization.h\"\n";
    for (int i = 2; i < argc; ++i) {
        std::string category = std::filesystem::path(argv[i]).stem();
        header += "\nnamespace ScriptLocalization::" + category + " {\n";
        std::vector<CsvRow> rows = ParseCsv(Read(argv[i]));
        for (size_t row = 1; row < rows.size(); ++row) {
            const std::string& term = rows[row].cells[0];
            std::string name = term;
            for (char& c : name)
                if (!std::isalnum(uint8_t(c))) c = '_';
            header +=
                "inline std::string " + name + "() { return Get(\"" + category + "/" + term + "\"); }\n";
        }
        header += "}\n";
    }
    // The same text is left alone, so that a new wording compiles nothing.
    if (Read(argv[1]) != header) std::ofstream(argv[1]) << header;
}
