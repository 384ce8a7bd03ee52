#include "events/features/EventCharger.h"

#include "core/game/Game.h"
#include "core/game/TableValues.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "events/currency/EventCurrencyMgr.h"
#include "events/features/UIFeatureSteamPunk.h"
#include "events/live/ZoEventManager.h"
#include "fx/FloatingText.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "loot/PriceButton.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/Component_PopupBtn.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "rewards/InTime.h"
#include "save/store/IPersistencyService.h"
#include "server/client/ErrorMessage.h"
#include "server/client/EventChargerOrder.h"
#include "server/client/Fen_Server.h"
#include "server/client/Outcome.h"
#include "server/client/ShopRecords.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr const char* k_notEnoughPoints = "E2";

void TakeOver(const ServerBalances& balances) {
    Currencies::SetCurrencyAmount(CurrencyID::Steam, balances.Steam);
    Currencies::SetCurrencyAmount(CurrencyID::EggStorage, balances.EggStorage);
    Currencies::SetCurrencyAmount(CurrencyID::Orbs, balances.Orbs);
}

/// Shows them one by one, where the charger was.
Task<> ShowGains(SteamPointDefinition gains, Vector2 place, int itemLevel) {
    constexpr double k_pause = 0.2;
    CancelToken leaving = Game::S().CurrentLevel->GetLevelEndCancellationTokenSource();
    for (auto [currency, amount] :
         {std::pair(CurrencyID::Steam, gains.SteamPoint), std::pair(CurrencyID::EggStorage, gains.EggPoint),
          std::pair(CurrencyID::Orbs, gains.OrbPoint)}) {
        co_await Delay(k_pause, leaving);
        FloatingText::CreateCurrencyFloatingText("+" + std::to_string(amount), currency, place, itemLevel);
    }
}
}  // namespace

Task<EventChargerMgr::Result> EventChargerMgr::Charge(uint64_t guid, int route) {
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    if (!event) {  // the event ended while the player was in its level
        ToastMgr::Toast(Texts::Event_Event_Over_Popup_Desc());
        co_return {};
    }
    auto outcome = co_await InTime(
        Fen_Server::GetInstance().EventChargerBuy({.UID = guid,
                                                   .OrderId = "Charger_" + std::to_string(guid),
                                                   .LevelName = event->GetLevelId(),
                                                   .EventID = event->GetID(),
                                                   .Route = route,
                                                   .Stamp = event->StartTimeStamp()}));
    // Without a connection, the call itself soon ends with this error.
    if (!outcome || (outcome->error && outcome->error->ErrorCode == "timeout")) {
        ToastMgr::Toast(Texts::Server_TimeOut());
        co_return {};
    }
    auto& [answer, error] = *outcome;
    if (error) {
        if (error->ErrorCode == k_notEnoughPoints) ToastMgr::Toast(Texts::InsufficientEventPoints());
        if (error->Currency) TakeOver(*error->Currency);
        if (error->EventCurrencyData) EventCurrencyMgr::Instance().UpdateData(*error->EventCurrencyData);
        co_return {};
    }
    EventCurrencyMgr::Instance().UpdateData(answer->EventCurrencyData);
    TakeOver(answer->Currency);
    co_return {.answered = true, .alreadyCharged = !answer->Result};
}

// ---- The dialog ----

void Component_NGUI_EventCharger::Describe(Fields<Component_NGUI_EventCharger>& fields) {
    using T = Component_NGUI_EventCharger;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Add<&T::Cost>().Add<&T::SteamPoint>();
    fields.Add<&T::OrbPoint>().Add<&T::EggPoint>();
    fields.Add("OwnedSteam", &T::m_ownedSteam).Add("OwnedOrbs", &T::m_ownedOrbs);
    fields.Add("OwnedEggs", &T::m_ownedEggs).Require("Tutorial", &T::m_tutorial);
    fields.Handler<&T::EventCharger>();
}

void Component_NGUI_EventCharger::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto feature = UI_FeatureController::Find<UIFeatureSteamPunk>(UIFeatureSteamPunk::k_name);
    if (!feature || !feature->GetConfig()) return LogError("未找到SteamPunk的配置文件");
    m_router = feature->GetConfig()->SteamPointDef;
    Ptr<KnownEventCurrency> points = EventCurrencyMgr::Instance().GetCurrentCurrency();
    PriceButton::Show(Cost, m_router->Cost, !points || points->Amount >= m_router->Cost);
    SetText(SteamPoint, "+" + std::to_string(m_router->SteamPoint));
    SetText(OrbPoint, "+" + std::to_string(m_router->OrbPoint));
    SetText(EggPoint, "+" + std::to_string(m_router->EggPoint));
}

void Component_NGUI_EventCharger::Start() {
    m_tutorial->filter = {this, [] {
                              ZoServices::GetDB().SetBool(EventChargerMgr::k_hasSeen, true);
                              return true;
                          }};
    auto follow = [this](CurrencyID currency, Ref<UiLabel> label) {
        Currencies::GetCurrencyReactive(currency)->Subscribe(
            {this, [=](int amount) { SetText(label, std::to_string(amount)); }});
    };
    follow(CurrencyID::Steam, m_ownedSteam);
    follow(CurrencyID::Orbs, m_ownedOrbs);
    follow(CurrencyID::EggStorage, m_ownedEggs);
}

void Component_NGUI_EventCharger::EventCharger() {
    if (!m_router) return;
    if (!ZoServices::GetDB().GetBool(EventChargerMgr::k_hasSeen))
        return m_tutorial->GetComponent<UiButton>()->Click();
    Charge(Shared<EventChargerDefinition>(dynamic_cast<EventChargerDefinition*>(m_definition.Get())),
           *m_router)
        .Forget();
}

Task<> Component_NGUI_EventCharger::Charge(Shared<EventChargerDefinition> dialog,
                                           SteamPointDefinition router) {
    constexpr double k_shortestWait = 0.3;  // otherwise the panel would only flash up
    Ref<DrawnObject> charger = dialog->drawnObject;
    auto question = ModalGeneric2ButtonDefinition::Create(
        charger->Definition->Name(),
        Format(Texts::EventChargerConfirm(), TableValues::Get().EventCharger_UnlockCost),
        Texts::Button_Okay());
    question->FocalObject = charger->Definition->PrefabName;
    if (!co_await PopupManager::ShowAsync(question) || !charger) co_return;

    PopupManager::ShowLoadingPanel("loading...");
    auto charging = EventChargerMgr::Charge(charger->Guid(), router.ID);
    co_await DelayUnscaled(k_shortestWait);
    co_await WhenAny(charging);
    PopupManager::HideLoadingPanel();
    EventChargerMgr::Result result = charging.Result();
    if (!result.answered) co_return;
    dialog->TryClosePanel();
    if (!charger) co_return;
    int itemLevel = charger->Definition->ItemLevel;
    Vector2 place = charger->Position2D();
    charger->TrySetToSetToDying(DeathReasonID::HarvestedAway);
    if (result.alreadyCharged) co_return ToastMgr::Toast(Texts::EventChargerAlreadyCharged());
    ShowGains(router, place, itemLevel).Forget();
}
