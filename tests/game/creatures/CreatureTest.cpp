#include <set>

#include "core/objects/Globals.h"
#include "creatures/Component_LifeAppointment.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Component_ProjectileLauncher.h"
#include "creatures/ProjectileDefinition.h"
#include "creatures/SleepingTimeData.h"
#include "engine/motion/Tweens.h"
#include "features/harvest/SuperAction.h"
#include "fx/FloatingText.h"
#include "fx/motion/Component_RotatesWithMovement.h"
#include "level/GoalManager.h"
#include "level/LevelGoals.h"
#include "level/LevelUtils.h"
#include "loot/LootTable.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/DrawnObject.h"
#include "sound/AudioManager.h"
#include "tests/RunUntil.h"
#include "tests/game/creatures/Creatures.h"

TEST_F(Creatures, ADragonHarvestsAndGrowsTired) {
    Play({"####", "####", "####"}, true);
    Ref<DrawnObject> bush = Put("Bush", 0, 0);
    Ref<Monster> dragon = NewDragon(2, 2);
    dragon->m_workCapacityLeft = 1;
    Monster::TrySendDragonToInteractWithTarget_FromDoubleTap(bush);
    EXPECT_EQ(dragon->MonsterState, MonsterStateID::Harvest);
    EXPECT_EQ(LevelUtils::Stats().orderCount, 1);
    EXPECT_FALSE(bush->Harvest_IsAvailable(AutonomyLevelID::Autonomous));
    for (int i = 0; i < 1200 && Count("Seed") == 0; ++i) RunFrame();
    Wait(3);
    EXPECT_EQ(Count("Seed"), 1);
    EXPECT_EQ(BoardFaults(), "");
    EXPECT_EQ(dragon->m_workCapacityLeft, 0);
    EXPECT_TRUE(bush->Harvest_IsAvailable(AutonomyLevelID::Autonomous));

    // It sleeps, and then continues.
    Kind("House").FloatRegister2 = 1 / 60.f;
    Put("House", 3, 1);
    for (int i = 0; i < 3600 && Count("Seed") < 2; ++i) RunFrame();
    EXPECT_EQ(Count("Seed"), 2);
}

TEST_F(Creatures, AQuickBreedHarvestsAndBuildsInLessTime) {
    auto& breed = static_cast<MonsterDefinition&>(Kind("Dragon"));
    breed.HarvestSpeedMultiplier = 4;
    breed.BuildSpeedMultiplier = 2;
    Kind("Bush").HarvestSeconds = 20;
    Add<MatchObjectDefinition>("Site", "DrawnObject");
    Put("Site.node", R"({"name": "Site", "DrawnObject": {}, "Component_Constructible": {}})");
    Play({"####", "####"}, true);
    Ref<DrawnObject> bush = Put("Bush", 0, 0), site = Put("Site", 1, 0);
    site->Constructible->Init(&Kind("Flower"), 20, 1);
    NewDragon(3, 1);
    auto secondsUntil = [](const char* made, const Ref<DrawnObject>& place) {
        Monster::TrySendDragonToInteractWithTarget_FromDoubleTap(place);
        int frames = 0;
        for (; frames < 6000 && Count(made) == 0; ++frames) RunFrame();
        return float(frames) / 60;
    };
    EXPECT_NEAR(secondsUntil("Seed", bush), 5, 2) << "including the way";
    EXPECT_NEAR(secondsUntil("Flower", site), 10, 2);
}

TEST_F(Creatures, ListenersHearEachStepOfADragonsWork) {
    using enum BeingSubState_UseObjectStateID;
    Play({"####", "####"}, true);
    Ref<DrawnObject> bush = Put("Bush", 0, 0);
    Ref<Monster> dragon = NewDragon(3, 1);
    dragon->SetToIdle();
    std::vector<BeingSubState_UseObjectStateID> steps;
    dragon->OnUseStateChange.Add(
        {dragon.Get(), [&](BeingSubState_UseObjectStateID step) { steps.push_back(step); }});
    ASSERT_TRUE(dragon->TryFindHarvestTarget_target(bush, AutonomyLevelID::UserDirected));
    for (int i = 0; i < 1200 && dragon->UseState() != UsingObject; ++i) RunFrame();
    EXPECT_EQ(steps, (std::vector{EnRoute, JustArrivedAtObject, UsingObject}));
}

/// Many things in a row can't be harvested: those created after them are taken as often as the others.
TEST_F(Creatures, DragonsChooseEquallyAmongWhatTheyCanHarvest) {
    Globals::SeedRandom(5);
    Kind("Flower").HarvestLootName = "Seed";
    Kind("Flower").PreventHomeAutonomyHarvest = true;
    Play({"########", "########"}, true);
    for (int x = 0; x < 6; ++x) Put("Flower", x, 0);
    Ref<DrawnObject> first = Put("Bush", 6, 0);
    Put("Bush", 7, 0);
    Ref<Monster> dragon = NewDragon(3, 1);
    int choices = 0, firsts = 0;
    for (int i = 0; i < 60000 && choices < 200; ++i) {
        RunFrame();
        if (dragon->MonsterState != MonsterStateID::Harvest) continue;
        ++choices;
        firsts += dragon->ActionTarget() == first;
        dragon->SetToIdleIfInterruptible(false);
    }
    EXPECT_EQ(choices, 200);
    EXPECT_NEAR(firsts, 100, 30);
}

TEST_F(Creatures, OnlyDragonsArePickedFromAList) {
    Play({"####", "####"}, true);
    Ref<DrawnObject> seed = Put("Seed", 0, 0), bush = Put("Bush", 1, 0);
    EXPECT_FALSE(Globals::GetRandomMonsterFromList({seed, bush}));
    Ref<Monster> dragon = NewDragon(2, 1);
    for (int i = 0; i < 20; ++i) EXPECT_EQ(Globals::GetRandomMonsterFromList({seed, dragon, bush}), dragon);
}

TEST_F(Creatures, AfterAMagicHarvestAllDragonsMayHarvestAgain) {
    Play({"####", "####"}, true);
    Ref<DrawnObject> bush = Put("Bush", 2, 0);
    RunFrame();
    auto isForAll = [=] { return bush->Harvest_IsAvailable(AutonomyLevelID::Autonomous); };
    EXPECT_TRUE(isForAll());
    SuperAction_Component::StartSuperAction(bush, false);
    EXPECT_FALSE(isForAll());
    SuperAction_Component::StopAction();
    EXPECT_TRUE(isForAll());
}

TEST_F(Creatures, MagicHarvestSkipsOrnaments) {
    SuperAction_Component::Register();
    Play({"########", "########", "########"}, true);
    GameSettings::S().CampAutonomyOn = false;
    Kind("Bush").HarvestCharges = 5;
    std::vector<Ref<DrawnObject>> bushes{Put("Bush", 7, 0), Put("Bush", 5, 0), Put("Bush", 3, 0)};
    for (int x = 0; x < SuperAction_Component::k_dragons; ++x) NewDragon(x, 2);
    bushes[1]->SetInactivation();
    SuperAction_Component::StartSuperAction(bushes[0], true);
    Wait(2);
    bushes[0]->SetInactivation();
    for (int i = 0; i < 3600 && Count("Seed") < 5; ++i) RunFrame();
    EXPECT_EQ(Count("Seed"), 5);
    SuperAction_Component::StopAction();
}

/// The thing that it harvests has nothing for another dragon, is held by the player, or is on land that died.
TEST_F(Creatures, MagicHarvestNeverInterruptsADragonForNothing) {
    Kind("Bush").HarvestSeconds = 600;
    Kind("Flower").HarvestLootName = "Seed";
    Kind("Flower").HarvestSeconds = 5;
    Kind("Flower").MaxConcurrentHarvesters = 1;
    for (std::string why : {"harvested away", "held", "dead"}) {
        SCOPED_TRACE(why);
        Play({"######", "######"}, true);
        Kind("Bush").HarvestCharges = why == "harvested away";
        Ref<DrawnObject> bush = Put("Bush", 0, 0);
        Put("Flower", 5, 0);
        RunFrame();
        if (why == "harvested away") NewDragon(0, 1);
        if (why == "held") HoldOver(bush, 1, 0);
        if (why == "dead") board->GetCell(0, 0)->MakeDead(1);
        SuperAction_Component::StartSuperAction(bush, false);
        Wait(1);
        NewDragon(2, 1);
        Wait(20);
        EXPECT_GT(Count("Seed"), 0);
        SuperAction_Component::StopAction();
        Leave();
        OwnedMonsterManager::Init({});
    }
}

TEST_F(Creatures, MagicHarvestReplacesDragonsThatAreGone) {
    Play({"########", "########"}, true);
    Kind("Bush").HarvestSeconds = 600;
    Ref<DrawnObject> bush = Put("Bush", 7, 0);
    for (int x = 0; x < SuperAction_Component::k_dragons; ++x) NewDragon(x, 1);
    SuperAction_Component::StartSuperAction(bush, false);
    Wait(1);
    EXPECT_EQ(bush->GetSuperActionCnt(), SuperAction_Component::k_dragons);
    for (const Ref<Monster>& dragon : List(Monster::S().Monsters)) {
        EXPECT_EQ(dragon->AutonomyLevel, AutonomyLevelID::Super);
        dragon->DestroyDrawnObject(DeathReasonID::SlaveMatched);
    }
    Ref<Monster> next = NewDragon(0, 1);
    Wait(1);
    EXPECT_EQ(next->AutonomyLevel, AutonomyLevelID::Super);
    SuperAction_Component::StopAction();
}

/// An order stays until it is done: the next one goes to another dragon, or to none.
TEST_F(Creatures, ANewOrderDoesNotInterruptEarlierOnes) {
    Play({"######", "######"}, true);
    Kind("Bush").HarvestSeconds = 600;
    Ref<Monster> first = NewDragon(0, 1), second = NewDragon(1, 1);
    std::vector<Ref<DrawnObject>> bushes;
    for (int x : {0, 2, 4}) bushes.push_back(Put("Bush", x, 0));
    RunFrame();
    auto expectAtWork = [&] {
        EXPECT_EQ(first->ActionTarget(), bushes[0]);
        EXPECT_EQ(second->ActionTarget(), bushes[1]);
    };
    for (const Ref<DrawnObject>& bush : bushes)
        Monster::TrySendDragonToInteractWithTarget_FromDoubleTap(bush);
    expectAtWork();
    SuperAction_Component::StartSuperAction(bushes[2], false);
    Wait(1);
    expectAtWork();
    Ref<Monster> third = NewDragon(5, 1);
    Wait(1);
    EXPECT_EQ(third->AutonomyLevel, AutonomyLevelID::Super) << "the magic also uses idle dragons";
    Monster::TrySendAttackerToTarget(Put("Zomblin", 5, 1));
    EXPECT_EQ(third->MonsterState, MonsterStateID::Attack);
    expectAtWork();
    SuperAction_Component::StopAction();
}

TEST_F(Creatures, TappingAZomblinWithoutADragonShowsAMessage) {
    Merging::Put("FloatingTextPro_InfoNormal_Red.node",
                 R"({"name": "Info", "Localization_TextObjectToggler": {"texts": ["Text"]},
        "children": [{"name": "Text", "TextMesh": {}}]})");
    Play({"####", "####"}, false);
    Ref<DrawnObject> zomblin = Put("Zomblin", 1, 0);
    Monster::TrySendAttackerToTarget(zomblin);
    EXPECT_EQ(FindComponents<FloatingText>().Count(), 1);
    NewDragon(3, 1);
    Monster::TrySendAttackerToTarget(zomblin);
    Monster::TrySendAttackerToTarget(zomblin);
    EXPECT_EQ(FindComponents<FloatingText>().Count(), 1);
}

TEST_F(Creatures, ADragonStartsTheWorkItFindsWhereItIsSent) {
    Play({"####", "####", "####"}, true);
    Ref<DrawnObject> bush = Put("Bush", 0, 0);
    Ref<Monster> dragon = NewDragon(2, 2);
    dragon->SwoopOffGridTo(bush->Position2D(), false, true);
    for (int i = 0; i < 120 && dragon->State() != MatchStateID::Idle; ++i) RunFrame();
    EXPECT_EQ(dragon->MonsterState, MonsterStateID::Harvest);
    EXPECT_EQ(dragon->AutonomyLevel, AutonomyLevelID::UserDirected);
}

TEST_F(Creatures, TheCampsDragonsDontMergeElsewhere) {
    Combine("Dragon", "Flower");
    Play({"####", "####"}, false);
    Ref<Monster> dragon = NewDragon(1, 1);
    NewDragon(1, 1);
    NewDragon(1, 1);
    for (bool isSummoned : {true, false}) {
        dragon->m_homeLevelID = isSummoned ? "The camp" : "";
        EXPECT_EQ(dragon->TryFindAndTriggerAnyMerges(), !isSummoned);
    }
}

TEST_F(Creatures, TheCampsDragonsAreSavedOnceAndSeparatelyFromTheBoard) {
    Put("FloatingTextPro_ObjectLabel1.node", R"({"name": "Label", "TextMesh": {}})");
    const std::vector<std::string> rows{"####", "####"};
    for (bool isCamp : {true, false}) {
        Play(rows, isCamp);
        Ref<Monster> dragon = NewDragon(1, 1);
        dragon->FirstName = "Button";
        dragon->m_workCapacityLeft = 2;
        dragon->Select();
        ASSERT_TRUE(dragon->ObjectLabel);
        SaveData_OwnedMonsters owned;
        OwnedMonsterManager::Save(owned);
        EXPECT_EQ(owned.OwnedMonsters.Count(), isCamp ? 1 : 0);
        auto save = Save();
        EXPECT_EQ(save->m_drawnObjectsData.size(), isCamp ? 0u : 1u);

        OwnedMonsterManager::Init(owned);
        Reopen(rows, save);
        RunFrame();
        ASSERT_EQ(Monster::NumMonsters(), 1);
        EXPECT_EQ(Monster::S().Monsters[0]->FirstName, "Button");
        EXPECT_EQ(Monster::S().Monsters[0]->m_workCapacityLeft, 2);
        EXPECT_FALSE(Monster::S().Monsters[0]->ObjectLabel) << "its name is shown while it is held";
        Leave();
        OwnedMonsterManager::Init({});
    }
}

namespace {
struct Unreadable : Component, ISavedPart {
    void SavePart(SaveData_DrawnObject&) const override {}
    void LoadPart(const SaveData_DrawnObject& record) override {
        if (record.m_monsterData->m_name == "Thorn") throw InvalidOperation("its save is damaged");
    }
};
}  // namespace

TEST_F(Creatures, ADragonWithDamagedDataStaysInTheSaveAndOthersStillLoad) {
    RegisterComponent<Unreadable>();
    Put("Dragon.node", R"({"name": "Dragon", "Monster": {}, "Unreadable": {}})");
    Play({"####", "####"}, true);
    NewDragon(0, 1)->FirstName = "Thorn";
    NewDragon(3, 1);
    LeaveToComeBack();
    Play({"####", "####"}, true);
    RunFrame();
    EXPECT_EQ(Monster::NumMonsters(), 1);
    SaveData_OwnedMonsters owned;
    OwnedMonsterManager::Save(owned);
    EXPECT_EQ(owned.OwnedMonsters.Count(), 2);
}

TEST_F(Creatures, DragonsOfTheOldBoardAreNotInTheNextSave) {
    Play({"####"}, true);
    Ref<Monster> dragon = NewDragon(1, 0);
    Game::S().IsChangingScenes = true;
    for (GameStateID next : {GameStateID::LoadingWorldMap, GameStateID::LoadingLevel}) {
        Game::S().GameState = next;
        OwnedMonsterManager::Init({});  // the player has loaded another save
        OwnedMonsterManager::UpdateMonsterData(dragon);
        SaveData_OwnedMonsters owned;
        OwnedMonsterManager::Save(owned);
        EXPECT_EQ(owned.OwnedMonsters.Count(), 0);
    }
}

TEST_F(Creatures, ASoldDragonIsRemovedFromTheSaveAtOnce) {
    Play({"####"}, true);
    Ref<Monster> dragon = NewDragon(1, 0);
    SaveData_OwnedMonsters owned;
    for (int left : {1, 0}) {
        OwnedMonsterManager::Save(owned);
        EXPECT_EQ(owned.OwnedMonsters.Count(), left);
        EXPECT_EQ(dragon->TrySetToSetToDying(DeathReasonID::Sold), left == 1);
    }
}

TEST_F(Creatures, AHouseReturnsTheDragonThatWentIn) {
    Play({"####", "####"}, true);
    auto home = Put("House", 0, 0)->GetComponent<Component_MonsterHome>();
    RunFrame();
    Ref<Monster> dragon = NewDragon(2, 1);
    uint64_t guid = dragon->Guid();
    dragon->m_workCapacityLeft = 0;
    home->EnterHome(dragon, MonsterStateID::Sleep, false);
    RunFrame();
    EXPECT_EQ(Monster::S().Monsters.Count(), 0);
    EXPECT_EQ(Monster::NumMonsters(), 1);
    EXPECT_EQ(home->WakeAllSleepers(), 1);
    RunFrame();
    ASSERT_EQ(Monster::S().Monsters.Count(), 1);
    EXPECT_EQ(Monster::S().Monsters[0]->Guid(), guid);
    EXPECT_GE(Monster::S().Monsters[0]->m_workCapacityLeft, 3);
    EXPECT_EQ(Monster::NumMonsters(), 1);
}

TEST_F(Creatures, ACarriedObjectSurvivesItsDragon) {
    Play({"####", "####"}, true);
    auto home = Put("House", 0, 0)->GetComponent<Component_MonsterHome>();
    RunFrame();
    Ref<Monster> dragon = NewDragon(2, 1);
    dragon->CarryAndDrop(Put("Seed", 3, 1));
    home->EnterHome(dragon, MonsterStateID::Sleep, false);
    RunFrame();
    EXPECT_EQ(Count("Seed"), 0) << "the dragon took it along";
    home->WakeAllSleepers();
    RunFrame();
    Monster::S().Monsters[0]->DestroyDrawnObject(DeathReasonID::SlaveMatched);
    RunFrame();
    EXPECT_EQ(Count("Seed"), 1);
    EXPECT_EQ(BoardFaults(), "");
}

TEST_F(Creatures, AnObjectCarriedIntoAHouseIsPutDownAfterwards) {
    Play({"####", "####"}, true);
    auto home = Put("House", 0, 0)->GetComponent<Component_MonsterHome>();
    RunFrame();
    Ref<Monster> dragon = NewDragon(2, 1);
    dragon->CarryAndDrop(Put("Seed", 3, 1));
    home->EnterHome(dragon, MonsterStateID::Sleep, false);
    RunFrame();
    home->WakeAllSleepers();
    Wait(10);
    EXPECT_EQ(Count("Seed"), 1);
    EXPECT_FALSE(Monster::S().Monsters[0]->m_carryObject);
    EXPECT_EQ(BoardFaults(), "");
}

TEST_F(Creatures, ADragonPutsACarriedObjectBesideItsFamily) {
    Play({"##########"}, true);
    for (const char* name : {"Seed", "Sprout"}) {
        Kind(name).HasChain = true;
        Kind(name).m_locKey_Chain = "Chain/Flowers";
        Kind(name).EnglishChainName = "Flowers";
    }
    Put("Sprout", 9, 0);
    NewDragon(1, 0)->CarryAndDrop(Put("Seed", 0, 0));
    Wait(10);
    Ref<DrawnObject> beside = board->GetCell(8, 0)->m_occupant;
    EXPECT_TRUE(beside && beside->PrefabName == "Seed");
}

TEST_F(Creatures, AnObjectPutDownByADragonHasItsSignAboveIt) {
    Put("SpriteSizes.json", R"({"pixelsPerUnit": 1, "sprites": {"nest": [1, 1, 0.5, 0]}})");
    Put("Seed.node", R"({"name": "Seed", "DrawnObject": {}, "SpriteRenderer": {"sprite": "nest"},
                         "children": [{"position": [0, 0.5], "SpriteRenderer": {"sprite": "nest"}}]})");
    Put("TapArrow_Root.node", R"({"name": "Arrow"})");
    Kind("Seed").TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
    Kind("Seed").NumTaps = {1, 1};
    Kind("Seed").ShowTapArrowBeforeFirstTap = true;
    Play({"########"}, true);
    Ref<Monster> dragon = NewDragon(1, 0);
    Ref<DrawnObject> carried = Put("Seed", 0, 0);
    dragon->CarryAndDrop(carried);
    ASSERT_TRUE(RunUntil([&] { return bool(carried->m_tapArrow); }));
    EXPECT_NEAR(carried->m_tapArrow->LocalPosition().y, 1.5f, 0.01f);
}

TEST_F(Creatures, TiredDragonsGoToBedEvenWithAutonomyOff) {
    Play({"####", "####"}, true);
    GameSettings::S().CampAutonomyOn = false;
    Put("House", 0, 0);
    Put("Bush", 1, 0);
    NewDragon(2, 1)->m_workCapacityLeft = 0;
    NewDragon(3, 1);
    Wait(10);
    EXPECT_EQ(Monster::S().InActiveMonsters.Count(), 1);
    EXPECT_EQ(Monster::CountNumInState(MonsterStateID::Idle), 1);
}

/// Otherwise nobody would ever be rested enough to build one.
TEST_F(Creatures, DragonsWithoutABedBuildOneHoweverTiredTheyAre) {
    Add<MatchObjectDefinition>("Site", "DrawnObject");
    Put("Site.node", R"({"name": "Site", "DrawnObject": {}, "Component_Constructible": {}})");
    Play({"######", "######"}, true);
    Put("Site", 0, 0)->Constructible->Init(&Kind("Flower"), 1, 1);
    Put("Site", 3, 0)->Constructible->Init(&Kind("House"), 1, 1);
    NewDragon(2, 1)->m_workCapacityLeft = 0;
    Wait(30);
    EXPECT_EQ(Count("House"), 1);
    EXPECT_EQ(Count("Flower"), 0);
    EXPECT_EQ(Monster::S().InActiveMonsters.Count(), 1);
}

TEST_F(Creatures, TiredDragonsCanStillBeSentToBuildTheFirstBed) {
    Add<MatchObjectDefinition>("Site", "DrawnObject");
    Put("Site.node", R"({"name": "Site", "DrawnObject": {}, "Component_Constructible": {}})");
    Play({"######", "######"}, true);
    Ref<DrawnObject> other = Put("Site", 0, 0), bed = Put("Site", 3, 0);
    other->Constructible->Init(&Kind("Flower"), 60, 1);
    bed->Constructible->Init(&Kind("House"), 60, 1);
    Ref<Monster> dragon = NewDragon(2, 1);
    dragon->m_workCapacityLeft = 0;
    auto isSentTo = [=](const Ref<DrawnObject>& site) {
        dragon->SetToIdleIfInterruptible(false);
        dragon->DroppedOnPotentialActionObject(site, true);
        bool goesWhenDropped = dragon->ActionTarget() == site;
        dragon->SetToIdleIfInterruptible(false);
        Monster::TrySendDragonToInteractWithTarget_FromDoubleTap(site);
        EXPECT_EQ(dragon->ActionTarget() == site, goesWhenDropped);
        return goesWhenDropped;
    };
    EXPECT_FALSE(isSentTo(other));
    EXPECT_TRUE(isSentTo(bed));
    Put("House", 5, 0);
    RunFrame();
    EXPECT_FALSE(isSentTo(bed)) << "it has a place to sleep";
}

/// If held over two others, they all lean together; and a builder has no time to turn around.
TEST_F(Creatures, ADragonFacesTheWayItWent) {
    Put("Dragon.node", R"({"name": "Dragon", "Monster": {}, "BoxCollider": {"size": [0.8, 0.8]},
                           "Component_RotatesWithMovement": {}, "Component_BaseAnimTween": {"m_TweenPosY": 0.05, "m_animTimePos": 1}})");
    Add<MatchObjectDefinition>("Site", "DrawnObject");
    Put("Site.node", R"({"name": "Site", "DrawnObject": {}, "Component_Constructible": {}})");
    Combine("Dragon", "Flower");
    Play({"######", "######"}, true);
    GameSettings::S().CampAutonomyOn = false;
    std::vector<Ref<Monster>> dragons{NewDragon(0, 0), NewDragon(1, 0), NewDragon(4, 0)};
    auto move = [&](const Ref<Monster>& dragon, Vector2 way) {
        for (int i = 0; i < 15; ++i) {
            dragon->SetRootPosition(dragon->Position2D() + way / 15);
            RunFrame();
        }
    };
    auto angle = [](const Ref<Monster>& dragon) { return dragon->GetNode()->LocalAngles().y; };
    for (const Ref<Monster>& dragon : dragons) move(dragon, {0.2f, 0});
    Ref<Monster> held = dragons.back();
    Vector2 place = held->Position2D();
    held->Select();
    for (Vector2 goal : {dragons[1]->Position2D(), place}) {
        held->SetRootPosition(goal);
        held->CheckForMatchPartners_OffGrid();
        EXPECT_EQ(held->EnoughMatchPartners(), goal != place);
    }
    held->Deselect();
    Wait(4);
    for (const Ref<Monster>& dragon : dragons) {
        EXPECT_NEAR(angle(dragon), 180, 0.1f);
        EXPECT_GT(Tweens::Count(dragon->m_localPositionAnimTarget), 0)
            << "its breathing animation has resumed";
    }

    move(held, {-0.2f, 0});
    EXPECT_NEAR(angle(held), 0, 0.1f);
    Ref<DrawnObject> site = Put("Site", 5, 0);
    RunFrame();
    site->Constructible->Init(&Kind("Flower"), 600, 1);
    held->SetRootPosition(site->Position2D() - Vector2(0.6f, 0));
    held->DroppedOnPotentialActionObject(site, true);
    Wait(1);
    EXPECT_EQ(held->UseState(), BeingSubState_UseObjectStateID::UsingObject);
    EXPECT_NEAR(angle(held), 180, 0.1f);
}

/// It gets thin on its way through a door.
TEST_F(Creatures, ADragonCalledBackAtADoorRegainsItsSize) {
    for (bool isHouseGone : {false, true}) {
        Play({"####", "####"}, true);
        Ref<DrawnObject> house = Put("House", 0, 0);
        RunFrame();
        Ref<Monster> dragon = NewDragon(2, 1);
        dragon->ForceSleep();
        for (int i = 0; i < 600 && dragon->UseState() != BeingSubState_UseObjectStateID::StartUsingObject;
             ++i)
            RunFrame();
        Wait(0.3f);
        EXPECT_LT(dragon->GetNode()->LocalScale().x, 0.7f);
        isHouseGone ? house->DestroyDrawnObject() : Monster::KeepOutOf(house);
        Wait(1);
        ASSERT_TRUE(dragon);
        EXPECT_FLOAT_EQ(dragon->GetNode()->LocalScale().x, dragon->m_restingScale.x);
        Leave();
    }
}

TEST_F(Creatures, GoalsCountSleepingDragonsToo) {
    Play({"####", "####"}, true);
    Kind("Dragon").Type = MatchObjectDefinitionTypeID::Monster;
    Kind("Dragon").Categories.Add(CategoryID::Dragons);
    LevelGoals& goals = level->Data.Goals();
    goals.Add({.Chain = GoalChainID::A,
               .GoalID = "Kind",
               .ObjectiveType = GameActionTypeID::Have,
               .ObjectTargetPrefabName = "Dragon",
               .Count = 3});
    goals.Add({.Chain = GoalChainID::B,
               .GoalID = "Any",
               .ObjectiveType = GameActionTypeID::Have,
               .ObjectTargetCategory = CategoryID::Dragons,
               .Count = 3});
    goals.TryUpdateActiveGoalSetIfChainsExist();
    auto home = Put("House", 0, 0)->GetComponent<Component_MonsterHome>();
    RunFrame();
    home->EnterHome(NewDragon(2, 1), MonsterStateID::Sleep, false);
    RunFrame();
    NewDragon(3, 1);
    EXPECT_EQ(goals.GetGoal("Kind")->TimesDoneSoFar, 2);
    EXPECT_EQ(goals.GetGoal("Any")->TimesDoneSoFar, 2);
    GoalManager::HomeLoaded_RefreshHaveObjectGoals();
    EXPECT_EQ(goals.GetGoal("Kind")->TimesDoneSoFar, 2);
}

/// Those whose turn ended in the meantime come out when the player is back; the next one has slept a while.
TEST_F(Creatures, SleepGoesOnWhileTheGameIsClosed) {
    const std::vector<std::string> rows{"######", "######"};
    Play(rows, true);
    Kind("House").FloatRegister2 = 7.5f;
    auto home = Put("House", 5, 1)->GetComponent<Component_MonsterHome>();
    for (int i = 0; i < 4; ++i) home->EnterHome(NewDragon(i, 0), MonsterStateID::Sleep, false);
    Wait(0.1f);
    auto comeBack = [&](int secondsLater) {
        LeaveToComeBack();
        auto save = std::make_shared<SaveData_Level>(*SaveData_Level::S().CurrentLoadedData);
        for (SaveData_DrawnObject& record : save->m_drawnObjectsData)
            if (record.m_monsterHomeComponent)
                record.m_monsterHomeComponent->m_sleepTimeAppointment->m_timestamp -= secondsLater;
        SaveData_Level::S().CurrentLoadedData = save;
        Play(rows, true);
        RunFrame();
        home = DrawnObject::Here()
                   .CategoryObjects.TryGetValue(CategoryID::MonsterHouse)
                   ->First()
                   ->m_homeComponent;
    };
    comeBack(450 + 1000);
    EXPECT_EQ(Monster::S().Monsters.Count(), 3);
    EXPECT_EQ(Monster::NumMonsters(), 4);
    EXPECT_EQ(home->Sleepers().Count(), 1);
    EXPECT_NEAR(home->GetSleepSecondsLeftForAllOccupants(), 350, 2);
    comeBack(-1'000'000);
    EXPECT_NEAR(home->GetSleepSecondsLeftForAllOccupants(), 450, 2) << "the clock was set back";
}

TEST_F(Creatures, ADragonThatSatInsideComesOutAfterTheGameWasClosed) {
    const std::vector<std::string> rows{"######", "######"};
    Play(rows, true);
    auto home = Put("House", 5, 1)->GetComponent<Component_MonsterHome>();
    home->EnterHome(NewDragon(0, 0), MonsterStateID::Relax, false);
    LeaveToComeBack();
    Play(rows, true);
    EXPECT_EQ(Monster::S().Monsters.Count(), 0);
    Wait(5);
    EXPECT_EQ(Monster::S().Monsters.Count(), 1);
}

/// Whatever they do when the player leaves, each is there exactly once afterwards.
TEST_F(Creatures, NoDragonIsLostOrDuplicated) {
    const std::vector<std::string> rows{"######", "######", "######", "######"};
    Globals::SeedRandom(5);
    Play(rows, true);
    Put("House", 5, 0);
    for (int x = 0; x < 4; ++x) Put("Bush", x, 3);
    std::set<uint64_t> guids;
    for (int i = 0; i < 6; ++i) guids.insert(NewDragon(i, 1)->Guid());
    int slept = 0;
    for (int visit = 0; visit < 40; ++visit) {
        for (int left = Globals::RandomInt(1, 900); left > 0; --left) RunFrame();
        if (Count("Seed") > 8)
            for (const Ref<DrawnObject>& seed : List(DrawnObject::Here().DrawnObjectLists[&Kind("Seed")]))
                seed->DestroyDrawnObject(DeathReasonID::Replaced);
        LeaveToComeBack();
        Play(rows, true);
        RunFrame();
        std::multiset<uint64_t> found;
        for (const Ref<Monster>& dragon : Monster::S().Monsters) found.insert(dragon->Guid());
        for (const auto& dragon : Monster::S().InActiveMonsters) found.insert(dragon.key);
        ASSERT_EQ(found, std::multiset<uint64_t>(guids.begin(), guids.end())) << "visit " << visit;
        slept += Monster::S().InActiveMonsters.Count();
    }
    EXPECT_GT(slept, 0);
}

TEST_F(Creatures, DragonsBreakObjectsThatWinTheLevelOnlyWhenSent) {
    auto& dragons = static_cast<MonsterDefinition&>(Kind("Dragon"));
    dragons.AttackInitiationRange = 9;
    for (const char* name : {"Seed", "Flower"}) {
        Kind(name).HasChain = true;
        Kind(name).EnglishChainName = "Flowers";
    }
    Kind("Seed").DragonBreakable = true;
    for (const char* wanted : {"Bush", "Flower"}) {
        Play({"####", "####"}, false);
        level->Data.LevelCompletionPrefabNeeded = wanted;
        Ref<DrawnObject> seed = Put("Seed", 3, 1);
        Ref<Monster> dragon = NewDragon(1, 1);
        bool isAttacked = false;
        for (int i = 0; i < 1200; ++i) {
            RunFrame();
            isAttacked |= dragon->ActionTarget() == seed;
        }
        EXPECT_EQ(isAttacked, std::string(wanted) == "Bush");
        Monster::TrySendAttackerToTarget(seed);
        EXPECT_EQ(dragon->ActionTarget(), seed);
        Leave();
    }
}

TEST_F(Creatures, AnObjectThatAZomblinGivesUpOnIsFreeAgain) {
    auto& kind = static_cast<EnemyDefinition&>(Kind("Zomblin"));
    kind.Chance_EvilAction = kind.Weight_Break = 1;
    kind.Break_UpToLevel = 1;
    kind.SecondsToAttackForRange = {3, 3};
    Kind("Seed").EnemyBreakable = true;
    Play({"########", "########", "########"}, false);
    Ref<DrawnObject> seed = Put("Seed", 7, 1);
    Put("Zomblin", 5, 1);
    Put("Zomblin", 0, 1);  // comes too late, and gives up first
    RunFrame();
    seed->Select();
    for (MatchStateID state : {MatchStateID::ReservedByEnemy, MatchStateID::Idle}) {
        for (int i = 0; i < 1200 && seed->State() != state; ++i) RunFrame();
        EXPECT_EQ(seed->State(), state);
        if (seed->Selected()) seed->Deselect();
        for (int i = 0; i < 150 && state == MatchStateID::ReservedByEnemy; ++i) {
            RunFrame();
            ASSERT_EQ(seed->State(), state);
        }
    }
}

/// Whatever they do, if it can be interrupted; and what they carry lands.
TEST_F(Creatures, ZomblinsCanBeCalledOff) {
    Put("Zomblin.node", R"({"name": "Zomblin", "Enemy": {}, "Component_RotatesWithMovement": {}})");
    Play({"####", "####"}, false);
    Ref<Enemy> wanders = Put("Zomblin", 0, 0)->AsEnemy(), carries = Put("Zomblin", 3, 0)->AsEnemy();
    RunFrame();
    wanders->SetToWander();
    carries->CarryAndDrop(Put("Seed", 1, 1));
    EXPECT_EQ(Enemy::CountNumInState(EnemyStateID::Wander), 1);
    EXPECT_EQ(Enemy::CountNumInState(EnemyStateID::DropItem), 1);
    Enemy::TryForceAllEnemiesToIdle();
    EXPECT_EQ(Enemy::CountNumInState(EnemyStateID::Idle), 2);
    Wait(1);
    EXPECT_EQ(Count("Seed"), 1);
    EXPECT_EQ(BoardFaults(), "");
    for (bool turns : {false, true}) {
        wanders->EnableFlipController(turns);
        EXPECT_EQ(wanders->GetComponent<Component_RotatesWithMovement>()->Enabled, turns);
    }
}

TEST_F(Creatures, AShotHumsWhileItWaits) {
    Put("_Data_Projectiles.bytes", ExcelTable{{"Projectile ID", "Prefab", "Move Speed", "Damage per Hit",
                                               "Seconds to Fire", "Reload Seconds", "SFX - Loop"},
                                              {{2, {"Spit", "Shot", "6", "4", "1", "9", "Hum"}}}}
                                       .ToBytes());
    ProjectileDefinition::LoadProjectileDefinitions();
    Put("AudioPlayer3D.node", R"({"AudioSource": {}, "Component_PlayingAudio": {}})");
    AudioLibrary::AddBundle("Hum", {"hum"});
    Add<MatchObjectDefinition>("Shot", "DrawnObject");
    Kind("Shot").RequiresCellPlacement = false;
    Put("Shot.node", R"({"name": "Shot", "DrawnObject": {}, "Component_Projectile": {}})");
    Put("Dragon.node", R"({"name": "Dragon", "Monster": {},
                           "children": [{"name": "Launcher", "Component_ProjectileLauncher": {}}]})");
    Kind("Dragon").ProjectileDef_BasicAttack = "Spit";
    Play({"####", "####"}, false);
    Node::Create("sounds")->AddComponent<AudioManager>();
    Ref<DrawnObject> zomblin = Put("Zomblin", 3, 0);
    auto launcher = NewDragon(0, 0)->GetComponentInChildren<Component_ProjectileLauncher>();
    auto hums = [] { return AudioManager::S().Loops.Count(); };
    for (bool isCalledOff : {true, false}) {
        launcher->StartShootingAt(zomblin);
        Wait(0.5f);
        EXPECT_EQ(hums(), 1);
        EXPECT_EQ(zomblin->HitPoints(), 30);
        if (isCalledOff) launcher->StopShooting();
        Wait(1.5f);
        EXPECT_EQ(zomblin->HitPoints(), isCalledOff ? 30 : 26);
    }
    launcher->StopShooting();
    Wait(1);
    EXPECT_EQ(hums(), 0);

    LogCapture log;
    Ref<Monster> dragon = Monster::S().Monsters[0];
    dragon->InitiateAttackOn(zomblin);
    for (int i = 0; i < 600 && zomblin->m_numDragonAttackers == 0; ++i) RunFrame();
    launcher->StopShooting();
    launcher->StartShootingAt(zomblin);
    Wait(0.5f);
    EXPECT_EQ(Count("Shot"), 1);
    EXPECT_EQ(zomblin->m_numDragonAttackers, 1);
    dragon->DestroyDrawnObject(DeathReasonID::SlaveMatched);
    EXPECT_EQ(Count("Shot"), 0) << "it disappears with its dragon";
    EXPECT_EQ(zomblin->m_numDragonAttackers, 0);
    Wait(1);
    EXPECT_EQ(hums(), 0);
    EXPECT_FALSE(log.Has("DestroyDrawnObject"));
}

TEST_F(Creatures, AZomblinKillsLandUntilItIsBeaten) {
    auto& kind = static_cast<EnemyDefinition&>(Kind("Zomblin"));
    kind.Chance_EvilAction = 1;
    kind.Weight_KillTile = 1;
    kind.KillTile_UpToLevel = 1;
    kind.KillTile_Seconds = 1;
    kind.AttackObjectRange = 1;
    Play({"####", "####", "####"}, false);
    Ref<DrawnObject> zomblin = Put("Zomblin", 1, 1);
    for (int i = 0; i < 1200 && board->DeadCells.IsEmpty(); ++i) RunFrame();
    EXPECT_FALSE(board->DeadCells.IsEmpty());
    int dead = board->DeadCells.Count();
    level->m_state = LevelStateID::Complete;
    Wait(20);
    EXPECT_EQ(board->DeadCells.Count(), dead) << "nothing happens after a victory";
    EXPECT_FALSE(zomblin->DoDamage(29));
    EXPECT_TRUE(zomblin->DoDamage(1));
    Wait(3);
    EXPECT_EQ(Enemy::GetNumLivingEnemies(), 0);
    EXPECT_EQ(Count("Seed"), 1);
}

/// As many climb out of the caves as the level's scenario says, and none once the caves are closed.
TEST_F(Creatures, ZomblinsComeOutOfTheirCaves) {
    for (const char* nexus : {"Nexus_Zomblin1_Root", "Nexus_Zomblin2_Root"}) {
        Add<MatchObjectDefinition>(nexus, "DrawnObject");
        Put(std::string(nexus) + ".node",
            R"({"name": "Nexus", "DrawnObject": {}, "EnemySpawnNexus": {}, "BoxCollider": {"size": [0.8, 0.8]}})");
        Kind(nexus).RequiresCellPlacement = false;
        Kind(nexus).Event_CreatedFunction = {{"Created_EnemyNexus"}};
        Kind(nexus).Event_CreatedParams = "Zomblin";
    }
    Add<MatchObjectDefinition>("Cave", "DrawnObject");
    Kind("Cave").Categories.Add(CategoryID::ZomblinSpawner);
    Kind("Cave").ItemLevel = 1;
    for (bool isClosed : {false, true}) {
        Play({"####", "####"}, false);
        level->Data.EnemyScenarioID = "Gate";
        Ref<DrawnObject> cave = Put("Cave", 3, 1);
        auto director = board->GetNode()->AddComponent<EnemyDirector>();
        director->InitFromSaveData(director->GetSaveDataObject());  // the player left at once
        Wait(1);
        ASSERT_TRUE(EnemyDirector::Instance()->SetupComplete());
        if (isClosed) cave->DestroyDrawnObject();
        Wait(35);
        EXPECT_EQ(Enemy::GetNumLivingEnemies(), 0) << "they don't appear immediately";
        Wait(5 * 60);
        director->InitFromSaveData(director->GetSaveDataObject());  // the player comes back
        Wait(15 * 60);
        EXPECT_EQ(Enemy::GetNumLivingEnemies(), isClosed ? 0 : 6);
        Leave();
    }
}

/// Also out of one that was open when the player left.
TEST_F(Creatures, AHoleClosesOnlyAfterItsZomblinHasComeOut) {
    const std::vector<std::string> rows{"####", "####"};
    Add<MatchObjectDefinition>("Hole", "DrawnObject");
    Put("Hole.node", R"({"name": "Hole", "DrawnObject": {}, "EnemySpawnNexus": {}})");
    Kind("Hole").RequiresCellPlacement = false;
    Kind("Hole").LifetimeRange = RangeF{4, 4};
    Kind("Hole").Event_CreatedFunction = {{"Created_EnemyNexus"}};
    Kind("Hole").Event_CreatedParams = "Zomblin";
    Play(rows, false);
    constexpr int count = 10;
    for (int i = 0; i < count; ++i) Put("Hole", i % 4, 0);
    Wait(1.9f);
    ASSERT_EQ(Enemy::GetNumLivingEnemies(), 0);
    Reopen(rows, Save());
    Wait(5);
    EXPECT_EQ(Enemy::GetNumLivingEnemies(), count);
    EXPECT_EQ(Count("Hole"), 0);
}

/// Dragons work on a monument until it becomes the next one; the last one stays.
TEST_F(Creatures, AMonumentGrows) {
    for (int i : {1, 2}) {
        std::string name = "Monument_" + std::to_string(i);
        Add<MatchObjectDefinition>(name.c_str(), "DrawnObject");
        Put(name + ".node",
            R"({"name": "M", "DrawnObject": {}, "VadivevoMonument": {}, "BoxCollider": {"size": [0.8, 0.8]}})");
        Kind(name).ItemLevel = Kind(name).ChainPosition = i;
        Kind(name).HasChain = true;
        Kind(name).EnglishChainName = "Monuments";
        Kind(name).ChainObj = DiscoveryChain::AddToChain(&Kind(name));
    }
    Kind("Dragon").VisibleLevel = 1;
    Play({"####", "####"}, true);
    Ref<DrawnObject> monument = Put("Monument_1", 0, 0);
    Ref<Monster> dragon = NewDragon(3, 1);
    dragon->m_workCapacityLeft = 12;
    Monster::SendAllAvailableToWorkOn(monument);
    EXPECT_EQ(dragon->MonsterState, MonsterStateID::WorkOn);
    EXPECT_EQ(LevelUtils::Stats().orderCount, 1);
    Wait(3);
    EXPECT_EQ(Count("Monument_1"), 1);
    Wait(5);
    EXPECT_EQ(Count("Monument_2"), 1);
    EXPECT_EQ(BoardFaults(), "");
    Wait(5);
    EXPECT_EQ(Count("Monument_2"), 1);
}

TEST_F(Creatures, APortalBringsADragonWithoutDuplicatingIt) {
    const std::vector<std::string> rows{"######", "######"};
    auto summon = [&] {
        Ref<DrawnObject> portal = Put("Bush", 5, 1);
        RunFrame();
        portal->CreatedByMatch = true;
        return CustomCalls::Run("Created_DragonPortal_Harvester", portal);  // another dragon comes instead
    };
    Play(rows, true);
    auto home = Put("House", 0, 1)->GetComponent<Component_MonsterHome>();
    Ref<Monster> dragon = NewDragon(0, 0);
    EXPECT_TRUE(summon());
    EXPECT_EQ(Monster::NumMonsters(), 1);
    EXPECT_NEAR(dragon->X(), board->GetCell(5, 1)->Center().x, 0.1f);
    board->GetCell(5, 1)->m_occupant->DestroyDrawnObject();

    home->EnterHome(dragon, MonsterStateID::Sleep, false);
    RunFrame();
    EXPECT_FALSE(summon()) << "it is asleep";
    EXPECT_EQ(Monster::NumMonsters(), 1);
    home->WakeAllSleepers();
    RunFrame();

    SaveData_OwnedMonsters owned;
    OwnedMonsterManager::Save(owned);
    for (auto& [guid, record] : owned.OwnedMonsters)
        record.m_monsterData->m_homeLevelID = record.m_monsterData->m_currentLevelID = Globals::k_homeLevelID;
    Leave();
    OwnedMonsterManager::Init(owned);
    Play(rows, false);
    EXPECT_EQ(Monster::NumMonsters(), 0);
    std::string made;
    GameActionHandler::S().OnAction.Add(
        {listener.Get(), [&](GameActionTypeID id, Ref<DrawnObject> object, int) {
             if (id == GameActionTypeID::Create) made += object->PrefabName + " ";
         }});
    EXPECT_TRUE(summon());
    RunFrame();
    EXPECT_EQ(Monster::NumMonsters(), 1);
    EXPECT_EQ(made, "Bush Dragon ");

    // It doesn't count as new when the player comes back.
    made.clear();
    LeaveToComeBack();
    Play(rows, false);
    RunFrame();
    EXPECT_EQ(Monster::NumMonsters(), 1);
    EXPECT_EQ(made, "");
    GameActionHandler::S().OnAction.Clear();
}

TEST_F(Creatures, APortalBringsTheKindOfDragonThatItsRowNames) {
    std::vector<std::string> types;
    for (MonsterTypeID type :
         {MonsterTypeID::Harvester, MonsterTypeID::Builder, MonsterTypeID::Defender, MonsterTypeID::Zoomer}) {
        types.push_back(EnumText(type));
        Add<MonsterDefinition>(types.back().c_str(), "Monster");
        static_cast<MonsterDefinition&>(Kind(types.back())).MonsterType = type;
    }
    Play({"######", "######"}, true);
    std::vector<Ref<DrawnObject>> dragons;
    for (const std::string& type : types) dragons.push_back(Put(type, int(dragons.size()), 0));
    for (size_t i = 0; i < types.size(); ++i) {
        Ref<DrawnObject> portal = Put("Bush", 5, 1);
        RunFrame();
        portal->CreatedByMatch = true;
        EXPECT_TRUE(CustomCalls::Run("Created_DragonPortal_" + types[i], portal));
        EXPECT_NEAR(dragons[i]->X(), portal->X(), 0.1f) << types[i];
        portal->DestroyDrawnObject();
    }
}

TEST_F(Creatures, AllDragonsAreSentToBedEvenThoseOnlySittingInside) {
    Play({"######", "######"}, true);
    Kind("House").ItemLevel = 1;
    Kind("House").FloatRegister2 = 1;
    Add<MatchObjectDefinition>("Manor", "DrawnObject");
    Put("Manor.node", R"({"name": "Manor", "DrawnObject": {}, "Component_MonsterHome": {}})");
    Kind("Manor").Categories.Add(CategoryID::MonsterHouse);
    Kind("Manor").ItemLevel = 2;
    auto house = Put("House", 0, 0)->GetComponent<Component_MonsterHome>();
    auto manor = Put("Manor", 5, 0)->GetComponent<Component_MonsterHome>();
    RunFrame();
    Monster::SetHomeFocus();
    EXPECT_EQ(Component_MonsterHome::FocusedHome(), manor) << "both are empty, so the better one is chosen";
    Ref<Monster> inside = NewDragon(1, 1);
    uint64_t guid = inside->Guid();
    house->EnterHome(inside, MonsterStateID::Relax, false);
    NewDragon(2, 1);
    EXPECT_TRUE(Monster::AnyAwake());
    EXPECT_EQ(Monster::ForceAllToSleep(), 2);
    EXPECT_TRUE(house->Sleepers().Contains(guid));
    EXPECT_EQ(Monster::S().InActiveMonsters.Find(guid)->StateID, MonsterStateID::Sleep);
    EXPECT_FALSE(Monster::AnyAwake());
    Ref<Monster> last = NewDragon(3, 1);
    last->ForceSleep();
    EXPECT_EQ(last->ActionTarget()->m_homeComponent, manor) << "there is a free bed";
    Monster::SetHomeFocus();
    EXPECT_EQ(Component_MonsterHome::FocusedHome(), house);
}

TEST_F(Creatures, ALandGetsTheDragonItAsksForOrNone) {
    Play({"######", "######"}, true);
    Add<MonsterDefinition>("Grown", "Monster");
    Kind("Dragon").m_locKey_Chain = Kind("Grown").m_locKey_Chain = "Chain";
    Kind("Grown").ChainPosition = 1;
    Put("Grown", 0, 0);
    NewDragon(1, 0);
    EXPECT_EQ(Monster::GetWorkMonsterByVezName("Dragon")->Definition, &Kind("Dragon"));
    EXPECT_EQ(Monster::GetWorkMonsterByVezName("Grown")->Definition, &Kind("Grown"));
    EXPECT_FALSE(Monster::GetWorkMonsterByVezName("Nobody"));
    std::set<std::string> any, best;
    for (int i = 0; i < 40; ++i) {
        any.insert(Monster::GetWorkMonsterByVezName("")->Definition->PrefabName);
        best.insert(Monster::SetBestDragons()[0]);
    }
    EXPECT_EQ(any.size(), 2);
    EXPECT_EQ(best.size(), 2) << "both are equally strong";

    uint64_t sent = Monster::S().Monsters[1]->Guid();
    Monster::S().Monsters[1]->DroppedOnPotentialActionObject(Put("Bush", 5, 1), true);
    NewDragon(2, 0);
    for (const char* name : {"Dragon", ""})
        for (int i = 0; i < 20; ++i) EXPECT_NE(Monster::GetWorkMonsterByVezName(name)->Guid, sent) << name;
}

TEST_F(Creatures, FaultyDataIsReportedAndLosesNoDragon) {
    LogCapture log;
    Play({"####", "####"}, true);
    Node::Create("Old", board->GetNode())->AddComponent<Component_LifeAppointment>();
    Kind("Dragon").ProjectileDef_BasicAttack = "Spark";
    auto home = Put("House", 0, 0)->GetComponent<Component_MonsterHome>();
    home->EnterHome(NewDragon(2, 1), MonsterStateID::Attack, false);
    EXPECT_EQ(home->Relaxers().Count(), 1);
    for (const char* text : {"Component_LifeAppointment is deprecated, gameObject=Old",
                             "has projectile data, but has no Component_ProjectileLauncher on it.",
                             "未定义的进入Home原因[HomeEnterReasonID]in EnterHome: Attack"})
        EXPECT_TRUE(log.Has(text)) << text;
}

TEST_F(Creatures, AGrownDragonKeepsItsName) {
    Add<MonsterDefinition>("Grown", "Monster");
    Combine("Dragon", "Grown");
    Play({"######", "######"}, true);
    Ref<Monster> leader = NewDragon(2, 0);
    leader->FirstName = "\"Juniper\"";
    ASSERT_TRUE(leader->MergeWith({NewDragon(1, 0), NewDragon(3, 0)}));
    Wait(3);
    ASSERT_EQ(Monster::S().Monsters.Count(), 1);
    EXPECT_EQ(Monster::S().Monsters[0]->PrefabName, "Grown");
    EXPECT_EQ(Monster::S().Monsters[0]->FirstName, "\"Juniper\"");
}

TEST(SleepingTimeData, StarsLengthenTheWorkAndShortenTheSleep) {
    Places::SetPackage("build/package");
    SleepingTimeData::LoadData();
    using Data = SleepingTimeData;
    struct Case {
        int stars, mastery, progress, points, sleep, work, cost;
    };
    for (const Case& each : {Case{0, 0, 0, 10, 240, 4, 6},
                             {10, 1, 0, 20, 220, 5, 7},
                             {59, 2, 29, 30, 200, 6, 8},
                             {100, 4, 0, 0, 180, 7, 10},
                             {250, 4, 150, 0, 180, 7, 10}}) {
        SCOPED_TRACE(each.stars);
        Data::Mastery mastery = Data::GetMasteryLevelDataFromStarCount(each.stars);
        EXPECT_EQ(std::tuple(mastery.masteryLevel, mastery.progressInTier, mastery.pointsInTier),
                  std::tuple(each.mastery, each.progress, each.points));
        EXPECT_EQ(Data::GetMasteryLevel(each.stars), each.mastery);
        EXPECT_EQ(Data::GetSleepingTimeAtStarCount(each.stars, SleepingTimeVariant::Low), each.sleep);
        EXPECT_EQ(Data::GetBaseWorkCapacityAtStarCount(each.stars, WorkCapacityVariant::VeryLow), each.work);
        EXPECT_EQ(Data::GetBaseWorkCapacityAtMasteryLevel(each.mastery, WorkCapacityVariant::VeryLow),
                  each.work);
        EXPECT_EQ(Data::GetGemSkipCost(each.stars, WorkCapacityVariant::High), each.cost);
    }
}
