#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/text/Codecs.h"
#include "engine/text/Localization.h"
#include "foundation/ByteReader.h"
#include "localserver/LocalServer.h"
#include "server/client/GameServer.h"
#include "text/LocalizeUpdater.h"

namespace {
std::string Payload(std::initializer_list<std::pair<const char*, std::string>> tables) {
    ByteWriter bytes;
    for (const auto& [category, csv] : tables) {
        bytes.SevenBitText(category);
        bytes.Value(int32_t(csv.size()));
        bytes.Raw(csv);
    }
    return bytes.Bytes();
}

/// Sets the server's answer from now on.
void Answer(std::string body, int status = 200) {
    GameServer::Inside()->AddFault(
        {.route = "/obj/check_version_files", .status = status, .body = std::move(body)});
}

/// Starts the game, and returns the lines that it logs.
std::string Start() {
    LogCapture log;
    LocalizeUpdater::CheckUpdateAndLoad("100");
    for (int i = 0; i < 4; ++i) RunFrame();
    return log.Text();
}
}  // namespace

TEST(TranslationUpdates, TheNewestIsKeptAndShown) {
    EXPECT_EQ(Start(), "") << "there is no update, and none was stored";
    Answer("true;7;" + PackLz4(Payload({{"Script", "Term,en\nA,new\n"}, {"Dialogs", "Term,en\nB,too\n"}})));
    EXPECT_EQ(Start(), "Info: 更新i2文件\nInfo: 加载本地i2文件\n");
    EXPECT_EQ(Localization::Get("Script/A") + Localization::Get("Dialogs/B"), "newtoo");
    EXPECT_EQ(LocalizeUpdater::LoadNativeI2File("100")->version, "7");
    EXPECT_FALSE(LocalizeUpdater::LoadNativeI2File("101"));

    Localization::Import("Script", "Term,en\nA,old\n");
    Answer("false");
    EXPECT_EQ(Start(), "Info: 加载本地i2文件\n");
    EXPECT_EQ(Localization::Get("Script/A"), "new");
}

TEST(TranslationUpdates, DamagedOnesAreIgnored) {
    std::string good = Payload({{"Script", "Term,en\nA,new\n"}}), path = LocalizeUpdater::I2FilePath("100");
    LocalizeUpdater::SaveI2Byte("100", {"7", good});
    std::string file = Files::Read(path);
    std::string huge = good;
    huge.replace(7, 4, "\xff\xff\xff\xff");
    for (const std::string& body :
         {"true;8;" + PackLz4(huge), "true;8;" + PackLz4(good.substr(0, 20)), std::string("true;8;garbage"),
          std::string("true;8"), std::string("true;")}) {
        Answer(body);
        std::string log = Start();
        EXPECT_EQ(log.substr(0, 8), "Warning:") << log;
        EXPECT_EQ(std::count(log.begin(), log.end(), '\n'), 2) << log;
        EXPECT_EQ(Files::Read(path), file) << "the stored one is kept";
    }
    Answer("false");
    for (size_t size = 0; size < file.size(); ++size) {
        Files::Write(path, file.substr(0, size));
        EXPECT_FALSE(LocalizeUpdater::LoadNativeI2File("100")) << size;
    }
    EXPECT_EQ(Start(), "Warning: the stored translations are damaged: " + path + "\n");
}
