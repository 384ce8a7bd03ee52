#include "loot/views/LockedChestTestGraphicSwap.h"

#include "core/app/Faults.h"
#include "engine/drawing/SpriteRenderer.h"

void LockedChestTestGraphicSwap::Start() {
    Ref<Node> chest = GetNode()->Parent();
    originalArt = chest ? chest->GetComponent<SpriteRenderer>() : nullptr;
    newArt = GetComponent<SpriteRenderer>();
    if (!newArt)
        ReportFault(
            "Could not get new chest art! We need it set, as this is the new default as of 5/15/2018! "
            "chest: " +
            (chest ? chest->Name() : ""));
    Swap();
}
void LockedChestTestGraphicSwap::Update() {
    Swap();
    if (++m_updatedFrames == 2) SetEnabled(false);
}
void LockedChestTestGraphicSwap::Swap() {
    if (originalArt) originalArt->SetEnabled(false);
    if (newArt) newArt->SetEnabled(true);
}
