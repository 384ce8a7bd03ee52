#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"

class DrawnObject;
class SpriteRenderer;

/// After a merge, a glass case may appear beside the result, with another one like it inside, for gems and
/// for a limited time. Once bought, the glass is cracked, and a tap releases the thing.
struct ZoProgressionDupeController {
    /// May place a case for something that was just made.
    static void CreateCase(Ref<DrawnObject> newObject);
    /// Call it when the case's contents have been paid for.
    static void Purchased(Ref<DrawnObject> glassCase);
    static void Register();

    /// The id of its timer, and of the shop's notes about it.
    static std::string GetDupeId(const DrawnObject& glassCase);
    /// The object inside, or an empty text.
    static std::string GetLoot(const DrawnObject& glassCase);
};

/// A case's glass, and the picture behind it.
class ProgressionDupe : public Component {
public:
    void ShowInside(const std::string& prefabName);
    /// The glass bursts, and the thing replaces the case.
    Task<> AwardDupe();
    static void Describe(Fields<ProgressionDupe>& fields);

private:
    Ref<SpriteRenderer> glass, cracks, inside;
    Ref<Node> explosionParent;
    bool m_isOpening = false;
};
