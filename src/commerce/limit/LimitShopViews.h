#pragma once
#include "engine/ui/UiLabel.h"

/// How long the limited shop is open. The label's node is there only while it is.
class Component_LimitShopLabel : public Component {
public:
    void Start() override;
    static void Describe(Fields<Component_LimitShopLabel>& fields);

private:
    Ref<UiLabel> m_time;
};
