#pragma once
#include <vector>

#include "engine/core/Component.h"

class UiSprite;

/// Makes a part at the edge of a tablet's screen smaller, unless the player wants it large. It stays as near
/// to its edges as its size asks for. With two pictures, one is for tablets.
class TabletSupport : public Component {
public:
    void Start() override;
    static void Describe(Fields<TabletSupport>& fields);

private:
    void Fit();

    float scaleWithoutZ = 0.8f;
    Ref<UiSprite> mobileSprite, padSprite;
    std::vector<int> m_offsets;  // of its anchor's edges, at full size
};
