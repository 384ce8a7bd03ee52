#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Shared.h"
#include "foundation/Singleton.h"

class ModalDialogDefinition;

/// Everything that opens by itself, most useful first.
ENUM(AnnouncementID, Letter, Gift, MagicEnded, HarvestPauseEnded, News, EventBegan, EventGoals, EventVaults,
     EventEnded, EventOffer, Offer, BabyDragons, CampMusic, Chosen, NewVersion, EventTeaser)

/// Opens windows that nobody asked for: in the camp, on the map and in event levels. At most one per visit,
/// once the player has seen nothing new for a while; the others wait for later visits.
class Announcements : public Singleton<Announcements> {
public:
    /// Returns the window that is due here and now, or none. It will be shown, so this may mark it as seen.
    using Find = Shared<ModalDialogDefinition> (*)();
    /// Several may share an id; the one that was added first comes first.
    static void Add(AnnouncementID id, Find find, double quiet = 20);  // seconds without anything new
    /// Call it for anything else to look at; windows, tips and headlines are detected.
    static void SomethingIsNew();
    /// Whether there is a window, tip, headline or film.
    static bool IsSomethingShown();

    void Awake() override;
    void Update() override;

private:
    double m_newAt = 0, m_touchedAt = 0, m_askedAt = 0;  // on the frame's clock
};
