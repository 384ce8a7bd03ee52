#include "loot/LootController.h"

#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/text/Localization.h"
#include "loot/LootOrb.h"
#include "objects/behaviours/Component_ObjectLabel.h"
#include "objects/merge/DrawnObject.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"

void LootController::Start() {
    _drawnObject = GetComponent<DrawnObject>();
    _orb = GetComponent<LootOrb>();
    if (!_orb) LogError("没找到 LootOrb 组件");
    if (!_drawnObject || _drawnObject->IsIcon) return;
    _drawnObject->OnMatchStateChanged.Add({this, &LootController::OnState});
    RefreshLabel();
    RefreshVisibility();
    S()._controllers.Add(this);
}
void LootController::OnDestroy() {
    S()._controllers.Remove(this);
}

void LootController::RefreshLabel() {
    if (_drawnObject->ObjectLabel) _drawnObject->ObjectLabel->SetVisible(GameSettings::S().ShowOrbLabel);
}
/// Moving bubbles are always visible.
void LootController::RefreshVisibility() {
    if (!_drawnObject || !_drawnObject->m_root) return;
    bool isHidden = DrawnObject::S().m_hideOrbs && Game::InAHomeArea() && _drawnObject->Idle();
    _drawnObject->m_root->SetActive(!isHidden);
}

// ---- Settings ----

void LootController::OnShowNumberToggle() {
    GameSettings::S().ShowOrbNumber = !GameSettings::S().ShowOrbNumber;
    for (const Ref<LootController>& each : S()._controllers)
        if (each && each->_orb) each->_orb->updateNumber();
}
void LootController::OnOrbTextChange() {
    GameSettings::S().ShowOrbLabel = !GameSettings::S().ShowOrbLabel;
    for (const Ref<LootController>& each : S()._controllers)
        if (each) each->RefreshLabel();
}

namespace {
Task<> RefreshColors() {
    constexpr int k_perFrame = 50;
    int count = 0;
    for (const Ref<LootController>& each : List(LootController::S()._controllers)) {
        if (auto orb = each ? each->GetComponent<LootOrb>() : nullptr) orb->RefreshOrbSprite();
        if (++count % k_perFrame == 0) co_await NextFrame();
    }
}
}  // namespace
void LootController::OnOrbColorChange() {
    GameSettings::S().ShowOrbColor = !GameSettings::S().ShowOrbColor;
    RefreshColors().Forget();
}

// ---- Hiding them ----

namespace {
constexpr const char* k_tips = "ModalDialogHiddenBubblesTips";
}  // namespace

void LootController::ToggleOrbVisible() {
    S().OnOrbToggled.CallEach("OnOrbToggled", DrawnObject::S().m_hideOrbs);
    HideOrbManager::ShowShip(DrawnObject::S().m_hideOrbs);
    for (const Ref<LootController>& each : List(S()._controllers))
        if (each) each->RefreshVisibility();
    OnToggle();
}
void LootController::OnToggle() {
    ToastMgr::Toast(Localization::Get(DrawnObject::S().m_hideOrbs ? "Script/HiddenBubblesTips_1"
                                                                  : "Script/HiddenBubblesTips_2"));
}
void LootController::Toggle(bool hide) {
    DrawnObject::S().m_hideOrbs = hide;
    ToggleOrbVisible();
    GameSettings& settings = GameSettings::S();
    if (!settings.TutorialOn || std::exchange(settings.HideOrbTutorialSeen, true)) return OnToggle();
    auto tip = ModalDialogDefinition::Create(k_tips);
    tip->CloseCallback = &OnToggle;
    PopupManager::Show(tip);
}
void LootController::ShowTogglePanel() {
    PopupManager::Show(k_tips);
}
void LootController::AskToShowOrbs() {
    auto question = ModalGeneric2ButtonDefinition::CreatePlain(Localization::Get("Script/HideBubbleTips_1"));
    question->ConfirmCallback = [] { Toggle(false); };
    PopupManager::Show(question);
}

// ---- The boat ----

namespace {
struct Ship {
    Ref<DrawnObject> drawnObject;
};
}  // namespace

void HideOrbManager::OnEnterCamp() {
    Ship& ship = SceneStatic<Ship>();
    if (!ship.drawnObject) {
        ship.drawnObject = DrawnObject::Create("OrbIndicator_Ship", CreateReason::QuestShip);
        if (!ship.drawnObject) return;
        constexpr Vector2 k_offTheSouthShore{8.9f, 0.5f};
        ship.drawnObject->SetRootPosition(k_offTheSouthShore);
    }
    ShowShip(DrawnObject::S().m_hideOrbs);
}
void HideOrbManager::ShowShip(bool isShown) {
    Ref<DrawnObject> ship = SceneStatic<Ship>().drawnObject;
    if (ship && ship->m_root) ship->m_root->SetActive(isShown);
}
