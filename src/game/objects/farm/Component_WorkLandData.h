#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Fields.h"

/// Notes about the work in a land's template. Only the table of works is used.
class Component_WorkLandData : public Component {
public:
    std::string VezId, QuestId;
    int WorkTime = 0;  // seconds

    static void Describe(Fields<Component_WorkLandData>& fields) {
        using T = Component_WorkLandData;
        fields.Add<&T::VezId>().Add<&T::QuestId>().Add<&T::WorkTime>();
    }
};
