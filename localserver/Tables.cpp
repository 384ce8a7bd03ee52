#include "localserver/Tables.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <iterator>
#include <stdexcept>

namespace localserver {
namespace {
/// Integers have four bytes, the lowest first; texts are preceded by their length, in groups of seven bits.
class Reader {
public:
    explicit Reader(const std::string& bytes) : m_bytes(bytes) {}

    const char* Take(size_t count) {
        if (count > m_bytes.size() - m_at) throw std::runtime_error("ends too early");
        m_at += count;
        return m_bytes.data() + m_at - count;
    }
    uint8_t Byte() { return uint8_t(*Take(1)); }
    int32_t Int() {
        int32_t value;
        std::memcpy(&value, Take(4), 4);
        return value;
    }
    std::string Text() {
        size_t length = 0;
        for (int shift = 0;; shift += 7) {
            uint8_t byte = Byte();
            if (shift > 28) throw std::runtime_error("contains a text that is too long");
            length |= size_t(byte & 127) << shift;
            if (byte < 128) return std::string(Take(length), length);
        }
    }

private:
    const std::string& m_bytes;
    size_t m_at = 0;
};

enum : uint8_t { k_emptyCells = 0, k_text = 1 };
}  // namespace

const std::string& Row::Text(const std::string& caption) const {
    static const std::string none;
    auto cell = cells.find(caption);
    return cell == cells.end() ? none : cell->second;
}

int64_t Row::Int(const std::string& caption) const {
    return std::strtoll(Text(caption).c_str(), nullptr, 10);
}

Table::Table(const std::vector<std::string>& packages, const std::string& name) {
    for (const std::string& package : packages)
        for (const char* part : {"", "_added"}) Read(package + "/" + name + part + ".bytes");
}

void Table::Read(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return;
    std::string bytes{std::istreambuf_iterator<char>(file), {}};
    try {
        Reader reader(bytes);
        std::vector<std::string> captions;
        for (int32_t left = reader.Int(); left > 0; left--) captions.push_back(reader.Text());
        for (int32_t rows = reader.Int(); rows > 0; rows--) {
            Row row;
            reader.Int();  // line number in the source
            int64_t column = 0;
            for (int32_t runs = reader.Int(); runs > 0; runs--) {
                uint8_t kind = reader.Byte();
                if (kind == k_emptyCells) {
                    column += std::max(reader.Int(), 0);
                } else if (kind == k_text && column >= 0 && column < int64_t(captions.size())) {
                    row.cells[captions[size_t(column++)]] = reader.Text();
                } else {
                    throw std::runtime_error("has a row in an unknown format");
                }
            }
            m_rows.push_back(std::move(row));
        }
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(path + " " + error.what());
    }
}

const Row* Table::Find(const std::string& caption, const std::string& text) const {
    for (const Row& row : m_rows)
        if (row.Text(caption) == text) return &row;
    return nullptr;
}

Tables::Tables(const std::vector<std::string>& packages)
    : globals(packages, "_Data_Globals"),
      magicPool(packages, "_Data_MagicPool"),
      magicActions(packages, "_Data_MagicAction"),
      bonusShop(packages, "_Data_Gold_Shop"),
      eventShop(packages, "_Data_Event_Shop"),
      steamPoints(packages, "_Data_SteamPoint"),
      products(packages, "_Data_Gold"),
      oldProducts(packages, "_Data_Catalog - Dragon Gems"),
      storageCells(packages, "_Data_ESCellDefinitions"),
      welcomeBack(packages, "_Data_WelcomeBack"),
      calendar(packages.front()) {}

int64_t Tables::Global(const std::string& name, int64_t missing) const {
    const Row* row = globals.Find("Variable", name);
    return row && !row->Text("Value").empty() ? row->Int("Value") : missing;
}

}  // namespace localserver
