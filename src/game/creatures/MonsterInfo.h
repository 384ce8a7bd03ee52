#pragma once
#include <memory>
#include <string>

#include "data/BeingEnums.h"
#include "engine/core/Ptr.h"
#include "engine/core/Ref.h"

class DrawnObject;
class MatchObjectDefinition;
struct SaveData_DrawnObject;

/// A dragon that isn't on the board: in a home, or at work on a farm. Some lists only need its name.
struct MonsterInfo {
    uint64_t Guid = 0;
    uint64_t HouseID = 0;  // of the home that it is in
    std::string Name;
    Ptr<MatchObjectDefinition> Definition;
    std::shared_ptr<const SaveData_DrawnObject> Record;  // to recreate it from
    MonsterStateID StateID = MonsterStateID::Temp;

    /// Its own name, or its kind's until the player has named it.
    std::string NameToShow() const;
    bool CanMerge() const {
        return StateID != MonsterStateID::Farming && StateID != MonsterStateID::WaitFarming;
    }
};

/// The target to which the player last sent a dragon of the camp.
struct DragonIntent {
    Ref<DrawnObject> Target;
    Ptr<MatchObjectDefinition> TargetDef;  // known even when the target is gone
    MonsterStateID ActionType = MonsterStateID::Idle;

    void Set(Ref<DrawnObject> target, MonsterStateID actionType);
    /// Whether the camp has other such objects for that action.
    bool ItemsAvailableForIntent(MonsterStateID type) const;
};
