#include "objects/farm/LifeTimer_ProgressBar.h"

#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "objects/behaviours/LifeTimer.h"
#include "objects/merge/Component_DarwnObjectBridge.h"
#include "objects/merge/DrawnObject.h"
#include "popups/PopupManager.h"
#include "text/TimeSpans.h"

void LifeTimer_ProgressBar::Describe(Fields<LifeTimer_ProgressBar>& fields) {
    using T = LifeTimer_ProgressBar;
    fields.Require<&T::ProgressBar>().Add<&T::TimeLabel>();
    fields.Add<&T::AutoClosePanel>().Add<&T::bridge>();
}

void LifeTimer_ProgressBar::Start() {
    if (bridge) ShowProgress().Forget();
}

Task<> LifeTimer_ProgressBar::ShowProgress() {
    constexpr double k_seconds = 0.2;
    Ref<DrawnObject> object = co_await bridge->GetDrawnObject();
    Ref<LifeTimer> life = object ? object->GetComponent<LifeTimer>() : nullptr;
    if (!life) co_return LogError("LifeTimer is null");
    while (life) {
        SetText(TimeLabel, TimeSpans::Format(life->TimeRemaining()));
        SetValue(ProgressBar, life->Value());
        co_await Delay(k_seconds, GetDestroyToken());
        if (AutoClosePanel && (!life || life->IsExpired())) co_return PopupManager::HideCurrent();
    }
}
