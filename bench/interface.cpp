// The cost of a frame while a long list is open, whose hidden cells should cost almost nothing; and the cost
// of the camp's interface while balances change in each frame.
#include <benchmark/benchmark.h>

#include <chrono>

#include "bench/main/Camp.h"
#include "commerce/gold/GoldShopDefinition.h"
#include "commerce/gold/RechargeFrame.h"
#include "engine/drawing/Camera.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiScrollView.h"
#include "loot/Currencies.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "shop/ShopMenu.h"
#include "shop/UberShop.h"

namespace {
constexpr int k_perLine = 6;

/// A list of cells with six widgets each, about 40 of them visible at a time.
Ref<UiScrollView> OpenList(int cells) {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    if (!Screen::Open(1280, 720, true)) return nullptr;
    Ref<Node> eye = Node::Create("camera");
    eye->SetLocalPosition({0, 0, -10});
    eye->AddComponent<Camera>()->SetSize(1);
    eye->AddComponent<UiEventCamera>();
    Ref<Node> root = Node::Create("root");
    root->AddComponent<UiRoot>();
    Ref<Node> view = Node::Create("view", root);
    Ref<UiPanel> panel = view->AddComponent<UiPanel>();
    panel->SetClipping(UiClipping::Clip);
    panel->SetRegion({-600, -600, 1200, 1200});
    Ref<UiGrid> grid = Node::Create("grid", view)->AddComponent<UiGrid>();
    grid->SetCellSize({200, 200});
    grid->SetPerLine(k_perLine);
    for (int i = 0; i < cells; ++i) {
        Ref<Node> cell = Node::Create("cell", grid->GetNode());
        cell->AddComponent<UiSprite>()->SetSize({190, 190});
        cell->AddComponent<UiTouchBox>();
        cell->AddComponent<UiButton>();
        for (int part = 0; part < 4; ++part) Node::Create("part", cell)->AddComponent<UiSprite>();
        Ref<UiLabel> label = Node::Create("label", cell)->AddComponent<UiLabel>();
        label->SetText("Cell " + std::to_string(i));
    }
    return view->AddComponent<UiScrollView>();
}

void OpeningOfAList(benchmark::State& state) {
    for (auto _ : state) {
        if (!OpenList(int(state.range(0)))) return state.SkipWithError("nothing can be drawn here");
        RunFrame();
        RunFrame();
    }
}
BENCHMARK(OpeningOfAList)->Arg(60)->Arg(1500)->Unit(benchmark::kMillisecond);

void FrameOfAList(benchmark::State& state) {
    if (!OpenList(int(state.range(0)))) return state.SkipWithError("nothing can be drawn here");
    for (int i = 0; i < 3; ++i) RunFrame();
    for (auto _ : state) RunFrame();
}
BENCHMARK(FrameOfAList)->Arg(60)->Arg(1500)->Unit(benchmark::kMicrosecond);

void FrameOfAMovingList(benchmark::State& state) {
    Ref<UiScrollView> list = OpenList(int(state.range(0)));
    if (!list) return state.SkipWithError("nothing can be drawn here");
    for (int i = 0; i < 3; ++i) RunFrame();
    int frame = 0;
    for (auto _ : state) {
        list->MoveBy(++frame / 20 % 2 ? -20 : 20);
        RunFrame();
    }
}
BENCHMARK(FrameOfAMovingList)->Arg(60)->Arg(1500)->Unit(benchmark::kMicrosecond);

/// 0 means the camp without its interface.
void FrameOfTheCamp(benchmark::State& state) {
    if (!OpenCamp()) return state.SkipWithError("nothing can be drawn here");
    Ref<Node> screen = FindNode("Level_HUD");
    screen->SetActive(state.range(0) > 0);
    for (auto _ : state) {
        if (state.range(0) > 1) Currencies::Credit(CurrencyID::Premium, 1);
        RunFrame();
    }
}
BENCHMARK(FrameOfTheCamp)->Arg(0)->Arg(1)->Arg(2)->Unit(benchmark::kMicrosecond);

double Milliseconds() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

/// Creates the given number of tickets for the things, and scrolls through them.
template <class Row, class Thing>
void ScrollTickets(benchmark::State& state, Ref<UiScrollView> list, const char* ticket,
                   std::vector<Thing> things) {
    for (size_t i = 0; things.size() < size_t(state.range(0)); ++i) things.push_back(Thing(things[i]));
    double before = Milliseconds();
    FillRows<Row>(list->GetComponentInChildren<UiGrid>(), ticket, things,
                  [](Row& row, const Thing& thing) { row.SetInfo(thing); });
    RunFrame();
    state.counters["open ms"] = Milliseconds() - before;
    int frame = 0;
    for (auto _ : state) {
        list->MoveBy(++frame / 200 % 2 ? 60 : -60);
        RunFrame();
    }
}

/// The shop's page with the given number of eggs, while it scrolls.
void FrameOfTheShop(benchmark::State& state) {
    if (!OpenCamp()) return state.SkipWithError("nothing can be drawn here");
    Component_NGUI_UberShop::Instance()->ShowUberShop();
    Ref<UiScrollView> list = ShopPage::Find(ShopButtonID::EggShop)->GetComponentInChildren<UiScrollView>();
    std::vector<Ptr<const ShopRow>> eggs;
    for (const auto& egg : Component_NGUI_ShopMenu::GetCandidateShopItemDefinitions(ShopButtonID::EggShop))
        eggs.push_back(egg);
    ScrollTickets<ShopTicket>(state, list, "NGUI_ShopMenu_Scroll_Item", eggs);
}
BENCHMARK(FrameOfTheShop)->Arg(5)->Arg(300)->Unit(benchmark::kMicrosecond);

/// The same in the gold shop.
void FrameOfTheGoldShop(benchmark::State& state) {
    if (!OpenCamp()) return state.SkipWithError("nothing can be drawn here");
    PopupManager::Show("GoldShop");
    for (int i = 0; i < 60; ++i) RunFrame();
    std::vector<FrameData> goods;
    for (const auto& each : GoldShopDefinition::Definitions()) goods.emplace_back(each);
    Ref<Node> page = PopupManager::GetCurrentTransition()->GetNode()->Find("Gifts/Page");
    ScrollTickets<RechargeFrame_Component>(state, page->GetComponentInChildren<UiScrollView>(),
                                           "Shop/Bonus_Shop_1", goods);
}
BENCHMARK(FrameOfTheGoldShop)->Arg(5)->Arg(300)->Unit(benchmark::kMicrosecond);
}  // namespace
