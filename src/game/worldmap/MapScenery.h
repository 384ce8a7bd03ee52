#pragma once
#include <string>
#include <vector>

#include "board/input/IGameObjectInputListener.h"
#include "data/TableNames.h"
#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class Template;

/// Sews a way from place to place, in map units. The discs of the places stay free.
class MapStitches : public Component {
public:
    void Awake() override;
    static void Describe(Fields<MapStitches>& fields);

private:
    std::vector<Vector2> m_places;
    Ptr<Template> m_stitch;
    float m_distance = 52, m_free = 60;  // from one stitch to the next, and around each place
};

/// Puts its node the farther back the higher it stands on the map. Only who makes a map needs it: it rests
/// while the game runs.
class WorldMap_PlaceZ : public Component {
public:
    void Place();
    void Start() override { SetEnabled(false); }
    bool InvertSort = false;
    static void Describe(Fields<WorldMap_PlaceZ>& fields);

private:
    float AdditionalZPush = 0;
};

/// Stands where the way ends, once the player has won all of it.
class MapEnd : public Component {
public:
    void Start() override;
    static void Describe(Fields<MapEnd>& fields);

private:
    LevelName m_levelID;  // the last
};

/// Lies over a region until the player gets there, and says how to when it is touched.
class MapCloud : public Component, public IGameObjectInputListener {
public:
    void Start() override;
    void On_GameObject_Tapped() override;
    void On_GameObject_DoubleTapped() override { On_GameObject_Tapped(); }
    static void Describe(Fields<MapCloud>& fields);

private:
    LevelName m_levelID;  // goes once this one is open
};
