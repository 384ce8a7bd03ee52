#include "objects/merge/LockCheck.h"

#include "ads/VideoHelper.h"
#include "board/input/InputManager.h"
#include "core/game/Game.h"
#include "engine/core/Scene.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "shop/UberShop.h"
#include "ui/Component_NGUI_CloseWithExternalTap.h"
#include "ui/Component_NGUI_IsModal.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"
#include "worldmap/tips/ZoCinematicController.h"

namespace {
template <class T>
bool IsAnyScreenOpen() {
    for (const Ref<T>& each : FindComponents<T>()) {
        auto transition = each->template GetComponent<Component_NGUI_UITransition>();
        if (!transition || transition->State() != UIStateTransitionID::FullyHidden) return true;
    }
    return false;
}
/// Includes a popup closed before it appeared, which is gone in the next frame.
bool IsPopupOpen() {
    return PopupManager::GetCurrentTransition() || IsAnyScreenOpen<Component_NGUI_IsModal>();
}
bool IsFilmShown() {
    return (ZoCinematicController::Exists() && ZoCinematicController::Instance()->HasScreen()) ||
           (VideoHelper::Exists() && VideoHelper::Instance()->IsPlaying());
}
bool IsShopShown() {
    return Component_NGUI_UberShop::Exists() && Component_NGUI_UberShop::Instance()->IsShown();
}
}  // namespace

std::string LocksLeftOn() {
    using enum GameStateID;
    const Game::Statics& game = Game::S();
    bool isPlaying =
        game.GameState == InLevel || game.GameState == WorldMap || game.GameState == InFriendCamp;
    if (!isPlaying || game.IsChangingScenes) return "";
    std::string faults;
    if (!InputManager::S().Enabled) faults += "taps don't reach the board\n";
    if (InputManager::S().IsZoomDisabled) faults += "the camera doesn't zoom\n";
    if (game.NumAndroidBackButtonHandlersShowing != 0) faults += "the back key waits for a screen\n";
    if (Component_NGUI_IsModal::AreAnyPopupsShowing()) faults += "the game is paused\n";
    if (faults.empty() || IsFilmShown() || IsShopShown() || NGUI_TomeTipDialog::IsAnyShowing() ||
        IsPopupOpen() || IsAnyScreenOpen<Component_NGUI_CloseWithExternalTap>())
        return "";
    return "nothing is open, but locks were left on:\n" + faults;
}
