#include "commerce/gold/RechargeFrame.h"

#include "commerce/gold/BundleItemView.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "objects/PrefabDB.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "ui/Ticket.h"

using Frame = RechargeFrame_Component;

void Frame::Describe(Fields<Frame>& fields) {
    fields.Require<&Frame::m_ticket>();
    fields.Require<&Frame::m_mainIcon>().Require<&Frame::Title>();
    fields.Add<&Frame::ItemDescription>().Add<&Frame::m_mainIconNum>();
    fields.Add("Amounts", &Frame::m_amounts).Add("Bundle", &Frame::m_bundle).Add<&Frame::m_limit>();
    fields.Add("Price", &Frame::m_price).Add<&Frame::m_cost>().Add<&Frame::PriceIcon>();
    fields.Require("Word", &Frame::m_word).Add<&Frame::SoldOut_Icon>();
    fields.Add<&Frame::DiscountContainer>().Add<&Frame::Value_Stamp>();
    fields.Add<&Frame::DoubleContainer>().Add<&Frame::Double_Leaf_Label>();
    fields.Add<&Frame::FirstSilver>().Add<&Frame::FirstSilverLabel>();
    fields.Handler<&Frame::Event_Pressed>();
}

namespace {
void ShowNumber(const Ref<Node>& badge, const Ref<UiLabel>& label, const char* pattern, int number) {
    Show(badge, number > 0);
    SetText(label, Format(pattern, number));
}
}  // namespace

void Frame::SetInfo(FrameData data) {
    m_packDefinition = std::move(data);
    const FrameData& shown = *m_packDefinition;
    m_mainIcon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(shown.MainIcon));
    SetText(m_mainIconNum, shown.NumberOfItems > 1 ? "x" + std::to_string(shown.NumberOfItems) : "");
    SetText(Title, shown.Name);
    SetText(ItemDescription, shown.About);
    if (m_amounts) m_amounts->Show(shown.Gives);
    BundleItemView::ShowAll(m_bundle, shown.BundleItems);
    ShowNumber(DiscountContainer, Value_Stamp, "-{0}%", shown.ValueStamp);
    UpdateInfo();
}

void Frame::UpdateInfo() {
    const FrameData& data = *m_packDefinition;
    m_shownWait = data.SecondsToWait();
    m_canPay = data.CanPay();
    bool isGone = data.HasReachedLimit(), isWaiting = !isGone && m_shownWait > 0;
    bool isForMoney = data.CostIcon.empty();
    m_ticket->SetKind(isGone       ? TicketKind::Torn
                      : isWaiting  ? TicketKind::Grey
                      : isForMoney ? TicketKind::Green
                      : m_canPay   ? TicketKind::Orange
                                   : TicketKind::Dear);
    SetColor(m_mainIcon, Color());  // grey means undiscovered, so undo it
    ShowNumber(DoubleContainer, Double_Leaf_Label, "+{0}", data.FirstDouble());
    ShowNumber(FirstSilver, FirstSilverLabel, "+{0}", data.FirstSilver());
    Show(SoldOut_Icon, isGone || isWaiting);
    Show(m_price, !isGone && !isWaiting && !isForMoney);
    SetText(m_cost, data.Cost);
    SetSprite(PriceIcon, data.CostIcon);
    SetText(m_word, isWaiting               ? TimeSpans::Format(double(m_shownWait))
                    : isForMoney && !isGone ? data.Cost
                                            : "");
    SetText(m_limit,
            data.LimitCnt > 0 && !isGone
                ? Format(ScriptLocalization::Script::Smart_Timed_Shop_Quantity_Left(), data.NumLeft())
                : "");
    SetEnabled(isWaiting || !m_canPay);
}
void Frame::Update() {
    if (m_packDefinition &&
        (m_packDefinition->SecondsToWait() != m_shownWait || m_packDefinition->CanPay() != m_canPay))
        UpdateInfo();
}

void Frame::Event_Pressed() {
    if (!m_packDefinition->IsSoldOut()) m_packDefinition->TryMakePurchase();
}
