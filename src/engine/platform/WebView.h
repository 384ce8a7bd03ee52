#pragma once
#include <string>
#include <string_view>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/net/Http.h"
#include "engine/platform/DeviceLayer.h"

/// Shows a web page above the game, in a panel in the middle of the screen: its words, which can be scrolled.
/// Pages run no scripts and are always fetched afresh. It goes when its node does, never by the back key.
class WebView : public Component {
public:
    void OnDisable() override;

    /// Goes with every request from now on.
    void SetHeader(std::string name, std::string value);
    void Load(std::string url);
    const std::string& Title() const { return m_title; }
    const std::string& Text() const { return m_text; }

    Event<std::string>& Started() { return m_started; }         // the address
    Event<int, std::string>& Finished() { return m_finished; }  // status, address
    Event<int, std::string>& Failed() { return m_failed; }      // status or 0, why
    Event<std::string>& Message() { return m_message; }         // what the page tells the app

private:
    Task<> Fetch(std::string url);

    TextPairs m_headers;
    std::string m_title, m_text;
    Shared<DeviceView> m_page;
    int m_loads = 0;
    Event<std::string> m_started, m_message;
    Event<int, std::string> m_finished, m_failed;
};
