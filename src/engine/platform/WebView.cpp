#include "engine/platform/WebView.h"

#include "engine/platform/PageView.h"
#include "engine/platform/WebPage.h"

void WebView::OnDisable() {
    ++m_loads;  // what is under way is not wanted any more
    DeviceLayer::Hide(m_page);
    m_page = nullptr;
}

void WebView::SetHeader(std::string name, std::string value) {
    m_headers.emplace_back(std::move(name), std::move(value));
}

void WebView::Load(std::string url) {
    Fetch(std::move(url)).Forget();
}

Task<> WebView::Fetch(std::string url) {
    constexpr double k_timeout = 20;
    int load = ++m_loads;
    m_started.CallEach("a web page that begins", url);
    HttpAnswer answer = co_await SendHttp({.url = url, .headers = m_headers, .timeout = k_timeout});
    if (load != m_loads) co_return;
    if (answer.error) {
        m_failed.CallEach("a web page that failed", answer.status, *answer.error);
        co_return;
    }
    WebPage page(answer.body);
    m_title = page.title;
    m_text = page.text;
    DeviceLayer::Hide(m_page);
    m_page = Make<PageView>(m_text);
    DeviceLayer::Show(m_page);
    for (const std::string& message : page.messages) m_message.CallEach("a web page's message", message);
    m_finished.CallEach("a web page that is there", answer.status, url);
}
