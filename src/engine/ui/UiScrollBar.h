#pragma once
#include "engine/core/Event.h"
#include "engine/ui/UiTouchBox.h"
#include "engine/ui/UiWidget.h"

/// Shows the visible part of a list: its knob is in its own widget, along the longer side. It can be dragged.
/// Hidden while the whole list is visible.
class UiScrollBar : public Component, public IUiTouchable {
public:
    /// The position, 0 to 1 from the start of the list, and the visible share of the list.
    void Set(float amount, float seen);

    Event<float> Moved;  // moved by a finger

    void OnUiPress(bool isDown) override;
    void OnUiDrag(Vector2 units) override;
    bool TakesDrags() const override { return true; }
    static void Describe(Fields<UiScrollBar>& fields);

private:
    bool IsUpright() const;

    Ref<UiWidget> m_knob;
    float m_amount = 0;
    float m_dragged = 0;  // the position at the finger, even beyond the ends
    float m_free = 0;     // how far the knob can move
};
