#pragma once
#include "engine/core/Component.h"

class Component_ProgressMeter;
class DrawnObject;

/// Something that dragons work on together until a total is reached, such as a monument.
class WorkableOn : public Component {
public:
    void Init(float totalWorkNeededToFinish) { TotalWorkNeededToFinish = totalWorkNeededToFinish; }
    void AddWorkProgress(float progress);
    bool Done() const { return WorkProgress >= TotalWorkNeededToFinish; }
    float PercentDone() const { return WorkProgress / TotalWorkNeededToFinish; }

    void Awake() override;
    void Update() override;

    float WorkProgress = 0, TotalWorkNeededToFinish = 1;

private:
    Ref<DrawnObject> m_owner;
    Ref<Component_ProgressMeter> m_progressMeter;
    int m_updatesSinceLastProgress = 0;
};
