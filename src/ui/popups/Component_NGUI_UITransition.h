#pragma once
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "foundation/Timer.h"

class UiWidget;

ENUM(UIStateTransitionID, DelayBeforeTransitionIn, TransitionIn, DelayBeforeTransitionOut, TransitionOut,
     FullyVisible, FullyHidden)
ENUM(YesNoUnsetID, UNSET, Yes, No)

/// Fades a view in and out by the alpha of its widget.
class Component_NGUI_UITransition : public Component {
public:
    void Show() { Show(PlayPageSounds != YesNoUnsetID::No); }
    void Show(bool playOpenPageSound);
    void Hide() { HideWithParams(PlayPageSounds != YesNoUnsetID::No); }
    void HideWithParams(bool playCloseSound);
    /// Silently, and without its delay.
    void HideSoon();

    UIStateTransitionID State() const { return m_state; }
    bool IsShowing() const {
        return m_state == UIStateTransitionID::TransitionIn || m_state == UIStateTransitionID::FullyVisible;
    }

    void Update() override;
    static void Describe(Fields<Component_NGUI_UITransition>& fields);

    YesNoUnsetID PlayPageSounds = YesNoUnsetID::UNSET;

private:
    bool Prepare();
    void Enter(UIStateTransitionID state, float shareDone = 0);
    void SetAlpha(float alpha);

    float m_transInSeconds = 0.05f, m_delayTransInBySeconds = 0;
    float m_transOutSeconds = 0.05f, m_delayTransOutBySeconds = 0;
    bool m_triggerTransOutAfterTransIn = false;  // it goes as soon as it is seen
    UIStateTransitionID m_state = UIStateTransitionID::FullyHidden;
    Timer m_time;  // of the state
    Ref<UiWidget> UI_Container;
};
