// Dragons in the camp of the real game, as a new player starts it.
#include <gtest/gtest.h>

#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/services/ZoServices.h"
#include "creatures/Component_FirstDragonAnimation.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Component_SleepingBar.h"
#include "creatures/Monster.h"
#include "creatures/SetDragonName.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/input/Input.h"
#include "engine/platform/App.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/Reminders.h"
#include "engine/text/DateTime.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiEvents.h"
#include "foundation/ITimerService.h"
#include "localserver/LocalServer.h"
#include "objects/Register.h"
#include "objects/merge/DrawnObject.h"
#include "popups/PopupManager.h"
#include "server/client/GameServer.h"
#include "tests/PressPlay.h"
#include "text/ScriptLocalization.h"
#include "ui/notices/Announcements.h"
#include "ui/notices/ZoNotifications.h"
#include "worldmap/tips/ZoCinematicController.h"

namespace {
struct CampOfDragons : testing::Test {
    void SetUp() override {
        ASSERT_TRUE(PressPlay());
        Game::LoadLevel("Level_Home");
        ASSERT_TRUE(RunUntil([] { return Game::InLevelOrHome(); }));
        Announcements::Instance()->SetEnabled(false);  // its window would stop the board
        Wait(1);
    }
    static void Wait(float seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) RunFrame();
    }
    static void SetClockForward(int seconds) {
        frameclock::SetUtcStart(DateTime::UtcNow().AddSeconds(seconds).Ticks() -
                                int64_t(Time::FrameClock() * 1e7));
    }
    static Ref<DrawnObject> Put(const char* name) { return DrawnObject::CreateInFreeCell(name, {}); }
    /// Returns the home in which three dragons sleep, the newest one first.
    static Ref<Component_MonsterHome> PutThreeToSleep() {
        auto home = Put("MonsterHouse_2")->GetComponent<Component_MonsterHome>();
        for (int i = 0; i < 3; ++i) Put("Dragon_Star_3_Root");
        Wait(1);
        for (int i = 2; i >= 0; --i) home->EnterHome(Monster::S().Monsters[i], MonsterStateID::Sleep, false);
        Wait(1);
        return home;
    }
};

/// Like a tick in the next frame.
Task<> LookAtTheWork() {
    co_await NextFrame();
    ZoServices::GetTimerService().GetTimer("work");
}
}  // namespace

TEST_F(CampOfDragons, TheGuideIntroducesTheFirstOneAndAsksForItsName) {
    GameSettings::S().isRerarEnabled = true;
    Screen::Resize(2880, 540);  // three screens side by side
    Ref<DrawnObject> egg = Put("Dragon_Crimson_0");
    List<Ref<DrawnObject>> others{Put("Dragon_Crimson_0"), Put("Dragon_Crimson_0")};
    Wait(1);
    ASSERT_TRUE(egg->MergeWith(others));
    std::string seen;
    auto see = [&](const char* what, bool isThere) {
        if (isThere && seen.find(what) == seen.npos) seen += what;
    };
    for (int i = 0; i < 12 * 60; ++i) {
        RunFrame();
        Ref<Node> touched = UiEvents::NodeAt({10, 10});
        Ref<ZoCinematicController> film = ZoCinematicController::Instance();
        see("film ", film->IsInCinematic() && touched && touched->IsBelow(film->GetNode()));
        auto hatching = FindComponent<Component_FirstDragonAnimation>();
        see("egg ", bool(hatching));
        see("veil ", hatching && touched && touched->IsBelow(hatching->GetNode()));
        see("name ", PopupManager::GetCurrentDefinition() &&
                         PopupManager::GetCurrentDefinition()->PrefabName == "ModalSetDragonName");
    }
    EXPECT_EQ(seen, "film egg veil name ") << "nothing else can be clicked until the egg has hatched";
    Ref<UiInput> input = FindComponent<UiInput>();
    input->SetValue("龙小龙小龙");
    for (const char* typed : {"小", "火"}) inject::Text(typed);
    RunFrame();
    EXPECT_EQ(input->Value(), "小龙小龙小龙") << "text that doesn't fit replaces nothing";
    for (auto [typed, name] : {std::pair(" [-]　", ""), {"[[s]s]Ann [-]　", "\"Ann\""}}) {
        input->SetValue(typed);
        FindComponent<Modal_SetDragonName>()->Event_OkayPressed();
        EXPECT_EQ(Monster::S().Monsters[0]->FirstName, name)
            << "invisible characters and formatting codes are removed";
    }
    PopupManager::HideCurrent();
    Wait(5);
    EXPECT_FALSE(PopupManager::GetCurrentTransition()) << "the question is asked only once";
}

TEST_F(CampOfDragons, TheFirstOneIsCelebratedOnceNoWindowCoversIt) {
    Put("Dragon_Crimson_1_Root");
    PopupManager::Show("ModalCoinsInfo");
    Wait(2);
    EXPECT_FALSE(FindComponent<Component_FirstDragonAnimation>());
    Game::Request_LoadWorldMap();
    ASSERT_TRUE(RunUntil([] { return Game::InWorld(); }));
    Game::LoadLevel("Level_Home");
    ASSERT_TRUE(RunUntil([] { return Game::InLevelOrHome(); }));
    PopupManager::Show("ModalCoinsInfo");
    Wait(2);
    EXPECT_FALSE(FindComponent<Component_FirstDragonAnimation>());
    PopupManager::HideCurrent();
    Wait(1);
    EXPECT_TRUE(FindComponent<Component_FirstDragonAnimation>());
}

TEST_F(CampOfDragons, AFilmWakesThemUnlessWakingIsManual) {
    auto home = Put("MonsterHouse_2")->GetComponent<Component_MonsterHome>();
    Put("Dragon_Star_3_Root");
    Wait(5);
    PopupManager::HideCurrent();  // its name
    Wait(1);
    for (bool isByHand : {true, false}) {
        SROptions::S().ManualWakeSleep = isByHand;
        Monster::ForceAllToSleep();
        ASSERT_TRUE(RunUntil([&] { return !home->Sleepers().IsEmpty(); }));
        Wait(1);
        EXPECT_EQ(bool(Component_SleepingBar::activeRewardedVideoButton()), !isByHand);
        while (Component_SleepingBar::activeRewardedVideoButton()) {
            SetClockForward(25);
            Wait(1);
        }
        EXPECT_FALSE(home->Sleepers().IsEmpty()) << "they would wake before the film ends";
        home->WakeAllSleepers();
        Wait(1);
    }
    // The next sleeper's bar has it, too.
    Put("Dragon_Grass_2_Root");
    Wait(1);
    Monster::ForceAllToSleep();
    ASSERT_TRUE(RunUntil([&] { return home->Sleepers().Count() == 2; }));
    Wait(1);
    while (home->Sleepers().Count() == 2) {
        SetClockForward(25);
        Wait(1);
    }
    EXPECT_EQ(home->Sleepers().Count(), 1);
    EXPECT_TRUE(Component_SleepingBar::activeRewardedVideoButton());

    AddObjectOptions();
    DeveloperPanel::Use("QueryAllDragonPower");
    std::string list = Files::Read(Files::Join(Places::Data(), "DragonPower.txt"));
    EXPECT_TRUE(list.starts_with("Dragon_Star_3_Root ")) << list;
    EXPECT_TRUE(list.ends_with("精灵之力: " + std::to_string(DrawnObject::Here().TotalDragonPower))) << list;
}

TEST_F(CampOfDragons, TheOrderOfSleepersSurvivesAnotherVisit) {
    Ref<Component_MonsterHome> home = PutThreeToSleep();
    std::vector<uint64_t> before = home->Sleepers().Items();
    ASSERT_EQ(before.size(), 3);
    Game::LoadLevel("Level_Home");
    ASSERT_TRUE(RunUntil([&] { return !home && Game::InLevelOrHome() && !Game::S().IsChangingScenes; }));
    home = FindComponent<Component_MonsterHome>();
    EXPECT_EQ(home->Sleepers().Items(), before) << "the dragons have changed places";
}

TEST_F(CampOfDragons, AMinimisedGameRemindsThePlayerOnceAllAreAwake) {
    Localization::Initialize();
    ZoNotifications::ToggleLocalNotifications();
    int asleep = int(PutThreeToSleep()->GetSleepSecondsLeftForAllOccupants());
    App::Paused()(true);
    for (auto [secondsLater, isTold] : {std::pair(asleep - 60, false), {120, true}}) {
        SetClockForward(secondsLater);
        LogCapture log;
        Reminders::TellDue();
        EXPECT_EQ(log.Has(ScriptLocalization::Script::Notifications_Dragons_Awake()), isTold);
    }
}

TEST_F(CampOfDragons, WorkGoesOnWhenTheClockIsBehindForAMoment) {
    GameServer::Inside()->AddFault(
        {.route = "/time", .status = 200, .body = R"({"responseTimestamp":1800000000})"});
    ITimerService& timers = ZoServices::GetTimerService();
    timers.UpdateRemoteTime();
    ASSERT_TRUE(RunUntil([&] { return timers.RemoteLastUpdatedTime() == 1'800'000'000; }));
    auto work = Make<TimerData>("work", DateTime::UtcNow(), 600, true, false, true);
    timers.AddTimer(work, true);
    Wait(1);
    for (int days : {-1, 1}) {
        LookAtTheWork().Forget();
        frameclock::SetUtcStart(DateTime::UtcNow().AddDays(days).Ticks() - int64_t(Time::FrameClock() * 1e7));
        RunFrame();
    }
    Wait(1);
    timers.GetTimer("work");
    EXPECT_NEAR(work->RemainingTime, 600, 5);
}
