#include <gtest/gtest.h>

#include "core/services/EventDispatcher.h"
#include "core/services/FactoryContainer.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoException.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"

namespace {
std::string steps;

struct ILamp {
    virtual ~ILamp() = default;
    virtual int Light() = 0;
};
struct IBell {
    virtual ~IBell() = default;
};
struct Lamp : AbstractService, ILamp {
    explicit Lamp(int light) : light(light) {}
    void Awake() override { steps += "lamp" + std::to_string(light) + " "; }
    void Destroy() override { steps += "out" + std::to_string(light) + " "; }
    int Light() override { return light; }
    int light;
};
struct Bell : AbstractService, IBell {
    void Awake() override {
        steps += "bell:" + std::to_string(ServiceLocator::Instance().GetService<ILamp>().Light()) + " ";
    }
};
struct Faulty : AbstractService, IBell {
    std::string FindFault() override { return "no rope"; }
    void Awake() override { steps += "never "; }
};
struct Hall : Object {
    void Progress(std::string text) { steps += text + " "; }
    void Hear(std::string type, EventDispatcher::Payload payload) {
        steps += type + payload.Get("who") + " ";
    }
};
}  // namespace

TEST(ServiceLocator, BootsABatchOneServicePerFrame) {
    steps.clear();
    auto& locator = ServiceLocator::Instance();
    auto hall = Make<Hall>();
    locator.LoadProgress.Add({hall.Get(), &Hall::Progress});
    auto boot = ServiceLocator::LoadServicesCoroutine(
        {ServiceLocator::Of<ILamp>(Make<Lamp>(1)), ServiceLocator::Of<IBell>(Make<Bell>())});
    EXPECT_EQ(steps, "1/14 ");
    EXPECT_THROW(locator.GetService<ILamp>(), ZoException);
    RunFrame();
    EXPECT_EQ(steps, "1/14 lamp1 2/14 ");
    RunFrame();
    EXPECT_EQ(steps, "1/14 lamp1 2/14 bell:1 ");
    EXPECT_TRUE(boot.IsDone());
    EXPECT_FALSE(locator.BootService(ServiceLocator::Of<ILamp>(Make<Lamp>(2))));
    EXPECT_EQ(locator.GetService<ILamp>().Light(), 1);
    locator.ReplaceService(ServiceLocator::Of<ILamp>(Make<Lamp>(3)));
    EXPECT_EQ(locator.GetService<ILamp>().Light(), 3);
    EXPECT_EQ(steps, "1/14 lamp1 2/14 bell:1 out1 lamp3 ");
    EXPECT_EQ(locator.GetServiceStatus<ILamp>(), EnumServiceStatus::STARTED);
    locator.Destroy();
    EXPECT_FALSE(locator.IsBooted() || locator.HasService<ILamp>());
    EXPECT_TRUE(steps.ends_with("out3 ")) << steps;
    auto lamp = ServiceLocator::Of<ILamp>(Make<Lamp>(4));
    EXPECT_TRUE(locator.LoadServices({lamp, ServiceLocator::Of<IBell>(Make<Bell>())}));
    EXPECT_TRUE(steps.ends_with("lamp4 bell:4 ")) << steps;
    EXPECT_FALSE(locator.LoadServices({lamp}));
}

TEST(ServiceLocator, AFaultyServiceAbortsItsBatch) {
    steps.clear();
    auto boot = ServiceLocator::LoadServicesCoroutine(
        {ServiceLocator::Of<IBell>(Make<Faulty>()), ServiceLocator::Of<ILamp>(Make<Lamp>(1))});
    RunFrame();
    RunFrame();
    EXPECT_TRUE(boot.HasFailed());
    EXPECT_EQ(steps, "");
    EXPECT_FALSE(ServiceLocator::Instance().HasService<ILamp>());
}

TEST(EventDispatcher, CallsTheNewestListenerFirstAndSomeOnlyOnce) {
    steps.clear();
    auto hall = Make<Hall>();
    EventDispatcher::Listener hear{hall.Get(), &Hall::Hear};
    EventDispatcher::AddEventListener(
        "day", {hall.Get(), [](std::string, EventDispatcher::Payload) { steps += "first "; }});
    EventDispatcher::AddEventListener("day", hear, true);
    int third = EventDispatcher::AddEventListener("day", hear, true);
    EventDispatcher::DispatchEvent("day", {{"who", "!"}});
    EXPECT_EQ(steps, "day! day! first ");
    EXPECT_EQ(EventDispatcher::EventListenerCountByType("day"), 1);
    EventDispatcher::RemoveEventListener("day", third);
    EventDispatcher::DispatchEvent("night");
    EventDispatcher::AddEventListener("day", hear);
    EventDispatcher::RemoveEventListener("day", {hall.Get(), &Hall::Hear});
    EXPECT_EQ(EventDispatcher::EventListenerCountByType("day"), 1);
    EXPECT_EQ(EventDispatcher::AddEventListener("", hear), 0);
    EXPECT_EQ(steps, "day! day! first ");
}

TEST(ZoException, NamesItsCodeAndItsSource) {
    struct Case {
        int code;
        const std::type_info* source;
        const char* text;
    };
    for (Case each :
         {Case{10003, &typeid(ServiceLocator),
               "[10003] Service has dependency to \"x\" but cannot dependent service is null or not "
               "initialized. [source:ServiceLocator]"},
          {10000, nullptr, "[10000] An exception occured! Details: x [source:undefined_source]"},
          {7, &typeid(ServiceLocator), "[7] [message_not_defined]"}})
        EXPECT_STREQ(ZoException(each.code, "x", each.source).what(), each.text);
    EXPECT_STREQ(ZoException(7, "No {0} in {1}", {"lamp", 2}).what(), "[7] No lamp in 2");
    EXPECT_STREQ(ZoException(7, "", {"lamp", 2}).what(), "[7]  [message_not_defined] [args:lamp, 2]");
}

TEST(ZoException, AnErrorCodeIsRegisteredOnlyOnce) {
    struct Case {
        int code;
        const char *message, *refusal;
    };
    for (Case each : {Case{0, "x", "Invalid parameters..."},
                      {20001, "", "Invalid parameters..."},
                      {20001, "No lamp for {0}", ""},
                      {20001, "Another", "Error code already registered..."},
                      {ZoException::k_badRegistration, "x", "Error code already registered..."}}) {
        std::string refusal;
        try {
            ZoException::RegisterError(each.code, each.message);
        } catch (const ZoException& error) {
            EXPECT_EQ(error.Code(), ZoException::k_badRegistration);
            refusal = error.what();
        }
        EXPECT_EQ(refusal, *each.refusal ? "[99999] Cannot register error to repository. Reason: " +
                                               std::string(each.refusal) + " [source:ZoException]"
                                         : "");
    }
    EXPECT_STREQ(ZoException(20001, "x", &typeid(ServiceLocator)).what(),
                 "[20001] No lamp for x [source:ServiceLocator]");
    EXPECT_THROW(ZoException::RegisterError(Map<int, std::string>()), ZoException);
    Map<int, std::string> several{{20002, "No bell"}, {20001, "Again"}, {20003, "No rope"}};
    EXPECT_THROW(ZoException::RegisterError(several), ZoException);
    EXPECT_EQ(ZoException::GetErrorMessage(20002), "No bell");
    EXPECT_EQ(ZoException::GetErrorMessage(20003), "") << "it comes after the rejected one";
}

TEST(Factories, AreFoundByNameAndDestroyedOnRequest) {
    struct Forge : IFactory {
        void Destroy() override { steps += "cold "; }
    };
    steps.clear();
    auto first = Make<Forge>(), second = Make<Forge>();
    EXPECT_FALSE(FactoryContainer::Register("", first) || FactoryContainer::Register("a", nullptr));
    EXPECT_TRUE(FactoryContainer::Register("a", first));
    EXPECT_FALSE(FactoryContainer::Register("a", second, false));
    EXPECT_EQ(FactoryContainer::Get("a"), first);
    EXPECT_TRUE(FactoryContainer::Register("a", second) && FactoryContainer::Register("b", first));
    EXPECT_EQ(FactoryContainer::Get("a"), second);
    FactoryContainer::Remove("a", false);
    EXPECT_EQ(steps, "");
    FactoryContainer::Remove("b", true);
    EXPECT_EQ(steps, "cold ");
    EXPECT_FALSE(FactoryContainer::Get("b"));
    FactoryContainer::Register("c", first);
    FactoryContainer::Clear();
    EXPECT_EQ(FactoryContainer::Size(), 0);
}
