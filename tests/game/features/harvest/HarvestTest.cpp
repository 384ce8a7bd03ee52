#include <gtest/gtest.h>

#include "core/services/ServiceLocator.h"
#include "creatures/MonsterDefinition.h"
#include "engine/core/Frame.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/templates/Template.h"
#include "features/harvest/ForbiddenHarvest.h"
#include "features/harvest/SuperAction.h"
#include "foundation/TimerService.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/store/PersistencyService.h"
#include "tests/base/save/PlayedGame.h"

namespace {
struct HarvestPause : testing::Test {
    void SetUp() override {
        ServiceLocator& services = ServiceLocator::Instance();
        services.BootService(ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        services.BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    }
};
}  // namespace

TEST_F(HarvestPause, HidesTheOfferWhileItRuns) {
    std::string package = Places::Package();
    Places::SetPackage(Places::Data());
    Files::Write(Places::Data() + "/Pause.node", R"({"name": "Pause",
        "ForbiddenHarvest_Component": {"Main": "Main", "CoolDownTxt": "Main", "StatusGO": "Offer"},
        "children": [{"name": "Main", "UiLabel": {}}, {"name": "Offer"}]})");
    Ref<Node> view = FindTemplate("Pause")->Create();
    Places::SetPackage(package);
    auto isOffered = [&](double seconds) {
        ForbiddenHarvestMgr::Instance().StartCountDown(seconds);
        RunFrame();
        return view->Find("Offer")->IsActiveSelf();
    };
    EXPECT_FALSE(isOffered(60));
    EXPECT_TRUE(isOffered(0));
}

TEST_F(HarvestPause, EndsOnTimeWithoutTheServer) {
    ForbiddenHarvestMgr& pause = ForbiddenHarvestMgr::Instance();
    for (double seconds : {0.1, 60.}) {
        pause.StartCountDown(seconds);
        Task<> question = pause.GetCountDownFromServer();
        for (int frame = 0; frame < 100 && !question.IsDone(); ++frame) RunFrame();
        ASSERT_TRUE(question.IsDone());
        EXPECT_EQ(pause.IsCountDown(), seconds > 1) << "it has ended, or is still running";
    }
}

TEST(SuperHarvest, CanBeStoppedAndEndsWithItsLevel) {
    SuperAction_Cancellation byHand;
    EXPECT_FALSE(byHand.GetToken().IsCancelled());
    byHand.Stop();
    EXPECT_TRUE(byHand.GetToken().IsCancelled());
    auto level = Make<Level>();
    CancelToken token = SuperAction_Cancellation::GetCancellationToken(level);
    EXPECT_FALSE(token.IsCancelled());
    level->TriggerLevelEnd({});
    EXPECT_TRUE(token.IsCancelled());
}

/// It costs a film or silver, and five dragons' time. All dragons are equally fast then.
TEST_F(PlayedGame, MagicHarvestsEveryObjectFaster) {
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    int harvested = 0;
    float quickest = 1;
    for (const auto& [name, kind] : MatchObjectDefinition::S().Definitions)
        if (auto* breed = dynamic_cast<MonsterDefinition*>(kind.Get()))
            quickest = std::max(quickest, breed->HarvestSpeedMultiplier);
    for (const auto& [name, kind] : MatchObjectDefinition::S().Definitions) {
        if (kind->HarvestLootName.empty()) continue;
        Ref<DrawnObject> thing = DrawnObject::Create(name, CreateReason::Default);
        thing->SetSuperMode(true, SuperAction_Component::k_dragons, 0);
        EXPECT_LT(thing->GetHarvestTime(), kind->HarvestSeconds) << name;
        EXPECT_LE(thing->GetHarvestTime(), kind->HarvestSeconds / quickest) << name;
        ++harvested;
    }
    EXPECT_GT(harvested, 0);
}
