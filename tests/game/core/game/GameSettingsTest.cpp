#include <gtest/gtest.h>

#include "core/app/GlobalDefine.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/LoadScript.h"
#include "core/start/GameLoader.h"
#include "core/start/ZoStartupLogging.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Places.h"
#include "engine/platform/Device.h"
#include "engine/templates/SceneLoader.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiLabel.h"
#include "level/Level.h"

TEST(GameSettings, AToastInALevelExplainsTheOrbOption) {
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
    EXPECT_FALSE(isShown("Script/BubbleListTips2")) << "there is no message on the world map";
    Game::S().CurrentLevel = Make<Level>();
    GameSettings::S().ShowOrbInfo = true;
    EXPECT_TRUE(isShown("Script/BubbleListTips1"));
    DestroyNow(game);
    GameSettings::S().ShowOrbInfo = false;
    EXPECT_FALSE(isShown("Script/BubbleListTips2"));
}

TEST(GameSettings, TabletsHaveTwoInterfaceSizes) {
    EXPECT_EQ(GameSettings::S().PadScale(), 0.75f);
    GameSettings::S().BigPadUI = false;
    EXPECT_EQ(GameSettings::S().PadScale(), 0.5f);
}

TEST(GlobalDefine, TheFirstEventsDurationCanBeReset) {
    Places::SetPackage("build/package");
    GlobalDefine define = GlobalDefine::Get();
    EXPECT_EQ(define.initalEventDuration, 86400);
    define.ResetEventDuration();
    EXPECT_EQ(define.initalEventDuration, 172800);
}

TEST(GameLoader, ShowsTheStartupLogToDevelopers) {
    for (bool isDeveloper : {false, true}) {
        GameDebugHelper::S().isDebugMode = isDeveloper;
        Scenes::Load("Scene__GameLoader");
        RunFrame();
        ZoStartupLogging::Log("one");
        ZoStartupLogging::Log("two");
        const ZoStartupLoggingUI& shown = *ZoStartupLoggingUI::Instance();
        EXPECT_EQ(shown.AppVersion->Text(), isDeveloper ? Build::VersionWithNumber() : "");
        EXPECT_EQ(shown.Log->Text(), isDeveloper ? "two" : "");
    }
}

TEST(GameLoader, CanShowOtherTextsInsteadOfItsOwn) {
    Places::SetPackage("build/package");
    Localization::Initialize();
    Scenes::Load("Scene__GameLoader");
    RunFrame();
    Ref<GameLoader> loader = GameLoader::Instance();
    auto shown = [](const char* node) { return FindNode(node)->GetComponent<UiLabel>()->Text(); };
    auto bar = FindNode("Bar")->GetComponent<UiProgressBar>();
    loader->SetLoadProgressTo(0.257f, "maps");
    EXPECT_EQ(shown("Percent"), "25% maps");
    loader->SetSceneLoadProgress(0.5f);
    EXPECT_EQ(bar->Value(), 0.5f);
    EXPECT_EQ(shown("Percent"), "25% maps");
    LoadScript::AppendText("more");
    EXPECT_EQ(shown("Percent"), std::to_string(int(LoadScript::GetTotalLoadProgress() * 100)) + "% more");
    loader->SetLoadProgressTo(1);
    EXPECT_EQ(shown("Percent"), "100%");
    loader->SetLoadingTextOverride("To the camp");
    EXPECT_EQ(shown("Text"), "To the camp");
    for (auto [width, isWide] : {std::pair(1600, true), {1200, false}}) {
        Screen::Resize(width, 900);
        EXPECT_EQ(GameLoader::UseAspect16x9(), isWide);
        EXPECT_NE(GameLoader::UseAspect4x3(), isWide);
    }
}
