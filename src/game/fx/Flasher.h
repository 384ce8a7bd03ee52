#pragma once
#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "fx/HSV.h"

class DrawnObject;
class SpriteRenderer;

/// Lights up an object for a moment. While one flash is running, no other starts.
class Flasher : public Component {
public:
    static constexpr float k_FLASH_FAST = 0.15f;  // seconds

    static void FlashWhite(Ref<Node> node);
    static void FlashWhite(Ref<DrawnObject> object);
    /// Shifts the hue to its opposite and back.
    static void NudgeHue(Ref<Node> node, bool alsoFlash);
    static void NudgeHue(Ref<DrawnObject> object, bool alsoFlash);
    static void Flash(Ref<Node> node, const HSV& start, const HSV& target, float seconds);
    /// Ends all flashes at and below the node at once, and restores the materials.
    static void EndOn(Ref<Node> node);
    static bool IsFlashing(Ref<Node> node) { return bool(node->GetComponent<Flasher>()); }

    void Update() override;
    void OnDestroy() override;

private:
    void RestoreMaterials();

    List<Ref<SpriteRenderer>> m_spriteRenderers;
    Shared<Material> m_originalSharedMaterial;  // of the first sprite; afterwards all get it
    Shared<Material> m_sharedHSVMaterial;
    HSV m_start, m_end;
    float m_totalTargetDuration = 0, m_secondsElapsed = 0;
};
