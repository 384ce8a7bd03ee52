#include <gtest/gtest.h>

#include "data/LoadedXmlData.h"
#include "devtools/ConsoleCommands.h"
#include "devtools/LowFramerateSimulator.h"
#include "devtools/Note.h"
#include "devtools/Register.h"
#include "devtools/SavedGameRecords.h"
#include "devtools/SelfTests.h"
#include "devtools/TemplateAids.h"
#include "devtools/TestTask.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/platform/DeveloperPanel.h"
#include "foundation/logging/ZoLogger.h"

TEST(DeveloperTools, TheGamesSelfTestsPass) {
    LogCapture log;
    EXPECT_TRUE(RunSelfTests()) << log.Text();
}

TEST(DeveloperTools, OtherSelfTestsReportTheirFindings) {
    LogCapture log;
    EXPECT_FALSE(RunIntKeysTest());
    EXPECT_TRUE(log.Has("the JSON reader does not accept integer keys"));
    for (bool withValue : {true, false}) EXPECT_EQ(RunTest_Boxing(withValue), 4);
}

TEST(DeveloperTools, WaitingForATaskContinuesWithItsSuccessor) {
    LogCapture log;
    Node::Create("Waiting")->AddComponent<TestTask>();
    auto lines = [&](int seconds) {
        for (int i = 0; i < seconds * 60; ++i) RunFrame();
        std::string text = log.Text();
        int count = 0;
        for (size_t at = 0; (at = text.find("1 = Waiting ,2 = Waiting", at)) != text.npos; ++at) ++count;
        return count;
    };
    EXPECT_EQ(lines(3), 0);
    EXPECT_EQ(lines(2), 1);
    EXPECT_EQ(lines(4), 2);
}

TEST(DeveloperTools, EditorAidsDoNothingInTheGame) {
    Ref<Node> node = Node::Create("Aids");
    node->AddComponent<KeyObjectDebugTool>();
    node->AddComponent<MapLevelEditorHelper>();
    RunFrame();
    EXPECT_TRUE(node->IsActiveSelf());
    node->AddComponent<UIDebugChooseProfile>();
    EXPECT_FALSE(node->IsActiveSelf());
}

TEST(DeveloperTools, NotesAreReadBackFromTheirXml) {
    Ref<Node> node = Node::Create("Gate");
    Ref<Note> note = node->AddComponent<Note>(), copy = Node::Create("Copy")->AddComponent<Note>();
    note->text = "opens <late>";
    note->tags = {"door", "later"};
    note->scrollPos = {1.5f, -2};
    note->expanded = false;
    auto document = Make<XmlDataItem>();
    Shared<XmlDataItem> element = note->GetNode(document);
    EXPECT_EQ(element->Name, "Note");
    EXPECT_EQ(element->Attribute("tags"), "door;later");
    element->Attributes.Set("height", "tall");
    copy->SetNode(*element);
    EXPECT_EQ(copy->text, note->text);
    EXPECT_EQ(copy->tagsStr, "door; later");
    EXPECT_EQ(copy->scrollPos, note->scrollPos);
    EXPECT_FALSE(copy->expanded);
    EXPECT_EQ(copy->height, 45) << "tall isn't a number";
    note->isOfTemplate = true;
    EXPECT_EQ(note->title(), "Template: Gate");
}

TEST(DeveloperTools, SavedGamesHaveReadableMetadata) {
    const char* row =
        R"({"id":{"value":"7"},"gameData":{"save":"x","metadata":"{\"date\":\"May\",\"stars\":3,)"
        R"(\"dragonPower\":5000000000}"},"createdAt":1.5,"updatedAt":2.5,"idMappings":)"
        R"({"quillUserId":"q","tesselUserId":"t","cloudSaveGameDataId":"c"}})";
    auto read = FromJsonText<savedgames::Row>(row);
    ASSERT_TRUE(read);
    EXPECT_EQ(ToJson(*read).Text(), row);
    EXPECT_EQ(read->gameData.GetMetadata().dragonPower, 5'000'000'000);
    for (const char* metadata : {"", "{", "[1]"})
        EXPECT_EQ(savedgames::GameData({.metadata = metadata}).GetMetadata().stars, 0) << metadata;
}

TEST(DeveloperTools, TheServicesLogCanBeSwitchedOn) {
    auto hears = [](const char* category, const char* text) {
        LogCapture log;
        ZoLogger::GetLogWriter(category).Info(text);
        return log.Has(std::string("[Info] [") + category + "] " + text);
    };
    auto use = [](const char* option, const char* value) { DeveloperPanel::Use(option, value); };
    AddGeneralOptions();
    EXPECT_FALSE(hears("Store", "begins"));
    use("ServicesLog", "True");
    EXPECT_TRUE(hears("Store", "begins"));
    use("ServicesLogRule", "Store.info=false");
    EXPECT_FALSE(hears("Store", "begins"));
    EXPECT_TRUE(hears("Shop", "begins"));
    EXPECT_THROW(use("ServicesLogRule", "Store"), FormatError);
    use("ServicesLog", "False");
    EXPECT_FALSE(hears("Shop", "begins"));
}

TEST(DeveloperTools, WorkIsAddedUntilFramesAreAsSlowAsWanted) {
    Ref<LowFramerateSimulator> simulator = Node::Create("Slow")->AddComponent<LowFramerateSimulator>();
    auto after = [&](float frameRate) {
        simulator->Measure(1 / frameRate);
        return simulator->WasterLoops();
    };
    EXPECT_EQ(after(60), 10000);
    EXPECT_EQ(after(6), 20000);
    EXPECT_EQ(after(5.1f), 20000) << "it is close enough";
    EXPECT_EQ(after(3), 10000);
    EXPECT_EQ(after(3), 0);
    EXPECT_EQ(after(3), 0);
}

TEST(DeveloperTools, ASimulatedBackKeyIsPressedForExactlyOneFrame) {
    auto isPressed = [] {
        RunFrame();
        bool first = ConsoleCommands::IsBackPressSimulated();
        EXPECT_EQ(ConsoleCommands::IsBackPressSimulated(), first);
        return first;
    };
    ConsoleCommands::S().TEST_SimulateAndroidBackButtonPress = true;
    EXPECT_FALSE(isPressed()) << "others may have asked earlier in this frame";
    EXPECT_TRUE(isPressed());
    EXPECT_FALSE(isPressed());
}
