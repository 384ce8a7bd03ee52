#pragma once
#include "save/engine/CheckDatabase.h"
#include "save/records/RecordCheck.h"
#include "save/records/RecordToString.h"

/// What the saves know about a record's files: how to convert between the tree and the older binary form.
/// Registered by the folders that own the records.
struct SaveFileKind {
    std::string (*toBytes)(const ZoSyncObject& tree);
    ZoSyncObject (*toTree)(std::string_view bytes);
    bool (*verify)(const ZoSyncObject& tree);  // whether both forms preserve everything; see `CheckDatabase`
    std::string (*toText)(const ZoSyncObject& tree);  // for developers

    /// By the file's id, or by its ending: "*_stats". An empty id covers all files that nothing else claims,
    /// except those with a leading "_", which aren't levels. Throws if the record's field list is invalid.
    template <records::Record T>
    static void Register(std::string_view fileId) {
        records::Check<T>();
        Add(fileId, Demangled(typeid(T).name()),
            {[](const ZoSyncObject& tree) {
                 T record;
                 records::Import(record, tree);
                 ByteWriter bytes;
                 records::Write(record, bytes);
                 return bytes.Bytes();
             },
             [](std::string_view bytes) {
                 ZoBinaryReader reader(bytes);
                 T record;
                 records::Read(record, reader);
                 return records::Export(record);
             },
             [](const ZoSyncObject& tree) {
                 T record;
                 records::Import(record, tree);
                 return CheckDatabase::IsEqual(record);
             },
             [](const ZoSyncObject& tree) {
                 T record;
                 records::Import(record, tree);
                 return records::ToString(record);
             }});
    }
    /// Throws if no record is registered for the file.
    static const SaveFileKind& Of(std::string_view fileId);
    static bool IsKnown(std::string_view fileId);
    static std::string NameOf(std::string_view fileId);  // the record's name; "空" if there is none
    /// Left by old versions: its contents are in another file, and no record reads it.
    static bool IsObsolete(std::string_view fileId) { return fileId == "Level_Home_homeStats"; }

private:
    static void Add(std::string_view fileId, std::string name, SaveFileKind kind);
};
