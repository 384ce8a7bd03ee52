#pragma once
#include <vector>

#include "engine/core/Component.h"

/// Makes a part at the edge of a tablet's screen smaller, unless the player wants it large. It stays as near
/// to its edges as its size asks for.
class TabletSupport : public Component {
public:
    void Start() override;
    static void Describe(Fields<TabletSupport>& fields);

private:
    void Fit();

    float scaleWithoutZ = 0.8f;
    std::vector<int> m_offsets;  // of its anchor's edges, at full size
};
