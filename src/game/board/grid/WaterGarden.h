#pragma once
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class Template;

/// Plants the water round the board, as soon as there is one. The same board always gets the same.
class WaterGarden : public Component {
public:
    void Update() override;
    static void Describe(Fields<WaterGarden>& fields);

private:
    std::vector<Ptr<Template>> m_flat;  // they lie on the water, also close to land
    std::vector<Ptr<Template>> m_tall;  // they hide behind no land
};
