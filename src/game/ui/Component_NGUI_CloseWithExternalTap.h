#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"

/// Closes its view when the player taps beside it; a sign on the board also for the back key. The second tap
/// of a double tap on what opened it doesn't.
class Component_NGUI_CloseWithExternalTap : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void Hide();

    Event<> Event_ToCallWhenHideIsActivated;

private:
    bool IsOutside(Ref<Node> pressed) const;

    bool m_justCreated = true;
    bool m_isPressed = false;  // outside: where the finger came down decides, not where it is let go
};

/// A part of the interface that never closes a popup when it is tapped.
class BlockingPanel : public Component {};
