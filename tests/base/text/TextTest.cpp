#include <gtest/gtest.h>

#include "core/app/SROptions.h"
#include "core/events/GameEvents.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiLabel.h"
#include "text/BadWordsDetection.h"
#include "text/HideLanguage.h"
#include "text/LanguageManager.h"
#include "text/LaterTerms.h"
#include "text/Localization_ObjectHiderShower.h"
#include "text/Localization_TextObjectToggler.h"
#include "text/ProfanityCheck.h"
#include "text/ScriptLocalization.h"
#include "text/TermLabel.h"
#include "text/TimeSpans.h"

namespace {
/// The packaged texts, and a few in other languages.
struct Texts : testing::Test {
    void SetUp() override {
        LanguageManager::Initialize();
        Localization::SetLanguageCode("en");
        Localization::Import("Script", "Term,de,en\nTime Limit,Zeit:,Time:\nWon,{#} gewonnen,{#} won\n");
    }
    /// Creates a component with this field set, on its own node.
    template <class T>
    static Ref<T> Add(const char* field, const char* value) {
        Ref<Node> node = Node::CreateInactive("part");
        if constexpr (std::is_same_v<T, TermLabel>) node->AddComponent<UiLabel>();
        Ref<T> part = node->AddComponent<T>();
        JsonReader().ReadFields(Json::MakeObject({{field, Json::Parse(value)}}), FieldsOf<T>(), part.Get());
        node->SetActive(true);
        return part;
    }
};
}  // namespace

TEST_F(Texts, MissingOnesAreReportedOnlyToDevelopers) {
    EXPECT_EQ(ScriptLocalization::Script::Time_Limit(), "Time:");
    EXPECT_EQ(ScriptLocalization::GetAdv("Script/None", "abc"), "");
    GameDebugHelper::S().isDebugMode = true;
    LogCapture log;
    EXPECT_EQ(ScriptLocalization::GetAdv("Script/Time Limit", "abc"), "Time:");
    ScriptLocalizationRegister::Register("Script/Known", "def");
    EXPECT_EQ(ScriptLocalization::GetAdv("Script/Known", "abc"), "[Script/Known]\ndef");
    EXPECT_EQ(log.Text(), "");
    EXPECT_EQ(ScriptLocalization::GetAdv("Script/None", "abc"), "[Script/None]\nabc");
    EXPECT_EQ(ScriptLocalization::GetAdv("Script/None"), "Script/None");
    EXPECT_TRUE(log.Has("没有找到该Term:[Script/None]对应"));
}

TEST_F(Texts, OfNewerFeaturesHaveAChineseFallback) {
    GameDebugHelper::S().isDebugMode = true;
    LaterTerms::Register();
    EXPECT_EQ(LaterTerms::CheckUnLocalizedKey(), std::vector<std::string_view>())
        << "the package contains all of them";
    EXPECT_NE(Localization::Get("Ads/MakeOrbForAds", "zh-CN"), Localization::Get("Ads/MakeOrbForAds", "en"));
}

TEST_F(Texts, TheWholeScreenChangesLanguageImmediately) {
    struct Faulty : Component, IFollowsLanguage {
        void ShowLanguage() override { throw InvalidOperation("a fault"); }
    };
    Node::Create("faulty")->AddComponent<Faulty>();
    Ref<TermLabel> label = Add<TermLabel>("term", R"("Script/Time Limit")"),
                   hidden = Add<TermLabel>("term", R"("Script/Time Limit")");
    hidden->GetNode()->SetActive(false);
    Ref<Node> foreign = Add<Localization_ObjectHiderShower>("m_showInNonEnglish", "true")->GetNode();
    Ref<Node> english = Add<Localization_ObjectHiderShower>("m_showInEnglish", "true")->GetNode();
    auto texts = [&] {
        return label->GetComponent<UiLabel>()->Text() + hidden->GetComponent<UiLabel>()->Text() +
               (foreign->IsActiveSelf() ? " foreign" : "") + (english->IsActiveSelf() ? " always" : "");
    };
    EXPECT_EQ(texts(), "Time:Time: always");
    LanguageManager::PlayerSelectedNewLanguage("Deutsch\r");
    EXPECT_EQ(texts(), "Zeit:Zeit: foreign always");
    LanguageManager::PlayerSelectedNewLanguage("English");
    EXPECT_EQ(texts(), "Time:Time: always");
}

TEST_F(Texts, OnlyARealChangeOfLanguageIsAnnounced) {
    static std::string heard;
    heard.clear();
    GameEventChangeLanguage::Listen([] { heard += "changed " + LanguageManager::CurrentLangaugeCode(); });
    GameEventSoldOutChanged::Listen([] { heard += ", sold out"; });
    for (const char* name : {"...", "English", "繁体中文", "繁体中文"})
        LanguageManager::PlayerSelectedNewLanguage(name);
    EXPECT_EQ(heard, "changed zh-TW, sold out");
    LanguageManager::PlayerSelectedNewLanguage("Klingon");
    EXPECT_EQ(LanguageManager::GetCurrentLanguageName(), "繁体中文");
    Localization::SetLanguageCode("fr-CA");
    EXPECT_EQ(LanguageManager::GetCurrentLanguageName(), "fr-CA");
}

TEST_F(Texts, PartsCanBeHiddenInOneLanguage) {
    Ref<Node> fromTheStart = Node::Create("a"), whenTold = Node::Create("b");
    fromTheStart->AddComponent<HideCN>();
    auto hider = whenTold->AddComponent<HideEN>();
    EXPECT_FALSE(fromTheStart->IsActiveSelf());
    EXPECT_TRUE(whenTold->IsActiveSelf());
    hider->HideSelf();
    EXPECT_FALSE(whenTold->IsActiveSelf());

    EXPECT_EQ(LanguageManager::GetLanguageIndex("Deutsch"), 1);
    EXPECT_EQ(LanguageManager::GetLanguageIndex("Klingon"), -1);
    EXPECT_EQ(LanguageManager::EnglishIndex(), -1);
    LanguageManager::TrySetEnglishIndex();
    EXPECT_EQ(LanguageManager::EnglishIndex(), 0);
    EXPECT_FALSE(LanguageManager::CurrentLanguageSupportsRichText());
    LanguageManager::LanguageCodesThatSupportRichText() = {"de", "en"};
    EXPECT_TRUE(LanguageManager::CurrentLanguageSupportsRichText());
    EXPECT_FALSE(LanguageManager::LanguageSupportsRichText("fr"));
}

TEST_F(Texts, FloatingTextsKeepTheTextAroundTheirTerm) {
    Ref<Node> node = Node::CreateInactive("text");
    Ref<TextMesh> mesh = node->AddComponent<TextMesh>();
    auto toggler = node->AddComponent<Localization_TextObjectToggler>();
    const FieldInfo* texts = FieldsOf<Localization_TextObjectToggler>().Find("texts");
    *static_cast<std::vector<Ref<TextMesh>>*>(texts->In(toggler.Get())) = {mesh};
    node->SetActive(true);
    toggler->SetText_ByLocKey("Script/Won", "+", "!", "3");
    EXPECT_EQ(mesh->Text(), "+3 won!");
    LanguageManager::PlayerSelectedNewLanguage("Deutsch");
    EXPECT_EQ(toggler->GetText(), "+3 gewonnen!");
    EXPECT_EQ(toggler->GetActiveTextGameObject(), node);
    toggler->SetText("5", "+");
    LanguageManager::PlayerSelectedNewLanguage("English");
    EXPECT_EQ(toggler->GetText(), "+5");
    EXPECT_EQ(Localization_TextObjectToggler::GetText_ByLocKey("Script/Won"), "{#} won");
    Ref<Node> empty = Node::Create("empty");
    empty->AddComponent<Localization_TextObjectToggler>();
    EXPECT_FALSE(empty->IsActiveSelf());
}

TEST_F(Texts, RichTextHasItsOwnMesh) {
    Ref<Node> node = Node::CreateInactive("text");
    Ref<TextMesh> plain = Node::Create("plain", node)->AddComponent<TextMesh>(),
                  rich = Node::Create("rich", node)->AddComponent<TextMesh>();
    auto toggler = node->AddComponent<Localization_TextObjectToggler>();
    auto& fields = FieldsOf<Localization_TextObjectToggler>();
    *static_cast<std::vector<Ref<TextMesh>>*>(fields.Find("texts")->In(toggler.Get())) = {plain};
    *static_cast<Ref<TextMesh>*>(fields.Find("richText")->In(toggler.Get())) = rich;
    LanguageManager::LanguageCodesThatSupportRichText() = {"de"};
    node->SetActive(true);
    toggler->SetText_ByLocKey("Script/Won");
    EXPECT_TRUE(toggler->IsPlainTextMeshActive());
    EXPECT_FALSE(toggler->IsRichTextActive());
    LanguageManager::PlayerSelectedNewLanguage("Deutsch");
    EXPECT_FALSE(toggler->IsPlainTextMeshActive());
    EXPECT_EQ(toggler->GetActiveTextGameObject(), rich->GetNode());
    EXPECT_EQ(rich->Text(), "{#} gewonnen");
}

TEST_F(Texts, RemainingTimesHaveTheirTwoLargestUnits) {
    Localization::Import("Script",
                         "Term,en\nTime_Both,{0} {1}\nTime_Day_Plural,{0} d\nTime_Hour_Plural,{0} h\n"
                         "Time_Minute_Plural,{0} min\nTime_Second_Plural,{0} s\n");
    for (auto [seconds, text] : {std::pair{137045, "1 d 14 h"},
                                 {82800, "23 h 0 min"},
                                 {7198, "1 h 59 min"},
                                 {60, "1 min 0 s"},
                                 {58, "58 s"},
                                 {-3, "0 s"}})
        EXPECT_EQ(TimeSpans::Format(seconds), text);
}

TEST(Names, OffensiveOnesAreDetected) {
    struct {
        const char* name;
        bool campRefuses, dragonRefuses;
    } cases[] = {
        {"Juniper", false, false},   {"Sh1th0le", true, false},      {"SHIT", true, true},
        {"s.h，i t", false, true},   {"sh-it", false, true},         {"Scunthorpe", false, true},
        {"Milfoil", false, true},    {"Twinkle", false, false},      {"Fvck1ng", true, true},
        {"Scunthorpes", true, true}, {"a!", false, false},           {"", false, false},
        {"ひまわり", false, false},  {"小狗屎蛋", false, true},      {"Сука", false, true},
        {"shΩit", true, true},       {"Grassy Marsh", false, false}, {"\xef\xbf\xbf\xff", false, false},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(ProfanityCheck::IsProfane(each.name), each.campRefuses) << each.name;
        EXPECT_EQ(BadWordsDetection::IsExistBadWords(each.name), each.dragonRefuses) << each.name;
    }
    EXPECT_EQ(ProfanityCheck::GetReducedInput("B4d-N@me, 2Ü!"), "bad-name zi");
    EXPECT_EQ(BadWordsDetection::Filter("Big S-h it, 狗屎!", '*'), "Big *-* **, **!");
    EXPECT_EQ(BadWordsDetection::Filter("bullshit", '*'), "********") << "overlapping words";
}

TEST_F(Texts, NoDragonGetsAnOffensiveNameAtBirth) {
    for (int i = 0; i < 280; ++i) {
        std::string name = ScriptLocalization::Get("DragonName/Name_" + std::to_string(i));
        EXPECT_NE(name, "") << i;
        EXPECT_FALSE(BadWordsDetection::IsExistBadWords(name)) << name;
    }
}
