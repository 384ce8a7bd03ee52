#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Ref.h"

/// Makes the water around a board look cold if its land is snow. Elsewhere each region can have its own.
class SnowyWater : public Component {
public:
    void Update() override;
    static void Describe(Fields<SnowyWater>& fields);

private:
    void Tint(Color color);

    std::string m_snow;  // the prefix of the templates of snow cells
    List<Ref<Node>> m_summer, m_winter, m_sheets;
    Color m_color;                     // the sheets' colour in winter
    Map<std::string, Color> m_levels;  // the same in summer, by prefixes of level ids
};
