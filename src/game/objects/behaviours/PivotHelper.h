#pragma once
#include "engine/core/Component.h"

class DrawnObject;

/// Keeps a point of a thing where it is while the thing grows and shrinks, such as the foot of a tree.
class PivotHelper : public Component {
public:
    Vector2 positionOffset;  // taken off the thing's place as it is made

    void SetUpTarget(Ref<Node> posAnimTarget, Ref<DrawnObject> drawnObject);
    void Update() override;
    static void Describe(Fields<PivotHelper>& fields);

private:
    Ref<Node> scalePoint;
    Ref<DrawnObject> m_drawnObject;
    Vector2 povitAtRootTarget;
    Vector3 previewScale;  // for which it stands right
};
