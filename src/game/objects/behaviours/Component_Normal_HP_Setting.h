#pragma once
#include "engine/core/Component.h"
#include "engine/core/Fields.h"

/// On an object: how large the bar of its hit points is, in interface units.
class Component_Normal_HP_Setting : public Component {
public:
    int MinWidth = 200, MaxWidth = 350;
    // 0: as on all others.
    int Height = 0, FontSize = 0;

    static void Describe(Fields<Component_Normal_HP_Setting>& fields) {
        using H = Component_Normal_HP_Setting;
        fields.Add<&H::MinWidth>().Add<&H::MaxWidth>();
        fields.Add<&H::Height>().Add<&H::FontSize>();
    }
};
