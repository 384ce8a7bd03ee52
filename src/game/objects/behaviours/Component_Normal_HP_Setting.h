#pragma once
#include "engine/core/Component.h"
#include "engine/core/Fields.h"

/// On an object: the size of its hit-point bar, in interface units.
class Component_Normal_HP_Setting : public Component {
public:
    int MinWidth = 200, MaxWidth = 350;
    // 0: the usual size.
    int Height = 0, FontSize = 0;

    static void Describe(Fields<Component_Normal_HP_Setting>& fields) {
        using H = Component_Normal_HP_Setting;
        fields.Add<&H::MinWidth>().Add<&H::MaxWidth>();
        fields.Add<&H::Height>().Add<&H::FontSize>();
    }
};
