#include "events/features/ShowInEventLevel.h"

#include <algorithm>

#include "core/game/Game.h"
#include "engine/core/Scene.h"
#include "engine/core/Waits.h"
#include "engine/ui/Ui.h"
#include "events/live/ZoEventManager.h"

void ShowInEventLevel::Describe(Fields<ShowInEventLevel>& fields) {
    fields.Add<&ShowInEventLevel::UIConditions>();
}

void ShowInEventLevel::Awake() {
    Show(GetNode(), false);
    Decide().Forget();
}

Task<> ShowInEventLevel::Decide() {
    co_await Until(
        +[] { return Game::S().CurrentLevel && Game::S().GameState == GameStateID::InLevel; },
        GetDestroyToken());
    const auto& event = ZoEventManager::S().eventDefinition;
    if (!Game::InAnEventArea() || !event) co_return;
    const auto& enabled = event->zoEventCustomData().UIFeaturesEnabled;
    Show(GetNode(), std::ranges::all_of(UIConditions, [&](EventFeatureID feature) {
             return std::ranges::count(enabled, EnumText(feature)) > 0;
         }));
    Destroy(Ref<Component>(this));
}
