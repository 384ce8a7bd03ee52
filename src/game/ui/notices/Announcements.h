#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Shared.h"
#include "foundation/Singleton.h"

class ModalDialogDefinition;

/// All that opens by itself, the most useful first.
ENUM(AnnouncementID, Letter, Gift, MagicEnded, HarvestPauseEnded, News, EventBegan, EventGoals, EventVaults,
     EventEnded, EventOffer, Offer, BabyDragons, CampMusic, Chosen, NewVersion, EventTeaser)

/// Opens the windows that nobody asked for: in the camp, on the map and in the levels of events. One a visit
/// at the most, once nothing has been new to the player for a while; the others wait for the next visits.
class Announcements : public Singleton<Announcements> {
public:
    /// Answers what is due here and now, or none. What it answers is shown, so it may note it as told.
    using Find = Shared<ModalDialogDefinition> (*)();
    static void Add(AnnouncementID id, Find find, double quiet = 20);  // seconds without anything new
    /// The player has something else to look at, which is no window, tip or headline: those are known.
    static void SomethingIsNew();
    /// A window, tip, headline or film.
    static bool IsSomethingShown();

    void Awake() override;
    void Update() override;

private:
    double m_newAt = 0, m_touchedAt = 0, m_askedAt = 0;  // on the frame's clock
};
