#include "ui/Ticket.h"

#include <utility>

#include "engine/core/Scene.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiAfterimage.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiLabel.h"
#include "loot/Currencies.h"
#include "ui/Silhouette.h"

void Ticket::Describe(Fields<Ticket>& fields) {
    fields.Add("kind", &Ticket::m_kind).Add<&Ticket::m_stand>().Add<&Ticket::m_thing>();
    fields.Add<&Ticket::m_stub>();
}

void Ticket::SetKind(TicketKind kind) {
    static constexpr const char* k_sheets[] = {"stationery/ticket_orange", "stationery/ticket_green",
                                               "stationery/ticket_plain",  "stationery/ticket_gold",
                                               "stationery/ticket_grey",   "stationery/ticket_torn",
                                               "stationery/ticket_plain"};
    constexpr Color k_ink{0.05f, 0.23f, 0.28f, 1};
    // The second tap of a double tap that opens it must not pay for the next one, or ask what it was.
    if (std::exchange(m_kind, kind) != kind) UiIntent::Renew(*GetNode());
    bool isGone = kind == TicketKind::Torn, isUnknown = kind == TicketKind::Grey;
    SetSprite(GetComponent<UiSprite>(),
              m_isTornOff && kind != TicketKind::Torn ? "stationery/ticket_bare" : k_sheets[size_t(kind)]);
    SetSprite(m_stand, isGone || isUnknown ? "stationery/stand_grey" : "stationery/stand");
    ShowKnown(m_thing, !isUnknown);
    if (m_thing) m_thing->SetGrey(isGone);

    bool isDear = kind == TicketKind::Dear;
    bool isInInk = isDear || kind == TicketKind::Plain || kind == TicketKind::Gold;
    Show(m_stub, !isGone && !m_isTornOff);
    if (!m_stub) return;
    for (const Ref<UiLabel>& label : m_stub->GetComponentsInChildren<UiLabel>(true)) {
        TextStyle style = label->Style();
        style.color = isDear ? Currencies::Color_CurrencyTextUnaffordable : isInInk ? k_ink : Color();
        style.effect = isInInk ? TextEffect::None : TextEffect::Shadow;
        label->SetStyle(style);
    }
}

void Ticket::TearOff() {
    constexpr float k_seconds = 0.35f, k_tear = 178;  // where the sheet tears, measured from its upper edge
    Ref<UiSprite> sheet = GetComponent<UiSprite>();
    if (m_isTornOff || !m_stub || !sheet->GetSprite()) return;
    // The stub's paper is part of the sheet.
    float height = sheet->GetSprite()->PixelSize().y, share = k_tear / height;
    Ref<UiPicture> paper = Node::Create("Paper", m_stub)->AddComponent<UiPicture>();
    paper->GetNode()->SetLayer(m_stub->Layer());
    paper->SetSprite(sheet->GetSprite());
    paper->SetArea({0, share, 1, 1 - share});
    paper->SetSize({sheet->Size().x, height - k_tear});
    paper->SetPivot({0.5f, 0});
    paper->GetNode()->SetLocalPosition({0, sheet->LocalRect().y - m_stub->LocalPosition().y});
    UiAfterimage::Leave(m_stub, {.seconds = k_seconds, .fall = 200, .degrees = -20, .isInFront = true});
    DestroyNow(paper->GetNode());

    m_isTornOff = true;
    SetKind(m_kind);
    Tweens::Start(ValueTween{.seconds = k_seconds, .onComplete = {this, [this] {
                                                                      m_isTornOff = false;
                                                                      SetKind(m_kind);
                                                                  }}});
}
