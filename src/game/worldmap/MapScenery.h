#pragma once
#include <string>
#include <vector>

#include "board/input/IGameObjectInputListener.h"
#include "data/TableNames.h"
#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class Template;

/// Draws stitches from place to place, in map units, leaving the discs of the places free.
class MapStitches : public Component {
public:
    void Awake() override;
    static void Describe(Fields<MapStitches>& fields);

private:
    std::vector<Vector2> m_places;
    Ptr<Template> m_stitch;
    float m_distance = 52, m_free = 60;  // between stitches, and around each place
};

/// Puts nodes further back the higher they are on the map. Only needed when editing a
/// map; inactive in the game.
class WorldMap_PlaceZ : public Component {
public:
    void Place();
    void Start() override { SetEnabled(false); }
    bool InvertSort = false;
    static void Describe(Fields<WorldMap_PlaceZ>& fields);

private:
    float AdditionalZPush = 0;
};

/// Shown where the route ends, once the player has won all of it.
class MapEnd : public Component {
public:
    void Start() override;
    static void Describe(Fields<MapEnd>& fields);

private:
    LevelName m_levelID;  // the last one
};

/// Covers a region until the player gets there, and explains how when touched.
class MapCloud : public Component, public IGameObjectInputListener {
public:
    void Start() override;
    void On_GameObject_Tapped() override;
    void On_GameObject_DoubleTapped() override { On_GameObject_Tapped(); }
    static void Describe(Fields<MapCloud>& fields);

private:
    LevelName m_levelID;  // disappears once this one is open
};
