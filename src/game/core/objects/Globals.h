#pragma once
#include <functional>

#include "engine/core/Callback.h"
#include "engine/core/Ptr.h"
#include "engine/core/Task.h"
#include "engine/drawing/Material.h"
#include "foundation/GlobalHelpers.h"
#include "foundation/Ranges.h"
#include "foundation/Singleton.h"

class DrawnObject;
class LootTable;
class MatchObjectDefinition;
class MetaCell;
class Monster;
class UiWidget;
enum class MaskInteraction : int;

ENUM(ObjectPlacementMoveTypeID, Swoop, Jump)
ENUM(VisibilityID, Visible, Invisible)
/// What happens to the draw order of sprites that move to another layer.
ENUM(SortOrderTransferTypeID, LeaveAlone, RemapTo1AsMinimum, CollapseToZ)

/// Helpers for the whole game. They also work without an instance in the scene.
class Globals : public Singleton<Globals>, public GlobalHelpers {
public:
    // Living tiles that must be free before new work begins, so that the board doesn't fill up.
    static constexpr int k_minFreeLivingTiles = 2, k_minFreeLivingTilesToInitiateHarvests = 3,
                         k_minFreeLivingTilesForBeingToCreateObjects = 5;
    static constexpr float k_chanceOfTier2HomeEggProxyChest = 0.2f;
    /// Stands for an egg of the current level in tables; the second is used if that level has none.
    static constexpr const char* k_LEVEL_EGG = "LEVEL_EGG";
    static constexpr const char* k_DEFAULT_EGG = "Dragon_Crimson_0";
    static constexpr float k_interfaceUnitsPerWorldUnit = 240;
    static constexpr const char* k_defaultDialogTextColorRed = "[63020B]";
    /// No object can really be farther away.
    static constexpr RangeF k_CRAZY_FLOAT_POSITION_CHECK_RANGE{-9999, 9999};

    /// Paints locked things as black shapes.
    static Shared<Material> HSV_BLACK_Material() { return Material::Find("Resource_Material_HSV_0-0-0"); }
    static float k_minDragonPowerMultiplierToDropT2ProxyChest();

    /// Runs at each change of scene. Keeps what the last three scenes used, for faster loading.
    static void GarbageCollect();

    // ---- Making nodes from templates; none (reported) if one is missing ----
    static Ref<Node> CreateFromPrefab(std::string_view prefabName);
    static Ref<Node> CreateFromPrefabAt(std::string_view prefabName, Vector3 position);
    static Ref<Node> CreateNewRoot();
    /// In the middle of the parent, right in front of the widget.
    static Ref<Node> CreateParticlesOverUI(std::string_view particlesPrefabName, Ref<UiWidget> widget,
                                           Ref<Node> parent);
    /// In front of the whole interface; they follow the widget, and outlive it.
    static Ref<Node> CreateUIParticles(std::string_view particlePrefabName, Ref<Node> part);
    /// None for an empty name.
    static Ptr<LootTable> TryGetLoot(const std::string& lootName);

    // ---- Placing objects ----
    /// Moves it to the nearest free place. If there is none, it stays, or becomes a loot orb there. Loot orbs
    /// keep apart.
    static void MoveDropToFreeMetaCell(Ref<DrawnObject> object, ObjectPlacementMoveTypeID moveType,
                                       bool allowStickyCells, bool autoOrb);
    static void SwoopDropToFreeMetaCell(Ref<DrawnObject> object) {
        MoveDropToFreeMetaCell(object, ObjectPlacementMoveTypeID::Swoop, true, false);
    }
    static void JumpDropToFreeMetaCell(Ref<DrawnObject> object) {
        MoveDropToFreeMetaCell(object, ObjectPlacementMoveTypeID::Jump, true, false);
    }
    /// On a full board, puts the object into a loot orb. Returns what was placed.
    static Ref<DrawnObject> MoveDropToFreeMetaCell_OrShoveIntoOrb(Ref<DrawnObject> object,
                                                                  bool wasObjectCreatedThisFrame,
                                                                  ObjectPlacementMoveTypeID moveType);
    static Ref<DrawnObject> SwoopDropToFreeMetaCell_OrShoveIntoOrb(Ref<DrawnObject> object,
                                                                   bool wasObjectCreatedThisFrame) {
        return MoveDropToFreeMetaCell_OrShoveIntoOrb(object, wasObjectCreatedThisFrame,
                                                     ObjectPlacementMoveTypeID::Swoop);
    }
    struct JumpOptions {
        std::string particlesPrefab;
        bool parentParticles = false, shakeCameraVerticalImpact = false;
    };
    /// A loot orb lands in view, next to those already there.
    static Ref<DrawnObject> JumpDropToFreeMetaCell_OrShoveIntoOrb(Ref<DrawnObject> object,
                                                                  bool wasObjectCreatedThisFrame,
                                                                  const JumpOptions& options);
    static void MoveDropToPosition(Ref<DrawnObject> object, ObjectPlacementMoveTypeID moveType,
                                   Vector2 place);
    static void MoveDropToTargetPosition(Ref<DrawnObject> object, Vector2 place) {
        MoveDropToPosition(object, ObjectPlacementMoveTypeID::Swoop, place);
    }
    static void SwoopDropToMetaCell(Ref<DrawnObject> object, const MetaCell& target,
                                    Vector2 startingPosition);
    static Ref<DrawnObject> CreateOrbFromObject(Ref<DrawnObject> object);
    /// Puts on the board what did not fit into the wallet.
    static void HandleCurrencyRemainderCreation(Vector2 startLocation, const std::string& remainderPrefab,
                                                float remainder);

    // ---- Finding objects ----
    static Ref<DrawnObject> GetObjectUnderScreenPoint(int screenX, int screenY);
    static Ref<Node> GetGameObjectUnderScreenPoint(int screenX, int screenY);
    static List<Ref<DrawnObject>> GetObjectsUnderWorldPoint(Vector2 world);
    /// Only considers objects for which the condition holds.
    static Ref<DrawnObject> GetNearestUnderWorldPoint(
        Vector2 world, const std::function<bool(const DrawnObject&)>& condition);
    /// A random one of the dragons among them, if there are any.
    static Ref<Monster> GetRandomMonsterFromList(const List<Ref<DrawnObject>>& list);

    // ---- Measuring and changing whole trees ----
    /// The bounds of everything drawn below an active node.
    static Bounds GetTotalBounds(Ref<Node> node, bool useRenderer);
    static Bounds GetTotalColliderBounds(Ref<Node> node);
    static void SetLocalScaleToXOnLargestSide(Ref<Node> node, float largestSideTargetSize, bool useRenderer);
    static void SetVisibility(Ref<Node> node, VisibilityID visibility);
    static void SetSortingLayerOnAll(Ref<Node> root, std::string_view sortingLayerName,
                                     SortOrderTransferTypeID sortOrderRemapType, MaskInteraction mask);
    /// Returns the first sprite's material, so that it can be restored.
    static Shared<Material> SetMaterialOnAll(Ref<Node> root, Shared<Material> material);
    static void RemoveAllParticleSystemsFrom(Ref<Node> root);
    static void RemoveShadows(Ref<DrawnObject> object);
    static float DistanceBetween(Ref<Node> a, Ref<Node> b);

    // ---- Guarding positions against broken values; both report ----
    static Vector3 InfinityAndNaNCheck(Vector3 vector);
    static Vector2 InfinityAndNaNCheck(Vector2 vector) { return InfinityAndNaNCheck(Vector3(vector)); }
    /// Moves positions off the board back inside.
    static Vector3 WideLevelBoundsCheck(Ptr<MatchObjectDefinition> definition, Vector3 vector);

    // ---- Effects that take time ----
    static void PlayFireworks(int amount);
    static void PlayFireworksAt(int amount, Vector2 worldPosition);
    /// Shows what a merge added to the camp's dragon power, once its results have settled.
    static void Specific_ThrowDragonPowerFloatingText(Ref<DrawnObject> owner, int delta);
    static void WaitThenDo(float seconds, Callback<void()> action, bool abortIfSceneChanges);
    /// Removes the object, and lets its picture fly to another one.
    static void Convert2IconFly2Target(Ref<DrawnObject> drawn, Ref<DrawnObject> target, float time,
                                       bool instakillOverride);

private:
    static Task<> Fireworks(int amount, Vector2 worldPosition);
    static Task<> ThrowDragonPower(Ref<DrawnObject> owner, int delta);
    static Task<> DoLater(float seconds, Callback<void()> action, bool abortIfSceneChanges);
};
