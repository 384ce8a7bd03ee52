// What developers can do to the level, and to the selected object.
#include "core/app/SROptions.h"
#include "devtools/ConsoleCommands.h"
#include "engine/platform/DeveloperPanel.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MasterObjectMover.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"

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
    // The tap that opened this object's window has deselected it.
    if (!selected && PopupManager::First()) selected = MasterObjectMover::Instance().LastMovedObject();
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
