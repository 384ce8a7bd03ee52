// A player who runs errands, in a game that is killed after any of their actions. Each child process of this
// test runs the whole game in the camp, starting with what the last one left behind. Delivered things must be
// gone, and each errand must have brought its rucksack exactly once.
#include "events/errands/DailyQuestManager.h"
#include "loot/LootBundle.h"
#include "tests/KilledGame.h"

using Errands = DailyQuestManager;

namespace {
constexpr const char *k_asked = "Flower_2", *k_reward = "QuestGiver_Rucksack";
constexpr int k_askedFor = 3;

void Clear(const char* kind, int most) {
    List<Ref<DrawnObject>> things = KilledGame::OnBoard(kind);
    for (int i = most; i < things.Count(); ++i) {
        things[i]->DestroyDrawnObject(DeathReasonID::Replaced);
        ++KilledGame::Count(kind);
    }
}

void Check() {
    const SaveData_DailyQuest& errand = Errands::Quest();
    int given =
        k_askedFor * errand.numOfQuestsCompleted + (errand.hasActiveQuest ? errand.collectedItemCount : 0);
    KilledGame::Expect("flowers", KilledGame::Count("made") - given, KilledGame::OnBoard(k_asked).Count());
    KilledGame::Expect("rucksacks", errand.numOfQuestsCompleted - KilledGame::Count(k_reward),
                       KilledGame::OnBoard(k_reward).Count());
}

[[noreturn]] void Play(unsigned seed) {
    std::mt19937 random(seed);
    auto chance = [&](unsigned of) { return random() % of == 0; };
    for (;; RunFrame()) {
        KilledGame::ClosePopup();
        if (chance(10)) ZoSaveLoad::SavePlayerData();
        if (!Errands::HasQuest()) {  // the next day
            Errands::DEBUG_NEXTDQ();
            Errands::OnEnterCamp();
        } else if (Errands::IsCompleted() && chance(10)) {
            Errands::CompleteQuest();
            KilledGame::Did();
        } else if (Errands::ShouldShowCollectItemsButton() && chance(10)) {
            Errands::CollectAvailableItemsFromCamp();
            KilledGame::Did();
        }
        if (KilledGame::OnBoard(k_asked).Count() < 3 && chance(10) &&
            DrawnObject::CreateInFreeCell(k_asked, {.allowLootOrb = false}))
            ++KilledGame::Count("made");
        Clear(k_reward, 3);
        Clear("QuestGiver_Rucksack_Bonus", 0);
    }
}
}  // namespace

/// Run by the next test, in a separate process.
TEST(KilledErrands, DISABLED_Play) {
    KilledGame::EnterCamp();
    if (!Errands::IsEnabled()) {
        Errands::S().quest.isEnabled = true;
        KilledGame::Count("made") = KilledGame::OnBoard(k_asked).Count();
    }
    Check();
    KilledGame::Did();
    Play(KilledProcess::Seed());
}

TEST(KilledErrands, TakeObjectsAndGiveRewardsOnce) {
    KilledGame::KillAfterDeeds("KilledErrands.DISABLED_Play");
}
