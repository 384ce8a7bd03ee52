#pragma once
#include "engine/ui/UiLabel.h"

/// Tells in passing how far a goal is. Its template's transition hides it again.
class Component_NGUI_GoalProgressPopup : public Component {
public:
    /// Not any more once the level is won.
    void Show(std::string_view countText, bool isComplete);
    static void Describe(Fields<Component_NGUI_GoalProgressPopup>& fields);

private:
    Ref<UiLabel> m_progressText, m_completeText, m_labelCount;
};
