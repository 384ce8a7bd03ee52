#pragma once
#include "engine/core/Enum.h"
#include "save/records/ObjectRecords.h"

// How the egg storage and the orb machine are saved.

/// Bits of `SaveData_EggStorage::m_settings`.
ENUM(EggStorageSettingEnum, None = -1, MergeInbox = 1, ExitConfirm = 2, LocateConfirm = 4)

/// Its file is "EggStorage".
struct SaveData_EggStorage {
    static constexpr int Format = 1;
    static constexpr int DefaultSetting = 7;
    bool m_opend = false;
    int m_settings = DefaultSetting;
    float m_positionY = 0;               // scroll position of the list
    int TotalSize = 20, LockedCnt = 10;  // cells
    bool m_hasShown = false;

    void Describe(auto& a) {
        a(m_opend, {0});
        a(m_settings, {.key = 1});
        a(m_positionY, {2});
        a(TotalSize, {.key = 3});
        a(LockedCnt, {.key = 4});
        a(m_hasShown, {5});
    }
};

/// Its file is "EggStorageData".
struct SaveData_EggStorageData {
    static constexpr int Format = 2;
    /// The kind in each cell, by cell number: packed with MessagePack, as Base64, or otherwise as JSON.
    std::string m_storageData;
    bool m_pack = false;
    std::string m_clientData;  // the sizes unlocked here, as a packed list
    bool m_hasShown = false;

    void Describe(auto& a) {
        a(m_storageData, {0});
        a(m_pack, {1});
        a(m_clientData, {2});
        a(m_hasShown, {3});
    }
};

/// The orbs in the machine. Its file is "OrbMachineData".
struct SaveData_OrbMachineData {
    static constexpr int Format = 1;
    std::vector<SaveData_LootBundle> data;
    bool Shown = false;

    void Describe(auto& a) {
        a(data, {0});
        a(Shown, {1});
    }
};

/// Bits of `SaveData_OrbMachineSettings::m_makeSetting`.
ENUM(OrbMachineSettingsEnum, None = 0, MakeOrb_SingleConfirm = 1, MakeOrb_ChainConfirm = 4,
     AddOrb_ModeOne = 8, AddOrb_SignleConfirm = 16, AddOrb_ChainConfirm = 32, MergeOrb_Confirm = 64,
     ExitOrb_Confirm = 128, SortOrb_Confirm = 256, SortDirty = 512)

/// Its file is "OrbMachineSettings".
struct SaveData_OrbMachineSettings {
    static constexpr int Format = 2;
    int m_pageIndex = 0;  // the last page shown
    int m_makeSetting = 0;
    std::string m_orders;  // the current ones
    bool m_opened = false, m_hasShown = false;

    void Describe(auto& a) {
        a(m_pageIndex, {0});
        a(m_makeSetting, {1});
        a(m_orders, {.key = 2, .unlessEmpty = true});
        a(m_opened, {3});
        a(m_hasShown, {4});
        if (a.Version(Format, {5}) < 2 && a.isReader)
            m_makeSetting |=
                int(OrbMachineSettingsEnum::SortDirty) | int(OrbMachineSettingsEnum::SortOrb_Confirm);
    }
};
