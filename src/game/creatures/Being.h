#pragma once
#include <functional>

#include "data/BeingEnums.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

class Component_RotatesWithMovement;

/// A kind of creature. Speeds are in board units per second.
class BeingDefinition : public MatchObjectDefinition {
public:
    float WalkSpeed = 0, FastSpeed = 0, CarrySpeed = 0;
};

/// Anything that moves over the board by itself: dragons and zomblins. It never sleeps as objects do.
///
/// It can use an object, carry one to a free place, go to a cell, fight, and stroll. Each is a small state
/// machine, and the creature steps the one that it needs.
class Being : public DrawnObject {
public:
    static constexpr float k_WanderSpeedFactor = 0.65f;

    void Awake() override;
    using DrawnObject::DestroyDrawnObject;
    void DestroyDrawnObject(DeathReasonID reason) override;

    /// Ends whatever it is doing. It keeps what it carries.
    virtual void SetToIdle();
    virtual void SetToWander();
    virtual void CarryAndDrop(Ref<DrawnObject> carryObject);

    Ptr<BeingDefinition> BeingDef() const;
    Ref<DrawnObject> ActionTarget() const { return m_actionTarget; }
    void EnableFlipController(bool isOn);

    AutonomyLevelID AutonomyLevel = AutonomyLevelID::Autonomous;
    Ref<Component_MonsterHome> HomeCurrentlyInside;
    Ref<DrawnObject> m_carryObject;

    BeingSubState_UseObjectStateID UseState() const { return m_useState; }
    /// Given; nothing in the game listens to it.
    Event<BeingSubState_UseObjectStateID> OnUseStateChange;
    /// Drops it at once. False when it must keep what it carries.
    bool TryForceDropCarriedItem(bool destroyObjectIfNoRoom);

protected:
    static constexpr float k_routeTargetDistanceTolerance = 0.4f;

    void SetUseState(BeingSubState_UseObjectStateID state);
    /// Whether the target is gone, or can't be used.
    bool BadActionTarget() const;
    bool IsOverDeadTile() const;
    void SetFlipTarget(Ref<DrawnObject> target);
    void ClearFlipTarget() { SetFlipTarget(nullptr); }
    virtual void JustDroppedCarryItem(Ref<DrawnObject>, bool /*wasForcedByPlayerInteraction*/) {}

    // Each steps one frame.
    void Update_EnRoute(float moveSpeed, float range = k_routeTargetDistanceTolerance);
    void Update_InteractWithCell_EnRoute(float interactionRange, float speed);
    void BeingUpdate_DropItem();
    void BeingUpdate_Attack_GetIntoPosition(float speed);
    void MaintainAttackPosition(float maxSpeed);
    void BeingUpdate_Wander();
    void ChooseDesiredAttackPosition();
    void DestroyCarryObjectWhileCarried();
    /// Tries the objects in random order until one is taken. False if none is.
    static bool TakeAny(List<Ref<DrawnObject>> objects,
                        const std::function<bool(Ref<DrawnObject>)>& tryToTake);

    Timer m_idleTimer{RangeF{1.5f, 3}};  // until the next decision
    Timer m_usageTimer{1};
    BeingSubState_DropItemID m_dropState = BeingSubState_DropItemID::NONE;  // for strolling, too
    BeingSubState_InteractWithCellID m_cellState = BeingSubState_InteractWithCellID::NONE;
    BeingSubstate_InBattleID m_battleState = BeingSubstate_InBattleID::NONE;
    Ref<DrawnObject> m_actionTarget;
    Ref<DrawnObject> m_beingHomeObject;  // near which it strolls
    Ref<Cell> m_targetCell;

private:
    static constexpr float k_attackPositionTolerance = 0.5f, k_attackPositionYRangeOfX = 0.33f,
                           k_chanceOfWanderNearHome = 0.75f, k_wanderNearHomeRadius = 3;

    void WakeUp() override {}
    void Sleep() override {}
    void PauseToThink();
    void PickDropSpot();
    void TravelToDropSpot();
    void ArriveAtDropSpot();
    void DropCarriedItemNow(bool wasForcedByPlayerInteraction);
    void PickWanderDestination();

    BeingSubState_UseObjectStateID m_useState = BeingSubState_UseObjectStateID::NONE;
    MetaCell m_metaCellToTravelTo;
    Vector2 m_travelDestination;
    Vector2 m_attackPositionOffsetFromTarget{-2, 0};
    Ref<Component_RotatesWithMovement> FlipController;
};
