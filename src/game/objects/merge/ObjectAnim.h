#pragma once
#include "engine/core/Ref.h"

class DrawnObject;
class MetaCell;
struct Vector2;

/// Short motions with which objects react: a wobble, a jump, a squeeze. Each has a name, to stop it by. Most
/// scale punches only start if none is running, so that they don't cut short an object's appearance.
struct ObjectAnim {
    // Previews a merge: the partners lean towards its place, the owner stands still.
    static void PlayPotentialMatch(Ref<DrawnObject> owner, Ref<DrawnObject> partner, const MetaCell& target);
    static void StopPotentialMatch(Ref<DrawnObject> partner);
    static void PlayPotentialMatch_OnOwner(Ref<DrawnObject> owner);
    static void StopPotentialMatch_OnOwner(Ref<DrawnObject> owner);

    static void PlayNewObjectAppear(Ref<DrawnObject> object, bool resetToRestingScaleFirst = true);
    static void PlayNewUIIconObjectAppear(Ref<DrawnObject> icon);
    static void PlayGrabbed(Ref<DrawnObject> object);
    static void PlayHitBoundary(Ref<DrawnObject> object);
    static void PlayTapBehaviorJitter(Ref<DrawnObject> object);
    static void PlayObjectHitByProjectile(Ref<DrawnObject> object);
    /// Runs until it is stopped.
    static void PlayObjectTargettedByEnemy(Ref<DrawnObject> target);
    static void Stop_ObjectTargettedByEnemy(Ref<DrawnObject> target);
    static void PlayBeingFiredProjectile(Ref<DrawnObject> being, Ref<DrawnObject> firedAt);
    static void PlaySpawnedSomething(Ref<DrawnObject> object);
    static void PlayNewEnemyAppear(Ref<DrawnObject> object);
    static void PlayDieFromTimeout(Ref<DrawnObject> object);
    static void PlayGreenArrowAppear(Ref<DrawnObject> arrow);

    // An object that would make room for a dragged one leans away from it.
    static void PlayPushed(Ref<DrawnObject> pushed, const MetaCell& pushZone);
    static void StopPushed(Ref<DrawnObject> pushed);

    /// For objects put down by a dragon or a magnet.
    static void PlayDropFromCarry(Ref<DrawnObject> object, Vector2 destination);
    static void PlayDropFromCarry_ScaleUpOnly(Ref<DrawnObject> object);
    /// For an object that goes elsewhere before it has arrived.
    static void StopDropFromCarry(Ref<DrawnObject> object);
    /// The ground jumps up, with everything on it.
    static void PlayCellAppears(int xCellIndex, int yCellIndex);

    /// Its picture flies to the receiver. The thing itself is removed at once, so that no save has it twice.
    static void HandOver(Ref<DrawnObject> item, Ref<DrawnObject> receiver, bool isLast);

    static void EaseBackToOriginalPosition(Ref<DrawnObject> object);
    static void EaseBackToOriginalScale(Ref<DrawnObject> object);
    /// Ends all its motions and puts it at rest.
    static void StopTweensOn(Ref<DrawnObject> object);
};
