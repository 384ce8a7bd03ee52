#pragma once
#include "engine/core/Component.h"
#include "engine/core/Fields.h"

/// On an object: how long the bar of its hit points is, in interface units.
class Component_Normal_HP_Setting : public Component {
public:
    int MinWidth = 200, MaxWidth = 350;

    static void Describe(Fields<Component_Normal_HP_Setting>& fields) {
        fields.Add("MinWidth", &Component_Normal_HP_Setting::MinWidth)
            .Add("MaxWidth", &Component_Normal_HP_Setting::MaxWidth);
    }
};
