#include "commerce/gold/MonthCardFrame.h"

#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/gold/BundleItemView.h"
#include "commerce/gold/CurrencyAmounts.h"
#include "commerce/gold/DailyPassConfirm.h"
#include "commerce/gold/MonthCardMgr.h"
#include "core/events/GameEvents.h"
#include "core/services/ZoServices.h"
#include "engine/core/Scene.h"
#include "engine/templates/Template.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "foundation/ITimerService.h"
#include "objects/PrefabDB.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"

using Frame = Component_MonthCardFrame;
namespace Texts = ScriptLocalization::Script;

void Frame::Describe(Fields<Frame>& fields) {
    fields.Require<&Frame::Title>().Require("Amounts", &Frame::m_amounts);
    fields.Add<&Frame::m_mainIcon>().Add<&Frame::Cost>();
    fields.Add<&Frame::LeftDays>().Add<&Frame::NextTime>();
    fields.Add<&Frame::ExtraRewards>().Add<&Frame::PriceContainer>();
    fields.Add<&Frame::WaitingForRecieve>();
    fields.Add<&Frame::AlreadyRecieved>();
    fields.Handler<&Frame::OnBuy>().Handler<&Frame::OnCollect>();
}

void Frame::SetInfo(Ptr<PremiumCurrencyPackDefinition> pack) {
    _packDefinition = pack;
    if (m_mainIcon) m_mainIcon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(pack->IconPrefab));
    SetText(Title, pack->Name());
    m_amounts->Show(CurrencyAmount::Of(*pack));
    BundleItemView::ShowAll(ExtraRewards, pack->BundleItems);
    SetText(Cost, pack->LocalizedCost);
    Update();
}

/// A new day may begin while the player is watching.
void Frame::Update() {
    if (!_packDefinition) return;
    const DailyPass* card = MonthCardMgr::Ins().Find(_packDefinition->CindleID);
    bool isWaiting = card && card->HasGemsToCollectToday();
    Show(PriceContainer, !card);
    Show(WaitingForRecieve, isWaiting);
    Show(AlreadyRecieved, card && !isWaiting && card->DaysLeftToCollect > 0);  // the time until the next gift
    SetText(LeftDays, card ? Format(Texts::Time_Day(), card->DaysLeftToCollect) : "");
    DateTime now = ZoServices::GetTimerService().UtcNow();
    SetText(NextTime, TimeSpans::Format(now.Date().AddDays(1).SecondsSince(now)));
}

void Frame::OnBuy() {
    Component_NGUI_ModalDailyPassConfirm::ShowForSubscription(_packDefinition);
}
void Frame::OnCollect() {
    MonthCardMgr::ShowMonthCardInfo(false).Forget();
}

// ---- All of them ----

void RechargeComponent::Describe(Fields<RechargeComponent>& fields) {
    fields.Require<&RechargeComponent::MonthCardGrid>();
}
void RechargeComponent::Awake() {
    GameEventSoldOutChanged::Listen(
        {this, &RechargeComponent::InitMonthCards});  // also after a change of language
}
void RechargeComponent::InitMonthCards() {
    if (MonthCardFrames.IsEmpty()) {
        for (const Ptr<PremiumCurrencyPackDefinition>& pack :
             PremiumCurrencyPackDefinition::GetAllNewMonthCard())
            if (Ref<Node> made = AddChild(MonthCardGrid->GetNode(), FindTemplate(pack->FramePrefabId()))) {
                MonthCardFrames.Add(made->GetComponent<Frame>());
                MonthCardFrames.Last()->SetInfo(pack);
            }
        return MonthCardGrid->Reposition();
    }
    for (const Ref<Frame>& frame : MonthCardFrames) frame->SetInfo(frame->GetPackDefinition());
}
