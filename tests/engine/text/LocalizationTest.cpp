#include "engine/text/Localization.h"

#include <gtest/gtest.h>

#include "engine/core/Static.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/Device.h"

namespace {
struct Terms : testing::Test {
    std::string before = Places::Package();

    void SetUp() override {
        Places::SetPackage(Places::Data());
        Files::MakeFolder(Places::Data() + "/terms");
        Files::Write(Places::Data() + "/terms/Script.csv",
                     "Term,en,Remark,de,zh-TW\n"
                     "Daily_Quest _Giver!,Thanks,said often,Danke,\n"
                     "Deep/Name,\"one, \"\"two\"\"\nthree\",,,三\n");
        Files::Write(Places::Data() + "/terms/shop.csv", "Term,en\nTitle,small\n");
        Files::Write(Places::Data() + "/terms/Shop.csv", "Term,en\nTitle,Large\n");
        Device::SetLocale("de_AT");
        Localization::Initialize();
    }
    void TearDown() override { Places::SetPackage(before); }
};
}  // namespace

TEST_F(Terms, AreFoundInThePlayersLanguageOrInEnglish) {
    EXPECT_EQ(Localization::LanguageCode(), "de");
    EXPECT_EQ(Localization::Get("Script/Daily_Quest _Giver!"), "Danke");
    EXPECT_EQ(Localization::Get("Script/Deep/Name"), "one, \"two\"\nthree");
    EXPECT_EQ(Localization::Get("shop/Title") + Localization::Get("Shop/Title"), "smallLarge");
    for (const char* unknown : {"", "Script", "script/Deep/Name", "Script/"})
        EXPECT_EQ(Localization::Get(unknown), "");
    Localization::SetLanguageCode("zh-TW");
    EXPECT_EQ(Localization::Get("Script/Deep/Name"), "三");
    Localization::SetLanguageCode("fr-CA");
    EXPECT_EQ(Localization::Get("Script/Daily_Quest _Giver!"), "Thanks");
    ResetStatics();
    EXPECT_EQ(Localization::LanguageCode(), "fr-CA");
}

TEST_F(Terms, UpdatesAreMergedIntoTheExistingOnes) {
    Localization::Import("Script",
                         "Term,de,xx\nDaily_Quest _Giver!,\nDeep/Name,eins,?,?\nNew,neu\n\"unclosed");
    Localization::Initialize();  // a second call changes nothing
    EXPECT_EQ(Localization::Get("Script/Daily_Quest _Giver!"), "Danke");
    EXPECT_EQ(Localization::Get("Script/Deep/Name"), "eins");
    EXPECT_EQ(Localization::Get("Script/New"), "neu");
    Localization::Import("Script", "");
}

TEST(Localization, AnUnknownLanguageStartsInEnglish) {
    Device::SetLocale("fi_FI");
    EXPECT_EQ(Localization::LanguageCode(), "en");
}
