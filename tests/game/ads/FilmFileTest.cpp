#include <gtest/gtest.h>

#include "ads/PellanorAds.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "tests/RunUntil.h"

TEST(FilmFiles, AreCopiedToTheDataFolder) {
    std::string shipped = Places::Package(), folder = Files::Join(Places::Data(), "ads");
    Places::SetPackage(Places::Data());
    Files::MakeFolder(Places::Data() + "/streaming");
    Files::Write(Places::Data() + "/streaming/fair.mp4", "a film");
    auto ads = Make<PellanorAds>();
    ads->adsFolder = folder;
    EXPECT_TRUE(Await(ads->CopyMp4ToPersistentDataPath("fair.mp4")));
    EXPECT_EQ(Files::Read(folder + "/fair.mp4"), "a film");
    EXPECT_FALSE(Await(ads->CopyMp4ToPersistentDataPath("moon.mp4")));
    EXPECT_FALSE(Files::Exists(folder + "/moon.mp4"));
    Places::SetPackage(shipped);
}
