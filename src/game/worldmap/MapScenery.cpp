#include "worldmap/MapScenery.h"

#include <cmath>

#include "data/RowReader.h"
#include "engine/templates/Template.h"
#include "engine/ui/Ui.h"
#include "fx/motion/Tween.h"
#include "level/NecessaryLevelData.h"
#include "popups/ToastMgr.h"
#include "text/ScriptLocalization.h"
#include "worldmap/LocationLevels.h"

void MapStitches::Describe(Fields<MapStitches>& fields) {
    fields.Add("places", &MapStitches::m_places).Add("stitch", &MapStitches::m_stitch);
    fields.Add("distance", &MapStitches::m_distance).Add("free", &MapStitches::m_free);
}
void MapStitches::Awake() {
    for (size_t i = 1; i < m_places.size(); ++i) {
        Vector2 start = m_places[i - 1], way = m_places[i] - start;
        float room = way.Length() - 2 * m_free;
        int count = std::max(ToInt(room / m_distance), 1);
        for (int each = 0; each < count; ++each) {
            Ref<Node> stitch = AddChild(GetNode(), m_stitch);
            if (!stitch) return;
            Vector2 place =
                start + way * ((m_free + (float(each) + 0.5f) * room / float(count)) / way.Length());
            stitch->SetLocalPosition(Vector3(place));
            stitch->SetLocalAngles({0, 0, std::atan2(way.y, way.x) * 57.29578f});
        }
    }
}

void WorldMap_PlaceZ::Describe(Fields<WorldMap_PlaceZ>& fields) {
    fields.Add<&WorldMap_PlaceZ::InvertSort>().Add<&WorldMap_PlaceZ::AdditionalZPush>();
}
void WorldMap_PlaceZ::Place() {
    constexpr float k_lowest = 18, k_highest = 25;  // range on the map, converted to 0 to 1
    Vector3 place = GetNode()->Position();
    float share = (place.y - k_lowest) / (k_highest - k_lowest);
    GetNode()->SetPosition({place.x, place.y, (InvertSort ? 1 - share : share) + AdditionalZPush});
}

void MapEnd::Describe(Fields<MapEnd>& fields) {
    fields.Add("levelID", &MapEnd::m_levelID);
}
void MapEnd::Start() {
    Show(GetNode(), NecessaryLevelData::Of(m_levelID).EverCompleted());
}

void MapCloud::Describe(Fields<MapCloud>& fields) {
    fields.Add("levelID", &MapCloud::m_levelID);
}
void MapCloud::Start() {
    Show(GetNode(), !LocationLevels{m_levelID, ""}.IsUnlocked());
}
void MapCloud::On_GameObject_Tapped() {
    Tween::PunchPosition(GetNode(), "CloudTapped", 0.5f, 0.12f, 0);
    ToastMgr::Toast(ScriptLocalization::Script::EventStagelIndex_1());
}
