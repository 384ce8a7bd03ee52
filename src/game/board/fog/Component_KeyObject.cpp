#include "board/fog/Component_KeyObject.h"

#include "board/fog/Component_KeyIndicator.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Scene.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/picking/Collider.h"
#include "objects/merge/DrawnObject.h"

namespace {
constexpr float k_indicatorHeight = 0.4f;  // above the shape
}  // namespace

void Component_KeyObject::ShowAsShape(Ref<Node> key) {
    constexpr Color shadow{0, 0, 0, 0.5f};
    if (auto sprite = key->GetComponent<SpriteRenderer>()) sprite->SetColor(shadow);
    for (const Ref<Node>& child : key->Children())
        if (auto sprite = child->GetComponent<SpriteRenderer>()) sprite->SetColor(shadow);
}

void Component_KeyObject::Awake() {
    ShowAsShape(GetNode());
    CreateIndicator();
    // Lets touches through to the cell below.
    for (const Ref<Collider>& collider : GetComponentsInChildren<Collider>(true))
        Destroy(Ref<Component>(collider));
}

void Component_KeyObject::CreateIndicator() {
    Quaternion rotation = GetNode()->LocalRotation();
    GetNode()->SetLocalRotation({});  // if tilted, the shape would sit higher
    if (Ref<DrawnObject> sign = DrawnObject::Create("Key_Cloud_Dungeon", CreateReason::Key_Cloud_Dungeon)) {
        float top = Globals::GetTotalBounds(GetNode(), true).max.y;
        sign->SetRootPosition({GetNode()->Position().x, top + k_indicatorHeight});
        keyIndicator = sign->GetComponent<Component_KeyIndicator>();
        if (keyIndicator) keyIndicator->key = GetComponent<DrawnObject>()->Definition;
    }
    GetNode()->SetLocalRotation(rotation);
}

void Component_KeyObject::OnDestroy() {
    if (!keyIndicator || Game::S().IsChangingScenes) return;
    if (auto sign = keyIndicator->GetComponent<DrawnObject>())
        sign->DestroyDrawnObject(DeathReasonID::PurposeFulfilled);
}

void Component_KeyObject::MakeDead() {
    if (keyIndicator) keyIndicator->MakeDead();
}
void Component_KeyObject::MakeAlive() {
    if (keyIndicator) keyIndicator->MakeAlive();
}
void Component_KeyObject::ValidUnlockPending() {
    if (keyIndicator) keyIndicator->ValidUnlockPending();
}
void Component_KeyObject::ValidUnlockPending_Ended() {
    if (keyIndicator) keyIndicator->ValidUnlockPending_Ended();
}
