#pragma once
#include <memory>

#include "engine/core/Map.h"
#include "engine/core/SyncedView.h"
#include "foundation/ObjectPool.h"
#include "foundation/Singleton.h"
#include "worldmap/MapLocationFile.h"
#include "worldmap/MapLocationMgr.h"

class CameraManager;
class Component_MapStarSet;
class TextMesh;
class UiPressScale;
class WorldMapLocation;

/// Reused to show places as they come into view.
class MapLocationView : public Component {
public:
    void Awake() override;
    void Register(const MapLocationMgr::Location& location);
    void UnRegister();
    /// Updates it for the place that it shows.
    void UpdateData(const MapLocationDisplayDefinitions& looks);
    /// Highlights one place: larger, with its name, and a rosette behind it.
    void SetChosen(bool isChosen);
    /// Fits it to the name, in any language.
    void FitRibbon();
    static void Describe(Fields<MapLocationView>& fields);

private:
    void OnHideChanged(bool isHidden);
    void OnMoveChanged(bool isMoving);
    void OnInProgressHidden(bool isHidden);
    void OnNewlyCompleted(bool isNew);
    Task<> EndMove(MapLocationMgr::Location location);

    Ref<WorldMapLocation> Location;
    Ref<Component_MapStarSet> StarSet;
    Ref<UiPressScale> Main, Challenge;
    Ref<Node> m_chosen;  // the highlight
    Ref<Node> m_trophy;  // replaces the icon of a challenge
    Ref<Node> m_ribbon;
    Ref<TextMesh> m_name;
    float m_ribbonWidth = 0;  // its picture's width in the template
    Vector3 m_iconScale{1, 1, 1};
    Vector3 m_starsPlace;  // below a disc of normal size
    bool m_isChosen = false;
    MapLocationMgr::Location _currentDefinition;
};

/// The places of a world map: reads them, and keeps views of those in sight.
class MapLocationViewMgr : public Singleton<MapLocationViewMgr>,
                           public IViewFilter<MapLocationMgr::Location, Ref<Node>> {
public:
    LevelName VarorLevelId;  // the guide's place

    void Start() override;
    void Update() override;
    void OnAdd(const MapLocationMgr::Location& location, const Ref<Node>& view) override;
    void OnRemove(const MapLocationMgr::Location& location, const Ref<Node>& view) override;
    void OnReset(const List<Ref<Node>>& views) override;
    static void Describe(Fields<MapLocationViewMgr>& fields);

private:
    void OnCameraChanged(bool) { _isDirty = true; }
    void ChoosePlace();
    Ref<Node> TakeView() { return LocationPool->Request(); }

    Ref<CameraManager> _cameraManager;
    Ptr<Template> LevelPrefab;
    int StartLocationPositionX = MapLocationFile::k_start,
        WorldLocationSpace = MapLocationFile::k_bucketWidth, LocationHalfSize = 111;
    std::string MapName = "World";
    MapLocationDisplayDefinitions m_looks;
    std::unique_ptr<ObjectPool> LocationPool;
    Shared<SyncedView<MapLocationMgr::Location, Ref<Node>>> m_views;
    MapLocationMgr::Location m_chosen;
    bool _isDirty = false;
};
