#pragma once
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Enum.h"
#include "engine/core/Map.h"

/// Events of the advertising networks' own question for consent. The game asks the player itself, see
/// `GDPRClientService`, so theirs never applies.
/// Given; nothing in the game uses it.
namespace ads {
ENUM(ConsentStatus, Unknown, Denied, DoNotTrack, PotentialWhitelist, Consented)
ENUM(GDPREvent, ConsentStatusChanged, ConsentDialogLoaded, ConsentDialogFailed, ConsentDialogShown)

struct GDPREventData {
    explicit GDPREventData(GDPREvent type) : Type(type) {}
    virtual ~GDPREventData() = default;
    virtual std::string Text() const;

    GDPREvent Type;
};

struct GDPREventErrorData : GDPREventData {
    GDPREventErrorData(GDPREvent type, std::string message)
        : GDPREventData(type), ErrorMessage(std::move(message)) {}
    std::string Text() const override;

    std::string ErrorMessage;
};

struct GDPREventStatusChangedData : GDPREventData {
    GDPREventStatusChangedData(ConsentStatus before, ConsentStatus now, bool canCollect)
        : GDPREventData(GDPREvent::ConsentStatusChanged),
          OldStatus(before),
          NewStatus(now),
          CanCollectPersonalInformation(canCollect) {}
    std::string Text() const override;

    ConsentStatus OldStatus, NewStatus;
    bool CanCollectPersonalInformation;
};

class GDPRManager {
public:
    using Listener = Callback<void(GDPRManager&, const GDPREventData&)>;

    bool IsApplicable() const { return false; }
    bool CanCollectPersonalInfo() const { return false; }
    void LoadConsentDialog() {}
    void ShowConsentDialog() {}
    void GrantConsent() {}
    void RevokeConsent() {}

    /// Throws without a listener. Listeners added or removed during an event count from the next one on.
    void AddEventListener(GDPREvent type, const Listener& callback);
    void RemoveEventListener(GDPREvent type, const Listener& callback);  // removes the oldest equal one
    void RemoveEventListeners(GDPREvent type) { m_listeners.Remove(type); }
    void RemoveAllEventListeners() { m_listeners.Clear(); }
    void FireEvent(const GDPREventData& event);
    std::string Text() const;

private:
    Map<GDPREvent, std::vector<Listener>> m_listeners;
};
}  // namespace ads
