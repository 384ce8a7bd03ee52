#pragma once
#include "engine/core/Observable.h"
#include "engine/core/Shared.h"
#include "loot/LootBundle.h"
#include "save/records/FeatureRecords.h"

/// What the bubble machine holds, and how the player wants to be asked. Its views follow it.
class OrbMachineData {
public:
    static constexpr int DefaultSetting = 1017;  // all but `MakeOrb_ChainConfirm`

    Observable<bool> Unlocked = false;  // the server lets it run
    Observable<bool> HasShown = false;  // its boat lies off the shore
    Observable<int> OrbsCnt = 0;        // how many bubbles are in it; tells of another order, too
    enum Page { Locked, How, Make, Merge };
    Observable<int> PageIndex = Locked;  // of its screen
    // What a whole wave takes: only the same kind, or its family.
    bool MakeOrbSameDefinition = true, AddOrbMachineSameDefinition = true;

    // ---- Its bubbles ----
    const List<Shared<LootBundle>>& BundlesInOrbMachine() const { return m_bundles; }
    void AddBundle2List(Shared<LootBundle> bundle);
    bool RemoveBundleFromList(const Shared<LootBundle>& bundle);
    void Clear();
    bool NeedSort() const;
    /// The flag for it is saved at another time than the bubbles.
    void CheckOrder();
    /// False when they are in order already.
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
