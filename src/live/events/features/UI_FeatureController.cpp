#include "events/features/UI_FeatureController.h"

#include <algorithm>

#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "engine/core/Time.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiWidget.h"
#include "events/live/ZoEventManager.h"
#include "level/Level.h"

namespace {
constexpr const char* k_testedSteam = R"({"Routers": [
    {"Cost": 800, "SteamPoint": 20, "TargetEnum": 1, "TargetPoint": 20},
    {"Cost": 800, "SteamPoint": 20, "TargetEnum": 2, "TargetPoint": 80}], "MaxChargerCnt": 10})";

/// Features switched on by developers replace the event's own, everywhere.
void UseDeveloperSwitches(ZoEventCustomData& event) {
    const SROptions& options = SROptions::S();
    if (!GameDebugHelper::S().isDebugMode || !(options.Event_ChineseLong || options.Event_Steam)) return;
    event.UILevelFeaturesConfig.Clear();
    if (options.Event_Steam)
        event.UILevelFeaturesConfig.Set("SteamPunk", k_testedSteam);
    else
        event.UILevelFeaturesConfig.Set("ChineseLong", "{}");
    if (options.Event_Steam && !event.SteamPunkConfig)
        event.SteamPunkConfig =
            SteamPunkData::Config{{.ID = -1, .SteamPoint = 40, .EggPoint = 20, .OrbPoint = 30, .Cost = 800}};
    if (!std::ranges::count(event.UIFeaturesEnabled, "EventShop"))
        event.UIFeaturesEnabled.push_back("EventShop");
}
}  // namespace

void ILevelFeature::OnEnable() {
    if (auto strip = GetComponentInParent<UI_FeatureController>()) strip->AddFeature(this);
}

void UI_FeatureController::Describe(Fields<UI_FeatureController>& fields) {
    fields.Require<&UI_FeatureController::grid>();
}

void UI_FeatureController::PrepareFor(const Level& level) {
    if (!Exists()) return;
    const auto& event = ZoEventManager::S().eventDefinition;
    if (!Game::InAnEventArea() || !event || event->GetLevelId() != level.ID) return Instance()->ResetSize();
    UseDeveloperSwitches(event->CustomDataToChange());
    Instance()->LoadLevelComplete(event->zoEventCustomData());
}

void UI_FeatureController::LoadLevelComplete(ZoEventCustomData event) {
    eventCustomData = std::move(event);
    if (eventCustomData.UILevelFeaturesConfig.IsEmpty()) return;
    for (const auto& feature : eventCustomData.UILevelFeaturesConfig) StartFeature(feature.key);
    grid->Reposition();
    Vector2 cell = grid->CellSize();
    GetComponent<UiWidget>()->SetSize({cell.x * float(featuresList.Count()), cell.y});
}

void UI_FeatureController::StartFeature(const std::string& name) {
    if (Ref<Node> widget = grid->GetNode()->Find(name)) widget->SetActive(true);
}

void UI_FeatureController::AddFeature(Ref<ILevelFeature> feature) {
    if (featuresList.Contains(feature)) return;  // it is already running; the screen was only hidden
    feature->Init(eventCustomData, Game::S().CurrentLevel->Data);
    featuresList.Add(feature);
}

Ref<ILevelFeature> UI_FeatureController::GetLevelFeature(std::string_view name) const {
    for (const Ref<ILevelFeature>& feature : featuresList)
        if (feature->GetName() == name) return feature;
    return nullptr;
}

void UI_FeatureController::ResetSize() {
    GetComponent<UiWidget>()->SetSize({2, 2});
}

void UI_FeatureController::Update() {
    for (const Ref<ILevelFeature>& feature : featuresList) feature->UpdateWithoutScale(Time::UnscaledDelta());
}
void UI_FeatureController::LateUpdate() {
    for (const Ref<ILevelFeature>& feature : featuresList) feature->EndFrame();
}
