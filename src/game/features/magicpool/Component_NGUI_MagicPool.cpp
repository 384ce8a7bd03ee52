#include "features/magicpool/Component_NGUI_MagicPool.h"

#include <algorithm>
#include <cmath>

#include "ads/ReRir.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/LiveCalls.h"
#include "core/game/TableValues.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"
#include "engine/ui/UiToggle.h"
#include "loot/Currencies.h"
#include "objects/merge/DrawnObject.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "ui/Ticket.h"
#include "ui/ToggleDisabledToast.h"

namespace Texts = ScriptLocalization::Script;
using Def = MagicPool_ModalDef;

namespace {
constexpr const char* k_icons[] = {"icons/icon_harvest", "icons/icon_clock", "tools/icon_frame",
                                   "icons/icon_egg_storage", "icons/icon_orb_machine"};

MagicPoolMgr& Pool() {
    return MagicPoolMgr::Instance();
}
void Open(Def::Reason reason, int feature = 0, int time = 0) {
    PopupManager::Show(Make<Def>(reason, feature, time), PopupAdditionMode::REPLACE);
}
/// Shows the pool again once the server has answered, unless the player has moved on to something else.
/// Whatever was under the pool, such as the bubble machine, is shown in the meantime, and is still there
/// afterwards.
Task<> ComeBackAfter(Task<> answer, Def::Reason reason = Def::Charge, int feature = 0, int time = 0) {
    int scene = Game::S().SceneChangedTime;
    Shared<ModalDialogDefinition> below = PopupManager::First();
    co_await answer;
    if (Game::S().SceneChangedTime == scene && PopupManager::First() == below)
        PopupManager::Show(Make<Def>(reason, feature, time));
}
Task<bool> Ask(std::string body) {
    co_return co_await PopupManager::ShowAsync(ModalGeneric2ButtonDefinition::CreatePlain(std::move(body)),
                                               PopupAdditionMode::REPLACE);
}
std::string TitleOf(const std::string& feature) {
    Ptr<const MagicAction> action = MagicPoolDefinition::FindAction(feature);
    return action ? Localization::Get(action->DesTitle) : "";
}
std::string WhyClosed(const MagicAction& action) {
    if (Pool().IsFunctionOpened(action.IdByte())) return "";
    return action.ReasonClosed(DrawnObject::GetCampDragonPower(false));
}
}  // namespace

void Component_NGUI_MagicPool::OpenByCharge() {
    Open(Def::Charge);
}

// ---- What it shows ----

void Component_NGUI_MagicPool::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto pool = definition.As<Def>();
    auto reason = pool ? pool->OpenDialogReason : Def::Plain;
    for (int i = 0; i < Features.Count(); ++i) {
        Ptr<const MagicAction> action = MagicPoolDefinition::FindAction(std::to_string(i + 1));
        Show(Features[i], bool(action));
        if (!action || Pool().IsActive(action->Id)) continue;
        std::string reason = WhyClosed(*action);
        Features[i]->SetEnabled(reason.empty());
        Features[i]->GetComponent<ToggleDisabledToast>()->ToastString = reason;
        for (const auto& sprite : Features[i]->GetComponentsInChildren<UiSprite>(true))
            sprite->SetGrey(!reason.empty());
    }
    // Shows active magic first, unless the player came to fill the pool.
    if (Pool().IsMagicEnabled() && reason != Def::Charge)
        ShowFeature(std::atoi(Pool().GetActiveId().c_str()), 0);
    else if (reason == Def::OnFeature)
        ShowFeature(pool->Feature, pool->Time);
    else
        ShowFeature(0, 0);
}

void Component_NGUI_MagicPool::Start() {
    for (int i = 0; i < Features.Count(); ++i)
        Features[i]->Changed.Add({this, [this, i](bool isOn) {
                                      if (isOn && m_feature != i + 1) ShowFeature(i + 1, 0);
                                  }});
    GameEventMagicPoolChanged::Listen({this, [this] { Fresh(); }});
    GameEventPremium::Listen({this, [this](Ptr<PremiumCurrencyPackDefinition>) { Fresh(); }});
    Pool().Query().Forget();
}

void Component_NGUI_MagicPool::OnTapChargeBar() {
    if (ChargeBarToggle->IsChosen() && m_feature != 0) ShowFeature(0, 0);
}

void Component_NGUI_MagicPool::ShowFeature(int feature, int timeIndex) {
    m_action = MagicPoolDefinition::FindAction(std::to_string(feature));
    m_feature = m_action ? feature : 0;
    currentTimeIndex = IsRunning() ? Pool().GetActiveTimeTier() - 1 : timeIndex;
    SetChosen(ChargeBarToggle, m_feature == 0);
    for (int i = 0; i < Features.Count(); ++i) SetChosen(Features[i], m_feature == i + 1);
    Fresh();
}

void Component_NGUI_MagicPool::Fresh() {
    const MagicPoolMgr& pool = Pool();
    int minutes = pool.GetRemindSecond() / 60, limit = int(pool.Max() / 60);
    SetText(progressLabel, Format("{0}/{1}", minutes, limit));
    SetValue(progress, limit > 0 ? std::min(float(minutes) / float(limit), 1.f) : 0);
    Show(ChargeContainer, !m_action);
    Show(ActionContainer, bool(m_action));
    Show(Btn_Upgrade, !m_action && !pool.IsMagicPoolMax());
    if (!m_action) return ShowRefill();

    SetText(DesTitle, Localization::Get(m_action->DesTitle));
    SetText(DesInfo, Localization::Get(m_action->DesInfo));
    SetSprite(FeatureIcon, k_icons[std::clamp(m_feature, 1, 5) - 1]);
    bool isRunning = IsRunning();
    std::string reason = isRunning ? "" : WhyClosed(*m_action);  // also set if the camp has lost power since
    Show(ActionEnabledContainer, reason.empty());
    Show(ActionDisabledContainer, !reason.empty());
    SetText(DisabledInfo, reason);
    Show(Btn_ON, !isRunning);
    Show(Btn_OFF, isRunning);
    SetColor(Btn_ON->GetComponent<UiWidget>(),
             IsIn(pool.CurrentSceneEnum(), m_action->StartScene) ? Color(1, 1, 1) : Color(0.5f, 0.5f, 0.5f));
    SetColor(Btn_OFF->GetComponent<UiWidget>(),
             IsIn(pool.CurrentSceneEnum(), m_action->StopScene) ? Color(1, 1, 1) : Color(0.5f, 0.5f, 0.5f));
    Show(ControllerContainer, !isRunning);
    Show(InOperationContainer, isRunning);
    SetText(MinTime, Format(Texts::MP_Min(), m_action->ShortestSeconds() / 60));
    SetText(MaxTime, Format(Texts::MP_Max(), m_action->LongestSeconds() / 60));
    TimeSlider->SetSteps(LastIndex() + 1);
    ShowTime();
}

void Component_NGUI_MagicPool::Update() {
    if (!m_action) ShowRefill();
}
/// A free refill is only given once in a while.
void Component_NGUI_MagicPool::ShowRefill() {
    double wait = LiveCalls::Get().SecondsToPoolRefill();
    m_refill->SetKind(wait > 0 ? TicketKind::Grey : TicketKind::Green);
    SetText(m_refillWait, wait > 0 ? TimeSpans::Format(wait) : Texts::FreeExclamation());
}

bool Component_NGUI_MagicPool::IsRunning() const {
    return m_action && Pool().IsActive(m_action->Id);
}
int Component_NGUI_MagicPool::LastIndex() const {
    return (m_action->LongestSeconds() - m_action->ShortestSeconds()) / 60 / ActionStep;
}
int Component_NGUI_MagicPool::Minutes() const {
    return m_action->ShortestSeconds() / 60 + currentTimeIndex * ActionStep;
}

// ---- How long ----

void Component_NGUI_MagicPool::ShowTime() {
    SetText(SelectedTime, Format(Texts::MP_Charged(), Minutes()));
    SetUsable(Btn_Time_Down, currentTimeIndex > 0);
    SetUsable(Btn_Time_Up, currentTimeIndex < LastIndex());
    m_isMovedByCode = true;
    TimeSlider->SetValue(LastIndex() > 0 ? float(currentTimeIndex) / float(LastIndex()) : 0);
    m_isMovedByCode = false;
}
void Component_NGUI_MagicPool::ChangeTime(int steps) {
    if (!m_action) return;
    if (IsRunning()) return ToastMgr::Toast(Texts::MP_ActionCantChange());
    currentTimeIndex = std::clamp(currentTimeIndex + steps, 0, LastIndex());
    ShowTime();
}
void Component_NGUI_MagicPool::OnSliderChanged() {
    if (m_isMovedByCode || !m_action) return;
    currentTimeIndex = int(std::nearbyint(TimeSlider->Value() * float(LastIndex())));
    ShowTime();
}

// ---- Magic ----

void Component_NGUI_MagicPool::StartAction() {
    if (!m_action) return;
    if (!IsIn(Pool().CurrentSceneEnum(), m_action->StartScene))
        return ToastMgr::Toast(Texts::MP_ActionCantStart());
    if (Pool().IsMagicEnabled()) return ToastMgr::Toast(Texts::MP_Tips_Switch());
    if (Pool().GetRemindSecond() / 60 < Minutes()) return ToastMgr::Toast(Texts::MP_No_Energy());
    AskToStart().Forget();
}
Task<> Component_NGUI_MagicPool::AskToStart() {
    int feature = m_feature, index = currentTimeIndex;  // a new popup replaces this one
    if (!co_await Ask(Format(Texts::MP_Tips_Start(), Minutes(), TitleOf(m_action->Id))))
        co_return Open(Def::OnFeature, feature, index);
    co_await ComeBackAfter(Pool().StartActionByServer(std::to_string(feature), index + 1), Def::OnFeature,
                           feature, index);
}

void Component_NGUI_MagicPool::StopAction() {
    if (!m_action) return;
    if (!IsIn(Pool().CurrentSceneEnum(), m_action->StopScene))
        return ToastMgr::Toast(Texts::MP_ActionCantStop());
    AskToStop().Forget();
}
Task<> Component_NGUI_MagicPool::AskToStop() {
    int feature = m_feature;
    if (!co_await Ask(Texts::MP_Tips_Stop())) co_return Open(Def::OnFeature, feature);
    co_await ComeBackAfter(Pool().StopActionByServer(), Def::OnFeature, feature);
}

// ---- Filling it ----

bool Component_NGUI_MagicPool::CanAddEnergy() {
    return !Pool().IsFull();
}
bool Component_NGUI_MagicPool::IsFull() const {
    if (CanAddEnergy()) return false;
    ToastMgr::Toast(Texts::MP_Full());
    return true;
}

void Component_NGUI_MagicPool::OnAds() {
    if (IsFull()) return;
    ReRir::ShowRewardVideoWithPopup(
        Texts::MP_Ads_Confirm(), "MP_RechargeByAds",
        {&Pool(), [] { Pool().WatchAds().Forget(); }},  // by then the popup is open again
        {.closeCallback = {&Pool(), &OpenByCharge}, .mode = PopupAdditionMode::REPLACE});
}

void Component_NGUI_MagicPool::OnSilverCharge() {
    if (!IsFull()) AskForSilver().Forget();
}
Task<> Component_NGUI_MagicPool::AskForSilver() {
    if (!co_await PopupManager::ShowAsync(ModalDialogDefinition::Create("BuyConfirm_SilverLeaf"),
                                          PopupAdditionMode::REPLACE))
        co_return OpenByCharge();
    co_await ComeBackAfter(Pool().ChargeBySilver());
}

void Component_NGUI_MagicPool::OnFillAll() {
    if (LiveCalls::Get().SecondsToPoolRefill() <= 0 && !IsFull()) LiveCalls::Get().BuyPoolRefill();
}

void Component_NGUI_MagicPool::OnBuy() {
    if (Pool().IsMagicPoolMax()) return;
    if (Pool().CostsGems())
        AskToUpgrade().Forget();
    else
        LiveCalls::Get().BuyPoolUpgrade();
}
Task<> Component_NGUI_MagicPool::AskToUpgrade() {
    int cost = int(Pool().Cost());
    if (!co_await Ask(Format(Texts::MP_GoldenLeaves(), cost))) co_return OpenByCharge();
    if (!Currencies::CanAfford(CurrencyID::Premium, cost))
        co_return Currencies::ShowNotEnoughPremiumCurrency();
    co_await ComeBackAfter(Pool().UpgradeByGoldLeaves(cost));
}

void Component_NGUI_MagicPool::Describe(Fields<Component_NGUI_MagicPool>& fields) {
    using T = Component_NGUI_MagicPool;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::progressLabel>().Require<&T::progress>();
    fields.Require<&T::ChargeBarToggle>().Require<&T::Features>();
    fields.Require<&T::FeatureIcon>().Require<&T::DesTitle>();
    fields.Require<&T::DesInfo>().Require<&T::DisabledInfo>();
    fields.Require<&T::MinTime>().Require<&T::MaxTime>();
    fields.Require<&T::SelectedTime>().Require<&T::TimeSlider>();
    fields.Require("Refill", &T::m_refill).Require("RefillWait", &T::m_refillWait);
    fields.Require<&T::ChargeContainer>().Require<&T::ActionContainer>();
    fields.Require<&T::ActionEnabledContainer>();
    fields.Require<&T::ActionDisabledContainer>();
    fields.Require<&T::ControllerContainer>();
    fields.Require<&T::InOperationContainer>().Require<&T::Btn_Upgrade>();
    fields.Require<&T::Btn_ON>().Require<&T::Btn_OFF>();
    fields.Require<&T::Btn_Time_Up>().Require<&T::Btn_Time_Down>();
    fields.Handler<&T::OnTapChargeBar>().Handler<&T::StartAction>();
    fields.Handler<&T::StopAction>().Handler<&T::OnUpperTime>();
    fields.Handler<&T::OnDownTime>().Handler<&T::OnSliderChanged>();
    fields.Handler<&T::OnBuy>().Handler<&T::OnFillAll>();
    fields.Handler<&T::OnAds>().Handler<&T::OnSilverCharge>();
}

// ---- On the HUD ----

void Component_HUD_MagicPoolBtn::Start() {
    GameEventMagicPoolChanged::Listen({this, [this] { Refresh(); }});
    GameEventRemoteTimeUpdate::Listen({this, [this] { Refresh(); }});
    GameEventSceneChanged::Listen({this, [this](EnumScene) { Refresh(); }});
    GameEventDragonPowerChanged::Listen({this, [this](int, int) { Refresh(); }});
    Refresh();
}

void Component_HUD_MagicPoolBtn::Refresh() {
    const MagicPoolMgr& pool = Pool();
    Show(Main, pool.IsOpened() && IsIn(pool.CurrentSceneEnum(), TableValues::Get().MagicPoolValidScene));
    Ptr<const MagicAction> action = MagicPoolDefinition::FindAction(pool.GetActiveId());
    Show(CoolDownGO, bool(action));
    if (!action) return;
    SetSprite(ActionIcon, k_icons[std::clamp(std::atoi(action->Id.c_str()), 1, 5) - 1]);
    SetAlpha(CoolDownGO->GetComponent<UiWidget>(), pool.WorksHere(*action) ? 1 : 0.6f);
}

void Component_HUD_MagicPoolBtn::Update() {
    if (!Pool().IsMagicEnabled()) return;
    int64_t left = Pool().GetActiveRemindTime();
    if (left < 0) return Ask().Forget();
    SetText(CoolDown, TimeSpans::Format(double(left)));
    // There is little room, so it shows a single number: magic lasts two hours at most.
    bool isShort = left < 60;
    GameEventMagicPoolCoolDownChanged::Fire(
        ToText(isShort ? left : (left + 59) / 60) +
        Localization::Get(isShort ? "Script/Time_Abbreviation_Seconds" : "Script/Time_Abbreviation_Minutes"));
}
/// The time is up: only the server knows what is next.
Task<> Component_HUD_MagicPoolBtn::Ask() {
    constexpr double k_patience = 3;  // seconds between requests
    if (std::exchange(checkFinish, true)) co_return;
    co_await Pool().Query();
    co_await Delay(k_patience, Ref<Object>(this));
    checkFinish = false;
}

Shared<ModalDialogDefinition> Component_HUD_MagicPoolBtn::TellEnd() {
    if (!Pool().NeedNotify()) return {};
    auto note = ModalGeneric2ButtonDefinition::CreatePlain(
        Format(Texts::MP_Tips_Finish(), TitleOf(Pool().LastActionId())));
    Pool().NotifyComplete();
    return note;
}

/// The clock is in levels, too, but the pool only opens in the camp.
void Component_HUD_MagicPoolBtn::Open() {
    auto popup = Make<Def>();
    if (popup->Check()) return PopupManager::Show(popup);
    bool worksHere = Pool().WorksHere(Pool().GetActiveId());
    ToastMgr::Toast(worksHere ? Texts::MP_ActionCantStop() : Texts::MP_ActionCantStart());
}

void Component_HUD_MagicPoolBtn::Describe(Fields<Component_HUD_MagicPoolBtn>& fields) {
    using T = Component_HUD_MagicPoolBtn;
    fields.Require<&T::Main>().Require<&T::CoolDownGO>();
    fields.Require<&T::ActionIcon>().Require<&T::CoolDown>();
    fields.Handler<&T::Open>();
}

void Component_MPActionCoolDown::Awake() {
    std::string text = CoolDownI2Key.empty() ? "" : Localization::Get(CoolDownI2Key);
    GameEventMagicPoolCoolDownChanged::Listen(
        {this, [label = CoolDown, plate = m_plate, pattern = text.empty() ? "{0}" : text](std::string left) {
             Show(plate, true);
             SetText(label, Format(pattern, left));
         }});
}
void Component_MPActionCoolDown::Describe(Fields<Component_MPActionCoolDown>& fields) {
    using T = Component_MPActionCoolDown;
    fields.Require<&T::CoolDown>().Add("Plate", &T::m_plate).Add<&T::CoolDownI2Key>();
}
