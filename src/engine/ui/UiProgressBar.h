#pragma once
#include "engine/core/Bindings.h"
#include "engine/core/Event.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/UiTouchBox.h"
#include "engine/ui/UiWidget.h"

/// Shows a share, 0 to 1, as the length of its fill, whose pivot is at its start. It runs along the widget on
/// the bar's own node, the track; without a track, it starts where the template placed it, and has its
/// template size when full.
class UiProgressBar : public Component {
public:
    float Value() const { return m_value; }
    /// Rounded to the nearest step, if it has any. Only reports changes, or nothing on request.
    void SetValue(float value, bool tell = true);
    /// The number of values from 0 to 1; 0 for any.
    void SetSteps(int steps) { m_steps = steps; }
    Ref<UiWidget> Fill() const { return m_fill; }
    /// For a bar on its track. Without a thickness it keeps its own.
    void SetLength(float length, float thickness = 0);

    Event<float> Changed;

    void Awake() override;
    void OnEnable() override;
    static void Describe(Fields<UiProgressBar>& fields);

protected:
    virtual void Show();
    Vector2 FullSize();
    bool IsVertical() const { return m_isVertical; }

private:
    void ApproachValue();

    float m_value = 0;
    float m_seconds = 0;  // to fill up to a new value; when it appears it shows the right value at once
    float m_shown = 0;
    int m_appeared = 0;  // the frame in which it appeared
    TweenHandle m_motion;
    int m_steps = 0;
    bool m_isVertical = false;
    Ref<UiWidget> m_fill;
    std::optional<Vector2> m_fullSize;  // as the template has it
    Bindings m_onChange;
};

/// A progress bar that can be moved with a finger.
class UiSlider : public UiProgressBar, public IUiTouchable {
public:
    void OnUiPress(bool isDown) override;
    void OnUiDrag(Vector2 units) override;
    bool TakesDrags() const override { return true; }
    static void Describe(Fields<UiSlider>& fields);

protected:
    void Show() override;

private:
    Ref<Node> m_knob;
    float m_dragged = 0;  // the value at the finger, ignoring steps
};
