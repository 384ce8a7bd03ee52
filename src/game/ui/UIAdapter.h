#pragma once
#include "engine/core/Component.h"
#include "engine/core/List.h"

class UiWidget;

/// On tablets, its widgets keep their proportions when their height changes.
class UIAdapter : public Component {
public:
    void Awake() override;
    static void Describe(Fields<UIAdapter>& fields);

private:
    List<Ref<UiWidget>> widgets;
};
