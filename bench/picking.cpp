// The cost of finding the board object under a finger.
#include <benchmark/benchmark.h>

#include "engine/core/Frame.h"
#include "engine/picking/Collider.h"

namespace {
void PickAmong3000(benchmark::State& state) {
    ResetEngine();
    Ref<Node> board = Node::Create("board");
    for (int i = 0; i < 3000; ++i) {
        Ref<Node> node = Node::Create("object", board);
        node->SetLocalPosition(Vector3(float(i % 60), float(i / 60)));
        node->AddComponent<BoxCollider>();
    }
    std::vector<char> others(size_t(state.range(0))
                             << 20);  // memory that the rest of a frame uses between two searches
    for (auto _ : state) {
        state.PauseTiming();
        for (char& each : others) ++each;
        state.ResumeTiming();
        benchmark::DoNotOptimize(Picking::First({30, 20}));
    }
}
BENCHMARK(PickAmong3000)->ArgName("MB touched between")->Arg(0)->Arg(8)->Unit(benchmark::kMicrosecond);
}  // namespace
