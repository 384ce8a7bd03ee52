#pragma once
#include "engine/ui/UiLabel.h"

/// Briefly shows the progress of a goal. Its template's transition hides it again.
class Component_NGUI_GoalProgressPopup : public Component {
public:
    /// Does nothing once the level is won.
    void Show(std::string_view countText, bool isComplete);
    static void Describe(Fields<Component_NGUI_GoalProgressPopup>& fields);

private:
    Ref<UiLabel> m_progressText, m_completeText, m_labelCount;
};
