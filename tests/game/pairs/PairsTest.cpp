// A thing in each of its possible states, and everything that can happen to it then: whatever the moment, the
// player must end up with the same as after a pause between the two. To run a single pair:
// HAPPENING="a tap" build/debug/test-pairs --gtest_filter='*/dragged'
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <set>

#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "tests/game/pairs/SmallBoard.h"

namespace {
constexpr const char *k_camp = "Level_Home", *k_level = "Level_1";

/// Lines of play scripts: what is there before, and how the player, or the game, creates the state. The
/// thing itself is at 6 4.
struct State {
    const char *name, *kind, *scene, *script;
    const char* without = "";  // things that can't happen to it then
    const char* place = k_camp;
};
void PrintTo(const State& state, std::ostream* out) {
    *out << state.name;
}
// Large things need more room; many don't merge, and where some were, the finger may hit another one.
constexpr const char *k_large = "a drop beside two alike, gathering",
                     *k_single = "a drop beside two alike, a merge that takes it, gathering",
                     *k_fleeting =
                         "a drop beside two alike, a merge that takes it, gathering, a sale, the bin";
// A question covers it.
constexpr const char* k_covered =
    "a tap, two quick taps, two slow taps, a drag, a drop beside two alike, gathering, a sale, the bin, a "
    "lock";
const State k_states[] = {
    {"at rest", "Bush_2", "", ""},
    {"tapped", "Bush_2", "", "tap it"},
    {"a flower tapped", "Life_Flower_4", "", "tap it", "a sale"},
    {"on land that dies", "Bush_2", "", "land 6 4 1;wait 1"},
    {"on land that heals", "Bush_2", "", "land 6 4 1;wait 1;land 6 4 0;wait 1"},
    {"held", "Bush_2", "", "hold it cell 8 5 0.4;wait 1"},
    {"dragged", "Bush_2", "", "drag it cell 8 5 0.4"},
    {"held beside two alike", "Bush_2", "create Bush_2 9 4;create Bush_2 9 3", "hold it cell 8 4 0.4;wait 1"},
    {"dropped beside two alike", "Bush_2", "create Bush_2 9 4;create Bush_2 9 3", "drag it cell 8 4 0.4"},
    {"joined by what is dropped beside it", "Bush_2", "create Bush_2 9 4;create Bush_2 6 5",
     "drag cell 9 4 cell 6 3 0.4"},
    {"made by a merge", "Bush_2", "create Bush_1 9 4;create Bush_1 6 5;create Bush_1 6 4",
     "drag cell 9 4 cell 6 3 0.4"},
    {"locked", "Bush_2", "", "tap it;wait 1;tap Full/Tools/Lock"},
    {"on display", "Bush_2", "", "display"},
    {"in a bubble", "Loot_Orb_1_Root", "", "tap it", k_fleeting},
    {"lifted by gems", "CloudyMountain_1", "", "tap it;wait 0.5;tap Upgrade;wait 1;tap Pay;wait 6", k_large},
    {"shown in a window that sells it", "Gift_Parcel", "", "tap it;wait 1", k_single},
    {"shown in a window that opens it", "Chest_Victory_T1", "", "tap it;wait 1", k_single},
    {"shown in a window that speeds it up", "Folded_Door", "", "tap it;wait 0.5;tap SpeedUp;wait 1",
     k_single},
    {"at its end", "Gift_Parcel", "", "daysaway;wait 2", k_single},
    {"flying into the purse", "Magic_Coin_2_Root", "", "tap it"},
    {"picked by a dragon", "Bush_2", "create Dragon_Grass_3_Root 8 4",
     "drag thing Dragon_Grass_3_Root it 0.4;wait 6"},
    {"a dragon at work", "Dragon_Grass_3_Root", "create Bush_3 8 4", "drag it thing Bush_3 0.4;wait 6",
     k_fleeting},
    {"a dragon on its way to bed", "Dragon_Grass_3_Root", "create MonsterHouse_2 8 4", "ForceSleep;wait 6",
     k_single},
    {"a site where a dragon builds", "Construction_Site",
     "create Dragon_Star_3_Root 8 4;build Flower_3 6 4 3", "drag thing Dragon_Star_3_Root it 0.4;wait 7",
     k_single},
    {"an egg beside two others", "Dragon_Grass_0", "create Dragon_Grass_0 9 4;create Dragon_Grass_0 9 3",
     "drag it cell 8 4 0.4"},
    {"a nest that opens", "Dragon_Grass_Nest", "", "tap it", k_fleeting},
    {"a nest without room for its eggs", "Dragon_Grass_Nest",
     "create Dragon_Grass_Nest 6 4;fill Chest_Victory_T1", "tap it", k_single},
    {"a field at work", "Farm_Clover", "create Dragon_Grass_3_Root 8 4",
     "tap it;wait 1;tap Idle/Start;wait 5", k_single},
    {"a chest paid for", "Chest_Victory_T1", "", "tap it;wait 1;tap Orange", k_single},
    {"a door paid for", "Folded_Door", "", "tap it;wait 0.5;tap SpeedUp;wait 1;tap Gems", k_single},
    {"in the bin", "Bush_2", "create Trash_Can 8 7", "drag it thing Trash_Can 0.4;wait 0.6;tap Yes",
     "the bin"},
    {"being sold", "Toy_4", "", "tap it;wait 1;tap Full/Tools/Sell;wait 0.6;tap Yes", k_covered},
    {"a house with a sleeper", "MonsterHouse_2", "create Dragon_Grass_3_Root 8 4", "ForceSleep;wait 12",
     k_single},
    {"a dragon beside two others", "Dragon_Grass_1_Root",
     "create Dragon_Grass_1_Root 9 4;create Dragon_Grass_1_Root 9 3", "drag it cell 8 4 0.4", k_fleeting},
    {"dropped in a level", "Bush_2", "create Bush_2 9 4;create Bush_2 9 3", "drag it cell 8 4 0.4", "",
     k_level},
    {"picked in a level", "Bush_2", "create Dragon_Grass_3_Root 8 4",
     "drag thing Dragon_Grass_3_Root it 0.4;wait 6", "", k_level},
    {"attacked by a zomblin", "Bush_2", "", "create Zomblin_1_Root 8 4;wait 8", "", k_level},
};

/// Also lines of play scripts. `Fill` replaces the words in capitals.
struct Happening {
    const char *name, *scene, *script;
    const char* place = nullptr;            // anywhere
    void (SmallBoard::*visit)() = nullptr;  // the player comes back
    const char* kinds = "";                 // how the names of the affected kinds begin
};
const Happening k_happenings[] = {
    {"nothing", "", ""},
    {"a tap", "", "tap it"},
    {"two quick taps", "", "tap it;wait 0.1;tap it"},
    {"two slow taps", "", "tap it;wait 0.4;tap it"},
    {"a drag", "", "drag it cell 4 6 0.3"},
    {"a drop beside two alike", "create KIND 9 7;create KIND 9 6", "drag it cell 8 7 0.3"},
    {"a merge that takes it", "create KIND NEXT;create KIND AWAY", "drag cell AWAY cell BESIDE 0.3"},
    {"gathering", "create KIND 9 7", "tap it;wait 1;tap Full/Tools/Gather;wait 1", k_camp},
    {"land that dies and heals", "", "land 6 4 1;land 8 5 1;wait 0.5;land 6 4 0;land 8 5 0"},
    {"a sale", "", "tap it;wait 1;tap Full/Tools/Sell;wait 0.6;tap Yes", k_camp},
    {"the bin", "create Trash_Can 3 7", "drag it thing Trash_Can 0.4;wait 0.6;tap Yes", k_camp},
    {"a lock", "", "tap it;wait 1;tap Full/Tools/Lock", k_camp},
    {"a dragon that picks", "create Dragon_Grass_3_Root 9 6", "drag thing Dragon_Grass_3_Root it 0.4;wait 2"},
    {"storing", "", "store", k_camp, nullptr, "Dragon_"},
    {"lining up", "", "tap Drawer/Slide/Tab;wait 0.6;tap Tools/LineUp;wait 1;tap Yes", k_camp, nullptr,
     "Loot_Orb_"},
    {"another window and language", "",
     "window 900 1200;notch 88 44;language Deutsch;wait 0.3;language English;notch 0 0;window 1280 720"},
    {"a zomblin", "", "create Zomblin_1_Root 9 6;wait 3", k_level},
    {"a film", "", "video;wait 0.5;tap Yes;wait 0.3;answer yes", k_camp},
    {"a film that puts it on display", "",
     "tap it;wait 1;tool Display;wait 0.6;tap Yes;wait 0.6;tap Yes;wait 0.3;minimised answer yes", k_camp,
     nullptr, "Bush_"},
    {"a second finger", "",
     "finger 300 300 Began;wait 0.2;finger 500 500 Moved;wait 0.2;finger 500 500 Ended"},
    {"a full board", "", "fill Chest_Victory_T2;wait 1;without Chest_Victory_T2"},
    {"a victory", "", "", k_level, &SmallBoard::Win},
    {"a popup", "", "popup ModalSkipFilms"},
    {"a look at another window", "", "minimised look 7 5 5"},
    {"a slow frame", "", "pace 1;wait 0.5;pace 60"},
    {"some days away", "", "daysaway", k_camp},
    {"another visit", "", "", k_camp, &SmallBoard::GoBack},
    {"an end", "", "", k_camp, &SmallBoard::Reopen},
    {"a power cut", "", "", k_camp, &SmallBoard::ReopenAfterPowerCut},
};

struct Pairs : testing::TestWithParam<State> {
    static constexpr int k_never = -1, k_atTheEnd = 100'000;  // frames after the state begins
    struct Outcome {
        std::string has, faults;
        std::vector<int> turns;  // the frames in which the thing changed
    };

    void Meet(const Happening& what) {
        happening = what;
        Outcome alone = Play(k_never), after = Play(k_atTheEnd), only;
        if (!after.faults.empty()) Report(k_atTheEnd, after.faults);
        usual = {alone.has, after.has, BeforeAll()};
        if (!happening.visit) {
            only = PlayBefore("");
            // One may also prevent the other: nothing is lost by that.
            usual.insert({PlayBefore(state.script).has, only.has});
        }
        for (int frame : MomentsToMeet(alone.turns, only.turns)) {
            Outcome outcome = Play(frame);
            bool isUsual = usual.contains(outcome.has) || outcome.has == Play(frame, true).has;
            if (!isUsual)
                outcome.faults += "in the end the player has " + outcome.has +
                                  "\nand after a pause between the two " +
                                  fmt::format("{}", fmt::join(usual, "\n or "));
            if (!outcome.faults.empty()) Report(frame, outcome.faults);
        }
    }
    void Report(int frame, const std::string& faults) const {
        ADD_FAILURE() << state.kind << " " << state.name << ", and " << happening.name << " in frame "
                      << frame << ":\n"
                      << faults;
    }
    /// When it must happen, so that a change by it and one by the state's script fall into the same frame.
    std::set<int> MomentsToMeet(std::vector<int> nows, std::vector<int> thens) const {
        if (nows.empty()) nows = {0};
        if (thens.empty()) thens = {0};
        std::set<int> all;
        for (int now : nows)
            for (int then : thens) all.insert(std::max(now - then, 0));
        std::vector<int> sorted(all.begin(), all.end());
        if (happening.visit) return {sorted[sorted.size() / 2]};  // it takes long
        constexpr size_t k_most = 10;
        size_t count = std::min(k_most, sorted.size());
        std::set<int> moments;
        for (size_t i = 0; i < count; ++i)
            moments.insert(sorted[count > 1 ? i * (sorted.size() - 1) / (count - 1) : 0]);
        return moments;
    }

    /// Brings the thing into its state, and lets it happen the given number of frames later.
    Outcome Play(int frames, bool pauses = false) {
        Set();
        Outcome outcome;
        SmallBoard::Play play = SmallBoard::Start(state.script);
        constexpr int k_aSecond = 60;
        for (int frame = 1, end = 0; frame <= frames || frames == k_never; ++frame) {
            if (!play.IsDone()) end = frame + k_aSecond;
            if (frame > end) break;
            board.Frame();
        }
        if ((pauses || NeedsFinger()) && play.script->Stop()) board.Frame();  // it can't press immediately
        if (pauses) board.Rest();
        if (frames != k_never) Happen();
        while (!happening.visit && !play.IsDone()) board.Frame();
        if (frames == k_never) EXPECT_EQ(play.Failure(), "") << state.name;
        play.script->Stop();
        Finish(outcome);
        // Another visit takes long, so it is tried once for each state, and once for each happening.
        bool isOneAlone = !*state.script || !*happening.script;
        if (frames == k_atTheEnd && state.place == k_camp && isOneAlone && !happening.visit)
            board.CheckNextVisit();
        outcome.faults = board.TakeFaults();
        return outcome;
    }
    std::string BeforeAll() {
        Set();
        return SmallBoard::Belongings();
    }
    /// It happens first, followed by the steps that create the state.
    Outcome PlayBefore(const char* script) {
        Set();
        Outcome outcome;
        Happen();
        board.Wait(1);
        std::vector<int> turns = board.turns;
        board.Rest();
        board.PlayToEnd(script);
        Finish(outcome);
        outcome.turns = turns;
        return outcome;
    }

    /// The words in capitals depend on the kind, as large ones need more room.
    std::string Fill(std::string lines) const {
        bool isLarge = MatchObjectDefinition::Find(state.kind)->WidthInTiles > 1;
        const std::pair<std::string_view, const char*> words[] = {{"KIND", state.kind},
                                                                  {"NEXT", isLarge ? "8 4" : "5 4"},
                                                                  {"AWAY", isLarge ? "3 7" : "10 7"},
                                                                  {"BESIDE", isLarge ? "4 4" : "6 3"}};
        for (auto [word, text] : words)
            for (size_t at; (at = lines.find(word)) != lines.npos;) lines.replace(at, word.size(), text);
        return lines;
    }
    void Set() {
        board.Clear();
        board.PlayToEnd(Fill(happening.scene));
        board.Watch(state.kind);
        bool isMadeByScene = strstr(state.scene, " 6 4");
        board.PlayToEnd(Fill(isMadeByScene ? state.scene : state.scene + std::string(";create KIND 6 4")));
        board.Wait(0.5f);
        board.turns.clear();
        board.frame = 0;
    }
    void Happen() {
        if (happening.visit) (board.*happening.visit)();
        std::string failure = board.PlayToEnd(Fill(happening.script));
        // Many states may prevent it, but it must be possible. Cheap things are sold without a question.
        bool isQuestion = failure.find("\"tap Yes\"") != failure.npos, isAtRest = !*state.script;
        if (isAtRest && !isQuestion) EXPECT_EQ(failure, "") << happening.name << " is no longer possible";
    }
    bool NeedsFinger() const {
        return happening.visit == &SmallBoard::GoBack || happening.visit == &SmallBoard::Win ||
               strstr(happening.script, "tap ") || strstr(happening.script, "drag ");
    }
    void Finish(Outcome& outcome) {
        outcome.turns = board.turns;
        board.Rest();
        outcome.has = SmallBoard::Belongings();
        board.CheckLooks();
    }

    const State state = GetParam();
    SmallBoard board{state.place};
    Happening happening;
    std::set<std::string> usual;  // what the player may have after a pause between the two
};
}  // namespace

TEST_P(Pairs, MeetInAnyMoment) {
    board.Begin();
    if (state.place == k_camp) board.MeetFirstDragon();
    const char* wanted = std::getenv("HAPPENING");
    auto isWanted = [&](const Happening& each) { return !wanted || !strcmp(wanted, each.name); };
    ASSERT_TRUE(std::ranges::any_of(k_happenings, isWanted)) << "there is no happening called " << wanted;
    for (const Happening& each : k_happenings) {
        bool isLeftOut =
            fmt::format(", {}, ", state.without).find(fmt::format(", {}, ", each.name)) != std::string::npos;
        bool isPossible = !isLeftOut && (!each.place || each.place == state.place) &&
                          std::string_view(state.kind).starts_with(each.kinds);
        if (isPossible && isWanted(each)) Meet(each);
    }
}

INSTANTIATE_TEST_SUITE_P(All, Pairs, testing::ValuesIn(k_states), [](const auto& info) {
    std::string name = info.param.name;
    std::ranges::replace(name, ' ', '_');
    return name;
});
