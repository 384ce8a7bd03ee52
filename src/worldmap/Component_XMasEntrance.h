#pragma once
#include "engine/core/Component.h"

class LifeTimer;

/// A thing in the camp that leads to the winter map. It goes with the map, and leaves something.
class Component_XMasEntrance : public Component {
public:
    static constexpr const char* k_prefabName = "XMas_Entrance";

    void Start() override;
    void ToggleTimeLeft();
    static void Register();

private:
    Ref<LifeTimer> m_lifeTimer;
};
