#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"

/// Switches a part of an object off while the object stands on dead land.
class Component_DisableOnDeath : public Component {
public:
    void OnEnable() override;
    static void Describe(Fields<Component_DisableOnDeath>& fields);

private:
    Task<> Watch();

    Ref<Node> target;
    bool m_stopped = false;  // by this component
};
