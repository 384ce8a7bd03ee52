#include "board/fog/PlusDragonPowerInfo.h"

#include "board/fog/Component_FogArea.h"
#include "board/fog/HomeMapUnlock.h"
#include "core/game/Game.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "foundation/GlobalHelpers.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "services/AnalyticsTypes.h"
#include "services/ReRir.h"
#include "ui/ToastMgr.h"
#include "ui/popups/ModalGenericDefinition.h"
#include "ui/popups/PopupManager.h"

namespace {
CurrencyID ResourceOf(const Goal& goal) {
    return goal.Data.ResourceType == 1 ? CurrencyID::Emblems : CurrencyID::Stone;
}

/// In a currency, or without one in the points of the level.
void Pay(CurrencyID currency, int price) {
    if (currency != CurrencyID::NONE)
        Currencies::Charge(currency, price, EnumEconSpendType::UNLOCK_FOG_PLUS);
    else
        Game::S().CurrentLevel->UpdatePointsCount(-price);
}

void Unlock(const Ref<Component_FogArea>& area, CurrencyID currency, int price) {
    // The player may have paid already, in another way.
    if (area->FogGoal()->PlusCompleted) return;
    if (!LandPrice::IsEnough(currency, price)) return LandPrice::TellTooDear();
    Pay(currency, price);
    PopupManager::RemoveFromQueue(HomeMapUnlock::k_prefabName);
    area->FogGoal()->PlusCompleted = true;
    area->Unfog();
}

/// The panel may be gone when the player answers; the area isn't.
void AskFor(const Ref<Component_FogArea>& area, CurrencyID currency, int price, const char* nameTerm) {
    LandPrice::AskToPay(currency, price, nameTerm, {area, [=] { Unlock(area, currency, price); }});
}
}  // namespace

bool LandPrice::IsEnough(CurrencyID currency, int price) {
    if (currency != CurrencyID::NONE) return Currencies::CanAfford(currency, price);
    const Shared<Level>& level = Game::S().CurrentLevel;
    return level && level->Points >= price;
}

void LandPrice::TellTooDear() {
    ToastMgr::Toast(Localization::Get("Script/ResourceNotEnough"));
}

void LandPrice::Show(const Ref<UiLabel>& amount, CurrencyID currency, int price) {
    std::string text = GlobalHelpers::FormatWithCommas(price);
    if (currency == CurrencyID::NONE)
        text += "\u00a0" + Localization::Get("Misc/CostScore");  // has no picture
    SetText(amount, text);
    if (Ref<UiButton> button = amount ? amount->GetComponentInParent<UiButton>() : nullptr)
        SetSprite(button->GetComponent<UiSprite>(),
                  IsEnough(currency, price) ? "interface/button_orange" : "interface/button_grey");
}

void LandPrice::AskToPay(CurrencyID currency, int price, const char* nameTerm, Callback<void()> onYes) {
    if (!IsEnough(currency, price)) return TellTooDear();
    auto question = ModalGeneric2ButtonDefinition::CreatePlain(
        Format(Localization::Get("Script/MapOpeningAdsCostTip"), GlobalHelpers::FormatWithCommas(price),
               Localization::Get(nameTerm)));
    question->ConfirmCallback = std::move(onYes);
    PopupManager::Show(question);
}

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
    LandPrice::Show(ResourceCost, ResourceOf(goal), goal.m_resourceCost);
    LandPrice::Show(ScoreCost, CurrencyID::NONE, goal.m_scoreCost);
    LandPrice::Show(PremiumCose, CurrencyID::Premium, goal.m_premiumCost);
}

/// A film lowers all prices. The panel closes for it, and comes back with them.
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
