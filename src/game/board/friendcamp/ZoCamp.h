#pragma once
#include <memory>

#include "board/grid/MapData.h"
#include "foundation/Singleton.h"

class Cell;
class UiLabel;
class ZoFriendCamp;

/// Another player's camp, to look at: its land and fog, what stands there, and some of its dragons strolling.
class ZoCamp : public Singleton<ZoCamp> {
public:
    void Show(std::shared_ptr<const ZoFriendCamp> camp);
    void QuitCamp();

    void Update() override;
    static void Describe(Fields<ZoCamp>& fields);

private:
    void CreateGround();
    Ref<Cell> CreateCell(Ptr<TiledTile> tile, int x, int y);
    void CreateThings();
    void AddDeath(Ref<Cell> cell);
    void CreateFog();
    void CreateDragons();
    Vector2 GetDragonDestination();
    void SetCamera();

    std::shared_ptr<const ZoFriendCamp> friendCampData;
    Grid<Ref<Cell>> ground;
    List<Ref<Cell>> m_visible;
    Ref<UiLabel> dragonPowerLabel, scoreLabel;
};
