#pragma once
#include "engine/core/Log.h"
#include "save/engine/ZoBinaryReader.h"
#include "save/engine/ZoSyncManager.h"
#include "save/records/RecordCodec.h"

/// The file was saved, but can't be read. Whoever asks for it must not begin it anew: its next save would
/// replace it.
struct DamagedSave : Error {
    using Error::Error;
};

/// The way from save files to records.
struct ZoSaveLoad {
    struct Statics {
        /// The file of a record that is not in the store, set by those who keep these files; none when there
        /// is none.
        std::optional<std::string> (*LoadBinaryData)(const std::string& fileId) = nullptr;
        void (*SavePlayerData)() = nullptr;  // set by those who collect the player's record
    };
    static Statics& S() { return Static<Statics>(); }

    /// Saves what the player has and has chosen, as it is now.
    static void SavePlayerData() {
        if (S().SavePlayerData) S().SavePlayerData();
    }

    /// The record of a file; none when it was never saved. Throws `DamagedSave` for one that can't be read.
    ///
    /// A record describes its fields, or has `static T ImportBin(std::string_view)` when its file is bytes.
    template <class T>
    static std::optional<T> Load(const std::string& fileId) {
        if (!ZoSyncManager::IsEnabled()) {
            std::optional<std::string> bytes = S().LoadBinaryData ? S().LoadBinaryData(fileId) : std::nullopt;
            if (!bytes) return {};
            std::optional<T> record = Deserialize<T>(*bytes);
            if (!record) throw DamagedSave("[Save] Error while deserializing " + fileId + ".");
            return record;
        }
        auto manager = ZoSyncManager::Instance();
        if (manager->IsDamaged(fileId)) throw DamagedSave("the save file " + fileId + " is damaged");
        if constexpr (records::Record<T>) {
            ZoSyncObject tree = manager->GetGameState(fileId);
            if (tree.IsEmpty()) return {};
            std::optional<T> record(std::in_place);
            records::Import(*record, tree);
            return record;
        } else {
            std::optional<std::string> bytes = manager->GetGameStatBin(fileId);
            return bytes ? T::ImportBin(*bytes) : T();
        }
    }

    /// None, with the reason logged, for bytes that are no such record.
    template <class T>
    static std::optional<T> Deserialize(std::string_view bytes) {
        try {
            ZoBinaryReader reader(bytes);
            std::optional<T> record(std::in_place);
            if constexpr (records::Record<T>)
                records::Read(*record, reader);
            else
                record->Read(reader);
            return record;
        } catch (const std::exception&) {
            LogError(CurrentErrorText());
            return {};
        }
    }

    /// Whether the file is bytes instead of a tree.
    static bool IsBinary(std::string_view fileId) { return fileId == "ServerOrders"; }
    static std::string GetBase64FromBin(std::string_view bytes);
    /// None for a text that holds no bytes.
    static std::optional<std::string> GetSaveDataBinFromBase64(std::string_view text);
};
