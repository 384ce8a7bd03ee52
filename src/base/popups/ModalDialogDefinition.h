#pragma once
#include <optional>
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Enum.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

/// How a popup joins the others. A stacked one is shown at once, and the one that it covers returns after it.
/// The last mode shows nothing.
ENUM(PopupAdditionMode, ENQUEUE, STACK, REPLACE, STACK_WHEN_CANCEL)

/// What a popup shows and does: passed to the `PopupManager`, and read by the view of its template.
class ModalDialogDefinition : public Object {
public:
    explicit ModalDialogDefinition(std::string_view prefabName) : PrefabName(prefabName) {}
    static Shared<ModalDialogDefinition> Create(std::string_view prefabName) {
        return Make<ModalDialogDefinition>(prefabName);
    }
    /// Whether it can be shown now; otherwise it is dropped.
    virtual bool Check() { return true; }

    std::string PrefabName;
    bool ObscureScreen = true;  // darkens what is behind it, which always happens over another window
    bool CloseWithExternalTap = true;
    bool Persist = false;           // keep the view for the next popup with its template
    bool TransientPersist = false;  // keep the view while another popup covers it
    bool AutoClose_Confirm = true;  // otherwise a confirmation leaves it open until `TryClosePanel`
    /// Whether it surprises the player even after a click on the interface. It then ignores taps until they
    /// have had time to notice it, as popups that open by themselves after a press on the board always do.
    bool IsUnexpected = false;

    Callback<void()> ConfirmCallback, CancelCallback;
    Callback<void()> CloseCallback;  // called when it leaves the screen, also if another popup covers it

    /// Removes it, whether it is open or still waiting.
    void TryClosePanel();

    // Called by the view.
    void Confirm() {
        Result = true;
        ConfirmCallback();
    }
    void Cancel() {
        Result = false;
        CancelCallback();
    }
    std::optional<bool> Result;  // the player's answer; none if it was just closed
    /// For code that lets others show it: works like `PopupManager::ShowAsyncThird`.
    Task<std::optional<bool>> Answer() {
        m_answer.Rearm();
        return m_answer.GetTask();
    }

private:
    friend class PopupManager;
    bool m_isExpected = false;  // a finger asked for it, or the player has already seen it
    TaskSource<std::optional<bool>> m_answer;
};

/// A popup's view, which is told what to show each time it opens.
struct IModalDialog {
    virtual ~IModalDialog() = default;
    virtual void InitFromDefinition(Shared<ModalDialogDefinition> definition) = 0;
};
