#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Static.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"

namespace {
std::string In(std::string_view name) {
    return Files::Join(Places::Data(), name);
}
bool s_refusesFlags = false;
}  // namespace

/// Replaces the library's, and can refuse all flags, as NFS does.
extern "C" int renameat2(int fromFolder, const char* from, int toFolder, const char* to,
                         unsigned flags) noexcept {
    if (!s_refusesFlags || !flags) return int(syscall(SYS_renameat2, fromFolder, from, toFolder, to, flags));
    errno = EINVAL;
    return -1;
}

TEST(Files, ReplaceMoveAndCopyKeepTheirPromises) {
    std::string bytes("a\0b", 3);
    Files::Replace(In("x"), bytes, 0600);
    EXPECT_EQ(Files::Read(In("x")), bytes);
    struct stat info;
    stat(In("x").c_str(), &info);
    EXPECT_EQ(info.st_mode & 0777, 0600u);
    Files::Write(In("y"), "old");
    EXPECT_THROW(Files::Move(In("x"), In("y")), FileError);
    EXPECT_EQ(Files::Read(In("y")), "old");
    Files::Copy(In("x"), In("y"));
    EXPECT_EQ(Files::Read(In("y")), bytes);
    EXPECT_EQ(Files::List(Places::Data()), (std::vector<std::string>{"x", "y"}));
    EXPECT_EQ(Files::Size(In("none")), -1);
    EXPECT_THROW(Files::Read(In("none")), FileError);
    EXPECT_THROW(Files::Replace(In("none/x"), "1"), FileError);
    std::filesystem::resize_file(In("y"), Files::k_longest + 1);
    EXPECT_THROW(Files::Read(In("y")), FileError);
    EXPECT_TRUE(Files::HasRoom(Places::Data(), 1));
    EXPECT_FALSE(Files::HasRoom("/proc", 1));
    try {
        Files::Write("/dev/full", "1");
        FAIL();
    } catch (const FileError& error) {
        EXPECT_TRUE(error.IsDiskFull());
        EXPECT_NE(std::string(error.what()).find("No space left on device"), std::string::npos);
    }
}

TEST(Files, MoveWhereTheFileSystemCannotCheckTheTarget) {
    s_refusesFlags = true;
    Files::Write(In("x"), "new");
    Files::Write(In("y"), "old");
    EXPECT_THROW(Files::Move(In("x"), In("y")), FileError);
    EXPECT_EQ(Files::Read(In("y")), "old");
    Files::Move(In("x"), In("z"));
    EXPECT_EQ(Files::List(Places::Data()), (std::vector<std::string>{"y", "z"}));
    s_refusesFlags = false;
}

TEST(Preferences, SurviveARestartOnceSaved) {
    Preferences::SetInt("i", 5);
    Preferences::SetFloat("f", 2);
    Preferences::SetText("t", "Grüße");
    EXPECT_TRUE(Preferences::Save());
    Preferences::SetInt("i", 6);
    ResetStatics();
    EXPECT_EQ(Preferences::GetInt("i"), 5);
    EXPECT_EQ(Preferences::GetFloat("f"), 2);
    EXPECT_EQ(Preferences::GetText("t"), "Grüße");
    EXPECT_EQ(Preferences::GetInt("t", 9), 9);
    Preferences::Delete("i");
    EXPECT_FALSE(Preferences::Has("i"));

    for (int64_t size : {int64_t(5), Files::k_longest + 1}) {
        LogCapture log;
        ResetStatics();
        Files::Write(In("preferences.json"), "{\"i\":");
        std::filesystem::resize_file(In("preferences.json"), size);
        Preferences::Reload();
        EXPECT_EQ(Preferences::GetInt("i", 1), 1);
        EXPECT_TRUE(log.Has("preferences.json.unreadable"));
        EXPECT_EQ(Files::Size(In("preferences.json.unreadable")), size);
    }
}

TEST(Preferences, AreWrittenByWorkersUntilThatSucceeds) {
    const std::string path = In("preferences.json");
    Files::MakeFolder(path);  // blocks the file
    Preferences::SetInt("i", 5);
    for (bool isBlocked : {true, false}) {
        if (!isBlocked) Files::Delete(path);
        Preferences::SaveSoon();
        RunFrame();
        EXPECT_EQ(Files::IsFolder(path), isBlocked);
    }
    EXPECT_EQ(Files::Read(path), R"({"i":5})");
    Files::Delete(path);
    Preferences::SaveSoon();
    RunFrame();
    EXPECT_FALSE(Files::Exists(path)) << "nothing has changed";
}

TEST(Preferences, StartOneJobForEachChange) {
    auto drawTicket = [] {  // each job takes one, too
        background::Ticket ticket = background::Begin();
        background::PostResult(ticket, [] {});
        return ticket;
    };
    background::Ticket before = drawTicket();
    Preferences::SetInt("i", 5);
    for (int i = 0; i < 3; ++i) Preferences::SaveSoon();
    EXPECT_EQ(drawTicket() - before, 2);
}
