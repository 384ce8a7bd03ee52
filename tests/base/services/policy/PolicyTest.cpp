#include <gmock/gmock.h>

#include <filesystem>

#include "account/AuthMgr.h"
#include "core/app/Context.h"
#include "core/services/EventDispatcher.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "core/start/GameFlow.h"
#include "engine/core/Errors.h"
#include "engine/core/Frame.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Scene.h"
#include "engine/core/Waits.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "engine/platform/App.h"
#include "engine/platform/Device.h"
#include "engine/platform/NativeDialog.h"
#include "engine/platform/NativeSdk.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiToggle.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/records/ProgressRecords.h"
#include "save/store/IPersistencyService.h"
#include "save/store/PreferenceStoreAdapter.h"
#include "save/store/SqliteUtilities.h"
#include "save/store/StorageCard.h"
#include "services/analytics/AnalyticsService.h"
#include "services/policy/GDPRClientService.h"
#include "services/policy/GDPRDialogs.h"
#include "services/policy/GDPRRecords.h"
#include "tests/RunUntil.h"
#include "tests/base/server/client/SignedIn.h"

using DialogType = GDPRDialogController::DialogType;

namespace {
/// Stands in for the other parts of the game that the data policy needs.
struct World {
    bool isReachable = true, canDelete = true, areFilesProtected = false;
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

/// A server that knows a player's address if `email` is set, and refuses everything otherwise.
struct Server : IGDPRClientAPIAdapter {
    std::string email, asked;
    void PostStatusToServer(const std::string&, const Json& request, const std::string& path, Success success,
                            Failure failure) override {
        asked += path + " " + request["email"].AsText() + "\n";
        if (email.empty()) return failure({}, "");
        DataPolicy::UserDataResponse response;
        response.userdata.Set("email", email);
        success(response, "");
    }
};

/// The log lines of the policy's service.
struct Lines : ZoLogger::Plugin {
    void Write(const ZoLogger::Line& line) override {
        if (line.category.name == "GDPRClientService") text += std::string(line.message) + "\n";
    }
    std::string text;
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
                                                            if (Around().areFilesProtected)
                                                                done.Fail(std::make_exception_ptr(Error("")));
                                                            else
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
    /// Presses a button of the current dialog.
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

TEST_F(Policy, TheBootContinuesWithoutADialog) {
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

    // Without a connection, the pages can't be read; the notice still waits for its answer.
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

TEST_F(Policy, RefusingTheTermsQuitsTheGame) {
    Boot();
    service->Dialogs()->ShowDialog(DialogType::Notice);
    Press("Exit");
    EXPECT_TRUE(App::IsQuitting());
}

TEST_F(Policy, ConsentCanBeDeclinedAndChangedLater) {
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

    // As a setting, it is a switch: only its final position counts, once it is confirmed.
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

TEST_F(Policy, DialogsAreShownInOrder) {
    Boot();
    std::string told;
    Ref<GDPRDialogController> dialogs = service->Dialogs();
    auto tell = [&](const char* text) {
        return Callback<void()>{service.Get(), [&told, text] { told += text; }};
    };
    dialogs->BuildQueue()
        .Add(DialogType::Success, {}, tell("success "))
        .Add(DialogType::None, {service.Get(),
                                [&](GDPRDialogController& dialogs) {
                                    told += "instead ";
                                    dialogs.ShowDialog(DialogType::Notice, {}, tell("notice "));
                                }})
        .Promote(DialogType::Error, {}, tell("error "));
    dialogs->Dequeue();
    dialogs->PutCurrentIntoQueue();
    for (int i = 0; i < 3; ++i) {
        dialogs->HideDialog(true);
        Run();
    }
    EXPECT_EQ(told, "error success instead notice error ");
    EXPECT_EQ(Shown(), DialogType::Error) << "it was queued behind the others";
    dialogs->HideDialog(true);

    dialogs->ShowDialog(DialogType::GoogleUMPConsent, {}, tell("form "));
    EXPECT_EQ(Shown(), DialogType::GoogleUMPConsent);
    EXPECT_FALSE(told.ends_with("form ")) << "this device has no form";
    dialogs->HideDialog(false);
    EXPECT_EQ(Shown(), DialogType::None);

    EXPECT_THROW(dialogs->SetClientService(nullptr), InvalidOperation);
    dialogs->SetClientService(service);
    EXPECT_EQ(dialogs->ClientService().Get(), service.Get());
}

TEST_F(Policy, NewAdNetworksNeedNewConsent) {
    auto lines = Make<Lines>();
    ZoLogger::GetInstance().AddPlugin(lines);
    std::string folder = Places::Data() + "/operator";
    Files::MakeFolder(folder);
    Places::AddOverlay(folder);
    auto workWith = [&](std::vector<std::string> networks) {
        Files::Write(folder + "/NetworkList.txt", ToJson(AdNetworkList(std::move(networks))).Text());
    };
    workWith({"pellanor", "halyard"});
    Device::SetLocale("");
    Boot();
    EXPECT_TRUE(FindNode("NoticeDialog")->GetComponent<NoticeDialog>()->IsForExistingPlayer());
    IPersistencyService& store = ZoServices::GetDB();
    store.SetInt("data_policy_consent_status", int(ConsentStatus::NO_RESPONSE));
    Press("Accept");
    // The player moves to other countries, and gets other versions of the game.
    auto comeBack = [&](const char* locale, bool isNewVersion) {
        if (isNewVersion) store.SetString("consent_last_controlled_app_version_network_list", "0.1");
        Device::SetLocale(locale);
        lines->text.clear();
        App::Paused().CallEach("test", true);
        App::Paused().CallEach("test", false);
        Run();
        return Shown();
    };
    const std::string visible = "Consent Visibility Status Detection for EEA User: ";
    EXPECT_EQ(comeBack("fr_FR", false), DialogType::Notice) << "the previous country is unknown";
    Press("Accept");
    EXPECT_EQ(comeBack("de_DE", true), DialogType::None);
    EXPECT_EQ(lines->text, visible +
                               "False (First Time = True, Showed Once = True), "
                               "Is Ad Network List Changed : False\n");
    EXPECT_EQ(GDPRClientService::getLastLocale(), "de_DE");
    workWith({"halyard", "pellanor"});
    EXPECT_EQ(comeBack("fr_FR", true), DialogType::None) << "the same partners in a different order";
    workWith({"halyard", "pellanor", "third"});
    EXPECT_EQ(comeBack("de_DE", false), DialogType::None) << "this version has already been checked";
    EXPECT_EQ(comeBack("fr_FR", true), DialogType::Consent);
    EXPECT_EQ(lines->text, visible +
                               "True (First Time = True, Showed Once = True), "
                               "Is Ad Network List Changed : True\n");
    Press("Allow");
    EXPECT_EQ(comeBack("de_DE", false), DialogType::None);
    store.SetString("consent_last_read_ad_network_list", "");
    EXPECT_EQ(comeBack("fr_FR", true), DialogType::Consent);
    EXPECT_TRUE(lines->text.starts_with("[GDPR] Last read network list is empty\n"));
    service->Dialogs()->HideDialog(true);
    Files::Delete(folder + "/NetworkList.txt");
    EXPECT_EQ(comeBack("de_DE", true), DialogType::None);
    EXPECT_TRUE(lines->text.starts_with("[GDPR] Generated network list is null\n"));
}

TEST_F(Policy, ItsServiceHasHelpersForTimeAndDialogs) {
    auto lines = Make<Lines>();
    ZoLogger::GetInstance().AddPlugin(lines);
    const char* missing =
        "Context has not been initialised with rollback time scale value. It will be set to 1f.\n";
    Boot();
    EXPECT_EQ(lines->text.find(missing), std::string::npos);
    Context::RemoveData("GDPRClientService", "RollbackTimeScaleValue");
    Boot();
    EXPECT_NE(lines->text.find(missing), std::string::npos);
    EXPECT_EQ(service->RollbackTimeScale(), 1);
    service->OverrideRollbackTimeScaleValue(0.5f);
    EXPECT_EQ(service->RollbackTimeScale(), 0.5f);

    std::string called;
    GDPRClientService::delayedCall(0.1, {service.Get(), [&] { called += "game "; }});
    GDPRClientService::delayedAction(0.1, {service.Get(), [&] { called += "clock "; }});
    GDPRClientService::setTimeScale(0);
    Run(20);
    EXPECT_EQ(called, "clock ");
    GDPRClientService::setTimeScale(1);
    Run(20);
    EXPECT_EQ(called, "clock game ");
    EXPECT_TRUE(GDPRClientService::isTermsOfServiceStatusSynced());

    Task<bool> answer = GDPRClientService::ShowMyDataDialog("Your data", "Send a copy?", "Yes", "No");
    EXPECT_FALSE(answer.IsDone());
    NativeDialog::Answer(true);
    EXPECT_TRUE(answer.Result());
}

TEST_F(Policy, DataIsDeletedOnlyAfterTwoQuestions) {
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
        EXPECT_TRUE(FindNode("Loading")) << "the loading panel blocks everything else";
        EXPECT_NE(UnfinishedWork::Names(), "") << "closing the game now doesn't prevent it";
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
    EXPECT_TRUE(App::IsQuitting()) << "with or without an answer from the player";
}

TEST_F(Policy, TheGameAlsoEndsIfSomeFilesCantBeDeleted) {
    Boot();
    Around().areFilesProtected = true;
    EXPECT_TRUE(service->ShowPrivacyPolicySettings());
    Press("Yes");
    Press("Yes");
    Run(310);
    EXPECT_EQ(Shown(), DialogType::Error);
    Press("Okay");
    Run(620);
    EXPECT_TRUE(App::IsQuitting()) << "nothing is saved any more";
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
    EXPECT_FALSE(FindNode("Problem")) << "the message disappears when the text changes";
    EXPECT_EQ(ask("fern@mill.org"), DialogType::Error);

    Boot(&server);
    EXPECT_EQ(ask("fern@mill.org"), DialogType::Error);
    Press("Okay");
    server.email = "fern@mill.org";
    EXPECT_EQ(ask("fern@mill.org"), DialogType::Confirmation);
    Press("Submit");
    EXPECT_TRUE(FindNode("Problem")) << "the code is missing";
    FindNode("Input")->GetComponent<UiInput>()->SetValue("123");
    Press("Submit");
    EXPECT_EQ(Shown(), DialogType::Success);
    Press("Okay");

    // Players who already have a code are asked for it, others for their address.
    service->Dialogs()->ShowDialog(DialogType::ShowMyData);
    server.email = "?";
    Press("Other");
    EXPECT_EQ(Shown(), DialogType::Confirmation);
    service->Dialogs()->HideDialog(true);
    service->Dialogs()->ShowDialog(DialogType::Confirmation);
    EXPECT_EQ(Shown(), DialogType::ShowMyData);
    EXPECT_TRUE(FindNode("Problem"));
    EXPECT_EQ(server.asked,
              "/personal-data/show fern@mill.org\n/personal-data/show fern@mill.org\n"
              "/personal-data/verify-email fern@mill.org\n/get-user-data \n");
}

TEST_F(Policy, DeletesAllDataOfThePlayerAndNoneOfOthers) {
    AuthMgr& accounts = AuthMgr::Instance();
    accounts.Init({});
    Wait(Until([] { return AuthMgr::Instance().autoLoginComplete; }));
    std::string gameId = accounts.GetGameId(), userId = accounts.GetUserId();
    ASSERT_NE(gameId, "");
    ASSERT_TRUE(Wait(GameFlow::LoadDB(gameId)));
    ZoServices::GetDB().SetString("note", "his secret", true);
    // The game was killed before the player got what they had paid for.
    const std::string payment = R"({"account":"another","orderId":"o1"})", note = "BonusShop_1000000099_tree";
    Preferences::SetText(NativeSdk::k_payments, "[" + payment + R"(,{"account":")" + userId + R"("}])");
    ZoServices::GetDB().SetLong(note, 3);
    ZoServices::GetDB().SetLong("BonusShop_" + gameId + "_tree", 3, true);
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
            // Some files exist only for a moment, while others are written.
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
    // The copy of the server's database is updated later, and its journal has the deleted data for a moment.
    std::vector<std::string> left;
    RunUntil([&] { return (left = traces()).empty(); });
    EXPECT_THAT(left, testing::IsEmpty());
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetText(NativeSdk::k_payments), "[" + payment + "]");
    EXPECT_EQ(PreferenceStoreAdapter().Get(note), IDataStoreAdapter::Value(int64_t(3)));
    Places::SetCard("");
}

TEST(PolicyTexts, MailAddressesAreValidated) {
    for (const char* address :
         {"fern@mill.org", "f.e-r_n@a.b-c.mill.de", "фея@мельница.рф", ".@a.info", "a@b.1234"})
        EXPECT_TRUE(IsMailAddress(address)) << address;
    for (const char* text : {"", "fern", "@mill.org", "fern@mill", "fern@mill.o", "fern@mill.camps",
                             "fern@.org", "fern@mill..org", "fern@mill.org.", "fe rn@mill.org",
                             "fern@@mill.org", "fern@mill.org\n", "fern+1@mill.org"})
        EXPECT_FALSE(IsMailAddress(text)) << text;
}
