#include "reports/Register.h"

#include "core/game/LoadScript.h"
#include "engine/script/Console.h"
#include "localserver/LocalServer.h"
#include "reports/InnerMetrics.h"
#include "save/engine/SaveFileKind.h"
#include "save/engine/ZoSaveLoad.h"
#include "server/client/GameServer.h"

namespace {
/// told EVENT [KEY VALUE] COUNT: checks how often it was reported to the collector, with that value.
void CheckTold(const std::vector<std::string>& words) {
    bool hasValue = words.size() > 2;
    int64_t told =
        GameServer::Inside()->CountEvents(words.at(0), hasValue ? words[1] : "", hasValue ? words.at(2) : "");
    if (std::to_string(told) != words.back())
        throw FormatError("the collector has heard " + std::to_string(told) + " times of " + words[0]);
}
}  // namespace

void RegisterReports() {
    SaveFileKind::Register<SaveData_InnerMetrics>(ZoSaveLoad::METRICS);
    ZoSaveLoad::RegisterEssential(ZoSaveLoad::METRICS, [] { return records::Export(InnerMetrics::S()); });
    LoadScript::Restore(LoadScriptID::LoadInnerMetrics, [] {
        ZoSaveLoad::Restore<SaveData_InnerMetrics>(ZoSaveLoad::METRICS, &InnerMetrics::Init);
    });
    Console::AddCommand("told", &CheckTold);
}
