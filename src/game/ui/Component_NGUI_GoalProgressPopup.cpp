#include "ui/Component_NGUI_GoalProgressPopup.h"

#include "core/game/Game.h"
#include "engine/ui/Ui.h"
#include "level/Level.h"
#include "popups/Component_NGUI_UITransition.h"

void Component_NGUI_GoalProgressPopup::Describe(Fields<Component_NGUI_GoalProgressPopup>& fields) {
    using T = Component_NGUI_GoalProgressPopup;
    fields.Require<&T::m_progressText>().Require<&T::m_completeText>().Require<&T::m_labelCount>();
}

void Component_NGUI_GoalProgressPopup::Show(std::string_view countText, bool isComplete) {
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (level && level->m_state == LevelStateID::Complete) return;
    ::Show(m_completeText, isComplete);
    ::Show(m_progressText, !isComplete);
    SetText(m_labelCount, std::string(countText) + " ");
    GetComponent<Component_NGUI_UITransition>()->Show();
}
