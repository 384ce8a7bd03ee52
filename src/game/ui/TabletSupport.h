#pragma once
#include <vector>

#include "engine/core/Component.h"

class UiSprite;

/// Makes a part at the edge of the screen smaller on tablets, unless the player wants it large. It stays as
/// close to its edges as its size allows. If there are two pictures, one is for tablets.
class TabletSupport : public Component {
public:
    void Start() override;
    static void Describe(Fields<TabletSupport>& fields);

private:
    void Fit();

    float scaleWithoutZ = 0.8f;
    Ref<UiSprite> mobileSprite, padSprite;
    std::vector<int> m_offsets;  // for its anchor's edges, at full size
};
