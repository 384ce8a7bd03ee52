#include "objects/merge/MasterObjectMover.h"

#include "board/input/InputManager.h"

bool MasterObjectMover::MainActionResidesInsideSelectionArea() const {
    constexpr float margin = 0.035f;
    auto isInside = [](float share) { return share >= margin && share <= 1 - margin; };
    return isInside(InputManager::MouseFingerXPercent()) && isInside(InputManager::MouseFingerYPercent());
}
