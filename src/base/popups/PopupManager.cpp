#include "popups/PopupManager.h"

#include "core/app/Faults.h"
#include "core/events/GameEvents.h"
#include "core/game/PlayCalls.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/templates/Template.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiAfterimage.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiWidget.h"
#include "popups/CloseBox.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/LoadingPanel.h"
#include "popups/UIPanelManager.h"
#include "sound/AudioManager.h"

void ModalDialogDefinition::TryClosePanel() {
    PopupManager::RemoveCurrentOrFromQueue(Shared(this));
}

void PopupManager::Drop(Definition definition) {
    if (definition && Get().queue.Remove(definition)) definition->m_answer.Set(definition->Result);
}

void PopupManager::Show(Definition definition, PopupAdditionMode mode) {
    State& state = Get();
    definition->Result.reset();
    definition->m_isExpected = UiEvents::IsByFinger() && !definition->IsUnexpected;
    if (mode == PopupAdditionMode::STACK_WHEN_CANCEL || !definition->Check()) {
        definition->m_answer.Set(definition->Result);
        return;
    }
    if (mode == PopupAdditionMode::ENQUEUE) return state.queue.Add(definition);
    if (mode == PopupAdditionMode::REPLACE) Drop(state.current);
    if (state.transition) {
        // A popup that is already closing isn't covered, so it won't come back. One that makes room for
        // another popup ahead of it in the queue will.
        if (state.transition->IsShowing())
            state.transition->Hide();
        else if (state.queue.IndexOf(state.current) == 0)
            Drop(state.current);
    }
    state.queue.Insert(0, definition);
}

void PopupManager::ShowInPlaceOf(const Definition& window, Definition definition) {
    if (First() == window) Drop(window);
    Show(definition);
}

Task<std::optional<bool>> PopupManager::ShowAsyncThird(Definition definition, PopupAdditionMode mode) {
    Task<std::optional<bool>> answer = definition->Answer();
    Show(definition, mode);
    return answer;
}

Task<bool> PopupManager::ShowAsync(Definition definition, PopupAdditionMode mode) {
    std::optional<bool> answer = co_await ShowAsyncThird(definition, mode);
    co_return answer.value_or(false);
}

bool PopupManager::HasJustClosed() {
    const State& state = Get();
    return state.closedAt >= 0 && Time::SeenClock() - state.closedAt < k_secondsOfADoubleTap;
}

void PopupManager::HideCurrent() {
    if (Get().current && Get().transition) Get().transition->Hide();
}

PopupManager::Definition PopupManager::First() {
    const State& state = Get();
    bool isClosing = state.transition && !state.transition->IsShowing();
    for (const Definition& definition : state.queue)
        if (!isClosing || definition != state.current) return definition;
    return {};
}
PopupManager::Definition PopupManager::GetCurrentDefinition() {
    return Get().current;
}
Ref<Component_NGUI_UITransition> PopupManager::GetCurrentTransition() {
    return Get().transition;
}
void PopupManager::RemoveFromQueue(Definition definition) {
    Drop(definition);
}

void PopupManager::RemoveFromQueue(std::string_view prefabName) {
    List<Definition> queue = Get().queue;
    for (const Definition& definition : queue)
        if (definition->PrefabName == prefabName) Drop(definition);
}

void PopupManager::RemovePrevPanel() {
    if (Get().queue.Count() > 1) Drop(Get().queue[1]);
}

void PopupManager::RemoveCurrentOrFromQueue(Definition definition) {
    if (Get().transition && definition == Get().current)
        HideCurrent();
    else
        Drop(definition);
}

void PopupManager::RemoveFromCache(const std::string& prefabName) {
    State& state = Get();
    if (!state.transition || state.current->PrefabName != prefabName) state.cache.Remove(prefabName);
}

void PopupManager::Update() {
    if (!UIPanelManager::Exists() || !UIPanelManager::Instance()->ModalPanel) return;
    State& state = Get();
    if (state.transition) {
        if (state.transition->IsShowing() && state.transition->IsEnabled()) return;
        FinishCurrent();
    } else if (!state.queue.IsEmpty() && !state.queue.First()->m_isExpected &&
               PlayCalls::Get().IsDragging()) {
        return;  // it would end the drag halfway
    }
    if (!state.queue.IsEmpty()) OpenFirst();
    if (!state.transition) HideBackdrop();
    bool isOpen = state.transition || !state.queue.IsEmpty();
    if (std::exchange(state.isOpen, isOpen) != isOpen) GameEventPopupWindowChanged::Fire(isOpen);
}

void PopupManager::FinishCurrent() {
    State& state = Get();
    Definition definition = state.current;
    Ref<Node> view = state.transition->GetNode();
    // Everything is settled before anyone is notified, as listeners may show the next popup.
    state.transition = nullptr;
    state.closedAt = Time::SeenClock();
    bool isDone = !state.queue.IsEmpty() && state.queue.First() == definition;
    if (isDone) state.queue.RemoveAt(0);
    if (state.queue.IsEmpty()) UiAfterimage::Leave(view);  // otherwise it would show through the next one
    view->SetActive(false);
    UiIntent::RenewAll();  // not this view's: what was clicked there must still be known when it comes back
    if (definition->Persist || (definition->TransientPersist && state.queue.Contains(definition))) {
        state.cache.Set(definition->PrefabName, view);
    } else {
        if (definition->TransientPersist) state.cache.Remove(definition->PrefabName);
        Destroy(view);
    }
    if (isDone) definition->m_answer.Set(definition->Result);
}

Ref<Node> PopupManager::TakeView(const std::string& prefabName) {
    if (Ref<Node> kept = Get().cache.Get(prefabName)) {
        kept->SetActive(true);
        return kept;
    }
    Get().cache.Remove(prefabName);
    return AddChild(UIPanelManager::Instance()->ModalPanel, FindTemplate(prefabName));
}

void PopupManager::PrepareSharedViews() {
    State& state = Get();
    Ref<Node> panel = UIPanelManager::Instance()->ModalPanel;
    if (!state.backdrop) state.backdrop = AddChild(panel, FindTemplate("ScreenBackdrop"));
    if (state.loading) return;
    if (Ref<Node> view = AddChild(panel, FindTemplate("LoadingGIF"))) {
        state.loading = view->GetComponent<LoadingPanel>();
        view->SetActive(false);
    }
}

/// Stays between two popups. Even without its shade, it keeps clicks from whatever is behind it.
void PopupManager::ShowBackdrop(bool isDark) {
    Ref<Node> backdrop = Get().backdrop, shade = backdrop ? backdrop->Find("Shade") : nullptr;
    if (!isDark) UiAfterimage::Leave(shade);
    ::Show(shade, isDark);
    ::Show(backdrop, true);
}
void PopupManager::HideBackdrop() {
    UiAfterimage::Leave(Get().backdrop);
    ::Show(Get().backdrop, false);
}

void PopupManager::OpenFirst() {
    State& state = Get();
    Definition definition = state.queue.First();
    Ref<Node> view;
    try {
        view = TakeView(definition->PrefabName);
        if (!view || !view->GetComponent<UiWidget>()) throw InvalidOperation("there is no such view");
        if (auto dialog = view->GetComponent<IModalDialog>()) dialog->InitFromDefinition(definition);
    } catch (const std::exception& error) {
        // It would never open, and would hold up all others.
        ReportFault(error, "Failed to add popup for definition:\n" + definition->PrefabName);
        Destroy(view);
        return Drop(definition);
    }
    state.current = definition;
    state.transition = view->GetComponent<Component_NGUI_UITransition>();
    if (!state.transition) state.transition = view->AddComponent<Component_NGUI_UITransition>();
    // Over the game, every popup makes the sound of a page, even if its view is silent elsewhere.
    bool isOverGame = bool(Camera::Main());
    if (!state.transition->IsShowing()) isOverGame ? state.transition->Show(false) : state.transition->Show();
    UiIntent::Renew(*view);
    if (!std::exchange(definition->m_isExpected, true)) {
        // After a click on the interface, it is probably the late result of that click.
        bool isSurprise = definition->IsUnexpected || UiIntent::IsPlayerOnBoard();
        UiIntent::RenewUnasked(*view, isSurprise ? k_secondsToNotice : 0);
    }
    if (isOverGame) AudioManager::Play("SFX_Bundle_PageFlipSound");
    PlayCalls::Get().PreparePopup(view, *definition);
    PrepareSharedViews();
    ShowBackdrop(definition->ObscureScreen || CloseBox::IsAnyOpenBeside(view));
}

void PopupManager::ShowLoadingPanel(std::string_view text) {
    if (Get().loading) Get().loading->ShowText(text);
}

void PopupManager::HideLoadingPanel() {
    if (Get().loading) Get().loading->Hide();
}

void PopupManager::SceneExitCleanup() {
    State& state = Get();
    HideLoadingPanel();
    state.loading = nullptr;
    ::Show(state.backdrop, false);
    if (state.transition) Destroy(state.transition->GetNode());
    state.transition = nullptr;
    state.cache.Clear();
    state.isOpen = false;
    List<Definition> queue = std::exchange(state.queue, {});
    for (const Definition& definition : queue) definition->m_answer.Cancel();
}
