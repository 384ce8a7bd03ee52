// The cost of the engine's core on one processor core, without drawing.
#include <benchmark/benchmark.h>

#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/templates/ClonePlan.h"

namespace {
struct Sleeper : Component {
    int state = 0;
    float size = 1;
    std::string kind;
    void Update() override { ++state; }
    static void Describe(Fields<Sleeper>& fields) {
        fields.Add<&Sleeper::state>().Add<&Sleeper::size>().Add<&Sleeper::kind>();
    }
};

/// A board: 8,000 sleeping cells, 3,000 sleeping objects of three nodes, 300 that update.
void FrameOfABoard(benchmark::State& state) {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    Ref<Node> board = Node::Create("board");
    auto add = [&](Ref<Node> parent, bool awake) {
        Ref<Node> node = Node::Create("object", parent);
        node->AddComponent<Sleeper>()->SetEnabled(awake);
        return node;
    };
    for (int i = 0; i < 8000; ++i) add(board, false);
    for (int i = 0; i < 3000; ++i) add(add(add(board, false), false), false);
    for (int i = 0; i < 300; ++i) add(board, true);
    for (auto _ : state) RunFrame();
}
BENCHMARK(FrameOfABoard)->Unit(benchmark::kMicrosecond);

/// 5,000 instances of a template of three nodes.
void CloneTemplates(benchmark::State& state) {
    ResetEngine();
    Ref<Node> flower = Node::CreateInactive("flower");
    flower->AddComponent<Sleeper>();
    Node::Create("bud", Node::Create("stem", flower))->AddComponent<Sleeper>();
    ClonePlan plan(*flower);
    for (auto _ : state) {
        Ref<Node> board = Node::Create("board");
        for (int i = 0; i < 5000; ++i) plan.Run(board)->SetActive(true);
        state.PauseTiming();
        DestroyNow(board);
        state.ResumeTiming();
    }
}
BENCHMARK(CloneTemplates)->Unit(benchmark::kMillisecond);

void HandleTests(benchmark::State& state) {
    ResetEngine();
    std::vector<Ref<Node>> nodes;
    for (int i = 0; i < 10000; ++i) nodes.push_back(Node::Create("x"));
    for (auto _ : state) {
        int alive = 0;
        for (const Ref<Node>& node : nodes) alive += bool(node);
        benchmark::DoNotOptimize(alive);
    }
}
BENCHMARK(HandleTests)->Unit(benchmark::kMicrosecond);
}  // namespace
