#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/infobar/InfoBarTool.h"
#include "objects/merge/Rarity.h"
#include "tests/game/objects/merge/Merging.h"

struct Strips : Merging {
    void SetUp() override {
        Merging::SetUp();
        Put("Strip.node", R"({"name": "Strip",
            "Component_ObjectInfoBar": {"Bars": ["Bar"], "SwitchBarContainer": "."}, "children": [
            {"name": "Bar", "UiWidget": {},
             "Component_FunctionalBar": {"Label_Info": "Name", "BarGrid": "Tools", "Strip": "."}, "children": [
                {"name": "Name", "UiLabel": {}},
                {"name": "Tools", "UiLine": {}, "children": [
                    {"name": "Start", "InfoBarButton": {"tool": "Start"}, "UiButton": {"onClick": [".:Pressed"]}},
                    {"name": "Stop", "InfoBarButton": {"tool": "Stop"}, "UiButton": {"onClick": [".:Pressed"]}}]}]}]})");
        Play({"######"});
        bar = FindTemplate("Strip")->Create()->Find("Bar");
    }
    Ref<Node> bar;
};

TEST_F(Strips, ToolsThatExcludeEachOtherTakeTurns) {
    InfoBarTool::Add({"Start", [](DrawnObject& object) { return !object.InLockMode(); },
                      [](const Ref<DrawnObject>& object) { object->SetLockMode(true, false); }});
    InfoBarTool::Add({"Stop", [](DrawnObject& object) { return object.InLockMode(); },
                      [](const Ref<DrawnObject>& object) { object->SetLockMode(false, false); }});
    Component_ObjectInfoBar::ShowFor(Put("Seed", 1, 0));
    for (const char* name : {"Start", "Stop", "Start"}) {
        for (const Ref<Node>& tool : bar->Find("Tools")->Children())
            EXPECT_EQ(tool->IsActiveSelf(), tool->Name() == name) << tool->Name();
        bar->Find("Tools")->Find(name)->GetComponent<UiButton>()->Click();
    }
}

TEST_F(Strips, ARareThingsNameHasItsColours) {
    const Rarity rare{.Rareness = RarityID::Rare, .TextColor = {1, 0, 0}};
    Kind("Sprout").Rarity = &rare;
    auto name = bar->Find("Name")->GetComponent<UiLabel>();
    const TextStyle plain = name->Style();
    int x = 0;
    for (const char* kind : {"Seed", "Sprout", "Seed"}) {
        Component_ObjectInfoBar::ShowFor(Put(kind, ++x, 0));
        bool isRare = kind == std::string("Sprout");
        Color color = name->Style().color;
        EXPECT_EQ(color == plain.color, !isRare);
        if (isRare) EXPECT_GT(color.r, color.b + 0.2f);
    }
}
