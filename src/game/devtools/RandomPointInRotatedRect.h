#pragma once
#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "engine/core/MathTypes.h"

/// Shows random points in a rotated rectangle around its node: as bubbles on the board, or in a list.
class RandomPointInRotatedRect : public Component {
public:
    Vector2 size{4, 2};
    float rotationAngle = 0;  // degrees
    bool Execute = false, CreateOrbs = false;
    float IntervalTime = 1;  // seconds
    List<Vector3> points;

    Vector3 GetRandomPointInRotatedRect(Vector3 center, Vector2 size) const;
    void Update() override;
    static void Describe(Fields<RandomPointInRotatedRect>& fields);

private:
    float _timer = 0;
};
