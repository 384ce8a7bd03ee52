#include "worldmap/DragonBreedLoader.h"

#include <tuple>

#include "core/game/SavedParts.h"
#include "creatures/MonsterDefinition.h"
#include "data/RowReader.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/ProgressRecords.h"

namespace {
constexpr const char* k_table = ExcelTextDatabase::kBreeds;
constexpr std::string_view k_firstSeen = "Grass";

struct BreedRow {
    TermName id;  // its chain
    MonsterTypeID type = MonsterTypeID::NONE;
    RarityID rarity = RarityID::NONE;
    TermName shortNameKey;
    int sortOrder = 0;
    std::string img;
    std::optional<int> sort;
    int hidden = 0;

    static void Describe(Fields<BreedRow>& fields) {
        fields.Add("Breed Chain ID", &BreedRow::id).Add("Type", &BreedRow::type);
        fields.Add("Rarity", &BreedRow::rarity).Add("Short Name Key", &BreedRow::shortNameKey);
        fields.Add("Sort Order", &BreedRow::sortOrder).Add("Image", &BreedRow::img);
        fields.Add("Sort", &BreedRow::sort).Add("Hidden", &BreedRow::hidden);
    }
};
}  // namespace

void DragonBreedLoader::Register() {
    RegisterTable<BreedRow>(k_table);
    SavedParts<SaveData_Tutorial>::Register(LoadScriptID::LoadTutorial, ZoSaveLoad::TUTORIAL);
    SaveFileKind::Register<SaveData_DragonBook>("DragonBook");
    LoadScript::Read(LoadScriptID::LoadBreeds, &DragonBreedLoader::Load);
}

void DragonBreedLoader::Load() {
    Statics loaded;
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(k_table)) {
        auto row = ReadRow<BreedRow>(cells);
        loaded.breeds.Add({row.id, EnumText(row.type), row.rarity, row.shortNameKey, row.sortOrder});
        if (row.sort.value_or(-1) < 0) continue;
        DragonHead head{row.id, row.img, *row.sort, row.img == k_firstSeen, row.hidden == 1};
        loaded.HeadMap.Add(row.id, head);
        loaded.HeadList.Add(head);
    }
    loaded.HeadList.Sort([](const DragonHead& a, const DragonHead& b) {
        return std::tuple(!a.isSeen, a.sort, a.id) < std::tuple(!b.isSeen, b.sort, b.id);
    });
    S() = std::move(loaded);
}

std::string DragonBreedLoader::GetChainIDByImg(const std::string& img) {
    for (const DragonHead& head : S().HeadList.Items())
        if (head.img == img) return head.id;
    return "Chain/Grass Dragons";
}
