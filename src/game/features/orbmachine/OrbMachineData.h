#pragma once
#include "engine/core/Observable.h"
#include "engine/core/Shared.h"
#include "loot/LootBundle.h"
#include "save/records/FeatureRecords.h"

/// The bubble machine's contents, and the player's options. Views follow these.
class OrbMachineData {
public:
    static constexpr int DefaultSetting = 1017;  // all but `MakeOrb_ChainConfirm`

    Observable<bool> Unlocked = false;  // the server has unlocked it
    Observable<bool> HasShown = false;  // its boat is off the shore
    Observable<int> OrbsCnt = 0;        // number of bubbles in it; also notifies when the order changes
    enum Page { Locked, How, Make, Merge };
    Observable<int> PageIndex = Locked;  // of its screen
    // What a whole wave includes: only the same kind, or its family.
    bool MakeOrbSameDefinition = true, AddOrbMachineSameDefinition = true;

    // ---- Its bubbles ----
    const List<Shared<LootBundle>>& BundlesInOrbMachine() const { return m_bundles; }
    void AddBundle2List(Shared<LootBundle> bundle);
    bool RemoveBundleFromList(const Shared<LootBundle>& bundle);
    void Clear();
    bool NeedSort() const;
    /// Needed because the flag is saved separately from the bubbles.
    void CheckOrder();
    /// False if they are already sorted.
    bool Sort();

    // ---- Settings ----
    int SettingFlags() const { return m_settings; }
    void SetSettingFlags(int flags) { m_settings = flags; }
    void ResetSetting() { m_settings = DefaultSetting; }
    void SetSetting(OrbMachineSettingsEnum flags, bool enabled);
    bool IsSettingEnabled(OrbMachineSettingsEnum flags) const {
        return (m_settings & int(flags)) == int(flags);
    }

private:
    void OnListChanged();

    List<Shared<LootBundle>> m_bundles;
    int m_settings = DefaultSetting;
};
