#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/Log.h"
#include "engine/platform/DeveloperPanel.h"
#include "level/Level.h"
#include "objects/Register.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

ENUM(DebugItemType, None, 测试物品, 能量球2, 能量球4, 能量球5, 能量球6, 测试进入关卡道具, 钥匙A, 钥匙B)

namespace {
struct Options {
    std::string _objName;
    int _ObjNameCnt = 1;
    DebugItemType _debugItemType{};
    static Options& S() { return Static<Options>(); }
};

void Spawn(const std::string& name, int count = 1) {
    for (int i = 0; i < count; ++i) SROptions::Commands().SpawnObjectType(name);
}

void CopySelectedName() {
    if (Ref<DrawnObject> object = SROptions::GetSelectedObject())
        Options::S()._objName = object->Definition->PrefabName;
}
void SpawnSelected() {
    if (Ref<DrawnObject> object = SROptions::GetSelectedObject())
        Spawn(object->Definition->PrefabName, Options::S()._ObjNameCnt);
}

void ChooseItem(DebugItemType type) {
    Options::S()._debugItemType = type;
    LogInfo(" 改变 生成预定义物品 " + EnumText(type));
}
void SpawnChosenItem() {
    constexpr const char* names[] = {nullptr,           "Trash_Can",       "Loot_Orb_2_Root",
                                     "Loot_Orb_4_Root", "Loot_Orb_5_Root", "Loot_Orb_6_Root",
                                     "XMas_Entrance",   "Key_Leaf",        "Key_Flower"};
    auto index = size_t(Options::S()._debugItemType);  // any number, from the console
    const char* name = index < std::size(names) ? names[index] : nullptr;
    if (!name) return;
    LogInfo(std::string("将要生成物品") + name);
    Spawn(name);
}
}  // namespace

const std::string& NameToSpawn() {
    return Options::S()._objName;
}

void AddSpawnOptions() {
    DeveloperPanel::Add("102_生成物品",
                        {{"GetSelectedItemName", "提取选中物品ID", [] { CopySelectedName(); }},
                         {"SpawnObjSelected", "生成选中物品", [] { SpawnSelected(); }},
                         {"ObjName", "物品名称", Field<&Options::_objName>},
                         {"ObjNameCnt", "物品数量", Field<&Options::_ObjNameCnt>},
                         {"SpawnObj", "生成", [] {
                              const Options& options = Options::S();
                              if (!options._objName.empty()) Spawn(options._objName, options._ObjNameCnt);
                          }}});
    DeveloperPanel::Add("生成预定义物品",
                        {{"ItemType", "预定义物品", [] { return Options::S()._debugItemType; },
                          [](DebugItemType type) { ChooseItem(type); }},
                         {"SpawnObjDefine", "生成", [] { SpawnChosenItem(); }}});
    DeveloperPanel::Add("201_资源", {{"SpawnStoneBuild", "增加石材上限", [] { Spawn("Stone_Storage_1"); }},
                                     {"SpawnStone", "增加石材", [] { Spawn("Stone_5_Root"); }},
                                     {"SpawnMagicBuild", "增加宝石上限", [] { Spawn("Coin_Storage_1"); }},
                                     {"SpawnMagic", "增加宝石", [] { Spawn("Magic_Coin_5_Root"); }},
                                     {"AddHomePoint", "增加积分",
                                      [] {
                                          if (Game::InLevelOrHome())
                                              Game::S().CurrentLevel->UpdatePointsCount(10000);
                                      }},
                                     {"SpawnGoldenlife", "增加金叶", [] { Spawn("Premium_3_Root"); }}});
}
