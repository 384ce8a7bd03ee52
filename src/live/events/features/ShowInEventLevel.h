#pragma once
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Task.h"

/// What an event can switch on for its level.
ENUM(EventFeatureID, EventShop, Gacha)

/// Hides its node, except in the level of an event that switches on all that it names.
class ShowInEventLevel : public Component {
public:
    void Awake() override;
    static void Describe(Fields<ShowInEventLevel>& fields);

private:
    Task<> Decide();

    std::vector<EventFeatureID> UIConditions;
};
