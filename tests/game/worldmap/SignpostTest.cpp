#include "level/ConfigMgr.h"
#include "level/LevelGoals.h"
#include "loot/Currencies.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/PlayerRecord.h"
#include "tests/game/level/LevelLife.h"
#include "worldmap/EventLevelList.h"

namespace {
struct Signpost : LevelLife {
    static void Wait(double seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) RunFrame(false);
    }
    static Ref<Node> Open(Shared<ModalDialogDefinition> dialog) {
        PopupManager::Show(dialog);
        Wait(1);
        return PopupManager::GetCurrentTransition()->GetNode();
    }
};
}  // namespace

TEST_F(Signpost, UnlockingALevelIsPaidForOnce) {
    Play();
    Go("Level_1");  // the camp keeps it anyway
    auto goal = [] {
        const LevelData& camp = *ConfigMgr::Instance()->GetLevels().Get("Level_Home");
        return camp.Goals().GetGoal("A_1");
    };
    goal()->m_resourceCost = 5;
    Currencies::SetCurrencyAmount(CurrencyID::Emblems, 12);
    for (int i = 0; i < 2; ++i) {
        PopupManager::Show(Make<UnlockIndexDefinition>(goal()));
        Wait(1);
        PopupManager::GetCurrentTransition()->GetComponent<Component_UnlockLevelIndex>()->UnlockByGem();
        Wait(1);
        PopupManager::GetCurrentDefinition()->Confirm();
        Wait(1);
    }
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Emblems), 7);
    EXPECT_EQ(ZoSaveLoad::Load<SaveData_PlayerData>(ZoSaveLoad::PLAYER)->m_emblems, 7)
        << "if the game ends now, the level is open and the coins are spent";
    Go("Level_Home");
    EXPECT_TRUE(goal()->PlusCompleted);

    goal()->PlusCompleted = false;
    goal()->m_premiumCost = 3;
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 4);
    Current().Data.Goals().ActiveStarGoals.Clear();  // all are done
    Open(Make<EventLevelListDefinition>("EventLevelList", Map<std::string, int>(), 0));
    EXPECT_EQ(goal()->m_premiumCost, 3) << "the list must not return to the price in the last save";
    auto unlock = Open(Make<UnlockIndexDefinition>(goal()))->GetComponent<Component_UnlockLevelIndex>();
    for (int i = 0; i < 2; ++i) unlock->DoUnlockByPremium();
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), 1);
    EXPECT_TRUE(goal()->PlusCompleted);
}
