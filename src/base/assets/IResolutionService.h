#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Enum.h"

ENUM(ResolutionEnum, Unset, Low, Middle, High)
/// Whether a level's pictures are available.
ENUM(ResolutionStatue, Unload, Loading, Loaded, Failed)

struct ResolutionPackage {
    std::string PackName;  // the bundle's name
    ResolutionStatue Statue = ResolutionStatue::Unload;
    std::string Level;  // as atlases name it
};

/// The quality of the game's pictures. Each level has its own pack of atlases.
struct IResolutionService {
    virtual ~IResolutionService() = default;
    /// Sets the level for this run: the player's, or the middle one if that isn't available.
    virtual void DeterminedResolution() = 0;
    virtual void SetResolutionState(ResolutionEnum resolution, ResolutionStatue statue) = 0;
    virtual void SetCurrentLoadedResolution(ResolutionEnum resolution) = 0;
    /// Asks the player to confirm once the pack is in memory. False if it must be downloaded first.
    virtual bool ChangeResolution(ResolutionEnum resolution) = 0;
    virtual bool IsResolutionLoadedOrStartLoading(ResolutionEnum resolution) = 0;
    virtual std::string GetPackName(ResolutionEnum resolution) = 0;
    /// The level in use, or the one that is being loaded.
    virtual ResolutionEnum QueryCurrentResolution() const = 0;
    virtual ResolutionEnum GetResolutionEnumFromPackName(const std::string& packName) const = 0;
    virtual ResolutionPackage& GetResolutionPackage(ResolutionEnum resolution) = 0;
    virtual void AddListener(const Callback<void(ResolutionEnum)>& listener) = 0;

    static std::string QueryResolutionName(ResolutionEnum resolution);  // as shown to players
};
