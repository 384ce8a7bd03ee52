// A camp after a year of play: about 8,000 cells, 3,000 objects of all kinds, 150 dragons and a full egg
// storage. Measures opening, saving, viewing and playing it, and opening its screens.
#include "bench/main/PlayedGame.h"

#include <filesystem>

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/grid/MapFile.h"
#include "creatures/Monster.h"
#include "engine/core/MainThread.h"
#include "engine/core/Waits.h"
#include "engine/files/Places.h"
#include "engine/files/Resources.h"
#include "engine/script/Console.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/engine/ZoSaveLoad.h"

namespace {
double RealMilliseconds() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

/// The camp, with land all around, in the size of the largest camp. Parts that are added to
/// its map need this size.
void EnlargeCamp() {
    constexpr int k_width = 100, k_height = 85;
    const std::string folder = "/tmp/hallowfen-bench-year", home = "Level_Home.bytes";
    Files::MakeFolder(folder + "/Levels");
    for (const auto& file : std::filesystem::directory_iterator(Places::Package() + "/Levels")) {
        const std::string name = file.path().filename();
        if (name != home && !name.starts_with("Level_Home - Add ")) continue;
        MapFile map = MapFile::Read(Files::Read(file.path()));
        for (MapFile::Layer& layer : map.layers) {
            MapFile::Layer large{layer.name, k_width, k_height, {}};
            large.gids.resize(size_t(k_width) * k_height,
                              name == home && layer.name == "Ground" ? std::ranges::max(layer.gids) : 0);
            for (int row = 0; row < layer.height; ++row)
                std::copy_n(layer.gids.begin() + row * layer.width, layer.width,
                            large.gids.begin() + (k_height - layer.height + row) * k_width);
            layer = large;
        }
        Files::Write(folder + "/Levels/" + name, map.ToBytes());
    }
    Places::AddOverlay(folder);
}

class OldPlayer : public Object {
public:
    Task<> PlayAYearLater() {
        EnlargeCamp();
        co_await DoLines(
            "switch skipInitialEvent on\nuntil scene Scene__Login 20\nwait 1\ntap Play\nuntil scene "
            "Scene_WorldMap 20\nwait 2\n"
            "choose Tutorial off\nlevel Level_Home\nuntil level Level_Home 20");
        co_await GrowCamp();
        background::SetInOrder(false);  // workers run in parallel, as in a player's game
        FrameTimes::Get().Reset();
        co_await Stage("save and leave", "tap ToWorldMap\nuntil scene Scene_WorldMap 2000\nwait 2");
        std::printf("  saves: %.2f MB\n", SavedMegabytes());
        co_await Stage("open the camp", "level Level_Home\nuntil level Level_Home 2000");
        co_await Stage("look on", "wait 60");
        co_await Stage("autosave", "wait 1", [] { ZoSaveLoad::AutoSaveLevel(); });
        co_await Stage("pan and zoom",
                       "wheel -20\nwait 2\ndrag 300 300 900 500 0.5\nwait 1\ndrag 900 500 300 300 0.5\nwheel "
                       "20\nwait 2");
        co_await CloseAll();
        co_await Stage("shop", "tap Ways/Shop\nwait 3\ntap Frame/Homes\nwait 2\ntap Frame/Chests\nwait 2");
        co_await CloseAll();
        co_await Stage("egg storage", "wait 3", [] { EggStorageMgr::OnTap(); });
        co_await CloseAll();
        co_await Stage("play", "autoplay 120\nwait 120");
    }

private:
    static Task<> CloseAll() {
        for (auto shown = Console::Get("popup"); shown != "none"; shown = Console::Get("popup")) {
            co_await DoLines("key escape\nwait 1");
            if (Console::Get("popup") == shown) co_await DoLines("tap Close\nwait 1");
        }
    }

    Task<> GrowCamp() {
        co_await DoLines("keyholes\noption UnlockGround\nwait 5\nHealAllLand\nwait 10");
        std::vector<Ptr<MatchObjectDefinition>> things, dragons, eggs;
        for (const auto& [name, kind] : MatchObjectDefinition::S().Definitions) {
            if (!Resources::Exists(kind->PrefabName, Resources::k_template) || !kind->Saves) continue;
            bool isSmall = kind->WidthInTiles == 1 && kind->HeightInTiles == 1;
            if (kind->IsAMonsterDef())
                dragons.push_back(kind);
            else if (isSmall && kind->Draggable && kind->MatchRecipe)
                things.push_back(kind);
            if (kind->HasCategory(CategoryID::Storable)) eggs.push_back(kind);
        }
        std::printf("kinds: %zu things, %zu dragons, %zu eggs\n", things.size(), dragons.size(), eggs.size());
        std::vector<Ref<Cell>> free;
        for (const Ref<Cell>& cell : Board::Instance()->EmptyLivingCells) free.push_back(cell);
        int made = 0;
        for (size_t i = 0; i < free.size() && DrawnObject::GetAllDrawnObjects().Count() < 3000; ++i) {
            if (!free[i]) continue;
            things[size_t(made) * 7 % things.size()]->CreateInMetaCell(
                MetaCell(free[i]->m_xIndex, free[i]->m_yIndex, 1, 1));
            if (++made % 50 == 0) co_await NextFrame();
        }
        for (int i = 0; i < 150 && !dragons.empty(); ++i) {
            DrawnObject::CreateInFreeCell(dragons[size_t(i) % dragons.size()]->PrefabName, {});
            if (i % 10 == 0) co_await NextFrame();
        }
        EggStorageMgr& storage = EggStorageMgr::GetInstance();
        storage.ShowEggStorage();
        storage.StorageData.IsUnlocked = true;
        storage.StorageData.UnlockCellWithServer(1500);
        storage.StorageData.UnlockCell(1500, true);
        for (int i = 0; i < 1500; ++i) storage.StorageData.AddEgg(eggs[size_t(i) % eggs.size()]);
        co_await DoLines("wait 30");
        co_await CloseAll();
        std::printf("camp: %d cells, %d objects, %d dragons, %d stored eggs, %.0f MB\n",
                    Board::Instance()->AllCells.Count(), DrawnObject::GetAllDrawnObjects().Count(),
                    Monster::NumMonsters(), storage.StorageData.StorageUsedCnt.Get(), Megabytes());
    }

    static double SavedMegabytes() {
        double bytes = 0;
        for (const auto& file : std::filesystem::recursive_directory_iterator(Places::Data()))
            if (file.is_regular_file())  // -1 if a new one has replaced it in the meantime
                bytes += std::max(double(Files::Size(file.path())), 0.0);
        return bytes / 1e6;
    }

    static Task<> Stage(
        const char* name, std::string lines, std::function<void()> first = [] {}) {
        FrameTimes& times = FrameTimes::Get();
        times.Reset();
        double worked = ProcessorMilliseconds(), real = RealMilliseconds();
        first();
        co_await DoLines(std::move(lines));
        std::printf(
            "%-15s worked %7.0f ms, real %7.0f ms, longest frame %6.1f ms, in play %.2f ms a frame, %d "
            "above 8 ms, %.0f MB\n",
            name, ProcessorMilliseconds() - worked, RealMilliseconds() - real, times.longest,
            times.whole / std::max(times.frames, 1), times.above8, Megabytes());
        std::printf("    a frame: %s\n", times.Steps().c_str());
        for (size_t i = 0; i < std::min<size_t>(times.slowest.size(), 2); ++i)
            std::printf("    %.1f ms: %s\n", times.slowest[i].milliseconds,
                        times.slowest[i].what.substr(0, 300).c_str());
        std::fflush(stdout);
    }
};
BENCHMARK_CAPTURE(PlayGame, AYearLater, &OldPlayer::PlayAYearLater)->Iterations(1)->Unit(benchmark::kSecond);
}  // namespace
