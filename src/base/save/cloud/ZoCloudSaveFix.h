#pragma once

/// An older version's notes about a repair that some devices needed before they could use the cloud. Given;
/// nothing in the game uses it.
struct ZoCloudSaveFix {
    static constexpr const char *KEY_CLOUD_SAVE_FIX_APPLIED = "cloud_save_fix_applied",
                                *KEY_SERVOQUILL_ID_MAPPED_ON_LAUNCH =
                                    "servoquill_id_was_already_mapped_on_launch";
    static bool canApplyFix();
    static bool didApplyFix();
};
