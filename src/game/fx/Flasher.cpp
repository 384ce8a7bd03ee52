#include "fx/Flasher.h"

#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/SpriteRenderer.h"
#include "objects/merge/DrawnObject.h"

void Flasher::FlashWhite(Ref<DrawnObject> object) {
    if (object) FlashWhite(object->m_root);
}
void Flasher::FlashWhite(Ref<Node> node) {
    std::optional<HSV> own = node ? HSV::ExtractFrom(node) : std::nullopt;
    if (own) Flash(node, {own->H, own->S, HSV::V_WHITE}, *own, k_FLASH_FAST);
}
void Flasher::NudgeHue(Ref<DrawnObject> object, bool alsoFlash) {
    if (object) NudgeHue(object->m_root, alsoFlash);
}
void Flasher::NudgeHue(Ref<Node> node, bool alsoFlash) {
    std::optional<HSV> own = node ? HSV::ExtractFrom(node) : std::nullopt;
    if (own) Flash(node, {own->H + 180, own->S, own->V + (alsoFlash ? 0.5f : 0)}, *own, k_FLASH_FAST);
}

void Flasher::Flash(Ref<Node> node, const HSV& start, const HSV& target, float seconds) {
    Shared<Material> material = HSV::HSV_Material();
    if (!node || !material || IsFlashing(node)) return;
    auto flash = node->AddComponent<Flasher>();
    flash->m_start = start;
    flash->m_end = target;
    flash->m_totalTargetDuration = seconds;
    flash->m_sharedHSVMaterial = material->Copy();
    start.ApplyTo(*flash->m_sharedHSVMaterial);
    flash->m_spriteRenderers = node->GetComponentsInChildren<SpriteRenderer>(true);
    if (flash->m_spriteRenderers.IsEmpty()) return;
    flash->m_originalSharedMaterial = flash->m_spriteRenderers.First()->SharedMaterial();
    for (const Ref<SpriteRenderer>& sprite : flash->m_spriteRenderers)
        sprite->SetSharedMaterial(flash->m_sharedHSVMaterial);
}

void Flasher::Update() {
    m_secondsElapsed += Time::Delta();
    if (m_secondsElapsed >= m_totalTargetDuration) {
        RestoreMaterials();  // at once, as the next flash may start in this frame
        return Destroy(Ref<Component>(this));
    }
    HSV::GetLerpSnapshot(m_start, m_end, m_secondsElapsed / m_totalTargetDuration)
        .ApplyTo(*m_sharedHSVMaterial);
}

void Flasher::EndOn(Ref<Node> node) {
    for (const Ref<Flasher>& flash : node->GetComponentsInChildren<Flasher>(true)) {
        flash->RestoreMaterials();
        Destroy(Ref<Component>(flash));
    }
}

void Flasher::OnDestroy() {
    RestoreMaterials();
}
/// Sprites that got another material in the meantime, because their land was healed, keep it.
void Flasher::RestoreMaterials() {
    for (const Ref<SpriteRenderer>& sprite : m_spriteRenderers)
        if (sprite && sprite->SharedMaterial() == m_sharedHSVMaterial)
            sprite->SetSharedMaterial(m_originalSharedMaterial);
}
