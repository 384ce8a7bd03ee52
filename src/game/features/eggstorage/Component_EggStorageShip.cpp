#include "features/eggstorage/Component_EggStorageShip.h"

#include "board/grid/Board.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/drawing/Renderer.h"
#include "engine/picking/Collider.h"
#include "engine/ui/Ui.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

namespace {
EggStorageMgr& Storage() {
    return EggStorageMgr::GetInstance();
}

bool StoreTapped(Ref<DrawnObject> object, TapBehaviorInput) {
    const MatchObjectDefinition& kind = *object->Definition;
    if (kind.KeepAtBirthPoint || !object->IsFree() || object->IsOrnament() || !kind.IsEgg ||
        !kind.HasCategory(CategoryID::Storable))
        return false;
    Storage().QuickEnterDrawnObjectWithServer(object).Forget();
    return true;
}
}  // namespace

void Component_EggStorageShip::Describe(Fields<Component_EggStorageShip>& fields) {
    fields.Require<&Component_EggStorageShip::ShipRenderer>();
}

void Component_EggStorageShip::ShowShip(bool isShown) {
    ShipRenderer->SetEnabled(isShown);
    if (auto collider = GetComponent<BoxCollider>()) collider->SetEnabled(isShown);
}
void Component_EggStorageShip::Awake() {
    ShowShip(false);
}
void Component_EggStorageShip::Start() {
    if (GetComponent<DrawnObject>()->IsIcon) return ShowShip(true);
    Storage().StorageData.HasShown.Subscribe({this, [this](bool isShown) {
                                                  ShowShip(isShown);
                                                  if (isShown) SetUp();
                                              }});
}

void Component_EggStorageShip::SetUp() {
    if (std::exchange(_inited, true)) return;
    quickPopup = Globals::CreateFromPrefab("NGUI_InWorld_EggStorageQuickAction");
    if (quickPopup) {
        auto settings = quickPopup->GetComponent<Component_NGUI_InWorld_Settings>();
        Vector2 place = GetComponent<DrawnObject>()->Position2D();
        quickPopup->SetParent(Board::InWorldUIRoot(), false);
        quickPopup->SetLocalScale(Component_ProgressMeter::k_NGUItoWorldProgressMeterScale * 2);
        quickPopup->SetPosition({place.x, place.y + (settings ? settings->offsetY : 1.5f),
                                 Component_ProgressMeter::k_meterZAddition});
        quickPopup->SetActive(false);
    }
    Storage().ContinuesEnter = false;
    Storage().ContinuesEnter.Subscribe({this, &Component_EggStorageShip::SetQuickMode});
    GameEventMagicPoolChanged::Listen({this, &Component_EggStorageShip::FollowMagic});
    FollowMagic();
}

void Component_EggStorageShip::FollowMagic() {
    bool isAtWork = MagicPoolMgr::Instance().IsActive(MagicPoolMgr::k_quickEgg);
    if (std::exchange(m_isMagicAtWork, isAtWork) == isAtWork) return;
    Show(quickPopup, isAtWork);
    Storage().ContinuesEnter = isAtWork;
}

void Component_EggStorageShip::SetQuickMode(bool isOn) {
    auto& filters = Game::S().OnTapFilter;
    filters.Remove(&StoreTapped);
    if (isOn) filters.Add(&StoreTapped);
}

void Component_EggStorageShip::OnDestroy() {
    Game::S().OnTapFilter.Remove(&StoreTapped);
    Destroy(quickPopup);
}

// ---- In the drawer ----

void Component_HUD_EggStorageBtn::Describe(Fields<Component_HUD_EggStorageBtn>& fields) {
    fields.Require<&Component_HUD_EggStorageBtn::Main>();
    fields.Handler<&Component_HUD_EggStorageBtn::Open>();
}
void Component_HUD_EggStorageBtn::Start() {
    Storage().StorageData.HasShown.Subscribe({this, [this](bool) { Refresh(); }});
    GameEventLevelEvent::Listen({this, [this](Ref<Level>, EnumLevelEvent) { Refresh(); }});
}
void Component_HUD_EggStorageBtn::Refresh() {
    Show(Main, Storage().StorageData.HasShown && Game::InHomeCampArea());
}
void Component_HUD_EggStorageBtn::Open() {
    EggStorageMgr::OnTap();
}
