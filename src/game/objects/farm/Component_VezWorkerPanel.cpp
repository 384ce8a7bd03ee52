#include "objects/farm/Component_VezWorkerPanel.h"

#include "ads/ReRir.h"
#include "core/game/GameSettings.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Monster.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"
#include "loot/Currencies.h"
#include "objects/PrefabDB.h"
#include "objects/farm/Component_ShowOrder.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/farm/VezWorkManager.h"
#include "objects/farm/WorkVezSelect.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "services/AnalyticsTypes.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"

namespace Texts = ScriptLocalization::Script;
using Panel = Component_VezWorkerPanel;

namespace {
/// Without an order, the work takes its full time.
void DrawOrder(SetFarmDefinition& farm) {
    const Component_VezWorkerBar& bar = *farm.Target->WorkBar;
    if (bar.QuestID.empty()) return LogError("工作 " + bar.Work().Id + "没有设置订单id");
    farm.Order = OrderDefinition::Find(bar.QuestID);
    if (!farm.Order) return LogError("工作 " + bar.Work().Id + "没有找到订单id的掉落组 " + bar.QuestID);
    farm.Goods = farm.Order->DrawGoods();
    if (farm.Goods.IsEmpty())
        LogError("订单 " + farm.Order->Id + "没有找到订单掉落组的定义 " + std::string(farm.Order->lootId));
}
}  // namespace

void Panel::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto farm = Farm();
    if (!farm || !farm->Target) throw InvalidOperation("there is no land to work on");
    const Component_VezWorkerBar& bar = *farm->Target->WorkBar;
    const WorkDefinition& work = bar.Work();
    if (!farm->Order) DrawOrder(*farm);
    S() = {farm->Goods, work.VezId};
    bool isIdle = bar.Status == WorkStatus::None;
    Show(Start_Panel, isIdle);
    Show(SpeedUp_Panel, !isIdle);
    Show(EffectOffSprite, !GameSettings::S().FarmEffect);
    int total = farm->Target->m_startingTaps;
    Show(ExplorerNumber, !farm->Target->Definition->InfiniteTaps);
    SetText(ExplorerNumber, Format("{0}/{1}", total - farm->Target->m_tapsLeft, std::max(total, 1)));
    SetSprite(Sp_Resource, Currencies::CurrencyIconSprite(work.Currency()));
    if (labelResources.Count() > 1) {
        SetText(labelResources[0], std::to_string(work.ResourceCost));
        SetText(labelResources[1], std::to_string(work.GemsCost));
    }
    ShowDragon();
    ShowGoods();
    isIdle ? ShowTime(work.WorkTime, 1) : ShowTime(bar.timeRemaining, bar.PercentElapsed());
}

/// The dragon that goes or works, or else the kind that is needed.
void Panel::ShowDragon() {
    auto farm = Farm();
    const Component_VezWorkerBar& bar = *farm->Target->WorkBar;
    Ptr<MatchObjectDefinition> kind =
        farm->Selected ? farm->Selected->Definition : MatchObjectDefinition::Find(bar.Work().VezId);
    Show(m_change, bar.Status == WorkStatus::None);
    Show(unknownVez, !kind);
    Show(vezHeader, bool(kind));
    Show(vezLv, bool(kind));
    SetText(vezCategory, farm->Selected ? farm->Selected->NameToShow()
                         : kind         ? kind->Name()
                                        : Texts::HomeExplore_20());
    if (!kind) return;
    bool isMissing =
        !farm->Selected && Monster::GetMonsterChainMaxLv(kind->m_locKey_Chain) < kind->ChainPosition;
    SetText(vezLv, Format(isMissing ? Texts::HomeExplore_26() : Texts::HomeExplore_25(), kind->ItemLevel));
    vezHeader->SetSprite(PrefabDB::GetSpriteFromSpriteReference(kind->PrefabName));
}

void Panel::ShowGoods() {
    Component_OrderItem::Fill(orders, Farm()->Goods);
    int more = Farm()->Goods.Count() - orders.Count();
    Show(m_more, more > 0);
    SetText(m_moreCount, "+" + std::to_string(more));
}
void Panel::ShowOrder() {
    auto farm = Farm();
    if (farm && farm->Order && !IsClosing())
        PopupManager::Show(Make<ShowOrderDefinition>(farm->Target, farm->Order->Id, farm->Goods));
}

namespace {
/// Whether there will be time left after the film.
bool IsWorthAFilm(const Component_VezWorkerBar& bar) {
    return bar.CanSpeedUp() && bar.timeRemaining > ReRir::k_longest;
}
}  // namespace

void Panel::ShowTime(double seconds, float share) {
    SetText(Cooldown_label, TimeSpans::Format(seconds));
    SetValue(Cooldown_Slider, share);
}
void Panel::Update() {
    auto farm = Farm();
    if (!farm || IsClosing() || !SpeedUp_Panel->IsActiveSelf()) return;
    Ref<Component_VezWorkerBar> bar = farm->Target ? farm->Target->WorkBar : nullptr;
    if (!bar || bar->Status != WorkStatus::Working) return CloseButtonPressed();
    ShowTime(bar->timeRemaining, bar->PercentElapsed());
    Show(m_film, IsWorthAFilm(*bar));
}

void Panel::OnEffectToggle() {
    bool& isOn = GameSettings::S().FarmEffect;
    isOn = !isOn;
    Show(EffectOffSprite, !isOn);
    ZoSaveLoad::SavePlayerData();
}

// ---- Starting work ----

namespace {
/// It may have woken up by itself while the player was deciding.
void WakeUp(Ref<DrawnObject> land, const MonsterInfo& sleeper, int cost) {
    Ref<DrawnObject> home = DrawnObject::Here().GuidMap[sleeper.HouseID];
    Ref<Monster> dragon =
        home && home->m_homeComponent ? home->m_homeComponent->ForceWakeUpDragon(sleeper.Guid) : nullptr;
    if (dragon && cost > 0) Currencies::Charge(CurrencyID::Premium, cost, EnumEconSpendType::WAKE_UP);
    auto worker =
        dragon ? dragon->CreateMonsterInfo() : Monster::GetWorkMonsterByVezName(land->WorkBar->Work().VezId);
    if (worker) VezWorkManager::StartWork(land, *worker).Forget();
}

Task<> AskToWake(Shared<SetFarmDefinition> farm, MonsterInfo sleeper) {
    constexpr int cost = Panel::k_wakeCost;
    auto answer =
        co_await PopupManager::ShowAsyncThird(ModalDialogDefinition::Create("ModalDialogConfirmWakeExplore"));
    if (!answer) co_return LogInfo("关闭");
    if (*answer) LogInfo("使用金叶");
    if (*answer && !Currencies::CanAfford(CurrencyID::Premium, cost)) {
        LogInfo("货币不足!");
        co_return Currencies::ShowNotEnoughPremiumCurrency();
    }
    if (!*answer) {
        auto isRewarded =
            co_await ReRir::ShowRewardVideoWithPopupNew(Texts::WatchAdsWakeUpVez(), "WakeExplore");
        if (!isRewarded.value_or(false)) co_return;
    }
    PopupManager::RemoveCurrentOrFromQueue(farm);
    if (farm->Target && farm->Target->CanFarming() && farm->Target->WorkBar->Status == WorkStatus::None)
        WakeUp(farm->Target, sleeper, *answer ? cost : 0);
}
}  // namespace

void Panel::ChooseDragon() {
    auto farm = Farm();
    if (!farm || IsClosing() || !farm->Target || farm->Target->WorkBar->Status != WorkStatus::None) return;
    auto choice = Make<WorkVezSelectDefinition>(farm);
    choice->Monsters.empty() ? StartWork() : PopupManager::Show(choice);
}

void Panel::StartWork() {
    auto farm = Farm();
    if (!farm || IsClosing() || !farm->Target || !farm->Target->CanFarming()) return;
    if (farm->CheckSelected()) {
        CloseButtonPressed();
        return VezWorkManager::StartWork(farm->Target, *farm->Selected).Forget();
    }
    ShowDragon();
    if (farm->Selected) return;
    if (auto sleeper = Monster::GetSleptMonsterInfo(farm->Target->WorkBar->Work().VezId))
        AskToWake(farm, *sleeper).Forget();
    else
        ToastMgr::Toast(Texts::HomeExplore_10());
}

// ---- Ending it sooner ----

namespace {
Task<> PayFor(Shared<SetFarmDefinition> farm, CurrencyID currency, int cost) {
    auto isPaid =
        co_await VezWorkManager::CompleteWorkWithResources(farm->Target, currency, cost, farm->Order);
    if (!isPaid) co_return;
    if (*isPaid) {
        farm->PaidAt = Time::SeenClock();
    } else if (currency == CurrencyID::Premium) {
        PopupManager::RemoveCurrentOrFromQueue(farm);
        Currencies::ShowNotEnoughPremiumCurrency();
    } else {
        ToastMgr::Toast(Texts::ResourceNotEnough());
    }
}
}  // namespace

void Panel::Pay(CurrencyID currency, int cost) {
    constexpr double k_pause = 2;  // seconds between payments, as a guard against double taps
    auto farm = Farm();
    if (!farm || !farm->Order || IsClosing() || Time::SeenClock() - farm->PaidAt < k_pause) return;
    LogInfo("点击使用资源完成工作订单!" + farm->Target->WorkBar->Work().Id);
    PayFor(farm, currency, cost).Forget();
}
void Panel::CompleteWithGem() {
    const WorkDefinition& work = Farm()->Target->WorkBar->Work();
    Pay(work.Currency(), work.ResourceCost);
}
void Panel::CompleteWithGolden() {
    Pay(CurrencyID::Premium, Farm()->Target->WorkBar->Work().GemsCost);
}

void Panel::CompleteWithOrder() {
    auto farm = Farm();
    if (farm && !IsClosing()) HandOver(farm, farm->Target, farm->Goods).Forget();
}

void Panel::WatchVideo() {
    constexpr int k_bySeconds = 1;
    Ref<DrawnObject> land = Farm()->Target;
    ReRir::ShowRewardVideoWithPopup(
        Localization::Get("Ads/Ads_Tips_6"), "VezWorkerOrder",
        {land,
         [=] {
             Component_VezWorkerBar& bar = *land->WorkBar;
             if (!bar.CanSpeedUp()) return;
             bar.Event_SpeedUpWork(k_bySeconds, float(bar.Work().DrawFilmSeconds(bar.timeRemaining)));
         }},
        {.isOfUse = {land, [=] { return IsWorthAFilm(*land->WorkBar); }}});
}

void Panel::Describe(Fields<Component_VezWorkerPanel>& fields) {
    using T = Panel;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::orders>().Require<&T::vezHeader>();
    fields.Require<&T::vezCategory>().Require<&T::vezLv>();
    fields.Require<&T::unknownVez>().Require<&T::Start_Panel>();
    fields.Require<&T::SpeedUp_Panel>().Require<&T::labelResources>();
    fields.Require<&T::Cooldown_Slider>().Require<&T::Cooldown_label>();
    fields.Require<&T::Sp_Resource>().Require<&T::ExplorerNumber>();
    fields.Require<&T::EffectOffSprite>().Add("Change", &T::m_change);
    fields.Add("Film", &T::m_film);
    fields.Add("More", &T::m_more).Add("MoreCount", &T::m_moreCount);
    fields.Handler<&T::ChooseDragon>().Handler<&T::ShowOrder>();
    fields.Handler<&T::StartWork>().Handler<&T::CompleteWithGem>();
    fields.Handler<&T::CompleteWithGolden>().Handler<&T::WatchVideo>();
    fields.Handler<&T::CompleteWithOrder>().Handler<&T::OnEffectToggle>();
}
