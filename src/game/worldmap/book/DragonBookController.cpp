#include "worldmap/book/DragonBookController.h"

#include "creatures/Monster.h"
#include "creatures/MonsterDefinition.h"
#include "creatures/SetDragonName.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "level/GameActionHandler.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "text/ScriptLocalization.h"
#include "worldmap/book/DragonBookView.h"

namespace Texts = ScriptLocalization::Script;

namespace {
SaveData_DragonBook LoadRecord() {
    if (auto saved = ZoSaveLoad::LoadIfSound<SaveData_DragonBook>(ZoSaveLoad::DRAGON_BOOK)) return *saved;
    SaveData_DragonBook first = DragonBook::FirstRecord();
    ZoSaveLoad::Save(first, ZoSaveLoad::DRAGON_BOOK);
    return first;
}

std::string DescribeDragon(const MatchObjectDefinition& kind) {
    const auto* dragon = dynamic_cast<const MonsterDefinition*>(&kind);
    if (!dragon) return kind.DescriptionShort_Base();
    return "[5959b5]" + Format(Texts::ObjectLevelLabel_WithNumber(), kind.VisibleLevel) + "[-] (" +
           kind.ChainName() + ")\n" + Texts::DragonPower() + ": [008040]" + std::to_string(kind.DragonPower) +
           "[-]\n" + Texts::CampActionsLabel() + ": [b02e36]" + std::to_string(dragon->WorkCapacity) + "[-]";
}
}  // namespace

DragonBookController::DragonBookController(Ref<DragonBookView> view) : m_view(view), m_book(LoadRecord()) {
    DrawnObject::Statics& objects = DrawnObject::S();
    objects.OnObjectSpawn.Add({this, &DragonBookController::OnObjSpawn});
    objects.OnBecomeAlive.Add({this, &DragonBookController::OnObjSpawn});
    objects.OnObjectDestroy.Add({this, &DragonBookController::OnObjDestroy});
    objects.OnMergeStart.Add({this, &DragonBookController::OnObjDestroy});
    objects.OnMayBeTakenChanged.Add({this, &DragonBookController::OnMayBeTakenChanged});
    GameActionHandler::S().OnAction.Add({this, &DragonBookController::OnAction});
}

void DragonBookController::PersistDragonBook() {
    if (m_book.TakeIsChanged()) ZoSaveLoad::Save(m_book.GetSaveObj(), ZoSaveLoad::DRAGON_BOOK);
}

// ---- Showing it ----

void DragonBookController::Show() {
    bool isFirst = m_activeBreed.empty();
    const DragonBookTab* first = m_book.GetBreeds().IsEmpty() ? nullptr : &m_book.GetBreeds().First();
    if (isFirst && first && first->isDiscovered) m_activeBreed = first->breed.id;
    ShowBook(isFirst);

    Map<std::string, std::vector<int>> counts;
    for (const DragonBookTab& tab : m_book.GetBreeds())
        counts.Set(tab.breed.id.substr(tab.breed.id.rfind('/') + 1), tab.GetCountPerLevel());
    ZoAnalyticsHelper::SendDragonBookEvent(counts);
}

void DragonBookController::OnSwitchTab(const std::string& breedId) {
    Ptr<DragonBookTab> tab = m_book.GetBreed(breedId);
    if (breedId == m_activeBreed || !tab || !tab->isDiscovered) return;
    m_activeBreed = breedId;
    ShowBook(true);
}

void DragonBookController::ShowBook(bool isOtherPage) {
    m_book.UpdateStored();
    m_book.UpdateMerges();
    Ptr<DragonBookTab> active = m_book.GetBreed(m_activeBreed);
    if (active) m_book.SetSeen(*active);
    PersistDragonBook();
    m_view->SetStats(DrawnObject::Here().TotalDragonPower, Monster::GetTotalDragonsDiscovered());
    m_view->ShowTabs(m_book, m_activeBreed);
    m_view->ShowPage(active, isOtherPage);
}

void DragonBookController::PrintDragonItemInfo() const {
    for (const DragonBookTab& tab : m_book.GetBreeds()) {
        LogInfo(tab.breed.id);
        for (const DragonBookItem& item : tab.items)
            LogInfo("    " + std::to_string(item.guid) + " " + item.kind->PrefabName);
    }
}

// ---- Following the board ----

void DragonBookController::OnObjSpawn(Ref<DrawnObject> object) {
    if (!m_book.AddObj(object)) return;
    PersistDragonBook();
    if (m_view) m_view->SetStale();
}

/// Its page may now offer a merge, or no longer do so.
void DragonBookController::OnMayBeTakenChanged(Ref<DrawnObject> object) {
    if (m_view && m_book.GetItem(object->Guid())) m_view->SetStale();
}

// ---- Actions for one of them ----

void DragonBookController::OnInfo(uint64_t guid) {
    Ptr<DragonBookItem> item = m_book.GetItem(guid);
    if (!item) return;
    std::string name = item->Dragon().Name;
    auto note = ModalGeneric1ButtonDefinition::Create(name.empty() ? item->kind->Name() : name,
                                                      DescribeDragon(*item->kind));
    note->FocalObject = item->kind->PrefabName;
    PopupManager::Show(note);
}

void DragonBookController::OnRename(uint64_t guid) {
    Ptr<DragonBookItem> item = m_book.GetItem(guid);
    MonsterInfo dragon = item ? item->Dragon() : MonsterInfo();
    if (dragon.Definition) PopupManager::Show(Make<SetDragonNamePopupDefinition>(false, dragon));
}
