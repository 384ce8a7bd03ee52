#include "objects/behaviours/DieLoot.h"

#include "core/game/GameSettings.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiProgressBar.h"
#include "loot/LootTable.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/behaviours/LifeTimer.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "services/ReRir.h"
#include "ui/popups/ModalDialogPlain.h"
#include "ui/popups/PopupManager.h"

void Component_NGUI_Convert2DieLoot::Describe(Fields<Component_NGUI_Convert2DieLoot>& fields) {
    using T = Component_NGUI_Convert2DieLoot;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require("MainIcon", &T::MainIcon).Require("ConvertIcon", &T::ConvertIcon);
    fields.Require("MainObjName", &T::MainObjName).Require("ConvertObjName", &T::ConvertObjName);
    fields.Handler("OnWatchVideo", &T::OnWatchVideo);
}

void Component_NGUI_Convert2DieLoot::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto question = definition.As<ShowDieLootDefinition>();
    _drawnObject = question ? question->Object_ : nullptr;
    if (!_drawnObject) return;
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

namespace {
Task<> OfferFilm(Ref<DrawnObject> object, int token) {
    auto convert = [=](bool isRewarded) {
        object->UnSetBusy(token);
        if (isRewarded) Component_NGUI_Convert2DieLoot::ConvertRandom(object);
    };
    auto answer = co_await ReRir::ShowRewardVideoWithPopupNew(Localization::Get("Script/SR_ads_random"),
                                                              "ConvertDieLoot", {object, convert});
    if (object && !answer.value_or(false)) object->UnSetBusy(token);
}
}  // namespace

void Component_NGUI_Convert2DieLoot::OnWatchVideo() {
    Ref<DrawnObject> object = _drawnObject;
    if (!object) return CloseButtonPressed();
    if (object->IsBusy()) return DrawnObject::ShowBusy();
    int token = Time::FrameNumber();
    object->SetBusy(token);
    CloseButtonPressed();
    OfferFilm(object, token).Forget();
}

void Component_NGUI_Convert2DieLoot::ConvertRandom(Ref<DrawnObject> object) {
    Ptr<DiscoveryChain> chain = object->Definition->ChainObj;
    Ptr<MatchObjectDefinition> other = chain ? chain->GetRandomWithoutSelf(object->Definition) : nullptr;
    auto life = object->GetComponent<LifeTimer>();
    if (!other || !life) return;  // there is nothing that it could become
    object->OnCreateDeathLoot.Add({object, [=](std::string& prefabName) { prefabName = other->PrefabName; }});
    life->SpeedUpTotal();
}

// ---- The panel ----

bool DieLootPanel::Toggle(Ref<DrawnObject> object) {
    Ptr<LootTable> loot = object->OriginalDefinition ? object->OriginalDefinition->DeathLootTable() : nullptr;
    auto life = object->GetComponent<LifeTimer>();
    if (!loot || loot->DropPrefab().empty()) {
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
                          bool isWhole = !GameSettings::S().InWorldUI_ShowIconOnly;
                          SetValue(bar, life->Value());
                          SetText(panel->GetComponentInChildren<UiLabel>(true),
                                  isWhole ? Timer::GetDisplayString(life->TimeRemaining()) : "");
                      }},
         .speedUp = {object,
                     [=](Ref<Node>) {
                         if (object->CanSpawnObjectsRightNow())
                             PopupManager::Show(Make<ShowDieLootDefinition>(object));
                     }},
         .single = false,
         .alwaysShowSpeedUpBtn = true});
    return true;
}
