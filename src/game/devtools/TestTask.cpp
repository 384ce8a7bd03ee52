#include "devtools/TestTask.h"

#include "engine/core/Log.h"
#include "engine/core/Waits.h"

void TestTask::Start() {
    Test1().Forget();
    TestCall().Forget();
}

Task<> TestTask::Test1() {
    Ref<TestTask> first = co_await source().GetTask();
    Ref<TestTask> second = co_await source().GetTask();
    auto name = [](const Ref<TestTask>& test) { return test ? test->GetNode()->Name() : "none"; };
    LogInfo("1 = " + name(first) + " ,2 = " + name(second));
}

Task<> TestTask::TestCall() {
    constexpr float k_seconds = 4;
    co_await Delay(k_seconds);
    source().Set(Ref<TestTask>(this));
    source().Rearm();
    Test1().Forget();
    co_await Delay(k_seconds);
    source().Set(Ref<TestTask>(this));
}
