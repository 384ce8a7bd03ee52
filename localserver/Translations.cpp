#include "localserver/Translations.h"

#include <lz4.h>

#include <algorithm>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <vector>

#include "engine/text/Codecs.h"
#include "engine/text/Hashes.h"

namespace fs = std::filesystem;

namespace localserver {
namespace {
/// In the machine's own order: the lowest byte first.
std::string Number(size_t value) {
    uint32_t number = uint32_t(value);
    return {reinterpret_cast<const char*>(&number), sizeof number};
}

/// The tables one after the other, each with its category, size and text.
std::string TablesIn(const fs::path& folder) {
    std::vector<fs::path> files;
    std::error_code missing;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, missing))
        if (entry.path().extension() == ".csv") files.push_back(entry.path());
    std::ranges::sort(files);
    std::string tables;
    for (const fs::path& path : files) {
        std::ifstream file(path, std::ios::binary);
        std::string text{std::istreambuf_iterator<char>(file), {}}, category = path.stem();
        if (category.size() > 127) continue;  // its size must fit into one byte
        tables += char(category.size()) + category + Number(text.size()) + text;
    }
    return tables;
}
}  // namespace

std::string NewerTexts(const std::string& folder, const std::string& build, const std::string& version) {
    if (build.empty() || build.find_first_not_of("0123456789") != build.npos) return "false";
    std::string tables = TablesIn(folder + "/" + build);
    std::string newest = Sha256Text(tables);
    if (tables.empty() || tables.size() > LZ4_MAX_INPUT_SIZE || newest == version) return "false";
    return "true;" + newest + ";" + PackLz4(tables);
}

}  // namespace localserver
