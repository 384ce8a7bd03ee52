#include "ui/TabletSupport.h"

#include "core/game/GameSettings.h"
#include "engine/core/Node.h"
#include "engine/ui/UiAnchor.h"
#include "engine/ui/UiSprite.h"
#include "popups/GuiManager.h"
#include "popups/ToastMgr.h"

namespace {
std::vector<UiAnchorEdge*> EdgesOf(const Ref<UiAnchor>& anchor) {
    std::vector<UiAnchorEdge*> edges;
    if (!anchor) return edges;
    for (auto* edge : {&anchor->left, &anchor->right, &anchor->bottom, &anchor->top})
        if (*edge) edges.push_back(&**edge);
    return edges;
}
}  // namespace

void TabletSupport::Describe(Fields<TabletSupport>& fields) {
    fields.Add<&TabletSupport::scaleWithoutZ>();
    fields.Add<&TabletSupport::mobileSprite>().Add<&TabletSupport::padSprite>();
}

void TabletSupport::Start() {
    for (const UiAnchorEdge* edge : EdgesOf(GetComponent<UiAnchor>())) m_offsets.push_back(edge->offset);
    Fit();
    if (Ref<ToastMgr> toasts = ToastMgr::Instance())
        toasts->DimensionsChanged.Add({this, &TabletSupport::Fit});
}

void TabletSupport::Fit() {
    float scale = GuiManager::Aspect4x3() && !GameSettings::S().BigPadUI ? scaleWithoutZ : 1;
    GetNode()->SetLocalScale({scale, scale, GetNode()->LocalScale().z});
    if (mobileSprite && padSprite) {
        mobileSprite->SetEnabled(!GuiManager::Aspect4x3());
        padSprite->SetEnabled(GuiManager::Aspect4x3());
    }
    size_t at = 0;
    for (UiAnchorEdge* edge : EdgesOf(GetComponent<UiAnchor>()))
        edge->offset = ToInt(float(m_offsets.at(at++)) * scale);
}
