#include "engine/platform/Device.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"

TEST(Device, KeepsItsIdWithThePlayersData) {
    std::string id = Device::Id();
    EXPECT_EQ(id.size(), 36u);
    ResetStatics();
    EXPECT_EQ(Device::Id(), id);
    for (const std::string& damaged : {std::string(1000, '\0'), std::string(36, '\r')}) {
        Files::Write(Files::Join(Places::Data(), "device-id"), damaged);
        ResetStatics();
        EXPECT_EQ(Device::Id().find_first_not_of("0123456789abcdef-"), std::string::npos);
    }
}

TEST(Device, UsesTheSystemsLanguage) {
    struct Case {
        const char* setting;
        const char* locale;
        SystemLanguage language;
    } cases[] = {{"de_DE.UTF-8", "de_DE", SystemLanguage::German},
                 {"zh_CN", "zh_CN", SystemLanguage::ChineseSimplified},
                 {"zh_TW.UTF-8", "zh_TW", SystemLanguage::ChineseTraditional},
                 {"fi_FI@euro", "fi_FI", SystemLanguage::Unknown},
                 {"C.UTF-8", "en_US", SystemLanguage::English}};
    for (const Case& each : cases) {
        ResetStatics();
        setenv("LC_ALL", each.setting, 1);
        EXPECT_EQ(Device::Locale(), each.locale);
        EXPECT_EQ(Device::Language(), each.language) << each.setting;
    }
    unsetenv("LC_ALL");
}

TEST(Device, OpensOnlyWebAndMailAddresses) {
    LogCapture log;
    for (const char* address :
         {"https://a.example/?token=t", "mailto:a@b.example?subject=x", "file:///etc/passwd", "--help"})
        Device::OpenAddress(address);
    EXPECT_EQ(log.Text(),
              "Info: would open https://a.example/\nInfo: would open mailto:a@b.example\n"
              "Error: not opened, as it is no address of the web, of mail or of a store: file:///etc/passwd\n"
              "Error: not opened, as it is no address of the web, of mail or of a store: --help\n");
}
