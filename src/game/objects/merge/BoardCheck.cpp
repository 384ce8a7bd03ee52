#include "objects/merge/BoardCheck.h"

#include <unordered_set>

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/motion/Tweens.h"
#include "engine/platform/App.h"
#include "engine/platform/Device.h"
#include "engine/platform/Launch.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/LockCheck.h"
#include "objects/merge/LookCheck.h"
#include "objects/merge/MasterObjectMover.h"
#include "objects/merge/MatchObjectDefinition.h"

namespace {
struct Faults {
    std::string text;

    void Expect(bool isTrue, const DrawnObject& object, const char* what) {
        if (!isTrue) text += object.ToString() + " in state " + EnumText(object.State()) + " " + what + "\n";
    }
    void CheckPlace(const Ref<DrawnObject>& object) {
        const MetaCell& place = object->Footprint();
        if (place)
            for (const Ref<Cell>& cell : place.Cells())
                Expect(cell->m_occupant == object || cell->m_overlapOccupant == object, *object,
                       "isn't in its own cells");
        Expect(object->State() != MatchStateID::PostSwoopStillSelected || object->Selected(), *object,
               "is still held in the air");
        Expect(!place || !object->Dead() || place.Dead(), *object, "is dead on living land");
        if (!object->Idle() || !object->RequiresCellPlacement()) return;
        Expect(bool(place), *object, "has no cell");
        Expect(!place || (object->Position2D() - place.Center).Length() < 0.01f ||
                   object == MasterObjectMover::Instance().ActiveObject() ||
                   Tweens::IsRunning(object->m_root, "DropFromCarry"),
               *object, "isn't drawn on its cell");
    }
    void CheckOccupant(const Cell& cell, const Ref<DrawnObject>& object) {
        if (!object) return;
        const MetaCell& place = object->Footprint();
        Expect(place.m_xCellIndexLowerLeft <= cell.m_xIndex && cell.m_xIndex <= place.CellIndex_Right() &&
                   place.m_yCellIndexLowerLeft <= cell.m_yIndex && cell.m_yIndex <= place.CellIndex_Top(),
               *object, "is in a cell that it doesn't cover");
        Expect(!object->m_initialized || DrawnObject::Here().GuidMap.ContainsKey(object->Guid()), *object,
               "isn't on any list");
    }
};
}  // namespace

std::string BoardFaults() {
    Faults faults;
    const auto& kinds = DrawnObject::Here().DrawnObjectLists;
    std::unordered_set<const DrawnObject*> wanted;  // objects claimed for a merge
    for (const auto& kind : kinds)
        for (const Ref<DrawnObject>& object : kind.value) {
            if (!object) return "an object is gone that is on the list of " + kind.key->PrefabName + "\n";
            for (const Ref<DrawnObject>& partner : object->MatchPartners()) wanted.insert(partner.Get());
        }
    for (const auto& kind : kinds)
        for (const Ref<DrawnObject>& object : kind.value) {
            faults.CheckPlace(object);
            bool isClaimed = object->State() == MatchStateID::ReservedForMatch,
                 isWanted = wanted.contains(object.Get()) && object->State() != MatchStateID::Matching;
            faults.Expect(isClaimed == isWanted, *object, "is reserved for nothing, or free for a merge");
        }
    for (const Ref<Cell>& cell : Board::Instance()->AllCells) {
        faults.CheckOccupant(*cell, cell->m_occupant);
        faults.CheckOccupant(*cell, cell->m_overlapOccupant);
    }
    return faults.text;
}

void EndScriptOnFault() {
    const LaunchOptions& options = LaunchOptions::Get();
    bool isScript = options.isHeadless && !options.script.empty() && Build::IsDevelopment();
    if (!(isScript || DEBUG::S().CheckErrors_ThisIsASlowOperation) || App::IsQuitting()) return;
    std::string faults = Game::S().GameState == GameStateID::InLevel ? BoardFaults() : "";
    if (!faults.empty()) faults = "the board is inconsistent:\n" + faults;
    faults += LocksLeftOn();
    if (std::string odd = OddLooksAtRest(); !odd.empty()) faults += "some look odd at rest:\n" + odd;
    if (faults.empty()) return;
    if (!isScript) return ReportFault(faults);
    LogError(faults);
    App::Quit(1);
}
