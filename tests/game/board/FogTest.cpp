#include "SmallBoard.h"
#include "board/fog/CloudDungeon.h"
#include "board/fog/Component_FogArea.h"
#include "board/fog/Component_KeyIndicator.h"
#include "board/fog/Component_KeyObject.h"
#include "board/fog/FogAreaController.h"
#include "board/friendcamp/ZoFriendCamp.h"
#include "core/game/GameSettings.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/picking/Collider.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiLabel.h"
#include "level/GameActionHandler.h"
#include "level/GoalManager.h"
#include "level/LevelGoals.h"
#include "level/Register.h"
#include "loot/LootBundle.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "shop/ShopSaveManager.h"
#include "text/LanguageManager.h"

namespace {
/// Dragon power lifts the fog "A" at 2, and "B" at 5.
struct Fog : SmallBoard {
    void SetUp() override {
        SmallBoard::SetUp();
        for (const char* name : {"Fog_Purple", "Fog_Gold", "Fog_Cloud_Dungeon", "Fog_Cloud_Dungeon_Hidden"})
            AddKind(name, R"({"DrawnObject": {}})");
        for (const char* name : {"FloatingTextPro_Fog_Goal", "FloatingTextPro_CloudDungeon_Fog_Goal"})
            AddKind(name,
                    R"({"DrawnObject": {}, "Component_FogArea": {"ExclamationIcon": "Check"},
                        "SpriteRenderer": {"sprite": ""}, "children": [{"name": "Check"}]})");
        AddKind("Key_Cloud_Dungeon", R"({"DrawnObject": {}, "Component_KeyIndicator": {}})");
        key = AddKind("House", R"({"DrawnObject": {}, "BoxCollider": {}})");
        key->RequiresCellPlacement = key->Saves = true;
    }
    static Ptr<MatchObjectDefinition> AddKind(const char* name, const char* json) {
        Put(std::string(name) + ".node", json);
        auto kind = std::make_unique<MatchObjectDefinition>();
        Ptr<MatchObjectDefinition> added = kind.get();
        kind->PrefabName = name;
        kind->RequiresCellPlacement = false;
        kind->ImmuneToDeathComponent = true;
        MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
        return added;
    }
    static FogGroupID Group(const char* name) { return ParseEnum<FogGroupID>(name).value(); }

    /// Opens the level like the game, with the save of the last one if there is any.
    void Play(const std::vector<std::string>& rows) {
        board = Node::Create("Board")->AddComponent<Board>();
        level = Make<Level>();
        level->ID = "Level_T";
        level->Data.LevelID = level->ID;
        level->Data.IsAHomeArea = isCamp;
        LevelGoals::ForgetAll();
        for (auto [group, type, power] :
             {std::tuple("A", GameActionTypeID::DragonPower, 2), {"B", goalOfB, 5}})
            level->Data.Goals().Add({.LevelID = level->ID,
                                     .GoalID = group,
                                     .FogGroup = Group(group),
                                     .ObjectiveType = type,
                                     .Count = power});
        Game::S().CurrentLevel = level;
        Game::S().GameState = GameStateID::InLevel;
        board->LoadNewBoard(level, MapData(MapOf(rows)));
        level->m_state = LevelStateID::Playing;
        level->LoadComplete = true;
        SaveData_Level::S().CurrentLoadedData = nullptr;
        board->m_fogMap.AppearUnlockFogs();
        RunFrame();
    }
    void Leave() {
        Game::S().IsChangingScenes = true;
        DestroyNow(board->GetNode());
        ResetSceneStatics();
        Game::S().IsChangingScenes = false;
    }
    void SaveAndPlayAgain(const std::vector<std::string>& rows) {
        SaveData_Level::S().CurrentLoadedData =
            std::make_shared<const SaveData_Level>(level->GetSaveDataObject());
        Leave();
        Play(rows);
    }
    Ref<Component_FogArea> Area(const char* group) { return board->m_fogMap.FogAreas[Group(group)]; }
    static bool IsMarked(const Ref<Component_FogArea>& area) {
        return area->GetComponent<DrawnObject>()->m_root->IsActiveSelf();
    }
    static void Wait(float seconds) {
        for (int frame = 0; frame < int(seconds * 60); ++frame) RunFrame();
    }
    static void SetPower(int power) {
        DrawnObject::AddDragonPower(power - DrawnObject::Here().TotalDragonPower);
        GoalManager::DragonPowerChanged();
    }

    Ptr<MatchObjectDefinition> key;
    GameActionTypeID goalOfB = GameActionTypeID::DragonPower;
    bool isCamp = false;
};
}  // namespace

TEST_F(Fog, ClearsCloudByCloudOnceItsGoalIsMetAndItIsTapped) {
    Play({"#AAAB"});
    Ref<Component_FogArea> area = Area("A");
    EXPECT_TRUE(IsMarked(area));
    EXPECT_FALSE(IsMarked(Area("B"))) << "there is no land next to it yet";
    EXPECT_EQ(board->GetLand(false).Size().x, 0) << "a single cell";
    EXPECT_NEAR(board->GetLand(true).Size().x, 4 * Board::MapGridToWorld(1, 0).x, 1e-3f);
    SetPower(1);
    area->Tapped();
    EXPECT_FALSE(area->IsClearing());
    EXPECT_EQ(area->FogGoal()->CountLabelText(), "1 / 2");
    SetPower(7);
    SetPower(0);
    EXPECT_TRUE(area->FogGoal()->Complete()) << "losing power doesn't close it again";
    area->Tapped();
    Wait(0.3f);
    LanguageManager::RefreshTexts();
    EXPECT_FALSE(area->GetNode()->Find("Check")->IsActiveSelf()) << "its sign is gone, in every language";
    EXPECT_EQ(area->Fog.Count(), 2);
    EXPECT_EQ(Places_(board->AllCells), "(0,0) (1,0)");
    Wait(0.4f);
    EXPECT_FALSE(area);
    EXPECT_EQ(Places_(board->AllCells), "(0,0) (1,0) (2,0) (3,0)");
    EXPECT_TRUE(IsMarked(Area("B")));
    EXPECT_FALSE(Area("A"));
}

TEST_F(Fog, HiddenCloudsShowOnceTheirAreaAppears) {
    Put("Levels/T.bytes", TilesetFile{"T",
                                      30,
                                      {{k_ground, k_ground, {{"prefab", "Cell_T"}}},
                                       {k_fog, k_fog, {{"Fog", "WorkFog_1"}}},
                                       {k_work, k_work, {}},
                                       {k_dead + 1, k_dead + 1, {}},
                                       {k_dead + 2, k_dead + 2, {}},
                                       {k_dead + 3, k_dead + 3, {}}}}
                              .ToBytes());
    Play({"#AA"});
    Ref<Component_FogArea> area = Area("WorkFog_1");
    ASSERT_EQ(area->Fog.Count(), 2);
    Ref<DrawnObject> cloud = area->Fog.Last();
    EXPECT_FALSE(cloud->m_root->IsActiveSelf());
    EXPECT_EQ(Board::Instance()->GetCell(2, 0), nullptr);
    area->Appear();
    RunFrame();
    EXPECT_TRUE(cloud->m_root->IsActiveSelf());
    EXPECT_NEAR(cloud->Position2D().x, Board::MapGridToWorld(2.5f, 0.5f).x, 1e-3f);
    EXPECT_FALSE(IsMarked(area));
    area->Unfog();
    EXPECT_TRUE(IsMarked(area) && area->GetComponent<SpriteRenderer>()->IsEnabled());
}

TEST_F(Fog, ALargeObjectUncoversAllItsCells) {
    key->WidthInTiles = key->HeightInTiles = 2;
    Play({"#BB", "#hB"});
    Area("A")->Unfog();
    Wait(0.3f);
    EXPECT_EQ(board->AllCells.Count(), 6);
    ASSERT_TRUE(board->GetCell(2, 1));
    EXPECT_TRUE(board->GetCell(2, 1)->Occupied());
    EXPECT_EQ(Area("B")->Fog.Count(), 0);
}

TEST_F(Fog, ALargeObjectWhoseCellsAreTakenComesInABubble) {
    Ptr<MatchObjectDefinition> orb = AddKind("Loot_Orb_1_Root", R"({"DrawnObject": {}, "LootOrb": {}})");
    Ptr<MatchObjectDefinition> stone = AddKind("Stone", R"({"DrawnObject": {}})");
    stone->RequiresCellPlacement = true;
    key->WidthInTiles = 2;
    Play({"##hB#"});
    Area("B")->Unfog();
    Wait(0.3f);
    Ref<DrawnObject> first = stone->CreateInMetaCell(MetaCell(3, 0, 1, 1));
    Area("A")->Unfog();
    Wait(0.3f);
    EXPECT_EQ(board->GetCell(3, 0)->m_occupant, first);
    ASSERT_EQ(DrawnObject::GetObjectCountOfType(orb), 1);
    EXPECT_EQ(DrawnObject::Here().DrawnObjectLists[orb].First()->m_customLootBundle->GetAllItems().Items(),
              std::vector<std::string>{"House"});
}

TEST_F(Fog, TheSaveKeepsWhatWasClearedAndTheMapDefinesTheFog) {
    Play({"#AAB"});
    SetPower(2);
    Area("A")->Tapped();
    Wait(0.3f);
    SaveAndPlayAgain({"#AA#"});
    EXPECT_EQ(Places_(board->AllCells), "(0,0) (1,0) (3,0)");
    ASSERT_TRUE(Area("A"));
    EXPECT_EQ(Area("A")->Fog.Count(), 1);
    EXPECT_FALSE(Area("B"));

    board->m_fogMap.UnlockMap(Group("A"), "");
    SaveAndPlayAgain({"#AA#"});
    Wait(0.3f);
    EXPECT_FALSE(Area("A")) << "fog that was opened permanently continues to clear";

    SaveAndPlayAgain({"BB#BB", "#AA#B"});
    EXPECT_EQ(Places_(board->AllCells), "(0,0) (1,0) (2,0) (2,1) (3,0)")
        << "the map grew at the top and at the right";
    EXPECT_EQ(Area("B")->Fog.Count(), 5);
}

TEST_F(Fog, InACampItStaysClearedAfterARestart) {
    isCamp = true;
    Play({"#CC"});
    Area("AA1")->Unfog();
    Wait(0.5f);
    GameSettings::S().CampVer = GameSettings().CampVer;
    SaveAndPlayAgain({"#CC"});
    EXPECT_EQ(board->AllCells.Count(), 3);
}

TEST_F(Fog, IsOpenedByItsKey) {
    Play({"#kKK"});
    Ref<Cell> keyhole = board->GetCell(1, 0);
    ASSERT_TRUE(keyhole->KeyObjectSilhoutte);
    EXPECT_FALSE(keyhole->Occupied());
    EXPECT_FALSE(board->EmptyLivingCells.Contains(keyhole));
    keyhole->MakeDead(1);
    SaveAndPlayAgain({"#kKK"});
    keyhole = board->GetCell(1, 0);
    Ref<Component_KeyObject> shape = keyhole->KeyObjectSilhoutte;
    ASSERT_TRUE(shape) << "it is restored with the save";
    Ref<Component_KeyIndicator> sign = shape->KeyIndicator();
    EXPECT_TRUE(sign);
    EXPECT_FALSE(shape->GetComponentInChildren<Collider>(true));
    keyhole->TryInstantHeal();
    Wait(0.1f);

    Ref<DrawnObject> object = DrawnObject::Create("House", CreateReason::Default);
    object->SetRootPosition(keyhole->Center());
    object->UpdateDragOrClickTargetCell(MetaCell(1, 0, 1, 1), {.expectCurrentTargetMetaCellToBeNull = true});
    Wait(0.1f);
    EXPECT_EQ(keyhole->m_occupant, object) << "it stays as an ordinary object";
    EXPECT_TRUE(keyhole->IsUnlocked);
    EXPECT_FALSE(shape);
    EXPECT_FALSE(sign);
    Wait(0.5f);
    EXPECT_FALSE(Area("Key_A"));
    EXPECT_EQ(board->AllCells.Count(), 4);
}

TEST_F(Fog, TheSignOverAKeyholeNamesItsKey) {
    Localization::SetLanguageCode("en");
    Localization::Import("Thing", "Term,en\nHouse,A house\n");
    key->m_locKey_Name = "Thing/House";
    Put("NGUI_InWorld_KeyObject_Popup.node",
        R"({"name": "Popup", "children": [{"name": "Note", "children": [{"name": "Name", "UiLabel": {}}]}]})");
    Play({"#kKK"});
    Ref<Node> signs = AddSigns(board);
    board->GetCell(1, 0)->KeyObjectSilhoutte->KeyIndicator()->ShowInfoPopup();
    Ref<UiLabel> name = signs->GetComponentInChildren<UiLabel>();
    ASSERT_TRUE(name);
    EXPECT_EQ(name->Text(), "A house");
}

TEST_F(Fog, AVisitorToTheCampSeesTheShapeInItsKeyhole) {
    const std::string camp = Globals::k_homeLevelID;
    for (const std::string& plot : Level::GetAdditiveMapResourceNames(camp, {}))
        Put(plot + ".bytes", MapOf({"      ", "      "}));
    const std::vector<std::string> rows{"###K##", "#k####"};
    Put(Level::GetLevelResourceName(camp) + ".bytes", MapOf(rows));
    for (int size : {1, 2}) {
        key->WidthInTiles = key->HeightInTiles = size;
        Play(rows);
        key->CreateInMetaCell(MetaCell(4, 0, size, size));
        RunFrame();
        ZoFriendCamp visited(level->GetSaveDataObject(), {});
        std::string things;
        for (const SaveData_DrawnObject& record : visited.level.m_drawnObjectsData)
            things += visited.IsShapeOfKey(record) ? "shape " : "key ";
        EXPECT_EQ(things, "shape key ") << size;
        Leave();
    }
}

TEST_F(Fog, AKeyHeldOverItsKeyholeOpensItEvenIfTheLandDies) {
    Play({"#kKK"});
    Ref<DrawnObject> object = key->CreateInMetaCell(MetaCell(0, 0, 1, 1));
    RunFrame();
    object->Select();
    object->FollowPlayerTo(MetaCell(1, 0, 1, 1));
    Wait(0.5f);
    board->GetCell(1, 0)->MakeDead(1);
    Wait(1.5f);
    EXPECT_FALSE(Area("Key_A"));
    EXPECT_TRUE(object->Idle());
}

TEST_F(Fog, AKeySavedWhileOverItsKeyholeOpensItAtTheNextLoad) {
    Play({"#kKK"});
    Ref<DrawnObject> object = key->CreateInMetaCell(MetaCell(0, 0, 1, 1));
    RunFrame();
    object->Select();
    object->UpdateDragOrClickTargetCell(MetaCell(1, 0, 1, 1));
    Wait(0.5f);
    ASSERT_TRUE(Area("Key_A"));
    SaveAndPlayAgain({"#kKK"});
    Wait(0.5f);
    EXPECT_FALSE(Area("Key_A"));
    EXPECT_EQ(DrawnObject::GetObjectCountOfType(key), 1);
}

TEST_F(Fog, FogOpenedByAKeyAlsoClearsAfterTheNextLoad) {
    Play({"#k KK"});  // across the water, where no marker is shown
    EXPECT_FALSE(IsMarked(Area("Key_A")));
    CloudDungeon::UnlockCloudDungeon(Group("Key_A"), false);
    SaveAndPlayAgain({"#k KK"});
    Wait(0.5f);
    EXPECT_FALSE(Area("Key_A"));
}

TEST_F(Fog, DeveloperToolsOpenAllKeyholes) {
    Play({"#kKK##"});
    board->GetCell(1, 0)->MakeDead(3);
    EXPECT_EQ(board->QueryKeyHole().Count(), 1);
    EXPECT_TRUE(board->QueryKeyHole().Get("House").keyHole);
    board->UnlockAllKeyHole().Forget();
    EXPECT_FALSE(Area("Key_A")->IsClearing()) << "its land is healed first";
    Wait(1);
    EXPECT_FALSE(Area("Key_A"));
    EXPECT_TRUE(board->QueryKeyHole().IsEmpty());
    EXPECT_EQ(DrawnObject::GetObjectCountOfType(key), 1) << "the key exists, too";
    Board::RemoveDrawn(key, nullptr);
    Wait(1);
    EXPECT_EQ(DrawnObject::GetObjectCountOfType(key), 0);
}

TEST_F(Fog, DeveloperToolsListKeysAndRecreateKeyholes) {
    key->HasChain = true;
    key->ChainPosition = 5;
    Ptr<MatchObjectDefinition> lesser = AddKind("Hut", R"({"DrawnObject": {}})");
    lesser->HasChain = lesser->RequiresCellPlacement = true;
    lesser->ChainPosition = 3;
    Play({"#kKK####"});
    for (int x : {4, 5}) lesser->CreateInMetaCell(MetaCell(x, 0, 1, 1));
    Ref<DrawnObject> house = key->CreateInMetaCell(MetaCell(6, 0, 1, 1));
    RunFrame();
    auto keyhole = board->QueryKeyHole().Get("House");
    EXPECT_EQ(keyhole.prefab, house);
    EXPECT_EQ(keyhole.GetChainInfo(), "等级5 - 数量1\n等级3 - 数量2\n");

    AddLevelOptions();
    LogCapture log;
    DeveloperPanel::Use("PrintKeyHoles");
    EXPECT_TRUE(log.Has("House")) << log.Text();

    Ref<Cell> cell = board->GetCell(1, 0);
    Ref<Component_KeyObject> old = cell->KeyObjectSilhoutte;
    DeveloperPanel::Use("ReCreateKeyHole");
    Wait(1);
    EXPECT_FALSE(old);
    EXPECT_TRUE(cell->KeyObjectSilhoutte);
    EXPECT_FALSE(board->EmptyLivingCells.Contains(cell));
}

TEST_F(Fog, RepairingDeadLandPutsTheMapsObjectsBack) {
    Ptr<MatchObjectDefinition> orb = AddKind("Loot_Orb_1_Root", R"({"DrawnObject": {}, "LootOrb": {}})");
    orb->Categories.Add(CategoryID::LootOrbs);
    Ptr<MatchObjectDefinition> wide = AddKind("Wide", R"({"DrawnObject": {}})");
    wide->RequiresCellPlacement = true;
    wide->WidthInTiles = 2;
    Play({"####", "#H##", "####"});
    ASSERT_TRUE(wide->CreateInMetaCell(MetaCell(0, 0, 2, 1)));
    board->GetCell(0, 0)->MakeDead(1);
    Ref<DrawnObject> stray = board->GetCell(1, 1)->m_occupant;
    stray->Footprint().Vacate(stray);
    stray->OccupyMetaCell(MetaCell(2, 1, 1, 1));
    for (int x : {1, 2}) board->GetCell(x, 1)->MakeDead(1);
    Task<bool> repair = board->FixDeathCell();
    Wait(1);
    EXPECT_TRUE(repair.Result());
    EXPECT_FALSE(stray);
    EXPECT_TRUE(board->GetCell(1, 1)->Occupied());
    EXPECT_FALSE(board->GetCell(2, 1)->Occupied());
    EXPECT_TRUE(board->EmptyLivingCells.Contains(board->GetCell(1, 0))) << "only its other half was dead";
    EXPECT_EQ(DrawnObject::GetObjectCountOfType(key), 1);
    EXPECT_EQ(DrawnObject::GetObjectCountOfType(orb), 1) << "the house wasn't duplicated";
}

TEST_F(Fog, OnlyPremiumLandMayStayUnderItAndMustBeBought) {
    goalOfB = GameActionTypeID::PremiumLand4;
    Play({"A#B"});
    EXPECT_EQ(board->m_fogMap.PremiumFogAreas.Get(4), Area("B"));
    EXPECT_EQ(board->m_fogMap.GetPremiumFogArea(goalOfB), Area("B"));
    EXPECT_FALSE(board->IsAllLandHealed_ExcludingFoggedPremium());
    Area("A")->Unfog();
    Wait(0.3f);
    EXPECT_TRUE(board->IsAllLandHealed_ExcludingFoggedPremium());
    SetPower(5);
    Area("B")->Tapped();
    EXPECT_FALSE(Area("B")->IsClearing()) << "it has to be bought first";
    ShopSaveManager::S().PremiumLands[3] = true;
    Area("B")->Tapped();
    EXPECT_TRUE(Area("B")->IsClearing());
}

TEST_F(Fog, TheMapAssignsWorkToObjects) {
    WorkDefinition::All().Add("Dig", {.Id = "Dig", .QuestId = "Order"});
    Play({"W#H"});
    Ref<Component_VezWorkerBar> bar = board->GetCell(0, 0)->m_occupant->WorkBar;
    ASSERT_TRUE(bar);
    EXPECT_EQ(bar->Work().Id, "Dig");
    EXPECT_FALSE(board->GetCell(2, 0)->m_occupant->WorkBar);
}

TEST_F(Fog, LandUncoveredFromFogRemembersItsArea) {
    WorkDefinition::All().Add("Dig", {.Id = "Dig", .QuestId = "Order"});
    key->InfiniteTaps = true;
    Play({"w#A"});
    FogGroupID area = board->m_fogMap.GetFogGroupId(0, 0);
    Area("A")->Unfog();
    Wait(3);
    ASSERT_TRUE(board->GetCell(0, 0));
    EXPECT_EQ(board->GetCell(0, 0)->m_occupant->WorkBar->fogGroupID, area);
}

TEST_F(Fog, ThePlayerCanHideAllMarkersExceptThoseClearing) {
    Play({"A#B"});
    Area("A")->Unfog();
    FogAreaController::GetInstance().SetFogAreaVisible(false);
    EXPECT_TRUE(IsMarked(Area("A")));
    EXPECT_FALSE(IsMarked(Area("B")));
    EXPECT_EQ(GameSettings::S().LevelUIDisabled, 1);
    board->GetCell(1, 0)->WorkKey = Group("WorkFog_1");
    board->GetCell(1, 0)->CheckUnlockWorkFog();
    EXPECT_FALSE(IsMarked(Area("B"))) << "that fog has already gone";
    SetPower(5);
    EXPECT_TRUE(IsMarked(Area("B"))) << "its state has changed";
    EXPECT_EQ(GameSettings::S().LevelUIDisabled, 0);
}

TEST_F(Fog, HiddenMarkersStayHiddenWhenTheFogBesideThemClears) {
    isCamp = true;
    Play({"AB", "##"});
    Area("A")->Unfog();
    FogAreaController::GetInstance().SetFogAreaVisible(false);
    Wait(0.5f);
    EXPECT_FALSE(board->m_fogMap.FogAreas.ContainsKey(Group("A")));
    EXPECT_FALSE(IsMarked(Area("B")));
    FogAreaController::GetInstance().SetFogAreaVisible(true);
    EXPECT_TRUE(IsMarked(Area("B")));
}
