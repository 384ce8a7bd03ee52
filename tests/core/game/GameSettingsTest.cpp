#include <gtest/gtest.h>

#include "core/app/GlobalDefine.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/files/Places.h"
#include "engine/templates/SceneLoader.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiLabel.h"
#include "level/Level.h"

TEST(GameSettings, AToastSaysInALevelWhatTheOrbOptionDoes) {
    Places::SetPackage("build/package");
    Localization::Initialize();
    Scenes::Load("Scene__Login");
    RunFrame();
    auto isShown = [](const char* term) {
        for (Ref<UiLabel> label : FindComponents<UiLabel>())
            if (label->Text() == Localization::Get(term)) return true;
        return false;
    };
    Ref<Node> game = Node::Create("Game");
    game->AddComponent<Game>();
    EXPECT_EQ(GameSettings::S().CLOUD_SAVE_INTERVAL, GlobalDefine::Get().firestoreInterval);
    GameSettings::S().ShowOrbInfo = false;
    EXPECT_FALSE(isShown("Script/BubbleListTips2")) << "on the world map it is silent";
    Game::S().CurrentLevel = Make<Level>();
    GameSettings::S().ShowOrbInfo = true;
    EXPECT_TRUE(isShown("Script/BubbleListTips1"));
    DestroyNow(game);
    GameSettings::S().ShowOrbInfo = false;
    EXPECT_FALSE(isShown("Script/BubbleListTips2"));
}

TEST(GameSettings, ScreensOfTabletsHaveTwoSizes) {
    EXPECT_EQ(GameSettings::S().PadScale(), 0.75f);
    GameSettings::S().BigPadUI = false;
    EXPECT_EQ(GameSettings::S().PadScale(), 0.5f);
}
