// A player who does what the game suggests: the guide's instructions, arrows and signs, green buttons, red
// dots. They play on their own only when nothing is shown. Prints what they did and what led nowhere, and
// saves pictures of the latter in out/.
#include <map>
#include <set>

#include "bench/main/Player.h"
#include "board/grid/Cell.h"
#include "core/objects/Globals.h"
#include "engine/core/Scene.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiSprite.h"
#include "engine/ui/UiTouchBox.h"
#include "ui/BouncingArrow.h"

namespace {
/// Something that the game shows, and the player's reaction.
struct Cue {
    enum Kind { Ghost, Arrow, Green, Sign, Dot, Place, Close, Red };  // by priority
    Kind kind;
    std::string name, lines;
};
constexpr const char* k_kinds[] = {"ghost", "arrow", "green", "sign", "dot", "place", "closes", "red"};

/// Everything shown at the moment, except the guide's ghost.
class Cues {
public:
    static std::vector<Cue> Find() {
        Cues cues;
        for (const Ref<Node>& top : TopNodes())
            top->ForEachInTree(false, [&](const Node& node) {
                if (node.IsInSight()) cues.Look(node);
            });
        std::ranges::stable_sort(cues.m_all, std::less(), &Cue::kind);
        return cues.m_all;
    }

private:
    void Look(const Node& node) {
        if (node.Name() == "Close") AddButton(Cue::Close, node);
        if (auto drawn = node.GetComponent<UiSprite>(); drawn && drawn->GetSprite()) {
            const std::string& name = drawn->GetSprite()->Name();
            if (IsPointer(name)) AddArrow(node);
            if (name.ends_with("button_green") || name.ends_with("ticket_green")) AddButton(Cue::Green, node);
            if (name.ends_with("badge_red")) AddButton(Cue::Dot, node);
            if (name.ends_with("button_red")) AddButton(Cue::Red, node);
        }
        if (auto drawn = node.GetComponent<SpriteRenderer>(); drawn && drawn->GetSprite()) {
            const std::string& name = drawn->GetSprite()->Name();
            if (IsPointer(name)) AddSign(node, name.ends_with("double_tap"));
            // It turns behind the next level.
            if (name.ends_with("rosette")) AddInWorld(Cue::Place, node, node.Position());
        }
    }
    static bool IsPointer(const std::string& sprite) {
        return sprite.starts_with("pointers/") && sprite.ends_with("tap");
    }

    /// The button that it is attached to, if a finger can reach it.
    void AddButton(Cue::Kind kind, const Node& shown) {
        Ref<UiTouchBox> box = shown.GetComponentInParent<UiTouchBox>();
        if (!box) return;
        Vector2 middle = UiEvents::InPixels(*box->GetNode(), box->LocalRect()).Center();
        Ref<Node> met = UiEvents::NodeAt(middle);
        Ref<UiButton> button = box->GetComponent<UiButton>();
        if (met && met->IsBelow(box->GetNode()) && (!button || button->IsUsable()))
            Add(kind, *box->GetNode(), middle);
    }
    /// It is attached to a button, or points at the one below it.
    void AddArrow(const Node& arrow) {
        if (arrow.GetComponentInParent<UiTouchBox>()) return AddButton(Cue::Arrow, arrow);
        Rect drawn = UiEvents::InPixels(arrow, arrow.GetComponent<UiSprite>()->LocalRect());
        if (Ref<Node> met = UiEvents::NodeAt({drawn.Center().x, drawn.y - drawn.height / 2}))
            AddButton(Cue::Arrow, *met);
    }
    /// Above a thing on the board, or a place on the map.
    void AddSign(const Node& sign, bool isTwice) {
        Ref<DrawnObject> thing = sign.Parent()->Parent()->GetComponentInChildren<DrawnObject>();
        if (Game::InLevelOrHome() && !thing) return;
        Bounds drawn = Globals::GetTotalBounds(sign.Parent(), true);
        Vector3 place =
            thing ? thing->DrawnCenter() : Vector3{drawn.Center().x, drawn.min.y - drawn.Size().y / 2, 0};
        AddInWorld(Cue::Sign, sign, place, isTwice);
    }
    void AddInWorld(Cue::Kind kind, const Node& node, Vector3 place, bool isTwice = false) {
        Vector2 pixels = Camera::Main()->WorldToScreen(place);
        // On the map, the search would find the places themselves.
        bool isCovered =
            Game::InLevelOrHome() ? bool(UiEvents::NodeAt(pixels)) : Console::Get("popup") != "none";
        if (!isCovered) Add(kind, node, pixels, isTwice);
    }
    void Add(Cue::Kind kind, const Node& node, Vector2 pixels, bool isTwice = false) {
        float width = float(Screen::Width()), height = float(Screen::Height());
        if (!Rect(0, 0, width, height).Contains(pixels)) return;
        std::string tap = fmt::format("tap {:.0f} {:.0f}", pixels.x, height - pixels.y);
        m_all.push_back({kind, NameOf(node), isTwice ? tap + "\nwait 0.1\n" + tap : tap});
    }

    /// The end of its path, which identifies it.
    static std::string NameOf(const Node& node) {
        std::string path = node.Path();
        for (size_t mark; (mark = path.find("(Clone)")) != path.npos;) path.erase(mark, 7);
        for (size_t cut = path.find('/'); path.size() > 75 && cut != path.npos; cut = path.find('/'))
            path.erase(0, cut + 1);
        return path;
    }

    std::vector<Cue> m_all;
};

class Follower : public Player {
public:
    Task<> PlayTheFirstHour() {
        co_await SignIn();
        co_await Follow(60);
    }
    Task<> PlayInTheGuidesWorld() {
        co_await SignIn();
        co_await DoLines("option RerarWorld True\nuntil scene Scene_WorldMap_v2 20\nwait 2");
        co_await Follow(20);  // the camp and everything after it are the same as elsewhere
    }
    Task<> PlayTheEvents() {
        co_await BeginInJanuary();
        for (int day : {1, 4}) co_await FollowFromCamp(day, "tap EventButton");
        co_await FollowFromCamp(6, k_pile + "tap EventButton");
    }
    Task<> PlayBesideTheWay() {
        co_await BeginInJanuary();
        for (const char* level : {"Level_Grasslands_5_Challenge1", "Level_Outskirts_5_Challenge1",
                                  "Level_Islet_1", "Level_Islet_2", "Level_Islet_3"})
            co_await FollowFromCamp(
                1, fmt::format("create Dragon_Crimson_3_Root\nwait 3\nlevel {0}\nuntil level {0} 20", level));
        co_await FollowFromCamp(6, k_pile +
                                       "tap Pages/Winter\nwait 2\ntap SpeedUp\nwait 1\ntap Yes\n"
                                       "until scene Scene_WorldMapXMas 20");
    }

private:
    /// At weekends, the winter event's tab is there, too.
    static inline const std::string k_pile = "tap EventPile/Pile\nwait 1\n";

    Task<> BeginInJanuary() {
        co_await DoLines("switch skipInitialEvent on\ntoday 2024 1 1");  // a Monday
        co_await SignIn();
        co_await DoLines("UnlockUntil 14 1\nwait 1");
    }
    Task<> FollowFromCamp(int day, std::string way) {
        co_await DoLines(fmt::format("today 2024 1 {}\nwait 5", day));
        ZoEventManager::LoadEvent();  // as if the player had been away
        co_await DoLines("wait 3\nlevel Level_Home\nuntil level Level_Home 20\nSetDragonPower 20\nwait 3");
        co_await ClearView();
        co_await DoLines(way);
        // Until the player is back, or for longer than most need.
        bool wasAway = false;
        for (double end = Minute() + 15; Minute() < end;) {
            co_await Look();
            bool isBack = m_place == "Level_Home" || m_place == "Scene_WorldMap";
            if (isBack && wasAway) break;
            wasAway = !isBack;
        }
        Game::Request_LoadWorldMap();
        while (Game::S().GameState != GameStateID::WorldMap) co_await NextFrame();
        co_await DoLines("wait 2");
    }

    Task<> Follow(double minutes) {
        for (double end = Minute() + minutes; Minute() < end;) co_await Look();
    }
    Task<> Look() {
        co_await DoLines("wait 0.4");
        Ref<LevelCurtain> curtain = LevelCurtain::Current();
        if (Game::S().IsChangingScenes || (curtain && curtain->IsClosed())) co_return;
        if (VideoHelper::Ins() && VideoHelper::Ins()->IsPlaying()) co_return co_await ClearView();
        ComeTo(Game::InLevelOrHome() ? Game::S().CurrentLevel->ID : *Console::Get("scene"));

        std::string tip = *Console::Get("tip");
        if (tip != "none" && std::exchange(m_tip, tip) != tip) Say("reads " + tip);
        std::optional<Cue> ghost = co_await WatchGhost();
        std::vector<Cue> cues = Cues::Find();
        if (ghost) cues.insert(cues.begin(), *ghost);
        // Players who give something up say so again when asked.
        if (m_isGivingUp)
            std::ranges::stable_partition(cues, [](const Cue& cue) { return cue.kind == Cue::Red; });
        for (const Cue& cue : cues)
            if (!m_inVain.contains(cue.name) && (tip == "none" || cue.kind <= Cue::Sign))
                co_return co_await Do(cue);
        if (tip != "none") co_return co_await ReadTips();
        if (Console::Get("popup") != "none") co_return co_await ClosePopup();
        if (Game::InLevelOrHome() && Game::S().CurrentLevel->m_state == LevelStateID::Complete)
            co_return co_await LookOn();
        co_await PlayAlone();
    }
    void ComeTo(const std::string& place) {
        if (std::exchange(m_place, place) == place) return;
        m_followed.clear();
        m_inVain.clear();
        m_isGivingUp = false;
        m_lastShown = Time::FrameClock();
        Say("comes here");
    }

    /// It repeats its movement: it jumps back from the end of its way to the beginning.
    static Task<std::optional<Cue>> WatchGhost() {
        Ref<Node> ghost;
        for (const Ref<BouncingArrow>& each : FindComponents<BouncingArrow>(false))
            if (each->GetNode()->Name().starts_with("InWorld_HelpArrow")) ghost = each->GetNode();
        if (!ghost) co_return std::nullopt;
        for (Vector2 to = ghost->Position(), from = to; BouncingArrow::Shown() == "InWorld_Generic";
             to = from) {
            co_await NextFrame();
            if (!ghost) break;
            from = ghost->Position();
            if ((from - to).Length() < 0.3f) continue;
            const Cell &first = *Board::Instance()->GetCell(from), &last = *Board::Instance()->GetCell(to);
            std::string way = fmt::format("cell {} {} cell {} {}", first.m_xIndex, first.m_yIndex,
                                          last.m_xIndex, last.m_yIndex);
            co_return Cue{Cue::Ghost, way, "drag " + way + " 0.5"};
        }
        co_return std::nullopt;
    }

    /// If something is still shown after three tries, it leads nowhere; so does something that opens a page
    /// where nothing is shown.
    Task<> Do(Cue cue) {
        constexpr double k_soon = 12;
        auto& [times, last] = m_followed[cue.name];
        times = Time::FrameClock() - last < k_soon ? times + 1 : 1;
        last = m_lastShown = Time::FrameClock();
        m_isGivingUp = cue.kind == Cue::Red;
        std::string what = fmt::format("{} {}", k_kinds[cue.kind], cue.name);
        Say(what);
        if (times == 4) m_inVain.insert(cue.name);
        if (times == 4 || (cue.kind == Cue::Close && m_pages.insert(cue.name).second)) co_await Shoot(what);
        std::string problem;
        try {
            co_await DoLines(cue.lines + "\nwait 1.8");
        } catch (...) {
            problem = CurrentErrorText();
        }
        if (!problem.empty()) Say(problem);
    }
    /// For some seconds, or until something is shown.
    Task<> PlayAlone() {
        constexpr double k_seconds = 3;
        if (Game::InLevelOrHome() && Console::Get("autoplay") != "playing")
            co_await DoLines("autoplay 3600 plain");
        if (Autoplayer::Exists()) Autoplayer::Instance()->SetEnabled(true);
        double end = Time::FrameClock() + k_seconds;
        while (Time::FrameClock() < end && Console::Get("tip") == "none" && Console::Get("popup") == "none")
            co_await NextFrame();
        if (Autoplayer::Exists()) Autoplayer::Instance()->SetEnabled(false);
        co_await LookForMore();
    }
    /// If there is no move, or no way on from the map. Leaves a camp where nothing is shown any more.
    Task<> LookForMore() {
        constexpr double k_onMap = 10, k_inCamp = 300;
        constexpr float k_withoutMove = 60;
        double quiet = Time::FrameClock() - m_lastShown;
        bool isLost =
            Game::InLevelOrHome() ? Autoplayer::LongestLookingOn() > k_withoutMove : quiet > k_onMap;
        if (isLost && m_inVain.insert("").second)
            co_await Shoot("nothing is shown, and the player finds nothing to do");
        if (Game::InHomeCampArea() && quiet > k_inCamp) Game::Request_LoadWorldMap();
    }

    void Say(const std::string& what) const {
        std::puts(fmt::format("{:5.1f} min  {:22} {}", Minute(), m_place, what).c_str());
        std::fflush(stdout);
    }
    Task<> Shoot(std::string why) {
        std::string picture = fmt::format("follower-{:03}.png", ++m_pictures);
        Say("NOWHERE: " + why + ", " + picture);
        co_await DoLines("shot " + picture);
    }

    std::string m_place, m_tip;
    std::map<std::string, std::pair<int, double>> m_followed;  // how often, and when last
    std::set<std::string> m_inVain, m_pages;
    double m_lastShown = 0;
    bool m_isGivingUp = false;
    int m_pictures = 0;
};

BENCHMARK_CAPTURE(PlayGame, TheFirstHour, &Follower::PlayTheFirstHour)
    ->Iterations(1)
    ->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(PlayGame, TheGuidesWorld, &Follower::PlayInTheGuidesWorld)
    ->Iterations(1)
    ->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(PlayGame, TheEvents, &Follower::PlayTheEvents)->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(PlayGame, BesideTheWay, &Follower::PlayBesideTheWay)
    ->Iterations(1)
    ->Unit(benchmark::kSecond);
}  // namespace
