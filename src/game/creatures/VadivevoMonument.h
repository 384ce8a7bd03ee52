#pragma once
#include <array>

#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class DrawnObject;
class MatchObjectDefinition;
class WorkableOn;

/// A monument that dragons work on. When the work is done, it becomes the next one in its chain.
class VadivevoMonument : public Component {
public:
    static constexpr std::array<float, 14> WorkRequiredPerLevel{0,    10,   100,  200,   400,   1000,  2000,
                                                                3500, 5000, 7500, 10000, 15000, 25000, 50000};

    void Start() override;
    void Update() override;
    void Tapped();
    void Event_SendConfirmed();

private:
    Ref<DrawnObject> m_owner;
    Ref<WorkableOn> m_workComponent;
    Ptr<MatchObjectDefinition> m_nextMonumentDef;
};
