#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Observable.h"

ENUM(ToggleButtonSettingEnum, WormholeSecondConfirm, HideWormhole, BlackHoleSecondConfirm, ShowOrbInfo,
     SortOrbConfirm, OrbMachineSortOrbConfirm, CameraFreeViewEnabled, SelectedObjectIsLockMode)

/// The game's options that toggle buttons name in templates.
struct ToggleButtonSettingMgr {
    static Observable<bool>& GetSetting(ToggleButtonSettingEnum setting);
};
