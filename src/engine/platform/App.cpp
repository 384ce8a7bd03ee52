#include "engine/platform/App.h"

#include <mutex>
#include <vector>

#include "engine/core/MathTypes.h"
#include "engine/platform/MainLoop.h"

namespace {
struct Held {
    std::mutex lock;
    std::vector<const std::string*> names;
};
// Work on other threads may outlast everything else.
Held& AllHeld() {
    static auto* held = new Held;
    return *held;
}
}  // namespace

Event<bool>& App::Paused() {
    return AppState::Get().paused;
}
Event<bool>& App::Focused() {
    return AppState::Get().focused;
}
Event<>& App::Quitting() {
    return AppState::Get().quitting;
}
void App::Quit(int code) {
    if (!AppState::Get().exitCode) AppState::Get().exitCode = code;
}
bool App::IsQuitting() {
    return AppState::Get().exitCode.has_value();
}
int App::FrameRate() {
    return AppState::Get().frameRate;
}
void App::SetFrameRate(int framesPerSecond) {
    AppState::Get().frameRate = Clamp(framesPerSecond, 1, 60);
}

UnfinishedWork::UnfinishedWork(std::string_view name)
    : m_name(new std::string(name), [](const std::string* held) {
          std::lock_guard guard(AllHeld().lock);
          std::erase(AllHeld().names, held);
          delete held;
      }) {
    std::lock_guard guard(AllHeld().lock);
    AllHeld().names.push_back(m_name.get());
}

std::string UnfinishedWork::Names() {
    std::lock_guard guard(AllHeld().lock);
    std::string names;
    for (const std::string* name : AllHeld().names) names += (names.empty() ? "" : ", ") + *name;
    return names;
}
