#pragma once
#include "engine/core/Observable.h"
#include "engine/core/Shared.h"
#include "engine/drawing/Texture.h"
#include "events/live/ZoLiveEventResponse.h"

ENUM(EventState, Pending, Countdown, Live, Finished)

/// The player's position among an event's rewards.
struct ZoEventProgress {
    int level = 0;  // the tier being worked on; one past the last once all are won
    int pointsInCurrentTier = 0, progressInCurrentTier = 0;
    std::string rewardId;
    float relativeProgressInCurrentTier() const {
        return pointsInCurrentTier > 0 ? float(progressInCurrentTier) / float(pointsInCurrentTier) : 1;
    }
};

struct ZoEventRewardTier {
    int level = 0;
    int scoreThreshold = 0;  // points from the event's start
    std::string rewardId;
    int pointsInTier = 0;  // additional points compared with the tier before
};

/// A live event as the game sees it.
class ZoEventDefinition : public Object {
public:
    /// Throws if the record lacks its rewards or parameters, or gives more than 10,000 of something.
    explicit ZoEventDefinition(ZoLiveEventResponse record);

    // ---- Its time, by the server-corrected clock ----
    Observable<EventState> CurrentState = EventState::Pending;  // as of the last query
    EventState GetEventState();
    // In seconds; negative if it has passed.
    int64_t GetTimeUntilEventTeaeser() const { return Until(m_record.TeaserStartDateTimestamp); }
    int64_t GetTimeUntilEventStarts() const { return Until(m_record.StartDateTimestamp); }
    int64_t GetTimeUntilEventEnds() const { return Until(m_record.EndDateTimestamp); }
    int64_t StartTimeStamp() const { return m_record.StartDateTimestamp; }
    void EndNow();

    // ---- What it is ----
    const std::string& GetID() const { return m_record.ID; }
    std::string GetEventName() const { return OrUndefined(m_record.Name); }
    std::string EventName() const;  // as shown to players
    const std::string& GetLevelId() const { return zoEventCustomData().levelName; }
    std::string GetMinVersion() const { return OrUndefined(m_record.MinAppVersion); }
    int GetMinGameCode() const { return m_record.MinGameCodeVer; }
    bool IsDebugEvent() const { return m_record.IsDebugEvent; }
    const ZoLiveEventResponse& Record() const { return m_record; }
    const ZoEventCustomData& zoEventCustomData() const { return *m_record.CustomParameters; }
    ZoEventCustomData& CustomDataToChange() { return *m_record.CustomParameters; }  // for developers
    ZoEventType GetEventType() const { return zoEventCustomData().eventType; }

    // ---- Rewards for points ----
    const std::vector<ZoEventRewardTier>& RewardTiers() const { return m_tiers; }
    /// None if the event has no rewards.
    std::optional<ZoEventProgress> GetEventProgress(int points) const;

    // ---- Its offer ----
    const std::vector<ZoEventRewardItem>& GetEventOfferItems() const {
        return zoEventCustomData().offerItems;
    }
    std::string GetEventOfferKey() const;  // of the store's product

    // ---- Its pictures ----
    // Full names of sprites; empty without one.
    std::string GetEventResourceIconSpriteName() const {
        return zoEventCustomData().SpriteOf(zoEventCustomData().eventResourceIconSpriteName);
    }
    std::string GetEventTimedOfferIconSpriteName() const {
        return zoEventCustomData().SpriteOf(zoEventCustomData().eventTimedOfferIconSpriteName);
    }
    std::string GetExternalResourcePath(std::string_view name) const;
    Shared<Texture> teaserTexture, iconTexture;  // none until they have been downloaded

private:
    static int64_t Until(int64_t stamp);
    static std::string OrUndefined(const std::string& text) { return text.empty() ? "UNDEFINED" : text; }

    ZoLiveEventResponse m_record;
    std::vector<ZoEventRewardTier> m_tiers;
};
