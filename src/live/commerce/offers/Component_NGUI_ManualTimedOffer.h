#pragma once
#include "engine/core/Component.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

class ModalDialogDefinition;
class UiLabel;

/// In the camp, the tab of the baby dragons. Their offer begins once the player's dragons are strong enough
/// and the store has given the price. The tab disappears when it is bought or over.
class Component_NGUI_ManualTimedOffer : public Component {
public:
    void Init();
    void OnButtonClicked();
    /// The dialog that opens by itself, once.
    static Shared<ModalDialogDefinition> Due();
    static void Describe(Fields<Component_NGUI_ManualTimedOffer>& fields);

private:
    Task<> Watch();

    Ref<UiLabel> CountdownLabel;
    bool m_isWatching = false;
};
