#include "ads/PellanorAds.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"

Task<bool> PellanorAds::CopyMp4ToPersistentDataPath(std::string fileName) const {
    try {
        std::string folder = adsFolder;  // it may change while the film is being read
        std::string film = co_await Files::ReadAsync(Places::Package() + "/streaming/" + fileName);
        Files::MakeFolder(folder);
        co_await Files::ReplaceAsync(Files::Join(folder, Files::NameOf(fileName)), std::move(film));
        co_return true;
    } catch (const Error& error) {
        LogError("the film " + fileName + " can't be copied: " + error.what());
        co_return false;
    }
}
