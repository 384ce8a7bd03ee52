#pragma once
#include <algorithm>
#include <cctype>
#include <map>
#include <string>
#include <vector>

/// The positions of the values in a valid JSON text, by their paths: "a.b[2].c".
class JsonPlaces {
public:
    explicit JsonPlaces(const std::string& text) : m_text(text) { Walk(""); }
    size_t Of(const std::string& path) const {
        auto place = m_places.find(path);
        return place == m_places.end() ? 0 : place->second;
    }
    /// The paths of members whose name appears twice.
    const std::vector<std::string>& Twice() const { return m_twice; }

private:
    char Next() {  // after spaces and comments
        for (; m_at < m_text.size(); ++m_at)
            if (m_text.compare(m_at, 2, "/*") == 0)
                m_at = m_text.find("*/", m_at + 2) + 1;
            else if (m_text[m_at] == '/')
                m_at = std::min(m_text.find('\n', m_at), m_text.size() - 1);
            else if (!std::isspace(m_text[m_at]))
                return m_text[m_at];
        return '\0';
    }
    std::string Text() {
        size_t start = ++m_at;
        while (m_text[m_at] != '"') m_at += m_text[m_at] == '\\' ? 2 : 1;
        return m_text.substr(start, m_at++ - start);
    }
    void Walk(const std::string& path) {
        char first = Next();
        m_places.emplace(path, m_at);
        if (first == '"') return void(Text());
        if (first != '{' && first != '[') {
            m_at = std::min(m_text.find_first_of(",]} \n/", m_at), m_text.size());
            return;
        }
        ++m_at;
        for (int i = 0; Next() != ']' && Next() != '}'; ++i) {
            std::string inner = path + "[" + std::to_string(i) + "]";
            if (first == '{') {
                size_t start = m_at;
                inner = path + (path.empty() ? "" : ".") + Text();
                if (m_places.contains(inner)) m_twice.push_back(inner);
                m_places[inner] = start;
                Next();
                ++m_at;  // the colon
            }
            Walk(inner);
            if (Next() == ',') ++m_at;
        }
        ++m_at;
    }

    const std::string& m_text;
    size_t m_at = 0;
    std::map<std::string, size_t> m_places;
    std::vector<std::string> m_twice;
};
