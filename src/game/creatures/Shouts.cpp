#include "creatures/Shouts.h"

#include "core/app/Faults.h"
#include "core/game/LoadScript.h"
#include "core/objects/Globals.h"
#include "data/RowReader.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/text/Localization.h"
#include "fx/FloatingText.h"
#include "objects/merge/DrawnObject.h"

namespace {
struct Row {
    std::optional<ShoutCategoryID> category;
    TermName text;

    static void Describe(Fields<Row>& fields) {
        fields.Add("Category", &Row::category).Add("Loc Key", &Row::text);
    }
};

struct Loaded {
    UberDictionary<ShoutCategoryID, List<std::string>> ShoutSets{"ShoutSets", "Shouts.cs"};  // terms
    bool isRead = false;
};

struct LastShout {
    Vector2 place;
    double time = -1000;  // seconds
};

/// Of several close together, only one shouts at a time, to keep it readable.
bool IsDrownedOut(Vector2 place) {
    constexpr float k_near = 3;
    constexpr double k_pause = 1.5;
    LastShout& last = Static<LastShout>();
    double now = Time::GameTime();
    if (now - last.time < k_pause && (place - last.place).Length() < k_near) return true;
    last = {place, now};
    return false;
}
}  // namespace

void Shouts::Register() {
    RegisterTable<Row>(ExcelTextDatabase::kShout);
    LoadScript::Read(LoadScriptID::Shouts, &LoadShouts);
}

void Shouts::LoadShouts() {
    Loaded& loaded = Static<Loaded>();
    if (std::exchange(loaded.isRead, true)) return;
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(ExcelTextDatabase::kShout)) {
        auto row = ReadRow<Row>(cells);
        if (!row.category) continue;
        if (!loaded.ShoutSets.ContainsKey(*row.category)) loaded.ShoutSets.Set(*row.category, {});
        loaded.ShoutSets.TryGetValue(*row.category)->Add(row.text);
    }
}

std::string Shouts::GetShout(ShoutCategoryID category) {
    const List<std::string>* terms = Static<Loaded>().ShoutSets.TryGetValue(category);
    if (terms) return "\"" + Localization::Get(Globals::RandomElement(*terms)) + "\"";
    ReportFault("No shout exists of category: " + EnumText(category));
    return {};
}

void Shouts::Shout(ShoutCategoryID category, ShoutPrefabID prefab, Ref<DrawnObject> aboveObject) {
    if (std::string text = GetShout(category); !text.empty()) Shout(text, prefab, aboveObject);
}
void Shouts::Shout(const std::string& text, ShoutPrefabID prefab, Ref<DrawnObject> aboveObject) {
    Bounds drawn = aboveObject->DrawnBounds();
    if (IsDrownedOut(drawn.Center())) return;
    FloatingText::CreateOverheadSpeech(text, {drawn.Center().x, drawn.max.y, aboveObject->Z()},
                                       aboveObject->m_localPositionAnimTarget, EnumText(prefab));
}
