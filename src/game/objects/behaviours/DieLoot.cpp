#include "objects/behaviours/DieLoot.h"

#include "ads/ReRir.h"
#include "core/events/GameEvents.h"
#include "core/game/GameSettings.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiProgressBar.h"
#include "loot/LootTable.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/behaviours/LifeTimer.h"
#include "objects/merge/BusyObjects.h"
#include "objects/merge/Component_DarwnObjectBridge.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "text/TimeSpans.h"
#include "ui/ModalDialogPlain.h"

void Component_NGUI_Convert2DieLoot::Describe(Fields<Component_NGUI_Convert2DieLoot>& fields) {
    using T = Component_NGUI_Convert2DieLoot;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::MainIcon>().Require<&T::ConvertIcon>();
    fields.Require<&T::MainObjName>().Require<&T::ConvertObjName>();
    fields.Require<&T::Offer>();
    fields.Require<&T::ShowIconOnly>().Require<&T::ShowTimeAll>();
    fields.Handler<&T::OnWatchVideo>();
    fields.Handler<&T::OnChangeTimeDisplayMode>();
}

namespace {
/// What a film could turn it into.
Ptr<MatchObjectDefinition> AnotherOfItsChain(const DrawnObject& object) {
    Ptr<DiscoveryChain> chain = object.Definition->ChainObj;
    return chain ? chain->GetRandomWithoutSelf(object.Definition) : nullptr;
}
}  // namespace

void Component_NGUI_Convert2DieLoot::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto question = definition.As<ShowDieLootDefinition>();
    _drawnObject = question ? question->Object_ : nullptr;
    if (!_drawnObject) return;
    if (auto bridge = GetComponent<Component_DarwnObjectBridge>()) bridge->SetDrawnObject(_drawnObject);
    ShowDisplayMode();
    Show(Offer, bool(AnotherOfItsChain(*_drawnObject)));
    auto show = [](const Ref<FocalObjectView>& icon, const Ref<UiLabel>& name,
                   const std::string& prefabName) {
        Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(prefabName);
        icon->ShowObject(prefabName, false);
        SetText(name, kind ? kind->Name() : "");
    };
    show(MainIcon, MainObjName, _drawnObject->Definition->PrefabName);
    Ptr<LootTable> loot = _drawnObject->Definition->DeathLootTable();
    show(ConvertIcon, ConvertObjName, loot ? loot->DropPrefab() : "");
}

void Component_NGUI_Convert2DieLoot::ShowDisplayMode() {
    bool isIconOnly = GameSettings::S().InWorldUI_ShowIconOnly;
    Show(ShowIconOnly, isIconOnly);
    Show(ShowTimeAll, !isIconOnly);
}
void Component_NGUI_Convert2DieLoot::OnChangeTimeDisplayMode() {
    bool& isIconOnly = GameSettings::S().InWorldUI_ShowIconOnly;
    isIconOnly = !isIconOnly;
    ShowDisplayMode();
    GameEvent_InWorldUI_ShowIconOnly::Fire(isIconOnly);
    CloseButtonPressed();
}

namespace {
Task<> OfferFilm(Ref<DrawnObject> object) {
    BusyObjects busy({object});
    auto isRewarded = co_await ReRir::ShowRewardVideoWithPopupNew(
        Localization::Get("Script/SR_ads_random"), "ConvertDieLoot", ShowDieLootDefinition::k_popup);
    busy.Release();
    if (object && isRewarded.value_or(false)) Component_NGUI_Convert2DieLoot::ConvertRandom(object);
}
}  // namespace

void Component_NGUI_Convert2DieLoot::OnWatchVideo() {
    Ref<DrawnObject> object = _drawnObject;
    if (!object) return CloseButtonPressed();
    if (object->IsBusy()) return DrawnObject::ShowBusy();
    CloseButtonPressed();
    OfferFilm(object).Forget();
}

void Component_NGUI_Convert2DieLoot::ConvertRandom(Ref<DrawnObject> object) {
    Ptr<MatchObjectDefinition> other = AnotherOfItsChain(*object);
    auto life = object->GetComponent<LifeTimer>();
    if (!other || !life) return;  // there is nothing that it could become
    object->OnCreateDeathLoot.Add({object, [=](std::string& prefabName) { prefabName = other->PrefabName; }});
    life->SpeedUpTotal();
}

// ---- The panel ----

bool DieLootPanel::Toggle(Ref<DrawnObject> object) {
    Ptr<LootTable> loot = object->OriginalDefinition ? object->OriginalDefinition->DeathLootTable() : nullptr;
    auto life = object->GetComponent<LifeTimer>();
    std::string item = loot ? loot->DropPrefab() : "";
    if (item.empty()) {
        LogError("死亡掉落物品为空");
        return false;
    }
    if (!life) {
        LogError("未添加LifeTimer组件");
        return false;
    }
    constexpr const char* k_panel = "NGUI_InWorld_ProgressMeter_ShowDieLoot";
    Component_NGUI_InWorld_Adapter::Toggle(
        k_panel, object->GetNode(),
        {.callback = {object,
                      [=](Ref<UiProgressBar> bar, Ref<Node> panel, bool) {
                          if (object->IsDying()) return Component_NGUI_InWorld_Adapter::Hide(k_panel, panel);
                          if (object->Dead() || !life) return;
                          auto view = panel->GetComponentInChildren<Component_NGUI_ShowDieLoot>(true);
                          if (view) view->ShowItem(item);
                          SetValue(bar, life->Value());
                          SetText(panel->GetComponentInChildren<UiLabel>(true),
                                  TimeSpans::Format(life->TimeRemaining()));
                      }},
         .speedUp = {object,
                     [=](Ref<Node>) {
                         if (!object->CanSpawnObjectsRightNow()) return;
                         object->Deselect();
                         PopupManager::Show(Make<ShowDieLootDefinition>(object));
                     }},
         .single = false,
         .alwaysShowSpeedUpBtn = true});
    return true;
}

void Component_NGUI_ShowDieLoot::Start() {
    OnChanged(GameSettings::S().InWorldUI_ShowIconOnly);
    GameEvent_InWorldUI_ShowIconOnly::Listen({this, &Component_NGUI_ShowDieLoot::OnChanged});
}
void Component_NGUI_ShowDieLoot::OnDestroy() {
    GameEvent_InWorldUI_ShowIconOnly::Unlisten({this, &Component_NGUI_ShowDieLoot::OnChanged});
}
void Component_NGUI_ShowDieLoot::OnChanged(bool onlyIcon) {
    if (size_t place = onlyIcon ? 0 : 1; place < IconPos.size())
        Icon->GetNode()->SetLocalPosition(IconPos[place]);
    Show(ProgressBar, !onlyIcon);
}
void Component_NGUI_ShowDieLoot::ShowItem(const std::string& prefabName) {
    if (prefabName == m_shown) return;
    m_shown = prefabName;
    Icon->ShowObject(prefabName, false);
}
void Component_NGUI_ShowDieLoot::Describe(Fields<Component_NGUI_ShowDieLoot>& fields) {
    using T = Component_NGUI_ShowDieLoot;
    fields.Require<&T::Icon>().Require<&T::IconPos>().Require<&T::ProgressBar>();
}
