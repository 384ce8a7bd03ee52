#include "commerce/gold/GoldShopPage.h"

#include <algorithm>
#include <functional>
#include <set>

#include "commerce/gold/GoldShopDefinition.h"
#include "commerce/gold/RechargeFrame.h"
#include "commerce/limit/LimitShopMgr.h"
#include "core/events/GameEvents.h"
#include "core/game/GameSettings.h"
#include "engine/core/Scene.h"
#include "engine/templates/Template.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiToggle.h"

using Page = Component_GoldShopScrollView;

void Page::Choice::Describe(Fields<Choice>& fields) {
    fields.Add("Toggle", &Choice::toggle).Add("Tag", &Choice::tag);
}
void Page::Describe(Fields<Page>& fields) {
    fields.Require<&Page::Grid>().Require("ScrollView", &Page::m_scrollView);
    fields.Require<&Page::Toggles>().Add("WhenEmpty", &Page::m_whenEmpty);
    fields.Handler<&Page::OnChoice>();
}

void Page::Awake() {
    GameEventPremium::Listen({this, [this](auto) { Refresh(); }});
    GameEventGoldShopDefinition::Listen({this, [this](auto) { Refresh(); }});
    GameEventItemDiscovered::Listen({this, [this](auto) { Refresh(); }});
    GameEvent_SteamFunctionUnlocked::Listen({this, &Page::Refresh});
    GameEventSoldOutChanged::Listen({this, &Page::BuildAnew});  // also after a change of language
    LimitShopMgr::Instance().Start.Subscribe({this, [this](bool) { Refresh(); }});
}
void Page::OnEnable() {
    Refresh();
}
void Page::Choose(ShopTag kind) {
    for (const Choice& choice : Toggles) SetChosen(choice.toggle, choice.tag == kind);
    Refresh();
    m_scrollView->ResetPosition();
}
void Page::OnChoice(bool isOn) {
    if (!isOn) return;
    Refresh();
    m_scrollView->ResetPosition();
}
void Page::BuildAnew() {
    m_shown.clear();
    Refresh();
}

void Page::Refresh() {
    if (!IsOn()) return;
    std::vector<FrameData> goods = QueryData();
    if (!GameSettings::S().ShowSoldOutItemInShop) std::erase_if(goods, std::mem_fn(&FrameData::IsSoldOut));

    std::set<ShopTag> kinds;
    for (const FrameData& each : goods) kinds.insert(each.Tag);
    ShopTag tag = ShopTag::Func;
    for (const Choice& choice : Toggles)
        if (choice.toggle->IsChosen() && kinds.contains(choice.tag)) tag = choice.tag;
    for (const Choice& choice : Toggles) {
        SetChosen(choice.toggle, choice.tag == tag);
        Show(choice.toggle, kinds.size() > 1 && (choice.tag == ShopTag::Func || kinds.contains(choice.tag)));
    }
    bool isAll = tag == ShopTag::Func;
    if (!isAll) std::erase_if(goods, [&](const FrameData& each) { return each.Tag != tag; });
    std::ranges::stable_sort(goods, {}, [&](const FrameData& each) {
        return std::tuple(each.IsSoldOut(), isAll ? 0 : each.SortTag, each.SortMain);
    });
    Show(m_whenEmpty, goods.empty());

    std::vector<std::string> ids;
    for (const FrameData& each : goods) ids.push_back(each.SaveID);
    if (ids == m_shown) {
        for (const Ref<RechargeFrame_Component>& ticket : Items) ticket->UpdateInfo();
        return;
    }
    bool isSameKind = std::exchange(m_kind, tag) == tag && !m_shown.empty();
    m_shown = std::move(ids);
    for (const Ref<RechargeFrame_Component>& ticket : Items) Destroy(ticket->GetNode());
    Items.Clear();
    for (FrameData& each : goods) {
        Ref<Node> made = AddChild(Grid->GetNode(), FindTemplate(each.FramePrefabId));
        if (!made) continue;  // already reported
        Items.Add(made->GetComponent<RechargeFrame_Component>());
        Items.Last()->SetInfo(std::move(each));
    }
    Grid->Reposition();
    // Players who keep buying must not get the next thing when this one has sold out.
    if (isSameKind) UiIntent::RenewUnasked(*Grid->GetNode(), 0);
}

std::vector<FrameData> Component_RechargeScrollView::QueryData() const {
    std::vector<FrameData> goods;
    for (const Ptr<PremiumCurrencyPackDefinition>& pack : PremiumCurrencyPackDefinition::Definitions()) {
        if (pack->_ShopTag == ShopTag::Func || pack->IsMonthCard()) continue;
        if (pack->_ShopTag == ShopTag::YouZhi && !LimitShopMgr::Instance().HasShop(pack->CindleID)) continue;
        if (pack->Condition.empty() || pack->CheckCondition()) goods.emplace_back(pack);
    }
    return goods;
}
std::vector<FrameData> Component_ShopScrollView::QueryData() const {
    std::vector<FrameData> goods;
    for (const Ptr<GoldShopDefinition>& each : GoldShopDefinition::Definitions())
        if (each->CanShowInShop()) goods.emplace_back(each);
    return goods;
}
