#pragma once
#include "engine/core/Component.h"

/// Called once per second, in an event's level.
struct IEventStatusChecker {
    virtual ~IEventStatusChecker() = default;
    virtual void CheckTriggers(bool isInitial) = 0;
};

/// Hides its node until more than that many cells of the event's level are alive.
class EventHealCellCondition : public Component, public IEventStatusChecker {
public:
    void Start() override;
    void OnDestroy() override;
    void CheckTriggers(bool isInitial) override;
    static void Describe(Fields<EventHealCellCondition>& fields);

private:
    bool Shop = false, Gacha = false;  // also waits until that opens
    int cellCnt = 0;
};
