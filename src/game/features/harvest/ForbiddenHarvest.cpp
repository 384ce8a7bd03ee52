#include "features/harvest/ForbiddenHarvest.h"

#include "account/AuthMgr.h"
#include "ads/ReRir.h"
#include "core/events/GameEventMgr.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/LoadScript.h"
#include "core/game/TableValues.h"
#include "core/services/ZoServices.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "objects/infobar/InfoBarTool.h"
#include "objects/merge/DrawnObject.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/store/IPersistencyService.h"
#include "save/store/PlayersNotes.h"
#include "server/client/Fen_Server.h"
#include "server/client/UserInfo.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "ui/notices/Announcements.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr const char* k_status = "ForbiddenHarvestStatusLocal";
constexpr double k_patience = 10;  // seconds between requests to the server
}  // namespace

void ForbiddenHarvestMgr::Register() {
    RegisterComponent<ForbiddenHarvest_Component>();
    PlayersNotes::Add(k_status);
    Announcements::Add(AnnouncementID::HarvestPauseEnded, &ForbiddenHarvest_Component::TellEnd);
    LoadScript::Read(LoadScriptID::LoadPlayerData, [] {
        if (!ZoServices::IsReady()) return;
        // If it has ended since, or the player wasn't told about its end, they are told at the sign-in.
        Instance()._isForbidden = ZoServices::GetDB().GetBool(k_status, false);
        Instance().TakeServerData();
        GameEventMgr::Instance().AddEventListener(
            EVENT_ID::LOGIN_STATUS_CHANGED, +[] { Instance().TakeServerData(); });
    });
    InfoBarTool::Add({"PauseHarvest",
                      [](DrawnObject& object) { return Game::InAHomeArea() && object.AsMonster(); },
                      [](const Ref<DrawnObject>&) { Offer().Forget(); }});
}

void ForbiddenHarvestMgr::TakeServerData() {
    if (const UserInfo* player = AuthMgr::Instance().GetGameAccount().GetUserInfo())
        StartCountDown(double(player->ForbiddenHarvestStamp - ZoServices::Now()));
}

double ForbiddenHarvestMgr::GetCountDown() const {
    return double(m_endStamp - ZoServices::Now());
}

void ForbiddenHarvestMgr::StartCountDown(double seconds) {
    m_endStamp = ZoServices::Now() + int64_t(seconds);
    bool isForbidden = seconds > 0;
    if (std::exchange(_isForbidden, isForbidden) != isForbidden) {
        _needNotification = !isForbidden;
        if (isForbidden) ZoServices::GetDB().SetBool(k_status, true, true);
    }
    GameEventForbiddenStatusChanged::Fire(isForbidden);
}

void ForbiddenHarvestMgr::NotificationComplete() {
    _needNotification = false;
    ZoServices::GetDB().SetBool(k_status, false, true);
}

Task<> ForbiddenHarvestMgr::GetCountDownFromServer() {
    if (std::exchange(m_isAsking, true)) co_return;
    auto seconds = co_await Fen_Server::GetInstance().GetForbiddenCountDownFromServer();
    m_isAsking = false;
    // Without an answer, it counts as ended if its time is over.
    if (seconds || GetCountDown() <= 0) StartCountDown(seconds.value_or(0));
}
Task<> ForbiddenHarvestMgr::AddCountDownToServer() {
    auto seconds = co_await Fen_Server::GetInstance().AddForbiddenCountDownFromServer();
    if (!seconds) co_return ToastMgr::Toast(Texts::Server_TimeOut());
    StartCountDown(*seconds);
}

Task<> ForbiddenHarvestMgr::Offer() {
    int required = TableValues::Get().ForbiddenHarvestVezPower;
    if (DrawnObject::GetCampDragonPower(false) < required)
        co_return ToastMgr::Toast(Format(Texts::MP_NeedMorePower(), required));
    GameSettings& settings = GameSettings::S();
    if (settings.TutorialOn && !settings.HarvestPauseSeen) {
        co_await PopupManager::ShowAsyncThird(ModalDialogDefinition::Create("TutorialPauseHarvest"));
        settings.HarvestPauseSeen = true;
    }
    ReRir::ShowRewardVideoWithPopup(Texts::PauseHarvestAds(), "MP_PauseHarvestByAds",
                                    {&Instance(), [] { Instance().AddCountDownToServer().Forget(); }},
                                    {.prefabName = "ModalDialogAdsPauseHarvest"});
}

// ---- On the HUD ----

void ForbiddenHarvest_Component::Start() {
    GameEventForbiddenStatusChanged::Listen({this, [this](bool) { ShowStatus(); }});
    GameEventSceneChanged::Listen({this, [this](EnumScene) { ShowStatus(); }});
    ShowStatus();
}
void ForbiddenHarvest_Component::ShowStatus() {
    bool isForbidden = ForbiddenHarvestMgr::Instance().IsCountDown();
    Show(Main, isForbidden && Game::InAHomeArea());
    Show(StatusGO, !isForbidden);
}

void ForbiddenHarvest_Component::Update() {
    ForbiddenHarvestMgr& pause = ForbiddenHarvestMgr::Instance();
    if (!pause.IsCountDown()) return;
    double left = std::max(pause.GetCountDown(), 0.);
    SetText(CoolDownTxt, TimeSpans::Format(left));
    if (left > 0 || Time::GameTime() < m_nextQuestion) return;
    m_nextQuestion = Time::GameTime() + k_patience;
    pause.GetCountDownFromServer().Forget();
}

Shared<ModalDialogDefinition> ForbiddenHarvest_Component::TellEnd() {
    ForbiddenHarvestMgr& pause = ForbiddenHarvestMgr::Instance();
    if (!pause.NeedNotification() || !Game::InAHomeArea()) return {};
    pause.NotificationComplete();
    auto question = ModalGeneric2ButtonDefinition::CreatePlain(Texts::PauseHarvestOverInfo(),
                                                               "ModalDialogGeneric2ButtonWithoutColorCenter");
    question->ConfirmCallback = {&pause, [] { ForbiddenHarvestMgr::Offer().Forget(); }};
    return question;
}

void ForbiddenHarvest_Component::Describe(Fields<ForbiddenHarvest_Component>& fields) {
    using T = ForbiddenHarvest_Component;
    fields.Require<&T::Main>().Require<&T::CoolDownTxt>().Add<&T::StatusGO>();
}
