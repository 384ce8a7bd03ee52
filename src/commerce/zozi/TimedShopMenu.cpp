// How Zozi's shop looks.
#include "assets/PrefabDB.h"
#include "commerce/ModalConfirmPurchaseDefinition.h"
#include "commerce/zozi/TimedShop.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Text.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "events/errands/DailyQuestManager.h"
#include "loot/Currencies.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/records/ShopRecords.h"
#include "services/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "ui/Ticket.h"
#include "ui/popups/Component_NGUI_UITransition.h"
#include "ui/popups/PopupManager.h"

namespace Texts = ScriptLocalization::Script;
using Item = Component_NGUI_TimedShopMenu_Scroll_Item;
using Menu = Component_NGUI_TimedShopMenu;

// ---- A ticket ----

void Item::Describe(Fields<Item>& fields) {
    fields.Add("m_button", &Item::m_button).Add("m_drawnShopItemIcon", &Item::m_drawnShopItemIcon);
    fields.Add("m_drawnCurrencyIcon", &Item::m_drawnCurrencyIcon).Add("m_itemName", &Item::m_itemName);
    fields.Add("m_itemDesc", &Item::m_itemDesc).Add("m_cost", &Item::m_cost).Add("Word", &Item::m_word);
    fields.Add("Price", &Item::m_price).Add("m_container_soldOut", &Item::m_container_soldOut);
    fields.Add("Ticks", &Item::m_ticks).Add("TickGameObjects", &Item::TickGameObjects);
    fields.Handler("Event_Pressed", &Item::Event_Pressed);
}

namespace {
void ShowObject(const Ref<UiSprite>& picture, std::string_view prefabName) {
    if (picture) picture->SetSprite(PrefabDB::GetSpriteFromSpriteReference(prefabName));
}
}  // namespace

void Item::SetInfo(const TimedShopOffer& offer) {
    m_offer = offer;
    Ptr<SaveData_TimedShopEntry> saved = offer.Saved();
    m_isMysteryLocked = offer.IsMystery() && saved && saved->m_timesPurchased == 0;
    UpdateInfo();
}

void Item::UpdateInfo() {
    bool isWaiting = m_offer.IsMystery() && !Menu::IsMysteryItemUnlocked(),
         isOpen = !isWaiting && !m_isMysteryLocked, isSoldOut = m_offer.IsSoldOut();
    int cost = m_offer.GetCurrentCost();
    CurrencyID currency = m_offer.row->CurrencyType;
    // Who lacks gems is told where there are more.
    bool canTry = currency == CurrencyID::Premium ? Game::CanMakePurchase()
                                                  : cost < 1 || Currencies::CanAfford(currency, cost);
    m_button->SetKind(isWaiting           ? TicketKind::Grey
                      : m_isMysteryLocked ? TicketKind::Green
                      : isSoldOut         ? TicketKind::Torn
                      : cost < 1          ? TicketKind::Plain
                      : canTry            ? TicketKind::Orange
                                          : TicketKind::Grey);
    SetUsable(GetComponent<UiButton>(), !isWaiting && (m_isMysteryLocked || (canTry && !isSoldOut)));
    const MatchObjectDefinition& kind = *m_offer.object;
    std::string level =
        kind.HasVisibleLevel() ? Format("{0} {1}\n", Texts::ObjectLevelLabel(), kind.VisibleLevel) : "";
    if (isOpen)
        ShowObject(m_drawnShopItemIcon, kind.PrefabName);
    else
        SetSprite(m_drawnShopItemIcon, "things/lost_parcel");
    SetText(m_itemName,
            isOpen ? kind.Name() : ScriptLocalization::Dialogs::Smart_Timed_Shop_Zozi_Mystery_Item_Label());
    SetText(m_itemDesc, isWaiting ? Localization::Get("Misc/TimedShop_MysteryWaits")
                        : !isOpen ? ""
                        : isSoldOut
                            ? level
                            : level + Format(Texts::Smart_Timed_Shop_Quantity_Left(), m_offer.NumLeft()));
    bool hasPrice = isOpen && !isSoldOut && cost > 0;
    Show(m_price, hasPrice);
    SetText(m_cost, Globals::FormatWithCommas(cost));
    ShowObject(m_drawnCurrencyIcon, Currencies::CurrencyIconPrefab(currency));
    SetText(m_word, isWaiting || hasPrice || isSoldOut ? ""
                    : isOpen                           ? Texts::FreeExclamation()
                                                       : Texts::TapToUnlock());
    Show(m_container_soldOut, isOpen && isSoldOut);
    Show(m_ticks, isWaiting);
    size_t tick = 0;
    for (const TimedShopOffer& offer : Menu::Offers())
        if (!offer.IsMystery() && tick < TickGameObjects.size())
            Show(TickGameObjects[tick++], offer.IsSoldOut());
}

void Item::Event_Pressed() {
    if (m_offer.IsSoldOut() || _purchaseInProgress) return;
    if (std::exchange(m_isMysteryLocked, false)) return UpdateInfo();
    Buy().Forget();
}

Task<> Item::Buy() {
    auto tell = [offer = m_offer](const char* step) {
        ZoAnalyticsHelper::SendStoreFunnelEvent("shop", step, offer.object, -1, "in_game");
    };
    tell("itemClicked");
    int cost = m_offer.GetCurrentCost();
    if (m_offer.row->CurrencyType == CurrencyID::Premium && cost > 0) {
        if (!Currencies::CanAfford(CurrencyID::Premium, cost)) {
            Currencies::ShowNotEnoughPremiumCurrency(true);
            co_return tell("fail");
        }
        std::string body = Replaced(Texts::Dialog_ConfirmPurchase_Body(), "{NAME}", m_offer.object->Name());
        auto question = Make<ModalConfirmPurchaseDefinition>(Texts::Dialog_ConfirmPurchase_Header(), body,
                                                             CurrencyID::Premium, cost);
        question->FocalObject = m_offer.object->PrefabName;
        question->ShowRaysForFocalObject = true;
        _purchaseInProgress = true;
        Ref<Item> self = this;
        bool isConfirmed = co_await PopupManager::ShowAsync(PurchasePresets::PurchaseConfirmation(question));
        if (!self) co_return;
        _purchaseInProgress = false;
        if (!isConfirmed) co_return;
    }
    if (!m_offer.TryBuy()) co_return tell("fail");
    tell("success");
    Menu::Instance()->RefreshItems();
}

// ---- The shop ----

void Menu::Describe(Fields<Menu>& fields) {
    fields.Require("TimedShopMenu_Container", &Menu::TimedShopMenu_Container);
    fields.Require("TimedShopMenu_Grid", &Menu::TimedShopMenu_Grid);
    fields.Add("ZoziCountdownText", &Menu::ZoziCountdownText);
}

void Menu::Open() {
    if (!NGUI_MenuItems.IsEmpty())
        RefreshItems();
    else
        NGUI_MenuItems = FillRows<Item>(TimedShopMenu_Grid, "NGUI_TimedShopMenu_Scroll_Item", Offers(),
                                        [](Item& item, const TimedShopOffer& offer) { item.SetInfo(offer); });
    TimedShopMenu_Container->Show(false);
}
void Menu::HideTimedShopMenu() {
    if (Exists()) Instance()->TimedShopMenu_Container->HideWithParams(false);
}
void Menu::RefreshItems() {
    for (const Ref<Item>& item : NGUI_MenuItems) item->UpdateInfo();
}
void Menu::Update() {
    if (TimedShopMenu_Container->IsShowing())
        SetText(ZoziCountdownText, TimeSpans::Format(DailyQuestManager::GetTimeRemaining()));
}
