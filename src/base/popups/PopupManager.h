#pragma once
#include "engine/core/Map.h"
#include "foundation/Singleton.h"
#include "popups/ModalDialogDefinition.h"

class Component_NGUI_UITransition;
class LoadingPanel;

/// Shows the game's popups, one at a time, from a single queue. A requested popup opens in the next frame; if
/// the player didn't ask for it, only once they have put down what they are dragging.
class PopupManager : public Singleton<PopupManager> {
public:
    using Definition = Shared<ModalDialogDefinition>;

    static void Show(Definition definition, PopupAdditionMode mode = PopupAdditionMode::STACK);
    static void Show(std::string_view prefabName, PopupAdditionMode mode = PopupAdditionMode::STACK) {
        Show(ModalDialogDefinition::Create(prefabName), mode);
    }
    /// For popups that come late: replaces the window that asked for it, or opens above newer ones.
    static void ShowInPlaceOf(const Definition& window, Definition definition);
    /// Whether the player confirmed. Cancelled if the scene ends before the answer.
    static Task<bool> ShowAsync(Definition definition, PopupAdditionMode mode = PopupAdditionMode::STACK);
    /// The same with a third answer: nothing if the popup was only closed, or never shown.
    static Task<std::optional<bool>> ShowAsyncThird(Definition definition,
                                                    PopupAdditionMode mode = PopupAdditionMode::STACK);

    static constexpr double k_secondsOfADoubleTap = 0.4;
    /// For something that opens during play: earlier taps still belong to what the player was doing.
    static constexpr double k_secondsToNotice = 0.8;
    /// Whether a second press of the back key may still have been meant for the last popup.
    static bool HasJustClosed();

    static void HideCurrent();
    static Definition First();  // the popup that is open and stays, or opens next
    static Definition GetCurrentDefinition();
    static Ref<Component_NGUI_UITransition> GetCurrentTransition();
    /// If it is on the screen, it stays there, but its answer no longer counts.
    static void RemoveFromQueue(Definition definition);
    static void RemoveFromQueue(std::string_view prefabName);
    static void RemovePrevPanel();  // removes the one behind the first
    /// Closes it, or prevents it from being shown.
    static void RemoveCurrentOrFromQueue(Definition definition);

    /// The next popup of that template gets a new view.
    static void RemoveFromCache(const std::string& prefabName);

    static void ShowLoadingPanel(std::string_view text);
    static void HideLoadingPanel();
    /// Closes everything, without answers.
    static void SceneExitCleanup();

    void Update() override;

private:
    struct State {
        List<Definition> queue;  // the first is open, or opens next
        Definition current;      // the last one that was opened
        Ref<Component_NGUI_UITransition> transition;
        Ref<Node> backdrop;
        Ref<LoadingPanel> loading;
        Map<std::string, Ref<Node>> cache;  // views by template
        bool isOpen = false;                // as last announced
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
