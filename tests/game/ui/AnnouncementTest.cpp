#include <set>

#include "ads/AbstractAdvertising.h"
#include "ads/ReRir.h"
#include "core/game/Game.h"
#include "core/services/ServiceLocator.h"
#include "engine/input/Input.h"
#include "engine/ui/UiIntent.h"
#include "popups/ModalGenericDefinition.h"
#include "save/store/PersistencyService.h"
#include "tests/game/ui/UiTesting.h"
#include "text/LanguageManager.h"
#include "ui/notices/Announcements.h"
#include "ui/notices/Modal_Hype.h"

namespace {
struct Visits : GameScreen {
    struct Waiting {
        std::set<AnnouncementID> due;
    };
    template <AnnouncementID id>
    static Shared<ModalDialogDefinition> Find() {
        if (!Static<Waiting>().due.erase(id)) return {};
        return ModalGeneric1ButtonDefinition::Create(EnumText(id), "text");
    }

    void SetUp() override {
        GameScreen::SetUp();
        Game::S().GameState = GameStateID::WorldMap;
        Announcements::Add(AnnouncementID::Offer, &Find<AnnouncementID::Offer>);
        Announcements::Add(AnnouncementID::Offer, &Find<AnnouncementID::BabyDragons>);  // isn't due
        Announcements::Add(AnnouncementID::News, &Find<AnnouncementID::News>);
        Static<Waiting>().due = {AnnouncementID::Offer, AnnouncementID::News};
    }
    /// The open popup after that many seconds.
    static std::string After(int seconds) {
        Run(seconds * 60);
        return View() ? PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>()->HeaderText
                      : "";
    }
};
}  // namespace

TEST_F(Visits, OpenOneUnrequestedWindowOnceThePlayerIsIdle) {
    EXPECT_EQ(After(15), "");
    Announcements::SomethingIsNew();
    EXPECT_EQ(After(15), "");
    inject::Touch(1, {40, 40}, TouchPhase::Began);
    EXPECT_EQ(After(30), "") << "the player is touching the screen";
    inject::Touch(1, {40, 40}, TouchPhase::Ended);
    EXPECT_EQ(After(3), "") << "the player has only just let go";
    EXPECT_EQ(After(3), "News");
    Press("Close");
    EXPECT_EQ(After(60), "");

    Destroy(screen);
    Run(1);
    screen = FindTemplate("SceneInterface")->Create();
    EXPECT_EQ(After(15), "");
    EXPECT_EQ(After(10), "Offer");
}

TEST_F(Visits, OpenNoWindowDuringAFilm) {
    struct Film : AbstractAdvertising {
        void ShowRewardedVideo(const std::string&, bool, int) override {}
        bool IsRewardedVideoPlaying() const override { return isPlaying; }
        bool isPlaying = true;
    };
    auto film = Make<Film>();
    ReRir::AddExternalAds(film);
    EXPECT_EQ(After(40), "");
    film->isPlaying = false;
    EXPECT_EQ(After(15), "");
    EXPECT_EQ(After(10), "News");
}

TEST_F(Visits, StartWithAnnouncementsThatNeedNotWait) {
    Announcements::Add(AnnouncementID::Letter, &Find<AnnouncementID::Letter>, 1);
    Static<Waiting>().due.insert(AnnouncementID::Letter);
    for (int frame = 0; frame < 7 * 60 && !View(); ++frame) RunFrame();
    EXPECT_FALSE(UiIntent::IsHeard(*View())) << "a tap that was meant for the game must not close it";
    EXPECT_EQ(After(1), "Letter");
    EXPECT_TRUE(UiIntent::IsHeard(*View()));
}

TEST(ChosenPlayers, SeeThePopupAsOftenAsTheStoredLimitAllows) {
    auto store = Make<PersistencyService>();
    ServiceLocator::Instance().BootService(ServiceLocator::Of<IPersistencyService>(store));
    store->SetInt(Modal_Hype::HYPE_POPUP_MAX_SHOW_COUNT, 2, false);
    Modal_Hype::Show({"somebody else"});
    EXPECT_FALSE(Modal_Hype::TakeDue());
    for (bool isTold : {true, true, false}) {
        Modal_Hype::Show({"a tester", Modal_Hype::HYPE_SEGMENT});
        EXPECT_EQ(bool(Modal_Hype::TakeDue()), isTold);
        EXPECT_FALSE(Modal_Hype::TakeDue());
    }
}

TEST(ChosenPlayers, SeeThePopupInEachLanguage) {
    for (const auto& language : LanguageManager::LocalizedLanguageNameToCode) {
        EXPECT_NE(Modal_Hype::GetTitle(language.code), "") << language.code;
        EXPECT_GT(Modal_Hype::GetDesc(language.code).size(), 50) << language.code;
    }
    EXPECT_EQ(Modal_Hype::GetTitle("eo"), "");
}
