#pragma once
#include "engine/core/Callback.h"
#include "engine/core/Component.h"

class Component_NGUI_UITransition;

/// Says that a film has failed. The caller continues once the player has read it.
class Component_NGUI_VideoFailed : public Component {
public:
    void Show(const Callback<void()>& callback);
    void OnOkay();
    static void Describe(Fields<Component_NGUI_VideoFailed>& fields);

private:
    Ref<Component_NGUI_UITransition> m_transitioner;
    Callback<void()> m_callback;
};
