#pragma once
#include <cstdint>
#include <fstream>
#include <string>
#include <vector>

/// Writes one of the game's packed tables: the first line has the captions.
inline void WritePackedTable(const std::string& package, const std::string& name,
                             const std::vector<std::vector<std::string>>& lines) {
    std::ofstream file(package + "/" + name + ".bytes", std::ios::binary);
    auto number = [&](uint32_t value) { file.write(reinterpret_cast<const char*>(&value), 4); };
    auto text = [&](const std::string& value) { file << char(value.size()) << value; };  // below 128 bytes
    number(uint32_t(lines[0].size()));
    for (auto& caption : lines[0]) text(caption);
    number(uint32_t(lines.size() - 1));
    for (size_t line = 1; line < lines.size(); line++) {
        number(uint32_t(line));
        number(uint32_t(lines[line].size()));
        for (auto& cell : lines[line]) {
            file << char(cell.empty() ? 0 : 1);
            if (cell.empty())
                number(1);
            else
                text(cell);
        }
    }
}
