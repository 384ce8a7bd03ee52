#pragma once
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class Template;

/// Plants things in the water around the board once there is one. The same board always gets the same plants.
class WaterGarden : public Component {
public:
    void Update() override;
    static void Describe(Fields<WaterGarden>& fields);

private:
    std::vector<Ptr<Template>> m_flat;  // they lie flat on the water, even close to land
    std::vector<Ptr<Template>> m_tall;  // they stand where they hide no land
};
