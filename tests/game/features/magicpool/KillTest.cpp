// A player who enlarges their magic pool, in a game that is killed after any of their actions. Each child
// process of this test runs the whole game in the camp, starting with what the last one left behind. The gems
// are in the save, the pool is on the server: each level must have been paid for exactly once.
#include "engine/ui/UiButton.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "loot/Currencies.h"
#include "server/messages/player.pb.h"
#include "tests/KilledGame.h"

namespace {
constexpr int k_manyGems = 1'000'000;

int CostOf(int levels) {
    int cost = 0;
    for (int level = 1; level < levels; ++level)
        cost += int(MagicPoolDefinition::S().Pools.At(level).LevelUpCost);
    return cost;
}

/// As stored on the server.
struct Pool {
    localserver::Database book{KilledProcess::Folder() + "/player/server/server.db"};
    pb::CLUserInfo player;

    Pool() {
        localserver::Rows info = book.Query("SELECT info FROM players");
        if (!info.Next() || !player.ParseFromString(info.Text(0)))
            KilledProcess::Fail("the server has no player");
    }
    int Level() const { return player.magicpool().energy_level(); }
    void Empty() {
        player.mutable_magicpool()->set_energy_level(1);
        book.Run("UPDATE players SET info = ?", localserver::Blob{player.SerializeAsString()});
    }
};

void Check() {
    for (int frame = 0; frame < 300; ++frame) RunFrame();  // interrupted orders are settled
    int spent = k_manyGems - Currencies::GetCurrencyAmount(CurrencyID::Premium);
    KilledGame::Expect("gems", CostOf(Pool().Level()), spent);
}

/// So that there is always another level.
void BeginAnew() {
    Currencies::SetCurrencyAmount(CurrencyID::Premium, k_manyGems);
    Await(ZoSaveLoad::SavePlayedLevel());
    Pool().Empty();
    Await(MagicPoolMgr::Instance().Query());
}

[[noreturn]] void Play(unsigned seed) {
    std::mt19937 random(seed);
    auto chance = [&](unsigned of) { return random() % of == 0; };
    for (;; RunFrame()) {
        if (chance(10)) ZoSaveLoad::SavePlayerData();
        if (chance(100)) {  // this concerns only the player and the server
            MagicPoolMgr::Instance().ChargeBySilver().Forget();
            KilledGame::Did();
        }
        auto popup = PopupManager::GetCurrentTransition();
        if (!popup || !popup->IsShowing()) {
            if (chance(10)) PopupManager::Show(Make<MagicPool_ModalDef>());
        } else if (Ref<Node> deeper = popup->GetNode()->Find("Charge/Deeper")) {
            deeper->GetComponent<UiButton>()->Click();
        } else if (chance(4)) {
            Shared<ModalDialogDefinition> question = PopupManager::GetCurrentDefinition();
            question->TryClosePanel();
            question->Confirm();
            KilledGame::Did();
        }
    }
}
}  // namespace

/// Run by the next test, in a separate process.
TEST(KilledPool, DISABLED_Plays) {
    KilledGame::EnterCamp();
    if (KilledGame::Count("begun")) Check();
    KilledGame::Count("begun") = true;
    BeginAnew();
    KilledGame::Did();
    Play(KilledProcess::Seed());
}

TEST(KilledPool, IsPaidForOnce) {
    KilledGame::KillAfterDeeds("KilledPool.DISABLED_Plays");
}
