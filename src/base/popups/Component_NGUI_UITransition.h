#pragma once
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "foundation/Timer.h"

class UiWidget;

ENUM(UIStateTransitionID, DelayBeforeTransitionIn, TransitionIn, DelayBeforeTransitionOut, TransitionOut,
     FullyVisible, FullyHidden)
ENUM(YesNoUnsetID, UNSET, Yes, No)

/// Fades a view in and out through its widget's alpha.
class Component_NGUI_UITransition : public Component {
public:
    void Show() { Show(PlayPageSounds != YesNoUnsetID::No); }
    void Show(bool playOpenPageSound);
    void Hide() { HideWithParams(PlayPageSounds != YesNoUnsetID::No); }
    /// Skips the delay before the fade, if that has already started.
    void HideImmediate() { HideWithParamsEx(PlayPageSounds == YesNoUnsetID::Yes, true); }
    void HideWithParams(bool playCloseSound) { HideWithParamsEx(playCloseSound, false); }
    void HideWithParamsEx(bool playCloseSound, bool skipAutoTransDelay);
    /// Silently, and without the delay.
    void HideSoon();

    UIStateTransitionID State() const { return m_state; }
    bool IsShowing() const {
        return m_state == UIStateTransitionID::TransitionIn || m_state == UIStateTransitionID::FullyVisible;
    }

    // In seconds, including delays.
    float TotalTransInTime() const { return m_transInSeconds + m_delayTransInBySeconds; }
    float TotalTransOutTime() const { return m_transOutSeconds + m_delayTransOutBySeconds; }
    float TotalTransTime() const { return TotalTransInTime() + TotalTransOutTime(); }
    bool UseDelay_TransitionIn() const { return m_delayTransInBySeconds > 0; }
    bool UseDelay_TransitionOut() const { return m_delayTransOutBySeconds > 0; }

    void Update() override;
    static void Describe(Fields<Component_NGUI_UITransition>& fields);

    YesNoUnsetID PlayPageSounds = YesNoUnsetID::UNSET;

private:
    bool Prepare();
    void Enter(UIStateTransitionID state, float shareDone = 0);
    void SetAlpha(float alpha);

    float m_transInSeconds = 0.05f, m_delayTransInBySeconds = 0;
    float m_transOutSeconds = 0.05f, m_delayTransOutBySeconds = 0;
    bool m_triggerTransOutAfterTransIn = false;  // it closes as soon as it is visible
    UIStateTransitionID m_state = UIStateTransitionID::FullyHidden;
    Timer m_time;  // in the current state
    Ref<UiWidget> UI_Container;
};
