#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"

class DrawnObject;
class SpriteRenderer;

/// After a merge a glass case may stand beside what came of it, with another one in it, for gems and for a
/// while. Bought, the glass has cracks, and a tap lets the thing out.
struct ZoProgressionDupeController {
    /// Perhaps places a case for something that was just made.
    static void CreateCase(Ref<DrawnObject> newObject);
    /// The player has paid for what is in the case.
    static void Purchased(Ref<DrawnObject> glassCase);
    static void Register();

    /// The timer of its offer, and what the shop remembers of it.
    static std::string GetDupeId(const DrawnObject& glassCase);
    /// The object inside; empty without one.
    static std::string GetLoot(const DrawnObject& glassCase);
};

/// A case's glass, and what is seen through it.
class ProgressionDupe : public Component {
public:
    void ShowInside(const std::string& prefabName);
    /// The glass bursts, and the thing stands in the place of the case.
    Task<> AwardDupe();
    static void Describe(Fields<ProgressionDupe>& fields);

private:
    Ref<SpriteRenderer> glass, cracks, inside;
    Ref<Node> explosionParent;
    bool m_isOpening = false;
};
