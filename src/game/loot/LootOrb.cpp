#include "loot/LootOrb.h"

#include <algorithm>

#include "assets/TemplateNames.h"
#include "core/app/GlobalDefine.h"
#include "core/game/GameSettings.h"
#include "core/objects/Globals.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/TextMesh.h"
#include "engine/picking/Collider.h"
#include "fx/motion/Tween.h"
#include "loot/LootBundle.h"
#include "loot/LootTable.h"
#include "objects/PrefabDB.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "sound/AudioManager.h"

namespace {
Ref<DrawnObject> CreateEmpty(CreateReason reason) {
    Ref<DrawnObject> orb = DrawnObject::Create(TemplateNames::kPrefabName_LootOrb1, reason);
    if (orb) orb->MakeImmuneToDeathOnCreation = true;
    return orb;
}
void RefreshSellValue(Ref<DrawnObject> orb) {
    if (orb->HasCustomLoot()) orb->SetDynamicSellValue(orb->m_customLootBundle->GetSellValueOfLoot());
}
}  // namespace

// ---- Making and filling ----

Ref<DrawnObject> LootOrb::Create(LootBundle& loot, CreateReason reason) {
    Ref<DrawnObject> orb = CreateEmpty(reason);
    if (!orb || !loot.HasLoot()) return orb;
    AddAllTreasures(orb, loot);
    loot.Clear();
    return orb;
}
Ref<DrawnObject> LootOrb::Create(const List<SaveData_DrawnObject>& objects, CreateReason reason) {
    Ref<DrawnObject> orb = CreateEmpty(reason);
    if (orb)
        for (const SaveData_DrawnObject& object : objects) AddTreasure(orb, object);
    return orb;
}
Ref<DrawnObject> LootOrb::Create(const List<std::string>& prefabNames, CreateReason reason) {
    Ref<DrawnObject> orb = CreateEmpty(reason);
    if (orb)
        for (const std::string& name : prefabNames) AddTreasure(orb, name);
    return orb;
}
Ref<DrawnObject> LootOrb::Create(LootTable& table, int rolls) {
    LootBundle loot;
    loot.AddLoot(table, rolls);
    return Create(loot, CreateReason::TapItemDropUseOrb);
}
Ref<DrawnObject> LootOrb::CreateFromInstance(Ref<DrawnObject> existing) {
    Ref<DrawnObject> orb = CreateEmpty(CreateReason::Default);
    if (!orb) return nullptr;
    AddTreasure(orb, existing->GetSaveDataObject());
    orb->SetRootPosition(existing->Position2D());
    Globals::CreateFromPrefabAt("ParticleRoot_OpenChest1", orb->GetNode()->Position());
    AudioManager::PlayAt("SFX_OpenLootOrb", orb->GetNode());
    return orb;
}
Ref<DrawnObject> LootOrb::CreateFromRecord(const SaveData_DrawnObject& record) {
    Ref<DrawnObject> orb = Create(List<SaveData_DrawnObject>{record}, CreateReason::Default);
    if (orb) orb->SetRootPosition(Globals::WideLevelBoundsCheck(orb->Definition, record.m_position));
    return orb;
}

void LootOrb::AddTreasure(Ref<DrawnObject> orb, const std::string& prefabName) {
    orb->CustomLootBundle()->AddLoot(prefabName);
    RefreshSellValue(orb);
}
void LootOrb::AddTreasure(Ref<DrawnObject> orb, const SaveData_DrawnObject& object) {
    orb->CustomLootBundle()->AddLoot(object);
    RefreshSellValue(orb);
}
void LootOrb::AddAllTreasures(Ref<DrawnObject> orb, const LootBundle& loot) {
    orb->CustomLootBundle()->AddLoot(loot);
    RefreshSellValue(orb);
}

// ---- What it shows ----

void LootOrb::Describe(Fields<LootOrb>& fields) {
    fields.Add<&LootOrb::textNumber>().Add<&LootOrb::treasureRenderer>().Add<&LootOrb::bodyRenderer>();
}

void LootOrb::Awake() {
    m_drawnObject = GetComponent<DrawnObject>();
    if (m_drawnObject) m_drawnObject->MakeImmuneToDeathOnCreation = true;
    if (!treasureRenderer) return;
    m_originalPositionOfInnerSprite = treasureRenderer->GetNode()->LocalPosition();
    treasureRenderer->SetSharedMaterial(Material::Find(GlobalDefine::Get().MatchObjectMaterial));
}

void LootOrb::Start() {
    if (!m_drawnObject) return;
    LootBundle& loot = *m_drawnObject->CustomLootBundle();
    if (!loot.HasLoot() && !m_drawnObject->IsIcon) FillWithDefaultLoot(loot);
    ResetTreasureSprite();
    loot.OnChanged.Add({this, &LootOrb::ResetTreasureSprite});
}
void LootOrb::OnDestroy() {
    if (m_drawnObject && m_drawnObject->m_customLootBundle)
        m_drawnObject->m_customLootBundle->OnChanged.Remove({this, &LootOrb::ResetTreasureSprite});
}
void LootOrb::FillWithDefaultLoot(LootBundle& loot) const {
    if (!m_drawnObject->Definition) return;
    const auto& taps = m_drawnObject->Definition->TapBehavior;
    if (taps && !taps->CreateOnTap.empty())
        loot.AddLoot(*LootTable::GetLoot_CreateIfNecessary(taps->CreateOnTap),
                     taps->CreationCount_Range.Random());
}

void LootOrb::ResetTreasureSprite() {
    const LootBundle& loot = *m_drawnObject->CustomLootBundle();
    if (!loot.HasLoot()) return;
    LootBundle::Best best = loot.QueryHighestLvPrefabIndex();
    Rarity = best.rarity;
    m_lootSpriteIndex = best.index;
    ShowFeatured(loot.GetPrefabNameAtIndex(m_lootSpriteIndex));
    RefreshSellValue(m_drawnObject);
    RefreshOrbSprite();
    updateNumber();
}

/// Fits the picture into the bubble, centred where the template has it.
void LootOrb::ShowFeatured(const std::string& prefabName) {
    Ptr<Sprite> sprite = PrefabDB::GetSpriteFromSpriteReference(prefabName);
    if (!treasureRenderer || !sprite) return;
    treasureRenderer->SetSprite(sprite);
    Bounds drawn = treasureRenderer->LocalBounds();
    Vector3 size = drawn.Size();
    auto collider = GetComponent<BoxCollider>();
    float largest = std::max(size.x, size.y);
    if (largest <= 0 || !collider) return;
    float scale = collider->Size().x / largest;
    Ref<Node> inner = treasureRenderer->GetNode();
    inner->SetLocalScale({scale, scale, 1});
    Vector3 place = m_originalPositionOfInnerSprite - drawn.Center() * scale;
    inner->SetLocalPosition({place.x, place.y, 0.01f});
    Tween::PunchScale(inner, "LootOrbTreasureCycle", 1, k_lootCycleScalePunch);
}

/// There are bodies for the six ordinary rarities; rarer things get the rarest.
void LootOrb::RefreshOrbSprite() {
    if (!bodyRenderer) return;
    int last = int(std::size(TemplateNames::kPrefabNames_LootOrbs)) - 1;
    int body = GameSettings::S().ShowOrbColor ? std::clamp(int(Rarity) - 1, 0, last) : 0;
    if (auto look = PrefabDB::GetSpriteRendererFromPrefab(TemplateNames::kPrefabNames_LootOrbs[body]))
        bodyRenderer->SetSprite(look->GetSprite());
}

void LootOrb::updateNumber() {
    if (!textNumber) return;
    int count = m_drawnObject->CustomLootBundle()->GetAllItems().Count();
    textNumber->SetText(count > 1 ? std::to_string(count) : "");
    textNumber->SetEnabled(GameSettings::S().ShowOrbNumber);
}
