#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/JsonCodec.h"
#include "engine/files/Files.h"
#include "engine/text/Csv.h"
#include "engine/text/Localization.h"
#include "services/policy/GDPRManager.h"
#include "services/policy/GDPRRecords.h"
#include "services/policy/Translator.h"

TEST(PolicyRecords, RequestsAreWholeOrNotSent) {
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

TEST(PolicyRecords, AnswersCountWhenTheyAreWhole) {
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

TEST(PolicyRecords, ListsOfNetworksAreTheSameInAnyOrder) {
    AdNetworkList list{.localNetworkList = {"a", "b"}},
        other{.localNetworkList = {"b", "a"}, .partnerNetworkList = {"c"}};
    EXPECT_TRUE(list.Equals(other));
    other.localNetworkList = {"b", "c"};
    EXPECT_FALSE(list.Equals(other));
    other.localNetworkList = {"b", "a", "a"};
    EXPECT_FALSE(list.Equals(other));
}

TEST(PolicyRecords, CountriesOfTheArea) {
    for (auto [locale, isIn] :
         {std::pair("de_DE", true), {"en_gb", true}, {"en_US", false}, {"de", false}, {"zh_CN_DE", false}})
        EXPECT_EQ(DataPolicy::Util::IsEEAUser(locale), isIn) << locale;
    EXPECT_THROW(DataPolicy::Util::IsEEAUser(""), InvalidOperation);
}

TEST(PolicyTexts, FollowTheDevice) {
    std::string terms = Files::Read("content/terms/Policy.csv");
    Localization::Import("Policy", terms);
    EXPECT_EQ(Translator::Instance().GetPhrase("Consent_Off"), "OFF");
    Translator::SwitchTranslationViaSystemLanguage(SystemLanguage::German);
    EXPECT_EQ(Translator::Instance().GetPhrase("Consent_Off"), "Abbrechen");
    EXPECT_EQ(Translator::Instance().GetPhrase("Consent_Maybe"), "{Consent_Maybe}");
    Translator::SwitchTranslationViaSystemLanguage(SystemLanguage::ChineseTraditional);
    EXPECT_EQ(Translator::Instance().Language(), SupportedLanguage::EN);
    for (const CsvRow& row : ParseCsv(terms)) {
        EXPECT_EQ(row.cells.size(), 10u) << row.cells[0];
        for (const std::string& cell : row.cells) EXPECT_FALSE(cell.empty()) << row.cells[0];
    }
}

TEST(AdConsent, WhoListensHearsItInOrder) {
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
