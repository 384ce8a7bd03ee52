// What server orders and the player's locks do to an object, and which objects a feature may take.
#include "board/grid/Board.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/text/Localization.h"
#include "level/Level.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"

// ---- Busy ----

bool DrawnObject::SetBusy(int token) {
    if (_busyFrameCount > 0) return false;
    _busyFrameCount = token;
    S().OnMayBeTakenChanged.CallEach("OnMayBeTakenChanged", this);
    ShowBusyUI().Forget();
    return true;
}
bool DrawnObject::UnSetBusy(int token) {
    if (token != _busyFrameCount) return false;
    Destroy(BusyUI);
    BusyUI = nullptr;
    _busyFrameCount = 0;
    busyMode = false;
    S().OnMayBeTakenChanged.CallEach("OnMayBeTakenChanged", this);
    return true;
}
bool DrawnObject::IsBusy() {
    if (_busyFrameCount == 0) return false;
    if (Time::FrameNumber() - _busyFrameCount <= BUSY_FRAME_COUNT) return true;
    UnSetBusy(_busyFrameCount);
    return false;
}
void DrawnObject::ShowBusy() {
    std::string text = Localization::Get("Script/ItemIsBusy");
    ToastMgr::Toast(text.empty() ? "物品暂时无法使用" : text);
}

namespace {
void ShowBusyPanel() {
    PopupManager::Show(
        ModalGeneric1ButtonDefinition::CreatePlain(Localization::Get("Script/BusyModal_Tips1")));
}
}  // namespace

/// Most orders finish before the player starts to wonder.
Task<> DrawnObject::ShowBusyUI() {
    co_await DelayUnscaled(DelayUIShowDelay, Ref<Object>(this));
    if (!IsBusy() || BusyUI) co_return;
    BusyUI = Board::CreateInWorldUI("NGUI_InWorld_BusyModal", Position2D());
    if (!BusyUI) co_return;
    Bounds drawn = DrawnBounds();
    Vector2 aThirdUp{drawn.Center().x - Position2D().x,
                     drawn.Center().y + drawn.Size().y / 6 - Position2D().y};
    BusyUI->AddComponent<Component_NGUI_InWorld_SyncDrawnObject>()->SetDrawnObject(this, aThirdUp,
                                                                                   &ShowBusyPanel);
    busyMode = true;
}

// ---- Locks ----

Task<> DrawnObject::UnlockAllLockMode() {
    constexpr int objectsPerFrame = 500;
    CancelToken levelEnd = CurrentLevel()->GetLevelEndCancellationTokenSource();
    if (levelEnd.IsCancelled()) co_return;
    int count = 0;
    for (const Ref<DrawnObject>& object : GetAllDrawnObjects()) {
        if (object && object->IsLockMode) object->SetLockMode(false, false);
        if (++count % objectsPerFrame == 0) co_await NextFrame(levelEnd);
    }
    ToastMgr::Toast(Localization::Get("Script/UnlockStatusTips2"));
}

// ---- What may take part ----

bool DrawnObject::CanBeAddToEggStorage() const {
    return IsFree() && MayBeTaken();
}
bool DrawnObject::CanQuickMakeBubble() const {
    return Definition->RequiresCellPlacement && !Definition->IsAMonsterDef() && Definition->Draggable &&
           IsFree() && !_IsInactivation && !Definition->PrefabName.starts_with("ProgressionDupe_Case");
}
bool DrawnObject::IsValidCategoryForMakeBubble() const {
    for (CategoryID category : {CategoryID::MonsterHouse, CategoryID::CoinStorage, CategoryID::StoneStorage,
                                CategoryID::Work, CategoryID::Eggs})
        if (Definition->HasCategory(category)) return false;
    return true;
}
