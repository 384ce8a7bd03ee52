#include <gtest/gtest.h>

#include "core/app/DEBUG.h"
#include "core/events/GameEventMgr.h"
#include "core/events/GameEvents.h"
#include "devtools/RandomDEBUG.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/script/Console.h"
#include "foundation/AbstractFactory.h"
#include "foundation/ByteReader.h"
#include "foundation/ChanceBag.h"
#include "foundation/ConcurrentQueue.h"
#include "foundation/EventBroadcaster.h"
#include "foundation/ExternalTypeUtil.h"
#include "foundation/GlobalHelpers.h"
#include "foundation/RandomExtensions.h"
#include "foundation/Singleton.h"
#include "foundation/SingletonFactory.h"
#include "foundation/TransformExtensions.h"
#include "foundation/UberDictionary.h"
#include "objects/behaviours/CustomCalls.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/LevelStatsRecord.h"

namespace {
std::string heard;
struct Ear : Object {
    void Hear(std::string key, int value) { heard += key + std::to_string(value) + " "; }
    void Leave(std::string, int) { bus.RemoveListener("a", {this, &Ear::Leave}); }
    EventBroadcaster<std::string, int> bus;
};
struct Manager : Singleton<Manager> {};

/// How often each number was drawn, as a share of all draws.
template <class F>
Map<int, float> Shares(F draw) {
    Map<int, float> shares;
    for (int i = 0; i < 20000; ++i) shares.GetOrAdd(draw()) += 1 / 20000.f;
    return shares;
}
}  // namespace

TEST(Random, BoundsAreIncludedAndZeroIsTwiceAsLikely) {
    GlobalHelpers::SeedRandom(5);
    auto shares = Shares([] { return GlobalHelpers::RandomInt(-2, 1); });
    EXPECT_NEAR(shares.Get(0), 0.5, 0.03);
    EXPECT_NEAR(shares.Get(1), 0.25, 0.03);
    EXPECT_LT(shares.Get(-2), 0.001);
    EXPECT_EQ(GlobalHelpers::RandomInt(3, 3), 3);
    EXPECT_TRUE(GlobalHelpers::Chance(1));
    GlobalHelpers::SeedRandom(5);
    float first = GlobalHelpers::RandomFloat();
    GlobalHelpers::SeedRandom(5);
    EXPECT_EQ(GlobalHelpers::RandomFloat(), first);
}

TEST(Random, DevelopersCanLogEachDraw) {
    LogCapture log;
    float number = RandomDEBUG(2, 4, 2, 3);
    EXPECT_TRUE(2 <= number && number <= 4);
    EXPECT_TRUE(log.Has("Random between: (2,4). Range = 2"));
    EXPECT_FALSE(log.Has("Big error in Random."));
    RandomDEBUG(7, 8, 2, 3);
    EXPECT_TRUE(log.Has("Big error in Random. Result is greater than max bound."));
}

TEST(Random, ElementsAreDrawnByWeight) {
    GlobalHelpers::SeedRandom(5);
    ChanceBag<int> bag{{1, 1.f}, {2, 3.f}, {3, 0.f}};
    auto shares = Shares([&] { return bag.Random(); });
    EXPECT_NEAR(shares.Get(1), 0.25, 0.03);
    EXPECT_FALSE(shares.Contains(3));
    auto pair = bag.RandomPair();
    bag.Remove(*pair);
    EXPECT_EQ(bag.Count(), 2);
    EXPECT_NE(bag.Random(), pair->Item);
    while (bag.HasElements()) bag.Remove(bag.RandomPair().value());
    EXPECT_EQ(ChanceBag<int>().Random(), 0);
    WeightedList<int> list;
    EXPECT_EQ(list.GetRandomElementWeighted(), 0);
    list.Add(4, 0);
    list.Add(5, 0);
    EXPECT_EQ(list.GetRandomElementWeighted(), 4);
    EXPECT_EQ(GlobalHelpers::RandomElementWeighted(Map<int, float>{{8, 0.f}, {9, 0.f}}), 8);
}

TEST(Random, CosmeticDrawsDontChangeTheGamesSequence) {
    GlobalHelpers::SeedRandom(5);
    float first = GlobalHelpers::RandomFloat();
    GlobalHelpers::SeedRandom(5);
    List<int> list{1, 2, 3, 4, 5, 6, 7, 8, 9}, sorted = list;
    RandomExtensions::Shuffle(list);
    EXPECT_TRUE(sorted.Contains(RandomExtensions::Random(list)));
    Vector2 point = RandomExtensions::RandomPoint({{2, 5, 0}, {3, 5, 9}});
    EXPECT_TRUE(2 <= point.x && point.x <= 3 && point.y == 5);
    EXPECT_EQ(GlobalHelpers::RandomFloat(), first);
    list.Sort();
    EXPECT_EQ(list.Items(), sorted.Items());
}

TEST(Helpers, ForTexts) {
    EXPECT_EQ(GlobalHelpers::FormatWithCommas(-1234567), "-1,234,567");
    EXPECT_EQ(GlobalHelpers::FormatWithCommas(-123), "-123");
    EXPECT_EQ(GlobalHelpers::StripPathAndFileExtension("Tiles/Land.png"), "Land");
    EXPECT_EQ(GlobalHelpers::TruncateFloatString("12", 2), "12.00");
    EXPECT_EQ(GlobalHelpers::TruncateFloatString("1.234", 1), "1.2");
    EXPECT_EQ(GlobalHelpers::TruncateFloatString("1.5", 0), "1.");
    EXPECT_EQ(GlobalHelpers::BetterEscapeURL("a b+ü"), "a%20b%2B%C3%BC");
    EXPECT_EQ(GlobalHelpers::GetRepeatedCharacterString('x', 3), "xxx");
    EXPECT_EQ(GlobalHelpers::GetRepeatedCharacterString('x', -1), "");
}

TEST(Helpers, ForNumbers) {
    EXPECT_FALSE(GlobalHelpers::IsOdd(-3) || GlobalHelpers::IsEven(-3));
    EXPECT_EQ(GlobalHelpers::Truncate(-1.279f, 2), -1.27f);
    EXPECT_FALSE(GlobalHelpers::IsFloatNearZero(1e-7f));
    EXPECT_EQ(GlobalHelpers::LerpDouble(2, 4, 0.25), 2.5);
    for (auto [x, y] : {std::pair(0.f, 0.f), {0.25f, 0.15625f}, {0.5f, 0.5f}, {1, 1}})
        EXPECT_EQ(GlobalHelpers::SCurve_Cubic(x), y);
}

TEST(Helpers, ForVectorsAndRanges) {
    for (auto [way, angle] : {std::pair(Vector2(0, 2), 0.f), {{3, 0}, 90}, {{-1, -1}, -135}})
        EXPECT_FLOAT_EQ(MathExtensions::Angle(way), angle);
    EXPECT_EQ(MathExtensions::Unit(90), Vector2(0, 1));
    for (auto [number, is] : {std::pair(0u, false), {1, true}, {96, false}, {1u << 31, true}})
        EXPECT_EQ(MathExtensions::IsPowerOfTwo(number), is) << number;
    EXPECT_EQ(Vector3Extensions::With({1, 2, 3}, {}, 7), Vector3(1, 7, 3));
    EXPECT_EQ(Vector3Extensions::Plus({1, 2, 3}, 1, 0, -3), Vector3(2, 2, 0));

    EXPECT_FALSE(ExternalTypeUtil::NewRangeF({}, 4) || ExternalTypeUtil::NewRangeI({}, 4));
    EXPECT_EQ(ExternalTypeUtil::NewRangeF(2), (RangeF{2, 2}));
    EXPECT_EQ(ExternalTypeUtil::NewRangeI(2, 4), (RangeI{2, 4}));
    RangeF range{1, 5};
    EXPECT_EQ(range.Span() + range.Midpoint(), 7);
    EXPECT_EQ(range.GetValueAtPercentOfRange(2), 9) << "also beyond its end";
    EXPECT_EQ(range.GetPercentOfRangeAtValue(2), 0.25f);
    EXPECT_EQ(range.ClampF(-3) + range.ClampF(2) + range.ClampF(9), 8);
    for (float least : {0.f, 3.f}) range.ClampMinAt(least);
    EXPECT_EQ(range, (RangeF{3, 5}));
}

TEST(Helpers, ForSettingsThatCombineSeveralSwitches) {
    enum class Lamps { None, Red, Green, Both };
    Lamps lamps = Lamps::Red;
    GlobalHelpers::SetEnumSetting(lamps, Lamps::Green, true);
    EXPECT_EQ(lamps, Lamps::Both);
    GlobalHelpers::SetEnumSetting(lamps, Lamps::Red, false);
    EXPECT_EQ(lamps, Lamps::Green);
    EXPECT_TRUE(GlobalHelpers::EnumSettingEnabled(lamps, Lamps::Green));
    EXPECT_FALSE(GlobalHelpers::EnumSettingEnabled(lamps, Lamps::Both)) << "both flags have to be set";
}

TEST(Helpers, CoherentNoiseIsContinuous) {
    EXPECT_NEAR(GlobalHelpers::IntegerNoise(0), -0.2817914, 1e-6);
    EXPECT_EQ(GlobalHelpers::CoherentNoise(-3), GlobalHelpers::IntegerNoise(-3));
    EXPECT_NEAR(GlobalHelpers::CoherentNoise(6.9999f), GlobalHelpers::IntegerNoise(7), 1e-4);
    EXPECT_NEAR(GlobalHelpers::CoherentNoise(7.5f),
                (GlobalHelpers::IntegerNoise(7) + GlobalHelpers::IntegerNoise(8)) / 2, 1e-6);
}

TEST(Bytes, ReadCompactNumbersAndNoticeTheEndOfData) {
    struct Case {
        std::string_view bytes;
        uint32_t value;
    } cases[] = {{"\x7f", 127},
                 {"\x80\xff", 255},
                 {std::string_view("\xc1\0\0", 3), 65536},
                 {"\xf0\xff\xff\xff\xff", ~0u}};
    for (const Case& each : cases) {
        EXPECT_EQ(ByteReader(each.bytes).CompactUInt(), each.value);
        ByteWriter writer;
        writer.CompactUInt(each.value);
        EXPECT_EQ(ByteReader(writer.Bytes()).CompactUInt(), each.value);
        EXPECT_THROW(ByteReader(each.bytes.substr(0, each.bytes.size() - 1)).CompactUInt(), UnderflowError);
    }
    ByteWriter writer;
    writer.SevenBitText(std::string(300, 'x'));
    EXPECT_EQ(ByteReader(writer.Bytes()).SevenBitText().size(), 300u);
    EXPECT_THROW(ByteReader("\xff\xff\xff\xff\xff\xff").SevenBitUInt(), FormatError);
    EXPECT_THROW(ByteReader("\x05"
                            "abc")
                     .SevenBitText(),
                 UnderflowError);
}

TEST(Events, ReachTheirListeners) {
    heard.clear();
    auto ear = Make<Ear>();
    ear->bus.AddListener("a", {ear.Get(), &Ear::Hear});
    ear->bus.AddListener("a", {ear.Get(), &Ear::Hear});
    ear->bus.FireListeners("a", 1);
    ear->bus.AddListener("a", {ear.Get(), &Ear::Leave});
    EXPECT_THROW(ear->bus.FireListeners("a", 2), ChangedError);
    ear->bus.FireListeners("b", 3);
    EXPECT_EQ(heard, "a1 a2 ");
    struct Radio : Object {
        EventBroadcaster<std::string, int> Broadcaster;
    };
    auto radio = Make<Radio>();
    EventBroadcaster<std::string, int>::Listener listener{ear.Get(), &Ear::Hear};
    for (const char* key : {"x", "y"}) ListenableExtensions::AddListener(*radio, key, listener);
    ListenableExtensions::RemoveListener(*radio, "x", listener);
    for (const char* key : {"x", "y"}) ListenableExtensions::FireListeners(*radio, key, 1);
    ListenableExtensions::ResetListeners(*radio);
    ListenableExtensions::FireListeners(*radio, "y", 2);
    EXPECT_EQ(std::exchange(heard, "a1 a2 "), "a1 a2 y1 ");

    GameEventGoal::Fire(nullptr);
    GameEventDragonPowerChanged::Listen([](int from, int to) { heard += std::to_string(to - from); });
    GameEventDragonPowerChanged::Fire(3, 8);
    EXPECT_EQ(heard, "a1 a2 5");

    GameEventMgr::Instance().AddEventListenerString(EVENT_ID::ENTER_GAME,
                                                    [](std::string text) { heard += text; });
    GameEventMgr::Instance().DispatchEvent(EVENT_ID::ENTER_GAME);
    GameEventMgr::Instance().DispatchEventString(EVENT_ID::ENTER_GAME, "!");
    EXPECT_EQ(heard, "a1 a2 5!");
}

TEST(Singleton, IsTheOneInTheCurrentScene) {
    LogCapture log;
    EXPECT_FALSE(Manager::Exists());
    EXPECT_EQ(log.Text(), "");
    EXPECT_FALSE(Manager::Instance());
    EXPECT_TRUE(log.Has("An instance of Manager is needed in the scene, but there is none."));
    Ref<Node> first = Node::Create("first");
    Ref<Manager> manager = first->AddComponent<Manager>();
    EXPECT_EQ(Manager::Instance(), manager);
    DestroyNow(first);
    Ref<Node> second = Node::CreateInactive("second");
    manager = second->AddComponent<Manager>();
    EXPECT_FALSE(Manager::Exists());
    second->SetActive(true);
    EXPECT_EQ(Manager::Instance(), manager);
}

TEST(Registering, RefusesDuplicateNames) {
    EXPECT_THROW(Console::AddValue("scene", [] { return std::string(); }), InvalidOperation);
    EXPECT_THROW(Console::AddCommand("scene", [](const std::vector<std::string>&) {}), InvalidOperation);
    EXPECT_THROW(CustomCalls::Register("NeighborHealerActivate", nullptr), InvalidOperation);
    EXPECT_THROW(SaveFileKind::Register<SaveData_LevelStats>("_playerData"), InvalidOperation);
}

TEST(Containers, KeepTheFirstOrTheLastValueAsConfigured) {
    for (bool isSingleton : {true, false}) {
        AbstractFactory<std::string, int> factory;
        factory.Add("a", 1);
        EXPECT_FALSE(factory.Contains("a")) << "nothing is stored before it is initialised";
        factory.Init(isSingleton);
        factory.Add("a", 1);
        factory.Add("a", 2);
        EXPECT_EQ(factory.Get("a"), isSingleton ? 1 : 2);
        factory.Remove("a");
        factory.Add("a", 3);
        EXPECT_EQ(factory.Get("a"), 3);
        EXPECT_EQ(factory.Get("b"), 0);
    }
    EXPECT_EQ((KeyValueContainer<std::string, int>("drawer").ContainerKey), "drawer");
}

TEST(Containers, AFactoryCanStartWithInitialData) {
    struct Lamp : ISingletonInstance {
        explicit Lamp(std::string key) : key(std::move(key)) {}
        std::string GetSingletonKey() const override { return key; }
        std::string key;
    };
    struct Lamps : IFactoryInitalizer {
        std::vector<Shared<ISingletonInstance>> GetAllData() override { return {first, Make<Lamp>("b")}; }
        Shared<Lamp> first = Make<Lamp>("a");
    };
    auto lamps = Make<Lamps>();
    SingletonFactory factory(lamps);
    EXPECT_FALSE(factory.Contains("a"));
    EXPECT_TRUE(factory.Init(true));
    factory.Add("a", Make<Lamp>("a"));
    EXPECT_EQ(factory.Get("a"), lamps->first);
    EXPECT_TRUE(factory.Contains("b"));
}

TEST(UberDictionary, ReportsMissingAndDuplicateKeysOnlyToDevelopers) {
    UberDictionary<EVENT_ID, int> numbers("Numbers", "Test");
    numbers.Add(EVENT_ID::BUY_ITEM, 1);
    for (bool isChecked : {false, true}) {
        DEBUG::S().CheckForMissingOrDupedKeys = isChecked;
        LogCapture log;
        EXPECT_EQ(numbers[EVENT_ID::CREATE_ROLE], 0);
        EXPECT_EQ(log.Has("*** Key Not Found: CREATE_ROLE\n--> In dictionary: Test::Numbers[CREATE_ROLE]"),
                  isChecked);
        if (!isChecked) EXPECT_THROW(numbers.Add(EVENT_ID::BUY_ITEM, 2), InvalidOperation);
        if (isChecked) numbers.Add(EVENT_ID::BUY_ITEM, 2);
        EXPECT_EQ(log.Has("*** Trying to add Duplicate Key: BUY_ITEM\n--> In dictionary: Numbers[Test]"),
                  isChecked);
        EXPECT_EQ(numbers[EVENT_ID::BUY_ITEM], 1);
    }
    EXPECT_EQ(numbers.GetKeysAsStrings()[0], "BUY_ITEM");
}

TEST(UberDictionary, HasLiveKeysAndValuesAndCopiesOnlyWhatFits) {
    UberDictionary<std::string, int> numbers;
    auto keys = numbers.Keys();
    auto values = numbers.Values();
    numbers.Add("a", 1);
    numbers.Add("b", 2);
    std::string seen;
    for (const std::string& key : keys) seen += key;
    for (int value : values) seen += std::to_string(value);
    EXPECT_EQ(seen, "ab12");
    std::vector<std::pair<std::string, int>> copy(3);
    EXPECT_THROW(numbers.CopyTo(copy, 2), RangeError);
    numbers.CopyTo(copy, 1);
    EXPECT_EQ(copy, (std::vector<std::pair<std::string, int>>{{"", 0}, {"a", 1}, {"b", 2}}));
}

TEST(ConcurrentQueue, ReturnsItemsInTheOrderTheyWereAdded) {
    ConcurrentQueue<int> queue;
    EXPECT_THROW(queue.Dequeue(), InvalidOperation);
    EXPECT_THROW(queue.Peek(), InvalidOperation);
    for (int i : {1, 2, 3}) queue.Enqueue(i);
    EXPECT_EQ(queue.CopyToArray(), (List<int>{1, 2, 3}));
    EXPECT_EQ(queue.Peek(), 1);
    EXPECT_EQ(queue.Dequeue(), 1);
    EXPECT_EQ(queue.Dequeue(), 2);
    queue.Clear();
    EXPECT_EQ(queue.Count(), 0);
}

TEST(Helpers, ForDates) {
    constexpr int64_t k_hour = 3600 * 10'000'000LL;
    DateTime evening(2026, 3, 1, 23, 30, 0, DateTime::Kind::Utc);
    frameclock::SetFixedStep(1 / 60.0, evening.Ticks());
    EXPECT_TRUE(GlobalHelpers::IsToday(DateTime(2026, 3, 1)));
    EXPECT_FALSE(GlobalHelpers::IsToday(DateTime(evening.Ticks() + k_hour)));
    EXPECT_EQ(GlobalHelpers::DaysAgo(DateTime(2026, 2, 27, 23, 40)), 1);
    EXPECT_EQ(GlobalHelpers::DaysAgo(DateTime(2026, 2, 27, 23, 20)), 2);
    DateTime day = GlobalHelpers::DaysInTheFuture(2);
    EXPECT_EQ(day, DateTime::Now().Date().AddDays(2));
    EXPECT_EQ(day.Hour() + day.Minute(), 0);
}

TEST(Helpers, LocalAndServerDaysBeginAtDifferentTimes) {
    setenv("TZ", "Asia/Shanghai", 1);  // 8 hours ahead
    tzset();
    frameclock::SetFixedStep(1 / 60.0, DateTime(2026, 3, 1, 23, 30, 0, DateTime::Kind::Utc).Ticks());
    EXPECT_EQ(GlobalHelpers::DaysInTheFuture(1), DateTime(2026, 3, 3));
    EXPECT_EQ(GlobalHelpers::DaysInTheFutureNetwork(1), DateTime(2026, 3, 1, 16));
    EXPECT_EQ(GlobalHelpers::NextDayCoolDown(), 16.5 * 3600);
    unsetenv("TZ");
    tzset();
}
