#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Http.h"
#include "engine/text/Localization.h"
#include "foundation/TimeStamp.h"
#include "foundation/Timer.h"
#include "foundation/TimerService.h"
#include "foundation/ZoClock.h"
#include "localserver/LocalServer.h"
#include "save/engine/ZoBinaryReader.h"
#include "save/records/TimeRecords.h"
#include "save/store/PersistencyService.h"
#include "server/client/GameServer.h"

namespace {
std::string heard;

struct Clock : testing::Test {
    void SetUp() override {
        heard.clear();
        frameclock::SetFixedStep(0.1, DateTime(2024, 5, 1, 12).Ticks());
        ServiceLocator& services = ServiceLocator::Instance();
        services.BootService(ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        services.BootService(ServiceLocator::Of<ITimerService>(service));
        RunFrame();
    }
    void Pass(double seconds) {
        for (int i = 0; i < seconds * 10; ++i) RunFrame();
    }
    ITimerService::Listener Ear() {
        return {service.Get(), [](std::string id, double, double left, EnumTimerStatus status) {
                    heard +=
                        id + std::to_string(int(left)) + (status == EnumTimerStatus::EXPIRED ? "! " : " ");
                }};
    }
    Shared<TimerService> service = Make<TimerService>();
};

/// Another request to the server, whose answer also sets the clock.
Task<> AskSomethingElse(Shared<TimerService> clock) {
    co_await SendHttp({.url = GameServer::AddressOf("/else"), .timeout = 30});
    clock->UtcNow();
}
}  // namespace

TEST_F(Clock, AWallClockTimerWaitsForTheWallClock) {
    Timer timer(10, true);
    timer.Update(0);
    timer.Update(10);
    EXPECT_FALSE(timer.Done());
    EXPECT_EQ(timer.TimeLeft(), 10);
    Timer loaded(timer.GetSaveDataObject());
    Pass(6);
    loaded.TimeTravelTo(30);
    timer.Update(10);
    EXPECT_TRUE(timer.Done()) << "within four seconds of its end";
    loaded.Update(30);
    EXPECT_FALSE(loaded.Done());

    Timer plain(RangeF{4, 4});
    plain.UpdateClamped(5);
    EXPECT_EQ(plain.TimeLeft(), 0);
    EXPECT_TRUE(plain.Done());
    plain.UpdateClamped(-9);
    EXPECT_EQ(plain.TimeLeft(), 4);
}

TEST_F(Clock, ATimerCanBeSetToAnyMoment) {
    Timer timer(8.f, 8.f);
    timer.Update(2);
    timer.Invert();
    EXPECT_EQ(timer.TimeLeft(), 2);
    timer.ResetToPercent(0.75f);
    EXPECT_EQ(timer.TimeLeft(), 6);
    EXPECT_EQ(timer.EndTime(), TimeStamp(6).Seconds());
    timer.SetEndTime(TimeStamp(30).Seconds());
    timer.Update(7);
    EXPECT_FALSE(timer.Done()) << "now it is tied to the wall clock";
    EXPECT_EQ(timer.TimeLeft(), 30);
}

TEST(Timer, RoundsTheLastUnitShownUp) {
    Localization::Import(
        "Script",
        "Name,en\nTime_Abbreviation_Hours,h\nTime_Abbreviation_Minutes,m\nTime_Abbreviation_Seconds,s\n");
    struct Case {
        float seconds;
        int units;
        const char* text;
    };
    for (Case each : {Case{59.9f, 3, "59s"},
                      {61, 2, "1m 1s"},
                      {61, 1, "2m"},
                      {7200, 1, "3h"},
                      {3600, 2, "1h 1m"},
                      {3725, 3, "1h 2m 5s"},
                      {-61, 3, "1m 1s"},
                      {3725, 4, "1h 2m 5s"}})
        EXPECT_EQ(Timer::GetDisplayString(each.seconds, each.units), each.text);
    EXPECT_EQ(Timer::GetDisplayString(3725, 3, true), "01h 02m 05s");
}

TEST_F(Clock, AppointmentsCountTheCyclesThatHavePassed) {
    TimeStamp stamp(-25);
    EXPECT_TRUE(stamp.Done());
    EXPECT_EQ(stamp.Appointment_GetElapsedCycles(10, true), 3);
    EXPECT_EQ(stamp.SecondsLeft(), 5);
    EXPECT_EQ(stamp.Appointment_GetElapsedCycles(10, true), 0);
    stamp.SetToNow();
    EXPECT_EQ(stamp.SecondsLeft(), 0);
    EXPECT_EQ(TimeStamp(-1).Appointment_GetElapsedCycles(0, true), 1);
    EXPECT_TRUE(TimeStamp(-3600).HappenedWithin_Hours(1));
    EXPECT_FALSE(TimeStamp(-3601).HappenedWithin_Hours(1));
    EXPECT_FALSE(TimeStamp(5).HappenedWithin_Hours(1));
    EXPECT_TRUE(TimeStamp(-2 * 86400).HappenedWithin_Days(2));
    EXPECT_FALSE(TimeStamp(-2 * 86400 - 1).HappenedWithin_Days(2));
    ByteWriter bytes;
    TimeStamp::Current().Write(bytes);
    Pass(5);
    ZoBinaryReader reader(bytes.Bytes());
    EXPECT_EQ(TimeStamp(reader).SecondsLeft(), -5);
}

TEST_F(Clock, StartedSecondsCountAsWholeOnes) {
    ZoClock clock(3);
    Pass(1.5);
    EXPECT_EQ(clock.ElapsedSeconds(), 2);
    EXPECT_EQ(clock.RemainingSeconds(), 2);
    Pass(5);
    EXPECT_TRUE(clock.IsDue());
    EXPECT_EQ(clock.ElapsedCycles(), 2);
}

TEST_F(Clock, ListenersHearEachSecondAndTheEnd) {
    service->GetTimerDataByTimerId("egg", 3, Ear(), 0, 0);
    EXPECT_TRUE(service->AddListener("egg", Ear())) << "a second listener doesn't make it run faster";
    Pass(2.5);
    EXPECT_EQ(heard, "egg2 egg2 egg1 egg1 ");
    heard.clear();
    Pass(3);
    EXPECT_EQ(heard, "egg0! ");
    EXPECT_FALSE(service->HasListener("egg"));
    EXPECT_FALSE(service->AddListener("egg", Ear()));
    heard.clear();
    service->GetTimerDataByTimerId("egg", 3, Ear(), 0, 0);
    EXPECT_EQ(heard, "egg0! ");
}

TEST_F(Clock, TimersCatchUpAfterTheGameWasSuspended) {
    service->MarkRemoteTimeClear();
    for (bool isStrict : {false, true}) {
        std::string id = isStrict ? "worker" : "egg";
        service->AddTimer(Make<TimerData>(id, DateTime::UtcNow(), 3600, false, false, isStrict), true);
        RunFrame();
        EXPECT_TRUE(service->AddListener(id, Ear()));
    }
    Pass(1.5);
    EXPECT_EQ(heard, "egg3599 worker3600 ");
    heard.clear();
    frameclock::SetUtcStart(DateTime(2024, 5, 1, 12, 30).Ticks());
    Pass(1);
    EXPECT_EQ(heard, "egg1798 worker1799 ");
    heard.clear();
    frameclock::SetUtcStart(DateTime(2024, 4, 1).Ticks());  // the clock was set back
    Pass(2);
    EXPECT_EQ(heard, "egg1798 worker1799 egg1797 worker1798 ");
}

TEST_F(Clock, AFailingListenerDoesNotStopOtherTimers) {
    service->GetTimerDataByTimerId(
        "bad", 60,
        {service.Get(), [](std::string, double, double, EnumTimerStatus) { throw InvalidOperation("no"); }},
        0, 0);
    service->GetTimerDataByTimerId("good", 60, Ear(), 0, 0);
    Pass(2.5);
    EXPECT_EQ(heard, "good59 good58 ");
}

TEST_F(Clock, RemovedListenersAreNotCalled) {
    service->GetTimerDataByTimerId("door", 60,
                                   {service.Get(),
                                    [this](std::string, double, double, EnumTimerStatus) {
                                        heard += "closed ";
                                        service->RemoveListener("room");
                                    }},
                                   0, 0);
    service->GetTimerDataByTimerId("room", 60, Ear(), 0, 0);
    Pass(1.5);
    EXPECT_EQ(heard, "closed ");
}

TEST_F(Clock, DestroyedListenersDontCount) {
    Shared<TimerData> earlier = Make<TimerData>();
    service->GetTimerDataByTimerId(
        "case", 2, {earlier.Get(), [](std::string, double, double, EnumTimerStatus) { heard += "earlier "; }},
        0, 0);
    earlier = {};
    EXPECT_FALSE(service->HasListener("case"));
    EXPECT_TRUE(service->AddListener("case", Ear()));
    Pass(3.5);
    EXPECT_EQ(heard, "case1 case0! ");
}

TEST_F(Clock, ChargesDontDependOnWhenATimerTicks) {
    std::vector<Shared<TimerData>> started;
    for (int ms = 0; ms < 100; ms += 5) {  // a frame's length
        auto timer = service->GetTimerDataByTimerId("beast" + std::to_string(ms), 3, Ear(), 5, 1);
        timer->SetActivationTime(DateTime::UtcNow().AddSeconds(-ms / 1000.0));
        started.push_back(timer);
    }
    Pass(7.5);
    for (const auto& timer : started) EXPECT_EQ(timer->rechargeCount, 3) << timer->ID;

    started[0]->Status = EnumTimerStatus::EXPIRED;  // as some were saved by earlier versions
    service->SetDirty();
    service->SetTimerData(service->GetTimerData());
    service->Reload();
    EXPECT_TRUE(service->AddListener("beast0", Ear()));
}

TEST_F(Clock, AReplacedServiceCallsNoListeners) {
    service->GetTimerDataByTimerId("worker", 60, Ear(), 0, 0);
    ServiceLocator::Instance().ReplaceService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    Pass(3);
    EXPECT_EQ(heard, "");
}

TEST_F(Clock, ChargesRegenerateInTheBackground) {
    struct Case {
        int past, charges, left;
    };
    for (Case each : {Case{25, 2, 5}, {40, 3, 10}, {-25, 0, 10}}) {
        TimerData timer("life", DateTime::UtcNow().AddSeconds(-each.past), 10);
        timer.SetRechargeData(true, 3, 0);
        timer.SyncTime();
        EXPECT_EQ(timer.rechargeCount, each.charges);
        if (each.past > 0) EXPECT_EQ(timer.RemainingTime, each.left);
    }
    TimerData early("worker", DateTime::UtcNow().AddSeconds(3600), 10);  // the clock was set back since
    early.SetRemainingTime(4);
    early.SyncTime();
    EXPECT_NEAR(early.RemainingTime, 4, 0.1);
    EXPECT_NEAR(DateTime::UtcNow().SecondsSince(early.ActivationTime), 6, 0.1);
    TimerData empty("stored", DateTime::UtcNow(), 0);
    empty.SetRechargeData(true, 3, 1);
    empty.SyncTime();
    EXPECT_TRUE(empty.IsFull());
    EXPECT_FALSE(empty.ConsumeRechargeCnt(4));
    EXPECT_TRUE(empty.ConsumeRechargeCnt(2));
    EXPECT_EQ(empty.GetRechargeCnt(), 1);
    empty.ResetChargeCnt();
    EXPECT_EQ(empty.GetRechargeMax() - empty.GetRechargeCnt(), 3);
    empty.Pause();
    EXPECT_TRUE(empty.IsPaused());
}

TEST_F(Clock, ATimerCanBeShortenedByAShareOrBySeconds) {
    TimerData timer("worker", DateTime::UtcNow(), 100);
    timer.SetRemainingTime(60);
    EXPECT_EQ(timer.SpeedUpAdv(2, 0.25), 25) << "a quarter of the whole duration";
    EXPECT_EQ(timer.SpeedUpAdv(1, 10.7), 10);
    EXPECT_EQ(timer.RemainingTime, 25);
    EXPECT_EQ(timer.SpeedUpAdv(1, 99), 25) << "not more than the time left";
}

TEST_F(Clock, TimersOfOldOffersAreDeletedOnceThereAreTooMany) {
    for (int count : {99, 100}) {
        while (service->GetTimerIDList().Count() < count - 2)
            service->AddTimer(Make<TimerData>("worker" + std::to_string(service->GetTimerIDList().Count()),
                                              DateTime::UtcNow(), 9),
                              false);
        for (const char* offer : {"ProgressionDupe_Case_1x17", "ProgressionDupe_Case_1x18"})
            service->AddTimer(Make<TimerData>(offer, DateTime::UtcNow(), 9), false);
        service->OnHomeLoadComplete({7});
        EXPECT_EQ(service->GetTimerIDList().Count(), 99);
        EXPECT_EQ(service->GetTimerIDList().Contains("ProgressionDupe_Case_1x18"), count == 99);
        EXPECT_TRUE(service->GetTimerIDList().Contains("ProgressionDupe_Case_1x17"));
        service->RemoveTimer("ProgressionDupe_Case_1x17");
        service->RemoveTimer("ProgressionDupe_Case_1x18");
    }
}

TEST_F(Clock, TheServersTimeFallsBackToTheDateOfAnyPage) {
    GameServer::Inside()->AddFault({.route = "/time", .status = 500});
    int64_t before = TimeStamp::Current().Seconds();
    service->UpdateRemoteTime();
    Pass(5);
    EXPECT_FALSE(service->IsRemoteTimeDirty());
    EXPECT_GE(service->RemoteLastUpdatedTime(), before);
}

TEST_F(Clock, TimeAnswersRequestedBeforeAPauseAreIgnored) {
    auto answer = [](const char* body) {
        GameServer::Inside()->AddFault({.route = "/time", .status = 200, .body = body});
    };
    answer(R"({"responseTimestamp":1700000000})");
    service->UpdateRemoteTime();
    std::this_thread::sleep_for(std::chrono::milliseconds(300));  // it is under way
    service->MarkRemoteTimeDirty();
    answer(R"({"responseTimestamp":2200000000})");  // after 2038
    service->UpdateRemoteTime();
    Pass(1);
    EXPECT_EQ(service->RemoteLastUpdatedTime(), 2'200'000'000);
}

TEST_F(Clock, AllButTemporaryTimersAreSaved) {
    service->AddTimer(Make<TimerData>("offer", DateTime::UtcNow(), 600), true);
    service->AddTimer(Make<TimerData>("flash", DateTime::UtcNow(), 5, false, true), true);
    std::string saved = service->GetTimerData();
    Pass(60);
    service->Reload();
    EXPECT_EQ(service->GetTimerIDList().Count(), 1);
    EXPECT_NEAR(service->GetTimer("offer")->RemainingTime, 540, 1);
    EXPECT_EQ(service->GetTimerData(), saved);

    // A clock that is set back by a year must not add a year.
    frameclock::SetFixedStep(0.1, DateTime(2023, 5, 1, 12).Ticks());
    RunFrame();
    service->Reload();
    Pass(60);
    EXPECT_NEAR(service->GetTimer("offer")->RemainingTime, 540, 1);

    ZoServices::GetDB().SetString("fc__timermanager", "[{\"ID\":\"old\",\"Duration\":5}]");
    service->Reload();
    EXPECT_EQ(service->GetTimerIDList()[0], "old");
    service->SetTimerData("[{");
    service->Reload();
    EXPECT_TRUE(service->GetTimerIDList().IsEmpty());
}

TEST_F(Clock, TimersWithoutListenersAreSavedToo) {
    service->AddTimer(Make<TimerData>("nest", DateTime::UtcNow(), 600), true);
    auto reload = [&] {
        service->SetTimerData(service->GetTimerData());
        service->Reload();
        return service->GetTimer("nest")->RemainingTime;
    };
    EXPECT_NEAR(reload(), 600, 1);
    service->GetTimer("nest")->SpeedUp(0.5);
    EXPECT_NEAR(reload(), 300, 1);
    service->GetTimer("nest")->SpeedUpValue(100);
    service->SetSkipMode(true);
    service->GetTimerData();
    service->SetSkipMode(false);
    EXPECT_NEAR(reload(), 200, 1);
    service->RemoveTimer("nest");
    EXPECT_EQ(service->GetTimerData(), "");
}

TEST_F(Clock, SettingTheClockBackDoesNotRestartTimers) {
    service->AddTimer(Make<TimerData>("nest", DateTime::UtcNow(), 600), true);
    Pass(400);
    service->GetTimerData();
    frameclock::SetUtcStart(DateTime(2023, 5, 1).Ticks());
    RunFrame();
    service->SetTimerData(service->GetTimerData());
    service->Reload();
    EXPECT_NEAR(service->GetTimer("nest")->RemainingTime, 200, 1);
}

TEST_F(Clock, StrictTimersWaitForTheServersTime) {
    GameServer::Inside()->AddFault({.route = "/", .status = 500});
    service->UpdateRemoteTime();
    service->AddTimer(Make<TimerData>("event", DateTime::UtcNow(), 100, false, false, true), true);
    Pass(15);
    EXPECT_TRUE(service->IsRemoteTimeDirty());
    EXPECT_EQ(service->GetTimer("event")->Status, EnumTimerStatus::NeedServerTime);
    GameServer::Inside()->EndFaults();
    GameServer::Inside()->AddFault(
        {.route = "/time", .status = 200, .body = R"({"status":"ok","responseTimestamp":1800000000})"});
    Pass(30);
    EXPECT_FALSE(service->IsRemoteTimeDirty());
    EXPECT_EQ(service->GetTimer("event")->Status, EnumTimerStatus::STARTED);
    EXPECT_NEAR(double(service->UtcNowStamp()), 1.8e9, 40) << "the device's clock shows 2024";
    EXPECT_EQ(service->RemoteLastUpdatedTime(), 1'800'000'000);

    // A clock that is a day behind until the server is asked must not make the work a day older.
    service->MarkRemoteTimeDirty();
    frameclock::SetUtcStart(DateTime(2024, 4, 30).Ticks());
    RunFrame();
    service->GetTimer("event");
    // Nor the work that was to start in the meantime.
    service->AddTimer(Make<TimerData>("work", DateTime::UtcNow(), 100, false, false, true), true);
    AskSomethingElse(service).Forget();
    service->UpdateRemoteTime();
    Pass(1);
    for (const char* id : {"event", "work"}) EXPECT_NEAR(service->GetTimer(id)->RemainingTime, 100, 2) << id;
}
