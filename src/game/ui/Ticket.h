#pragma once
#include "engine/ui/UiSprite.h"

/// What a ticket tells before one reads it: its price has to be paid, one tap is enough, it is free, it is
/// chosen, it is not to be had yet, it is gone, the player can't pay its price.
ENUM(TicketKind, Orange, Green, Plain, Gold, Grey, Torn, Dear)

/// The look of the part "UI_Ticket". What is on it is up to the screen.
class Ticket : public Component {
public:
    TicketKind Kind() const { return m_kind; }
    void SetKind(TicketKind kind);
    /// Its price was paid: the stub falls off, and a moment later the next one is there.
    void TearOff();

    void Awake() override { SetKind(m_kind); }
    static void Describe(Fields<Ticket>& fields);

private:
    TicketKind m_kind = TicketKind::Orange;
    Ref<UiSprite> m_stand, m_thing;
    Ref<Node> m_stub;  // the words on it
    bool m_isTornOff = false;
};
