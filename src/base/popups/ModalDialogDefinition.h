#pragma once
#include <optional>
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Enum.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

/// How a popup joins the others. A stacked one shows at once, and the one that it covers comes back after it.
/// The last way shows nothing.
ENUM(PopupAdditionMode, ENQUEUE, STACK, REPLACE, STACK_WHEN_CANCEL)

/// What a popup shows and does: given to the `PopupManager`, read by the view of its template.
class ModalDialogDefinition : public Object {
public:
    explicit ModalDialogDefinition(std::string_view prefabName) : PrefabName(prefabName) {}
    static Shared<ModalDialogDefinition> Create(std::string_view prefabName) {
        return Make<ModalDialogDefinition>(prefabName);
    }
    /// Whether it may be shown now; else it is dropped.
    virtual bool Check() { return true; }

    std::string PrefabName;
    bool ObscureScreen = true;  // it is dark behind it, as it always is over another window
    bool CloseWithExternalTap = true;
    bool Persist = false;           // the view is kept for the next popup of its template
    bool TransientPersist = false;  // the view is kept while another popup covers it
    bool IsUnexpected = false;      // opens by itself: a tap that was meant for the game doesn't answer it
    bool AutoClose_Confirm = true;  // else it stays open after a confirmation, until `TryClosePanel`

    Callback<void()> ConfirmCallback, CancelCallback;
    Callback<void()> CloseCallback;  // each time it leaves the screen, also for another popup on top of it

    /// Takes it away, whether it is open or still waits.
    void TryClosePanel();

    // For the view.
    void Confirm() {
        Result = true;
        ConfirmCallback();
    }
    void Cancel() {
        Result = false;
        CancelCallback();
    }
    std::optional<bool> Result;  // the player's answer; nothing when he only closed it
    /// For who lets somebody else show it: as `PopupManager::ShowAsyncThird`.
    Task<std::optional<bool>> Answer() {
        m_answer.Rearm();
        return m_answer.GetTask();
    }

private:
    friend class PopupManager;
    bool m_isAskedFor = false;  // by a click, or it has been seen
    TaskSource<std::optional<bool>> m_answer;
};

/// A popup's view, told what to show each time it opens.
struct IModalDialog {
    virtual ~IModalDialog() = default;
    virtual void InitFromDefinition(Shared<ModalDialogDefinition> definition) = 0;
};
