#pragma once
#include <string>

#include "data/PackedCodec.h"
#include "engine/core/Map.h"

/// Where a record is in its table file.
struct TableEntry {
    uint32_t offset = 0, length = 0;
};

/// Reads the packaged table files: "lb/NAME.bytes" has the position of each record, then the records.
class TableFile {
public:
    explicit TableFile(std::string name) : m_name(std::move(name)) {}

    /// The header without its leading length, or none, with a line in the log, if the file is missing.
    std::optional<std::string> LoadHead();
    /// Returns a record, or none; a file that is too short returns fewer bytes.
    std::optional<std::string> LoadData(TableEntry entry) const;
    /// Creates the file of these records, for the packer.
    template <class Key>
    static std::string ToBytes(const std::vector<std::pair<Key, std::string>>& records);

private:
    std::string m_name;
    size_t m_headSize = 0;  // where the records begin
};

/// A table whose records are read on first use, and then kept. The key is a text or a number.
template <class Key, class Record>
class BinaryTable {
public:
    explicit BinaryTable(std::string name) : m_file(std::move(name)) {
        auto head = m_file.LoadHead();
        if (!head) throw Error("the header of a table is missing");
        ByteReader bytes(*head);
        for (int count = bytes.Count(bytes.CompactUInt()); count > 0; --count) {
            Key key = ReadPacked<Key>(bytes);
            uint32_t offset = bytes.CompactUInt();
            m_entries.Add(std::move(key), {offset, bytes.CompactUInt()});
        }
    }
    BinaryTable(const BinaryTable&) = delete;
    virtual ~BinaryTable() = default;

    /// Null if the table lacks the key.
    const Record* Get(const Key& key) {
        if (const Record* known = m_records.Find(key)) return known;
        const TableEntry* entry = m_entries.Find(key);
        if (!entry) return nullptr;
        auto data = m_file.LoadData(*entry);
        if (!data) return nullptr;
        ByteReader bytes(*data);
        return Enter(key, ReadPacked<Record>(bytes));
    }
    /// Adds a record that was read elsewhere; an existing one stays.
    const Record* Enter(const Key& key, Record record) {
        if (const Record* known = m_records.Find(key)) return known;
        const Record& entered = m_records.Add(key, std::move(record));
        OnRead(entered);
        return &entered;
    }
    /// Calls back for every key, in the order of the file, with its record.
    template <class F>
    void LoadAll(F callback) {
        for (const auto& entry : m_entries)
            if (const Record* record = Get(entry.key)) callback(entry.key, *record);
    }
    bool Has(const Key& key) const { return m_entries.Contains(key); }
    bool IsRead(const Key& key) const { return m_records.Contains(key); }
    const Map<Key, TableEntry>& Entries() const { return m_entries; }
    const TableFile& File() const { return m_file; }
    int DataCount() const { return m_entries.Count(); }

private:
    virtual void OnRead(const Record&) {}

    TableFile m_file;
    Map<Key, TableEntry> m_entries;  // in the order of the file
    Map<Key, Record> m_records;
};

template <class Key>
std::string TableFile::ToBytes(const std::vector<std::pair<Key, std::string>>& records) {
    ByteWriter head, data;
    head.CompactUInt(uint32_t(records.size()));
    for (const auto& [key, record] : records) {
        WritePacked(head, TypeOf<Key>(), &key);
        head.CompactUInt(uint32_t(data.Bytes().size()));
        head.CompactUInt(uint32_t(record.size()));
        data.Raw(record);
    }
    ByteWriter file;
    file.CompactText(head.Bytes());
    file.Raw(data.Bytes());
    return file.Bytes();
}
