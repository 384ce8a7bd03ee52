#include <gtest/gtest.h>

#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/EngineRandom.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Places.h"
#include "engine/platform/Device.h"
#include "engine/script/Console.h"
#include "engine/script/PlayScript.h"
#include "engine/templates/SceneLoader.h"
#include "level/GameActionHandler.h"
#include "level/Level.h"
#include "level/LevelUtils.h"
#include "localserver/LocalServer.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/Rarity.h"
#include "server/client/GameServer.h"
#include "services/analytics/AnalyticsService.h"

namespace {
/// The reports to the analytics, as "merge Flower_2 Level_Home".
struct Reports : AbstractAnalyticsAdapter {
    std::string GetImplementationId() const override { return "test"; }
    void Start() override { m_isReady = true; }
    void TrackEvent(const std::string& event, const Values& values) override {
        ++told[event + " " + values.Get("item_id") + " " + values.Get("level")];
    }
    std::map<std::string, int> told;
};

struct TenMinutes : testing::Test {
    void Play(const std::string& lines) {
        auto script = Make<PlayScript>(lines, Places::Data());
        Task<> play = script->Play();
        while (!play.IsDone()) RunFrame();
        play.Result();
    }
    /// Plays like a good player, who closes popups that open by themselves.
    void PlayOn(int seconds) {
        Play("autoplay " + std::to_string(seconds));
        for (int i = 1; Console::Get("autoplay") == "playing"; ++i) {
            RunFrame();
            if (i % 200 == 0 && Console::Get("popup") != "none") Play("key escape");
        }
    }
    void Happened(const char* event, const Ref<DrawnObject>& object) {
        ++happened[std::string(event) + " " + std::string(object->Definition->PrefabName) + " " +
                   Game::S().CurrentLevel->ID];
    }
    /// What the board itself announces.
    void Listen() {
        GameActionHandler::S().OnAction.Add(
            {reports.Get(), [this](GameActionTypeID action, Ref<DrawnObject> object, int) {
                 Ptr<const Rarity> rarity = object ? object->Definition->Rarity : nullptr;
                 if (!rarity || rarity->Rareness == RarityID::Common) return;
                 if (action == GameActionTypeID::Match) Happened("merge", object);
                 if (action == GameActionTypeID::Activate) Happened("use", object);
             }});
        GameEventItemDiscovered::Listen(
            {reports.Get(), [this](std::string kind) {
                 ++happened["discover " + kind + " " + Game::S().CurrentLevel->ID];
             }});
        GameEventLevelEvent::Listen(
            {reports.Get(), [this](Ref<Level> level, EnumLevelEvent event) {
                 ++happened[(event == EnumLevelEvent::Enter ? "start  " : "endgame  ") + level->ID];
             }});
    }

    Shared<Reports> reports = Make<Reports>();
    std::map<std::string, int> happened;
};
}  // namespace

TEST_F(TenMinutes, AreReportedAsTheyHappened) {
    Places::SetPackage("build/package");
    Device::SetLocale("en_US");
    EngineRandom::Seed(1);
    Screen::Open(1280, 720, true);
    Scenes::RunBeforeFirst();
    ASSERT_TRUE(Scenes::Load("Scene__AppLoader"));
    Play(
        "until scene Scene__Login 20\nwait 2\ntap Play\nuntil scene Scene_WorldMap 20\nchoose Tutorial "
        "off\nwait 1");
    EXPECT_EQ(GameServer::Inside()->CountEvents("load"), 0)
        << "players' devices don't send events to the server";
    ServiceLocator::Instance().ReplaceService(ServiceLocator::Of<IAnalyticsService>(
        Make<AnalyticsService>(std::vector<Shared<AbstractAnalyticsAdapter>>{reports})));
    Listen();
    double begin = Time::FrameClock();
    for (const char* level : {"Level_Start_1", "Level_Start_2"}) {
        Play("tap Play\nuntil level " + std::string(level) + " 20");
        PlayOn(200);
        Play("expect autoplay won\nwait 16\ntap 640 400\nuntil scene Scene_WorldMap 20\nwait 4");
    }
    Play("level Level_Grasslands_3\nuntil level Level_Grasslands_3 20\nwait 2");
    PlayOn(300);
    Play("level Level_Home\nuntil level Level_Home 20\nwait 3");
    while (Time::FrameClock() - begin < 600) PlayOn(60);

    std::map<std::string, int> told;
    for (const auto& [report, count] : reports->told)
        for (const char* event : {"merge ", "use ", "discover ", "start ", "endgame "})
            if (report.starts_with(event)) told[report] = count;
    EXPECT_EQ(told, happened);
    EXPECT_GT(told.size(), 5u);
}
