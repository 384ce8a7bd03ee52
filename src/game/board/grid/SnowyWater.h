#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Ref.h"

/// Makes the water round a board cold where its land is snow. Elsewhere each region can have its own.
class SnowyWater : public Component {
public:
    void Update() override;
    static void Describe(Fields<SnowyWater>& fields);

private:
    void Tint(Color color);

    std::string m_snow;  // how the templates of its cells begin
    List<Ref<Node>> m_summer, m_winter, m_sheets;
    Color m_color;                     // that the sheets get in winter
    Map<std::string, Color> m_levels;  // the same in summer, by how the levels' ids begin
};
