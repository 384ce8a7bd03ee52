#pragma once
#include "engine/core/Component.h"

class UiToggle;

/// Uses the smallest pictures, for devices with little memory. Takes effect at the next start.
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
