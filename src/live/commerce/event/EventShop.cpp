#include "commerce/event/EventShop.h"

#include "account/AuthMgr.h"
#include "commerce/gold/GoldShopDefinition.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiToggle.h"
#include "events/currency/EventCurrencyMgr.h"
#include "events/live/ZoEventManager.h"
#include "foundation/GlobalHelpers.h"
#include "text/TimeSpans.h"

void Component_NGUI_EventShop::Describe(Fields<Component_NGUI_EventShop>& fields) {
    using T = Component_NGUI_EventShop;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::EventCurrency>().Require("EventIcon", &T::m_eventIcon);
    fields.Require("TimeLeft", &T::m_timeLeft).Require("Pages", &T::m_pages).Require("Tabs", &T::m_tabs);
    fields.Handler<&T::OnToggle>();
}
void Component_NGUI_EventShop::Page::Describe(Fields<Page>& fields) {
    fields.Add("Toggle", &Page::toggle).Add("Goods", &Page::goods);
}

void Component_NGUI_EventShop::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    definition->Persist = true;
    if (std::exchange(m_visit, definition) != definition) OfferPages();
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    if (!event) return;
    SetSprite(m_eventIcon, event->GetEventResourceIconSpriteName());
    if (event->IsDebugEvent())
        LogError(Format(
            "如果需要测试活动积分商店,请使用event/set_debug_event?uid={0}&eventId={1}&eventName={2}"
            "指令,设置后台调试活动信[如已设置,可忽略]",
            AuthMgr::Instance().GetGameAccount().GetPureGameId(), event->GetID(), event->GetLevelId()));
}

void Component_NGUI_EventShop::OfferPages() {
    int offered = 0;
    for (const Page& page : m_pages) {
        bool hasGoods = !page.goods->QueryData().empty();
        Show(page.toggle, hasGoods);
        SetChosen(page.toggle, hasGoods && offered++ == 0);
        page.goods->Choose(ShopTag::Func);
    }
    if (offered == 0) SetChosen(m_pages.front().toggle, true);  // it says that there are no goods
    Show(m_tabs, offered > 1);
    OnToggle(true);
}
void Component_NGUI_EventShop::OnToggle(bool isOn) {
    if (!isOn) return;
    for (const Page& page : m_pages) Show(page.goods, page.toggle->IsChosen());
}

void Component_NGUI_EventShop::Update() {
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    if (!event) return;
    SetText(EventCurrency,
            GlobalHelpers::FormatWithCommas(EventCurrencyMgr::Instance().GetCurrency(*event)->Amount));
    SetText(m_timeLeft, TimeSpans::Format(double(std::max<int64_t>(event->GetTimeUntilEventEnds(), 0))));
}

// ---- Its pages ----

void GoldShopFilter::Describe(Fields<GoldShopFilter>& fields) {
    using T = GoldShopFilter;
    fields.Add<&T::EventItem>().Add<&T::GoldItem>().Add<&T::BonusItem>();
}
bool GoldShopFilter::Filter(const GoldShopDefinition& goods) const {
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    if (!goods.LevelName.empty() && !(event && goods.LevelName == event->GetLevelId())) return false;
    switch (goods.CostCurrencyType) {
        case GoldShopCurrency::Gold:
        case GoldShopCurrency::Gem:
        case GoldShopCurrency::Stone: return GoldItem;
        case GoldShopCurrency::Silver:
        case GoldShopCurrency::Copper: return BonusItem;
        case GoldShopCurrency::EventBonus: return EventItem;
        default: return false;
    }
}

std::vector<FrameData> Component_EventShopScrollView::QueryData() const {
    std::vector<FrameData> goods;
    for (const Ptr<GoldShopDefinition>& each : GoldShopDefinition::EventDefinitions())
        if (GetComponent<GoldShopFilter>()->Filter(*each) && each->CanShowInShop()) goods.emplace_back(each);
    return goods;
}
