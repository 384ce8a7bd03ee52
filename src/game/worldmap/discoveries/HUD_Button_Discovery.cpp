#include "worldmap/discoveries/HUD_Button_Discovery.h"

#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "engine/ui/Ui.h"
#include "level/Level.h"
#include "ui/InLevel_UIEventHandler.h"
#include "worldmap/discoveries/Menu_ItemsDiscovered.h"

void HUD_Button_Discovery::Describe(Fields<HUD_Button_Discovery>& fields) {
    fields.Handler<&HUD_Button_Discovery::Pressed>();
}

Ref<HUD_Button_Discovery> HUD_Button_Discovery::Instance() {
    if (!Game::InLevelOrHome() || !InLevel_UIEventHandler::Exists()) return nullptr;
    return InLevel_UIEventHandler::Instance()->DiscoveryHudButton;
}
Ref<Node> HUD_Button_Discovery::DiscoveryButtonObj() {
    Ref<HUD_Button_Discovery> button = Instance();
    return button ? button->GetNode() : nullptr;
}

bool HUD_Button_Discovery::WantsToShow() {
    const Shared<Level>& level = Game::S().CurrentLevel;
    return level && Game::InLevelOrHome() && level->m_state == LevelStateID::Playing &&
           !Menu_ItemsDiscovered::S().NewDiscoveryList.IsEmpty();
}

void HUD_Button_Discovery::Pressed() {
    const auto& found = Menu_ItemsDiscovered::S().NewDiscoveryList;
    if (!found.IsEmpty())
        return Menu_ItemsDiscovered::Instance()->ShowFor(found.First(), DiscoveryMenuTypeID::Discovery);
    ReportFault("The Discovery button was showing, but the Discovery Queue is empty! Inconcievable!");
    Show(GetNode(), false);
}
