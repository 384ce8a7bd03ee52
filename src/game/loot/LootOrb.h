#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "objects/merge/Rarity.h"

class DrawnObject;
class LootBundle;
class LootTable;
class SpriteRenderer;
class TextMesh;
enum class CreateReason : int;
struct SaveData_DrawnObject;

/// A bubble on the board that keeps loot for which there was no room, or several things at once. A tap lets
/// them out. It shows the rarest of them, its own colour says how rare that is, and a number how many there
/// are.
class LootOrb : public Component {
public:
    static constexpr int LevelEventMaxOrbCount = 100;
    static constexpr float k_lootCycleScalePunch = 0.1f;

    // ---- Making one. The caller places it ----
    /// Takes all that the bundle holds.
    static Ref<DrawnObject> Create(LootBundle& loot, CreateReason reason);
    static Ref<DrawnObject> Create(const List<SaveData_DrawnObject>& objects, CreateReason reason);
    static Ref<DrawnObject> Create(const List<std::string>& prefabNames, CreateReason reason);
    static Ref<DrawnObject> Create(const std::string& prefabName, CreateReason reason) {
        return Create(List<std::string>{prefabName}, reason);
    }
    static Ref<DrawnObject> Create(LootTable& table, int rolls);
    /// Keeps the object's state and place. The caller removes the object.
    static Ref<DrawnObject> CreateFromInstance(Ref<DrawnObject> existing);
    /// For a saved object that can't go back to its place; the bubble is there instead.
    static Ref<DrawnObject> CreateFromRecord(const SaveData_DrawnObject& record);

    // ---- Adding to one ----
    static void AddTreasure(Ref<DrawnObject> orb, const std::string& prefabName);
    static void AddTreasure(Ref<DrawnObject> orb, const SaveData_DrawnObject& object);
    static void AddAllTreasures(Ref<DrawnObject> orb, const LootBundle& loot);

    void Awake() override;
    void Start() override;
    void OnDestroy() override;
    void ResetTreasureSprite();
    void RefreshOrbSprite();
    void updateNumber();
    RarityID FeaturedRarity() const { return Rarity; }
    static void Describe(Fields<LootOrb>& fields);

private:
    void ShowFeatured(const std::string& prefabName);
    void FillWithDefaultLoot(LootBundle& loot) const;

    Ref<TextMesh> textNumber;
    Ref<SpriteRenderer> treasureRenderer, bodyRenderer;
    Ref<DrawnObject> m_drawnObject;
    Vector3 m_originalPositionOfInnerSprite;
    int m_lootSpriteIndex = 0;
    RarityID Rarity = RarityID::Common;
};
