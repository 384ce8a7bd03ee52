#include "worldmap/EventWorldMapMgr.h"

#include "core/app/Utils.h"
#include "core/game/LoadScript.h"
#include "core/game/SceneScript.h"
#include "core/services/ZoServices.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/platform/App.h"

namespace {
struct Known {
    Map<std::string, Utils::EventWorldMapDef> eventDict;
};

/// Whether all known maps have ended, so that the server may have a new one.
bool IsOver() {
    for (const auto& entry : Static<Known>().eventDict)
        if (entry.value.endTime > ZoServices::Now()) return false;
    return true;
}
}  // namespace

Task<> EventWorldMapMgr::RequestEventInfo() {
    Static<Known>().eventDict.Clear();
    auto events = co_await Utils::CheckWorldMapEvent();
    if (!events) co_return;
    for (const Utils::EventWorldMapDef& event : *events)
        if (auto& known = Static<Known>().eventDict; !known.Contains(event.worldMap))
            known.Add(event.worldMap, event);
}

int64_t EventWorldMapMgr::MapCountdownSpin(std::string_view map) {
    const Utils::EventWorldMapDef* event = Static<Known>().eventDict.Find(map);
    int64_t now = event ? ZoServices::Now() : 0;
    return event && event->startTime < now && now < event->endTime ? event->endTime - now : 0;
}

void EventWorldMapMgr::Register() {
    LoadScript::Read(LoadScriptID::Events, [] { RequestEventInfo().Forget(); });
    App::Paused().Add(+[](bool isPaused) {
        if (!isPaused && ZoServices::IsReady()) RequestEventInfo().Forget();
    });
    SceneScript::At(SceneMoment::StaysOpen, [] {
        if (IsOver() && ZoServices::IsReady()) RequestEventInfo().Forget();
    });
}
