#pragma once
#include <memory>
#include <string>

#include "data/BeingEnums.h"
#include "engine/core/Ptr.h"
#include "engine/core/Ref.h"

class DrawnObject;
class MatchObjectDefinition;
struct SaveData_DrawnObject;

/// A dragon that is off the board: in a home, or at work on a farm. Some lists only need its name.
struct MonsterInfo {
    uint64_t Guid = 0;
    uint64_t HouseID = 0;  // of the home that it is in
    std::string Name;
    Ptr<MatchObjectDefinition> Definition;
    std::shared_ptr<const SaveData_DrawnObject> Record;  // from which it comes back
    MonsterStateID StateID = MonsterStateID::Temp;

    /// Its own, or that of its kind until the player has given it one.
    std::string NameToShow() const;
    bool CanMerge() const {
        return StateID != MonsterStateID::Farming && StateID != MonsterStateID::WaitFarming;
    }
};

/// What the player last sent a dragon of the camp to.
struct DragonIntent {
    Ref<DrawnObject> Target;
    Ptr<MatchObjectDefinition> TargetDef;  // also when the target is gone
    MonsterStateID ActionType = MonsterStateID::Idle;

    void Set(Ref<DrawnObject> target, MonsterStateID actionType);
    /// Whether the camp has such objects, for the same kind of action.
    bool ItemsAvailableForIntent(MonsterStateID type) const;
};
