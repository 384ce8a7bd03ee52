#include "objects/infobar/MagnetController.h"

#include <vector>

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/game/GameSettings.h"
#include "engine/core/Waits.h"
#include "engine/text/Localization.h"
#include "level/Level.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"

namespace {
bool CanBePulled(const DrawnObject& object) {
    using M = MatchStateID;
    for (M state : {M::BeingCarried, M::ReservedForMatch, M::ReservedForMatchRecheck, M::Matching,
                    M::FlyingToUI, M::Dying, M::Death, M::Icon, M::Keyhole, M::DrawOnly})
        if (object.State() == state) return false;
    return !object.IsStuck() && object.MayBeTaken();
}

/// Keeps objects that wait to be pulled out of merges. They are released however the magnet ends.
class Pulled {
public:
    explicit Pulled(List<Ref<DrawnObject>> objects) : m_objects(std::move(objects)) {
        for (const Ref<DrawnObject>& object : m_objects) object->_InMagnetStatus = true;
    }
    Pulled(const Pulled&) = delete;
    ~Pulled() {
        while (!IsEmpty()) Remove(m_objects.Last());
    }
    /// Objects sold or used up in the meantime don't count.
    bool IsEmpty() {
        m_objects.RemoveAll([](const Ref<DrawnObject>& object) { return !object; });
        return m_objects.IsEmpty();
    }
    Ref<DrawnObject> Last() { return m_objects.Last(); }
    void Remove(Ref<DrawnObject> object) {
        if (m_objects.Remove(object) && object) object->_InMagnetStatus = false;
    }

private:
    List<Ref<DrawnObject>> m_objects;
};

/// Ring by ring. Objects that are already near stay.
Task<> PullTo(MetaCell center, Ptr<MatchObjectDefinition> kind, bool withChain, List<Ref<DrawnObject>> group,
              CancelToken levelEnd) {
    Pulled waiting(std::move(group));
    Ref<Board> board = Board::Instance();
    MetaCellSearch search{.width = kind->WidthInTiles,
                          .height = kind->HeightInTiles,
                          .allowOverlapOfCenter = false,
                          .allowOccupied = true,
                          .allowSticky = false};
    int farthest = board->MaxCellCountToEdgeOfBoardFrom(center.Anchor());
    for (int radius = 0; radius <= farthest; ++radius) {
        List<MetaCell> free;
        for (const MetaCell& place : board->GetMetaCellRing(search, center.Anchor(), radius)) {
            if (place.OverlapOccupied()) continue;
            if (!place.Occupied())
                free.Add(place);
            else if (place.IsFullyOccupiedBy(kind, withChain))
                waiting.Remove(place.Anchor()->m_occupant);
        }
        for (const MetaCell& place : free) {
            if (waiting.IsEmpty()) co_return;
            if (place.Occupied()) continue;
            Ref<DrawnObject> next = waiting.Last();
            waiting.Remove(next);
            next->BeAttractedBy(place);
            co_await NextFrame(levelEnd);
        }
        if (waiting.IsEmpty()) co_return;
        co_await NextFrame(levelEnd);
    }
}
}  // namespace

List<Ref<DrawnObject>> MagnetController::GetObjectsLike(const DrawnObject& object, bool withChain) {
    Ptr<MatchObjectDefinition> kind =
        object.OriginalDefinition ? object.OriginalDefinition : object.Definition;
    List<Ptr<MatchObjectDefinition>> kinds;
    if (withChain && kind->ChainObj)
        for (int i = 0; i < kind->ChainObj->ChainSize; ++i) kinds.Add(kind->ChainObj->Chain[size_t(i)]);
    else
        kinds.Add(kind);
    List<Ref<DrawnObject>> found;
    for (const Ptr<MatchObjectDefinition>& one : kinds) {
        const auto* objects = DrawnObject::Here().DrawnObjectLists.TryGetValue(one);
        if (!objects) continue;
        for (const Ref<DrawnObject>& other : *objects)
            if (other && !other->Dead() && other->State() != MatchStateID::Keyhole) found.Add(other);
    }
    return found;
}

Task<> MagnetController::Start(Ref<DrawnObject> object, bool withChain) {
    GameSettings& settings = GameSettings::S();
    if (withChain ? settings.WormholeConfirm : settings.BlackHoleConfirm) {
        auto question = Make<ModalDialogDefinition_FocusObj>(
            "", Localization::Get(withChain ? "Misc/Magnet_AskFamily" : "Misc/Magnet_Ask"),
            withChain ? "WormholeConfirmTips" : "BlackholeConfirmTips");
        question->FocalObject = object->PrefabName;
        question->ShowRaysForFocalObject = true;
        if (!(co_await PopupManager::ShowAsyncThird(question)).value_or(false)) co_return;
    }
    if (!std::exchange(settings.BlackHoleTipsSeen, true))
        co_await PopupManager::ShowAsyncThird(ModalDialogDefinition::Create("ModalDialogBlackHoleTips"));
    if (object) co_await Magnet(object, withChain);
}

Task<> MagnetController::Magnet(Ref<DrawnObject> object, bool withChain) {
    if (object->IsOrnament()) co_return;
    if (!object || !object->Definition->CanDisplayMagNet() || !object->Footprint()) co_return;
    object->m_looksAgain = false;  // gathering must not merge it, even if the player has just put it there
    MetaCell center = object->Footprint();
    CancelToken levelEnd = DrawnObject::CurrentLevel()->GetLevelEndCancellationTokenSource();

    // Objects of one size find their places together.
    std::vector<List<Ref<DrawnObject>>> groups;
    for (const Ref<DrawnObject>& other : GetObjectsLike(*object, withChain)) {
        if (other == object || !CanBePulled(*other)) continue;
        auto group = std::ranges::find_if(groups, [&](const List<Ref<DrawnObject>>& one) {
            return one[0]->Definition->IsSameSize(*other->Definition);
        });
        if (group == groups.end()) group = groups.insert(group, List<Ref<DrawnObject>>());
        group->Add(other);
    }
    for (List<Ref<DrawnObject>>& group : groups) {
        group.RemoveAll([](const Ref<DrawnObject>& other) { return !other; });
        if (group.IsEmpty()) continue;
        Ptr<MatchObjectDefinition> kind = group[0]->Definition;
        co_await PullTo(center, kind, withChain, std::move(group), levelEnd);
    }
}
