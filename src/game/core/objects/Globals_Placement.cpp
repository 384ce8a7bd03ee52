// Placing objects on the board, and keeping them on it.
#include <fmt/format.h>
#include <cmath>

#include "assets/TemplateNames.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/ui/UiWidget.h"
#include "fx/motion/Tween.h"
#include "level/Level.h"
#include "loot/LootOrb.h"
#include "loot/LootTable.h"
#include "objects/PrefabDB.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/GuiManager.h"
#include "ui/Component_FollowUITarget.h"

using Move = ObjectPlacementMoveTypeID;

// ---- Templates ----

Ref<Node> Globals::CreateFromPrefab(std::string_view prefabName) {
    Ptr<Template> prefab = PrefabDB::GetPrefab(prefabName);
    Ref<Node> node = prefab ? prefab->Create() : nullptr;
    if (!node)
        ReportFault(
            "Trying to create from a prefab that is null! Oh Noes! (Yes, you are passing in NULL to a "
            "Globals::Create call)");
    return node;
}
Ref<Node> Globals::CreateFromPrefabAt(std::string_view prefabName, Vector3 position) {
    Ref<Node> node = CreateFromPrefab(prefabName);
    if (node) node->SetPosition(position);
    return node;
}
Ref<Node> Globals::CreateNewRoot() {
    return CreateFromPrefab(TemplateNames::kPrefabName_Root);
}

namespace {
constexpr int k_queueAboveInterface = 1'000'000;

/// Keeps the size on the screen that it has on the board at the usual zoom.
void MoveToInterface(Ref<Node> effect, Ref<Node> part, Ref<Node> parent) {
    effect->SetParent(parent, false);
    effect->SetLocalScale(effect->LocalScale() * Globals::k_interfaceUnitsPerWorldUnit);
    effect->SetLayerInTree(part->Layer());
    float growth = Globals::k_interfaceUnitsPerWorldUnit * (parent ? parent->WorldScale().y : 1);
    for (const Ref<ParticleSystem>& particles : effect->GetComponentsInChildren<ParticleSystem>(true)) {
        particles->scalesWithNode = true;
        if (particles->inWorld) particles->gravity *= growth;
    }
}
}  // namespace

Ref<Node> Globals::CreateParticlesOverUI(std::string_view particlesPrefabName, Ref<UiWidget> widget,
                                         Ref<Node> parent) {
    Ref<Node> effect = CreateFromPrefab(particlesPrefabName);
    if (!effect) return nullptr;
    MoveToInterface(effect, widget->GetNode(), parent);
    effect->SetLocalPosition({});
    effect->AddComponent<UiTied>()->Tie(widget);
    return effect;
}

Ref<Node> Globals::CreateUIParticles(std::string_view particlePrefabName, Ref<Node> part) {
    Ref<Node> effect = CreateFromPrefab(particlePrefabName);
    if (!effect) return nullptr;
    MoveToInterface(effect, part, GuiManager::UIRoot());
    effect->SetPosition(part->Position());
    for (const Ref<Renderer>& renderer : effect->GetComponentsInChildren<Renderer>(true))
        renderer->SetQueue(k_queueAboveInterface);
    effect->AddComponent<Component_FollowUITarget>()->Init(part);
    return effect;
}

Ptr<LootTable> Globals::TryGetLoot(const std::string& lootName) {
    return lootName.empty() ? nullptr : LootTable::GetLoot_CreateIfNecessary(lootName);
}

// ---- Free places ----

void Globals::MoveDropToPosition(Ref<DrawnObject> object, Move moveType, Vector2 place) {
    if (moveType == Move::Jump)
        object->SetRootPosition(place);
    else
        object->SwoopOffGridTo(place, false, false);
}

void Globals::MoveDropToFreeMetaCell(Ref<DrawnObject> object, Move moveType, bool allowStickyCells,
                                     bool autoOrb) {
    const MatchObjectDefinition& kind = *object->Definition;
    if (kind.KeepAtBirthPoint) return;
    Ref<Board> board = Board::Instance();
    Vector2 from = object->Position2D();
    if (!object->RequiresCellPlacement()) {
        Vector2 place =
            board->GetEmptyWorldPointNear(from, -1, CellProximitySearchTypeID::PreferCloser, false);
        // Bubbles leave the cells under them free, so the next one would land in front.
        if (object->HasCategory(CategoryID::LootOrbs)) place = Level::PlaceForOrb(object, place);
        return MoveDropToPosition(object, moveType, place);
    }
    MetaCell place = board->GetMetaCellNear({.width = kind.WidthInTiles,
                                             .height = kind.HeightInTiles,
                                             .anchor = from,
                                             .allowSticky = allowStickyCells});
    if (place) {
        object->OccupyMetaCell(place);
        if (moveType == Move::Jump)
            object->SetRootPosition(place.Center);
        else
            object->TrySwitchToSwooping();
    } else if (autoOrb) {
        CreateOrbFromObject(object);
    } else {
        ReportFault(
            "Globals::SwoopDropToFreeCell failed to find a free cell, but Board.BoardTooFull returned false "
            "and thus said there were some : (.");
    }
}

Ref<DrawnObject> Globals::MoveDropToFreeMetaCell_OrShoveIntoOrb(Ref<DrawnObject> object,
                                                                bool wasObjectCreatedThisFrame,
                                                                Move moveType) {
    if (!Board::Instance()->BoardTooFullFor(object->Definition)) {
        MoveDropToFreeMetaCell(object, moveType, true, false);
        return object;
    }
    if (wasObjectCreatedThisFrame) object->MainInitialization();
    Ref<DrawnObject> orb = LootOrb::CreateFromInstance(object);
    MoveDropToFreeMetaCell(orb, moveType, true, false);
    if (wasObjectCreatedThisFrame)
        object->DestroyDrawnObject_Immediate(DeathReasonID::ToBubble);
    else
        object->DestroyDrawnObject(DeathReasonID::ToBubble);
    return orb;
}

Ref<DrawnObject> Globals::JumpDropToFreeMetaCell_OrShoveIntoOrb(Ref<DrawnObject> object,
                                                                bool wasObjectCreatedThisFrame,
                                                                const JumpOptions& options) {
    Ref<DrawnObject> placed =
        MoveDropToFreeMetaCell_OrShoveIntoOrb(object, wasObjectCreatedThisFrame, Move::Jump);
    if (placed != object) {
        Level::SwoopOrbIntoView(placed);  // a bought vault was made at the origin, in the sea
        placed->SetRootPosition(placed->m_offGridSwoopTarget);
    }
    if (!options.particlesPrefab.empty()) {
        Vector3 place = placed->GetNode()->Position();
        Ref<Node> particles = CreateFromPrefabAt(options.particlesPrefab, {place.x, place.y, place.z - 0.5f});
        if (particles && options.parentParticles) particles->SetParent(placed->GetNode()->Parent());
    }
    if (options.shakeCameraVerticalImpact) Tween::ShakeCamera_VerticalImpact();
    return placed;
}

void Globals::SwoopDropToMetaCell(Ref<DrawnObject> object, const MetaCell& target, Vector2 startingPosition) {
    if (object->Definition->KeepAtBirthPoint) return;
    object->SetRootPosition(startingPosition);
    if (!object->RequiresCellPlacement()) return object->SwoopOffGridTo(target.Center, false, false);
    object->OccupyMetaCell(target);
    object->TrySwitchToSwooping();
}

Ref<DrawnObject> Globals::CreateOrbFromObject(Ref<DrawnObject> object) {
    Ref<DrawnObject> orb;
    if (object->m_initialized) {
        orb = LootOrb::CreateFromInstance(object);
    } else {
        orb = LootOrb::Create(object->Definition->PrefabName, CreateReason::Default);
        orb->SetRootPosition(object->DrawnCenter());
    }
    object->DestroyDrawnObject(DeathReasonID::ToBubble);
    return orb;
}

void Globals::HandleCurrencyRemainderCreation(Vector2 startLocation, const std::string& remainderPrefab,
                                              float remainder) {
    auto carries = [&](const Ref<DrawnObject>& object) {
        if (object->Definition->PrefabName != remainderPrefab) return false;
        object->SetStrength(remainder);
        object->SetLabel(fmt::format("x{}", remainder));
        return true;
    };
    if (Board::Instance()->BoardTooFullFor(remainderPrefab)) {
        Ref<DrawnObject> object = DrawnObject::Create(remainderPrefab, CreateReason::Default);
        if (!object) return;
        object->SetRootPosition(startLocation);
        carries(object);
        object->IsOnlyARecord = true;
        object->MainInitialization();
        Ref<DrawnObject> orb = LootOrb::CreateFromInstance(object);
        object->DestroyDrawnObject_Immediate(DeathReasonID::None);
        return SwoopDropToFreeMetaCell(orb);
    }
    Ref<DrawnObject> object =
        DrawnObject::CreateAtPointAndSwoopToFreeCell(remainderPrefab, startLocation, CreateReason::Default);
    if (!object) return ReportFault("Tried to create: " + remainderPrefab + " but got null back.");
    if (carries(object)) return;
    if (object->HasCategory(CategoryID::LootOrbs))
        ReportFault(
            remainderPrefab +
            " Currency collection had a remainder, but when creating a remainder object, got a loot orb when "
            "we already checked for not having enough room, and tried to skip this case from happening.");
    else
        ReportFault(
            remainderPrefab +
            " collection had a remainder, but when creating a remainder object, got an unexpected type: " +
            object->Definition->PrefabName);
    object->DestroyDrawnObject_Immediate(DeathReasonID::Error);
}

// ---- Broken positions ----

namespace {
std::string TextOf(Vector3 v) {
    return fmt::format("({:.1f}, {:.1f}, {:.1f})", v.x, v.y, v.z);
}
}  // namespace

Vector3 Globals::InfinityAndNaNCheck(Vector3 vector) {
    if (std::isfinite(vector.x) && std::isfinite(vector.y) && std::isfinite(vector.z)) return vector;
    ReportFault("Found vector with NaN or Infinity:" + TextOf(vector));
    auto sound = [](float value) { return std::isfinite(value) ? value : 0; };
    return {sound(vector.x), sound(vector.y), sound(vector.z)};
}

Vector3 Globals::WideLevelBoundsCheck(Ptr<MatchObjectDefinition> definition, Vector3 vector) {
    if (!Game::InLevelOrHome()) return vector;
    constexpr RangeF sane = k_CRAZY_FLOAT_POSITION_CHECK_RANGE;
    bool isFree = definition->CanDropFarOutOfBounds;
    bool isFine = isFree ? sane.Contains(vector.x) && sane.Contains(vector.y) && sane.Contains(vector.z)
                         : Board::Instance()->InWideBounds_WorldSpace(vector);
    if (isFine) return vector;
    ReportFault((isFree ? "Fixing a position that seems crazy for "
                        : "Fixing a position that isout of level bounds for ") +
                definition->PrefabName + " with position: " + TextOf(vector));
    return {Board::Instance()->GetRandomPointOnInternalGridJoint(), 0};
}
