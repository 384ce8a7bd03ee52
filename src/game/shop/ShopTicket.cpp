#include "shop/ShopTicket.h"

#include "board/camera/CameraManager.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "data/FCConsts.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "fx/FloatingText.h"
#include "fx/motion/Tween.h"
#include "level/LevelDataManager.h"
#include "loot/Currencies.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "objects/PrefabDB.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/Rarity.h"
#include "popups/ToastMgr.h"
#include "reports/Track.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "services/AnalyticsTypes.h"
#include "shop/PurchaseHistoryManager.h"
#include "shop/ShopPage.h"
#include "shop/ShopRow.h"
#include "shop/ShopSaveManager.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "ui/Ticket.h"
#include "ui/ToggleDisabledToast.h"

namespace Texts = ScriptLocalization::Script;

void ShopTicket::Describe(Fields<ShopTicket>& fields) {
    using T = ShopTicket;
    fields.Require<&T::m_button>().Add<&T::m_ticket>();
    fields.Add<&T::m_drawnShopItemIcon>();
    fields.Add<&T::m_drawnCurrencyIcon>();
    fields.Add<&T::m_itemName>().Add<&T::m_itemLevel>();
    fields.Add<&T::m_itemDesc>();
    fields.Add<&T::m_price>().Add<&T::m_cost>().Add<&T::m_unlockText>().Add<&T::m_rays>();
    fields.Handler<&T::Event_Pressed>();
}

bool ShopTicket::IsInShop() const {
    return bool(GetComponentInParent<ShopPage>());
}

void ShopTicket::SetInfo(Ptr<const ShopRow> row) {
    m_row = row;
    if (m_drawnShopItemIcon) {
        m_drawnShopItemIcon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(row->PrefabName));
        float scale = row->IconScaleFactor.value_or(1);
        m_drawnShopItemIcon->GetNode()->SetLocalScale({scale, scale, 1});
    }
    const MatchObjectDefinition& kind = *row->ObjectDef;
    // In the dragon book, the card's paper shows the rarity.
    m_ticket ? m_name.Show(m_itemName, kind) : SetText(m_itemName, kind.Name());
    std::string more = kind.Text2();  // mentions room in the wallet
    std::string level = kind.GetVisibleLevelText();
    SetText(m_itemLevel, level + (level.empty() || more.empty() ? "" : " · ") + more);
    SetText(m_itemDesc, kind.DescriptionShort_Base());
    // Goods for gems are only disabled while purchases are locked, whatever the player has.
    if (auto why = GetComponent<ToggleDisabledToast>()) {
        why->Instead = {};
        if (row->CurrencyType == CurrencyID::Premium)
            why->Instead = +[] { Currencies::ShowNotEnoughPremiumCurrency(); };
    }
    UpdateInfo();
}

void ShopTicket::UpdateInfo() {
    CurrentCost = m_row->GetCurrentCost();
    bool isReady = m_row->ReadyToUnlock(), isLocked = m_row->Locked();
    bool canPay = Currencies::CanAfford(m_row->CurrencyType, CurrentCost);
    if (m_ticket)
        m_ticket->SetKind(isLocked  ? TicketKind::Grey
                          : isReady ? TicketKind::Green
                          : canPay  ? TicketKind::Orange
                                    : TicketKind::Dear);
    Show(m_price, !isReady);
    Show(m_rays, m_row->Unlocked() && m_row->ObjectDef->Rarity && m_row->ObjectDef->Rarity->IsRare());
    SetText(m_unlockText, isReady ? Texts::TapToUnlock() : "");
    if (isLocked) {
        SetSprite(m_drawnCurrencyIcon, "awards/icon_star_full");
        SetText(m_cost, Format("{0}/{1}", LevelDataManager::TotalStarsEarned(), m_row->StarsToUnlock));
    } else {
        SetSprite(m_drawnCurrencyIcon, Currencies::CurrencyIconSprite(m_row->CurrencyType));
        SetText(m_cost, Globals::FormatWithCommas(CurrentCost));
    }
    // Players without enough gems are told how to get some. A locked ticket shows its state already.
    bool isPremium = m_row->CurrencyType == CurrencyID::Premium && Game::CanMakePurchase();
    SetUsable(m_button, isReady || (isLocked ? bool(m_ticket) : isPremium || canPay));
    if (!m_ticket)
        SetColor(m_cost, isLocked || canPay ? Color() : Currencies::Color_CurrencyTextUnaffordable);
}

void ShopTicket::Event_Pressed() {
    if (m_row->Locked() || _purchaseInProgress) return;
    if (m_row->ReadyToUnlock())
        Unlock();
    else
        Buy().Forget();
}

void ShopTicket::Unlock() {
    // The second tap of a double tap that unlocks it must not buy it.
    UiIntent::Renew(*m_button->GetNode());
    AudioManager::Play("SFX_Unlock");
    AudioManager::Play(CheerForUnlocked());
    ShopSaveManager::NewUnlockActivated(m_row->SaveID);
    UpdateInfo();
    Globals::CreateParticlesOverUI("ParticleRoot_ChestUnlock", m_itemName, GetNode());
    Currencies::UpdateShopPips();
    ZoSaveLoad::SavePlayerData();
}

Task<> ShopTicket::Buy() {
    Ref<ShopTicket> self = this;
    int cost = CurrentCost;  // the price that the player agreed to
    auto tell = [&](const char* step) {
        ZoAnalyticsHelper::SendStoreFunnelEvent(StoreType(), step, m_row->ObjectDef, -1, "in_game");
    };
    tell(FCConsts::STORE_FUNNEL_EVENT_TYPE__ITEM_CLICKED);
    if (m_row->CurrencyType == CurrencyID::Premium) {
        _purchaseInProgress = true;
        auto answer = co_await PurchasePresets::AskForGems(m_row->ObjectDef, cost);
        if (!self) co_return;
        _purchaseInProgress = false;
        if (answer == PurchasePresets::Answer::TooDear)
            co_return tell(FCConsts::STORE_FUNNEL_EVENT_TYPE__FAIL);
        if (answer == PurchasePresets::Answer::No) co_return;
    }
    if (!TryPay(cost)) co_return tell(FCConsts::STORE_FUNNEL_EVENT_TYPE__FAIL);
    tell(FCConsts::STORE_FUNNEL_EVENT_TYPE__SUCCESS);
    // The shop and the dragon book cover the board, so a text confirms it.
    if (IsInShop()) {
        ToastMgr::Toast(Format(Texts::BuyItemSuccess(), m_row->ObjectDef->Name()));
        GetComponentInParent<ShopPage>()->Refresh();
    } else if (m_row->CurrencyType == CurrencyID::Premium) {
        ToastMgr::Toast(Texts::PurchaseSuccessful());
    }
}

bool ShopTicket::TryPay(int cost) {
    if (!Currencies::CanAfford(m_row->CurrencyType, cost)) return false;
    Ref<DrawnObject> bought = Deliver();
    if (!bought) return false;
    if (m_ticket) m_ticket->TearOff();
    Currencies::Charge(m_row->CurrencyType, cost, EnumEconSpendType::BUY_ITEM,
                       {.definition = m_row->ObjectDef});
    PurchaseHistoryManager::IncPurchaseCount(m_row->ObjectDef->Name());
    Track::Tell("PurchasedStoreOrBuildItem", m_row->ObjectDef->PrefabName, cost,
                EnumText(m_row->CurrencyType));
    ZoSaveLoad::SavePlayerData();
    FloatingText::CreateInfoText(TextForBought(), InfoTextColorID::Green, bought,
                                 TextAppearLocationID::Right);
    AudioManager::Play("SFX_BuyFromShop");
    if (m_drawnShopItemIcon) Tween::PunchScale(m_drawnShopItemIcon->GetNode(), "Punch Item", 0.6f, 0.2f);
    if (Ref<CameraManager> camera = CameraManager::Instance()) camera->SetFollowTarget(bought, true);
    return true;
}
