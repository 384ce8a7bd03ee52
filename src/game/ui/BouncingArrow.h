#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Enum.h"

ENUM(HelpArrowTypeID, NONE, ExitLevel, LevelWinGoal, InWorld_Generic, TomeTipPointer, MapButton, QuestStar,
     ScrollLock, ShopButton, DragonBook, Friends, OverlayMerge, CameraFreeView, LockMode)

/// An arrow beside a control or a place, which the game shows by what it points at.
class BouncingArrow : public Component {
public:
    void Awake() override;
    /// The first of the scene that points there.
    static void Enable(HelpArrowTypeID type);
    static void Disable(HelpArrowTypeID type);  // all that do
    /// What the player sees pointed at; "none" without an arrow.
    static std::string Shown();
    static void Describe(Fields<BouncingArrow>& fields);

private:
    HelpArrowTypeID ArrowType = HelpArrowTypeID::NONE;
    Ref<Node> ArrowObj;
};
