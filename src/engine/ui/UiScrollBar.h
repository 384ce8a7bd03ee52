#pragma once
#include "engine/core/Event.h"
#include "engine/ui/UiTouchBox.h"
#include "engine/ui/UiWidget.h"

/// Shows which part of a list is seen: its knob lies in its own widget, along the longer side. A finger can
/// move it. It is hidden while all of the list is seen.
class UiScrollBar : public Component, public IUiTouchable {
public:
    /// The place, 0 to 1 from the start of the list, and how much of the list is seen.
    void Set(float amount, float seen);

    Event<float> Moved;  // to another place, by a finger

    void OnUiPress(bool isDown) override;
    void OnUiDrag(Vector2 units) override;
    bool TakesDrags() const override { return true; }
    static void Describe(Fields<UiScrollBar>& fields);

private:
    bool IsUpright() const;

    Ref<UiWidget> m_knob;
    float m_amount = 0;
    float m_dragged = 0;  // the place where the finger is, also beyond the ends
    float m_free = 0;     // the knob's way
};
