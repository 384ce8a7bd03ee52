#include "objects/behaviours/PivotHelper.h"

#include "engine/core/Fields.h"
#include "objects/merge/DrawnObject.h"

void PivotHelper::Describe(Fields<PivotHelper>& fields) {
    fields.Add<&PivotHelper::scalePoint>().Add<&PivotHelper::positionOffset>();
}

void PivotHelper::SetUpTarget(Ref<Node> posAnimTarget, Ref<DrawnObject> drawnObject) {
    if (!scalePoint) return SetEnabled(false);
    m_drawnObject = drawnObject;
    povitAtRootTarget = scalePoint->Position() - posAnimTarget->Position();
    previewScale = drawnObject->m_restingScale;
}

void PivotHelper::Update() {
    if (!m_drawnObject || m_drawnObject->m_restingScale == previewScale) return;
    previewScale = m_drawnObject->m_restingScale;
    Vector3 point = Scaled(scalePoint->LocalPosition(), previewScale);
    GetNode()->SetLocalPosition(
        {povitAtRootTarget.x - point.x, povitAtRootTarget.y - point.y, GetNode()->LocalPosition().z});
}
