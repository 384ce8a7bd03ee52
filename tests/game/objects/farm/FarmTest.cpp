#include "creatures/Component_MonsterHome.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "loot/Currencies.h"
#include "loot/LootAdsDefinition.h"
#include "loot/LootTable.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/farm/Component_ShowOrder.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/farm/Component_WorkLandData.h"
#include "objects/farm/FarmAreaMgr.h"
#include "objects/farm/ModalSetFarm.h"
#include "objects/farm/MonsterExtension.h"
#include "objects/farm/SetFarmDefinition.h"
#include "objects/farm/VezWorkManager.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "popups/UIPanelManager.h"
#include "tests/game/creatures/Creatures.h"

/// A land in the camp that gives two seeds for ten minutes of work.
struct Farms : Creatures {
    const std::vector<std::string> rows{"######", "######", "######", "######"};
    const OrderDefinition::Goods goods{{"Sprout", 2}, {"Flower", 1}};

    void SetUp() override {
        Creatures::SetUp();
        ServiceLocator::Instance().TryGetService<ITimerService>()->MarkRemoteTimeClear();
        AddLand("Land");
        WorkDefinition work;
        work.Id = "Dig";
        work.QuestId = "Order";
        work.WorkTime = 600;
        work.CreateOnTap = "Seed";
        work.OnTapCreationCnt = RangeI{2, 2};
        WorkDefinition::All().Set("Dig", work);
        OrderDefinition::All().Set("Order", {.Id = "Order", .rewardValueType = 2, .rewardValue = 0.5f});
        Play(rows, true);
        Put("Land", 0, 0);
        RunFrame();
    }
    void AddLand(const char* name) {
        Add<MatchObjectDefinition>(name, "DrawnObject");
        Kind(name).InfiniteTaps = true;
        Kind(name).TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
        Kind(name).WorkID = "Dig";
        Kind(name).Event_WorkCompleteFunction = "CustomCall_TriggerTap";
    }
    static Ref<DrawnObject> Land() { return DrawnObject::Here().DrawnObjectLists[&Kind("Land")].First(); }
    static Component_VezWorkerBar& Bar() { return *Land()->WorkBar; }
    static void Send(Ref<Monster> dragon) {
        VezWorkManager::StartWork(Land(), dragon->CreateMonsterInfo()).Forget();
    }
    void WorkUntilTheYieldWaitsForRoom() {
        Send(NewDragon(5, 3));
        Wait(3);
        for (const Ref<Cell>& cell : board->AllCells)
            if (!cell->Occupied()) Put("Flower", cell->m_xIndex, cell->m_yIndex);
        Bar().Event_SpeedUpWork(1, 9999);
        Wait(3);
    }
    /// The player leaves and comes back.
    void ComeBack() {
        LeaveToComeBack();
        loading = Make<Level>();
        loading->ID = level->ID;
        loading->Data.IsAHomeArea = true;
        Game::S().CurrentLevel = loading;
        Play(rows, true);
        Wait(0.1f);
    }
};

TEST_F(Farms, AJackpotGivesEachPartOfTheYieldOnce) {
    auto group = std::make_shared<LootAdsDefinition>();
    group->ItemID = {"Seed", "Sprout", "Flower"};
    group->ItemCnt = {1, 1, 1};
    group->ItemProb = {1, 1, 1};
    LootAdsDefinition::S().Definitions.Set("Deal", group);
    LootTable::RegisterLootGroup("Deal");
    WorkDefinition::All().At("Dig").CreateOnTap = "Deal";
    Kind("Land").TapUseJackpot = true;
    Put("Land", 4, 2);
    RunFrame();
    for (int tap = 0; tap < 3; ++tap) {
        CustomCalls::Run("CustomCall_TriggerTap", board->GetCell(4, 2)->m_occupant);
        Wait(1);
        if (tap == 0) ComeBack();
    }
    for (const char* name : {"Seed", "Sprout", "Flower"}) EXPECT_EQ(Count(name), 1) << name;
}

TEST_F(Farms, OnlyLandThatYieldsByTapsDisappearsAfterwards) {
    Kind("Land").InfiniteTaps = false;
    for (const char* yield : {"CustomCall_TriggerTap", "CustomCall_SetToDie"}) {
        int before = Count("Land");
        Kind("Land").Event_WorkCompleteFunction = yield;
        Put("Land", 4, 2);
        Wait(2);
        EXPECT_EQ(Count("Land") > before, yield == std::string("CustomCall_SetToDie")) << yield;
    }
}

TEST_F(Farms, ADragonSentToBedOnItsWayLeavesTheLandToOthers) {
    Kind("House").FloatRegister2 = 20;
    Put("House", 5, 0);
    Ref<Monster> dragon = NewDragon(5, 3);
    Send(dragon);
    for (int i = 0; i < 300 && dragon->MonsterState != MonsterStateID::WaitFarming; ++i) RunFrame();
    ASSERT_EQ(dragon->MonsterState, MonsterStateID::WaitFarming);
    Monster::ForceAllToSleep();
    Wait(5);
    EXPECT_EQ(Monster::S().Monsters.Count(), 0);
    EXPECT_EQ(Bar().Status, WorkStatus::None);
    EXPECT_TRUE(Land()->CanFarming());
    EXPECT_TRUE(Land()->IsInASelectableState());
}

TEST_F(Farms, ADragonAboutToSetOutDoesSoWhenThePlayerReturns) {
    Ref<Monster> dragon = NewDragon(5, 3);
    Send(dragon);
    dragon->MonsterState = MonsterStateID::Temp;  // the view moves to it first, or it comes out of its house
    ComeBack();
    Wait(3);
    EXPECT_EQ(Bar().Status, WorkStatus::Working);
}

TEST_F(Farms, ADragonWorksUntilTheWholeOrderIsDone) {
    uint64_t guid = NewDragon(5, 3)->Guid();
    Send(Monster::S().Monsters[0]);
    RunFrame();
    ComeBack();  // while it walks
    Wait(3);
    for (int visit = 0; visit < 2; ++visit, ComeBack()) {
        EXPECT_EQ(Bar().Status, WorkStatus::Working);
        EXPECT_NEAR(Bar().timeRemaining, 597, 5);
        EXPECT_EQ(Monster::S().Monsters.Count(), 0);
        EXPECT_EQ(Monster::NumMonsters(), 1);
    }
    Put("Sprout", 2, 2);
    Put("Flower", 4, 2);
    RunFrame();
    EXPECT_FALSE(FarmAreaMgr::SubmitOrder(Land(), goods));
    EXPECT_EQ(Count("Sprout") + Count("Flower"), 2) << "nothing is taken if some of it is missing";
    Ref<DrawnObject> sprout = Put("Sprout", 2, 0);
    RunFrame();
    sprout->SetLockMode(true, false);
    EXPECT_FALSE(FarmAreaMgr::SubmitOrder(Land(), goods));
    sprout->SetLockMode(false, false);
    EXPECT_TRUE(FarmAreaMgr::SubmitOrder(Land(), goods));
    EXPECT_EQ(Count("Sprout") + Count("Flower"), 0);
    EXPECT_FALSE(FarmAreaMgr::SubmitOrder(Land(), {{"Seed", 0}})) << "it has already been paid";
    Wait(3);
    EXPECT_EQ(Count("Seed"), 2);
    EXPECT_EQ(Bar().Status, WorkStatus::None);
    ASSERT_EQ(Monster::S().Monsters.Count(), 1);
    EXPECT_EQ(Monster::S().Monsters[0]->Guid(), guid);
    EXPECT_EQ(Monster::NumMonsters(), 1);
    EXPECT_NE(actions.find("Work1"), std::string::npos) << actions;
    EXPECT_EQ(BoardFaults(), "");
}

TEST_F(Farms, TheYieldWaitsForRoom) {
    WorkUntilTheYieldWaitsForRoom();
    EXPECT_EQ(Bar().Status, WorkStatus::Complete);
    EXPECT_EQ(Monster::S().Monsters.Count(), 1);
    ComeBack();
    List<Ref<DrawnObject>> flowers = DrawnObject::Here().DrawnObjectLists[&Kind("Flower")];
    for (int i = 0; i < 9; ++i) flowers[i]->DestroyDrawnObject(DeathReasonID::Replaced);
    RunFrame();
    Bar().Tapped();
    Bar().Tapped();
    Wait(2);
    EXPECT_EQ(Bar().Status, WorkStatus::None);
    EXPECT_EQ(Count("Seed"), 2);
    EXPECT_EQ(Monster::NumMonsters(), 1);
}

/// The land where it worked before still has something to give.
TEST_F(Farms, ALandLeavesItsFormerDragonAlone) {
    Put("House", 5, 0);
    Put("Land", 3, 0);
    WorkUntilTheYieldWaitsForRoom();
    auto at = [&](int x) { return board->GetCell(x, 0)->m_occupant; };
    VezWorkManager::StartWork(at(3), Monster::S().Monsters[0]->CreateMonsterInfo()).Forget();
    Wait(3);
    for (bool isInBed : {false, true}) {
        ComeBack();
        ASSERT_EQ(at(0)->WorkBar->Status, WorkStatus::Complete);
        EXPECT_EQ(Monster::S().Monsters.Count(), 0);
        EXPECT_EQ(Monster::NumMonsters(), 1);
        EXPECT_EQ(at(5)->m_homeComponent->Sleepers().Count(), isInBed);
        if (isInBed) break;
        at(3)->WorkBar->Event_SpeedUpWork(1, 9999);
        Wait(3);
        at(5)->m_homeComponent->EnterHome(Monster::S().Monsters[0], MonsterStateID::Sleep, false);
        RunFrame();
    }
}

TEST_F(Farms, LandThatEndsWithItsWorkIsSavedAsDoneUntilItIsGone) {
    Kind("Land").Event_WorkCompleteFunction = "CustomCall_SetToDie";
    Kind("Land").Event_DestroyedFunction = "CustomCall_CheckUnlockWorkFog";
    Send(NewDragon(5, 3));
    Wait(3);
    Bar().Event_SpeedUpWork(1, 9999);
    for (int i = 0; i < 300 && !Land()->IsDying(); ++i) RunFrame();
    ASSERT_TRUE(Land()->IsDying() && Land()->ShouldSave());
    EXPECT_EQ(Land()->GetSaveDataObject().m_WorkBarData->m_WorkStatus, int(WorkStatus::Complete));
}

TEST_F(Farms, ALandIsFreeAgainWhateverHappensToItsDragon) {
    Ref<Monster> first = NewDragon(5, 3), second = NewDragon(5, 2);
    Send(first);
    RunFrame();
    Task<bool> refused = MonsterExtension::SetFarmingTask(second, Land(), false);
    ASSERT_TRUE(refused.IsDone());
    EXPECT_FALSE(refused.Result());
    first->DestroyDrawnObject(DeathReasonID::SlaveMatched);
    Wait(0.1f);
    EXPECT_TRUE(Land()->CanFarming());
    EXPECT_EQ(Bar().Status, WorkStatus::None);
    Send(second);
    RunFrame();
    Land()->DestroyDrawnObject(DeathReasonID::Replaced);
    Wait(0.1f);
    EXPECT_TRUE(second->SetToIdleIfInterruptible(true));
}

TEST_F(Farms, OnlyWorkInProgressCanBePaidFor) {
    using Paid = std::optional<bool>;
    auto pay = [&](int cost) {
        return VezWorkManager::CompleteWorkWithResources(Land(), CurrencyID::Emblems, cost,
                                                         OrderDefinition::Find("Order"))
            .Result();
    };
    Currencies::SetCurrencyAmount(CurrencyID::Emblems, 100);
    EXPECT_EQ(pay(30), Paid());
    Send(NewDragon(5, 3));
    Wait(3);
    EXPECT_EQ(pay(101), Paid(false));
    EXPECT_EQ(pay(30), Paid(true));
    EXPECT_NEAR(Bar().timeRemaining, 297, 5);
    EXPECT_EQ(pay(30), Paid(true));
    EXPECT_EQ(pay(30), Paid()) << "the time is up";
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Emblems), 40);
}

TEST_F(Farms, ThePlayerCanChooseAnyAvailableDragon) {
    Add<MonsterDefinition>("Grown", "Monster");
    for (const char* name : {"Dragon", "Grown"}) Kind(name).m_locKey_Chain = "Chain";
    Kind("Dragon").ChainPosition = 1;
    Kind("Grown").ChainPosition = 2;
    WorkDefinition::All().At("Dig").VezId = "Dragon";
    Put("House", 5, 0);
    Ref<Monster> grown = Put("Grown", 5, 3)->AsMonster(), young = NewDragon(5, 2), sleeper = NewDragon(4, 3);
    sleeper->SetActiveState(false, MonsterStateID::Sleep);
    NewDragon(3, 3)->SetActiveState(false, MonsterStateID::Farming);  // on another piece of land
    RunFrame();
    SetFarmDefinition farm(Land());
    EXPECT_EQ(farm.Selected->Guid, young->Guid());
    std::vector<MonsterInfo> all = Monster::GetWorkMonsters("Dragon");
    ASSERT_EQ(all.size(), 2u);
    EXPECT_EQ(all[1].Guid, grown->Guid());
    farm.Selected = all[1];
    EXPECT_TRUE(farm.CheckSelected());
    grown->SetActiveState(false, MonsterStateID::Relax);
    RunFrame();
    EXPECT_TRUE(farm.CheckSelected()) << "it only went home";
    EXPECT_EQ(farm.Selected->StateID, MonsterStateID::Relax);
    Monster::S().InActiveMonsters.Remove(farm.Selected->Guid);
    EXPECT_FALSE(farm.CheckSelected());
    EXPECT_EQ(farm.Selected->Guid, young->Guid());
}

TEST_F(Farms, TheBarForTheRemainingTimeIsFullAfterAPayment) {
    Localization::Import("Script", "Term,en\nTime_Both,{0} {1}\nTime_Second_Plural,{0} s\n");
    Send(NewDragon(5, 3));
    Wait(3);
    Bar().Event_SpeedUpWork(2, 0.5f);
    auto slider = Node::Create("Bar", board->GetNode())->AddComponent<UiProgressBar>();
    auto label = Node::Create("Label", board->GetNode())->AddComponent<UiLabel>();
    Bar().OnProgressCallback(slider, label);
    EXPECT_GT(slider->Value(), 0.9f);
    EXPECT_LT(Bar().PercentElapsed(), 0.6f);
    EXPECT_FALSE(label->Text().empty());
}

/// Two lands under the same fog, of which only one can be worked on at a time.
struct SharedFarms : Farms {
    void SetUp() override {
        Farms::SetUp();
        AddLand("Field");
        Merging::Put("Field.node",
                     R"({"name": "Field", "DrawnObject": {}, "BoxCollider": {"size": [0.8, 0.8]},
            "Component_Constructible": {"IsBuilding": false},
            "Component_WorkLandData": {"VezId": "Dragon", "QuestId": "Order", "WorkTime": 60}})");
        Merging::Put("work/ModalSetFarm.node", R"({"name": "Dialog", "UiWidget": {},
            "Component_NGUI_UITransition": {}, "ModalSetFarm": {"item": "Dragon"}, "children": [
                {"name": "Dragon", "SetFarmVez_Item": {"vez_name": "Name", "vez_lv": "Level", "icon": "Icon"},
                 "children": [{"name": "Name", "UiLabel": {}}, {"name": "Level", "UiLabel": {}},
                              {"name": "Icon", "UiSprite": {}}]}]})");
        Merging::Put("work/ModalWorkOrder.node", R"({"name": "Order", "UiWidget": {},
            "Component_NGUI_UITransition": {}, "Component_ShowOrder": {"items": [], "btn_Commit": "Commit"},
            "children": [{"name": "Commit", "UiWidget": {}, "UiButton": {}}]})");
        Land()->DestroyDrawnObject(DeathReasonID::Replaced);
        RunFrame();
        for (int x : {0, 2}) {
            Put("Field", x, 0);
            RunFrame();
            At(x).SetArea(FogGroupID(7));
        }
        OpenScreen();
    }
    void OpenScreen() {
        Ref<Node> screen = Node::Create("Screen", board->GetNode());
        screen->AddComponent<UIPanelManager>()->ModalPanel = screen;
        screen->AddComponent<PopupManager>();
    }
    Component_VezWorkerBar& At(int x) { return *board->GetCell(x, 0)->m_occupant->WorkBar; }
    /// Whether a dragon set off.
    bool SendTo(int x) {
        At(x).Tapped();
        Wait(0.1f);
        PopupManager::GetCurrentTransition()->GetComponent<ModalSetFarm>()->OnWork();
        PopupManager::HideCurrent();
        Wait(0.1f);
        return At(x).Status == WorkStatus::Waiting;
    }
};

TEST_F(SharedFarms, OneDragonWorksInAnAreaAtATime) {
    EXPECT_FALSE(SendTo(0)) << "there is no dragon";
    Ref<Monster> lost = NewDragon(5, 3);
    EXPECT_TRUE(SendTo(0));
    lost->DestroyDrawnObject(DeathReasonID::SlaveMatched);
    Wait(0.1f);
    NewDragon(5, 3);
    NewDragon(5, 2);
    EXPECT_TRUE(SendTo(2)) << "the first dragon never arrived";
    EXPECT_FALSE(SendTo(0));
    Wait(3);
    ComeBack();
    OpenScreen();
    ASSERT_EQ(At(2).Status, WorkStatus::Working);
    EXPECT_FALSE(SendTo(0));
    Ref<Component_Constructible> place = board->GetCell(2, 0)->m_occupant->Constructible;
    EXPECT_NEAR(place->Event_SpeedUpWork(2, 0.25f, true), 450, 1);
    At(2).Event_SpeedUpWork(1, 9999);
    Wait(3);
    EXPECT_EQ(At(2).Status, WorkStatus::None);
    EXPECT_FALSE(place->Done) << "the place is available again";
    EXPECT_TRUE(SendTo(0));
}

TEST_F(SharedFarms, DeadGroundShowsTheOrderOfItsLand) {
    auto ask = [&] {
        board->GetCell(0, 0)->DeathComponent()->ShowFarmInfoPopup();
        Wait(0.1f);
        auto shown = PopupManager::GetCurrentDefinition().As<ShowOrderDefinition>();
        PopupManager::HideCurrent();
        Wait(0.1f);
        return shown ? shown->OrderId : "";
    };
    EXPECT_EQ(board->GetCell(0, 0)->m_occupant->GetComponent<Component_WorkLandData>()->QuestId, "Order");
    board->GetCell(0, 0)->MakeDead(1);
    RunFrame();
    EXPECT_EQ(ask(), "Order");
    DeadLevel::S().DeadLevels.At(1).questId = "Other";
    EXPECT_EQ(ask(), "Other");
}

TEST(Orders, TheGoodsOfEachOrderFitOnItsScreen) {
    constexpr int k_places = 4;
    std::string package = Places::Package();
    Places::SetPackage("build/package");
    LootAdsDefinition::LoadPredefinedBundlesStep(1'000'000).Forget();
    OrderDefinition::Load();
    Places::SetPackage(package);
    EXPECT_FALSE(OrderDefinition::All().IsEmpty());
    for (const auto& [id, order] : OrderDefinition::All()) {
        EXPECT_EQ(order.rewardType, 1) << id;
        EXPECT_GT(order.DrawGoods().Count(), 0) << id;
        EXPECT_LE(order.DrawGoods().Count(), k_places) << id;
    }
}
