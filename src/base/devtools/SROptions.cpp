#include "devtools/SROptions.h"

#include "core/services/ServiceLocator.h"
#include "devtools/ConsoleCommands.h"
#include "engine/files/Preferences.h"
#include "engine/platform/DeveloperPanel.h"
#include "foundation/logging/PlatformNativeLogger.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/merge/DrawnObject.h"
#include "save/store/IPersistencyService.h"
#include "server/client/RequestManager.h"
#include "ui/ToastMgr.h"

namespace {
constexpr const char *k_readConfFiles = "IsReadConfFilesFromCheatingTool",
                     *k_unreachable = "DEBUG_UseGoogleServer", *k_servicesLog = "DEBUG_ServicesLog";
}

void SROptions::InitConsole() {
    if (!ConsoleCommands::Exists()) Node::Create("Commonds")->AddComponent<ConsoleCommands>();
}

ConsoleCommands& SROptions::Commands() {
    InitConsole();
    return *ConsoleCommands::Instance();
}

List<Ref<DrawnObject>> SROptions::GetSelectedObjects(bool withItsKind) {
    List<Ref<DrawnObject>> objects;
    Ref<DrawnObject> selected;
    if (Component_ObjectInfoBar::Exists()) selected = Component_ObjectInfoBar::Instance()->ShownObject();
    if (selected && !withItsKind) objects.Add(selected);
    if (selected && withItsKind)
        for (const Ref<DrawnObject>& object : GM_GetAllObjects([](const DrawnObject&) { return true; }))
            if (object->Definition == selected->Definition) objects.Add(object);
    if (objects.Count() == 0) ToastMgr::Toast("没有找到任何物品");
    return objects;
}
Ref<DrawnObject> SROptions::GetSelectedObject() {
    const List<Ref<DrawnObject>> objects = GetSelectedObjects();
    if (!objects.IsEmpty()) return objects[0];
    ToastMgr::Toast("当前未选中物品");
    return nullptr;
}
List<Ref<DrawnObject>> SROptions::GM_GetAllObjects(bool (*test)(const DrawnObject&), bool withDead) {
    List<Ref<DrawnObject>> objects;
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects()) {
        bool isLiving = !object->Dead() && object->State() != MatchStateID::Keyhole;
        if ((withDead || isLiving) && test(*object)) objects.Add(object);
    }
    return objects;
}

void SROptions::AddSuperRoot() {
    if (std::exchange(S().m_hasSuperRoot, true)) return;
    DeveloperPanel::Add("101_关卡",
                        {{"CompleteLevel", "通关当前关卡", [] { SROptionsSuperRoot::CompleteLevel(); }, -1}});
}
void SROptionsSuperRoot::CompleteLevel() {
    SROptions::Commands().Win();
}

bool SROptions::IsReadConfFilesFromPersistentDataPath() {
    return Preferences::GetText(k_readConfFiles) == "True";
}
void SROptions::SetReadConfFilesFromPersistentDataPath(bool on) {
    Preferences::SetText(k_readConfFiles, on ? "True" : "False");
}
bool SROptions::IsServicesLogOn() {
    return Preferences::GetInt(k_servicesLog) == 1;
}
void SROptions::SetServicesLog(bool on) {
    Preferences::SetInt(k_servicesLog, on);
    Preferences::SaveSoon();
    ZoLogger& log = ZoLogger::GetInstance();
    auto writer = log.GetPlugin<PlatformNativeLoggerPlugin>();
    if (on && !writer) log.AddPlugin(Make<PlatformNativeLoggerPlugin>());
    if (!on && writer) log.RemovePlugin(writer);
}
bool SROptions::UseUnreachableServer() {
    return S().m_serverInited && Preferences::GetInt(k_unreachable) == 1;
}
bool SROptions::SetUnreachableServer(bool on) {
    if (!S().m_serverInited) return false;
    Preferences::SetInt(k_unreachable, on);
    return Preferences::Save();
}
bool SROptions::InitServerTest() {
    S().m_serverInited = true;
    return UseUnreachableServer();
}

void SROptions::SetNetworkLag(bool on) {
    NetworkLag = on;
    RequestManager::Instance().DelayTime = on ? NetWorkLagTime : -1;
}

std::string SROptions::TestEventSuffix() {
    auto* store = ServiceLocator::Instance().TryGetService<IPersistencyService>();
    return store && store->GetBool(k_addsEventSuffix) ? store->GetString(k_eventSuffix) : "";
}
