#include "engine/core/Frame.h"

#include <vector>

#include "engine/core/Event.h"
#include "engine/core/MainThread.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/core/World.h"

namespace {
using Steps = std::vector<void (*)()>;

/// The core's own work comes first in every step.
std::vector<Steps>& AllSteps() {
    static std::vector<Steps> steps = [] {
        std::vector<Steps> core{size_t(FrameStep::Count), Steps()};
        auto at = [&](FrameStep step) -> Steps& { return core[size_t(step)]; };
        at(FrameStep::Clock) = {background::WaitForResults, frameclock::Advance};
        at(FrameStep::Start) = {[] { World::Get().StartAll(); }};
        at(FrameStep::Dispatch) = {mainthread::RunPosted};
        at(FrameStep::Tasks) = {background::DeliverResults, waits::RunDue};
        at(FrameStep::Update) = {[] { World::Get().UpdateAll(); }};
        at(FrameStep::BeforeLateUpdate) = {waits::RunBeforeLateUpdate, [] { World::Get().StartAll(); }};
        at(FrameStep::LateUpdate) = {[] { World::Get().LateUpdateAll(); }};
        at(FrameStep::Destroy) = {[] { World::Get().DestroyMarked(); }};
        return core;
    }();
    return steps;
}
}  // namespace

void AddToFrame(FrameStep step, void (*run)()) {
    AllSteps()[size_t(step)].push_back(run);
}

void RunFrame(bool isSeen) {
    auto isLeftOut = [&](size_t step) {
        return !isSeen && (step == size_t(FrameStep::InterfaceEvents) || step == size_t(FrameStep::Layout) ||
                           step == size_t(FrameStep::Draw));
    };
    for (size_t step = 0; step < AllSteps().size(); ++step) {
        if (isLeftOut(step)) continue;
        for (auto run : AllSteps()[step]) {
            try {
                run();
            } catch (...) {
                ReportCaughtError("a step of the frame");
            }
        }
    }
}

void StartNewComponents() {
    World::Get().StartAll();
}

void ResetEngine() {
    waits::Clear();
    tasks::EndAll();
    World::Get().Clear();
    tasks::EndAll();  // those that the nodes' last hooks started
    mainthread::DropPosted();
    ResetStatics();
    background::WaitForResults();  // no other thread uses the files from here on
}
