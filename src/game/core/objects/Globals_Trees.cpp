// Finding objects under a point, and measuring and changing everything drawn below a node.
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "engine/core/Scene.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/picking/Collider.h"
#include "fx/ShadowCompanion.h"
#include "objects/merge/DrawnObject.h"
#include "popups/GuiManager.h"

// ---- Finding ----

namespace {
Ref<Collider> ColliderAt(int screenX, int screenY, Vector2& world) {
    Ref<Camera> camera = Camera::Main();
    if (!camera) return nullptr;
    world = camera->ScreenToWorld({float(screenX), float(screenY), -camera->GetNode()->Position().z});
    return Picking::First(world);
}
}  // namespace

Ref<Node> Globals::GetGameObjectUnderScreenPoint(int screenX, int screenY) {
    Vector2 world;
    Ref<Collider> hit = ColliderAt(screenX, screenY, world);
    return hit ? hit->GetNode() : nullptr;
}

Ref<DrawnObject> Globals::GetObjectUnderScreenPoint(int screenX, int screenY) {
    Vector2 world;
    Ref<Collider> hit = ColliderAt(screenX, screenY, world);
    if (!hit) {
        Ref<Cell> cell = Game::InLevelOrHome() ? Board::Instance()->GetCell(world) : nullptr;
        return cell ? cell->m_occupant : nullptr;
    }
    Ref<DrawnObject> object = hit->GetNode()->GetComponent<DrawnObject>();
    if (object && DEBUG::S().PrintClickedObjects)
        GuiManager::Message("Object clicked: " + object->GetNode()->Name());
    if (!object || !object->m_root || !object->m_root->Parent()) return object;
    // An object attached to another one stands for that one.
    Ref<Node> top = object->m_root;
    while (top->Parent()) top = top->Parent();
    for (const Ref<DrawnObject>& carrier : top->GetComponentsInChildren<DrawnObject>())
        if (carrier->m_root && !carrier->m_root->Parent()) return carrier;
    return object;
}

List<Ref<DrawnObject>> Globals::GetObjectsUnderWorldPoint(Vector2 world) {
    List<Ref<DrawnObject>> objects;
    for (const Ref<Collider>& hit : Picking::All(world))
        if (auto object = hit->GetNode()->GetComponent<DrawnObject>()) objects.Add(object);
    return objects;
}

Ref<DrawnObject> Globals::GetNearestUnderWorldPoint(
    Vector2 world, const std::function<bool(const DrawnObject&)>& condition) {
    Ref<DrawnObject> nearest;
    for (const Ref<DrawnObject>& object : GetObjectsUnderWorldPoint(world))
        if (condition(*object) && (!nearest || object->Z() < nearest->Z())) nearest = object;
    return nearest;
}

Ref<Monster> Globals::GetRandomMonsterFromList(const List<Ref<DrawnObject>>& list) {
    List<Ref<Monster>> monsters;
    for (const Ref<DrawnObject>& object : list)
        if (Ref<Monster> monster = object->AsMonster()) monsters.Add(monster);
    return RandomElement(monsters);
}

// ---- Measuring ----

namespace {
template <class Parts>
Bounds Around(const Parts& parts) {
    Bounds whole = parts.First()->WorldBounds();
    for (const auto& part : parts.Items()) whole.Include(part->WorldBounds());
    return whole;
}
Bounds Nothing(const Ref<Node>& node) {
    ReportFault("Trying to get the bounds of something with no sprite or mesh renderers: " + node->Name());
    return {};
}
}  // namespace

Bounds Globals::GetTotalBounds(Ref<Node> node, bool useRenderer) {
    if (!node->IsActiveSelf()) return {{-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}};
    if (auto sprites = node->GetComponentsInChildren<SpriteRenderer>(); !sprites.IsEmpty())
        return Around(sprites);
    auto first = useRenderer ? node->GetComponentInChildren<Renderer>() : nullptr;
    return first ? first->WorldBounds() : Nothing(node);
}
Bounds Globals::GetTotalColliderBounds(Ref<Node> node) {
    auto colliders = node->GetComponentsInChildren<Collider>();
    return colliders.IsEmpty() ? Nothing(node) : Around(colliders);
}

void Globals::SetLocalScaleToXOnLargestSide(Ref<Node> node, float largestSideTargetSize, bool useRenderer) {
    Vector3 size;
    if (!useRenderer) {
        auto collider = node->GetComponentInChildren<Collider>();
        if (collider) size = collider->WorldBounds().Size();
    } else if (auto renderer = node->GetComponent<Renderer>()) {
        size = renderer->WorldBounds().Size();
    } else {
        size = GetTotalBounds(node, false).Size();
    }
    if (size.x == 0 || size.y == 0) return node->SetLocalScale({1, 1, 1});
    float factor = largestSideTargetSize / std::max(size.x, size.y);
    node->SetLocalScale(InfinityAndNaNCheck(Scaled(node->LocalScale(), {factor, factor, 1})));
}
float Globals::DistanceBetween(Ref<Node> a, Ref<Node> b) {
    return (Vector2(a->Position()) - Vector2(b->Position())).Length();
}

// ---- Changing ----

void Globals::SetVisibility(Ref<Node> node, VisibilityID visibility) {
    for (const auto& sprite : node->GetComponentsInChildren<SpriteRenderer>())
        sprite->SetEnabled(visibility == VisibilityID::Visible);
}

void Globals::SetSortingLayerOnAll(Ref<Node> root, std::string_view sortingLayerName,
                                   SortOrderTransferTypeID sortOrderRemapType, MaskInteraction mask) {
    auto sprites = root->GetComponentsInChildren<SpriteRenderer>(true);
    int lowest = 1;
    for (const auto& sprite : sprites.Items()) lowest = std::min(lowest, sprite->Order());
    for (const auto& sprite : sprites.Items()) {
        sprite->SetSortingLayer(sortingLayerName);
        sprite->SetMask(mask);
        if (sortOrderRemapType == SortOrderTransferTypeID::RemapTo1AsMinimum) {
            sprite->SetOrder(sprite->Order() + 1 - lowest);
        } else if (sortOrderRemapType == SortOrderTransferTypeID::CollapseToZ) {
            Ref<Node> node = sprite->GetNode();
            node->SetPosition(node->Position() + Vector3(0, 0, -0.5f * float(sprite->Order())));
            sprite->SetOrder(0);
        }
    }
    if (mask != MaskInteraction::None)
        for (const auto& particles : root->GetComponentsInChildren<ParticleSystem>(true))
            particles->SetMask(mask);
}

Shared<Material> Globals::SetMaterialOnAll(Ref<Node> root, Shared<Material> material) {
    Shared<Material> before;
    for (const auto& sprite : root->GetComponentsInChildren<SpriteRenderer>(true)) {
        if (!before) before = sprite->SharedMaterial();
        sprite->SetSharedMaterial(material);
    }
    return before;
}
void Globals::RemoveAllParticleSystemsFrom(Ref<Node> root) {
    for (const auto& particles : root->GetComponentsInChildren<ParticleSystem>(true))
        Destroy(particles->GetNode());
}
void Globals::RemoveShadows(Ref<DrawnObject> object) {
    for (const auto& shadow : object->m_root->GetComponentsInChildren<ShadowCompanion>(true))
        shadow->TurnOffShadow();
}
