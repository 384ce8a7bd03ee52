#include <algorithm>

#include "core/events/GameEvents.h"
#include "engine/text/Localization.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "features/magicpool/ChallengeLevelDiscount.h"
#include "features/magicpool/Component_NGUI_MagicPool.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/orbmachine/OrbMachineMgr.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "tests/base/save/PlayedGame.h"

namespace {
struct MagicPools : PlayedGame {
    void SetUp() override {
        PlayedGame::SetUp();
        Localization::Initialize();
    }
    static MagicPoolMgr& Pool() { return MagicPoolMgr::Instance(); }
};
}  // namespace

TEST_F(MagicPools, AreAllOpenOnceEachWorkshopIs) {
    ASSERT_EQ(Play(), GameStateID::WorldMap);
    constexpr int k_muchPower = 100000;
    Pool().UpdateOpened(k_muchPower);
    EXPECT_TRUE(Pool().IsOpened());
    EXPECT_FALSE(Pool().AllFunctionOpened()) << "eggs and bubbles need their boats";
    EggStorageMgr::GetInstance().ShowEggStorage();
    EggStorageMgr::GetInstance().StorageData.IsUnlocked = true;
    OrbMachineMgr::GetInstance().ShowOrbMachine();
    OrbMachineMgr::GetInstance().MachineData.Unlocked = true;
    Pool().UpdateOpened(k_muchPower);
    EXPECT_TRUE(Pool().AllFunctionOpened());
}

TEST_F(MagicPools, StayOpenEvenWithoutAnyDragonPower) {
    ASSERT_EQ(Play(), GameStateID::WorldMap);
    Pool().UpdateOpened(100000);
    ASSERT_TRUE(Await(ZoSaveLoad::SaveAll()));
    ASSERT_EQ(PlayAgain(), GameStateID::WorldMap);
    Pool().UpdateOpened(0);
    EXPECT_TRUE(Pool().IsOpened());
    EXPECT_TRUE(Pool().IsFunctionOpened(1)) << "the pause of the harvest";
}

TEST_F(MagicPools, HoldMoreAtHigherLevels) {
    ASSERT_EQ(Play(), GameStateID::WorldMap);
    Pool().SetLv(1);
    Pool().SetRemindSecs(int(Pool().Max()));
    EXPECT_FALSE(Component_NGUI_MagicPool::CanAddEnergy());
    Pool().SetLv(2);
    EXPECT_TRUE(Component_NGUI_MagicPool::CanAddEnergy());
}

TEST_F(MagicPools, SayWhyTheyStayClosedOutsideTheCamp) {
    ASSERT_EQ(Play(), GameStateID::WorldMap);
    auto clock = Node::Create("clock")->AddComponent<Component_HUD_MagicPoolBtn>();
    clock->SetEnabled(false);
    for (auto [feature, answer] : {std::pair(MagicPoolMgr::k_superHarvest, "Script/MP_ActionCantStart"),
                                   {MagicPoolMgr::k_challengeDiscount, "Script/MP_ActionCantStop"}}) {
        Pool().SetMagicAction({.active_feature = std::atoi(feature), .remain = 60});
        clock->Open();
        EXPECT_FALSE(PopupManager::First());
        EXPECT_TRUE(std::ranges::any_of(
            ToastMgr::Instance()->GetComponentsInChildren<PoolItem>().Items(),
            [&](const Ref<PoolItem>& toast) { return toast->Says(Localization::Get(answer)); }))
            << feature;
    }
}

TEST(ChallengeDiscount, AnnouncesItsBeginningAndItsEnd) {
    static std::string heard;
    heard.clear();
    GameEventChallengeDiscount::Listen(+[](bool isOn) { heard += isOn ? "on " : "off "; });
    auto& discount = ChallengeLevelDiscount::GetInstance();
    discount.StartAction();
    EXPECT_TRUE(discount.IsStarted());
    discount.StopAction();
    EXPECT_FALSE(discount.IsStarted());
    EXPECT_EQ(heard, "on off ");
}
