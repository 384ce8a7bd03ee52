#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/motion/Tweens.h"

namespace {
std::string heard;

void RunFrames(int count) {
    while (count-- > 0) RunFrame();
}
bool IsExactly(Vector3 a, Vector3 b) {
    return a.x == b.x && a.y == b.y && a.z == b.z;
}

struct Tweening : testing::Test {
    void SetUp() override {
        heard.clear();
        parent->SetLocalPosition({100, 0});
        parent->SetLocalAngles({0, 0, 90});
        node->SetLocalPosition({1, 2, 3});
        node->SetLocalScale({2, 3, 4});
        node->SetLocalAngles({0, 180, 350});
    }
    Callback<void()> Say(const char* what) {
        return {node, [=] { heard += what; }};
    }
    Ref<Node> parent = Node::Create("parent"), node = Node::Create("node", parent);
};
}  // namespace

TEST(Ease, EveryCurveGoesFromStartToEnd) {
    for (const EnumInfo::Value& each : EnumInfoOf(Ease()).Values()) {
        Ease ease = Ease(each.value);
        EXPECT_EQ(Eased(ease, 0), 0) << each.name;
        EXPECT_EQ(Eased(ease, 1), ease == Ease::Punch ? 0 : 1) << each.name;
        float last = 0, least = 0, most = 0;
        for (int i = 1; i <= 1000; ++i) {
            float now = Eased(ease, float(i) / 1000);
            EXPECT_LT(std::abs(now - last), 0.05f) << each.name << " jumps at " << i;
            least = std::min(least, now);
            most = std::max(most, now);
            last = now;
        }
        EXPECT_GT(least, -0.6f) << each.name;
        EXPECT_LT(most, 1.6f) << each.name;
    }
    EXPECT_FLOAT_EQ(Eased(Ease::OutQuad, 0.5f), 0.75f);
    EXPECT_FLOAT_EQ(Eased(Ease::InOutCubic, 0.25f), 0.0625f);
    EXPECT_FLOAT_EQ(Eased(Ease::OutBounce, 0.5f), 0.765625f);
}

TEST_F(Tweening, EachKindReachesItsEnd) {
    struct Case {
        TweenRequest request;
        Vector3 position{1, 2, 3}, scale{2, 3, 4};
        float angle = 350;
    } cases[] = {
        {{.kind = TweenKind::MoveTo, .x = 5, .y = 6}, {5, 6, 3}},
        {{.kind = TweenKind::MoveTo, .isLocal = false, .x = 100, .y = 7}, {7, 0, 3}},
        {{.kind = TweenKind::MoveBy, .x = 5, .y = 6}, {6, 8, 3}},
        {{.kind = TweenKind::MoveBy, .isLocal = false, .x = 5, .y = 6}, {7, -3, 3}},
        {{.kind = TweenKind::ScaleTo, .x = 0, .y = 1}, {1, 2, 3}, {0, 1, 4}},
        {{.kind = TweenKind::ScaleBy, .x = 2, .y = 2}, {1, 2, 3}, {4, 6, 4}},
        {{.kind = TweenKind::RotateTo, .x = 20}, {1, 2, 3}, {2, 3, 4}, 20},
        {{.kind = TweenKind::RotateBy, .x = -40}, {1, 2, 3}, {2, 3, 4}, 310},
    };
    for (Case& each : cases) {
        SetUp();
        each.request.seconds = 0.5f;
        each.request.delay = 0.5f;
        each.request.onComplete = Say("x");
        Tweens::Start(node, each.request);
        RunFrames(29);
        EXPECT_TRUE(IsExactly(node->LocalPosition(), {1, 2, 3})) << EnumText(each.request.kind);
        RunFrames(30);
        EXPECT_EQ(heard, "");
        EXPECT_EQ(Tweens::Count(node), 1);
        RunFrame();
        EXPECT_EQ(heard, "x");
        EXPECT_EQ(Tweens::Count(node), 0);
        EXPECT_EQ(node->LocalPosition(), each.position) << EnumText(each.request.kind);
        EXPECT_EQ(node->LocalScale(), each.scale) << EnumText(each.request.kind);
        EXPECT_NEAR(node->LocalAngles().z, each.angle, 1e-2) << EnumText(each.request.kind);
        EXPECT_NEAR(node->LocalAngles().y, 180, 1e-2) << EnumText(each.request.kind);
    }
}

TEST_F(Tweening, ARotationTakesTheShortWay) {
    Tweens::Start(node, {.kind = TweenKind::RotateTo, .seconds = 1, .x = 10, .ease = Ease::Linear});
    RunFrames(15);
    EXPECT_NEAR(node->LocalAngles().z, 355, 1e-2);
}

TEST_F(Tweening, PunchesAndShakesLeaveNoTrace) {
    Vector3 position(0.1f, 0.7f, 3), scale(1.1f, 0.3f, 1);
    node->SetLocalPosition(position);
    node->SetLocalScale(scale);
    Tweens::Start(node, {.kind = TweenKind::PunchScale, .seconds = 1.5f, .x = 0.5f, .y = 0.5f});
    Tweens::Start(node, {.kind = TweenKind::PunchPosition, .seconds = 1.5f, .x = 0.3f, .y = 0.1f});
    float mostScale = 0, mostX = 0;
    for (int i = 0; i < 90; ++i) {
        if (i == 7) Tweens::Start(node, {.kind = TweenKind::PunchScale, .seconds = 1, .x = 0.3f, .y = 0.3f});
        if (i == 30)
            Tweens::Start(node, {.kind = TweenKind::ShakePosition, .seconds = 0.5f, .x = 0.2f, .y = 0});
        // If the scale is reset in the middle of a punch, it has the new value once the punch is over.
        if (i == 10) node->SetLocalScale(scale);
        RunFrame();
        mostScale = std::max(mostScale, node->LocalScale().x);
        if (i > 30) mostX = std::max(mostX, std::abs(node->LocalPosition().x - position.x));
    }
    EXPECT_GT(mostScale, 1.35f);
    EXPECT_GT(mostX, 0.05f);
    EXPECT_LT(mostX, 0.25f);
    EXPECT_EQ(Tweens::Count(node), 0);
    EXPECT_TRUE(IsExactly(node->LocalPosition(), position));
    EXPECT_TRUE(IsExactly(node->LocalScale(), scale));
}

TEST_F(Tweening, SeveralAddUpAndFollowAMovingNode) {
    Tweens::Start(node, {.kind = TweenKind::MoveBy, .seconds = 0.5f, .x = 1});
    Tweens::Start(node, {.kind = TweenKind::MoveBy, .seconds = 1, .x = 10, .y = 1});
    Tweens::Start(node, {.kind = TweenKind::ShakePosition, .seconds = 0.8f, .x = 1, .y = 1});
    for (int i = 0; i < 60; ++i) {
        node->SetLocalPosition(node->LocalPosition() + Vector3(0, 0.5f));  // like a gliding camera
        RunFrame();
    }
    EXPECT_NEAR(node->LocalPosition().x, 12, 1e-3);
    EXPECT_NEAR(node->LocalPosition().y, 33, 1e-3);
}

TEST_F(Tweening, LoopsReportEveryLeg) {
    Tweens::Start(node, {.kind = TweenKind::MoveBy,
                         .seconds = 0.25f,
                         .x = 4,
                         .ease = Ease::Linear,
                         .loop = TweenLoop::PingPong,
                         .onComplete = Say("p")});
    Tweens::Start(node, {.kind = TweenKind::ScaleTo,
                         .seconds = 0.5f,
                         .x = 6,
                         .y = 3,
                         .ease = Ease::Linear,
                         .loop = TweenLoop::Loop,
                         .onComplete = Say("l")});
    Tweens::Start(node, {.kind = TweenKind::RotateBy, .seconds = 0.5f, .x = 100, .loop = TweenLoop::Loop});
    RunFrames(15);
    EXPECT_FLOAT_EQ(node->LocalPosition().x, 5);
    EXPECT_EQ(heard, "p");
    RunFrames(15);
    EXPECT_FLOAT_EQ(node->LocalPosition().x, 1);
    EXPECT_FLOAT_EQ(node->LocalScale().x, 6);
    EXPECT_EQ(heard, "ppl");
    RunFrames(15);
    EXPECT_FLOAT_EQ(node->LocalScale().x, 4);
    RunFrames(15);
    EXPECT_NEAR(node->LocalAngles().z, 190, 1e-2);
    EXPECT_EQ(heard, "pplppl");
}

TEST_F(Tweening, StoppingKeepsTheValueAndCallsNoCallback) {
    auto start = [&](const char* name, TweenKind kind) {
        return Tweens::Start(
            node, {.name = name, .kind = kind, .seconds = 1, .x = 1, .y = 1, .onComplete = Say("!")});
    };
    start("a", TweenKind::MoveBy);
    start("a", TweenKind::PunchPosition);
    start("b", TweenKind::PunchScale);
    start("b", TweenKind::ScaleTo);
    TweenHandle turning = start("c", TweenKind::RotateBy);
    Ref<Node> other = Node::Create("other");
    Tweens::Start(other, {.name = "a", .kind = TweenKind::PunchScale, .seconds = 1});
    RunFrames(5);
    EXPECT_EQ(Tweens::Count(node), 5);
    EXPECT_TRUE(Tweens::IsScaling(node));
    EXPECT_TRUE(Tweens::IsRunning(node, "a"));
    Vector3 position = node->LocalPosition(), scale = node->LocalScale();
    Tweens::Stop(node, "a");
    EXPECT_FALSE(Tweens::IsRunning(node, "a"));
    EXPECT_TRUE(Tweens::IsRunning(other, "a"));
    Tweens::StopKind(node, "punch");
    EXPECT_EQ(Tweens::Count(node), 2);
    EXPECT_TRUE(Tweens::IsScaling(node));
    Tweens::StopKind(node, "ScaleTo");
    EXPECT_FALSE(Tweens::IsScaling(node));
    RunFrames(5);
    EXPECT_TRUE(IsExactly(node->LocalPosition(), position));
    EXPECT_EQ(node->LocalScale(), scale);
    turning.Stop();
    turning.Stop();
    EXPECT_EQ(Tweens::Count(node), 0);
    Tweens::StopAll(nullptr);
    EXPECT_EQ(Tweens::Count(nullptr), 0);
    Tweens::StopAll();
    RunFrames(60);
    EXPECT_EQ(heard, "");
    DestroyNow(node);
    EXPECT_THROW(start("a", TweenKind::MoveBy), NoneError);
}

TEST_F(Tweening, PausesWithTheGamesTimeAndWithTheNode) {
    Tweens::Start(node, {.kind = TweenKind::MoveBy, .seconds = 1, .x = 60, .ease = Ease::Linear});
    RunFrame();
    Time::SetScale(0);
    RunFrames(5);
    Time::SetScale(1);
    parent->SetActive(false);
    RunFrames(5);
    parent->SetActive(true);
    EXPECT_FLOAT_EQ(node->LocalPosition().x, 2);
    RunFrame();
    EXPECT_FLOAT_EQ(node->LocalPosition().x, 3);
    TweenHandle paused = Tweens::Start(node, {.seconds = 1});
    paused.Pause();
    DestroyNow(node);
    RunFrame();
    EXPECT_FALSE(paused.IsRunning());
}

TEST_F(Tweening, AComponentCanSkipUpdatesUntilItsNodeIsStill) {
    struct Counter : Component {
        int updates = 0;
        void Update() override { ++updates; }
    };
    Ref<Counter> counter = node->AddComponent<Counter>();
    RunFrames(2);
    EXPECT_FALSE(Tweens::RestWhileMoving(node, *counter));
    RunFrames(1);
    EXPECT_EQ(counter->updates, 3);
    for (float seconds : {0.1f, 0.2f}) Tweens::Start(node, {.seconds = seconds});
    TweenHandle endless = Tweens::Start(node, {.seconds = 1, .loop = TweenLoop::Loop});
    EXPECT_TRUE(Tweens::RestWhileMoving(node, *counter));
    RunFrames(60);
    EXPECT_EQ(counter->updates, 3);
    endless.Stop();
    RunFrames(2);
    EXPECT_EQ(counter->updates, 5);
}

TEST_F(Tweening, CallbacksMayChangeEverything) {
    LogCapture log;
    Ref<Node> self = node, other = Node::Create("other");
    Tweens::Start(
        other, {.kind = TweenKind::MoveBy, .onComplete = {other, []() -> void { throw Error("broken"); }}});
    Tweens::Start(node, {.kind = TweenKind::MoveBy,
                         .onComplete = {node, [=] {
                                            for (int i = 0; i < 100; ++i)
                                                Tweens::Start(
                                                    other,
                                                    {.name = "many", .kind = TweenKind::MoveBy, .x = 1});
                                            DestroyNow(self);
                                            heard += "gone ";
                                        }}});
    Tweens::Start(node, {.kind = TweenKind::MoveBy, .onComplete = Say("never")});
    Tweens::Start({.onStep = {other,
                              [=](float) {
                                  heard += std::to_string(Tweens::Count(other));
                                  Tweens::StopAll();
                              }},
                   .onComplete = {other, [] { heard += "never"; }}});
    RunFrame();
    EXPECT_EQ(heard, "gone 100");
    EXPECT_TRUE(log.Has("broken"));
    // The next node that takes its place starts without tweens.
    EXPECT_EQ(Tweens::Count(Node::Create("new")), 0);
    EXPECT_EQ(Tweens::Count(other), 0);
}

TEST_F(Tweening, ValuesStepPauseAndEnd) {
    auto step = [&](const char* who) {
        return Callback<void(float)>{node,
                                     [=](float value) { heard += who + std::to_string(int(value)) + " "; }};
    };
    Tweens::Start({.from = 7, .to = 9, .onStep = step("a"), .onComplete = Say("done ")});
    Tweens::Start({.seconds = 0.01f, .onComplete = Say("silent ")});
    RunFrame();
    EXPECT_EQ(heard, "a9 done silent ");
    heard.clear();
    TweenHandle handle =
        Tweens::Start({.from = 60, .to = 0, .seconds = 1, .onStep = step("b"), .onComplete = Say("x")});
    RunFrames(2);
    handle.Pause();
    RunFrames(5);
    EXPECT_TRUE(handle.IsRunning());
    handle.Resume();
    handle.SetOnComplete(Say("new"));
    RunFrames(1);
    EXPECT_EQ(heard, "b59 b58 b57 ");
    heard.clear();
    RunFrames(57);
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_TRUE(heard.ends_with("b0 new"));
}
