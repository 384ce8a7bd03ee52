#include "worldmap/tips/CinematicsData.h"

#include "core/game/LoadScript.h"
#include "data/RowReader.h"

namespace {
struct Statics {
    UberDictionary<std::string, CinematicsData> CinematicsDefinitions{"Cinematics Definitions",
                                                                      "CinematicsData.cs"};
};

void LoadData() {
    auto& definitions = Static<Statics>().CinematicsDefinitions;
    definitions.Clear();
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(ExcelTextDatabase::kCinematics))
        if (auto row = ReadRow<CinematicsData>(cells); !row.ID.empty()) definitions.Add(row.ID, row);
}
}  // namespace

void CinematicsData::Describe(Fields<CinematicsData>& fields) {
    using T = CinematicsData;
    fields.Add("Cinematics ID", &T::ID).Add("Screen Takeover ID", &T::screenTakeoverId);
    fields.Add("Timing", &T::timing).Add<&T::Zoom>();
    fields.Add<&T::ScreenPositionX>().Add<&T::ScreenPositionY>();
    fields.Add("Target Name", &T::TargetName).Add("Level ID", &T::LevelId);
    fields.Add("Transition Duration", &T::TransitionDuration);
    fields.Add("Cinematic Duration", &T::CinematicDuration).Add("Custom Call", &T::CustomAnimationId);
}

Ptr<const CinematicsData> CinematicsData::Find(const std::string& id) {
    return Static<Statics>().CinematicsDefinitions.TryGetValue(id);
}

void CinematicsData::Register() {
    RegisterTable<CinematicsData>(ExcelTextDatabase::kCinematics);
    LoadScript::Read(LoadScriptID::CinematicsData, &LoadData);
}
