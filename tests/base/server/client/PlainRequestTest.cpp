#include "engine/text/Codecs.h"
#include "server/client/SimpleHttpRequestMgr.h"
#include "tests/base/server/client/SignedIn.h"

namespace {
struct PlainRequest : SignedIn {
    SimpleHttpRequestMgr& requests = SimpleHttpRequestMgr::Instance();
    void SetUp() override { requests.SetHost(transport.Host); }
};
}  // namespace

TEST_F(PlainRequest, TheNewestBuildIsZeroUnlessTheAnswerIsANumber) {
    EXPECT_EQ(Wait(requests.GetServerBuildVersionByChannel("official")), 0);
    struct Case {
        int status;
        const char* body;
        int build;
    };
    for (auto [status, body, build] : {Case{200, "1234", 1234}, {200, "soon", 0}, {404, "1234", 0}}) {
        Answer("/mvc/GameVersion.php", status, body);
        EXPECT_EQ(Wait(requests.GetServerBuildVersionByChannel("official")), build) << body;
    }
    EXPECT_EQ(Wait(requests.QueryGameConfig()), "{}");
    Answer("/obj/load_json", 500, "{}");
    EXPECT_EQ(Wait(requests.QueryGameConfig()), std::nullopt);
}

TEST_F(PlainRequest, ATranslationArrivesCompleteOrNotAtAll) {
    EXPECT_FALSE(Wait(requests.CheckI2Update("1.0", "")).data);
    std::string packed = PackLz4("Hello;there");
    Answer("/obj/check_version_files", 200, "true;7;" + packed);
    auto newer = Wait(requests.CheckI2Update("1.0", "6"));
    EXPECT_EQ(newer.data, "Hello;there");
    EXPECT_EQ(newer.version, "7");
    for (const std::string& body : {std::string("true;"), std::string("true;7"), std::string("true;7;"),
                                    "true;7;" + packed.substr(1), "True;7;" + packed}) {
        Answer("/obj/check_version_files", 200, body);
        EXPECT_FALSE(Wait(requests.CheckI2Update("1.0", "6")).data) << body;
    }
}
