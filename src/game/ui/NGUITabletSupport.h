#pragma once
#include <optional>

#include "engine/ui/UiAnchor.h"
#include "engine/ui/UiWidget.h"

/// A widget's layout on one type of screen.
struct SerializeUISprite {
    std::optional<UiAnchorEdge> left, right, bottom, top;
    int width = 100, height = 100;
    UiAspect aspect = UiAspect::Free;
    float aspectRatio = 0;
    static void Describe(Fields<SerializeUISprite>& fields);
};

/// Makes its widget smaller on tablets, and lays it out for the type of screen.
class NGUITabletSupport : public Component {
public:
    void Awake() override;
    static void Describe(Fields<NGUITabletSupport>& fields);

private:
    float scaleWithoutZ = 0.8f;
    bool OnlyScale = false;
    std::optional<SerializeUISprite> phone, tablet;  // either both or none
};

/// Stretches its widget over the whole screen, whatever its size when the widget appears.
class ApplyScreenSize : public Component {
public:
    void OnEnable() override;
};
