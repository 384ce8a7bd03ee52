#include "core/game/SceneScript.h"

#include <map>
#include <vector>

#include "engine/core/Event.h"

namespace {
std::vector<void (*)()>& ActsAt(SceneMoment moment) {
    static auto* acts = new std::map<SceneMoment, std::vector<void (*)()>>;
    return (*acts)[moment];
}
}  // namespace

void SceneScript::At(SceneMoment moment, void (*act)()) {
    ActsAt(moment).push_back(act);
}

void SceneScript::Run(SceneMoment moment) {
    for (void (*act)() : ActsAt(moment)) try {
            act();
        } catch (...) {
            ReportCaughtError("what a scene begins with");
        }
}
