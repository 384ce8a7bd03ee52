#include "board/fog/Modal_MysticCloudLock.h"

#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"
#include "objects/merge/DrawnObject.h"
#include "popups/Component_NGUI_UITransition.h"

void Modal_MysticCloudLock::Describe(Fields<Modal_MysticCloudLock>& fields) {
    using M = Modal_MysticCloudLock;
    fields.Require<&M::m_drawnIcon_lock>().Require<&M::m_drawnIcon_howTo>();
    fields.Handler<&M::Hide>();
}

void Modal_MysticCloudLock::Start() {
    DrawnObject::CreateIcon_ForNGUI("MysticCloud_LockAndCloudsImage", {.container = m_drawnIcon_lock});
    DrawnObject::CreateIcon_ForNGUI("MysticCloud_HowToUnlock", {.container = m_drawnIcon_howTo});
}

void Modal_MysticCloudLock::Hide() {
    GetComponent<Component_NGUI_UITransition>()->Hide();
}
