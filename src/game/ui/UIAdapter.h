#pragma once
#include "engine/core/Component.h"
#include "engine/core/List.h"

class UiWidget;

/// On a tablet's screen its widgets keep their shape when their height changes.
class UIAdapter : public Component {
public:
    void Awake() override;
    static void Describe(Fields<UIAdapter>& fields);

private:
    List<Ref<UiWidget>> widgets;
};
