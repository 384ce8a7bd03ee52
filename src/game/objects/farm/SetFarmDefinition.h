#pragma once
#include <optional>

#include "creatures/MonsterInfo.h"
#include "objects/farm/WorkDefinition.h"
#include "popups/ModalDialogDefinition.h"

class DrawnObject;

/// The work on a land: starts it, or ends it sooner.
class SetFarmDefinition : public ModalDialogDefinition {
public:
    static constexpr const char *k_panel = "work/ModalWorkDragon", *k_olderDialog = "work/ModalSetFarm";

    explicit SetFarmDefinition(Ref<DrawnObject> land, const char* view = k_panel);
    /// Whether the chosen dragon can still go. If not, proposes another one.
    bool CheckSelected();

    Ref<DrawnObject> Target;
    std::optional<MonsterInfo> Selected;  // the dragon to send, or at work
    Ptr<const OrderDefinition> Order;
    OrderDefinition::Goods Goods;  // drawn when it was first shown
    double PaidAt = -1e9;          // on `Time::SeenClock`
};
