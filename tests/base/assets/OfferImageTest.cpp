#include <gtest/gtest.h>

#include <atomic>

#include "assets/CRMImageDownloader.h"
#include "engine/core/Frame.h"
#include "engine/core/JsonCodec.h"
#include "engine/drawing/Image.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/text/DateTime.h"
#include "save/store/PersistencyService.h"
#include "tests/SmallServer.h"

namespace {
/// A server with pictures, which refuses the first calls on request.
struct OfferImages : testing::Test {
    void SetUp() override { store->Awake(); }
    void Get(const Shared<CRMImageDownloader>& images, const std::string& name) {
        images->GetImage(url + name, {store.Get(), [this](Shared<Texture> texture) {
                                          heard += texture ? std::to_string(texture->Width()) + " " : "none ";
                                          last = texture;
                                      }});
    }
    void Wait(double seconds) {
        for (int i = 0; i < seconds * 60; ++i) RunFrame();
    }
    std::string FileOf(const std::string& name) { return Places::Data() + "/CRMImages/" + name; }

    std::atomic<int> asked = 0, refused = 0;
    std::string paths;  // only read between answers
    std::string heard, picture = Image(3, 2).EncodePng();
    SmallServer server{[this](const Request& request, const std::string&) {
        ++asked;
        paths += request.path + " ";
        if (refused-- > 0) return Response{.status = 503};
        return Response{.body = request.path.find("torn") == std::string::npos ? picture : "no picture"};
    }};
    const std::string url = server.Address();
    Shared<Texture> last;
    Shared<PersistencyService> store = Make<PersistencyService>();
};
}  // namespace

TEST_F(OfferImages, AreDownloadedOnceAndCached) {
    auto images = Make<CRMImageDownloader>(*store);
    images->GetImage(url + "/a/ship.png", [](Shared<Texture>) { throw InvalidOperation("a fault"); });
    Get(images, "/a/ship.png");
    Get(images, "/a/ship.png");
    EXPECT_EQ(heard, "");
    Wait(1);
    EXPECT_EQ(heard, "3 3 ");
    Shared<Texture> first = last;
    Get(images, "/a/ship.png");
    EXPECT_EQ(last, first);
    Get(Make<CRMImageDownloader>(*store), "/b/ship.png");  // from the disk
    Wait(1);
    EXPECT_EQ(heard, "3 3 3 3 ");
    EXPECT_EQ(asked, 1);
    picture = Image(5, 9).EncodeJpeg();
    Get(images, "/a/boat.JPG");
    Wait(1);
    EXPECT_EQ(heard, "3 3 3 3 5 ");
    images->RemoveFromCache(url + "/a/ship.png");
    Get(images, "/a/ship.png");
    EXPECT_EQ(heard, "3 3 3 3 5 ") << "it has to be read again";
    Wait(1);
    EXPECT_EQ(heard, "3 3 3 3 5 3 ");
    EXPECT_EQ(asked, 2);
}

TEST_F(OfferImages, AreFetchedAgainOnceAnUpdateHasChangedThem) {
    std::string package = Places::Package();
    Places::SetPackage(Places::Data());
    Files::MakeFolder(Places::Data() + "/events");
    Files::Write(Places::Data() + "/events/ship.png", picture);
    Files::MakeFolder(FileOf(""));
    Files::Write(FileOf("ship.png"), Image(5, 9).EncodePng());  // later than the new one, as after a download
    refused = 1;
    for (int i = 0; i < 3; ++i) {
        Get(Make<CRMImageDownloader>(*store), "/events/ship.png");
        Wait(1);
    }
    EXPECT_EQ(heard, "5 3 3 ") << "the old one is shown until the new one arrives";
    EXPECT_EQ(asked, 2);
    Places::SetPackage(package);
}

TEST_F(OfferImages, AreRequestedUpToFourTimes) {
    auto images = Make<CRMImageDownloader>(*store);
    refused = 3;
    Get(images, "/late.png");
    Wait(4 + 9 + 15);
    EXPECT_EQ(asked, 3);
    Wait(2);
    EXPECT_EQ(heard, "3 ");
    refused = 4;
    Get(images, "/never.png");
    Wait(60);
    EXPECT_EQ(asked, 8);
    EXPECT_EQ(heard, "3 ");
    Get(images, "/never.png");
    Wait(1);
    EXPECT_EQ(heard, "3 3 ") << "it is tried again";
}

TEST_F(OfferImages, InvalidFilesGiveNoPicture) {
    auto images = Make<CRMImageDownloader>(*store);
    Files::MakeFolder(FileOf(""));
    Files::Write(FileOf("torn.png"), picture.substr(0, 33) + std::string("\0\0\0\x09tRNS", 8));
    for (const char* name : {"/torn.png", "/..", "/list.txt", "/"}) Get(images, name);
    Wait(1);
    EXPECT_EQ(heard, "none none none none ");
    EXPECT_EQ(asked, 1);
    EXPECT_FALSE(Files::Exists(FileOf("torn.png")));
    Files::Write(FileOf("ship.png"), picture.substr(0, 30));  // a full disk
    Get(images, "/ship.png");
    Wait(1);
    EXPECT_EQ(heard, "none none none none 3 ");
    picture = Image(5000, 1).EncodePng();
    Get(images, "/wide.png");
    Wait(1);
    EXPECT_EQ(heard, "none none none none 3 none ");
}

TEST_F(OfferImages, OldAddressesUseAFasterMirror) {
    std::string package = Places::Package();
    Places::SetPackage(Places::Data());
    Files::Write(Places::Data() + "/Deployment.json",
                 R"({"oldImageServer": ")" + url + R"(", "imageNetwork": ")" + url + R"(/network"})");
    auto images = Make<CRMImageDownloader>(*store);
    Get(images, "/Game/Fen/Event/ship.png");
    Wait(1);
    EXPECT_EQ(paths, "/network/Images/ship.png ");
    refused = 1;
    Get(images, "/Game/Fen/Event/boat.png");
    Wait(1);
    EXPECT_EQ(paths, "/network/Images/ship.png /network/Images/boat.png /Game/Fen/Event/boat.png ");
    EXPECT_EQ(heard, "3 3 ");
    Places::SetPackage(package);
}

TEST_F(OfferImages, AreDeletedAfterFourDaysWithoutUse) {
    DateTime now = DateTime::UtcNow();
    Files::MakeFolder(FileOf(""));
    for (const char* name : {"old.png", "young.png", "moved.png"}) Files::Write(FileOf(name), picture);
    Map<std::string, DateTime> usages{{url + "/old.png", now.AddSeconds(-96 * 3600 - 60)},
                                      {url + "/young.png", now.AddSeconds(-96 * 3600 + 60)},
                                      {"http://formerly/moved.png", now.AddSeconds(-96 * 3600 - 60)},
                                      {url + "/moved.png", now}};
    store->SetString("crm_images_last_usages", ToJson(usages).Text(), true);
    auto images = Make<CRMImageDownloader>(*store);
    EXPECT_FALSE(Files::Exists(FileOf("old.png")));
    EXPECT_TRUE(Files::Exists(FileOf("young.png")));
    EXPECT_TRUE(Files::Exists(FileOf("moved.png"))) << "the server has a different address after each start";
    Get(images, "/young.png");  // from now on its time starts again
    Wait(120);
    Make<CRMImageDownloader>(*store);
    EXPECT_TRUE(Files::Exists(FileOf("young.png")));
    store->SetString("crm_images_last_usages", "{", true);
    Make<CRMImageDownloader>(*store);
}
