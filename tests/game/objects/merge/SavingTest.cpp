#include <fmt/format.h>
#include <fmt/ranges.h>

#include <climits>
#include <cmath>

#include "Merging.h"
#include "core/events/GameEvents.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "creatures/OwnedMonsterManager.h"
#include "foundation/TimerService.h"
#include "level/Component_LevelMeter.h"
#include "loot/Currencies.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/behaviours/TrashCan.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/OwnedMonstersRecord.h"
#include "save/store/PersistencyService.h"
#include "tests/base/save/SaveTesting.h"

struct Saving : Merging {
    void SetUp() override {
        Merging::SetUp();
        ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    }
    static std::string Contents() {
        std::set<std::string> lines;
        List<Ref<DrawnObject>> all = DrawnObject::GetAllDrawnObjects();
        for (const Ref<DrawnObject>& object : all) {
            const MetaCell& place = object->Footprint();
            lines.insert(fmt::format("{}{} ({},{}) {} {} {}", object->IsTemporary ? "temporary " : "",
                                     object->PrefabName, place ? place.m_xCellIndexLowerLeft : -1,
                                     place ? place.m_yCellIndexLowerLeft : -1, object->m_tapsLeft,
                                     object->HitPoints(), object->InLockMode()));
        }
        return fmt::format("{}", fmt::join(lines, "\n"));
    }
    /// Large enough that a worker creates its save.
    Shared<ZoSyncManagerSQLite> PlayLargeLevel() {
        ServiceLocator::Instance().BootService(
            ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        Shared<ZoSyncManagerSQLite> store = StartStore();
        Play(std::vector<std::string>(8, "########"));
        level->ID = "Level_7";
        Game::S().IsPlayingGame = true;
        for (int i = 0; i < 50; ++i) Put("Seed", i % 8, i / 8);
        RunFrame();
        return store;
    }
};

TEST_F(Saving, ABoardComesBackAsItWas) {
    Kind("Seed").NumTaps = {3, 3};
    Kind("Flower").WidthInTiles = Kind("Flower").HeightInTiles = 2;
    Kind("Sprout").StartingHP = 10;
    const std::vector<std::string> rows{"######", "######", "######", "######"};
    Play(rows);
    Put("Seed", 0, 0);
    Put("Seed", 3, 3);
    Kind("Flower").CreateInMetaCell(MetaCell(4, 1, 2, 2));
    Ref<DrawnObject> sprout = Put("Sprout", 2, 2);
    RunFrame();
    sprout->DoDamage(3);
    sprout->SetLockMode(true, false);
    sprout->CustomLootBundle()->AddLoot("Flower");
    DrawnObject::GetAllDrawnObjects()[0]->m_tapsLeft = 1;
    const std::string before = Contents();
    Reopen(rows, Save());
    EXPECT_EQ(Contents(), before);
    ExpectConsistent();

    // If a kind has hit points by now, all of its objects get them.
    auto save = Save();
    Kind("Flower").StartingHP = 20;
    Reopen(rows, save);
    EXPECT_NE(Contents().find("Flower (4,1) 0 20 false"), std::string::npos) << Contents();

    // Objects of a newer version start again, in the same place, still locked and with their contents.
    Kind("Sprout").version = 2;
    Kind("Sprout").StartingHP = 40;
    Reopen(rows, save);
    EXPECT_NE(Contents().find("Sprout (2,2) 0 40 true"), std::string::npos) << Contents();
    EXPECT_TRUE(board->GetCell(2, 2)->m_occupant->HasCustomLoot());
}

TEST_F(Saving, ANewerVersionOfAKindKeepsWhatThePlayerPaidFor) {
    Merging::Put("Flower.node", R"({"name": "Flower", "DrawnObject": {}, "Component_Constructible": {},
                                    "Component_LevelMeter": {}})");
    Kind("Flower").UsesDynamicStrength = true;
    const std::vector<std::string> rows{"####", "####"};
    Play(rows);
    Ref<DrawnObject> thing = Put("Flower", 0, 0);
    Component_TrashCan::BecomeTrashcan(thing);
    Ref<DrawnObject> rubbish = Put("Seed", 2, 0);
    RunFrame();
    ASSERT_TRUE(Component_TrashCan::TakeDropped(thing, rubbish));
    thing->Constructible->Init(&Kind("Sprout"), 60, 5);
    thing->m_LevelMeterComponent->currentStatus = ItemLevelStaus::COMPLETE;
    thing->m_onTapCostPaid = true;
    thing->SetStrength(7);

    auto save = Save();
    Kind("Flower").version = 2;
    Reopen(rows, save);
    thing = board->GetCell(0, 0)->m_occupant;
    ASSERT_TRUE(thing);
    EXPECT_EQ(thing->m_LevelMeterComponent->currentStatus, ItemLevelStaus::COMPLETE);
    EXPECT_TRUE(thing->m_onTapCostPaid);
    EXPECT_EQ(thing->Strength(), 7);
    Wait(2);
    EXPECT_EQ(Count("Seed"), 1) << "nobody had confirmed it";
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 7);
    thing->Constructible->Event_SpeedUpConfirmed();
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), 2);
    thing->Constructible->AddProgress(2);
    RunFrame();
    EXPECT_EQ(Count("Sprout"), 1);
}

TEST_F(Saving, AnOrnamentKeepsItsLookItsTapsAndItsPower) {
    MatchObjectDefinition& flower = Kind("Flower");
    flower.TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
    flower.TapBehavior->RechargesTaps = flower.TapBehavior->ShrinkOnTap = true;
    flower.TapBehavior->UseRealTime = true;
    flower.TapBehavior->RechargeTapEveryNSeconds = 1;
    flower.TapRechargeMax = 4;
    flower.NumTaps = {4, 4};
    flower.DragonPower = 40;
    const std::vector<std::string> rows{"####"};
    Play(rows);
    Ref<DrawnObject> ornament = Put("Flower", 1, 0);
    RunFrame();
    ornament->m_tapsLeft = 2;
    ornament->TryRechargeTap();
    ornament->NextTapRechargeStamp -= 100;
    ornament->RefreshShrinkScaleFromTapOrHarvest();
    ornament->SetInactivation();
    auto look = [&] {
        const DrawnObject& object = *board->GetCell(1, 0)->m_occupant;
        return fmt::format("{} taps, {} large, power {}", object.m_tapsLeft, object.m_restingScale.x,
                           DrawnObject::Here().TotalDragonPower);
    };
    const std::string before = look();
    EXPECT_EQ(before, "2 taps, 0.75 large, power 40");
    for (int visit = 0; visit < 2; ++visit) {
        Reopen(rows, Save());
        EXPECT_EQ(look(), before);
    }

    // Older versions saved them without their taps.
    auto bare = Save();
    bare->m_drawnObjectsData[0].m_tapsLeft = bare->m_drawnObjectsData[0].m_startingTaps = 0;
    Reopen(rows, bare);
    EXPECT_EQ(look(), "4 taps, 1 large, power 40");

    flower.version = 2;
    Reopen(rows, Save());
    EXPECT_EQ(look(), "4 taps, 1 large, power 40");
}

TEST_F(Saving, NothingIsLostWhenTheGameHasChanged) {
    Play({"####", "####"});
    Put("Seed", 0, 0);
    RunFrame();
    auto save = std::make_shared<SaveData_Level>();
    SaveData_DrawnObject seed = Put("Sprout", 3, 1)->GetSaveDataObject();
    SaveData_DrawnObject unknown = seed;
    unknown.m_guid = 900;
    unknown.m_prefabName = "Gone";
    unknown.m_tapsLeft = 77;
    save->m_drawnObjectsData = {seed, unknown};
    Reopen({"### ", "### "}, save);  // the ground under them is gone
    std::vector<std::string> kept;
    List<Ref<DrawnObject>> all = DrawnObject::GetAllDrawnObjects();
    for (const Ref<DrawnObject>& orb : all)
        if (orb->HasCustomLoot())
            for (const SaveData_DrawnObject& record : orb->m_customLootBundle->InstanceLoot)
                kept.push_back(record.m_prefabName + std::to_string(record.m_tapsLeft));
    EXPECT_EQ(kept, (std::vector<std::string>{"Sprout0", "Gone77"}));
}

TEST_F(Saving, DamagedObjectsAreKeptWithinReachOrLeftOut) {
    Play({"####", "####"});
    auto save = std::make_shared<SaveData_Level>();
    SaveData_DrawnObject huge, nameless;
    huge.m_prefabName = "Gone";
    huge.m_exists_position = huge.m_requiresCellPlacement = true;
    huge.m_position = {NAN, 1e30f, 0};
    huge.m_widthInTiles = huge.m_heightInTiles = INT_MAX;
    save->m_drawnObjectsData = {nameless, huge};
    for (bool needsCells : {true, false}) {
        save->m_drawnObjectsData[1].m_requiresCellPlacement = needsCells;
        Reopen({"####", "####"}, save);
        List<Ref<DrawnObject>> all = DrawnObject::GetAllDrawnObjects();
        ASSERT_EQ(all.Count(), 1);
        EXPECT_TRUE(board->InBounds_WorldSpace(all[0]->Position2D()));
        EXPECT_EQ(all[0]->m_customLootBundle->GetPrefabNameAtIndex(0), "Gone");
    }
    SaveData_DrawnObject unnumbered;
    unnumbered.m_prefabName = "Seed";
    EXPECT_NE(DrawnObject::LoadFromSave_Entity(unnumbered)->Guid(), DrawnObject::k_NO_GUID);
}

TEST_F(Saving, ObjectsThatFailToLoadAreKept) {
    const std::vector<std::string> rows{"####", "####"};
    Play(rows);
    Put("Seed", 1, 0)->m_tapsLeft = 5;
    RunFrame();
    auto save = Save();
    CustomCalls::Register("Fails",
                          [](Ref<DrawnObject>, CallDetails) -> bool { throw InvalidOperation("!"); });
    Kind("Seed").Event_CreatedFunction = {"Fails"};
    Reopen(rows, save);
    EXPECT_EQ(Count("Seed"), 0);
    EXPECT_FALSE(board->GetCell(1, 0)->m_occupant);
    ASSERT_EQ(Count("Loot_Orb_1_Root"), 1);
    EXPECT_EQ(DrawnObject::GetAllDrawnObjects()[0]->m_customLootBundle->InstanceLoot.Count(), 1);

    Files::Delete(Files::Join(Places::Data(), "Loot_Orb_1_Root.node"));
    PrefabDB::Clear();
    Reopen(rows, save);
    EXPECT_TRUE(DrawnObject::GetAllDrawnObjects().IsEmpty());
    auto records = DrawnObject::GetSaveDataForAllDrawnObjects();
    ASSERT_EQ(records.size(), 1u) << "without a loot orb it stays in the save";
    EXPECT_EQ(records[0].m_prefabName, "Seed");
}

TEST_F(Saving, AnObjectSavedWhileDyingStillLeavesItsLoot) {
    const std::vector<std::string> rows{"####", "####"};
    Play(rows);
    MatchObjectDefinition& chest = Kind("Seed");
    chest.TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
    chest.TapBehavior->DieOnTap = true;
    chest.NumTaps = {1, 1};
    chest.DeathLootName = "Flower";
    Put("Seed", 0, 0);
    RunFrame();
    board->GetCell(0, 0)->m_occupant->Tapped();
    RunFrame();
    Reopen(rows, Save());
    Wait(2);
    EXPECT_EQ(Count("Seed"), 0);
    EXPECT_EQ(Count("Flower"), 1);
    ExpectConsistent();
}

TEST_F(Saving, BrokenOrSoldObjectsAreGoneEvenIfThePlayerLeavesAtOnce) {
    Play({"####"});
    static int bonuses;
    bonuses = 0;
    CustomCalls::Register("Gives_Bonus", [](Ref<DrawnObject>, CallDetails) { return ++bonuses > 0; });
    Kind("Seed").Event_DestroyedFunction = "Gives_Bonus";
    Kind("Seed").StartingHP = 10;
    Put("Seed", 0, 0);
    Put("Seed", 2, 0);
    RunFrame();
    EXPECT_TRUE(board->GetCell(0, 0)->m_occupant->DoDamage(10));
    auto broken = Save();
    EXPECT_EQ(broken->m_drawnObjectsData.size(), 2u) << "its bonus hasn't been given yet";
    EXPECT_TRUE(board->GetCell(2, 0)->m_occupant->TrySetToSetToDying(DeathReasonID::Sold));
    EXPECT_EQ(Save()->m_drawnObjectsData.size(), 1u) << "the player has received its price";

    Game::S().IsChangingScenes = true;
    GameEventBeforeLeaveCamp::Fire();
    Game::S().IsChangingScenes = false;
    EXPECT_EQ(bonuses, 2);
    EXPECT_TRUE(Save()->m_drawnObjectsData.empty());

    // After a crash it finishes breaking, and only that one.
    Reopen({"####"}, broken);
    Wait(2);
    EXPECT_EQ(bonuses, 3);
    EXPECT_EQ(Count("Seed"), 1);
}

TEST_F(Saving, TapsRechargeWhileTheGameIsClosed) {
    Play({"##"});
    MatchObjectDefinition& kind = Kind("Seed");
    kind.TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
    kind.TapBehavior->RechargesTaps = 1;
    kind.TapBehavior->UseRealTime = true;
    kind.TapBehavior->RechargeTapEveryNSeconds = 100;
    kind.TapRechargeMax = 5;
    kind.NumTaps = {5, 5};
    struct Case {
        int secondsLate, taps, secondsLeft;
    };
    for (Case each : {Case{-30, 1, 30}, {250, 4, 50}, {1000, 5, 0}}) {
        SaveData_DrawnObject record;
        record.m_prefabName = "Seed";
        record.m_exists_tapsLeft = true;
        record.m_tapsLeft = 1;
        record.m_nextTapRechargeStamp = ZoServices::GetTimerService().UtcNowStamp() - each.secondsLate;
        Ref<DrawnObject> seed = DrawnObject::LoadFromSave_Entity(record, true);
        EXPECT_EQ(seed->m_tapsLeft, each.taps);
        EXPECT_NEAR(seed->m_tapRechargeTimer ? seed->m_tapRechargeTimer->TimeLeft() : 0, each.secondsLeft, 1);
        seed->DestroyDrawnObject_Immediate(DeathReasonID::Debug);
    }
}

TEST_F(Saving, TheFileOfManyDragonsIsPreparedByAWorker) {
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    Shared<ZoSyncManagerSQLite> store = StartStore();
    Play(std::vector<std::string>(2, "########"));
    level->ID = "Level_7";
    Game::S().IsPlayingGame = true;
    auto saved = [&] { return store->GetGameState(ZoSaveLoad::MONSTERS).GetSyncObject(0).GetCount(); };
    SaveData_OwnedMonsters owned;
    for (int count : {20, 21}) {
        while (owned.OwnedMonsters.Count() < count) {
            SaveData_DrawnObject dragon;
            dragon.m_guid = uint64_t(owned.OwnedMonsters.Count() + 1);
            dragon.m_prefabName = "Dragon";
            owned.OwnedMonsters.Add(dragon.m_guid, dragon);
        }
        OwnedMonsterManager::Init(owned);
        ZoSaveLoad::AutoSaveLevel();
        EXPECT_EQ(saved(), 20);
        for (int i = 0; i < 3; ++i) RunFrame();
        EXPECT_EQ(saved(), count);
    }
}

TEST_F(Saving, AnAutosaveNeverReplacesNewerData) {
    Shared<ZoSyncManagerSQLite> store = PlayLargeLevel();
    auto saved = [&] { return store->GetGameState("Level_7").GetSyncObject(2).GetCount(); };
    ZoSaveLoad::AutoSaveLevel();
    EXPECT_EQ(saved(), 0) << "it is written in the background";
    for (int i = 0; i < 3; ++i) RunFrame();
    EXPECT_EQ(saved(), 50);

    ZoSaveLoad::AutoSaveLevel();
    Put("Seed", 7, 7);
    ZoSaveLoad::SaveLevel(level, SyncType::Synchronous).Forget();
    for (int i = 0; i < 5; ++i) RunFrame();
    EXPECT_EQ(saved(), 51);

    ZoSaveLoad::AutoSaveLevel();
    ZoSaveLoad::ClearGameDataAsync("Level_7");
    Game::S().CurrentLevel = Make<Level>();
    for (int i = 0; i < 5; ++i) RunFrame();
    EXPECT_EQ(saved(), 0) << "the level has been left";
}

TEST_F(Saving, WithoutADatabaseALevelIsOnlySavedOnceItsFileIsWritten) {
    PlayLargeLevel();
    ZoSyncManager::SetEnabled(false);
    ZoLocalSaveManager& files = ZoSaveLoad::S().localManager.emplace("single");
    for (bool isOver : {false, true}) {
        Game::S().DeleteCurrentLevel = isOver;
        const std::string file = files.GetFilePath(isOver ? "Level_7_stats" : "Level_7");
        Files::Delete(file);
        Files::MakeFolder(file);  // blocks the file
        EXPECT_FALSE(Await(ZoSaveLoad::SaveAll())) << isOver;
        Files::Delete(file);
        EXPECT_TRUE(Await(ZoSaveLoad::SaveAll())) << isOver;
    }
}
