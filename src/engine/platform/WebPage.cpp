#include "engine/platform/WebPage.h"

#include <algorithm>
#include <array>

#include "engine/core/Text.h"
#include "engine/text/Codecs.h"

namespace {
constexpr std::array<std::string_view, 5> k_unread{"title", "script", "style", "svg", "noscript"};
constexpr std::array<std::string_view, 3> k_spaced{"p", "ul", "table"};
constexpr std::array<std::string_view, 5> k_lines{"br", "div", "li", "tr", "hr"};

template <size_t N>
bool Contains(const std::array<std::string_view, N>& names, std::string_view name) {
    return std::ranges::find(names, name) != names.end();
}

/// Lines of text: several blanks count as one, and so do several empty lines.
class Lines {
public:
    void Add(std::string_view words) {
        for (char c : words) {
            bool isBlank = c == ' ' || c == '\t' || c == '\n' || c == '\r';
            if (isBlank) {
                m_hasBlank = !m_text.empty() && !m_text.ends_with('\n');
                continue;
            }
            if (m_hasBlank) m_text += ' ';
            m_hasBlank = false;
            m_text += c;
        }
    }
    void Break(int lines) {
        m_hasBlank = false;
        if (m_text.empty()) return;
        size_t there = m_text.size() - (m_text.find_last_not_of('\n') + 1);
        for (; there < size_t(lines); ++there) m_text += '\n';
    }
    std::string Take() {
        m_text.erase(m_text.find_last_not_of('\n') + 1);
        return std::move(m_text);
    }

private:
    std::string m_text;
    bool m_hasBlank = false;
};
}  // namespace

WebPage::WebPage(std::string_view html) {
    const std::string_view page = html;
    const std::string lower = LowerCase(page);
    Lines lines;
    while (!html.empty()) {
        if (html[0] != '<') {
            size_t end = std::min(html.find('<'), html.size());
            lines.Add(UnescapeMarkup(html.substr(0, end)));
            html.remove_prefix(end);
            continue;
        }
        bool isComment = html.starts_with("<!--");
        size_t end = isComment ? html.find("-->") : html.find('>');
        std::string_view tag = html.substr(0, end);
        html.remove_prefix(end == html.npos ? html.size() : end + (isComment ? 3 : 1));
        if (isComment) continue;
        bool isEnd = tag.starts_with("</");
        std::string name = LowerCase(tag.substr(isEnd ? 2 : 1));
        name = name.substr(0, name.find_first_of(" \t\r\n/"));
        if (!isEnd && Contains(k_unread, name)) {
            size_t close = lower.find("</" + name, page.size() - html.size());
            html = page.substr(std::min(close, page.size()));
        } else if (Contains(k_spaced, name) ||
                   (name.size() == 2 && name[0] == 'h' && name[1] >= '1' && name[1] <= '6')) {
            lines.Break(2);
        } else if (Contains(k_lines, name)) {
            lines.Break(1);
            if (name == "li" && !isEnd) lines.Add("• ");
        }
    }
    text = lines.Take();
}
