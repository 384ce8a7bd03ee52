#include "popups/Component_NGUI_UITransition.h"

#include "core/app/Faults.h"
#include "core/game/PlayState.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/ui/UiWidget.h"
#include "popups/PopupManager.h"
#include "sound/AudioManager.h"

using enum UIStateTransitionID;

void Component_NGUI_UITransition::Describe(Fields<Component_NGUI_UITransition>& fields) {
    using T = Component_NGUI_UITransition;
    fields.Add<&T::m_transInSeconds>().Add<&T::m_delayTransInBySeconds>();
    fields.Add<&T::m_transOutSeconds>().Add<&T::m_delayTransOutBySeconds>();
    fields.Add<&T::m_triggerTransOutAfterTransIn>();
    fields.Add<&T::PlayPageSounds>();
}

bool Component_NGUI_UITransition::Prepare() {
    if (UI_Container) return true;
    UI_Container = GetComponent<UiWidget>();
    if (!UI_Container) {
        ReportFault(
            "Component_NGUI_Transition could not find a UI Widget on the object that it's attached to: " +
            GetNode()->Name());
        Destroy(Ref<Component>(this));
        return false;
    }
    SetAlpha(0);
    return true;
}

void Component_NGUI_UITransition::SetAlpha(float alpha) {
    UI_Container->SetAlpha(alpha);
}

void Component_NGUI_UITransition::Enter(UIStateTransitionID state, float shareDone) {
    m_state = state;
    float seconds = state == TransitionIn              ? m_transInSeconds
                    : state == TransitionOut           ? m_transOutSeconds
                    : state == DelayBeforeTransitionIn ? m_delayTransInBySeconds
                                                       : m_delayTransOutBySeconds;
    m_time.Set(seconds);
    m_time.Update(seconds * shareDone);
}

void Component_NGUI_UITransition::Show(bool playOpenPageSound) {
    SetEnabled(true);
    if (!Prepare()) return;
    GetNode()->SetActive(true);
    if (m_state == FullyHidden) {
        Enter(UseDelay_TransitionIn() ? DelayBeforeTransitionIn : TransitionIn);
        if (playOpenPageSound && PlayState::S().IsDataLoaded) AudioManager::Play("SFX_Bundle_PageFlipSound");
    } else if (m_state == TransitionOut) {
        Enter(TransitionIn, m_time.PercentLeft());  // continues from the current state
    } else if (m_state == DelayBeforeTransitionOut) {
        m_state = FullyVisible;
    }
}

void Component_NGUI_UITransition::HideWithParamsEx(bool playCloseSound, bool skipAutoTransDelay) {
    if (!Prepare()) return;
    if (m_state == DelayBeforeTransitionIn) {
        m_state = FullyHidden;
    } else if (m_state == TransitionIn) {
        Enter(TransitionOut, m_time.PercentLeft());
    } else if (m_state == DelayBeforeTransitionOut && skipAutoTransDelay) {
        Enter(TransitionOut);
    } else if (m_state == FullyVisible) {
        Enter(UseDelay_TransitionOut() ? DelayBeforeTransitionOut : TransitionOut);
        if (playCloseSound && !m_triggerTransOutAfterTransIn) AudioManager::PlayDialogClosedSound();
    }
}

void Component_NGUI_UITransition::HideSoon() {
    HideWithParams(false);
    HideWithParamsEx(false, true);
}

void Component_NGUI_UITransition::Update() {
    if (m_state == FullyHidden || !Prepare()) return;
    if (m_state == FullyVisible) {
        if (m_triggerTransOutAfterTransIn) Hide();
        return;
    }
    m_time.UpdateClamped(Time::Delta());
    bool isDone = !m_time.Going();
    if (m_state == DelayBeforeTransitionIn) {
        if (isDone) Enter(TransitionIn);
    } else if (m_state == TransitionIn) {
        SetAlpha(isDone ? 1 : m_time.PercentElapsed());
        if (isDone) m_state = FullyVisible;
    } else if (m_state == DelayBeforeTransitionOut) {
        if (isDone) Enter(TransitionOut);
    } else {
        SetAlpha(isDone ? 0 : m_time.PercentLeft());
        if (!isDone) return;
        m_state = FullyHidden;
        if (PopupManager::GetCurrentTransition().Get() == this)
            SetEnabled(false);  // the manager controls the view
        else
            GetNode()->SetActive(false);
    }
}
