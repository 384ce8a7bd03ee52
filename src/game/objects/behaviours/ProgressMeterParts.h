#pragma once
#include "engine/core/Component.h"
#include "engine/core/Enum.h"

class UiLabel;
class UiProgressBar;

// Parts of panels over the board besides their bar. The code that shows the panel fills them.

/// Two texts beside the bar.
class Component_ProgressMeterRider : public Component {
public:
    Ref<UiLabel> OptionalLabel_1, OptionalLabel_2;
    static void Describe(Fields<Component_ProgressMeterRider>& fields);
};

/// A mark that can be switched on or off.
class Component_ProgressMeterState : public Component {
public:
    virtual void SetData(bool value) { SetActive(value); }
    void SetActive(bool isActive);
    bool Active() const { return m_isActive; }
    static void Describe(Fields<Component_ProgressMeterState>& fields);

private:
    Ref<Node> ActiveMarker;
    bool m_isActive = false;
};

ENUM(TimeDownEndStateID, KillMeter, ShowExpired)

/// Counts down to the end of something. Its owner sets the seconds each frame.
class ProgressMeter_TimeDown : public Component {
public:
    float m_duration = 0, m_secondsLeft = 0;
    TimeDownEndStateID m_endState = TimeDownEndStateID::ShowExpired;

    float ProgressValue() const { return m_duration == 0 ? 1 : m_secondsLeft / m_duration; }
    void Update() override;
    static void Describe(Fields<ProgressMeter_TimeDown>& fields);

private:
    void Expire();
    /// Keeps telling it: the language may change.
    void TellExpired();

    Ref<Node> m_sprite_clock, m_sprite_skull;
    Ref<UiLabel> m_label_header, m_label_timer;
    Ref<UiProgressBar> m_meter;
    bool m_expired = false;
};
