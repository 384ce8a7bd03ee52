#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Enum.h"

ENUM(ResolutionEnum, Unset, Low, Middle, High)
/// Whether a level's pictures are at hand.
ENUM(ResolutionStatue, Unload, Loading, Loaded, Failed)

struct ResolutionPackage {
    std::string PackName;  // the bundle
    ResolutionStatue Statue = ResolutionStatue::Unload;
    std::string Level;  // as the atlases name it
};

/// The quality of the game's pictures. Each level has its pack of atlases.
struct IResolutionService {
    virtual ~IResolutionService() = default;
    /// Fixes the level of this run: the player's, or the middle one when that isn't at hand.
    virtual void DeterminedResolution() = 0;
    virtual void SetResolutionState(ResolutionEnum resolution, ResolutionStatue statue) = 0;
    virtual void SetCurrentLoadedResolution(ResolutionEnum resolution) = 0;
    /// The player is asked to confirm once the pack is in memory. False when it must be fetched first.
    virtual bool ChangeResolution(ResolutionEnum resolution) = 0;
    virtual bool IsResolutionLoadedOrStartLoading(ResolutionEnum resolution) = 0;
    virtual std::string GetPackName(ResolutionEnum resolution) = 0;
    /// The level in use, or the one that is on its way.
    virtual ResolutionEnum QueryCurrentResolution() const = 0;
    virtual ResolutionEnum GetResolutionEnumFromPackName(const std::string& packName) const = 0;
    virtual ResolutionPackage& GetResolutionPackage(ResolutionEnum resolution) = 0;
    virtual void AddListener(const Callback<void(ResolutionEnum)>& listener) = 0;

    static std::string QueryResolutionName(ResolutionEnum resolution);  // for players
};
