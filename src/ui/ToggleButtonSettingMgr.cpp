#include "ui/ToggleButtonSettingMgr.h"

#include "core/game/GameSettings.h"

Observable<bool>& ToggleButtonSettingMgr::GetSetting(ToggleButtonSettingEnum setting) {
    using enum ToggleButtonSettingEnum;
    GameSettings& game = GameSettings::S();
    switch (setting) {
        case WormholeSecondConfirm: return game.WormholeConfirm;
        case HideWormhole: return game.HideWormhole;
        case BlackHoleSecondConfirm: return game.BlackHoleConfirm;
        case ShowOrbInfo: return game.ShowOrbInfo;
        case SortOrbConfirm: return game.SortOrbConfirm;
        case OrbMachineSortOrbConfirm: return game.OrbMachineSortOrbConfirm;
        case CameraFreeViewEnabled: return game.CameraFreeViewFeatureEnabled;
        case SelectedObjectIsLockMode: return game.SelectedObjectIsLockMode;
    }
    throw RangeError("no such setting");
}
