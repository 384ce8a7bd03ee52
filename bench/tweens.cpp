// The cost per frame of animations on one core, without drawing.
#include <benchmark/benchmark.h>

#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/motion/Tweens.h"

namespace {
/// A frame with 1,000 nodes that bob, pulse or sway.
void RunningTweens(benchmark::State& state) {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    Ref<Node> board = Node::Create("board");
    for (int i = 0; i < 1000; ++i) {
        static constexpr TweenKind k_kinds[] = {TweenKind::MoveBy, TweenKind::ScaleBy, TweenKind::RotateBy};
        Tweens::Start(Node::Create("object", board),
                      {.kind = k_kinds[state.range(0) < 0 ? i % 3 : state.range(0)],
                       .seconds = 1,
                       .x = 1.5f,
                       .y = 1.5f,
                       .ease = Ease::InOutQuad,
                       .loop = TweenLoop::PingPong});
    }
    for (auto _ : state) RunFrame();
}
BENCHMARK(RunningTweens)->ArgName("kind")->DenseRange(-1, 2)->Unit(benchmark::kMicrosecond);

/// 3,000 idle objects check whether anything moves them.
void IdleQuestions(benchmark::State& state) {
    ResetEngine();
    List<Ref<Node>> nodes;
    for (int i = 0; i < 3000; ++i) nodes.Add(Node::Create("object"));
    for (int i = 0; i < 1000; ++i) Tweens::Start(nodes[i * 3], {.kind = TweenKind::PunchScale, .seconds = 1});
    for (auto _ : state) {
        int busy = 0;
        for (const Ref<Node>& node : nodes.Items()) busy += Tweens::Count(node) + Tweens::IsScaling(node);
        benchmark::DoNotOptimize(busy);
    }
}
BENCHMARK(IdleQuestions)->Unit(benchmark::kMicrosecond);
}  // namespace
