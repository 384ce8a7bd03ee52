#pragma once
#include "engine/core/Component.h"

/// Marks where the drawing of a template ends, above and below.
class Component_DrawnPositionHelper : public Component {
public:
    Ref<Node> Top, Bottom;

    static void Describe(Fields<Component_DrawnPositionHelper>& fields) {
        fields.Add<&Component_DrawnPositionHelper::Top>().Add<&Component_DrawnPositionHelper::Bottom>();
    }
};
