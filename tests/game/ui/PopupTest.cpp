#include "board/input/InputManager.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/PlayCalls.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiWidget.h"
#include "level/Level.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "popups/Component_NGUI_ModalReportOkay.h"
#include "popups/GuiManager.h"
#include "popups/ModalDialogCounter.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/UIPanelManager.h"
#include "tests/game/ui/UiTesting.h"
#include "ui/Component_NGUI_IsModal.h"

namespace {
using Answer = std::optional<bool>;

struct Popups : GameScreen {
    static Shared<ModalGeneric2ButtonDefinition> Dialog(std::string header) {
        return ModalGeneric2ButtonDefinition::Create(std::move(header), "text");
    }
    static std::string Open() {
        return View() ? PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>()->HeaderText
                      : "";
    }
    /// Closes all popups one by one, and returns their headers in order.
    static std::string OpenOneAfterAnother() {
        std::string order;
        for (Run(); View(); Press("Close")) order += Open();
        return order;
    }
};
}  // namespace

TEST_F(Popups, AreStackedQueuedOrReplacedAsRequested) {
    struct Case {
        PopupAdditionMode mode;
        bool isClosing;  // whether the first one is closing when the second is shown
        const char* order;
    };
    using enum PopupAdditionMode;
    for (Case each :
         {Case{STACK, false, "BA"}, Case{STACK, true, "B"}, Case{REPLACE, false, "B"},
          Case{REPLACE, true, "B"}, Case{ENQUEUE, false, "AB"}, Case{STACK_WHEN_CANCEL, false, "A"}}) {
        PopupManager::Show(Dialog("A"));
        Run();
        if (each.isClosing) PopupManager::HideCurrent();
        PopupManager::Show(Dialog("B"), each.mode);
        EXPECT_EQ(OpenOneAfterAnother(), each.order) << EnumText(each.mode) << each.isClosing;
    }
    PopupManager::Show(Dialog("A"));
    Run();
    PopupManager::Show(Dialog("B"));
    PopupManager::Show(Dialog("C"));
    EXPECT_EQ(OpenOneAfterAnother(), "CBA");
}

TEST_F(Popups, AreAlwaysAnsweredExactlyOnce) {
    struct Case {
        const char* button;
        Answer answer;
    };
    for (Case each : {Case{"Yes", true}, Case{"No", false}, Case{"Close", {}}}) {
        auto dialog = Dialog("A");
        Task<Answer> third = PopupManager::ShowAsyncThird(dialog);
        Run();
        Press(each.button);
        EXPECT_EQ(third.Result(), each.answer) << each.button;
        Task<bool> confirmed = PopupManager::ShowAsync(dialog);
        Run();
        Press(each.button);
        EXPECT_EQ(confirmed.Result(), each.answer == true) << each.button;
    }
    // Popups that never open must not leave anyone waiting, or block others.
    struct Refused : ModalGeneric2ButtonDefinition {
        Refused() : ModalGeneric2ButtonDefinition("", "", "") {}
        bool Check() override { return false; }
    };
    for (Shared<ModalDialogDefinition> dialog :
         {Shared<ModalDialogDefinition>(Make<Refused>()), ModalDialogDefinition::Create("no such template"),
          ModalDialogDefinition::Create("ModalDialogGeneric2Button")}) {
        Task<Answer> answer = PopupManager::ShowAsyncThird(dialog);
        PopupManager::Show(Dialog("next"), PopupAdditionMode::ENQUEUE);
        Run();
        EXPECT_EQ(answer.Result(), Answer()) << dialog->PrefabName;
        EXPECT_EQ(OpenOneAfterAnother(), "next") << dialog->PrefabName;
    }
    Task<Answer> open = PopupManager::ShowAsyncThird(Dialog("A")),
                 waiting = PopupManager::ShowAsyncThird(Dialog("B"), PopupAdditionMode::ENQUEUE);
    Run();
    PopupManager::SceneExitCleanup();
    Run();
    EXPECT_TRUE(open.HasFailed() && waiting.HasFailed());
    EXPECT_EQ(Open(), "");
}

TEST_F(Popups, AnAnsweredDialogDoesNotComeBack) {
    auto question = Dialog("question");
    int closed = 0;
    question->ConfirmCallback = {question.Get(), [] { PopupManager::Show(Dialog("result")); }};
    question->CloseCallback = {question.Get(), [&] { ++closed; }};
    Task<bool> confirmed = PopupManager::ShowAsync(question);
    Run();
    Press("Yes");
    EXPECT_EQ(OpenOneAfterAnother(), "result");
    EXPECT_TRUE(confirmed.Result());
    EXPECT_EQ(closed, 1);

    question->AutoClose_Confirm = false;
    PopupManager::Show(question);
    Run();
    Press("Yes");
    EXPECT_EQ(Open(), "result");
    Press("Close");
    EXPECT_EQ(Open(), "question") << "it stays until it is closed";
    question->TryClosePanel();
    Run();
    EXPECT_EQ(Open(), "");
}

TEST_F(Popups, KeepTheirViewsOnRequest) {
    auto below = Dialog("below");
    below->TransientPersist = true;
    PopupManager::Show(below);
    Run();
    Ref<Node> view = View();
    PopupManager::Show(ModalDialogDefinition_FocusObj::Create("above", ""));
    Run();
    Press("Close");
    EXPECT_EQ(View(), view);
    Press("Close");
    EXPECT_FALSE(view);

    below->Persist = true;
    PopupManager::Show(below);
    Run();
    view = View();
    Press("Close");
    PopupManager::Show(Dialog("another one of its template"));
    Run();
    EXPECT_EQ(View(), view);
    EXPECT_EQ(Open(), "another one of its template");

    for (bool isOpen : {true, false}) {
        if (!isOpen) Press("Close");
        PopupManager::RemoveFromCache(below->PrefabName);
        if (!isOpen) PopupManager::Show(below);
        Run();
        EXPECT_EQ(View() == view, isOpen);
    }
}

TEST_F(Popups, PauseTheLevelAndReportWhetherAnyIsOpen) {
    struct Listener : Object {
        void Hear(bool isOpen) { heard += isOpen ? "open " : "closed "; }
        std::string heard;
    };
    auto listener = Make<Listener>();
    GameEventPopupWindowChanged::Listen({listener.Get(), &Listener::Hear});
    Game::S().IsDataLoaded = true;
    Game::S().CurrentLevel = Make<Level>();
    PopupManager::Show(Dialog("A"));
    PopupManager::Show(Dialog("B"), PopupAdditionMode::ENQUEUE);
    Run();
    EXPECT_TRUE(Component_NGUI_IsModal::AreAnyPopupsShowing());
    Press("Close");
    EXPECT_EQ(Game::S().CurrentLevel->ActivePausers.Count(), 1);
    EXPECT_EQ(listener->heard, "open ");
    Press("Close");
    EXPECT_FALSE(Component_NGUI_IsModal::AreAnyPopupsShowing());
    EXPECT_EQ(listener->heard, "open closed ");
}

TEST_F(Popups, NothingCanBeBoughtWhilePurchasesAreOff) {
    for (bool isOff : {false, true}) {
        GameSettings::S().NoPurchaseModeOn = isOff;
        auto gems = Make<ModalConfirmPurchaseDefinition>("", "", CurrencyID::Premium, 5),
             free = Make<ModalConfirmPurchaseDefinition>("", "", CurrencyID::Premium, 0),
             coins = Make<ModalConfirmPurchaseDefinition>("", "", CurrencyID::Emblems, 5);
        auto pack = Make<ModalConfirmStarterPackDefinition>("", "", "4.99");
        Shared<ModalDialogDefinition> shown = PurchasePresets::PurchaseConfirmation(gems);
        EXPECT_EQ(shown != gems, isOff);
        shown->Confirm();
        EXPECT_EQ(shown->Result, !isOff) << "confirming the message buys nothing";
        EXPECT_EQ(PurchasePresets::PurchaseConfirmation(free), free);
        EXPECT_EQ(PurchasePresets::PurchaseConfirmation(coins), coins);
        EXPECT_EQ(PurchasePresets::StarterPackPurchaseConfirmation(pack) != pack, isOff);
    }
}

TEST_F(Popups, CloseWhenThePlayerPressesBesideThem) {
    struct Case {
        Vector2 down, up;
        bool allowed, closes;
        int framesBefore = 30;
    };
    Vector2 inside(640, 360), outside(40, 40);
    constexpr int k_doubleTap = 10;
    UiIntent::SetSecondsToSee(PopupManager::k_secondsOfADoubleTap);
    for (Case each : {Case{outside, outside, true, true}, Case{outside, inside, true, true},
                      Case{inside, outside, true, false}, Case{outside, outside, false, false},
                      Case{outside, outside, true, false, k_doubleTap}}) {
        auto dialog = Dialog("A");
        dialog->CloseWithExternalTap = each.allowed;
        PopupManager::Show(dialog);
        Run(each.framesBefore);
        inject::Touch(1, each.down, TouchPhase::Began);
        Run(1);
        inject::Touch(1, each.up, TouchPhase::Ended);
        Run();
        EXPECT_EQ(Open().empty(), each.closes) << each.down.x << " to " << each.up.x;
        PopupManager::HideCurrent();
        Run();
    }
}

TEST_F(Popups, OpenOnceForADoubleClickOnTheButtonBesideThem) {
    UiIntent::SetSecondsToSee(PopupManager::k_secondsOfADoubleTap);
    Ref<Node> button = AddChild(UIPanelManager::Instance()->HUDPanel, FindTemplate("UI_Button"));
    button->SetLocalPosition({-1000, -600});
    bool isDark = false;
    button->GetComponent<UiButton>()->Clicked.Add({button, [&] {
                                                       auto dialog = Dialog("A");
                                                       dialog->ObscureScreen = isDark;
                                                       PopupManager::Show(dialog);
                                                   }});
    for (bool each : {false, true}) {
        isDark = each;
        Run(30);
        for (int i = 0; i < 2; ++i)
            for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
                inject::Touch(1, {140, 60}, phase);
                Run(4);
            }
        EXPECT_EQ(OpenOneAfterAnother(), "A") << isDark;
    }
}

TEST_F(Popups, OpenDuringADragOnlyIfThePlayerAsksForThem) {
    auto isDragging = std::exchange(
        PlayCalls::Get().IsDragging, +[] { return true; });
    Ref<Node> button = AddChild(UIPanelManager::Instance()->HUDPanel, FindTemplate("UI_Button"));
    button->SetLocalPosition({-1000, -600});
    button->GetComponent<UiButton>()->Clicked.Add({button, [] { PopupManager::Show(Dialog("asked for")); }});
    PopupManager::Show(Dialog("late"));
    Run();
    EXPECT_EQ(Open(), "");
    for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {  // with a second finger
        inject::Touch(1, {140, 60}, phase);
        Run();
    }
    EXPECT_EQ(Open(), "asked for");
    PlayCalls::Get().IsDragging = isDragging;
}

TEST_F(Popups, TheBackKeyPressesTheUppermostCloseButton) {
    auto pressBack = [] {
        for (bool isHeld : {true, false}) {
            inject::Key("Escape", isHeld);
            Run(1);
        }
        Run();
    };
    Ref<Node> window = AddChild(UIPanelManager::Instance()->HUDPanel, FindTemplate("MysticCloudLock"));
    window->GetComponent<Component_NGUI_UITransition>()->Show();
    auto dialog = Dialog("A");
    dialog->CloseWithExternalTap = false;
    PopupManager::Show(dialog);
    Run(30);
    pressBack();
    EXPECT_EQ(Open(), "");
    EXPECT_TRUE(window->IsActiveSelf());

    PopupManager::Show(Dialog("without a close button"));
    Run();
    Destroy(View()->Find("Close"));
    pressBack();
    EXPECT_EQ(Open(), "without a close button");
    EXPECT_TRUE(window->IsActiveSelf()) << "it is covered by the other one";
    Press("No");
    pressBack();
    EXPECT_FALSE(window->IsActiveSelf());
}

TEST_F(Popups, TheBackKeyLeavesThemOpenUntilTheyCanHaveBeenSeen) {
    UiIntent::SetSecondsToSee(PopupManager::k_secondsOfADoubleTap);
    auto pressBack = [] {
        for (bool isHeld : {true, false}) {
            inject::Key("Escape", isHeld);
            Run(5);
        }
    };
    for (const char* header : {"behind", "in front"}) {
        PopupManager::Show(Dialog(header));
        Run(60);
    }
    for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
        inject::Touch(1, {920, 524}, phase);  // "Close"
        Run();
    }
    EXPECT_EQ(Open(), "behind");
    pressBack();
    EXPECT_EQ(Open(), "") << "the player asked for it, and the key isn't a second click there";

    PopupManager::Show(Dialog("opens by itself"));
    Run(5);
    pressBack();
    EXPECT_EQ(Open(), "opens by itself");
    Run(30);
    pressBack();
    EXPECT_EQ(Open(), "");
}

TEST_F(Popups, ASecondPressOfTheBackKeyIsTheirsEvenAfterASlowFrame) {
    PopupManager::Show(Dialog("A"));
    Run(30);
    PopupManager::HideCurrent();
    while (PopupManager::GetCurrentTransition()) Run(1);
    frameclock::SetFixedStep(1);
    Run(1);
    EXPECT_TRUE(PopupManager::HasJustClosed());
    frameclock::SetFixedStep(1 / 60.0);
    Run(30);
    EXPECT_FALSE(PopupManager::HasJustClosed());
}

TEST_F(Popups, TwoFingersGiveOnlyOneAnswer) {
    auto dialog = Dialog("A");
    std::string answers;
    dialog->ConfirmCallback = {dialog.Get(), [&] { answers += "yes "; }};
    dialog->CancelCallback = {dialog.Get(), [&] { answers += "no "; }};
    Vector2 yes(750, 234), no(530, 234);
    for (Vector2 second : {yes, no}) {
        answers.clear();
        PopupManager::Show(dialog);
        Run(30);
        for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
            inject::Touch(1, yes, phase);
            inject::Touch(2, second, phase);
            Run(1);
        }
        Run();
        EXPECT_EQ(answers, "yes ");
    }
}

TEST_F(Popups, IgnoreTouchesWhileInputIsOff) {
    PopupManager::Show(Dialog("A"));
    Run();
    for (bool isOn : {false, true}) {
        UiEvents::IgnoreAll(!isOn);
        InputManager::S().Enabled = isOn;
        for (Vector2 place : {Vector2(750, 234), Vector2(40, 40)}) {  // "Yes", and next to it
            inject::Touch(1, place, TouchPhase::Began);
            Run(1);
            inject::Touch(1, place, TouchPhase::Ended);
            Run();
        }
        EXPECT_EQ(Open(), isOn ? "" : "A");
    }
}

TEST_F(Popups, AReversedFadeContinuesFromWhereItWas) {
    Ref<Node> node = Node::Create("view", screen);
    Ref<UiWidget> widget = node->AddComponent<UiWidget>();
    auto fade = node->AddComponent<Component_NGUI_UITransition>();
    fade->Show();
    Run(1);
    float alpha = widget->GetColor().a;
    ASSERT_TRUE(alpha > 0.2f && alpha < 0.5f) << alpha;
    fade->Hide();
    Run(1);
    EXPECT_NEAR(widget->GetColor().a, 0, 0.02f);
    fade->Show();
    Run(1);
    EXPECT_NEAR(widget->GetColor().a, alpha, 0.02f);
    Run();
    EXPECT_EQ(fade->State(), UIStateTransitionID::FullyVisible);
    fade->Hide();
    Run();
    EXPECT_FALSE(node->IsActiveSelf());
}

TEST_F(Popups, TheDelayBeforeAFadeCanBeCutShort) {
    Ref<Node> hud = FindTemplate("Level_HUD")->Create();
    Ref<Node> headline = hud->Find("Interface/HUD/Headline");
    auto fade = headline->GetComponent<Component_NGUI_UITransition>();
    ASSERT_TRUE(fade->UseDelay_TransitionOut());
    EXPECT_NEAR(fade->TotalTransTime(), fade->TotalTransInTime() + fade->TotalTransOutTime(), 1e-4f);
    fade->Show();
    Run(int(fade->TotalTransInTime() * 60) + 3);  // after that it waits by itself
    EXPECT_EQ(fade->State(), UIStateTransitionID::DelayBeforeTransitionOut);
    fade->Hide();
    EXPECT_EQ(fade->State(), UIStateTransitionID::DelayBeforeTransitionOut);
    fade->HideImmediate();
    EXPECT_EQ(fade->State(), UIStateTransitionID::TransitionOut);
    Run(int(fade->TotalTransOutTime() * 60));
    EXPECT_FALSE(headline->IsActiveSelf());
}

TEST_F(Popups, SeveralThanksForReportsCloseTogether) {
    for (int i = 0; i < 3; ++i)
        PopupManager::Show(Component_NGUI_ModalReportOkay::k_popup, PopupAdditionMode::ENQUEUE);
    Run();
    Press("Okay");
    EXPECT_FALSE(View());
}

TEST_F(Popups, AreCountedWhileTheyAreActive) {
    Ref<Node> one = Node::Create("one", screen), other = Node::Create("other", screen);
    one->AddComponent<ModalDialogCounter>();
    other->AddComponent<ModalDialogCounter>();
    one->SetActive(false);
    EXPECT_TRUE(ModalDialogCounter::AreAnyPopupsShowing());
    other->SetActive(false);
    EXPECT_FALSE(ModalDialogCounter::AreAnyPopupsShowing());
    one->SetActive(true);
    ModalDialogCounter::Clear();
    EXPECT_FALSE(ModalDialogCounter::AreAnyPopupsShowing());
}
