#pragma once
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/Node.h"

class DrawnObject;

ENUM(InfoTextColorID, Green, Red)

/// Texts that rise from the board and fade. None is shown yet.
struct FloatingText {
    static void CreateChainText(const std::string&, int, Vector3) {}
    static void CreateObjectMatchedPointsText(int, Ref<DrawnObject>) {}
    static void CreateInfoText(const std::string&, InfoTextColorID, Ref<DrawnObject>) {}
    static void CreateDragonPowerUpAtLocation(Vector3, int) {}
};
