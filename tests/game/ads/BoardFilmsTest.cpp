#include "ads/NativeDialogAds.h"
#include "ads/ReRir.h"
#include "engine/core/Log.h"
#include "engine/platform/NativeDialog.h"
#include "loot/LootAdsDefinition.h"
#include "objects/behaviours/WatchVideoAds.h"
#include "popups/ModalDialogDefinition.h"
#include "popups/PopupManager.h"
#include "popups/UIPanelManager.h"
#include "tests/game/objects/merge/Merging.h"

struct BoardFilms : Merging {};

TEST_F(BoardFilms, BringObjectsUntilNoneAreLeft) {
    auto loot = std::make_shared<LootAdsDefinition>();
    loot->GroupProb = 1'000'000;
    loot->m_Type = 2;
    loot->ItemID = {"Flower"};
    loot->ItemCnt = {2};
    loot->ItemProb = {1};
    LootAdsDefinition::S().Definitions.Add("Films", loot);
    Kind("Seed").AdsLootID = "Films";
    Kind("Seed").AdsAutoDie = true;
    ReRir::ReplaceService(Make<NativeDialogAds>());
    Merging::Put("ModalDialogGeneric2Button.node",
                 R"({"name": "Question", "UiWidget": {}, "Component_NGUI_UITransition": {}})");
    Play({"######"});
    Ref<Node> screen = Node::Create("Screen", board->GetNode());
    screen->AddComponent<UIPanelManager>()->ModalPanel = screen;
    screen->AddComponent<PopupManager>();
    Ref<DrawnObject> giver = Put("Seed", 0, 0);
    auto films = giver->GetNode()->AddComponent<WatchVideoAds>();
    RunFrame();
    giver->adsLeftCount = 1;
    for (bool isWatched : {false, true}) {
        LogCapture log;
        films->OnUpgradeClicked();
        RunFrame();
        PopupManager::GetCurrentDefinition()->ConfirmCallback();
        PopupManager::RemoveCurrentOrFromQueue(PopupManager::GetCurrentDefinition());
        EXPECT_TRUE(giver->IsBusy());
        giver->UnSetBusy(giver->_busyFrameCount);  // as some seconds into a film
        NativeDialog::Answer(isWatched);
        Wait(6);
        EXPECT_EQ(Count("Flower"), isWatched ? 2 : 0);
        EXPECT_EQ(log.Has("获得物品->Flower"), isWatched);
        EXPECT_EQ(bool(giver), !isWatched);
    }
}
