#include "worldmap/MapLocationViewMgr.h"

#include "board/camera/CameraManager.h"
#include "board/fog/Component_FilledWithDeath.h"
#include "data/RowReader.h"
#include "engine/core/Waits.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/TextMesh.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiTouchBox.h"
#include "fx/motion/Tween.h"
#include "level/NecessaryLevelData.h"
#include "worldmap/Component_MapStarSet.h"
#include "worldmap/Component_NGUI_LevelInfoPanel.h"
#include "worldmap/WorldMapLocation.h"
#include "worldmap/WorldMapManager.h"
#include "worldmap/WorldMap_UIEventHandler.h"

// ---- A view ----

void MapLocationView::Describe(Fields<MapLocationView>& fields) {
    using T = MapLocationView;
    fields.Add<&T::Location>().Add<&T::StarSet>();
    fields.Add<&T::Main>().Add<&T::Challenge>().Add("Chosen", &T::m_chosen);
    fields.Add("Trophy", &T::m_trophy).Add("Ribbon", &T::m_ribbon).Add("Name", &T::m_name);
}

void MapLocationView::Awake() {
    Location->m_MainButtonScale = Main;
    Location->m_challengeButtonScale = Challenge;
    m_starsPlace = StarSet->GetNode()->LocalPosition();
}

void MapLocationView::Register(const MapLocationMgr::Location& location) {
    UnRegister();
    _currentDefinition = location;
    location->HideProperty.Subscribe({this, &MapLocationView::OnHideChanged});
    location->IsMoving.Subscribe({this, &MapLocationView::OnMoveChanged});
    location->IsInProgressHidden.Subscribe({this, &MapLocationView::OnInProgressHidden});
    location->IsNewlyCompleted.Subscribe({this, &MapLocationView::OnNewlyCompleted});
}
void MapLocationView::UnRegister() {
    if (!_currentDefinition) return;
    _currentDefinition->HideProperty.Unsubscribe({this, &MapLocationView::OnHideChanged});
    _currentDefinition->IsMoving.Unsubscribe({this, &MapLocationView::OnMoveChanged});
    _currentDefinition->IsInProgressHidden.Unsubscribe({this, &MapLocationView::OnInProgressHidden});
    _currentDefinition->IsNewlyCompleted.Unsubscribe({this, &MapLocationView::OnNewlyCompleted});
    _currentDefinition = nullptr;
}

void MapLocationView::OnHideChanged(bool isHidden) {
    // The camp has its own marker.
    Show(GetNode(), !isHidden && !_currentDefinition->IsAHomeArea() && _currentDefinition->ShouldBeVisible());
}
void MapLocationView::OnInProgressHidden(bool isHidden) {
    if (isHidden) Location->HideInProgressText();
}
void MapLocationView::OnNewlyCompleted(bool isNew) {
    if (!isNew) return;
    Location->AddNewlyCompletedParticles(GetNode()->Parent());
    _currentDefinition->IsNewlyCompleted = false;
}

void MapLocationView::OnMoveChanged(bool isMoving) {
    if (!isMoving) return;
    Ref<Node> node = GetNode();
    node->SetLocalPosition(Vector3(_currentDefinition->from));
    Tween::MoveTo(node, "NewLevelAppear_Slide", true, WorldMapManager::k_newLevelSlideOutAndPawnMoveSeconds,
                  _currentDefinition->to.x, _currentDefinition->to.y);
    Tween::PunchScale(node, "NewLevelAppear_PunchScale", 1.5f, 0.5f);
    EndMove(_currentDefinition).Forget();
}
Task<> MapLocationView::EndMove(MapLocationMgr::Location location) {
    co_await Delay(1, GetDestroyToken());
    location->SetMoveToComplete();
}

void MapLocationView::UpdateData(const MapLocationDisplayDefinitions& looks) {
    const LocationLevels& levels = *_currentDefinition;
    const NecessaryLevelData* level = levels.ActiveLevelData();
    Ref<SpriteRenderer> icon = Location->MainIcon->GetComponent<SpriteRenderer>();
    const auto& all = looks.DisplayDefinitions;
    size_t index = size_t(_currentDefinition->SpriteIndex);
    if (levels.IsSecret() || index >= all.size()) {
        icon->SetSprite(nullptr);
    } else {
        icon->SetSprite(level->EverCompleted() && all[index].WonIcon ? all[index].WonIcon : all[index].Icon);
        Location->MainIcon->SetLocalPosition(Vector3(all[index].Position));
        m_iconScale = {all[index].Scale.x, all[index].Scale.y, 1};
        SetChosen(m_isChosen);
        if (Main) Main->SetTarget(Location->MainIcon);
    }
    Location->LevelId = levels.LevelId;
    Location->LevelIdChallenge = levels.LevelIdChallenge;
    Location->SetDeadLevel(_currentDefinition->DeadLevel());
    StarSet->SetLocation(level->DisplayStars(),
                         level->IsChallenge ? Component_MapStarSet::k_most : level->MaxStars,
                         levels.IsSecret());
    if (Location->InitDynamic())
        Location->SetChallengeDisplay(MapLocationMgr::Ins().ChallengeDisplayDefinitions);
}

void MapLocationView::SetChosen(bool isChosen) {
    constexpr float k_chosenSize = 1.7f, k_starsLower = 11;
    m_isChosen = isChosen && !_currentDefinition->IsSecret();
    Show(m_chosen, m_isChosen);
    float size = m_isChosen ? k_chosenSize : 1;
    Location->MainIcon->SetLocalScale({m_iconScale.x * size, m_iconScale.y * size, 1});
    if (m_trophy) m_trophy->SetLocalScale({size, size, 1});
    if (auto touch = GetComponent<UiTouchBox>()) touch->SetScale(size);
    StarSet->GetNode()->SetLocalPosition(m_starsPlace + Vector3(0, m_isChosen ? -k_starsLower : 0, 0));
}

void MapLocationView::FitRibbon() {
    constexpr float k_perLetters = 1.75f;  // its ends are stretched along with it
    if (!m_ribbon || !m_name) return;
    Vector3 place = m_ribbon->LocalPosition(), scale = m_ribbon->LocalScale();
    if (m_ribbonWidth <= 0) m_ribbonWidth = -2 * place.x;
    float letters = m_name->Layout().Size().x * m_name->GetNode()->LocalScale().x;
    float width = std::max(m_ribbonWidth, letters * k_perLetters), before = -2 * place.x;
    if (width == before) return;
    m_ribbon->SetLocalPosition({-width / 2, place.y, place.z});
    m_ribbon->SetLocalScale({scale.x * width / before, scale.y, scale.z});
}

// ---- All that are in sight ----

void MapLocationViewMgr::Describe(Fields<MapLocationViewMgr>& fields) {
    using T = MapLocationViewMgr;
    fields.Add<&T::_cameraManager>().Add<&T::LevelPrefab>();
    fields.Add<&T::StartLocationPositionX>();
    fields.Add<&T::WorldLocationSpace>().Add<&T::LocationHalfSize>();
    fields.Add<&T::VarorLevelId>().Add<&T::MapName>();
}

void MapLocationViewMgr::Start() {
    constexpr int k_madeInAdvance = 10;
    LocationPool = std::make_unique<ObjectPool>(Node::CreateInactive("PoolParent", GetNode()), LevelPrefab,
                                                k_madeInAdvance);
    m_looks = MapLocationDisplayDefinitions::Load();
    MapLocationMgr& locations = MapLocationMgr::Ins();
    locations.Init(StartLocationPositionX, WorldLocationSpace, LocationHalfSize, MapName);
    _cameraManager->OnCameraBoundsChanged.Subscribe({this, &MapLocationViewMgr::OnCameraChanged});
    m_views = Make<SyncedView<MapLocationMgr::Location, Ref<Node>>>(
        locations.LocationsInMap, Callback<Ref<Node>()>{this, &MapLocationViewMgr::TakeView}, this);
}

/// The place whose panel is open, or the newest that hasn't been won.
void MapLocationViewMgr::ChoosePlace() {
    MapLocationMgr& locations = MapLocationMgr::Ins();
    auto panel = WorldMap_UIEventHandler::Exists() ? WorldMap_UIEventHandler::Instance()->LevelInfoPanelScript
                                                   : nullptr;
    MapLocationMgr::Location place = panel ? locations.GetLocationForLevelID(panel->ShownLevel()) : nullptr;
    if (!place) place = locations.NewestToWin;
    bool isNew = std::exchange(m_chosen, place) != place;
    const List<MapLocationMgr::Location>& shown = locations.LocationsInMap.Items();
    for (int i = 0; i < shown.Count(); ++i) {
        if (!isNew && shown[i] != place) continue;
        auto view = m_views->Views()[i]->GetComponent<MapLocationView>();
        if (isNew) view->SetChosen(shown[i] == place);
        if (shown[i] == place) view->FitRibbon();
    }
}

void MapLocationViewMgr::Update() {
    ChoosePlace();
    if (!std::exchange(_isDirty, false)) return;
    Vector2 range = _cameraManager->LastCameraBoundsSize();
    MapLocationMgr::Ins().UpdateLocations(GetNode()->ToLocal({range.x, 0}).x,
                                          GetNode()->ToLocal({range.y, 0}).x);
}

void MapLocationViewMgr::OnAdd(const MapLocationMgr::Location& location, const Ref<Node>& node) {
    constexpr Vector3 k_scale{2, 2, 1};
    node->SetName(location->LevelId);
    node->SetParent(GetNode(), false);
    node->SetLocalPosition(Vector3(location->Position));
    node->SetLocalScale(k_scale);
    auto view = node->GetComponent<MapLocationView>();
    view->Register(location);
    view->SetChosen(location == m_chosen);
    if (location->ShouldBeVisible() && !location->IsAHomeArea()) view->UpdateData(m_looks);
}
void MapLocationViewMgr::OnRemove(const MapLocationMgr::Location&, const Ref<Node>& node) {
    node->GetComponent<MapLocationView>()->UnRegister();
    Tweens::StopAll(node);
    LocationPool->Return(node);
}
void MapLocationViewMgr::OnReset(const List<Ref<Node>>& views) {
    for (const Ref<Node>& view : views) OnRemove(nullptr, view);
}
