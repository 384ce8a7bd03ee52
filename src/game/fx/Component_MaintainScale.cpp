#include "fx/Component_MaintainScale.h"

#include "board/camera/CameraManager.h"

void Component_MaintainScale::LateUpdate() {
    if (Ref<CameraManager> camera = CameraManager::Instance())
        GetNode()->SetLocalScale(m_originalScale * camera->ZoomCounteractionScale());
}
