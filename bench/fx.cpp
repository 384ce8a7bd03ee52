// The cost per frame of idle objects on one core, without drawing.
#include <benchmark/benchmark.h>

#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "fx/motion/Component_BaseAnimTween.h"
#include "objects/merge/DrawnObject.h"

namespace {
/// 500 objects that bob and sway (1), or wait to do so (0).
void IdlingObjects(benchmark::State& state) {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    for (int i = 0; i < 500; ++i) {
        Ref<Node> node = Node::CreateInactive("object");
        node->AddComponent<DrawnObject>()->SetEnabled(false);
        auto idle = node->AddComponent<Component_BaseAnimTween>();
        idle->m_TweenPosY = 0.05f;
        idle->m_animTimePos = 1.2f;
        idle->m_TweenRot = 2;
        idle->m_animTimeRot = 1.7f;
        idle->m_randomAnimDelayMax = state.range(0) ? 0.1f : 1e9f;
        node->SetActive(true);
    }
    for (int i = 0; i < 60; ++i) RunFrame();
    for (auto _ : state) RunFrame();
}
BENCHMARK(IdlingObjects)->ArgName("moving")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);
}  // namespace
