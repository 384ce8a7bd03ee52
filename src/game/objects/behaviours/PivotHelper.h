#pragma once
#include "engine/core/Component.h"

class DrawnObject;

/// Keeps one point of a thing in place while it grows and shrinks, such as the foot of a tree.
class PivotHelper : public Component {
public:
    Vector2 positionOffset;  // subtracted from the thing's position when it is made

    void SetUpTarget(Ref<Node> posAnimTarget, Ref<DrawnObject> drawnObject);
    void Update() override;
    static void Describe(Fields<PivotHelper>& fields);

private:
    Ref<Node> scalePoint;
    Ref<DrawnObject> m_drawnObject;
    Vector2 povitAtRootTarget;
    Vector3 previewScale;  // the scale at which it is placed right
};
