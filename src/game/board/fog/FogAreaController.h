#pragma once
#include "engine/core/List.h"
#include "engine/core/Ref.h"
#include "engine/core/Static.h"

class Component_FogArea;

/// Tracks the fog areas whose markers the player has seen, to hide and show them all.
class FogAreaController {
public:
    static FogAreaController& GetInstance() { return Static<FogAreaController>(); }

    void AddFogArea(Ref<Component_FogArea> area) {
        if (!_fogAreas.Contains(area)) _fogAreas.Add(area);
    }
    void RemoveFogArea(Ref<Component_FogArea> area) { _fogAreas.Remove(area); }
    /// The player's choice is saved. Areas that are clearing stay visible.
    void SetFogAreaVisible(bool isVisible);

private:
    List<Ref<Component_FogArea>> _fogAreas;
};
