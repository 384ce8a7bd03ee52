#include "objects/Register.h"

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/game/SavedParts.h"
#include "core/objects/Globals.h"
#include "data/RowReader.h"
#include "engine/core/Frame.h"
#include "engine/drawing/Camera.h"
#include "engine/script/Console.h"
#include "engine/script/ScriptLine.h"
#include "engine/text/Numbers.h"
#include "objects/PrefabDB.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/behaviours/Component_Jackpot.h"
#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/behaviours/Component_Normal_HP_Setting.h"
#include "objects/behaviours/Component_ObjectLabel.h"
#include "objects/behaviours/Component_OnTapBehavior.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/behaviours/Component_Spawner.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/DieLoot.h"
#include "objects/behaviours/DirectUpgradeObject.h"
#include "objects/behaviours/GM_AutoTap.h"
#include "objects/behaviours/LifeTimer.h"
#include "objects/behaviours/Modal_ProgressionDupeOffer.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/behaviours/PivotHelper.h"
#include "objects/behaviours/ProgressMeterParts.h"
#include "objects/behaviours/ProgressionDupe.h"
#include "objects/behaviours/TapCalls.h"
#include "objects/behaviours/TapsLeft_Visualizer.h"
#include "objects/behaviours/TrashCan.h"
#include "objects/behaviours/WatchVideoAds.h"
#include "objects/behaviours/WorkableOn.h"
#include "objects/farm/Component_ShowOrder.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/farm/Component_VezWorkerPanel.h"
#include "objects/farm/Component_WorkLandData.h"
#include "objects/farm/LifeTimer_ProgressBar.h"
#include "objects/farm/ModalSetFarm.h"
#include "objects/farm/WorkDefinition.h"
#include "objects/farm/WorkVezSelect.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/infobar/Component_TrashButtonPanel.h"
#include "objects/infobar/InfoBarTool.h"
#include "objects/merge/AutoReplaceDrawn.h"
#include "objects/merge/BoardCheck.h"
#include "objects/merge/Component_DarwnObjectBridge.h"
#include "objects/merge/Component_DragMomentum.h"
#include "objects/merge/Component_DrawnPositionHelper.h"
#include "objects/merge/Component_LevelMergeRequiresOverlap.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/MatchRecipe.h"
#include "save/records/ObjectRecords.h"
#include "save/records/PlayerRecord.h"
#include "save/records/ProgressRecords.h"

namespace {
/// For commands: a misspelt name must fail, not count as a kind without objects.
Ptr<MatchObjectDefinition> KindNamed(const std::string& name) {
    if (Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(name)) return kind;
    throw RangeError("there is no object " + name);
}

Vector2 PlaceOfThing(const std::vector<std::string>& words) {
    Ref<DrawnObject> covering;
    // Chance may put something in front of its middle.
    for (Vector2 share : {Vector2(), {0, 0.4f}, {0.4f, 0}, {-0.4f, 0}, {0, -0.4f}})
        for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects()) {
            if (object->Definition != KindNamed(words[0])) continue;
            Vector3 size = object->DrawnBounds().Size();
            Vector2 pixels = Camera::Main()->WorldToScreen(object->DrawnCenter() +
                                                           Vector3(share.x * size.x, share.y * size.y));
            Ref<DrawnObject> met = Globals::GetObjectUnderScreenPoint(int(pixels.x), int(pixels.y));
            if (met == object) return pixels;
            if (!covering) covering = met;
        }
    throw InvalidOperation(covering ? "covered by " + covering->ToString() : "there is none");
}

void RegisterFarm() {
    AddFarmOptions();
    RegisterComponent<Component_VezWorkerPanel>();
    RegisterComponent<Component_WorkVezSelect>();
    RegisterComponent<SetFarmVez_Item>();
    RegisterComponent<ModalSetFarm>();
    RegisterComponent<Component_ShowOrder>();
    RegisterComponent<Component_OrderItem>();
    RegisterComponent<Component_WorkLandData>();
    RegisterComponent<LifeTimer_ProgressBar>();
    RegisterTable<OrderDefinition>(ExcelTextDatabase::kOrder);
    RegisterTable<WorkDefinition>(ExcelTextDatabase::kWorkData);
    LoadScript::Read(LoadScriptID::Currencies, &OrderDefinition::Load);
    LoadScript::Read(LoadScriptID::Currencies, &WorkDefinition::Load);
    Component_VezWorkerBar::Register();
}
}  // namespace

void RegisterObjects() {
    PrefabDB::Register();
    AddCampTools();
    GM_AutoTap::Register();
    AddSpawnOptions();
    AddObjectOptions();
    RegisterComponent<Component_ObjectInfoBar>();
    RegisterComponent<Component_FunctionalBar>();
    RegisterComponent<InfoBarButton>();
    RegisterComponent<ObjectInfoBar_SellBtn>();
    RegisterComponent<Component_TrashButtonPanel>();
    RegisterInfoBarTools();
    SavedParts<SaveData_PlayerData>::Add(
        [](SaveData_PlayerData& saved) {
            saved._objectBarStatus = int(Component_ObjectInfoBar::S().Status);
            saved.m_showingInfoBar = Component_ObjectInfoBar::S().Status != ObjectBarStatus::Hidden;
        },
        [](const SaveData_PlayerData& saved) {
            // Choosing the third bar only lasts for one run.
            auto status = ObjectBarStatus(saved._objectBarStatus);
            Component_ObjectInfoBar::S().Status =
                status == ObjectBarStatus::Hidden || status == ObjectBarStatus::Function
                    ? status
                    : ObjectBarStatus::Full;
        });
    RegisterComponent<DrawnObject>();
    RegisterComponent<AutoReplaceDrawn>();
    RegisterComponent<Component_DarwnObjectBridge>();
    RegisterComponent<Component_DragMomentum>();
    RegisterComponent<Component_LevelMergeRequiresOverlap>();
    RegisterComponent<Component_DrawnPositionHelper>();
    RegisterComponent<Component_NGUI_DrawnObjectIcon>();
    RegisterComponent<Component_NGUI_DrawnObjectIconNew>();
    RegisterComponent<DrawnObjectIconSetting>();
    RegisterComponent<Component_AutoInitDrawnObjectIcon>();
    RegisterComponent<Component_UIColliderBounds>();
    RegisterComponent<NGUIIconFix>();
    RegisterComponent<PivotHelper>();
    RegisterComponent<Component_ObjectLabel>();
    RegisterComponent<Component_ObjectContainer>();
    RegisterComponent<LifeTimer>();
    RegisterComponent<Component_OnTapBehavior>();
    RegisterComponent<Component_Jackpot>();
    RegisterComponent<TapsLeft_Visualizer>();
    RegisterComponent<Component_Nest>();
    RegisterComponent<Component_PickedLook>();
    RegisterComponent<Component_NGUI_Convert2DieLoot>();
    RegisterComponent<Component_NGUI_ShowDieLoot>();
    RegisterComponent<Component_TrashCan>();
    RegisterComponent<TrashCanConfirmPanel>();
    RegisterComponent<DirectUpgradeObject>();
    RegisterComponent<Component_NGUI_DirectUpgrade>();
    RegisterComponent<Component_NGUI_ModalUpgradeConfirm>();
    ZoProgressionDupeController::Register();
    RegisterComponent<Modal_ProgressionDupeOffer>();
    RegisterComponent<Component_Spawner>();
    RegisterComponent<SpawnVisualizer>();
    RegisterComponent<WatchVideoAds>();
    RegisterTapCalls();
    RegisterObjectCalls();
    RegisterComponent<Component_Constructible>();
    RegisterComponent<WorkableOn>();
    RegisterComponent<Component_Normal_HP_Setting>();
    RegisterComponent<Component_ProgressMeter>();
    RegisterComponent<Component_SpeedUpButton>();
    RegisterComponent<Component_ProgressMeterRider>();
    RegisterComponent<Component_ProgressMeterState>();
    RegisterComponent<ProgressMeter_TimeDown>();
    RegisterComponent<Component_NGUI_InWorld_Adapter>();
    RegisterComponent<Component_NGUI_InWorld_Settings>();
    RegisterComponent<Component_NGUI_InWorld_Diff_DrawnTop>();
    ISavedPart::AddWhenLoaded(&Component_OnTapBehavior::AddToLoaded);
    ISavedPart::AddWhenLoaded(&Component_Jackpot::AddToLoaded);
    ISavedPart::AddWhenLoaded([](Ref<DrawnObject> object, const SaveData_DrawnObject& record) {
        if (record.m_TrashcanInfo) Component_TrashCan::BecomeTrashcan(object);
    });
    CustomCalls::Register("BecomeTrashcan", [](Ref<DrawnObject> object, CallDetails) {
        Component_TrashCan::BecomeTrashcan(object);
        return true;
    });
    CustomCalls::Register("CustomCall_OnClickTrashcan", [](Ref<DrawnObject> object, CallDetails) {
        return Component_TrashCan::TogglePanel(object);
    });
    ISavedPart::AddWhenLoaded([](Ref<DrawnObject> object, const SaveData_DrawnObject& record) {
        // A dragon's name is only shown while it is held.
        if (record.m_exists_objectLabelComponent && !object->AsMonster())
            object->SetLabel(record.m_objectLabelComponent.m_labelText);
    });
    RegisterFarm();
    RegisterTable<MatchObjectDefinition>(ExcelTextDatabase::kObjectDefine);
    for (const char* table : {ExcelTextDatabase::kObjectDefine, ExcelTextDatabase::kMonsterDefine,
                              ExcelTextDatabase::kEnemyDefine})
        MatchObjectDefinition::RegisterColumns(table);
    AddToFrame(FrameStep::Destroy, EndScriptOnFault);
    using States = SavedParts<SaveData_ObjectDefState>;
    States::Register(LoadScriptID::LoadObjectDefState, ZoSaveLoad::OBJECT_STATES);
    States::Add(&MatchObjectDefinition::SaveStates, &MatchObjectDefinition::LoadStates);
    SavedParts<SaveData_PlayerData>::AddPairs(
        [](auto& saved, auto copy) { copy(saved.m_hideHomeOrb, DrawnObject::S().m_hideOrbs); });
    SavedParts<SaveData_PlayerData>::Add(
        [](SaveData_PlayerData& saved) { saved.m_guidCounter = DrawnObject::S().s_guidCounter; },
        [](const SaveData_PlayerData& saved) { DrawnObject::SkipUsedGuids(saved.m_guidCounter); });
    MatchRecipe::Register();
    LoadScript::Read(LoadScriptID::MatchObjectDefinitions,
                     [] { return MatchObjectDefinition::LoadMatchObjectDefs(2000); });

    // thing TEMPLATE: the first one that a finger can reach.
    ScriptLine::AddPlace("thing", 1, PlaceOfThing);

    // create TEMPLATE [COLUMN ROW]: a new object near the middle of the screen, or on a cell.
    Console::AddCommand("create", [](const std::vector<std::string>& words) {
        auto number = [&](size_t at) { return TryParse<int>(words.at(at)).value_or(-1); };
        Ptr<MatchObjectDefinition> kind = KindNamed(words.at(0));
        if (words.size() == 1)
            DrawnObject::CreateInFreeCell(words[0], {});
        else
            kind->CreateInMetaCell(MetaCell(number(1), number(2), kind->WidthInTiles, kind->HeightInTiles));
    });
    // build TEMPLATE COLUMN ROW SECONDS: a site where dragons build one.
    Console::AddCommand("build", [](const std::vector<std::string>& words) {
        Ptr<MatchObjectDefinition> site = KindNamed("Construction_Site");
        Ref<DrawnObject> object = site->CreateInMetaCell(MetaCell(
            Parse<int>(words.at(1)), Parse<int>(words.at(2)), site->WidthInTiles, site->HeightInTiles));
        object->Constructible->Init(KindNamed(words.at(0)), Parse<float>(words.at(3)), 1);
    });
    // fill TEMPLATE: one on every free cell of living land.
    Console::AddCommand("fill", [](const std::vector<std::string>& words) {
        Ptr<MatchObjectDefinition> kind = KindNamed(words.at(0));
        List<Ref<Cell>> free;
        for (const Ref<Cell>& cell : Board::Instance()->EmptyLivingCells) free.Add(cell);
        for (const Ref<Cell>& cell : free)
            kind->CreateInMetaCell(MetaCell(cell->m_xIndex, cell->m_yIndex, 1, 1));
    });
    // have TEMPLATE... COUNT: fails unless there are exactly that many of them together.
    Console::AddCommand("have", [](const std::vector<std::string>& words) {
        if (words.size() < 2) throw RangeError("have TEMPLATE... COUNT");
        int count = 0;
        for (size_t i = 0; i + 1 < words.size(); ++i)
            count += DrawnObject::GetObjectCountOfType(KindNamed(words[i]));
        if (std::to_string(count) != words.back())
            throw InvalidOperation("there are " + std::to_string(count));
    });
    Console::AddValue("objects", [] { return std::to_string(DrawnObject::GetAllDrawnObjects().Count()); });
    // invites OBJECT: fails unless an arrow says that it can be tapped.
    Console::AddCommand("invites", [](const std::vector<std::string>& words) {
        for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
            if (object && object->m_tapArrow && object->Definition->PrefabName == words.at(0)) return;
        throw InvalidOperation("it has no arrow");
    });
}
