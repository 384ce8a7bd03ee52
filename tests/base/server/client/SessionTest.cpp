#include "core/app/Utils.h"
#include "core/events/GameEventMgr.h"
#include "foundation/TimerService.h"
#include "server/client/ServerSaves.h"
#include "server/messages/player.pb.h"
#include "tests/base/server/client/SignedIn.h"
#include "tests/localserver/ServerProcess.h"

namespace {
struct Session : SignedIn {
    static inline int s_ends;
    void SetUp() override {
        s_ends = 0;
        GameEventMgr::Instance().AddEventListener(EVENT_ID::SESSION_TIMEOUT, [] { ++s_ends; });
    }
};
}  // namespace

TEST_F(Session, SigningInReturnsThePlayersData) {
    EXPECT_EQ(me.GetThirdId(), "me");
    EXPECT_EQ(me.GameID.size(), 10u);
    EXPECT_NE(me.GameID, me.Guid);
    EXPECT_EQ(me.Passwd, me.Guid);
    EXPECT_EQ(me.MagicPool.active_feature, -1);
    EXPECT_FALSE(me.AutoSaveData);

    server.GiveAssets("me", "SLIVER", 5);
    ServerBalances expected = me.Currencys;
    expected.Sliver += 5;
    EXPECT_EQ(Wait(client.GetUserInfo()).answer->Currencys, expected);
    EXPECT_GT(Wait(client.AddForbiddenCountDownFromServer()), 0);
    EXPECT_GT(Wait(client.GetUserInfo()).answer->ForbiddenHarvestStamp, 1'700'000'000);

    // If one of its parts is missing, the answer is useless.
    pb::CLUserInfo half;
    half.mutable_player()->set_user_id("u1");
    Answer("/mvc/pb.CLUserInfo", 200, half.SerializeAsString());
    EXPECT_EQ(Wait(client.GetUserInfo()).error->ErrorCode, "unreadable answer");
    half.mutable_monthcard()->add_list()->set_id("MoonCard_A");
    half.mutable_magicpool();
    half.mutable_eggstorage();
    half.mutable_player()->set_index("7");
    auto& assets = *half.mutable_player()->mutable_assets();
    assets["Copper"] = 3;  // the other spelling
    assets["STEAMS"] = 4'294'967'297;
    assets["GOLDEN"] = 9;
    (*half.mutable_player()->mutable_custom())["FORBID"] = 2'200'000'000;  // after 2038
    Answer("/mvc/pb.CLUserInfo", 200, half.SerializeAsString());
    UserInfo old = *Wait(client.GetUserInfo()).answer;
    EXPECT_EQ(old.GameID, "7");
    EXPECT_EQ(old.Currencys, (ServerBalances{.Copper = 3, .Steam = 1}));
    EXPECT_EQ(old.MonthCardList[0].id, "MoonCard_A");
    EXPECT_EQ(old.GetThirdId(), "UnknownId()");
    EXPECT_EQ(old.ForbiddenHarvestStamp, 2'200'000'000);

    // It will be the name of a folder.
    for (const std::string& id : {std::string("../7"), std::string("a b"), std::string(65, '7')}) {
        half.mutable_player()->set_game_id(id);
        Answer("/mvc/pb.CLUserInfo", 200, half.SerializeAsString());
        EXPECT_EQ(Wait(client.GetUserInfo()).error->ErrorCode, "E_GAMEID") << id;
    }
}

TEST_F(Session, ItsEndIsAnnouncedWhenThePlayerSignsInElsewhere) {
    EXPECT_EQ(Wait(client.Test()), "");
    EXPECT_EQ(s_ends, 0);
    std::string elsewhere = *Wait(transport.PlatformLogin("Halyard", Credentials("me"))).answer;
    ASSERT_NE(elsewhere, transport.Token);
    EXPECT_EQ(Wait(client.Test()), "E_AUTH");
    EXPECT_EQ(s_ends, 1);
    EXPECT_EQ(Wait(client.QueryMagicPool()), std::nullopt);
}

TEST_F(Session, ATestOfAnOlderSessionDoesNotAffectTheNewOne) {
    background::SetInOrder(false);
    server.AddFault({.route = "/mvc/test", .delay = 0.3});
    Task<std::string> test = client.Test();
    ASSERT_TRUE(Wait(client.Login3rd(Credentials("me"), "Halyard")).answer);
    std::string token = transport.Token;
    EXPECT_EQ(Wait(test), "");
    EXPECT_EQ(s_ends, 0);
    EXPECT_EQ(transport.Token, token);
}

TEST_F(Session, OnlyAValidTokenReplacesTheCurrentOne) {
    std::string token = transport.Token;
    for (const char* body : {"", "<html>Sign in", "a\r\nHost: b"}) {
        Answer("/mvc/test", 200, body);
        EXPECT_EQ(Wait(client.Test()), "");
        EXPECT_EQ(transport.Token, token);
    }
    Answer("/mvc/test", 200, "renewed");
    EXPECT_EQ(Wait(client.Test()), "");
    EXPECT_EQ(transport.Token, "renewed");
    Answer("/mvc/test", 500, "");
    EXPECT_EQ(Wait(client.Test()), "");
    EXPECT_EQ(s_ends, 0);
}

TEST_F(Session, SurvivesATestOfItsErrors) {
    EXPECT_EQ(Wait(client.TestError()), "E_TEST");
    EXPECT_EQ(Wait(client.Test()), "");
    EXPECT_EQ(s_ends, 0);
}

TEST_F(Session, AFailedSignInSaysWhy) {
    EXPECT_EQ(Wait(client.Login3rd("{}", "Halyard")).error->Text(),
              "ErrorCode:E_CRED,ErrorType:,Message:null");
    EXPECT_EQ(transport.Token, "");
    server.AddFault({.route = "/", .drop = true});
    auto error = *Wait(client.Login3rd(Credentials("me"), "Halyard")).error;
    EXPECT_EQ(error.Text(), "ErrorCode:-1,ErrorType:CLIENT,Message:Timeout");
    EXPECT_TRUE(error.IsTimeout());
}

TEST_F(Session, SurvivesAServerThatIsKilled) {
    ServerProcess process(Files::Join(Places::Data(), "killed"));
    transport.Host = process.Start();
    UserInfo before = *Wait(client.Login3rd(Credentials("me"), "Halyard")).answer;
    EXPECT_GT(Wait(client.AddForbiddenCountDownFromServer()), 0);
    EXPECT_TRUE(Wait(client.UploadSavedata("save", {1}, {0})));
    Task<std::optional<MPQueryResult>> cut = client.QueryMagicPool();
    process.Kill();
    Wait(cut);

    EXPECT_EQ(Wait(client.Test()), "");
    EXPECT_FALSE(Wait(client.GetForbiddenCountDownFromServer()));
    EXPECT_EQ(Wait(client.CLCostMachine("orb_sort_1")).error, "timeout");
    EXPECT_FALSE(Wait(client.StopFeature()));
    EXPECT_EQ(s_ends, 0);

    process.Start();
    EXPECT_EQ(Wait(client.Test()), "");
    UserInfo after = *Wait(client.GetUserInfo()).answer;
    EXPECT_EQ(after.GameID, before.GameID);
    EXPECT_EQ(after.Currencys, before.Currencys);
    EXPECT_TRUE(after.AutoSaveData);
    EXPECT_GT(Wait(client.GetForbiddenCountDownFromServer()), 0);
    EXPECT_EQ(Wait(client.DownloadSavedata(7, "")).answer->data, "save");
}

namespace {
/// A package that names its servers.
struct OtherWay : testing::Test {
    LocalServer server{{.data = Files::Join(Places::Data(), "server")}};
    std::optional<SmallPackage> package;

    RequestManager& Begin(const std::string& first, const std::string& other) {
        package.emplace(first, other);
        Fen_Server::GetInstance();
        for (int i = 0; i < 30; ++i) RunFrame();
        return RequestManager::Instance();
    }
};
}  // namespace

TEST_F(OtherWay, IsUsedWhenTheFirstAddressDoesNotAnswer) {
    RequestManager& transport = Begin("http://127.0.0.1:1/", server.Address());
    EXPECT_EQ(transport.Host, server.Address());
    EXPECT_EQ(transport.Version, "7");
    Fen_Server::GetInstance().SetNormalMode();
    EXPECT_EQ(transport.Host, "http://127.0.0.1:1");
}
TEST_F(OtherWay, WorksForEverythingTheServerOffers) {
    Begin(GameServer::k_nowhere, server.Address());
    EXPECT_TRUE(Wait(Fen_Server::GetInstance().Login3rd(Credentials("me"), "Halyard")).answer);
    auto clock = Make<TimerService>();
    clock->UpdateRemoteTime();
    Wait(clock->UntilConnectServerTime());
    EXPECT_NEAR(double(clock->RemoteLastUpdatedTime()), double(time(nullptr)), 60);
    EXPECT_TRUE(Wait(Utils::RequestTimeBundleDefinition()));
    EXPECT_TRUE(Wait(Utils::CheckNoticeStatus()));
    EXPECT_EQ(GameServer::AddressOf("/events/a.png"), server.Address() + "/events/a.png");
    EXPECT_EQ(GameServer::AddressOf("http://other/a.png"), "http://other/a.png");
}
TEST_F(OtherWay, IsNotUsedIfTheFirstAddressAnswersAtAll) {
    server.AddFault({.route = "/mvc/ping", .status = 500});
    EXPECT_EQ(Begin(server.Address(), "http://127.0.0.1:1").Host, server.Address());
}
TEST_F(OtherWay, IsNotUsedWithoutAnAddress) {
    RequestManager& transport = Begin("http://127.0.0.1:1", "");
    Fen_Server::GetInstance().SetCDNMode();
    EXPECT_EQ(transport.Host, "http://127.0.0.1:1");
}
