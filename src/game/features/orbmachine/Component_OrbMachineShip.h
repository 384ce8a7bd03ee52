#pragma once
#include "loot/views/Component_UI_CurrencyLabel.h"

class DrawnObject;

/// The machine's boat, once the player has it. A sign over it shows what taps in the camp now do.
class Component_OrbMachineShip : public Component {
public:
    void Start() override;
    void OnDestroy() override;

private:
    void ShowShip(bool isShown);
    void Refresh();

    Ref<DrawnObject> drawnObject;
    Ref<Node> quickPopup;
};

/// Shows how many bubbles are in the machine.
class Component_UI_OrbMachineLabel : public Component_UI_CurrencyLabel {
protected:
    Ptr<Observable<int>> GetReactiveProperty() const override;
    std::string GetCurrencyString(bool showLabel) const override;
};
