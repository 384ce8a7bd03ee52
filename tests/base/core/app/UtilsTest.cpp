#include "core/app/Utils.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "core/app/Context.h"
#include "core/app/LanguageExtensions.h"
#include "core/app/ObjectArrayExtensions.h"
#include "core/app/StringUtils.h"
#include "core/app/ZoApp.h"
#include "core/app/ZoREST.h"
#include "core/app/ZoUtils.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoException.h"
#include "engine/core/Frame.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Task.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "engine/platform/Device.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "localserver/LocalServer.h"
#include "save/store/PersistencyService.h"
#include "server/client/GameServer.h"

namespace {
struct Server : testing::Test {
    void SetUp() override { Places::SetPackage("build/package"); }
    void Answer(const char* route, const char* body, int status = 200) {
        GameServer::Inside()->EndFaults();
        GameServer::Inside()->AddFault({.route = route, .status = status, .body = body});
    }
    template <class T>
    T Wait(Task<T> task) {
        for (int i = 0; i < 100 && !task.IsDone(); ++i) RunFrame();
        return task.Result();
    }
};
}  // namespace

TEST_F(Server, MalformedAnswersCountAsNone) {
    Answer("/mvc/version/CheckWorldMapEvent", "fen:100:200||isle:1|");
    auto events = Wait(Utils::CheckWorldMapEvent());
    ASSERT_TRUE(events);
    ASSERT_EQ(events->size(), 1u);
    EXPECT_EQ((*events)[0].endTime, 200);
    Answer("/mvc/version/CheckWorldMapEvent", "fen:100:200|moor:now:later");
    EXPECT_FALSE(Wait(Utils::CheckWorldMapEvent()));
    Answer("/mvc/notice/check", "1:spring");
    EXPECT_EQ(Wait(Utils::CheckNoticeStatus())->size(), 2u);
    Answer("/mvc/notice/check", "1:spring", 500);
    EXPECT_FALSE(Wait(Utils::CheckNoticeStatus()));
}

TEST_F(Server, AVersionThatPassedItsReviewNeverAsksAgain) {
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    Answer("/mvc/version/IsReview", "true");
    EXPECT_TRUE(Wait(Utils::CheckInReview()));
    EXPECT_TRUE(Utils::IsInReview_Android());
    Answer("/mvc/version/IsReview", "false");
    EXPECT_FALSE(Wait(Utils::CheckInReview()));
    Answer("/mvc/version/IsReview", "true");
    EXPECT_FALSE(Wait(Utils::CheckInReview()));
    std::string address = Utils::GetReviewURL();
    EXPECT_NE(address.find("/mvc/version/IsReview?version=" + Build::Version() + "&language=en&"),
              address.npos)
        << address;
}

TEST(Utils, VersionsAreComparedPartByPart) {
    EXPECT_GT(ZoUtils::CompareAppVersions("1.10", "1.9"), 0);
    EXPECT_LT(ZoUtils::CompareAppVersions("1.2", "1.2.0"), 0);
    EXPECT_EQ(ZoUtils::CompareAppVersions("", ""), 0);
    EXPECT_THROW(ZoUtils::CompareAppVersions("one", "1.2"), Error);
}

TEST(Utils, StringHelpersAndRandomPlayerNames) {
    EXPECT_FALSE(StringUtils::IsAlpha("") || StringUtils::IsAlpha("a1") ||
                 StringUtils::IsAlphaNumeric("a_1"));
    EXPECT_TRUE(StringUtils::IsAlphaNumericWithUnderscore("a_1"));
    std::string packed = StringUtils::CompressGZIP("Fen, fen, fen");
    EXPECT_EQ(StringUtils::DecompressGZIP(packed), "Fen, fen, fen");
    EXPECT_FALSE(StringUtils::DecompressGZIP(packed.substr(0, 12)));
    EXPECT_EQ(CommonUtils::ParseEnum<ZoMode>("production_debug"), ZoMode::PRODUCTION_DEBUG);
    EXPECT_THROW(CommonUtils::ParseEnum<ZoMode>("1"), FormatError);
    EXPECT_EQ(CommonUtils::EnumToString(ZoMode::DEBUG, true), "debug");
    Localization::Import("DragonName", "Term,en\nName_0,x\n");
    for (int i = 0; i < 300; ++i) EXPECT_LE(ZoUtils::GenerateRandomPlayerName().size(), 20u);
}

TEST(Context, KeepsExistingDataUnlessToldToReplaceIt) {
    Context::CreateContext("");
    EXPECT_FALSE(Context::HasContext("") || Context::HasContext("lamp"));
    Context::CreateContext("lamp");
    Context::PutData("lamp", "light", 1);
    Context::CreateContext("lamp");
    Context::PutData("lamp", "light", 2);
    EXPECT_EQ(Context::GetData("lamp", "light").AsInt(), 1);
    Context::PutData("lamp", "light", 3, true);
    EXPECT_EQ(Context::GetData("lamp", "light").AsInt(), 3);
    EXPECT_FALSE(Context::ContainsData("lamp", "oil") || Context::ContainsData("bell", "light"));
    Context::RemoveData("lamp", "light");
    EXPECT_FALSE(Context::ContainsData("lamp", "light"));
    Context::PutData("lamp", "oil", 1);
    Context::CreateContext("lamp", true);
    EXPECT_TRUE(Context::HasContext("lamp") && !Context::ContainsData("lamp", "oil"));
}

TEST(ZoApp, DescribesItselfOnlyAfterInit) {
    EXPECT_THROW(ZoApp::EnvironmentStr(), ZoException);
    ZoApp::Init({.ZoAppID = "fen", .DataPolicy = {}});
    EXPECT_EQ(ZoApp::EnvironmentStr(), "production");
    EXPECT_EQ(ZoApp::BundleID(), "PACKAGE NAME");
    EXPECT_EQ(ZoApp::AppBuildNumber(), 1);
}

TEST(Utils, WorkersLeaveOneProcessorToTheGame) {
    EXPECT_EQ(Utils::GetProcessorCount(), std::clamp(Device::ProcessorCount() - 1, 1, 5));
}

TEST(Utils, WaitingForATaskTimesOut) {
    TaskSource<> quick, never;
    Task<bool> inTime = Utils::WaitTaskCompleteOrTimeout(quick.GetTask(), 200),
               late = Utils::WaitTaskCompleteOrTimeout(never.GetTask(), 200);
    quick.Set();
    for (int i = 0; i < 20; ++i) RunFrame();
    EXPECT_TRUE(inTime.Result());
    EXPECT_FALSE(late.Result());
}

TEST(Utils, FramesAreCountedOnRequest) {
    EXPECT_EQ(ZoUtils::GetFramesPerSecond(), "");
    ZoUtils::CreateFPSCounter();
    for (int i = 0; i < 130; ++i) RunFrame();
    EXPECT_NEAR(Parse<float>(ZoUtils::GetFramesPerSecond()), 60, 1.5);
}

TEST(Utils, TheInstallTimeIsKeptAndRingsStartAtTheTop) {
    Preferences::SetInt("fen_install_time", 5);
    Utils::TryFirstInstall();
    EXPECT_EQ(Preferences::GetInt("fen_install_time"), 5);
    auto ring = Utils::GetPositionListRound({0, 0, 0}, 2, 4, false);
    ASSERT_EQ(ring.size(), 4u);
    EXPECT_NEAR(ring[0].y, 2, 1e-5);
    EXPECT_NEAR(ring[1].x, -2, 1e-5);
    EXPECT_EQ(Utils::GetPositionListRound({}, {1, 2}, {3, 2.5f}, true).size(), 7u);
}

TEST(REST, RecordsHaveJsonNamesAndRequiredFields) {
    ZoRESTBaseRequest request;
    request.AppID = request.AppVersion = request.UserID = request.Platform = "x";
    EXPECT_FALSE(request.Validate());
    request.SDKVersion = "0.3.14";
    EXPECT_TRUE(request.Validate());
    EXPECT_EQ(ToJson(request)["sdkVersion"].AsText(), "0.3.14");
    auto error = FromJsonText<ZoRESTErrorResponse>(R"({"status": "error", "errorCode": 10001})");
    ASSERT_TRUE(error);
    EXPECT_FALSE(error->Validate());
    error->ErrorMessage = "gone";
    EXPECT_TRUE(error->Validate());
}

TEST(REST, AnUnreadableAnswerIsAnError) {
    for (auto [answer, told] : {std::pair("<html>", "<html>"), {"", "Cannot parse error response"}}) {
        ZoRESTErrorResponse error = ZoRESTUtils::CreateErrorResponse(answer);
        EXPECT_TRUE(error.Validate());
        EXPECT_EQ(error.Status + std::to_string(error.ErrorCode) + error.ErrorMessage,
                  "error10000" + std::string(told));
    }
    EXPECT_EQ(ZoRESTUtils::GetLogText("/gdpr", "{a}", "{1}"),
              "<color=green>[REST] /gdpr</color> request: {a} response: {1}");
}

TEST(LanguageExtensions, MapSystemLanguagesToTheGamesLanguages) {
    for (auto [system, name] : {std::pair(SystemLanguage::French, "Français"),
                                {SystemLanguage::German, "Deutsch"},
                                {SystemLanguage::Portuguese, "Português (BR)"},
                                {SystemLanguage::Russian, "русский язык"},
                                {SystemLanguage::Italian, "English"},
                                {SystemLanguage::Thai, "English"}})
        EXPECT_EQ(LanguageExtensions::GetName(LanguageExtensions::ToLanguage(system)), name);
    EXPECT_EQ(LanguageExtensions::GetName(Language::TR), "Türkçe");
    EXPECT_EQ(LanguageExtensions::GetName(Language::NONE), "English");
}

TEST(ObjectArrayExtensions, ConvertAllItemsOrNone) {
    struct Thing : Object {};
    struct Lamp : Thing {};
    std::vector<Shared<Thing>> things{Make<Lamp>(), Make<Lamp>()};
    EXPECT_EQ(ObjectArrayExtensions::As<Lamp>(things)[1], things[1]);
    for (Shared<Thing> other : {Shared<Thing>(), Make<Thing>()}) {
        things[1] = other;
        EXPECT_THROW(ObjectArrayExtensions::As<Lamp>(things), InvalidOperation);
    }
    EXPECT_EQ(ObjectArrayExtensions::ConvertTo<int>({Json(3), Json(5)}), (std::vector{3, 5}));
    EXPECT_THROW(ObjectArrayExtensions::ConvertTo<int>({Json(3), Json()}), InvalidOperation);
    EXPECT_THROW(ObjectArrayExtensions::ConvertTo<int>({Json("three")}), InvalidOperation);
}
