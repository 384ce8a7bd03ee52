#include "objects/behaviours/OnTapBehaviorDefinition.h"

#include "board/grid/Board.h"
#include "core/objects/Globals.h"
#include "fx/sound/AudioManager.h"
#include "level/GameActionHandler.h"
#include "loot/LootBundle.h"
#include "loot/LootTable.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"

void OnTapBehaviorDefinition::Describe(Fields<OnTapBehaviorDefinition>& fields) {
    using B = OnTapBehaviorDefinition;
    fields.Add("On Tap: Create", &B::CreateOnTap)
        .Add("On Tap: Creation Count", &B::CreationCount_Range)
        .Add("On Tap: Die", &B::DieOnTap)
        .Add("On Tap: Particles", &B::Particles)
        .Add("On Tap: Custom Script", &B::CustomScript)
        .Add("On Tap: Custom Script Always", &B::CustomScriptAlways)
        .Add("On Tap: Audio", &B::Audio)
        .Add("On Tap: Shrink", &B::ShrinkOnTap)
        .Add("On Tap: Recharge Every N Seconds", &B::RechargeTapEveryNSeconds)
        .Add("On Tap: Recharge Every N Seconds RealTime", &B::UseRealTime)
        .Add("Auto Tap After Num Seconds", &B::AutoTap_Seconds)
        .Add("On Tap: Gem Cost", &B::OnTapGemCost);
}

std::unique_ptr<OnTapBehaviorDefinition> OnTapBehaviorDefinition::CreateIfHasBehaviors(const ExcelRow& row) {
    bool hasAny = false;
    for (const char* caption : {"On Tap: Create", "On Tap: Die", "On Tap: Particles", "On Tap: Custom Script",
                                "On Tap: Custom Script Always", "On Tap: Audio"})
        hasAny = hasAny || (row.HasColumn(caption) && row[caption].HasValue());
    if (!hasAny) return nullptr;
    auto behavior = std::make_unique<OnTapBehaviorDefinition>();
    for (const FieldInfo& field : FieldsOf<OnTapBehaviorDefinition>().All())
        if (row.HasColumn(field.name) && row[field.name].HasValue())
            ReadCell(row[field.name], *field.type, field.In(behavior.get()));
    // Some recharge by the wall clock: their column holds the seconds, too.
    constexpr const char* realTime = "On Tap: Recharge Every N Seconds RealTime";
    if (row.HasColumn(realTime) && row[realTime].HasValue()) {
        behavior->UseRealTime = true;
        behavior->RechargeTapEveryNSeconds = row[realTime].Int32();
    }
    behavior->RechargesTaps = behavior->RechargeTapEveryNSeconds > 0;
    return behavior;
}

void OnTapBehaviorDefinition::ActivateTapBehavior(Ref<DrawnObject> object, TapBehaviorInput input) const {
    if (object->OnTapRequiresPayment()) return;
    CustomCalls::Run(CustomScriptAlways, object, {.input = input});
    if (!object->HasTapsAvailable()) return;
    if (!object->Definition->InfiniteTaps) {
        --object->m_tapsLeft;
        object->RefreshShrinkScaleFromTapOrHarvest();
        object->TryRechargeTap();
    }
    bool succeeded = CreateOnTap.empty() || DropLoot(object);
    if (object->OnTapAudioOverride)
        AudioManager::PlayAt(object->OnTapAudioOverride, object->GetNode());
    else if (!Audio.empty())
        AudioManager::PlayAt(Audio, object->GetNode());
    if (!Particles.empty()) Globals::CreateFromPrefabAt(Particles, object->GetNode()->Position());
    CustomCalls::Run(CustomScript, object, {.input = input});
    if (!succeeded) {
        if (!object->Definition->InfiniteTaps) ++object->m_tapsLeft;
        return;
    }
    GameActionHandler::RegisterAction(GameActionTypeID::Activate, object, 1);
    if (object->HasTapsAvailable())
        ObjectAnim::PlayTapBehaviorJitter(object);
    else if (DieOnTap)
        object->TrySetToSetToDying(DeathReasonID::Tapped);
}

/// False when the board has no room for all of it: what the object carries stays for a later tap.
bool OnTapBehaviorDefinition::DropLoot(Ref<DrawnObject> object) const {
    if (object->HasCustomLoot()) {
        for (int left = object->m_customLootBundle->Count(); left > 0; --left) {
            Ref<DrawnObject> dropped = object->m_customLootBundle->TryDrop_CheckFreeCells();
            if (!dropped) {
                object->m_customLootBundle->TriggerChanged();
                return false;
            }
            dropped->SetRootPosition(object->Position2D());
            Globals::SwoopDropToFreeMetaCell(dropped);
        }
        return true;
    }
    Ptr<LootTable> table = LootTable::GetLoot_CreateIfNecessary(CreateOnTap);
    Ref<DrawnObject> orb;  // takes all that finds no room
    for (int left = table ? CreationCount_Range.Random() : 0; left > 0; --left) {
        std::string prefabName = table->DropPrefab();
        if (prefabName.empty()) continue;
        Ref<DrawnObject> dropped = DrawnObject::CreateAtPointAndSwoopToFreeCell(
            prefabName, object->DrawnObjectPosition(), CreateReason::TapItemDrop, orb);
        if (dropped && dropped->HasCategory(CategoryID::LootOrbs) && dropped->PrefabName != prefabName)
            orb = dropped;
    }
    return true;
}
