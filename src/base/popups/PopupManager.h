#pragma once
#include "engine/core/Map.h"
#include "foundation/Singleton.h"
#include "popups/ModalDialogDefinition.h"

class Component_NGUI_UITransition;
class LoadingPanel;

/// Shows the game's popups, one at a time, out of one queue. What is asked for opens in the next frame.
class PopupManager : public Singleton<PopupManager> {
public:
    using Definition = Shared<ModalDialogDefinition>;

    static void Show(Definition definition, PopupAdditionMode mode = PopupAdditionMode::STACK);
    static void Show(std::string_view prefabName, PopupAdditionMode mode = PopupAdditionMode::STACK) {
        Show(ModalDialogDefinition::Create(prefabName), mode);
    }
    /// For what comes late: in the place of the window that asked for it, or above what was opened since.
    static void ShowInPlaceOf(const Definition& window, Definition definition);
    /// Whether the player confirmed. Cancelled when the scene ends before the answer.
    static Task<bool> ShowAsync(Definition definition, PopupAdditionMode mode = PopupAdditionMode::STACK);
    /// The same with a third answer: nothing when the popup was only closed, or never shown.
    static Task<std::optional<bool>> ShowAsyncThird(Definition definition,
                                                    PopupAdditionMode mode = PopupAdditionMode::STACK);

    static constexpr double k_secondsOfADoubleTap = 0.4;
    /// For what comes while somebody plays. Sooner he goes on with what he was doing.
    static constexpr double k_secondsToNotice = 0.8;
    /// A second press of the back key may still have been meant for it.
    static bool HasJustClosed();

    static void HideCurrent();
    static Definition First();  // what is open and stays, or opens next
    static Definition GetCurrentDefinition();
    static Ref<Component_NGUI_UITransition> GetCurrentTransition();
    /// One that is on the screen stays there, but its answer counts no more.
    static void RemoveFromQueue(Definition definition);
    static void RemoveFromQueue(std::string_view prefabName);
    static void RemovePrevPanel();  // the one behind the first
    /// Closes it, or keeps it from being shown.
    static void RemoveCurrentOrFromQueue(Definition definition);

    /// The next popup of that template gets a new view.
    static void RemoveFromCache(const std::string& prefabName);

    static void ShowLoadingPanel(std::string_view text);
    static void HideLoadingPanel();
    /// Everything closes, unanswered.
    static void SceneExitCleanup();

    void Update() override;

private:
    struct State {
        List<Definition> queue;  // the first is open, or opens next
        Definition current;      // the last that was opened
        Ref<Component_NGUI_UITransition> transition;
        Ref<Node> backdrop;
        Ref<LoadingPanel> loading;
        Map<std::string, Ref<Node>> cache;  // views by template
        bool isOpen = false;                // as it was told last
        double closedAt = -1;               // on the frame's clock
    };
    static State& Get() { return Static<State>(); }
    static void Drop(Definition definition);
    static Ref<Node> TakeView(const std::string& prefabName);
    static void PrepareSharedViews();
    static void ShowBackdrop(bool isDark);
    static void HideBackdrop();
    static void FinishCurrent();
    static void OpenFirst();
};
