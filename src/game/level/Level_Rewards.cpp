// What the player earned elsewhere, arriving on the board in bubbles.
#include <algorithm>
#include <cmath>
#include <vector>

#include "board/grid/Board.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "foundation/logging/LoggerManager.h"
#include "level/Level.h"
#include "loot/LootBundle.h"
#include "loot/LootOrb.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/ObjectEnums.h"
#include "save/engine/SaveLoad.h"
#include "save/records/LevelStatsRecord.h"
#include "save/records/TakeHomeRecords.h"

namespace {
Ref<DrawnObject> Enlarge(Ref<DrawnObject> orb) {
    if (!orb) throw InvalidOperation("there is no bubble for the rewards");
    orb->m_restingScale = orb->m_restingScale * 1.5f;
    orb->GetNode()->SetLocalScale(orb->m_restingScale);
    return orb;
}

const char* LabelOf(BringHomeType type) {
    switch (type) {
        case BringHomeType::EventCurrencyReward:
        case BringHomeType::EventBringHomeItem: return "Script/EventLevel_OrbRewardsLabel";
        case BringHomeType::EventFinalReward: return "Script/EventRewards";
        default: return "Script/Level_OrbRewardsLable";
    }
}

void TellDrop(const std::string& text) {
    LoggerManager::Logger().Debug(text, LoggerManager::NetWorkEventID);
}

/// The board doesn't list them yet in the frame in which they are made.
struct NewBubbles {
    std::vector<Ref<DrawnObject>> orbs;

    void Add(const Ref<DrawnObject>& orb) {
        std::erase_if(orbs, [](const Ref<DrawnObject>& other) { return !other || other->m_initialized; });
        orbs.push_back(orb);
    }
};

/// Returns where the other bubbles are or are flying to, on the grid. They need no cells, so two in one place
/// would hide each other.
std::vector<Vector2> PlacesOfOthers(const Ref<DrawnObject>& orb) {
    std::vector<Vector2> places;
    auto add = [&](const Ref<DrawnObject>& other) {
        if (!other || other == orb || !other->HasCategory(CategoryID::LootOrbs)) return;
        bool isFlying = other->State() == MatchStateID::SwoopingToOffGridLocation;
        places.push_back(Board::MapWorldToGrid(isFlying ? other->m_offGridSwoopTarget : other->Position2D()));
    };
    for (const Ref<DrawnObject>& other : DrawnObject::Here().OffGridObjects) add(other);
    for (const Ref<DrawnObject>& other : SceneStatic<NewBubbles>().orbs) add(other);
    return places;
}

constexpr float k_room = 1.9f;  // cells from one bubble to the next

/// Returns the distance to the nearest bubble in cells, at most `k_room`.
float RoomAt(Vector2 place, const std::vector<Vector2>& bubbles) {
    Vector2 here = Board::MapWorldToGrid(place);
    float room = k_room;
    for (Vector2 there : bubbles)
        room = std::min(room, std::max(std::abs(there.x - here.x), std::abs(there.y - here.y)));
    return room;
}

constexpr MetaCellSearch k_anywhere{.allowDead = true, .allowOccupied = true};

/// Returns the middle, or a place next to the bubbles there. If there are too many, returns the place with
/// the most room. None if there is no middle.
MetaCell PlaceAmong(const std::vector<Vector2>& bubbles, const MetaCell& middle,
                    const MetaCellSearch& search) {
    constexpr int k_farthest = 6;  // cells
    MetaCell best = middle;
    float most = 0;
    for (int radius = 0; middle && radius <= k_farthest && most < k_room; ++radius)
        for (const MetaCell& place : Board::Instance()->GetMetaCellRing(search, middle.Anchor(), radius))
            if (float room = RoomAt(place.Center, bubbles); room > most) {
                best = place;
                most = room;
            }
    return best;
}
}  // namespace

Ref<DrawnObject> Level::CreateLevelLootOrb(const List<SaveData_DrawnObject>& objects) {
    return Enlarge(LootOrb::Create(objects, CreateReason::CreateLevelLootOrb));
}
Ref<DrawnObject> Level::CreateLootOrb(const List<std::string>& prefabNames, CreateReason reason) {
    return Enlarge(LootOrb::Create(prefabNames, reason));
}

void Level::DropLevelLootOrb(Ref<DrawnObject> orb) {
    if (Ref<Node> glimmer = Globals::CreateFromPrefab("ParticleRoot_LevelLootOrb")) {
        glimmer->SetParent(orb->m_root);
        glimmer->SetLocalPosition({0, 0.3f, 0.2f});
    }
    SwoopOrbIntoView(orb);
}
void Level::SwoopOrbIntoView(Ref<DrawnObject> orb) {
    MetaCell middle = Board::Instance()->GetClosestMetaCellToScreenCenter();
    if (MetaCell place = PlaceAmong(PlacesOfOthers(orb), middle, k_anywhere))
        Globals::SwoopDropToMetaCell(orb, place, orb->Position2D());
    else
        Globals::SwoopDropToFreeMetaCell(orb);
    SceneStatic<NewBubbles>().Add(orb);
}
Vector2 Level::PlaceForOrb(Ref<DrawnObject> orb, Vector2 wanted) {
    SceneStatic<NewBubbles>().Add(orb);
    std::vector<Vector2> others = PlacesOfOthers(orb);
    Ref<Board> board = Board::Instance();
    // A bubble that stays over fog or the sea would be far from later ones, which come to land.
    if (board->GetCell(wanted) && RoomAt(wanted, others) >= k_room) return wanted;
    MetaCell middle(board->GetCellNear(wanted));
    MetaCell place = PlaceAmong(others, middle, {});
    // Without enough free land, it covers something.
    if (RoomAt(place.Center, others) < k_room) place = PlaceAmong(others, middle, k_anywhere);
    return place.Center;
}

namespace {
template <class T>
void Append(std::vector<T>& items, const std::vector<T>& more) {
    items.insert(items.end(), more.begin(), more.end());
}

/// Things that arrive together, for one reason.
struct Bubble {
    BringHomeType type;
    SaveData_BringHome content;
    bool isOfNoType = false;

    Ref<DrawnObject> Make() const {
        List<SaveData_DrawnObject> objects(content.m_drawnObjectsData);
        Ref<DrawnObject> orb = objects.IsEmpty() ? Level::CreateLootOrb(List(content.m_prefabs),
                                                                        CreateReason::CreateLevelLootOrb)
                                                 : Level::CreateLevelLootOrb(objects);
        if (!objects.IsEmpty())
            for (const std::string& prefabName : content.m_prefabs) LootOrb::AddTreasure(orb, prefabName);
        orb->SetLabel(LabelOf(type));
        orb->bringHomeType = type;
        orb->CustomLootBundle()->IsLevelReward = true;
        return orb;
    }
};

/// Things without a type, and those that are only names, go into the first bubble; the others follow in
/// the order in which their types first appear.
std::vector<Bubble> Sort(const SaveData_BringHome& waiting) {
    std::vector<Bubble> bubbles{{BringHomeType::Level, {}, true}};
    bubbles[0].content.m_prefabs = waiting.m_prefabs;
    for (const SaveData_DrawnObject& object : waiting.m_drawnObjectsData) {
        auto bubble = bubbles.begin();
        if (object.m_bringHomeType != BringHomeType::None)
            bubble = std::find_if(bubbles.begin() + 1, bubbles.end(),
                                  [&](const Bubble& other) { return other.type == object.m_bringHomeType; });
        if (bubble == bubbles.end()) bubble = bubbles.insert(bubble, {object.m_bringHomeType, {}});
        bubble->content.m_drawnObjectsData.push_back(object);
    }
    std::erase_if(bubbles, [](const Bubble& bubble) { return bubble.content.Count() == 0; });
    return bubbles;
}
}  // namespace

/// What fails stays on the list for next time.
void Level::BringHomeItems_CheckForAndDrop() {
    try {
        for (const Bubble& bubble : Sort(SaveLoad::LoadBringHomeData())) {
            Ref<DrawnObject> orb = bubble.Make();
            Append(DroppedRewards->m_drawnObjectsData, bubble.content.m_drawnObjectsData);
            Append(DroppedRewards->m_prefabs, bubble.content.m_prefabs);
            DropLevelLootOrb(orb);
            TellDrop("drop带到家园气泡" +
                     (bubble.isOfNoType ? "OtherList" : "dictList[" + EnumText(bubble.type) + "]") +
                     ".数量:" + std::to_string(bubble.content.Count()));
        }
    } catch (...) {
        TellDrop("drop带到家园气泡Error:" + CurrentErrorText());
    }
}

void Level::BringEventItems_CheckForDrop() {
    const std::string& eventId = Data.Stats().m_eventID;
    SaveData_BringEvent mine{.m_eventId = eventId};
    for (const SaveData_BringEvent& event : SaveLoad::LoadBringHomeData().m_drawnObjectsEvent)
        if (event.m_eventId == eventId) Append(mine.m_drawnObjectsData, event.m_drawnObjectsData);
    if (mine.m_drawnObjectsData.empty()) return;
    try {
        Ref<DrawnObject> orb = CreateLevelLootOrb(List(mine.m_drawnObjectsData));
        DroppedRewards->m_drawnObjectsEvent.push_back(mine);
        orb->SetLabel("Script/GiftTis");
        DropLevelLootOrb(orb);
        TellDrop("drop带到活动气泡.数量" + std::to_string(mine.m_drawnObjectsData.size()));
    } catch (...) {
        TellDrop("drop带到活动气泡.失败:" + CurrentErrorText());
    }
}
