#pragma once
#include "engine/core/Enum.h"

/// What a dragon does. The numbers are saved.
ENUM(MonsterStateID, Idle, Attack, Harvest, Build, WorkOn, DropItem, Wander, Sleep, Relax, Farming, Temp,
     WaitFarming, InEggStorage)
/// Whose idea it is: its own, the player's, or a magic action's.
ENUM(AutonomyLevelID, Autonomous, UserDirected, Super)

ENUM(BeingSubState_UseObjectStateID, NONE, EnRoute, JustArrivedAtObject, StartUsingObject, UsingObject)
ENUM(BeingSubState_DropItemID, NONE, PausingToThink, EnRoute, JustArrived)
ENUM(BeingSubState_InteractWithCellID, NONE, EnRoute, JustArrived, Interacting)
ENUM(BeingSubstate_InBattleID, NONE, GetIntoPosition, JustArrivedAtTarget, Attacking)
