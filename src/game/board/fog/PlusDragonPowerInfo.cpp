#include "board/fog/PlusDragonPowerInfo.h"

#include "ads/ReRir.h"
#include "board/fog/Component_FogArea.h"
#include "board/fog/HomeMapUnlock.h"
#include "core/game/Game.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "loot/PriceButton.h"
#include "popups/PopupManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "services/AnalyticsTypes.h"

namespace {
CurrencyID ResourceOf(const Goal& goal) {
    return goal.Data.ResourceType == 1 ? CurrencyID::Emblems : CurrencyID::Stone;
}

/// Pays in a currency, or in points of the level if there is none.
void Pay(CurrencyID currency, int price) {
    if (currency != CurrencyID::NONE)
        Currencies::Charge(currency, price, EnumEconSpendType::UNLOCK_FOG_PLUS);
    else
        Game::S().CurrentLevel->UpdatePointsCount(-price);
}

void Unlock(const Ref<Component_FogArea>& area, CurrencyID currency, int price) {
    // The player may already have paid in another way.
    if (area->FogGoal()->PlusCompleted) return;
    if (!PriceButton::CanPay(currency, price)) return PriceButton::TellTooDear(currency);
    Pay(currency, price);
    PopupManager::RemoveFromQueue(HomeMapUnlock::k_prefabName);
    area->FogGoal()->PlusCompleted = true;
    ZoSaveLoad::SavePlayerData();  // together with the board, whose fog no longer has a price
    area->Unfog();
}

/// The panel may be gone when the player answers, but the area won't be.
void AskFor(const Ref<Component_FogArea>& area, CurrencyID currency, int price, const char* nameTerm) {
    PriceButton::AskToPay(currency, price, nameTerm, {area, [=] { Unlock(area, currency, price); }});
}
}  // namespace

void PlusDragonPowerInfo::Describe(Fields<PlusDragonPowerInfo>& fields) {
    using P = PlusDragonPowerInfo;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&P::ResourceCost>()
        .Require<&P::ScoreCost>()
        .Require<&P::PremiumCose>()
        .Add<&P::ResourceCostLabel>()
        .Add<&P::ScoreCostLabel>()
        .Add<&P::PremiumCoseLabel>()
        .Add<&P::ResourceSprite>();
    fields.Handler<&P::WatchVideo>();
    fields.Handler<&P::UnlockByResource>().Handler<&P::UnlockByScore>().Handler<&P::UnlockByPremium>();
}

void PlusDragonPowerInfo::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto unlock = definition.As<HomeMapUnlock>();
    if (!unlock || !unlock->FogArea) return;
    _fogArea = unlock->FogArea;
    const Goal& goal = *_fogArea->FogGoal();
    std::string caption = Format(Localization::Get("Script/TakeEventItemCost"), "");
    for (const Ref<UiLabel>& label : {ResourceCostLabel, ScoreCostLabel, PremiumCoseLabel})
        SetText(label, caption);
    UpdateInfo();
    SetSprite(ResourceSprite, Currencies::CurrencyIconSprite(ResourceOf(goal)));
}

void PlusDragonPowerInfo::UpdateInfo() {
    const Goal& goal = *_fogArea->FogGoal();
    PriceButton::Show(ResourceCost, ResourceOf(goal), goal.m_resourceCost);
    PriceButton::Show(ScoreCost, CurrencyID::NONE, goal.m_scoreCost);
    PriceButton::Show(PremiumCose, CurrencyID::Premium, goal.m_premiumCost);
}

/// A film lowers all prices. The panel closes for it, and reopens with the new ones.
void PlusDragonPowerInfo::WatchVideo() {
    ReRir::ShowRewardVideoWithPopup(Localization::Get("Ads/Ads_Tips_7"), "UnlockPlusDragonPowerMap",
                                    {_fogArea,
                                     [area = _fogArea, panel = Ref<PlusDragonPowerInfo>(this)] {
                                         area->FogGoal()->ReduceCost();
                                         if (panel && panel->m_definition) return panel->UpdateInfo();
                                         PopupManager::Show(Make<HomeMapUnlock>(area),
                                                            PopupAdditionMode::ENQUEUE);
                                     }},
                                    {.modalName = HomeMapUnlock::k_prefabName});
}

void PlusDragonPowerInfo::UnlockByResource() {
    const Goal& goal = *_fogArea->FogGoal();
    CurrencyID currency = ResourceOf(goal);
    AskFor(_fogArea, currency, goal.m_resourceCost,
           currency == CurrencyID::Stone ? "Script/Currency_StoneBricks" : "Script/Currency_Coins_Plural");
}
void PlusDragonPowerInfo::UnlockByScore() {
    AskFor(_fogArea, CurrencyID::NONE, _fogArea->FogGoal()->m_scoreCost, "Misc/CostScore");
}
void PlusDragonPowerInfo::UnlockByPremium() {
    AskFor(_fogArea, CurrencyID::Premium, _fogArea->FogGoal()->m_premiumCost, "Obj/Name/Premium_1_Root");
}
