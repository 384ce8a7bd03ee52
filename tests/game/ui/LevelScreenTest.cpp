#include "account/AuthMgr.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/TableValues.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/NativeSdk.h"
#include "engine/templates/TreeBuilder.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiToggle.h"
#include "level/GameActionHandler.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "loot/Currencies.h"
#include "objects/behaviours/ProgressMeterParts.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/Component_NGUI_GenericPopup.h"
#include "popups/GuiManager.h"
#include "save/store/PersistencyService.h"
#include "tests/game/ui/UiTesting.h"
#include "text/LanguageManager.h"
#include "ui/Component_PageController.h"
#include "ui/GoalInfoPanel.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/notices/Discuss_Button.h"
#include "ui/notices/NoticeHelper.h"

namespace {
/// A file that overrides the package's.
void Overlay(const std::string& file, const std::string& text) {
    std::string folder = Places::Data() + "/operator";
    Files::MakeFolder(folder);
    Files::Write(folder + "/" + file, text);
    Places::AddOverlay(folder);
}

/// The screen over a level, without the level itself.
struct LevelScreen : GameScreen {
    void SetUp() override {
        GameScreen::SetUp();
        DestroyNow(screen);
        screen = FindTemplate("Level_HUD")->Create();
        Run(1);
    }
    static void Tap(const char* toggle) {
        View()->Find(toggle)->GetComponent<UiToggle>()->OnUiClick();
        Run(1);
    }
    static bool IsOn(const char* toggle) {
        return View()->Find(toggle)->GetComponent<UiToggle>()->IsChosen();
    }
};
}  // namespace

TEST_F(LevelScreen, AGoalCanBeSkippedOnlyForGems) {
    TableValues::Load();
    Currencies::Init();
    Game::S().IsDataLoaded = true;
    Shared<Level> level = Game::S().CurrentLevel = Make<Level>();
    level->ID = level->Data.LevelID = "Level_Test";
    LevelGoals& goals = level->Data.Goals();
    for (int cost : {0, 5}) {
        GoalData row{.GoalID = "for " + std::to_string(cost),
                     .ObjectiveType = GameActionTypeID::KillZomblins};
        row.LevelID = level->ID;
        row.SkipCost = cost;
        goals.Add(row);
    }
    goals.TryUpdateActiveGoalSetIfChainsExist();
    ASSERT_EQ(goals.ActiveStarGoals.Count(), 2);
    struct Case {
        int slot, gems, left;
    };
    for (Case each : {Case{0, 9, 9}, Case{1, 4, 4}, Case{1, 9, 4}, Case{1, 9, 9}}) {
        Currencies::SetCurrencyAmount(CurrencyID::Premium, each.gems);
        GoalInfoPanel::Instance()->Hide();
        GoalInfoPanel::Instance()->Toggle(each.slot);
        GoalInfoPanel::Instance()->SkipQuest();
        EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), each.left)
            << each.slot << " with " << each.gems;
    }
    EXPECT_FALSE(goals.ActiveStarGoals[0]->Complete());
    EXPECT_TRUE(goals.ActiveStarGoals[1]->Complete());
}

TEST_F(LevelScreen, WinningObjectsAreCountedUpToTheNumberNeeded) {
    auto owned = std::make_unique<MatchObjectDefinition>();
    owned->PrefabName = "Trophy";
    Ptr<MatchObjectDefinition> kind = owned.get();
    MatchObjectDefinition::AddDefinitionToDictionary(std::move(owned));
    Shared<Level> level = Game::S().CurrentLevel = Make<Level>();
    level->LoadComplete = true;
    level->Data.LevelCompletionPrefabNeeded = "Trophy";
    level->Data.LevelCompletionPrefabCount = 2;
    Ref<Node> tag = screen->Find("Interface/HUD/Frame/Goals/ToWin"),
              panel = screen->Find("Interface/HUD/Frame/Goal/Shown");
    LanguageManager::Initialize();
    GoalInfoPanel::Instance()->Toggle(GoalInfoPanel::k_toWin);
    List<Ref<DrawnObject>> there;
    for (const char* shown : {"0 / 2", "1 / 2", "2 / 2", "2 / 2"}) {
        DrawnObject::Here().DrawnObjectLists.Set(kind, there);
        Run(1);
        EXPECT_EQ(tag->Find("Count")->GetComponent<UiLabel>()->Text(), shown);
        EXPECT_EQ(panel->Find("Rows/Count")->GetComponent<UiLabel>()->Text(), shown);
        Ref<Node> trophy = Node::Create("Trophy");
        trophy->SetActive(false);  // it only has to be there
        there.Add(trophy->AddComponent<DrawnObject>());
    }
    // A player who is reading it can continue until the stars are counted.
    auto text = panel->Find("Rows/Body")->GetComponent<UiLabel>();
    std::string english = text->Text();
    LanguageManager::PlayerSelectedNewLanguage("Deutsch");
    EXPECT_NE(text->Text(), english);
    for (auto state : {LevelCompleteStateID::LevelWinBanner, LevelCompleteStateID::StarTally}) {
        level->m_completedState = state;
        Run(1);
        EXPECT_EQ(panel->IsActiveSelf(), state == LevelCompleteStateID::LevelWinBanner);
    }
}

TEST_F(LevelScreen, AnOpenPanelKeepsCountingPoints) {
    Shared<Level> level = Game::S().CurrentLevel = Make<Level>();
    level->ID = level->Data.LevelID = "Level_Test";
    LevelGoals& goals = level->Data.Goals();
    GoalData row{.GoalID = "points", .ObjectiveType = GameActionTypeID::Score, .Count = 400};
    row.LevelID = level->ID;
    goals.Add(row);
    goals.TryUpdateActiveGoalSetIfChainsExist();
    GoalInfoPanel::Instance()->Toggle(0);
    level->UpdatePointsCount(120, false);
    Run(1);
    EXPECT_EQ(screen->Find("Interface/HUD/Frame/Goal/Shown/Rows/Count")->GetComponent<UiLabel>()->Text(),
              "120 / 400");
}

TEST_F(LevelScreen, AnExpiredOfferSaysSoInAnyLanguage) {
    LanguageManager::Initialize();
    Ref<Node> panel = FindTemplate("NGUI_InWorld_TimedownMeter")->Create(screen);
    panel->GetComponent<ProgressMeter_TimeDown>()->m_secondsLeft = -1;
    Run(1);
    LanguageManager::PlayerSelectedNewLanguage("Deutsch");
    Run(1);
    EXPECT_EQ(panel->Find("Header")->GetComponent<UiLabel>()->Text(), "Zu spät");
}

TEST_F(LevelScreen, NumbersAreFormattedForTheLanguage) {
    LanguageManager::Initialize();
    Localization::SetLanguageCode("en");
    TableValues::Load();
    Currencies::Init();
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 12104);
    Shared<Level> level = Game::S().CurrentLevel = Make<Level>();
    level->LoadComplete = true;
    level->Points = 3150;
    auto seen = [&] {
        Run(200);
        std::string all;
        for (const char* amount : {"Purse/Gems/Amount", "Record/Points/Amount"})
            all += screen->Find("Interface/HUD/Frame")->Find(amount)->GetComponent<UiLabel>()->Text() + " ";
        return all;
    };
    EXPECT_EQ(seen(), "12,104 3,150 ");
    LanguageManager::PlayerSelectedNewLanguage("Deutsch");
    EXPECT_EQ(seen(), "12.104 3.150 ");
}

TEST_F(LevelScreen, APageHidesTheWholeRowOfTagsItCovers) {
    Ref<Node> frame = screen->Find("Interface/HUD/Frame"), purse = frame->Find("Purse"),
              record = frame->Find("Record");
    Run(1);
    auto open = [&](Vector3 place) {
        Ref<Node> page = TreeBuilder("page", nullptr)
                             .Build(Json::Parse(R"({"CoversTags": {},
        "UiSprite": {"sprite": "interface/plain", "size": [100, 300]}})"),
                                    screen->Find("Interface/HUD"));
        page->SetPosition(place);
        page->SetActive(true);
        Run(80);  // it has come to rest
        return page;
    };
    Ref<Node> page = open(purse->Find("Stone")->ToWorld({118, 0}));
    DestroyNow(open({}));  // a question on top of it
    auto alpha = [](const Ref<Node>& tag) { return tag->GetComponent<UiWidget>()->FinalAlpha(); };
    for (const char* tag : {"Coins", "Stone", "Gems", "Chalices"})
        EXPECT_EQ(alpha(purse->Find(tag)), 0) << tag;
    EXPECT_EQ(alpha(record->Find("Points")), 1);
    DestroyNow(page);
    EXPECT_EQ(alpha(purse->Find("Coins")), 1);
}

TEST_F(LevelScreen, OnlyOneOfTheTwoSellButtonsIsOn) {
    InLevel_UIEventHandler::ShowTrashcanPanel();
    Run();
    for (bool isNew : {true, true, false, false}) {
        Tap(isNew ? "New/Switch" : "Old/Switch");
        EXPECT_EQ(GameSettings::S().UseNewSellBtn, isNew);
        EXPECT_EQ(IsOn("New/Switch"), isNew);
        EXPECT_EQ(IsOn("Old/Switch"), !isNew) << "a second tap doesn't turn it off";
    }
}

TEST_F(LevelScreen, FriendModeNeedsEnoughDragonPower) {
    for (int power : {7, 8}) {
        DrawnObject::Here().TotalDragonPower = power;
        EXPECT_EQ(InLevel_UIEventHandler::IsFriendModeRequirementMet(), power == 8);
    }
    EXPECT_FALSE(InLevel_UIEventHandler::ShouldAutoShowCampProfileUI());
}

TEST(ErrorChannel, ReportsAnExceptionAndWhereItWasCaught) {
    LogCapture log;
    GuiManager::ErrorMessage(RangeError("far out"), "while loading");
    EXPECT_TRUE(log.Text().starts_with("Error: Exception: far out\n\nwhile loading")) << log.Text();
    GuiManager::ErrorMessage(RangeError("nearer"));
    EXPECT_TRUE(log.Has("Error: nearer"));
}

TEST_F(LevelScreen, ButtonsOfScorePuzzlesOnlyLogAnError) {
    LogCapture log;
    auto screen = InLevel_UIEventHandler::Instance();
    screen->BoosterShovel_Pressed();
    screen->BoosterBomb_Pressed();
    screen->BoosterSwapper_Pressed();
    std::string line = "Error: Competition events are deprecated!\n";
    EXPECT_EQ(log.Text(), line + line + line);
}

TEST_F(LevelScreen, OpensTheDevelopersPanel) {
    InLevel_UIEventHandler::Instance()->DevConsoleButtonClicked();
    EXPECT_TRUE(DeveloperPanel::IsShown());
}

TEST_F(GameScreen, TheDiscussionButtonIsHiddenAndAsksFirst) {
    Overlay("Deployment.json", R"({"discussionPage": "https://talk.example/fen"})");
    auto button = Node::Create("discuss", screen)->AddComponent<Discuss_Button>();
    button->ButtonContainerObj = Node::Create("container", screen);
    Run(1);
    EXPECT_FALSE(button->ButtonContainerObj->IsActiveSelf());
    LogCapture log;
    for (const char* answer : {"No", "Yes"}) {
        EXPECT_FALSE(log.Has("talk.example"));
        button->Pressed();
        Run();
        Press(answer);
    }
    EXPECT_TRUE(log.Has("would open https://talk.example/fen"));
}

TEST_F(GameScreen, SettingsOfferTheAvailableWaysToSignIn) {
    ZoServices::Init().Forget();
    Run(40);
    for (bool canSignIn : {false, true}) {
        if (canSignIn) {
            NativeSdk::Switch("sign-in", "failure");
            AuthMgr::Instance().Init({});
        }
        PopupManager::Show("ModalSettings");
        Run(20);
        std::string offered;
        for (const char* row : {"Account", "Google", "Apple", "QQ", "Wechat"})
            if (View()->Find("About/Cells/" + std::string(row))->IsActiveSelf()) offered += row;
        EXPECT_EQ(offered, canSignIn ? "Apple" : "");
        PopupManager::HideCurrent();
        Run();
    }
}

TEST_F(GameScreen, PlayersOfOneShopCanReadThePoliciesOffline) {
    NativeSdk::Switch("channel", "opposuper");
    Localization::SetLanguageCode("de");
    LogCapture log;
    NoticeHelper::ShowYSZC("Daten", "yszc");
    Run();
    EXPECT_TRUE(log.Has("从本地加载html:build/package/html/yszc.de.html"));
    std::string words = View()->Find("Scroll/Text")->GetComponent<UiLabel>()->Text();
    EXPECT_TRUE(words.starts_with("Hallowfen bewahrt dein Camp")) << words;
}

TEST_F(GameScreen, OnATabletWidgetsKeepTheirAspect) {
    Overlay("Plate.node",
            R"({"name": "Plate", "UiWidget": {"size": [100, 50]}, "UIAdapter": {"widgets": ["."]}})");
    for (bool isTablet : {false, true}) {
        Screen::Resize(isTablet ? 1024 : 1280, isTablet ? 768 : 720);
        auto plate = FindTemplate("Plate")->Create(screen)->GetComponent<UiWidget>();
        plate->SetSize({100, 80});
        EXPECT_EQ(plate->Size(), Vector2(isTablet ? 160 : 100, 80));
    }
}

TEST_F(GameScreen, ALongPressCallsTheHandlerNamedInTheTemplate) {
    Overlay("Way.node", R"({"name": "Way", "UiWidget": {}, "UiTouchBox": {}, "Discuss_Button": {},
                            "Component_NGUILongClick": {"OnLongPressed": [".:Pressed"]}})");
    auto box = FindTemplate("Way")->Create(screen)->GetComponent<UiTouchBox>();
    Run();
    EXPECT_FALSE(View());
    box->LongPressed();
    Run();
    EXPECT_TRUE(View());
}

TEST_F(GameScreen, OnlyOneOfSeveralPagesIsShown) {
    Overlay("Book.node",
            R"({"name": "Book", "Component_PageController": {"pages": ["0", "1"], "toggles": ["To0", "To1"]},
                             "children": [{"name": "0"}, {"name": "1"}, {"name": "To0", "UiToggle": {"group": 7}},
                                          {"name": "To1", "UiToggle": {"group": 7}}]})");
    Ref<Node> book = FindTemplate("Book")->Create(screen);
    auto pages = book->GetComponent<Component_PageController>();
    auto expect = [&](int page) {
        EXPECT_EQ(pages->CurrentPage, page);
        for (int i : {0, 1}) EXPECT_EQ(book->Find(std::to_string(i))->IsActiveSelf(), i == page);
    };
    expect(0);
    book->Find("To1")->GetComponent<UiToggle>()->OnUiClick();
    expect(1);
    pages->SetPage(2);
    expect(1);
    pages->SetPage(0);
    expect(0);
}

TEST_F(GameScreen, AGenericPopupHasTwoAnswers) {
    Overlay("Ask.node", R"({"name": "Ask", "Component_NGUI_GenericPopup": {}, "children": [
                            {"name": "Yes", "UiWidget": {}, "UiTouchBox": {}, "UiButton": {"onClick": ["..:OnConfirmClicked"]}},
                            {"name": "No", "UiWidget": {}, "UiTouchBox": {}, "UiButton": {"onClick": ["..:OnCancelClicked"]}}]})");
    Ref<Node> ask = FindTemplate("Ask")->Create(screen);
    auto press = [&](const char* button) { ask->Find(button)->GetComponent<UiButton>()->Click(); };
    press("Yes");  // no question is open yet
    std::string heard;
    ask->GetComponent<Component_NGUI_GenericPopup>()->Init({ask, [&] { heard += "yes "; }},
                                                           {ask, [&] { heard += "no "; }});
    press("No");
    press("Yes");
    EXPECT_EQ(heard, "no yes ");
}

TEST_F(GameScreen, RotatingPagesContinueAfterTheLastOneSeen) {
    Overlay("Tour.node", R"({"name": "Tour", "extends": "Hud_Events", "at": {
                             "Pages": {"Component_NGUI_AutoCenterChild": {"SaveKey": "Tour"}},
                             "Pages/Buttons": {"children": [{"name": "0"}, {"name": "1"}, {"name": "2"}]}}})");
    auto store = Make<PersistencyService>();
    ServiceLocator::Instance().ReplaceService(ServiceLocator::Of<IPersistencyService>(store));
    constexpr const char* k_key = "AutoCenterSaveData_Tour";
    for (int last : {-1, 0, 1}) {
        store->SetInt(k_key, last, false);
        Ref<Node> tour = FindTemplate("Tour")->Create(screen);
        Run(60);
        EXPECT_EQ(store->GetInt(k_key, -1), last + 1);
        Ref<Node> page = tour->Find("Pages/Buttons")->Children()[last + 1];
        EXPECT_NEAR(tour->Find("Pages")->ToLocal(page->Position()).y, -66, 1) << "in the middle";
        DestroyNow(tour);
    }
}
