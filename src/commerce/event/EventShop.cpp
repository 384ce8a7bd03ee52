#include "commerce/event/EventShop.h"

#include "account/AuthMgr.h"
#include "commerce/gold/GoldShopDefinition.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "events/currency/EventCurrencyMgr.h"
#include "events/live/ZoEventManager.h"
#include "foundation/GlobalHelpers.h"
#include "text/TimeSpans.h"

void Component_NGUI_EventShop::Describe(Fields<Component_NGUI_EventShop>& fields) {
    using T = Component_NGUI_EventShop;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::EventCurrency>().Require("EventIcon", &T::m_eventIcon);
    fields.Require("TimeLeft", &T::m_timeLeft).Require("Goods", &T::m_goods);
}

void Component_NGUI_EventShop::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    definition->Persist = true;
    if (std::exchange(m_visit, definition) != definition) m_goods->Choose(ShopTag::Func);
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    if (!event) return;
    SetSprite(m_eventIcon, event->GetEventResourceIconSpriteName());
    if (event->IsDebugEvent())
        LogError(Format(
            "如果需要测试活动积分商店,请使用event/set_debug_event?uid={0}&eventId={1}&eventName={2}"
            "指令,设置后台调试活动信[如已设置,可忽略]",
            AuthMgr::Instance().GetGameAccount().GetPureGameId(), event->GetID(), event->GetLevelId()));
}

void Component_NGUI_EventShop::Update() {
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    if (!event) return;
    SetText(EventCurrency,
            GlobalHelpers::FormatWithCommas(EventCurrencyMgr::Instance().GetCurrency(*event)->Amount));
    SetText(m_timeLeft, TimeSpans::Format(double(std::max<int64_t>(event->GetTimeUntilEventEnds(), 0))));
}

std::vector<FrameData> Component_EventShopScrollView::QueryData() const {
    std::vector<FrameData> goods;
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    if (!event) return goods;
    for (const Ptr<GoldShopDefinition>& each : GoldShopDefinition::EventDefinitions()) {
        bool isSoldHere = each->LevelName.empty() || each->LevelName == event->GetLevelId();
        if (isSoldHere && each->CostCurrencyType != GoldShopCurrency::None && each->CanShowInShop())
            goods.emplace_back(each);
    }
    return goods;
}
