#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"

/// The list of bundles, and what each picture quality uses.
struct SpriteAtlasSettings {
    std::vector<std::string> ResolutionPackName, ResolutionLevel;  // at 1 low, at 2 middle, at 3 high
    std::vector<std::string> BundleNames;
    std::string defaultResolution;

    static void Describe(Fields<SpriteAtlasSettings>& fields) {
        fields.Add<&SpriteAtlasSettings::ResolutionPackName>()
            .Add<&SpriteAtlasSettings::ResolutionLevel>()
            .Add<&SpriteAtlasSettings::BundleNames>()
            .Add<&SpriteAtlasSettings::defaultResolution>();
    }
    static SpriteAtlasSettings Load();
};
