#include "ui/Ticket.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "loot/Currencies.h"

void Ticket::Describe(Fields<Ticket>& fields) {
    fields.Add("kind", &Ticket::m_kind).Add<&Ticket::m_stand>().Add<&Ticket::m_thing>();
    fields.Add<&Ticket::m_stub>();
}

void Ticket::SetKind(TicketKind kind) {
    static constexpr const char* k_sheets[] = {"stationery/ticket_orange", "stationery/ticket_green",
                                               "stationery/ticket_plain",  "stationery/ticket_gold",
                                               "stationery/ticket_grey",   "stationery/ticket_torn",
                                               "stationery/ticket_plain"};
    constexpr Color k_ink{0.05f, 0.23f, 0.28f, 1}, k_silhouette{0, 0, 0, 0.5f};
    m_kind = kind;
    bool isGone = kind == TicketKind::Torn, isUnknown = kind == TicketKind::Grey;
    SetSprite(GetComponent<UiSprite>(), k_sheets[size_t(kind)]);
    SetSprite(m_stand, isGone || isUnknown ? "stationery/stand_grey" : "stationery/stand");
    SetColor(m_thing, isUnknown ? k_silhouette : Color());
    if (m_thing) m_thing->SetGrey(isGone);

    bool isDear = kind == TicketKind::Dear;
    bool isInInk = isDear || kind == TicketKind::Plain || kind == TicketKind::Gold;
    Show(m_stub, !isGone);
    if (!m_stub) return;
    for (const Ref<UiLabel>& label : m_stub->GetComponentsInChildren<UiLabel>(true)) {
        TextStyle style = label->Style();
        style.color = isDear ? Currencies::Color_CurrencyTextUnaffordable : isInInk ? k_ink : Color();
        style.effect = isInInk ? TextEffect::None : TextEffect::Shadow;
        label->SetStyle(style);
    }
}
