#pragma once
#include "save/engine/CheckDatabase.h"
#include "save/records/RecordCheck.h"
#include "save/records/RecordToString.h"

/// What the saves know of the files of a record: how the tree and the older binary form become each other.
/// The folders that own records register them.
struct SaveFileKind {
    std::string (*toBytes)(const ZoSyncObject& tree);
    ZoSyncObject (*toTree)(std::string_view bytes);
    bool (*verify)(const ZoSyncObject& tree);  // whether both forms keep all of it; see `CheckDatabase`
    std::string (*toText)(const ZoSyncObject& tree);  // for developers

    /// By the file's id, or by how it ends: "*_stats". An empty id is for all that nobody else has, but for
    /// those that begin with "_": they are no levels. Throws for a record whose list of fields is wrong.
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
    /// Throws for a file whose record nobody registered.
    static const SaveFileKind& Of(std::string_view fileId);
    static bool IsKnown(std::string_view fileId);
    static std::string NameOf(std::string_view fileId);  // of the record; "空" without one
    /// Left by old games: what it says is in another file, and no record reads it.
    static bool IsObsolete(std::string_view fileId) { return fileId == "Level_Home_homeStats"; }

private:
    static void Add(std::string_view fileId, std::string name, SaveFileKind kind);
};
