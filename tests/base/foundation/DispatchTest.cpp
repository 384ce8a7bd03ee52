#include <gtest/gtest.h>

#include <thread>

#include "engine/core/Frame.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "foundation/MainThreadDispatcher.h"
#include "foundation/ObjectPool.h"

TEST(MainThreadDispatcher, RunsCallsFromOtherThreads) {
    static std::string ran;
    ran.clear();
    Task<> failed;
    std::thread([&] {
        EXPECT_FALSE(MainThreadDispatcher::IsMainThread());
        MainThreadDispatcher::Enqueue([] { ran += MainThreadDispatcher::IsMainThread() ? "a" : "?"; });
        failed = MainThreadDispatcher::EnqueueAsync([] { throw InvalidOperation("no"); });
        MainThreadDispatcher::Enqueue([] { ran += "c"; }, 0.5);
        MainThreadDispatcher::Enqueue([] { ran += "b"; });
    }).join();
    EXPECT_EQ(ran, "");
    RunFrame();
    EXPECT_EQ(ran, "ab");
    EXPECT_TRUE(failed.IsDone() && failed.HasFailed());
    for (int i = 0; i < 40; ++i) RunFrame();
    EXPECT_EQ(ran, "abc");
}

TEST(MainThreadDispatcher, ATaskThatTakesTooLongFails) {
    TaskSource<int> quick, slow;
    Task<int> inTime = TimeoutAfter(quick.GetTask(), 0.5), late = TimeoutAfter(slow.GetTask(), 0.5);
    RunFrame();
    quick.Set(7);
    for (int i = 0; i < 40; ++i) RunFrame();
    EXPECT_EQ(inTime.Result(), 7);
    int heard = 0;
    Task<> told = ContinueWithOnMainThread(inTime, [&](Task<int> ended) { heard = ended.Result(); });
    EXPECT_EQ(heard, 0);
    RunFrame();
    EXPECT_TRUE(told.IsDone() && heard == 7);
    EXPECT_THROW(late.Result(), TimeoutError);
}

TEST(ObjectPool, ReusesTheObjectReturnedFirst) {
    std::string package = Places::Package();
    Places::SetPackage(Places::Data());
    Files::Write(Places::Data() + "/Meter.node", "{}");
    Ref<Node> container = Node::Create("container"), elsewhere = Node::Create("elsewhere");
    ObjectPool pool(container, FindTemplate("Meter"), 2);
    ASSERT_EQ(container->ChildCount(), 2);
    Ref<Node> first = pool.Request(), second = pool.Request(), third = pool.Request();
    EXPECT_TRUE(first->IsActiveInTree() && first != second && second != third);
    EXPECT_EQ(container->ChildCount(), 3);
    second->SetParent(elsewhere);
    pool.Return(second);
    pool.Return(first);
    EXPECT_FALSE(second->IsActiveInTree());
    EXPECT_EQ(second->Parent(), container);
    EXPECT_EQ(pool.Request(), second);
    EXPECT_EQ(pool.Request(), first);
    Places::SetPackage(package);
}
