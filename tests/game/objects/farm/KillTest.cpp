// A player whose dragons work on land, in a game that is killed after any of their actions. Each child
// process of this test runs the whole game in the camp, starting with what the last one left behind. No
// dragon may be lost, and each job must have been paid for and have brought its yield exactly once.
#include "creatures/Monster.h"
#include "level/GameActionHandler.h"
#include "loot/Currencies.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/farm/FarmAreaMgr.h"
#include "objects/farm/VezWorkManager.h"
#include "tests/KilledGame.h"

namespace {
constexpr const char *k_land = "Farm_Clover", *k_dragon = "Dragon_Grass_1_Root", *k_yield = "Bush_2",
                     *k_goods = "Flower_1";
constexpr int k_lands = 2, k_bushesForWork = 4, k_coins = 30, k_manyCoins = 1'000'000;

void Settle() {
    while (KilledGame::OnBoard(k_land).Count() < k_lands) {
        DrawnObject::CreateInFreeCell(k_land, {.allowLootOrb = false});
        DrawnObject::CreateInFreeCell(k_dragon, {.allowLootOrb = false});
        RunFrame();
    }
    KilledGame::Count("planted") = KilledGame::OnBoard(k_goods).Count();
    KilledGame::Count("cleared") = -KilledGame::OnBoard(k_yield).Count();
    Currencies::SetCurrencyAmount(CurrencyID::Emblems, k_manyCoins);
    Await(ZoSaveLoad::SavePlayedLevel());
}

/// How many halves of the current job were paid for. Coins pay for one, goods for everything that is left.
int PaidHalves(const Component_VezWorkerBar& bar) {
    if (bar.Status == WorkStatus::Complete) return 2;
    return bar.Status == WorkStatus::Working ? int(std::lround(2 * (1 - bar.PercentElapsed()))) : 0;
}

void Check() {
    for (int frame = 0; frame < 120; ++frame) RunFrame();  // finished jobs end
    int halves = 2 * KilledGame::Count("works");
    for (const Ref<DrawnObject>& land : KilledGame::OnBoard(k_land)) halves += PaidHalves(*land->WorkBar);
    KilledGame::Expect("dragons", k_lands, Monster::NumMonsters());
    KilledGame::Expect("halves of works", KilledGame::Count("halves"), halves);
    KilledGame::Expect("coins", k_manyCoins - k_coins * KilledGame::Count("coins"),
                       Currencies::GetCurrencyAmount(CurrencyID::Emblems));
    KilledGame::Expect("bushes", k_bushesForWork * KilledGame::Count("works") - KilledGame::Count("cleared"),
                       KilledGame::OnBoard(k_yield).Count());
    KilledGame::Expect("flowers", KilledGame::Count("planted") - KilledGame::Count("flowers"),
                       KilledGame::OnBoard(k_goods).Count());
}

void Play(unsigned seed) {
    std::mt19937 random(seed);
    auto chance = [&](unsigned of) { return random() % of == 0; };
    for (;; RunFrame()) {
        KilledGame::ClosePopup();
        for (const Ref<DrawnObject>& land : KilledGame::OnBoard(k_land)) {
            Component_VezWorkerBar& bar = *land->WorkBar;
            auto dragon = Monster::GetWorkMonsterByVezName(k_dragon);
            if (bar.Status == WorkStatus::None && dragon && chance(10)) {
                VezWorkManager::StartWork(land, *dragon).Forget();
                KilledGame::Did();
            }
            if (!bar.CanSpeedUp() || !chance(30)) continue;
            int before = PaidHalves(bar);
            if (chance(2) && FarmAreaMgr::SubmitOrder(land, {{k_goods, 1}}))
                ++KilledGame::Count("flowers");
            else if (Await(VezWorkManager::CompleteWorkWithResources(
                         land, CurrencyID::Emblems, k_coins, OrderDefinition::Find(bar.QuestID))) == true)
                ++KilledGame::Count("coins");
            KilledGame::Count("halves") += PaidHalves(bar) - before;
            KilledGame::Did();
        }
        if (KilledGame::OnBoard(k_goods).Count() < 5 &&
            DrawnObject::CreateInFreeCell(k_goods, {.allowLootOrb = false}))
            ++KilledGame::Count("planted");
        List<Ref<DrawnObject>> bushes = KilledGame::OnBoard(k_yield);
        if (bushes.Count() > 8) {
            bushes.First()->DestroyDrawnObject(DeathReasonID::Replaced);
            ++KilledGame::Count("cleared");
        }
        if (chance(10)) ZoSaveLoad::SavePlayerData();
    }
}
}  // namespace

/// Run by the next test, in a separate process.
TEST(KilledFarm, DISABLED_Plays) {
    GameActionHandler::S().OnAction.Add(+[](GameActionTypeID action, Ref<DrawnObject>, int) {
        KilledGame::Count("works") += action == GameActionTypeID::Work;
    });
    KilledGame::EnterCamp();
    if (KilledGame::OnBoard(k_land).IsEmpty()) Settle();
    Check();
    KilledGame::Did();
    Play(KilledProcess::Seed());
}

TEST(KilledFarm, NeitherLosesADragonNorItsWork) {
    KilledGame::KillAfterDeeds("KilledFarm.DISABLED_Plays");
}
