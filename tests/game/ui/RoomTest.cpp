#include <sstream>

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/templates/Template.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiAnchor.h"
#include "engine/ui/UiLabel.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/UIPanelManager.h"
#include "tests/base/save/PlayedGame.h"
#include "text/LanguageManager.h"
#include "text/TermLabel.h"
#include "worldmap/discoveries/ScrollItem_ItemDiscovered.h"

namespace {
/// Texts without enough room are cut, which the log reports.
struct RoomForTexts : PlayedGame {
    void SetUp() override {
        PlayedGame::SetUp();
        PlayInCamp();
        Localization::Initialize();
    }
    static Ref<Node> Add(std::string_view name) {
        return AddChild(UIPanelManager::Instance()->ModalPanel, FindTemplate(name));
    }
    static std::string Cut(const LogCapture& log) {
        std::string cut;
        std::istringstream lines(log.Text());
        for (std::string line; std::getline(lines, line);)
            if (line.find("there is no room in") != line.npos) cut += line + "\n";
        return cut;
    }
};
}  // namespace

TEST_F(RoomForTexts, IsThereInAllTemplatesAndLanguages) {
    constexpr std::string_view k_ending = ".node";
    LogCapture log;
    int count = 0;
    for (const std::string& file : Files::List(Places::Package())) {
        if (!file.ends_with(k_ending)) continue;
        std::string name = file.substr(0, file.size() - k_ending.size());
        if (!FindTemplate(name)->Prototype()->GetComponentInChildren<TermLabel>(true)) continue;
        Ref<Node> node = Add(name);
        node->ForEachInTree(true, [](Node& part) { part.SetActive(true); });  // only then anchors set sizes
        UiAnchor::ApplyAll();
        for (const auto& language : LanguageManager::LocalizedLanguageNameToCode) {
            Localization::SetLanguageCode(language.code);
            for (const auto& term : node->GetComponentsInChildren<TermLabel>()) {
                term->ShowLanguage();
                term->GetComponent<UiLabel>()->Layout();
                ++count;
            }
        }
        Destroy(node);
    }
    EXPECT_GT(count, 5000);
    EXPECT_EQ(Cut(log), "");
}

TEST_F(RoomForTexts, IsThereForAllThingsOnTheirCardAndInTheStrip) {
    Ref<Node> card = Add("NGUI_ItemDiscovered_Scroll_Item");
    Ref<Component_ObjectInfoBar> strip = Component_ObjectInfoBar::Instance();
    LogCapture log;
    for (const auto& language : LanguageManager::LocalizedLanguageNameToCode) {
        Localization::SetLanguageCode(language.code);
        for (const auto& kind : MatchObjectDefinition::S().owned) {
            if (!kind->HasChain) continue;
            kind->m_discoveryState = DiscoveryItemStateID::Discovered;
            card->GetComponent<ScrollItem_ItemDiscovered>()->SetInfo(kind.get(), false);
            strip->ShowForDefinition(*kind);
            for (const Ref<Node>& place : {card, strip->GetNode()})
                for (const auto& label : place->GetComponentsInChildren<UiLabel>(true)) label->Layout();
        }
    }
    EXPECT_EQ(Cut(log), "");
}
