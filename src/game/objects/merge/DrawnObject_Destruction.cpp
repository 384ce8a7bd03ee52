// How objects leave the board: in one fixed order of steps, whatever the reason.
#include "board/grid/Board.h"
#include "core/app/DEBUG.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Component_ProjectileLauncher.h"
#include "devtools/DebugPrint.h"
#include "engine/core/Scene.h"
#include "engine/core/Text.h"
#include "engine/text/Localization.h"
#include "foundation/logging/LoggerManager.h"
#include "level/GameActionHandler.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "loot/LootBundle.h"
#include "loot/LootTable.h"
#include "loot/PickUps.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/merge/AutoReplaceDrawn.h"
#include "objects/merge/ChainMatchInfo.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/FCUtils.h"
#include "objects/merge/MasterObjectMover.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/records/ObjectRecords.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"

void DrawnObject::DestroyDrawnObject_Immediate(DeathReasonID reason) {
    m_destroyedImmediately = true;
    DestroyDrawnObject(reason);
}

void DrawnObject::DestroyDrawnObject(DeathReasonID reason) {
    if (_matchState == MatchStateID::Death) return;
    if (!m_initialized) m_destroyedImmediately = true;
    m_deathReason = reason;
    // Not with `Deselect`, which would put it down.
    MasterObjectMover::Instance().DeselectIfActiveObject(this, true);
    Component_ObjectInfoBar::ClearInfoOf(this);
    DebugPrint(&DEBUG::PrintObjectDestruction, "Destroyed: {0} [{1}], {2}", ToString(), m_guid, reason);
    if (m_initialized) {
        S().OnObjectDestroy.CallEach("OnObjectDestroy", this);
        OnTriggerLifeCycle.CallEach("OnTriggerLifeCycle", DrawnObjectLifeCycle::Death);
    }
    if (reason != DeathReasonID::ToHouse) ReduceDragonPower();
    bool isPartner = _matchState == MatchStateID::ReservedForMatch;
    SetMatchState(MatchStateID::Death);
    GameEventBeforeLeaveCamp::Unlisten({this, &DrawnObject::TriggerDeathLootTableAndKillMe});
    if (reason == DeathReasonID::SlaveMatched) ChainMatchInfo::PingFromDyingMatchSlaveInput(this);
    if (!IsIcon) CustomCalls::Run(Definition->Event_DestroyedFunction, this, {.deathReason = reason});
    if (Here().s_dropTargetMostRecentTarget == this) HideDropTargetHighlightAndInfo();
    OnDrawnObjDestroyed.CallEach("OnDrawnObjDestroyed", this);
    RemoveGreenArrow();
    if (m_projectileLauncher) m_projectileLauncher->StopShooting();
    ClearCurrentPushList();
    if (m_targetMetaCell) m_targetMetaCell.UnhighlightAnyRedCells();
    VacateMetaCell();
    ClearMatchPartners();
    RemoveHighlight();
    if (m_meter) m_meter->DetachProgressBar();
    if (m_initialized || Here().GuidMap[m_guid] == this) RemoveFromCategoryLists();
    ObjectAnim::StopTweensOn(this);
    m_destroyedProperly = true;
    if (!m_onDestroyCalled) {
        m_root->SetActive(false);
        Destroy(m_root);
    }
    if (isPartner && m_matchTarget) m_matchTarget->LosePartner(this);
}

void DrawnObject::DestroyComponent() {
    didDestroyComponent = true;
    Destroy(Ref<Component>(this));
}

// ---- Death loot ----

Ptr<LootTable> DrawnObject::DeathLootTable() const {
    auto replacement = GetComponent<AutoReplaceDrawn>();
    if (replacement && replacement->LootTable) return replacement->LootTable;
    if (WorkBar && !WorkBar->Work().DeathLoot.empty())
        return LootTable::GetLoot_CreateIfNecessary(WorkBar->Work().DeathLoot);
    return Definition->DeathLootTable();
}

void DrawnObject::DoTriggerDeathLootTableAndKillMe() {
    if (DeathLootCreated) return DestroyDrawnObject();
    if (m_deathReason == DeathReasonID::LifeTimedOut)
        GameActionHandler::RegisterAction(GameActionTypeID::DieFromTimeout, this, 1);
    Ptr<LootTable> table = DeathLootTable();
    DeathLootCreated = true;
    if (table && (m_deathReason == DeathReasonID::LifeTimedOut ||
                  m_deathReason == DeathReasonID::HarvestedAway || m_deathReason == DeathReasonID::Tapped)) {
        std::string loot = table->DropPrefab();
        OnCreateDeathLoot(loot);
        OnCreateDeathLoot.Clear();
        Vector2 place = Position2D();
        DestroyDrawnObject();
        if (Ref<DrawnObject> created =
                CreateAtPointAndSwoopToFreeCell(loot, place, CreateReason::DeathLootTable))
            AudioManager::PlayAt("SFX_ObjectGrowsOrMiscAppears", created->GetNode());
    }
    OnTriggerLifeCycle.CallEach("OnTriggerLifeCycle", DrawnObjectLifeCycle::DeathLootCreate);
}

// ---- Selling ----

int DrawnObject::SellValue() const {
    if (!Game::InAHomeArea() && !Game::InAnEventArea()) return 0;
    return m_hasDynamicSellValue ? m_dynamicSellValue : Definition->GetSellValue(Game::InAnEventArea());
}
void DrawnObject::SetDynamicSellValue(int coins) {
    m_hasDynamicSellValue = true;
    m_dynamicSellValue = coins;
}
bool DrawnObject::CheckSellConfirm() const {
    return Definition->ConfirmSell || (m_customLootBundle && m_customLootBundle->NeedSellConfirm());
}

bool DrawnObject::IsPreventSell(Ptr<MatchObjectDefinition> definition) {
    auto isLast = [](CategoryID category) {
        const auto* list = Here().CategoryObjects.TryGetValue(category);
        return list && list->Count() == 1;
    };
    CategoryID guarded = definition->PreventSellIfLastInThisCategory;
    return (guarded != CategoryID::NONE && isLast(guarded)) ||
           (Game::InAHomeArea() && definition->IsAMonsterDef() && isLast(CategoryID::Dragons));
}

void DrawnObject::TrySell(bool disableConfirm, bool ignoreSellable, bool isInDoubt) {
    if (!IsInASellableState(ignoreSellable)) return;
    if (IsBusy()) return ShowBusy();
    auto text = [this](const char* term) {
        return Replaced(Localization::Get(term), "{0}", Definition->Name());
    };
    if (IsPreventSell(Definition))
        return PopupManager::Show(ModalGeneric1ButtonDefinition::Create(
            text("Script/DialogCannotSellLast_Title"), text("Script/DialogCannotSellLast_Body")));
    if (disableConfirm || !(isInDoubt || CheckSellConfirm())) return Event_TrySellConfirmed();
    bool isTrash = SellValue() < 1;
    auto dialog = ModalGeneric2ButtonDefinition::Create(
        text(isTrash ? "Script/Dialog_TrashConfirm_Title" : "Script/Dialog_SellConfirm_Title"),
        Replaced(text(isTrash ? "Script/Dialog_TrashConfirm_Body" : "Script/Dialog_SellConfirm_Body"),
                 "{AMOUNT}", std::to_string(SellValue())),
        Localization::Get(isTrash ? "Script/Button_Trash" : "Script/Button_Sell"));
    if (!Definition->PrefabName.starts_with("Loot_Orb_")) dialog->FocalObject = Definition->PrefabName;
    dialog->ConfirmCallback = {this, [this] { Event_TrySellConfirmed(); }};
    dialog->IsUnexpected = isInDoubt;
    PopupManager::Show(dialog);
}

void DrawnObject::Event_TrySellConfirmed() {
    int value = SellValue();
    if (!TrySetToSetToDying(DeathReasonID::Sold)) return;
    Component_ObjectInfoBar::ExpectNextSale();
    if (value < 1) {
        AudioManager::PlayAt("SFX_ItemTrashed", GetNode());
        ZoAnalyticsHelper::SendDestroyItemEvent(CurrentLevel()->ID, Definition, m_guid);
    } else {
        int remainder =
            Currencies::Credit(CurrencyID::Emblems, value, EnumEconEarnType::SELL, {.object = this});
        VacateMetaCell();  // coins that don't fit take its place
        PutDown(CurrencyID::Emblems, remainder, Position2D());
        AudioManager::PlayAt("SFX_SellKaching", GetNode());
    }
    FCUtils::ReportChest(value < 1 ? "destroy" : "sell", this);
    if (bringHomeType > BringHomeType::Level)
        LoggerManager::Logger().Debug("[SellConfirm]出售气泡:" + EnumText(bringHomeType),
                                      LoggerManager::NetWorkEventID);
    if (HasCategory(CategoryID::Dragons) || HasCategory(CategoryID::Eggs))
        LoggerManager::Logger().Debug(
            "[Sell]出售精灵/蛋" + Definition->PrefabName + " - " + std::to_string(m_guid),
            LoggerManager::NetWorkEventID);
    Globals::CreateFromPrefabAt("ParticleRoot_SellOrTrash", DrawnObjectPosition());
}
