// How Zozi's shop looks.
#include <algorithm>

#include "commerce/zozi/TimedShop.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "data/FCConsts.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "engine/ui/UiTouchBox.h"
#include "events/errands/DailyQuestManager.h"
#include "loot/Currencies.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "loot/views/LootInformation.h"
#include "objects/PrefabDB.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/Rarity.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/records/ShopRecords.h"
#include "text/ScriptLocalization.h"
#include "ui/Ticket.h"
#include "ui/ToggleDisabledToast.h"

namespace Texts = ScriptLocalization::Script;
using Item = Component_NGUI_TimedShopMenu_Scroll_Item;
using Menu = Component_NGUI_TimedShopMenu;

// ---- A ticket ----

void Item::Describe(Fields<Item>& fields) {
    fields.Add<&Item::m_button>().Add<&Item::m_drawnShopItemIcon>();
    fields.Add<&Item::m_drawnCurrencyIcon>().Add<&Item::m_itemName>();
    fields.Add<&Item::m_itemDesc>().Add<&Item::m_cost>().Add("Word", &Item::m_word);
    fields.Add("Price", &Item::m_price).Add<&Item::m_container_soldOut>();
    fields.Add("Ticks", &Item::m_ticks).Add<&Item::TickGameObjects>().Add<&Item::m_rays>();
    fields.Add("LootInfo", &Item::m_lootInfo).Handler<&Item::Event_Pressed>();
}

void Item::SetInfo(const TimedShopOffer& offer) {
    m_offer = offer;
    Ptr<SaveData_TimedShopEntry> saved = offer.Saved();
    m_isMysteryLocked = offer.IsMystery() && saved && saved->m_timesPurchased == 0;
    if (m_lootInfo)
        m_lootInfo->SetType(
            LootInfoType::ZOZI_MYSTERY_ITEM, offer.IsMystery(), +[] {
                return std::pair(ScriptLocalization::Dialogs::Smart_Timed_Shop_Zozi_Mystery_Item_Label(),
                                 LootInformation::GetZoziMysteryItemLootInfo());
            });
    // Only disabled while purchases are locked.
    if (offer.row->CurrencyType == CurrencyID::Premium)
        GetComponent<ToggleDisabledToast>()->Instead = +[] { Currencies::ShowNotEnoughPremiumCurrency(); };
    UpdateInfo();
}

Item::State Item::GetState() const {
    if (m_offer.IsMystery() && !Menu::IsMysteryItemUnlocked()) return State::Waiting;
    if (m_isMysteryLocked) return State::Closed;
    if (m_offer.IsSoldOut()) return State::SoldOut;
    return m_offer.GetCurrentCost() < 1 ? State::Free : State::Costs;
}

void Item::UpdateInfo() {
    State state = GetState();
    constexpr TicketKind k_kinds[] = {TicketKind::Grey, TicketKind::Green, TicketKind::Torn,
                                      TicketKind::Plain, TicketKind::Orange};
    m_button->SetKind(CanPay() ? k_kinds[size_t(state)] : TicketKind::Dear);
    GetComponent<UiTouchBox>()->SetEnabled(state != State::Waiting && state != State::SoldOut);
    ShowThing(state);
    ShowStub(state);
}

void Item::ShowThing(State state) {
    bool isWaiting = state == State::Waiting, isSoldOut = state == State::SoldOut;
    Show(m_container_soldOut, isSoldOut);
    if (isWaiting || state == State::Closed) {
        Show(m_rays, false);
        SetSprite(m_drawnShopItemIcon, "things/lost_parcel");
        SetText(m_itemName, ScriptLocalization::Dialogs::Smart_Timed_Shop_Zozi_Mystery_Item_Label());
        return SetText(m_itemDesc, isWaiting ? Localization::Get("Misc/TimedShop_MysteryWaits") : "");
    }
    const MatchObjectDefinition& kind = *m_offer.object;
    if (m_drawnShopItemIcon)
        m_drawnShopItemIcon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(kind.PrefabName));
    m_name.Show(m_itemName, kind);
    Show(m_rays, !isSoldOut && kind.Rarity && kind.Rarity->IsRare());
    std::string about =
        kind.HasVisibleLevel() ? Format(Texts::ObjectLevelLabel_WithNumber(), kind.VisibleLevel) + "\n" : "";
    if (!isSoldOut) about += Format(Texts::Smart_Timed_Shop_Quantity_Left(), m_offer.NumLeft());
    SetText(m_itemDesc, about);
}

bool Item::CanPay() const {
    return GetState() != State::Costs ||
           Currencies::CanAfford(m_offer.row->CurrencyType, m_offer.GetCurrentCost());
}

void Item::ShowStub(State state) {
    CurrencyID currency = m_offer.row->CurrencyType;
    // Players without enough gems are told where to get more.
    SetUsable(GetComponent<UiButton>(),
              CanPay() || (currency == CurrencyID::Premium && Game::CanMakePurchase()));
    Show(m_price, state == State::Costs);
    SetText(m_cost, Globals::FormatWithCommas(m_offer.GetCurrentCost()));
    SetSprite(m_drawnCurrencyIcon, Currencies::CurrencyIconSprite(currency));
    SetText(m_word, state == State::Closed ? Texts::TapToUnlock()
                    : state == State::Free ? Texts::FreeExclamation()
                                           : "");
    Show(m_ticks, state == State::Waiting);
    size_t tick = 0;
    for (const TimedShopOffer& offer : Menu::Offers())
        if (!offer.IsMystery() && tick < TickGameObjects.size())
            Show(TickGameObjects[tick++], offer.IsSoldOut());
}

void Item::Event_Pressed() {
    if (m_offer.IsSoldOut() || _purchaseInProgress) return;
    if (!std::exchange(m_isMysteryLocked, false)) return Buy().Forget();
    UpdateInfo();
}

Task<> Item::Buy() {
    auto tell = [offer = m_offer](const char* step) {
        ZoAnalyticsHelper::SendStoreFunnelEvent(FCConsts::STORE_TYPE__SHOP, step, offer.object, -1,
                                                "in_game");
    };
    tell(FCConsts::STORE_FUNNEL_EVENT_TYPE__ITEM_CLICKED);
    int cost = m_offer.GetCurrentCost();
    if (m_offer.row->CurrencyType == CurrencyID::Premium && cost > 0) {
        Ref<Item> self = this;
        _purchaseInProgress = true;
        auto answer = co_await PurchasePresets::AskForGems(m_offer.object, cost);
        if (!self) co_return;
        _purchaseInProgress = false;
        if (answer == PurchasePresets::Answer::TooDear)
            co_return tell(FCConsts::STORE_FUNNEL_EVENT_TYPE__FAIL);
        if (answer == PurchasePresets::Answer::No) co_return;
    }
    if (cost < 1 || Currencies::CanAfford(m_offer.row->CurrencyType, cost)) m_button->TearOff();
    tell(m_offer.TryBuy() ? FCConsts::STORE_FUNNEL_EVENT_TYPE__SUCCESS
                          : FCConsts::STORE_FUNNEL_EVENT_TYPE__FAIL);
}

// ---- The shop ----

void Menu::Describe(Fields<Menu>& fields) {
    fields.Require<&Menu::TimedShopMenu_Container>();
    fields.Require<&Menu::TimedShopMenu_Grid>();
    fields.Add<&Menu::ZoziCountdownText>();
}

void Menu::Awake() {
    Currencies::S().ShopPips.Add({this, &Menu::RefreshItems});
}
void Menu::Open() {
    TimedShopMenu_Container->Show(false);
    if (!NGUI_MenuItems.IsEmpty())
        RefreshItems();
    else
        NGUI_MenuItems = FillRows<Item>(TimedShopMenu_Grid, "NGUI_TimedShopMenu_Scroll_Item", Offers(),
                                        [](Item& item, const TimedShopOffer& offer) { item.SetInfo(offer); });
}
void Menu::HideTimedShopMenu() {
    if (Exists()) Instance()->TimedShopMenu_Container->HideWithParams(false);
}
void Menu::RefreshItems() {
    if (!TimedShopMenu_Container->IsShowing()) return;
    for (const Ref<Item>& item : NGUI_MenuItems) item->UpdateInfo();
}
void Menu::Update() {
    if (!TimedShopMenu_Container->IsShowing()) return;
    double remaining = DailyQuestManager::GetTimeRemaining();
    int left = std::max(int(remaining), 0);
    SetText(ZoziCountdownText,
            left > 0 ? Format(Texts::TimedShop_TimeLeft(), left / 3600, left / 60 % 60, left % 60)
                     : Format(Texts::TimedShop_SecondsLeft(), 0));
    // Once the player has begun an errand, Zozi stays until the camp is next entered.
    Show(ZoziCountdownText->GetNode()->Parent(), remaining > 0);
    // Players who wait here see the next things at once, unless they are being asked about one of these.
    if (left > 0 || PopupManager::First() || !DailyQuestManager::TryRenew()) return;
    MenuButtonPressed();
    UiIntent::RenewUnasked(*TimedShopMenu_Grid->GetNode(), PopupManager::k_secondsToNotice);
}
