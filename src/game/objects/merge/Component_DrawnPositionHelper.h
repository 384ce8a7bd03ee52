#pragma once
#include "engine/core/Component.h"

/// Marks the top and bottom of a template's drawing.
class Component_DrawnPositionHelper : public Component {
public:
    Ref<Node> Top, Bottom;

    static void Describe(Fields<Component_DrawnPositionHelper>& fields) {
        fields.Add<&Component_DrawnPositionHelper::Top>().Add<&Component_DrawnPositionHelper::Bottom>();
    }
};
