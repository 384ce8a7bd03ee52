#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"

/// Closes its view when the player taps outside; signs on the board also close on the back key. The second
/// tap of a double tap that opened it doesn't close it.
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
    bool m_isPressed = false;  // outside: where the finger came down counts, not where it is lifted
};

/// A part of the interface that doesn't close popups when tapped.
class BlockingPanel : public Component {};
