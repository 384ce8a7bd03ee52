#include "core/app/GlobalDefine.h"
#include "core/game/SavedParts.h"
#include "core/game/TableValues.h"
#include "events/errands/DailyQuestManager.h"
#include "level/NecessaryLevelData.h"
#include "popups/PopupManager.h"
#include "save/records/PlayerRecord.h"
#include "shop/ShopSaveManager.h"
#include "tests/game/objects/merge/Merging.h"

using Manager = DailyQuestManager;

/// A camp with Zozi at the shore, asking for seeds.
struct Errands : Merging {
    void SetUp() override {
        Places::SetPackage("build/package");
        TableValues::Load();
        GlobalDefine::Get();
        Merging::SetUp();
        for (const char* name : {"Zozi_Ship", "QuestGiver_Rucksack", "QuestGiver_Rucksack_Bonus"}) {
            Put(std::string(name) + ".node", R"({"name": "Thing", "DrawnObject": {}, "BoxCollider": {}})");
            auto kind = std::make_unique<MatchObjectDefinition>();
            kind->PrefabName = name;
            kind->RequiresCellPlacement = std::string_view(name) != "Zozi_Ship";
            MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
        }
        Manager::S().quest.hasFeature = true;
        Manager::S().quests = {Asking("Seeds", {0, 8}, "Seed")};
        Play({"####", "####", "####"});
        level->Data.IsAHomeArea = true;
    }
    static DailyQuestData Asking(const char* id, RangeI levels, const char* item) {
        return {id, levels, 1, {item}, {3, 3}, {"Flower"}, {"Sprout"}, 2, 1, 1};
    }
    static void EnterCamp() {
        Manager::OnEnterCamp();
        RunFrame();
    }
    static void Pass(double hours) {
        Manager::S().quest.lastRefreshTime -= int64_t(hours * 3600 * DateTime::k_ticksPerSecond);
    }
    static void RunErrand() {
        Manager::S().quest.collectedItemCount = Manager::Quest().requestedItemCount;
        Manager::CompleteQuest();
    }
};

TEST_F(Errands, ANewOneComesAfterEachWait) {
    EnterCamp();
    EXPECT_FALSE(Manager::IsEnabled());
    EnterCamp();
    EXPECT_TRUE(Manager::HasQuest());
    EXPECT_EQ(Count("Zozi_Ship"), 1);

    RunErrand();
    Manager::CompleteQuest();  // a second press
    EXPECT_EQ(Manager::Quest().numOfQuestsCompleted, 1);
    Pass(23.9);
    EnterCamp();
    EXPECT_FALSE(Manager::HasQuest());
    Pass(0.2);
    EnterCamp();
    EXPECT_TRUE(Manager::HasQuest());

    // An unfinished errand is replaced by the next one.
    Manager::S().quest.collectedItemCount = 2;
    Pass(24.1);
    EnterCamp();
    EXPECT_EQ(Manager::GetRemainingItemCount(), 3);
    EXPECT_EQ(Manager::Quest().numOfQuestsCompleted, 1);
    EXPECT_EQ(Count("Zozi_Ship"), 1);

    // So is one whose reward was not collected, but it leaves the reward.
    Manager::S().quest.collectedItemCount = 3;
    int rucksacks = Count("QuestGiver_Rucksack");
    Pass(24.1);
    EnterCamp();
    EXPECT_EQ(Manager::GetRemainingItemCount(), 3);
    EXPECT_EQ(Count("QuestGiver_Rucksack"), rucksacks + 1);

    // If the clock was set back, nobody waits for longer.
    for (auto look : {&EnterCamp, &Manager::RenewInCamp}) {
        Pass(-1000);
        look();
        EXPECT_LE(Manager::GetTimeRemaining(), 24 * 3600);
    }
}

TEST_F(Errands, TheNextOneComesDuringAVisitUnlessOneHasBegun) {
    EnterCamp();
    EnterCamp();
    Pass(25);
    Manager::S().quest.collectedItemCount = 1;
    Manager::RenewInCamp();
    EXPECT_EQ(Manager::Quest().collectedItemCount, 1);
    RunErrand();

    // A window that the player opened keeps it away, one that opened by itself doesn't.
    auto window = ModalDialogDefinition::Create("Window");
    PopupManager::Show(window);
    level->ActivePausers.Add(Manager::GetShip());
    Manager::RenewInCamp();
    EXPECT_FALSE(Manager::HasQuest());
    window->IsUnexpected = true;
    Manager::RenewInCamp();
    EXPECT_TRUE(Manager::HasQuest());
    EXPECT_EQ(Manager::Quest().collectedItemCount, 0);
}

TEST_F(Errands, ALostBoatGivesNoSecondReward) {
    EnterCamp();
    EnterCamp();
    for (bool isDone : {false, true}) {
        if (isDone) RunErrand();
        Manager::GetShip()->DestroyDrawnObject(DeathReasonID::Error);
        EnterCamp();
        EXPECT_EQ(Count("Zozi_Ship"), 1);
        EXPECT_EQ(Manager::HasQuest(), !isDone);
    }
}

TEST_F(Errands, ZoziTakesTheRequestedObjectsAndGivesOneReward) {
    EnterCamp();
    EnterCamp();
    Ref<DrawnObject> locked = Put("Seed", 0, 1);
    for (int x = 0; x < 3; ++x) Put("Seed", x, 0);
    RunFrame();
    locked->SetLockMode(true, false);
    EXPECT_EQ(Manager::GetCountOfRequestedItemAvailableInCamp(), 3);
    Manager::CollectAvailableItemsFromCamp();
    Manager::CollectAvailableItemsFromCamp();  // a second press while they fly
    EXPECT_TRUE(Manager::IsCompleted());
    EXPECT_EQ(Manager::Quest().collectedItemCount, 3);
    EXPECT_EQ(Count("Seed"), 1);
    EXPECT_TRUE(locked->Idle()) << "it is locked by the player";

    Manager::CompleteQuest();
    Wait(2);
    EXPECT_EQ(Count("QuestGiver_Rucksack"), 1);
    EXPECT_EQ(Count("QuestGiver_Rucksack_Bonus"), 1);
    Ref<DrawnObject> rucksack = DrawnObject::Here().DrawnObjectLists[&Kind("QuestGiver_Rucksack")].First();
    EXPECT_EQ(rucksack->CustomLootBundle()->PrefabLoot, (List<std::string>{"Flower", "Flower"}));
    ExpectConsistent();
}

TEST_F(Errands, OnAFullBoardTheRewardWaitsInABubble) {
    EnterCamp();
    EnterCamp();
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 4; ++x) Put("Flower", x, y);
    RunErrand();
    Wait(2);
    EXPECT_EQ(Count("QuestGiver_Rucksack"), 0);
    EXPECT_EQ(Count("Loot_Orb_1_Root"), 2);
}

TEST_F(Errands, SuitThePlayerAndDontRepeat) {
    Manager::S().quests = {Asking("First", {4, 8}, "Seed"), Asking("Seeds", {0, 4}, "Seed"),
                           Asking("Sprouts", {0, 4}, "Sprout")};
    EnterCamp();
    EnterCamp();
    for (int day = 0; day < 6; ++day) {
        std::string last = Manager::Quest().questId;
        Pass(25);
        EnterCamp();
        EXPECT_NE(Manager::Quest().questId, last);
        EXPECT_NE(Manager::Quest().questId, "First");
    }
    // If none fits, the table's first one will do.
    Manager::S().quests = {Asking("First", {4, 8}, "Seed")};
    Pass(25);
    EnterCamp();
    EXPECT_EQ(Manager::Quest().questId, "First");
}
