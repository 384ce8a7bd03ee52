#pragma once
#include "engine/core/Enum.h"

/// What a dragon does. The numbers are saved.
ENUM(MonsterStateID, Idle, Attack, Harvest, Build, WorkOn, DropItem, Wander, Sleep, Relax, Farming, Temp,
     WaitFarming, InEggStorage)
/// What sent the dragon: its own decision, the player, or a magic action.
ENUM(AutonomyLevelID, Autonomous, UserDirected, Super)

ENUM(BeingSubState_UseObjectStateID, NONE, EnRoute, JustArrivedAtObject, StartUsingObject, UsingObject)
ENUM(BeingSubState_DropItemID, NONE, PausingToThink, EnRoute, JustArrived)
ENUM(BeingSubState_InteractWithCellID, NONE, EnRoute, JustArrived, Interacting)
ENUM(BeingSubstate_InBattleID, NONE, GetIntoPosition, JustArrivedAtTarget, Attacking)
