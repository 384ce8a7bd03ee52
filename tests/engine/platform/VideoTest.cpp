#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/core/Shared.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/VideoPlayer.h"

namespace {
struct Watcher : Object {
    std::string said;
    void Hear(VideoEvent event, VideoError error) {
        said += EnumText(event) + (error == VideoError::NoError ? " " : "! ");
    }
};
}  // namespace

TEST(Video, PlaysItsFilmForItsFullLength) {
    std::string before = Places::Package();
    Places::SetPackage(Places::Data());
    Files::Write(Places::Data() + "/Film.node", "{}");
    auto watcher = Make<Watcher>();
    Ref<VideoPlayer> player = Node::Create("player")->AddComponent<VideoPlayer>();
    player->Happened().Add({Ref<Watcher>(watcher), &Watcher::Hear});
    auto run = [](int frames) {
        while (frames-- > 0) RunFrame();
    };
    player->Play();
    run(1);
    EXPECT_EQ(watcher->said, "Failed! ");
    EXPECT_EQ(player->LastError(), VideoError::NoFilm);

    player->SetFilm(FindTemplate("Film"), 2);
    player->Play();
    EXPECT_TRUE(player->IsBuffering());
    run(61);
    EXPECT_TRUE(player->IsPlaying());
    EXPECT_NEAR(player->CurrentTime(), 1, 0.001);
    EXPECT_EQ(player->Duration(), 2);
    run(61);
    EXPECT_EQ(watcher->said, "Failed! MetadataReady FinishedPlaying ");
    EXPECT_FALSE(player->IsPlaying());
    player->Close();
    EXPECT_EQ(watcher->said, "Failed! MetadataReady FinishedPlaying Closing ");
    run(1);
    EXPECT_EQ(player->GetNode()->ChildCount(), 0);
    Places::SetPackage(before);
}
