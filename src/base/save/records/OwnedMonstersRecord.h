#pragma once
#include "save/records/ObjectRecords.h"

/// All of the player's dragons, wherever they are. Its file is "_ownedMonsters".
struct SaveData_OwnedMonsters {
    static constexpr int Format = 1;
    Map<uint64_t, SaveData_DrawnObject> OwnedMonsters;  // by their guids

    /// If so, creating its file takes too long for a frame.
    bool IsLarge() const { return OwnedMonsters.Count() > 20; }
    void Describe(auto& a) {
        if constexpr (std::decay_t<decltype(a)>::isReader) {
            std::vector<SaveData_DrawnObject> dragons;
            a(dragons, {.key = 0, .byId = true});
            Take(std::move(dragons), a.isTree);
        } else {
            a(OwnedMonsters, {0});
        }
    }

private:
    /// Leaves out damaged ones.
    void Take(std::vector<SaveData_DrawnObject> dragons, bool isTree);
};
