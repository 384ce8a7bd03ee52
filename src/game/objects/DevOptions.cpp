#include <fmt/format.h>

#include "board/fog/Component_FogArea.h"
#include "board/fog/FogAreaController.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "creatures/MonsterScale.h"
#include "creatures/OwnedMonsterManager.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/DeveloperPanel.h"
#include "level/Component_LevelMeter.h"
#include "loot/LootOrb.h"
#include "loot/LootTable.h"
#include "objects/Register.h"
#include "objects/behaviours/Component_Spawner.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/infobar/MagnetController.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MasterObjectMover.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ToastMgr.h"
#include "save/records/OwnedMonstersRecord.h"
#include "ui/HUDButtonSpotManager.h"
#include "ui/InLevel_UIEventHandler.h"
#include "worldmap/discoveries/Menu_ItemsDiscovered.h"

namespace {
struct Options {
    std::string NewItemDiscovery;
    static Options& S() { return Static<Options>(); }
};

// ---- Discoveries and reports ----

void Discover() {
    const std::string& name = Options::S().NewItemDiscovery;
    if (name.empty()) return ToastMgr::Toast("没有填写物品");
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(name);
    if (!kind) return ToastMgr::Toast("找不到物品:" + name);
    if (Menu_ItemsDiscovered::S().NewDiscoveryList.Contains(kind)) return ToastMgr::Toast("已经包含该物品");
    kind->m_discoveryState = DiscoveryItemStateID::JustDiscoveredAndUnlockable;
    Menu_ItemsDiscovered::AddToNewDiscoveryList(kind);
    HUDButtonSpotManager::UpdateButtonVisibility();
}

void PrintSprites() {
    for (const Ref<DrawnObject>& object : SROptions::GetSelectedObjects()) {
        LogError("DrawnObject: " + object->ToString());
        for (const Ref<SpriteRenderer>& renderer : object->GetComponentsInChildren<SpriteRenderer>(true)) {
            Ptr<Sprite> sprite = renderer->GetSprite();
            if (!sprite) continue;
            LogError("SpriteName = " + sprite->Name());
            const Texture* texture = sprite->GetTexture();
            if (!texture) {
                LogError("该sprite没有texture");
                continue;
            }
            float width = float(texture->Width()), height = float(texture->Height());
            Rect area = sprite->Area();
            LogError(fmt::format("Texture = {} {}x{}", sprite->Name().substr(0, sprite->Name().find('/')),
                                 width, height));
            LogError(fmt::format("textureRect = ({}, {}, {}, {})", area.x * width, area.y * height,
                                 area.width * width, area.height * height));
            LogError(fmt::format("textureRectOffset = ({}, {})", sprite->Pivot().x * area.width * width,
                                 sprite->Pivot().y * area.height * height));
        }
    }
}

void QueryAllOwnedMonsterPower() {
    if (!Game::IsLoaded()) return;
    OwnedMonsterManager::UpdateAllOwnedMonsterDataFromCurrentLevel();
    int total = 0;
    std::string list;
    for (const auto& [guid, record] : OwnedMonsterManager::GetSaveData().OwnedMonsters) {
        Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(record.m_prefabName);
        int power = kind ? kind->DragonPower : 0;
        total += power;
        list += fmt::format("{} {}: {}\n", record.m_prefabName, guid, power);
    }
    list += fmt::format("精灵之力: {}", total);
    LogInfo(list);
    Files::Write(Files::Join(Places::Data(), "DragonPower.txt"), list);
}

// ---- What the selected object can do ----

Ref<DrawnObject> SelectedOnBoard() {
    if (Board::Exists()) return SROptions::GetSelectedObject();
    ToastMgr::Toast("没有找到地图");
    return nullptr;
}
template <class T>
Ref<T> PartOfSelected(const char* name) {
    Ref<DrawnObject> object = SelectedOnBoard();
    Ref<T> part = object ? object->GetComponent<T>() : nullptr;
    if (object && !part) ToastMgr::Toast(fmt::format("当前选中物品 没有{}组件", name));
    return part;
}

Task<> PullAlikeObjects() {
    if (Ref<DrawnObject> object = SelectedOnBoard()) co_await MagnetController::Magnet(object, false);
}

template <int tenths>
void SetDrawnScale() {
    for (const Ref<DrawnObject>& object : SROptions::GetSelectedObjects())
        object->Test_UpdateScale(tenths / 10.f);
}

// ---- Where a spawner's things can land ----

void Mark(Vector2 place, const char* label) {
    Ref<DrawnObject> orb = LootOrb::Create("Flower_1", CreateReason::DebugTools);
    if (!orb) return;
    orb->SetRootPosition(place);
    orb->SetLabel(label);
}

/// The result depends on the size of a random thing, so another try may show other places. The old way
/// measures from the object's root, and marks that too.
void ShowReach(bool isOldWay) {
    Ref<DrawnObject> object = SROptions::GetSelectedObject();
    if (!object) return;
    const SpawnBehaviorDefinition* spawns = object->Definition->SpawnDefinition.get();
    if (!spawns || !object->m_spawnComponent) return ToastMgr::Toast("选中物品未包含 Component_Spawner 组件");
    Ptr<LootTable> table = LootTable::GetLoot_CreateIfNecessary(spawns->SpawnNearby);
    Ptr<MatchObjectDefinition> drop = table ? MatchObjectDefinition::Find(table->DropPrefab()) : nullptr;
    if (!drop) return;
    MetaCellSearch search{.width = drop->WidthInTiles,
                          .height = drop->HeightInTiles,
                          .anchor = object->Position2D(),
                          .innerWidth = object->Definition->WidthInTiles,
                          .innerHeight = object->Definition->HeightInTiles,
                          .allowOverlapOfCenter = false,
                          .maximumRadius = spawns->SpawnRadius,
                          .type = CellProximitySearchTypeID::RandomFromAll};
    Ref<Cell> center;
    if (isOldWay) {
        center = Board::Instance()->GetCellNear(search.anchor);
        Mark(center->Center(), "中心点");
    } else if (const MetaCell& footprint = object->Footprint()) {
        search.anchor = footprint.Anchor()->Center();
        search.innerWidth = footprint.m_widthInCells;
        search.innerHeight = footprint.m_heightInCells;
    }
    for (const MetaCell& place : Board::Instance()->GetMetaCellsNear(search))
        if (place.Anchor() != center) Mark(place.Center, "覆盖点");
}

// ---- What the screen shows ----

void Flip(const Ref<Node>& node) {
    if (node) node->SetActive(!node->IsActiveSelf());
}
void FlipHud() {
    if (!InLevel_UIEventHandler::Exists()) return;
    const InLevel_UIEventHandler& hud = *InLevel_UIEventHandler::Instance();
    Flip(hud.hudContainer->Parent());
    Flip(hud.infoPanelContainer);
}
void FlipInWorldUI() {
    if (Board::Exists()) Flip(Board::InWorldUIRoot());
}
void FlipFogSigns() {
    for (const Ref<Component_FogArea>& area : FindComponents<Component_FogArea>(true))
        Flip(area->GetNode()->Parent());
}

void ReloadFirstFog() {
    if (Board::Exists())
        Board::Instance()->RecreateEntitiesUnderTargetGroup(
            {ParseEnum<FogGroupID>("A").value(), ParseEnum<FogGroupID>("B").value()});
}

void SetAnimationSpeed(float speed) {
    if (speed > 0) Component_ObjectInfoBar::S().AnimationSpeed = speed;
}

void AddTestOptions() {
    DeveloperPanel::Add(
        "功能测试",
        {{"ShowAllFogArea", "显示所有迷雾", [] { return (GameSettings::S().LevelUIDisabled & 1) == 0; },
          [](bool isShown) { FogAreaController::GetInstance().SetFogAreaVisible(isShown); }},
         {"AllowTapTapToSwapObjects", "点击另一物品交换位置",
          Field<&MasterObjectMover::Switches::AllowTapTapToSwapObjects>},
         {"MouseDownOnNewObjectAlwaysSelectsNewObject", "按下新物品立即选中",
          Field<&MasterObjectMover::Switches::MouseDownOnNewObjectAlwaysSelectsNewObject>},
         {"DragonPowerHeadlineStyle", "精灵之力飘字样式",
          Field<&DrawnObject::Statics::DragonPowerHeadlineStyle>},
         {"TestFunctionMagnet", "磁铁", [] { return PullAlikeObjects(); }},
         {"TestFunctionSetInactivation", "变成风景",
          [] {
              if (Ref<DrawnObject> object = SelectedOnBoard()) object->SetInactivation();
          }},
         {"TestFunctionRandom1X1", "随机生成物品", [] {
              if (auto spawner = PartOfSelected<Component_Spawner>("Component_Spawner"))
                  spawner->TrySpawnRandom();
          }}});
    DeveloperPanel::Add("测试",
                        {{"TestSetRemaining", "设置选中物品的倒计时10s",
                          [] {
                              if (auto meter = PartOfSelected<Component_LevelMeter>("Component_LevelMeter"))
                                  meter->Debug_SetTimeRemaining(10);
                          }},
                         {"SwitchLevelUIDisplay", "切换关卡UI显示", [] { FlipHud(); }},
                         {"SwitchLevelWordGogDisplay", "切换关卡世界提示雾显示", [] { FlipFogSigns(); }},
                         {"SwitchLevelWordUIDisplay", "切换关卡世界UI显示", [] { FlipInWorldUI(); }},
                         {"ReloadEntitysFromMap", "重新加载指定地块", [] { ReloadFirstFog(); }},
                         {"SetDrawnScale9", "设置选中物体的缩放0.9", &SetDrawnScale<9>},
                         {"SetDrawnScale7", "设置选中物体的缩放0.7", &SetDrawnScale<7>},
                         {"SetDrawnScale5", "设置选中物体的缩放0.5", &SetDrawnScale<5>},
                         {"SetDrawnScale3", "设置选中物体的缩放0.3", &SetDrawnScale<3>},
                         {"SetDrawnScale2", "设置选中物体的缩放0.2", &SetDrawnScale<2>},
                         {"SetMonsterScale1", "设置精灵缩放等级1", [] { MonsterScale::SetLevel(0); }},
                         {"SetMonsterScale2", "设置精灵缩放等级2", [] { MonsterScale::SetLevel(1); }},
                         {"QueryAllDragonPower", "计算精灵之力", [] { QueryAllOwnedMonsterPower(); }}});
}
}  // namespace

void AddObjectOptions() {
    DeveloperPanel::Add("Debug", {{"NewItemDiscovery", "新发现物品", Field<&Options::NewItemDiscovery>, 11},
                                  {"TestAddNewDiscoveryItem", "添加新的发现物品", [] { Discover(); }, 12},
                                  {"PrintRendererInfo", "打印render信息", [] { PrintSprites(); }}});
    AddTestOptions();
    DeveloperPanel::Add("动画速度", {{"DengPaoSpeed", "设置动画速度",
                                      [] { return Component_ObjectInfoBar::S().AnimationSpeed; },
                                      [](float speed) { SetAnimationSpeed(speed); }}});
    DeveloperPanel::Add("开发测试_周围生成物品",
                        {{"ShowAllCoveredTiled", "显示覆盖的地块", [] { ShowReach(false); }},
                         {"ShowAllCoveredTiled_old", "显示覆盖的地块(旧版)", [] { ShowReach(true); }}});
}
