#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/JsonCodec.h"
#include "engine/files/Files.h"
#include "engine/platform/Device.h"
#include "engine/text/Csv.h"
#include "engine/text/Localization.h"
#include "services/policy/GDPRManager.h"
#include "services/policy/GDPRRecords.h"
#include "services/policy/Translator.h"

TEST(PolicyRecords, IncompleteRequestsAreInvalid) {
    VerifyEmailForShowPersonalDataRESTRequest request;
    for (std::string* field :
         {&request.AppID, &request.AppVersion, &request.UserID, &request.Platform, &request.SDKVersion,
          &request.Language, &request.Email, &request.EmailVerificationCode}) {
        EXPECT_FALSE(request.Validate());
        *field = "x";
    }
    EXPECT_TRUE(request.Validate());
    Json json = ToJson(request);
    for (const char* name : {"appId", "userId", "language", "email", "emailVerificationCode"})
        EXPECT_EQ(json[name].AsText(), "x") << name;
}

TEST(PolicyRecords, IncompleteAnswersAreInvalid) {
    auto answer = FromJsonText<GetUserDataRESTResponse>(
        R"({"status":"ok","responseTimestamp":7,"userdata":{"appId":"a","appVersion":"1","language":"English",
            "platform":"android","sdkVersion":"0.3.14","userId":"u","emailIsVerified":true}})");
    ASSERT_TRUE(answer);
    EXPECT_TRUE(answer->Validate());
    EXPECT_EQ(answer->CreateValidationString("S"), "a-1-English-android-7-0.3.14-u-S");
    answer->Status = "";
    EXPECT_FALSE(answer->Validate());
    answer = FromJsonText<GetUserDataRESTResponse>(R"({"status":"ok","userdata":{"appId":"a"}})");
    EXPECT_FALSE(answer->Validate());
    EXPECT_EQ(GetUserDataRESTResponse().CreateValidationString("S"), std::nullopt);

    auto texts = FromJsonText<GetLanguageContentRESTResponse>(
        R"({"status":"ok","responseTimestamp":7,"languageText":{"Consent_On":"AN"}})");
    EXPECT_TRUE(texts->Validate());
    EXPECT_EQ(texts->CreateValidationString("S"), R"({"Consent_On":"AN"}-7-S)");
}

TEST(PolicyRecords, PlayersCanBeLookedUpByOtherNetworks) {
    const char* text = R"({"fromNetwork":2,"uids":["fern","moss"]})";
    EXPECT_EQ(ToJson(*FromJsonText<DataPolicy::IdLookupRequest>(text)).Text(), text);
}

TEST(PolicyRecords, NetworkListsAreEqualInAnyOrder) {
    AdNetworkList list({"a", "b"}), other({"b", "a"});
    EXPECT_EQ(list.partnerNetworkList.size(), 19u);
    EXPECT_EQ(list.mopubPartnerNetworkList.size(), 14u);
    other.partnerNetworkList = {"c"};
    EXPECT_TRUE(list.Equals(other));
    other.localNetworkList = {"b", "c"};
    EXPECT_FALSE(list.Equals(other));
    other.localNetworkList = {"b", "a", "a"};
    EXPECT_FALSE(list.Equals(other));
}

TEST(PolicyRecords, CountriesOfTheEconomicAreaAreRecognised) {
    for (auto [locale, isIn] :
         {std::pair("de_DE", true), {"en_gb", true}, {"en_US", false}, {"de", false}, {"zh_CN_DE", false}})
        EXPECT_EQ(DataPolicy::Util::IsEEAUser(locale), isIn) << locale;
    EXPECT_THROW(DataPolicy::Util::IsEEAUser(""), InvalidOperation);
    Device::SetLocale("fr_FR");
    EXPECT_TRUE(DataPolicy::Util::IsEEAUser());
}

TEST(PolicyTexts, FollowTheDevicesLanguage) {
    std::string terms = Files::Read("content/terms/Policy.csv");
    Localization::Import("Policy", terms);
    EXPECT_EQ(Translator::Instance().GetPhrase("Consent_Off"), "OFF");
    Translator::SwitchTranslationViaSystemLanguage(SystemLanguage::German);
    EXPECT_EQ(Translator::Instance().GetPhrase("Consent_Off"), "AUS");
    EXPECT_EQ(Translator::Instance().GetPhrase("Consent_Maybe"), "{Consent_Maybe}");
    Translator::SwitchTranslationViaSystemLanguage(SystemLanguage::ChineseTraditional);
    EXPECT_EQ(Translator::Instance().Language(), SupportedLanguage::EN);
    EXPECT_EQ(Translator::Instance().GetPhrase("Consent_Maybe", {"1", "2"}),
              "{Consent_Maybe with ARGS  1, 2}");
    EXPECT_NE(Translator::Instance().GetPhrase("Notice_BodyForNewPlayers", {"Fern"}).find("to Fern's"),
              std::string::npos);
    Localization::SetLanguageCode("nl");  // which the service doesn't know
    EXPECT_EQ(Translator::Instance().GetPhrase("Consent_Off"), "UIT");
    Localization::SetLanguageCode("en");
    for (auto [name, language, hasOtherLetters] : {std::tuple("Japanese", SupportedLanguage::JP, true),
                                                   {"Klingon", SupportedLanguage::JP, true},
                                                   {"Russian", SupportedLanguage::RU, true},
                                                   {"Portuguese", SupportedLanguage::EN, false}}) {
        Translator::SwitchTranslationViaSystemLanguageString(name);
        EXPECT_EQ(Translator::Instance().Language(), language) << name;
        EXPECT_EQ(Translator::Instance().NeedsCustomFont(), hasOtherLetters) << name;
        EXPECT_GE(Translator::Instance().GetCustomFontAsset(), 0) << name;
    }
    for (const EnumInfo::Value& spoken : EnumInfoOf(SupportedLanguage()).Values()) {
        Translator::SwitchTranslation(SupportedLanguage(spoken.value));
        EXPECT_EQ(Translator::Instance().GetPhrase("Notice_Title") == "Notice", spoken.name == "EN")
            << spoken.name;
    }
    for (const CsvRow& row : ParseCsv(terms)) {
        EXPECT_EQ(row.cells.size(), 15u) << row.cells[0];
        for (const std::string& cell : row.cells) EXPECT_FALSE(cell.empty()) << row.cells[0];
    }
}

TEST(PolicyTexts, CanBeUpdatedByTheServer) {
    Localization::Import("Policy", Files::Read("content/terms/Policy.csv"));
    Translator& texts = Translator::Instance();
    texts.SetTranslationsFromJSON(R"({"status":"ok","language":"German",
        "languageText":{"Consent_On":"AN","Consent_Maybe":"VIELLEICHT"}})");
    EXPECT_EQ(texts.Language(), SupportedLanguage::DE);
    EXPECT_EQ(texts.GetPhrase("Consent_On"), "AN");
    EXPECT_EQ(texts.GetPhrase("Consent_Off"), "AUS");
    EXPECT_EQ(texts.GetPhrase("Consent_Maybe"), "{Consent_Maybe}") << "no dialog asks for it";
    texts.SetTranslationsFromJSON("torn {");
    Translator::SwitchTranslation(SupportedLanguage::EN);
    EXPECT_EQ(texts.GetPhrase("Consent_On"), "ON");
}

TEST(PolicyRecords, EachRequestHasItsPath) {
    struct Server : IGDPRClientAPIAdapter {
        void PostStatusToServer(const std::string&, const Json&, const std::string& path, Success,
                                Failure) override {
            paths += path + " ";
        }
        std::string paths;
    };
    Server server;
    server.AcceptToS({}, {}, {});
    server.AcceptConsent({}, {}, {});
    server.DenyConsent({}, {}, {});
    server.ShowPersonalDataRequest({}, {}, {});
    server.VerifyEmailForShowPersonalData({}, {}, {});
    server.DeletePersonalDataRequest({}, {}, {});
    server.GetTextRequest({}, {}, {});
    server.GetLanguageContentRequest({}, {}, {});
    server.GetUserData({}, {}, {});
    EXPECT_EQ(server.paths,
              "/accept /consent/accept /consent/deny /personal-data/show /personal-data/verify-email "
              "/personal-data/delete /get-text /get-language-content /get-user-data ");
}

TEST(AdConsent, ListenersHearChangesInOrder) {
    using namespace ads;
    struct Heard : Object {
        std::string text;
        void First(GDPRManager&, const GDPREventData& event) { text += "1:" + event.Text() + " "; }
        void Second(GDPRManager& manager, const GDPREventData&) {
            text += "2 ";
            manager.RemoveAllEventListeners();
        }
    };
    auto heard = Make<Heard>();
    GDPRManager manager;
    GDPRManager::Listener first{heard.Get(), &Heard::First}, second{heard.Get(), &Heard::Second};
    for (const auto& listener : {first, second, first})
        manager.AddEventListener(GDPREvent::ConsentStatusChanged, listener);
    EXPECT_THROW(manager.AddEventListener(GDPREvent::ConsentStatusChanged, {}), InvalidOperation);
    manager.RemoveEventListener(GDPREvent::ConsentStatusChanged, first);
    manager.AddEventListener(GDPREvent::ConsentDialogFailed, first);
    manager.RemoveEventListeners(GDPREvent::ConsentDialogFailed);
    manager.FireEvent(GDPREventErrorData(GDPREvent::ConsentDialogFailed, "late"));
    EXPECT_EQ(heard->text, "");
    GDPREventStatusChangedData change(ConsentStatus::Unknown, ConsentStatus::Denied, false);
    manager.FireEvent(change);
    manager.FireEvent(change);
    EXPECT_EQ(heard->text,
              "2 1:GDPREventStatusChangedData(OldStatus=Unknown, NewStatus=Denied, "
              "CanCollectPersonalInformation=False) ");
}
