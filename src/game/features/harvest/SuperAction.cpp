#include "features/harvest/SuperAction.h"

#include <algorithm>

#include "board/grid/Board.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "creatures/Monster.h"
#include "engine/core/Static.h"
#include "engine/core/Waits.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "level/Level.h"
#include "level/LevelUtils.h"
#include "objects/infobar/InfoBarTool.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr int k_patience = 30;  // frames between attempts

struct Running {
    Shared<SuperAction_Component> action;
};
/// Ornaments count as gone.
Ref<DrawnObject> ObjectOf(uint64_t guid) {
    const Ref<DrawnObject>* object = DrawnObject::Here().GuidMap.TryGetValue(guid);
    return object && *object && !(*object)->IsOrnament() ? *object : nullptr;
}
void SetSuper(const Ref<DrawnObject>& object, bool on) {
    if (object) object->SetSuperMode(on, on ? SuperAction_Component::k_dragons : 1, on ? 40 : 10);
}
}  // namespace

SuperAction_Cancellation::SuperAction_Cancellation(const Ref<Level>& level)
    : m_source(level ? CancelSource({level->GetLevelEndCancellationTokenSource()}) : CancelSource()) {}

Shared<SuperAction_Component>& SuperAction_Component::Current() {
    return Static<Running>().action;
}

void SuperAction_Component::StartSuperAction(const Ref<DrawnObject>& object, bool batch) {
    StopAction();
    if (!Game::S().CurrentLevel) return;
    auto action = Current() = Make<SuperAction_Component>(Game::S().CurrentLevel->ID, batch);
    action->_definition = object->Definition;
    action->Take(object);
    action->Begin();
}

void SuperAction_Component::StopAction() {
    if (auto action = std::exchange(Current(), {})) action->Rest();
}

void SuperAction_Component::TimeOut() {
    if (auto action = std::exchange(Current(), {})) action->LeaveThings();
}

void SuperAction_Component::Register() {
    AddTools();
    GameEventLevelEvent::Listen(+[](Ref<Level> level, EnumLevelEvent event) {
        if (Current() && level) Current()->OnLevelEvent(*level, event);
    });
    GameEventMagicPoolChanged::Listen(+[] {
        if (!MagicPoolMgr::Instance().IsMagicEnabled()) StopAction();
    });
    GameEventSuperAction::Listen(+[](Ref<Monster> dragon, bool isSuper) {
        if (Current() && !isSuper) Current()->OnDragonLeft(dragon);
    });
}

// ---- On the info bar ----

namespace {
bool WorksHere() {
    return MagicPoolMgr::Instance().WorksHere(MagicPoolMgr::k_superHarvest);
}

/// Tells what is in the way, but starts anyway, and waits.
Task<> Harvest(Ref<DrawnObject> object, bool batch) {
    if (!Board::Instance()) co_return;
    if (Monster::NumMonsters() == 0) ToastMgr::Toast(Texts::EventHarvestNoVez());
    if (Board::Instance()->BoardTooFullForBeingToHarvest()) ToastMgr::Toast(Texts::EventHarvestNoSpace());
    GameSettings& settings = GameSettings::S();
    bool& wasSeen = batch ? settings.HarvestBatchSeen : settings.HarvestPointSeen;
    if (settings.TutorialOn && !std::exchange(wasSeen, true))
        co_await PopupManager::ShowAsyncThird(
            ModalDialogDefinition::Create(batch ? "TutorialBatchHarvest" : "TutorialPointHarvest"));
    if (!object) co_return;
    SuperAction_Component::StartSuperAction(object, batch);
    object->Deselect();
}
}  // namespace

void SuperAction_Component::AddTools() {
    InfoBarTool::Add({"Harvest",
                      [](DrawnObject& object) {
                          return WorksHere() && object.Definition->CanDisplayAutoHarvest() &&
                                 !object.IsOrnament() && (!Definition() || CurrentIsBatch());
                      },
                      [](const Ref<DrawnObject>& object) { Harvest(object, false).Forget(); }});
    InfoBarTool::Add({"HarvestAll",
                      [](DrawnObject& object) {
                          return WorksHere() && object.Definition->CanDisplayBatchHarvest() &&
                                 !object.IsOrnament() && (!Definition() || !CurrentIsBatch());
                      },
                      [](const Ref<DrawnObject>& object) { Harvest(object, true).Forget(); }});
    InfoBarTool::Add({"StopHarvest",
                      [](DrawnObject& object) {
                          return WorksHere() && Definition() && object.Definition->CanDisplayAutoHarvest();
                      },
                      [](const Ref<DrawnObject>&) { StopAction(); }});
}

// ---- Its level ----

void SuperAction_Component::OnLevelEvent(const Level& level, EnumLevelEvent event) {
    if (level.ID != currentLevel) return;
    if (event == EnumLevelEvent::Exit) return Rest();
    for (uint64_t guid : _drawnGuidList) SetSuper(ObjectOf(guid), true);
    Begin();
}
void SuperAction_Component::Begin() {
    m_work = SuperAction_Cancellation(Game::S().CurrentLevel);
    Work(m_work.GetToken()).Forget();
}
/// Lets the dragons do as they like again, and resets the objects.
void SuperAction_Component::Rest() {
    m_work.Stop();
    for (const Ref<Monster>& dragon : std::exchange(_monsters, {}))
        if (dragon) dragon->SetToIdleIfInterruptible(true);
    LeaveThings();
}
void SuperAction_Component::LeaveThings() {
    m_work.Stop();
    for (uint64_t guid : _drawnGuidList) SetSuper(ObjectOf(guid), false);
}
void SuperAction_Component::OnDragonLeft(const Ref<Monster>& dragon) {
    std::erase(_monsters, dragon);
}

// ---- The work ----

bool SuperAction_Component::IsPossible() const {
    return Board::Instance() && !Board::Instance()->BoardTooFullForBeingToHarvest() &&
           std::ranges::count_if(_monsters, [](const Ref<Monster>& dragon) { return bool(dragon); }) <
               k_dragons;
}

Task<> SuperAction_Component::Work(CancelToken token) {
    while (!token.IsCancelled()) {
        size_t index = 0;
        while (IsPossible()) {
            uint64_t target = NextTarget(index);
            if (!target || !co_await SendDragonsTo(target, token)) break;
        }
        co_await Frames(k_patience, token);
    }
}

/// True once the object can't use another dragon, false if everything must wait. Check the object first, as a
/// dragon that is found leaves its work.
Task<bool> SuperAction_Component::SendDragonsTo(uint64_t target, CancelToken token) {
    while (IsPossible()) {
        Ref<DrawnObject> object = ObjectOf(target);
        if (!object || !object->Harvest_IsAvailable(AutonomyLevelID::Super)) co_return true;
        Ref<Monster> dragon = Monster::FindAvailableDragon(object, false, false, false);
        if (dragon && dragon->TryFindHarvestTarget_target(object, AutonomyLevelID::Super))
            _monsters.push_back(dragon);
        else
            co_await Frames(k_patience, token);
    }
    co_return false;
}

/// The next of the objects taken on, or another one; 0 if there is none. Forgets those that are gone.
uint64_t SuperAction_Component::NextTarget(size_t& index) {
    while (index < _drawnGuidList.size()) {
        if (Ref<DrawnObject> object = ObjectOf(_drawnGuidList[index])) {
            if (!object->_superMode) SetSuper(object, true);
            return _drawnGuidList[index++];
        }
        _drawnGuidList.erase(_drawnGuidList.begin() + ptrdiff_t(index));
    }
    Ref<DrawnObject> another = FindAnother();
    if (!another) return 0;
    Take(another);
    ++index;
    return another->Guid();
}

Ref<DrawnObject> SuperAction_Component::FindAnother() const {
    auto isFree = [this](const Ref<DrawnObject>& object) {
        return object && object->AvailableForGeneralUse() && object->HasHarvestCharges() &&
               !std::ranges::count(_drawnGuidList, object->Guid());
    };
    if (isBatch) {
        for (const auto& each : DrawnObject::Here().GuidMap)
            if (isFree(each.value) && each.value->Definition->RequiresCellPlacement &&
                !each.value->AsBeing() && each.value->Definition->CanDisplayBatchHarvest())
                return each.value;
    } else if (const auto* alike = DrawnObject::Here().DrawnObjectLists.TryGetValue(_definition)) {
        for (const Ref<DrawnObject>& object : *alike)
            if (isFree(object)) return object;
    }
    return nullptr;
}

void SuperAction_Component::Take(const Ref<DrawnObject>& object) {
    _drawnGuidList.push_back(object->Guid());
    SetSuper(object, true);
}
