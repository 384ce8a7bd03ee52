#pragma once
#include "engine/core/Component.h"

class UiToggle;

/// Plays with the smallest pictures, on devices that are short of memory. It holds from the next start on.
class Component_RamOptimization : public Component {
public:
    static bool IsOn();
    void OnEnable() override;
    static void Describe(Fields<Component_RamOptimization>& fields);

private:
    void OnClickInfo();
    void OnToggle();

    Ref<UiToggle> RamToggle;
};
