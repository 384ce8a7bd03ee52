#include "worldmap/EventWorldMapMgr.h"

#include "core/app/Utils.h"
#include "core/game/LoadScript.h"
#include "core/game/SceneScript.h"
#include "core/services/ZoServices.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/core/Waits.h"
#include "engine/platform/App.h"

namespace {
struct Known {
    Map<std::string, Utils::EventWorldMapDef> eventDict;
    Task<> lastRequest;
};

/// Whether all known maps have ended, so that the server may have a new one.
bool IsOver() {
    for (const auto& entry : Static<Known>().eventDict)
        if (entry.value.endTime > ZoServices::Now()) return false;
    return true;
}

Task<> Ask() {
    Static<Known>().eventDict.Clear();
    auto events = co_await Utils::CheckWorldMapEvent();
    if (!events) co_return;
    for (const Utils::EventWorldMapDef& event : *events)
        if (auto& known = Static<Known>().eventDict; !known.Contains(event.worldMap))
            known.Add(event.worldMap, event);
}
}  // namespace

Task<> EventWorldMapMgr::RequestEventInfo() {
    return Static<Known>().lastRequest = Ask();
}

Task<> EventWorldMapMgr::WaitForAnswer() {
    constexpr double k_patience = 5;  // seconds
    Task<> request = Static<Known>().lastRequest;
    if (request && !request.IsDone()) co_await WhenAny(request, DelayUnscaled(k_patience));
}

int64_t EventWorldMapMgr::MapCountdownSpin(std::string_view map) {
    const Utils::EventWorldMapDef* event = Static<Known>().eventDict.Find(map);
    int64_t now = event ? ZoServices::Now() : 0;
    return event && event->startTime < now && now < event->endTime ? event->endTime - now : 0;
}

void EventWorldMapMgr::Register() {
    // At the beginning, because players who left on such a map wait for the answer before it opens.
    LoadScript::Read(LoadScriptID::Globals, [] { RequestEventInfo().Forget(); });
    App::Paused().Add(+[](bool isPaused) {
        if (!isPaused && ZoServices::IsReady()) RequestEventInfo().Forget();
    });
    SceneScript::At(SceneMoment::StaysOpen, [] {
        if (IsOver() && ZoServices::IsReady()) RequestEventInfo().Forget();
    });
}
