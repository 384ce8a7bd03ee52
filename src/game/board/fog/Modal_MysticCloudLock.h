#pragma once
#include "engine/core/Component.h"

class Component_NGUI_DrawnObjectIcon;

/// The HUD panel that says how to open locked fog.
class Modal_MysticCloudLock : public Component {
public:
    void Start() override;
    void Hide();
    static void Describe(Fields<Modal_MysticCloudLock>& fields);

private:
    Ref<Component_NGUI_DrawnObjectIcon> m_drawnIcon_lock, m_drawnIcon_howTo;
};
