#include "features/orbmachine/OrbMachineData.h"

#include <algorithm>

using enum OrbMachineSettingsEnum;

namespace {
bool IsBefore(const Shared<LootBundle>& a, const Shared<LootBundle>& b) {
    return LootBundle::CompareSingle(a.Get(), b.Get()) < 0;
}
}  // namespace

void OrbMachineData::AddBundle2List(Shared<LootBundle> bundle) {
    m_bundles.Add(std::move(bundle));
    OnListChanged();
}
bool OrbMachineData::RemoveBundleFromList(const Shared<LootBundle>& bundle) {
    if (!m_bundles.Remove(bundle)) return false;
    OnListChanged();
    return true;
}
void OrbMachineData::Clear() {
    m_bundles.Clear();
    OrbsCnt = 0;
}
void OrbMachineData::OnListChanged() {
    OrbsCnt = m_bundles.Count();
    if (m_bundles.Count() > 1) SetSetting(SortDirty, true);
}

bool OrbMachineData::NeedSort() const {
    return IsSettingEnabled(SortDirty) && m_bundles.Count() > 1;
}
void OrbMachineData::CheckOrder() {
    SetSetting(SortDirty, !std::ranges::is_sorted(m_bundles.Items(), &IsBefore));
}
bool OrbMachineData::Sort() {
    if (!NeedSort()) return false;
    m_bundles.Sort(&IsBefore);
    SetSetting(SortDirty, false);
    OrbsCnt.Tell();
    return true;
}

void OrbMachineData::SetSetting(OrbMachineSettingsEnum flags, bool enabled) {
    m_settings = enabled ? m_settings | int(flags) : m_settings & ~int(flags);
}
