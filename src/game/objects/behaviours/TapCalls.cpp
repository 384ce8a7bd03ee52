#include "objects/behaviours/TapCalls.h"

#include "ads/ReRir.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/platform/Device.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "fx/Flasher.h"
#include "fx/motion/Tween.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/behaviours/Component_OnTapBehavior.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/DieLoot.h"
#include "objects/behaviours/DirectUpgradeObject.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/behaviours/TapsLeft_Visualizer.h"
#include "objects/behaviours/WatchVideoAds.h"
#include "objects/merge/BusyObjects.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MasterObjectMover.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "text/TimeSpans.h"

namespace {
using Tapped = Ref<DrawnObject>;

/// Shows how long until the next tap. False if all taps are there, so that other behaviours have their turn.
bool HarvestTime(Tapped object, CallDetails) {
    const auto& taps = object->Definition->TapBehavior;
    if (!object->InRecharging() || !taps || taps->RechargeTapEveryNSeconds <= 0) return false;
    if (!TapSwitchesPanels(object)) return true;
    constexpr const char* panel = "NGUI_InWorld_ProgressMeter_TapGetitems";
    Component_NGUI_InWorld_Adapter::Toggle(
        panel, object->GetNode(),
        {.callback = {object, [=](Ref<UiProgressBar> bar, Ref<Node> view, bool) {
                          if (!object->InRecharging())
                              return Component_NGUI_InWorld_Adapter::Hide(panel, view);
                          int left = int(object->m_tapRechargeTimer->TimeLeft());
                          const auto& own = *object->Definition->TapBehavior;
                          SetValue(bar, float(left) / own.RechargeTapEveryNSeconds);
                          SetText(view->GetComponentInChildren<UiLabel>(), TimeSpans::Format(left));
                      }}});
    return true;
}

/// A stand-in for a thing whose picture is missing says so.
bool TapTemporaryObject(Tapped object, CallDetails) {
    auto message = ModalGeneric1ButtonDefinition::Create(
        Localization::Get("Dialogs/Missing_Art_Title"),
        Localization::Get(Device::IsNetworkReachable() ? "Dialogs/Missing_Art_Title_Desc"
                                                       : "Dialogs/Missing_Art_Offline_Desc"));
    message->FocalObject = object->Definition->PrefabName;
    PopupManager::Show(message);
    return true;
}

bool VideoReward(Tapped object) {
    auto films = object->GetComponent<WatchVideoAds>();
    if (!films) LogInfo("预制体没有组件<WatchVideoAds> ?");
    return films && films->ToggleButton();
}

/// A film opens it. It is busy until then.
Task<> UnlockCharger(Tapped object) {
    BusyObjects busy({object});
    auto isRewarded = co_await ReRir::ShowRewardVideoWithPopupNew(
        Localization::Get("Script/UnlockChargerByAds"), "UnlockCharger");
    busy.Release();
    if (object && isRewarded.value_or(false)) object->TrySetToSetToDying(DeathReasonID::HarvestedAway);
}
}  // namespace

bool TapSwitchesPanels(const Ref<DrawnObject>& tapped) {
    struct LastTap {
        Ref<DrawnObject> object;
        double time = 0;
    };
    auto& last = SceneStatic<LastTap>();
    double now = Time::GameTime();
    // One tap may switch several panels.
    bool isSecond =
        last.object == tapped && last.time < now && now < last.time + MasterObjectMover::k_secondsToSecondTap;
    if (!isSecond) last = {tapped, now};
    return !isSecond;
}

void RegisterTapCalls() {
    CustomCalls::Register("CustomCall_HarvestTime", &HarvestTime);
    CustomCalls::Register("CustomCall_TapTemporaryObject", &TapTemporaryObject);
    CustomCalls::Register("CustomCall_VideoReward",
                          [](Tapped object, CallDetails) { return VideoReward(object); });
    // Only before taps; the action button still does what a plain tap would.
    CustomCalls::Register("CustomCall_VideoReward_TapOnly", [](Tapped object, CallDetails details) {
        bool isTap =
            (int(details.input) & ~int(TapBehaviorInput::Tap) & ~int(TapBehaviorInput::DoubleTap)) == 0;
        if (isTap) VideoReward(object);
        return isTap;
    });
    CustomCalls::Register("CustomCall_OfferVideo", [](Tapped object, CallDetails) {
        auto films = object->GetComponent<WatchVideoAds>();
        if (films) films->OnUpgradeClicked();
        return bool(films);
    });
    CustomCalls::Register("CustomCall_UnlockCharger", [](Tapped object, CallDetails) {
        UnlockCharger(object).Forget();
        return true;
    });
    CustomCalls::Register("CustomCall_DirectUpgrade", [](Tapped object, CallDetails) {
        auto upgrade = object->GetComponent<DirectUpgradeObject>();
        if (upgrade) upgrade->ToggleButton();
        return bool(upgrade);
    });
    CustomCalls::Register("CustomCall_ShowDieLoot", [](Tapped object, CallDetails) {
        return !TapSwitchesPanels(object) || DieLootPanel::Toggle(object);
    });
    CustomCalls::Register("CustomCall_ShakeCamera", [](Tapped, CallDetails) {
        Tween::ShakeCamera();
        return true;
    });
    CustomCalls::Register("CustomCall_ScorePuzzle_Generator", [](Tapped, CallDetails) {
        LogInfo("Competition events are deprecated!");
        return false;
    });
    CustomCalls::Register("CustomCall_EggNestTapped", [](Tapped object, CallDetails) {
        if (auto nest = object->GetComponent<Component_Nest>()) nest->Tapped(object->m_tapsLeft);
        Flasher::FlashWhite(object);
        return true;
    });
    CustomCalls::Register("Drop_Loot_CustomLootOnly", [](Tapped object, CallDetails) {
        if (auto taps = object->GetComponent<Component_OnTapBehavior>()) taps->Drop_Loot_CustomLootOnly();
        return true;
    });
}
