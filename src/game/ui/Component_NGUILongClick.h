#pragma once
#include "engine/core/Bindings.h"
#include "engine/core/Component.h"

/// Calls what its template names when its touch box is pressed for a while.
class Component_NGUILongClick : public Component {
public:
    void Awake() override;
    static void Describe(Fields<Component_NGUILongClick>& fields);

private:
    void OnLongPress();

    Bindings OnLongPressed;
};
