#pragma once
#include <initializer_list>
#include <vector>

#include "engine/core/Shared.h"

class CancelToken;

namespace cancelling {
struct State : Object {
    bool cancelled = false;
    std::vector<CancelToken> linked;
};
}  // namespace cancelling

/// Says whether waits should end. Made by a `CancelSource`, or from an object: then it is cancelled once that
/// object is destroyed or one of its numbers has changed. The default token is never cancelled. Waits check
/// their token once per frame.
class CancelToken {
public:
    CancelToken() = default;
    CancelToken(Ref<Object> object) : m_object(object), m_hasObject(true) {}
    CancelToken(Ref<Object> object, const int& number)
        : m_object(object), m_hasObject(true), m_number(&number), m_wanted(number) {}

    bool IsCancelled() const;

private:
    friend class CancelSource;
    Shared<cancelling::State> m_state;
    Ref<Object> m_object;
    bool m_hasObject = false;
    const int* m_number = nullptr;  // belongs to the object
    int m_wanted = 0;
};

/// Ends waits by hand: `source.Cancel()`. A linked one is also cancelled when any of its tokens is.
class CancelSource {
public:
    CancelSource() : m_state(Make<cancelling::State>()) {}
    explicit CancelSource(std::initializer_list<CancelToken> linked) : CancelSource() {
        m_state->linked = linked;
    }

    void Cancel() { m_state->cancelled = true; }
    bool IsCancelled() const { return GetToken().IsCancelled(); }
    CancelToken GetToken() const {
        CancelToken token;
        token.m_state = m_state;
        return token;
    }

private:
    Shared<cancelling::State> m_state;
};

inline bool CancelToken::IsCancelled() const {
    if (m_hasObject && !m_object) return true;
    if (m_number && *m_number != m_wanted) return true;
    if (!m_state) return false;
    for (const CancelToken& token : m_state->linked)
        if (token.IsCancelled()) return true;
    return m_state->cancelled;
}
