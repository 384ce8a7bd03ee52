#include <gtest/gtest.h>

#include "engine/core/CallbackList.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Pool.h"
#include "engine/core/Static.h"
#include "engine/core/SyncedView.h"

namespace {
std::string Keys(const Map<std::string, int>& map) {
    std::string keys;
    for (auto& entry : map) keys += entry.key;
    return keys;
}

std::string heard;
struct Ear : Object {
    void Hear(int what) { heard += std::to_string(what); }
    int Answer() { return 5; }
};
ENUM(Fruit, NONE, Apple, Pear = 4, Plum = Pear | 1, Fig = 1 << 4)
}  // namespace

TEST(Map, KeepsOrderAndFillsGaps) {
    Map<std::string, int> map;
    for (const char* key : {"a", "b", "c", "d"}) map.Add(key, 1);
    int* stays = map.Find("d");
    map.Remove("a");
    map.Remove("c");
    map.Set("d", 9);
    map.Add("e", 1);  // into the latest gap
    map.Add("f", 1);
    map.Add("g", 1);
    EXPECT_EQ(Keys(map), "fbedg");
    for (int i = 0; i < 1000; ++i) map.Add(std::to_string(i), i);
    EXPECT_EQ(stays, map.Find("d"));
    EXPECT_EQ(*stays, 9);
    for (int i = 0; i < 1000; ++i) EXPECT_EQ(map.Get(std::to_string(i)), i);
    EXPECT_THROW(map.Add("b", 2), InvalidOperation);
    EXPECT_THROW(map.At("zz"), RangeError);
    EXPECT_EQ(map.Get("zz"), 0);
    EXPECT_THROW(
        {
            for (auto& entry : map) map.Remove(std::string(entry.key));
        },
        ChangedError);
    Map<std::string, int> copy = map;
    EXPECT_EQ(copy.Count(), map.Count());
}

TEST(List, ThrowsOnMisuse) {
    List<int> list{4, 5, 6};
    EXPECT_THROW(
        {
            for (int i : list) list = {i};
        },
        ChangedError);
    list = {3, 1, 2};
    EXPECT_THROW(list[3], RangeError);
    EXPECT_THROW(list[-1], RangeError);
    EXPECT_THROW(
        {
            for (int i : list) list.Add(i);
        },
        ChangedError);
    list.Sort();
    EXPECT_EQ(list, (List<int>{1, 2, 3, 3}));
    EXPECT_THROW(List<int>().First(), RangeError);
}

TEST(List, TheItemsOfATemporaryCanBeIterated) {
    std::string all;
    for (const std::string& item : List<std::string>{std::string(40, 'a'), "b"}.Items()) all += item;
    EXPECT_EQ(all, std::string(40, 'a') + "b");
}

TEST(Callback, EqualsItsCopiesAndDoesNothingOnceItsTargetIsGone) {
    heard.clear();
    auto ear = Make<Ear>();
    Callback<void(int)> method(ear.Get(), &Ear::Hear), again(ear.Get(), &Ear::Hear);
    int captured = 7;
    Callback<void(int)> lambda{ear.Get(), [=](int x) { heard += std::to_string(captured + x); }},
        copy = lambda;
    Callback<void(int)> other{ear.Get(), [=](int x) { heard += std::to_string(captured + x); }};
    EXPECT_EQ(method, again);
    EXPECT_EQ(lambda, copy);
    EXPECT_FALSE(lambda == other);
    EXPECT_FALSE(method == lambda);
    Callback<int()> answer(ear.Get(), &Ear::Answer);
    EXPECT_EQ(answer(), 5);
    method(1);
    copy(1);
    ear = nullptr;
    method(2);
    copy(2);
    EXPECT_EQ(heard, "18");
    EXPECT_EQ(answer(), 0);
    EXPECT_TRUE(answer.IsStale());
}

TEST(Callback, CanTargetAnObjectUnderConstruction) {
    struct Follower : Ear {
        explicit Follower(Observable<int>& value) { value.Subscribe({this, &Ear::Hear}); }
        ~Follower() override { heard += " freed"; }
    };
    heard.clear();
    Observable<int> value = 3;
    auto follower = Make<Follower>(value);
    value = 4;
    EXPECT_EQ(heard, "34");
    follower = nullptr;
    EXPECT_EQ(heard, "34 freed");
}

TEST(Event, ForgetsListenersWhoseOwnerIsGone) {
    Event<> event;
    auto before = Make<Ear>(), now = Make<Ear>();
    event.Add({before.Get(), [=] {}});
    before = nullptr;
    event.Add({now.Get(), [=] {}});
    EXPECT_EQ(event.Count(), 1);
}

TEST(CallbackLists, ThrowWhenChangedDuringACallUnlikeEvents) {
    static Event<int> event;
    static CallbackList<int> list;
    heard.clear();
    Callback<void(int)> a = [](int) { heard += "a"; };
    Callback<void(int)> b = [](int) { heard += "b"; };
    Callback<void(int)> changing = [](int) {
        event.Clear();
        list.Clear();
    };
    for (auto& each : {a, b, a}) event.Add(each);
    event.Remove(a);
    event(0);
    EXPECT_EQ(heard, "ab");
    event.Clear();
    for (auto& each : {changing, a}) {
        event.Add(each);
        list.Add(each);
    }
    event(0);
    EXPECT_EQ(heard, "aba");
    EXPECT_TRUE(event.IsEmpty());
    list.Add(changing);
    list.Add(a);
    EXPECT_THROW(list(0), ChangedError);
    EXPECT_EQ(heard, "aba");
}

TEST(SyncedView, FollowsItsListWithPooledViews) {
    struct Shelf : Object, IViewFilter<std::string, int> {
        int made = 0;
        Pool<int> pool{{.create = {this, [this] { return ++made; }},
                        .destroy = {this, [](int view) { heard += "x" + std::to_string(view) + " "; }}},
                       1};
        int MakeView() { return pool.Take(); }
        void Hear(const char* what, const std::string& item, int view) {
            heard += what + item + std::to_string(view) + " ";
        }
        void OnAdd(const std::string& item, const int& view) override { Hear("+", item, view); }
        void OnReplace(const std::string& item, const int& view) override { Hear("=", item, view); }
        void OnRemove(const std::string& item, const int& view) override {
            Hear("-", item, view);
            pool.Release(view);
        }
        void OnReset(const List<int>& views) override {
            heard += "reset ";
            for (int view : views) pool.Release(view);
        }
    };
    heard.clear();
    auto shelf = Make<Shelf>();
    ObservableList<std::string> eggs;
    eggs.Add("b");
    auto view =
        Make<SyncedView<std::string, int>>(eggs, Callback<int()>{shelf.Get(), &Shelf::MakeView}, shelf.Get());
    eggs.AddRange({"c", "a"});
    eggs.Remove("b");
    eggs.Replace(0, "d");
    eggs.Insert(0, "e");
    EXPECT_EQ(heard, "+b1 +c2 +a3 -b1 =d2 +e1 ");
    EXPECT_EQ(view->Views().Items(), (std::vector{1, 2, 3}));
    heard.clear();
    eggs.Sort([](const std::string& a, const std::string& b) { return a < b; });
    EXPECT_EQ(heard, "reset x2 x3 +a1 +d4 +e5 ");
    shelf->pool.Release(4);
    EXPECT_THROW(shelf->pool.Release(4), InvalidOperation);
    heard.clear();
    view = nullptr;
    eggs.Add("f");
    EXPECT_EQ(heard, "");
}

TEST(Enum, KnowsItsNames) {
    EXPECT_EQ(EnumText(Fruit::Plum), "Plum");
    EXPECT_EQ(int(Fruit::Plum), 5);
    EXPECT_EQ(EnumInfoOf(Fruit()).Text(20, true), "Pear, Fig");
    EXPECT_EQ(ParseEnum<Fruit>("Fig"), Fruit::Fig);
    EXPECT_EQ(ParseEnum<Fruit>("4"), Fruit::Pear);
    EXPECT_EQ(ParseEnum<Fruit>("Apple, Fig"), Fruit(17));
    EXPECT_EQ(ParseEnum<Fruit>("fig"), std::nullopt);
}

TEST(Static, IsDestroyedNewestFirst) {
    heard.clear();
    struct Older {
        ~Older() { heard += "older"; }
    };
    struct Newer {
        Newer() { Static<Older>(); }
        ~Newer() { heard += "newer "; }
    };
    Static<Newer>();
    ResetStatics();
    EXPECT_EQ(heard, "newer older");
}
