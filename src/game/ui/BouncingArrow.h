#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Enum.h"

ENUM(HelpArrowTypeID, NONE, ExitLevel, LevelWinGoal, InWorld_Generic, TomeTipPointer, MapButton, QuestStar,
     ScrollLock, ShopButton, DragonBook, Friends, OverlayMerge, CameraFreeView, LockMode)

/// An arrow beside a control or a place, which the game shows by naming what it points at.
class BouncingArrow : public Component {
public:
    void Awake() override;
    /// The scene's first arrow that points there.
    static void Enable(HelpArrowTypeID type);
    static void Disable(HelpArrowTypeID type);  // all arrows that point there
    /// What the visible arrow points at; "none" if there is none.
    static std::string Shown();
    static void Describe(Fields<BouncingArrow>& fields);

private:
    HelpArrowTypeID ArrowType = HelpArrowTypeID::NONE;
    Ref<Node> ArrowObj;
};
