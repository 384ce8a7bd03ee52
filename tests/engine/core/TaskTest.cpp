#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <thread>

#include "engine/core/Component.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Observable.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"

namespace {
std::string steps;

struct Walker : Component {
    int* freed = nullptr;
    int field = 5;
    ~Walker() override {
        if (freed) ++*freed;
    }

    Task<> Walk() {
        steps += "a";
        co_await NextFrame();
        steps += "b";
        co_await Delay(0.1);
        steps += "c";
    }
    Task<int> Count(int frames) {
        co_await Frames(frames);
        co_return frames;
    }
    Task<int> Outlive() {
        co_await Frames(3);
        steps += GetNode() ? "alive" : "gone";
        co_return field;  // still readable
    }
    Task<> Fail() {
        co_await NextFrame();
        throw InvalidOperation("broken on purpose");
    }
    Task<> WaitFor(Task<int> task) { steps += std::to_string(co_await task); }
    Task<> Race() { steps += "first " + std::to_string(co_await WhenAny(Count(5), Count(2))); }
    Task<> Cancelled(CancelToken token) {
        if (co_await OrCancelled(Delay(10, token))) steps += "cancelled ";
        co_await Delay(10, token);
        steps += "never";
    }
    Task<> Outstay() {
        co_await NextFrame();
        if (co_await OrCancelled(Until({this, [] { return true; }}))) steps += "cancelled ";
    }
    Task<> All() {
        co_await WhenAll(Frames(1), Frames(3));
        steps += "all ";
        co_await WhenAll({Fail(), Frames(2)});
    }
    Task<> Late() {
        co_await BeforeLateUpdate();
        steps += "late" + std::to_string(Time::FrameNumber());
    }

    Task<> Step() {
        CancelToken whileOn = WhileOn();
        while (true) {
            co_await NextFrame(whileOn);
            steps += "s";
        }
    }
};

void RunFrames(int count) {
    while (count-- > 0) RunFrame();
}
struct Tasks : testing::Test {
    void SetUp() override { steps.clear(); }
    Ref<Walker> walker = Node::Create("walker")->AddComponent<Walker>();
};
}  // namespace

TEST_F(Tasks, RunAtOnceUpToTheirFirstWait) {
    walker->Walk().Forget();
    EXPECT_EQ(steps, "a");
    RunFrame();
    EXPECT_EQ(steps, "ab");
    RunFrames(5);
    EXPECT_EQ(steps, "ab");
    RunFrame();
    EXPECT_EQ(steps, "abc");
    Time::SetScale(0);
    walker->Walk().Forget();
    RunFrames(20);
    EXPECT_EQ(steps, "abcab");
}

TEST_F(Tasks, AnOwnersMemoryIsKeptUntilItsTaskEnds) {
    int freed = 0;
    walker->freed = &freed;
    Task<int> task = walker->Outlive();
    Destroy(walker->GetNode());
    RunFrames(2);
    EXPECT_FALSE(walker);
    EXPECT_EQ(freed, 0);
    RunFrames(2);
    EXPECT_EQ(steps, "gone");
    EXPECT_EQ(task.Result(), 5);
    EXPECT_EQ(freed, 1);
}

TEST_F(Tasks, ResultsAndErrorsReachTheWaitingTask) {
    LogCapture log;
    walker->Fail().Forget();
    walker->Race().Forget();
    walker->WaitFor(walker->Count(3)).Forget();
    RunFrames(6);
    EXPECT_TRUE(log.Has("broken on purpose"));
    EXPECT_EQ(steps, "first 13");
    Task<> failed = walker->Fail();
    RunFrame();
    EXPECT_THROW(failed.Result(), InvalidOperation);
}

TEST_F(Tasks, CancelledWaitsEndQuietly) {
    LogCapture log;
    CancelSource level;
    CancelSource linked{level.GetToken(), walker->GetDestroyToken()};
    walker->Cancelled(linked.GetToken()).Forget();
    RunFrame();
    EXPECT_EQ(steps, "");
    Destroy(walker->GetNode());
    RunFrames(3);
    EXPECT_EQ(steps, "cancelled ");
    EXPECT_EQ(log.Text(), "");
}

TEST_F(Tasks, AWaitStartedAfterItsOwnersEndIsCancelled) {
    walker->Outstay().Forget();
    DestroyNow(walker->GetNode());
    RunFrames(3);
    EXPECT_EQ(steps, "cancelled ");
}

TEST_F(Tasks, WaitingForAllEndsWithTheLastAndThrowsTheFirstFailure) {
    Task<> all = walker->All();
    RunFrames(2);
    EXPECT_EQ(steps, "");
    RunFrames(2);
    EXPECT_EQ(steps, "all ");
    EXPECT_FALSE(all.IsDone());
    RunFrame();
    EXPECT_THROW(all.Result(), InvalidOperation);
}

TEST_F(Tasks, TheWaitForLateUpdateEndsInTheSameFrame) {
    RunFrame();
    Ref<Walker> self = walker;
    mainthread::Post([self] { self->Late().Forget(); });
    RunFrame();
    EXPECT_EQ(steps, "late2");
}

TEST_F(Tasks, UnevenFramesHaveRealisticLengths) {
    auto play = [](uint64_t seed) {
        frameclock::SetUneven(seed);
        std::vector<float> lengths(1000);
        for (float& each : lengths) {
            RunFrame();
            each = Time::UnscaledDelta();
        }
        return lengths;
    };
    std::vector<float> frames = play(1);
    EXPECT_EQ(frames, play(1));
    EXPECT_NE(frames, play(2));
    auto [shortest, longest] = std::ranges::minmax(frames);
    EXPECT_NEAR(shortest, 1 / 144.f, 0.001f);
    EXPECT_GT(longest, 0.5f);
    EXPECT_LE(longest, 1);
}

TEST_F(Tasks, AFreshEngineForgetsQueuedCalls) {
    mainthread::Post([] { steps += "queued"; });
    ResetEngine();
    RunFrame();
    EXPECT_EQ(steps, "");
}

TEST_F(Tasks, TheFirstResultOfASourceWinsFromAnyThread) {
    TaskSource<int> source;
    walker->WaitFor(source.GetTask()).Forget();
    std::thread([&] { EXPECT_TRUE(source.Set(4)); }).join();
    EXPECT_FALSE(source.Set(9));
    EXPECT_EQ(steps, "");
    RunFrame();
    EXPECT_EQ(steps, "4");
}

TEST_F(Tasks, ResultsOfWorkersArriveInTheOrderOfTheirStart) {
    for (int i = 0; i < 6; ++i)
        walker
            ->WaitFor(RunOnWorker([i] {
                std::this_thread::sleep_for(std::chrono::milliseconds(6 - i));
                return i;
            }))
            .Forget();
    RunFrame();
    EXPECT_EQ(steps, "012345");
    Task<int> failed = RunOnWorker([]() -> int { throw RangeError("far out"); });
    RunFrame();
    EXPECT_THROW(failed.Result(), RangeError);
}

TEST_F(Tasks, NoResultArrivesInTheFrameInWhichItsWorkStarted) {
    bool hasArrived = false;
    mainthread::Post([&] {
        background::Ticket ticket = background::Begin();
        background::PostResult(ticket, [&] { hasArrived = true; });  // a quick worker
    });
    RunFrame();
    EXPECT_FALSE(hasArrived);
    RunFrame();
    EXPECT_TRUE(hasArrived);
}

TEST_F(Tasks, ResettingTheEngineWaitsForItsWorkers) {
    std::atomic<bool> isAtWork = true;
    RunOnWorker([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        isAtWork = false;
    }).Forget();
    ResetEngine();
    EXPECT_FALSE(isAtWork);
}

TEST_F(Tasks, AJobsCapturesAreFreedBeforeItsResultArrives) {
    std::atomic<bool> isHeld = true;
    Task<> job = RunOnWorker([held = std::shared_ptr<void>(nullptr, [&](void*) {
                                  std::this_thread::sleep_for(std::chrono::milliseconds(20));
                                  isHeld = false;
                              })] {});
    RunFrame();
    EXPECT_TRUE(job.IsDone());
    EXPECT_FALSE(isHeld);
}

TEST_F(Tasks, EndWhenTheirComponentOrNodeIsSwitchedOff) {
    auto expect = [&](const char* expected) {
        steps.clear();
        RunFrames(2);
        EXPECT_EQ(steps, expected);
    };
    walker->Step().Forget();
    expect("ss");
    walker->SetEnabled(false);
    expect("");
    walker->SetEnabled(true);
    expect("");
    walker->Step().Forget();
    expect("ss");
    walker->GetNode()->SetActive(false);
    walker->GetNode()->SetActive(true);
    expect("");
    walker->Step().Forget();
    DestroyNow(walker->GetNode());
    expect("");
}

TEST_F(Tasks, ObservablesReportOnlyChanges) {
    Observable<int> value = 3;
    Callback<void(int)> listener{walker, [](int now) { steps += std::to_string(now); }};
    value.Subscribe(listener);
    value = 3;
    value = 4;
    EXPECT_EQ(steps, "34");
    DestroyNow(walker->GetNode());
    value.Subscribe([](int) {});
    EXPECT_EQ(value.SubscriberCount(), 1);  // subscribers that are gone aren't counted
    value = 5;
    EXPECT_EQ(steps, "34");
    Observable<bool> flag;
    Task<> whenTrue = flag.WhenTrue();
    EXPECT_FALSE(whenTrue.IsDone());
    flag = true;
    EXPECT_TRUE(whenTrue.IsDone());
}

TEST_F(Tasks, SubscribersHearNestedChangesInOrder) {
    Observable<bool> pulse;
    Task<> whenTrue = pulse.WhenTrue();
    pulse.Subscribe({walker, [&](bool on) {
                         if (on) pulse = false;
                     }});
    pulse.Subscribe({walker, [](bool on) { steps += on ? "on " : "off "; }});
    pulse = true;
    EXPECT_EQ(steps, "off on off ");
    EXPECT_TRUE(whenTrue.IsDone());
    Callback<void(bool)> failing = [](bool) -> void { throw Error("broken"); };
    EXPECT_THROW(pulse.Subscribe(failing), Error);
    EXPECT_THROW(pulse = true, Error);
    pulse.Unsubscribe(failing);
    steps.clear();
    pulse = true;
    EXPECT_EQ(steps, "on off ");
}
