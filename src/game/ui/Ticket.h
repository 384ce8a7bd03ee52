#pragma once
#include "engine/ui/UiSprite.h"

/// What a ticket's colour says before it is read: it has a price, one tap is enough, it is free, selected,
/// not available yet, gone, or too expensive for the player.
ENUM(TicketKind, Orange, Green, Plain, Gold, Grey, Torn, Dear)

/// The appearance of the part "UI_Ticket". Its contents are up to the screen.
class Ticket : public Component {
public:
    TicketKind Kind() const { return m_kind; }
    void SetKind(TicketKind kind);
    /// For a paid ticket: the stub falls off, and a moment later the next one appears.
    void TearOff();

    void Awake() override { SetKind(m_kind); }
    static void Describe(Fields<Ticket>& fields);

private:
    TicketKind m_kind = TicketKind::Orange;
    Ref<UiSprite> m_stand, m_thing;
    Ref<Node> m_stub;  // the text on it
    bool m_isTornOff = false;
};
