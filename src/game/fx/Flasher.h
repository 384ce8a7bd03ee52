#pragma once
#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "fx/HSV.h"

class DrawnObject;
class SpriteRenderer;

/// Lights an object up for a moment. While one flash runs, no other begins.
class Flasher : public Component {
public:
    static constexpr float k_FLASH_FAST = 0.15f;  // seconds

    static void FlashWhite(Ref<Node> node);
    static void FlashWhite(Ref<DrawnObject> object);
    /// To the opposite colour and back.
    static void NudgeHue(Ref<Node> node, bool alsoFlash);
    static void NudgeHue(Ref<DrawnObject> object, bool alsoFlash);
    static void Flash(Ref<Node> node, const HSV& start, const HSV& target, float seconds);
    /// All at and below the node, at once: they leave the materials that were there before.
    static void EndOn(Ref<Node> node);
    static bool IsFlashing(Ref<Node> node) { return bool(node->GetComponent<Flasher>()); }

    void Update() override;
    void OnDestroy() override;

private:
    void RestoreMaterials();

    List<Ref<SpriteRenderer>> m_spriteRenderers;
    Shared<Material> m_originalSharedMaterial;  // of the first; afterwards all have it
    Shared<Material> m_sharedHSVMaterial;
    HSV m_start, m_end;
    float m_totalTargetDuration = 0, m_secondsElapsed = 0;
};
