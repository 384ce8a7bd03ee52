#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"

/// Hides its node, except in the level of an event that switches on all that it names.
class ShowInEventLevel : public Component {
public:
    void Awake() override;
    static void Describe(Fields<ShowInEventLevel>& fields);

private:
    Task<> Decide();

    std::vector<std::string> UIConditions;
};
