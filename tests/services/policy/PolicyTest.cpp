#include <gmock/gmock.h>

#include <filesystem>

#include "account/AuthMgr.h"
#include "core/services/EventDispatcher.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "core/start/GameFlow.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/core/Waits.h"
#include "engine/files/Places.h"
#include "engine/platform/App.h"
#include "engine/platform/Device.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiToggle.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/records/ProgressRecords.h"
#include "save/store/IPersistencyService.h"
#include "save/store/SqliteUtilities.h"
#include "save/store/StorageCard.h"
#include "services/analytics/AnalyticsService.h"
#include "services/policy/GDPRClientService.h"
#include "services/policy/GDPRDialogs.h"
#include "services/policy/GDPRRecords.h"
#include "tests/server/client/SignedIn.h"

using DialogType = GDPRDialogController::DialogType;

namespace {
/// What the other parts of the game are for the data policy here.
struct World {
    bool isReachable = true, canDelete = true;
    std::string calls;  // in their order
};
World& Around() {
    return Static<World>();
}

struct Funnel : AbstractAnalyticsAdapter {
    std::string GetImplementationId() const override { return "test"; }
    void Start() override { m_isReady = true; }
    void TrackEvent(const std::string& event, const Values& values) override {
        if (event == "gdpr_funnel") steps += values.At("type") + "/" + values.At("step") + " ";
    }
    std::string steps;
};

/// A server that knows a player's address, when `email` is set, and refuses everything otherwise.
struct Server : IGDPRClientAPIAdapter {
    std::string email, asked;
    template <class Request>
    void Answer(const char* what, const Request& request, const Success& success, const Failure& failure) {
        asked += what + std::string(request.Validate() ? " " : "(not whole) ");
        if (email.empty()) return failure({}, "");
        DataPolicy::UserDataResponse response;
        response.userdata.Set("email", email);
        success(response, "");
    }
    void AcceptToS(AcceptToSRESTRequest, Success, Failure) override {}
    void AcceptConsent(AcceptConsentRESTRequest, Success, Failure) override {}
    void DenyConsent(DenyConsentRESTRequest, Success, Failure) override {}
    void ShowPersonalDataRequest(ShowPersonalDataRequestRESTRequest r, Success s, Failure f) override {
        Answer("show", r, s, f);
    }
    void VerifyEmailForShowPersonalData(VerifyEmailForShowPersonalDataRESTRequest r, Success s,
                                        Failure f) override {
        Answer("verify", r, s, f);
    }
    void DeletePersonalDataRequest(DeletePersonalDataRequestRESTRequest, Success, Failure) override {}
    void GetTextRequest(GetTextRESTRequest, Success, Failure) override {}
    void GetLanguageContentRequest(GetLanguageContentRESTRequest, Success, Failure) override {}
    void GetUserData(GetUserDataRESTRequest r, Success s, Failure f) override { Answer("data", r, s, f); }
};

struct Policy : testing::Test {
    Shared<Funnel> funnel = Make<Funnel>();
    Shared<GDPRClientService> service;
    Server server;
    static inline std::string booted;

    void SetUp() override {
        Places::SetPackage("build/package");
        Localization::Initialize();
        Localization::SetLanguageCode("en");
        ZoServices::Init().Forget();
        Run(40);
        std::vector<Shared<AbstractAnalyticsAdapter>> adapters{funnel};
        ServiceLocator::Instance().ReplaceService(
            ServiceLocator::Of<IAnalyticsService>(Make<AnalyticsService>(adapters)));
        booted.clear();
        EventDispatcher::AddEventListener(
            "gdpr-boot-complete", +[](std::string type, EventDispatcher::Payload payload) {
                booted += payload.At(type + "-payload-concent-status");
            });
    }
    void Boot(IGDPRClientAPIAdapter* adapter = nullptr) {
        service =
            Make<GDPRClientService>(DataPolicyPeers{.isServerReachable = [] { return Around().isReachable; },
                                                    .deleteServerData =
                                                        [] {
                                                            Around().calls += "server ";
                                                            TaskSource<bool> answer;
                                                            answer.Set(Around().canDelete);
                                                            return answer.GetTask();
                                                        },
                                                    .deleteDeviceData =
                                                        [] {
                                                            Around().calls += "device ";
                                                            TaskSource<> done;
                                                            done.Set();
                                                            return done.GetTask();
                                                        },
                                                    .adapter = adapter});
        ServiceLocator::Instance().ReplaceService(ServiceLocator::Of<IGDPRClientService>(service));
    }
    static void Run(int frames = 3) {
        while (frames-- > 0) RunFrame();
    }
    DialogType Shown() { return service->Dialogs()->CurrentDialogType(); }
    /// Presses a button of the dialog that is shown.
    static void Press(std::string_view button) {
        Ref<Node> node = FindNode(button);
        ASSERT_TRUE(node) << button;
        node->GetComponent<UiButton>()->Click();
        Run();
    }
    static std::string TextOf(std::string_view node) {
        return FindNode(node)->GetComponent<UiLabel>()->Text();
    }
};
}  // namespace

TEST_F(Policy, TheBootGoesOnByItself) {
    for (bool isReachable : {false, true}) {
        Around().isReachable = isReachable;
        booted.clear();
        ZoServices::GetDB().DeleteAll();
        Boot();
        Run(5);
        EXPECT_EQ(booted, "");
        Run(3);
        EXPECT_EQ(booted, "1");
        EXPECT_EQ(ZoServices::GetDB().GetBool("consent_status_synced"), isReachable);
        EXPECT_EQ(Shown(), DialogType::None);
    }
    EXPECT_EQ(funnel->steps, "");
}

TEST_F(Policy, ADeviceWithoutACountryAsksFirst) {
    Device::SetLocale("");
    Boot();
    Run(20);
    EXPECT_EQ(Shown(), DialogType::Notice);
    EXPECT_EQ(booted, "");

    // Without a connection the pages can't be read; the notice still waits for its answer.
    Around().isReachable = false;
    FindNode("NoticeDialog")->GetComponentInChildren<TextClickHandler>()->Open("tosLink");
    Run();
    EXPECT_EQ(Shown(), DialogType::Error);
    Press("Okay");
    EXPECT_EQ(Shown(), DialogType::Notice);
    Around().isReachable = true;
    FindNode("NoticeDialog")->GetComponentInChildren<TextClickHandler>()->Open("tosLink");
    Run();
    EXPECT_EQ(Shown(), DialogType::Notice);

    Press("Accept");
    Run(8);
    EXPECT_EQ(booted, "1");
    EXPECT_EQ(Shown(), DialogType::None);
    EXPECT_EQ(funnel->steps,
              "tos_notice/visible tos_notice/visible tos_notice/terms_of_services tos_notice/accept ");
    EXPECT_FALSE(App::IsQuitting());
}

TEST_F(Policy, WhoRefusesTheTermsLeaves) {
    Boot();
    service->Dialogs()->ShowDialog(DialogType::Notice);
    Press("Exit");
    EXPECT_TRUE(App::IsQuitting());
}

TEST_F(Policy, WhoIsTooYoungDeclinesAndPlaysOn) {
    Boot();
    service->Dialogs()
        ->BuildQueue()
        .Add(DialogType::Consent, {.SHOW_WITH_ALLOW_DENY = true})
        .Add(DialogType::Success);
    service->Dialogs()->Dequeue();
    Press("Deny");
    EXPECT_EQ(service->GetConsentStatus(), ConsentStatus::DENY);
    EXPECT_EQ(Shown(), DialogType::Success);
    Press("Okay");

    // As a setting, it is a switch: only its last place counts, once it is confirmed.
    funnel->steps.clear();
    auto change = [&](std::initializer_list<bool> switches) {
        service->Dialogs()->ShowDialog(DialogType::Consent, {.CONSENT_STATUS = service->GetConsentStatus()});
        for (bool on : switches) FindNode("Switch")->GetComponent<UiToggle>()->Set(on);
        std::string status = TextOf("Status");
        Press("Okay");
        return status;
    };
    EXPECT_EQ(change({true, false}), "OFF");
    EXPECT_EQ(service->GetConsentStatus(), ConsentStatus::DENY);
    EXPECT_EQ(change({true}), "ON");
    EXPECT_EQ(service->GetConsentStatus(), ConsentStatus::ACCEPT);
    EXPECT_EQ(funnel->steps,
              "consent_notice/visible change_consent_status/ok "
              "consent_notice/visible change_consent_status/consent_on change_consent_status/ok ");
}

TEST_F(Policy, DataIsDeletedAfterTwoQuestions) {
    Boot();
    Around().isReachable = false;
    EXPECT_FALSE(service->ShowPrivacyPolicySettings());
    EXPECT_EQ(TextOf("Title"), "Connection Error");
    Press("Okay");
    Around().isReachable = true;

    auto answerBoth = [&] {
        EXPECT_TRUE(service->ShowPrivacyPolicySettings());
        Press("Yes");
        EXPECT_EQ(Shown(), DialogType::DeleteMyDataConfirmation);
        Press("Yes");
        Run(170);
        EXPECT_EQ(Shown(), DialogType::None);
        EXPECT_TRUE(FindNode("Loading")) << "nothing else can be done meanwhile";
        Run(140);
        EXPECT_FALSE(FindNode("Loading"));
    };
    EXPECT_TRUE(service->ShowPrivacyPolicySettings());
    Press("Yes");
    Press("Cancel");
    EXPECT_EQ(Shown(), DialogType::None);

    Around().canDelete = false;
    answerBoth();
    EXPECT_EQ(Shown(), DialogType::Error);
    EXPECT_EQ(Around().calls, "server ");
    EXPECT_EQ(service->GetConsentStatus(), ConsentStatus::ACCEPT);
    Press("Okay");

    Around().canDelete = true;
    answerBoth();
    EXPECT_EQ(Shown(), DialogType::DeletedData);
    EXPECT_EQ(Around().calls, "server server device ");
    EXPECT_EQ(service->GetConsentStatus(), ConsentStatus::NO_RESPONSE);
    Run(400);
    EXPECT_FALSE(App::IsQuitting());
    Run(220);
    EXPECT_TRUE(App::IsQuitting()) << "whether the player says something or not";
}

TEST_F(Policy, ACopyOfTheDataNeedsAServer) {
    Boot();
    auto ask = [&](const std::string& email) {
        service->Dialogs()->ShowDialog(DialogType::ShowMyData);
        FindNode("Input")->GetComponent<UiInput>()->SetValue(email);
        Press("Submit");
        return Shown();
    };
    EXPECT_EQ(ask("fern@mill"), DialogType::ShowMyData);
    EXPECT_TRUE(FindNode("Problem"));
    FindNode("Input")->GetComponent<UiInput>()->SetValue("fern@mill.");
    EXPECT_FALSE(FindNode("Problem")) << "the player mends it";
    EXPECT_EQ(ask("fern@mill.org"), DialogType::Error);

    Boot(&server);
    EXPECT_EQ(ask("fern@mill.org"), DialogType::Error);
    Press("Okay");
    server.email = "fern@mill.org";
    EXPECT_EQ(ask("fern@mill.org"), DialogType::Confirmation);
    Press("Submit");
    EXPECT_TRUE(FindNode("Problem")) << "there is no code";
    FindNode("Input")->GetComponent<UiInput>()->SetValue("123");
    Press("Submit");
    EXPECT_EQ(Shown(), DialogType::Success);
    Press("Okay");

    // Who has a code already is asked for it, or else for his address.
    service->Dialogs()->ShowDialog(DialogType::ShowMyData);
    server.email = "?";
    Press("Other");
    EXPECT_EQ(Shown(), DialogType::Confirmation);
    service->Dialogs()->HideDialog(true);
    service->Dialogs()->ShowDialog(DialogType::Confirmation);
    EXPECT_EQ(Shown(), DialogType::ShowMyData);
    EXPECT_TRUE(FindNode("Problem"));
    EXPECT_EQ(server.asked, "show show verify data(not whole) ");
}

TEST_F(Policy, NothingOfThePlayerStays) {
    AuthMgr& accounts = AuthMgr::Instance();
    accounts.Init({});
    Wait(Until([] { return AuthMgr::Instance().autoLoginComplete; }));
    std::string gameId = accounts.GetGameId(), userId = accounts.GetUserId();
    ASSERT_NE(gameId, "");
    ASSERT_TRUE(Wait(GameFlow::LoadDB(gameId)));
    ZoServices::GetDB().SetString("note", "his secret", true);
    ZoSaveLoad::Save(SaveData_InnerMetrics(), ZoSaveLoad::METRICS, SyncType::Synchronous);
    Wait(*ZoSaveLoad::S().backup);
    ZoSyncManagerSQLite::KeepCopy(ZoSyncManagerSQLite::k_replaced);
    Places::SetCard(Places::Data() + "/card");
    EXPECT_TRUE(StorageCard::Write(SqliteUtilities::GetDBPath(ZoSyncManagerSQLite::DB_NAME), gameId, false));
    ASSERT_TRUE(Wait(Fen_Server::GetInstance().UploadSavedata("his secret", {1}, {1})));
    auto traces = [&] {
        std::vector<std::string> found;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(Places::Data())) {
            std::string path = entry.path(), bytes;
            // Some files are there for a moment only, while others are written.
            if (entry.is_regular_file()) bytes = Files::TryRead(path).value_or("");
            for (const std::string& trace : {gameId, std::string("his secret")})
                if (path.find(trace) != path.npos || bytes.find(trace) != bytes.npos) found.push_back(path);
            if (path.find(userId) != path.npos) found.push_back(path);
        }
        return found;
    };
    EXPECT_GE(traces().size(), 9u);

    ZoServices::GetGDPRService().ShowPrivacyPolicySettings();
    Press("Yes");
    Press("Yes");
    for (int i = 0; i < 1000 && !FindNode("DeletedDataDialog"); ++i) RunFrame();
    EXPECT_TRUE(FindNode("DeletedDataDialog"));
    EXPECT_FALSE(accounts.IsLogin());
    EXPECT_THAT(traces(), testing::IsEmpty());
    Places::SetCard("");
}

TEST(PolicyTexts, AMailAddressHasItsForm) {
    for (const char* address :
         {"fern@mill.org", "f.e-r_n@a.b-c.mill.de", "фея@мельница.рф", ".@a.info", "a@b.1234"})
        EXPECT_TRUE(IsMailAddress(address)) << address;
    for (const char* text : {"", "fern", "@mill.org", "fern@mill", "fern@mill.o", "fern@mill.camps",
                             "fern@.org", "fern@mill..org", "fern@mill.org.", "fe rn@mill.org",
                             "fern@@mill.org", "fern@mill.org\n", "fern+1@mill.org"})
        EXPECT_FALSE(IsMailAddress(text)) << text;
}
