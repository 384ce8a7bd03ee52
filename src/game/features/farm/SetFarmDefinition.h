#pragma once
#include <optional>

#include "creatures/MonsterInfo.h"
#include "features/farm/WorkDefinition.h"
#include "popups/ModalDialogDefinition.h"

class DrawnObject;

/// The work on a land: begins one, or ends it sooner.
class SetFarmDefinition : public ModalDialogDefinition {
public:
    static constexpr const char *k_panel = "work/ModalWorkDragon", *k_olderDialog = "work/ModalSetFarm";

    explicit SetFarmDefinition(Ref<DrawnObject> land, const char* view = k_panel);
    /// Whether the chosen dragon can still go. If not, another one is proposed.
    bool CheckSelected();

    Ref<DrawnObject> Target;
    std::optional<MonsterInfo> Selected;  // who is to go, or is at work
    Ptr<const OrderDefinition> Order;
    OrderDefinition::Goods Goods;  // as they were drawn when it was shown first
    double PaidAt = -1e9;          // on `Time::SeenClock`
};
