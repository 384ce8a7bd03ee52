#include "worldmap/Component_MapStarSet.h"

#include <algorithm>

#include "core/app/Faults.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/TextMesh.h"
#include "engine/templates/Template.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "level/ConfigMgr.h"
#include "level/LevelDataManager.h"
#include "level/NecessaryLevelData.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/ProgressRecords.h"
#include "text/ScriptLocalization.h"
#include "worldmap/WorldMapLocation.h"
#include "worldmap/WorldMapManager.h"

namespace Texts = ScriptLocalization::Script;

void Component_MapStarPair::Describe(Fields<Component_MapStarPair>& fields) {
    fields.Add<&Component_MapStarPair::Star_Unfilled>();
    fields.Add<&Component_MapStarPair::Star_Filled>();
}
void Component_MapStarPair::SetStarFill(bool filled) {
    Show(Star_Filled, filled);
    Show(Star_Unfilled, !filled);
}

float Component_MapStarPair::Width() const {
    auto picture = Star_Unfilled->GetComponent<SpriteRenderer>();
    return picture->LocalBounds().Size().x * Star_Unfilled->LocalScale().x * GetNode()->LocalScale().x;
}

void Component_MapStarSet::Describe(Fields<Component_MapStarSet>& fields) {
    fields.Add<&Component_MapStarSet::decideByMe>().Add<&Component_MapStarSet::startSpace>();
    fields.Add<&Component_MapStarSet::dynamicMode>();
}

void Component_MapStarSet::Start() {
    if (dynamicMode) return MakePairs();
    auto marker = GetComponentInParent<WorldMapLocation>();
    if (!marker) {
        ReportFault(GetNode()->Parent()
                        ? "Component_MapStarSet could not find WorldMapLocation in parent hierarchy."
                        : "Component_MapStarSet seems to have no parent! It should be attached to a "
                          "WorldMapLocation.");
        return Destroy(GetNode());
    }
    if (marker->IsAHomeArea()) return Destroy(GetNode());
    const NecessaryLevelData* level = marker->ActiveLevelData();
    SetLocation(level ? level->DisplayStars() : 0, level ? k_most : 0, marker->IsSecret());
}

void Component_MapStarSet::SetLocation(int displayStars, int maxStars, bool isSecret) {
    MakePairs();
    Show(GetNode(), maxStars > 0 && !isSecret);
    Fill(std::min(displayStars, maxStars));
    // A single star is in the middle.
    for (int i = 0; i < m_starPairs.Count(); ++i) Show(m_starPairs[i]->GetNode(), maxStars > 1 || i == 1);
    if (maxStars == 1 && m_starPairs.Count() > 1) m_starPairs[1]->SetStarFill(displayStars > 0);
}
void Component_MapStarSet::Fill(int stars) {
    for (int i = 0; i < m_starPairs.Count(); ++i) m_starPairs[i]->SetStarFill(i < stars);
}

void Component_MapStarSet::MakePairs() {
    constexpr Vector3 k_secondVersionScale{2, 2, 1};
    if (!m_starPairs.IsEmpty()) return;
    bool isSecondVersion = WorldMapManager::IsSecondVersion();
    Ptr<Template> pair = FindTemplate(isSecondVersion ? "MapLevel_StarPair_worldv2" : "MapLevel_StarPair");
    for (int i = 0; i < k_most; ++i) {
        Ref<Node> made = AddChild(GetNode(), pair);
        auto star = made ? made->GetComponent<Component_MapStarPair>() : nullptr;
        if (!star) return;
        if (isSecondVersion) made->SetLocalScale(k_secondVersionScale);
        m_starPairs.Add(star);
    }
    float way = WayToNext();
    for (int i = 0; i < k_most; ++i)
        m_starPairs[i]->GetNode()->SetLocalPosition({way * (float(i) - float(k_most - 1) / 2), 0});
}
float Component_MapStarSet::WayToNext() const {
    return decideByMe ? 2 * startSpace : m_starPairs[0]->Width();
}

// ---- The camp ----

void CampMapStarTally::Start() {
    auto marker = GetComponentInParent<WorldMapLocation>();
    if (!marker)
        return ReportFault(
            "CampMapStarTally script is on an object that doesn't have any parent with a World Map "
            "Location.");
    int stars = marker->IsAHomeArea() ? ZoSaveLoad::LoadHomeStats().m_starsEarned : 0;
    auto text = GetComponentInChildren<TextMesh>();
    if (!text)
        return ReportFault(
            "CampMapStarTally: the text component needed to display the star "
            "count is missing");
    text->SetText(std::to_string(stars));
    text->GetNode()->SetLocalPosition({text->LocalBounds().Size().x / 2, 0});  // right next to the star
    Show(GetNode(), stars > 0);
}

void Component_NGUI_ToUnlockCamp::Describe(Fields<Component_NGUI_ToUnlockCamp>& fields) {
    fields.Add<&Component_NGUI_ToUnlockCamp::m_container>();
    fields.Add<&Component_NGUI_ToUnlockCamp::m_label>();
}

void Component_NGUI_ToUnlockCamp::Start() {
    constexpr const char* k_opens = "Level_Start_4";
    constexpr int k_levelsToWin = 4;
    if (!ConfigMgr::Instance()->HasLevelData("Level_Grasslands_2")) {
        ReportFault(
            "Component_NGUI_ToUnlockCamp cannot find level that unlocks camp in level data: "
            "Level_Grasslands_2");
        return Destroy(Ref<Component>(this));
    }
    int won = LevelDataManager::GetNumLevelsWon(), left = k_levelsToWin - won;
    if (won < 2 || left <= 0 || WorldMapManager::IsLevelCompleted(k_opens)) return Show(GetNode(), false);
    std::string text = Format(Texts::ToUnlockCamp(), left);
    if (left == 1) {
        std::string many = Texts::GameLevel_Plural(), one = Texts::GameLevel_Singular();
        for (size_t at = 0; !many.empty() && (at = text.find(many, at)) != text.npos; at += one.size())
            text.replace(at, many.size(), one);
    }
    SetText(m_label, text);
    Show(m_container, true);
}
