#pragma once
#include <initializer_list>

#include "engine/core/Ptr.h"
#include "engine/text/Numbers.h"
#include "services/IAnalyticsService.h"

class MatchObjectDefinition;

/// An event for the analytics: its values are texts, in the order in which they were added.
///
///     AnalyticsReport("tutorial_funnel", {{"item", tip}, {"step", 2}}).Common().Send();
class AnalyticsReport {
public:
    struct Field {
        Field(const char* key, std::string text) : key(key), text(std::move(text)) {}
        template <class T>
            requires std::is_arithmetic_v<T>
        Field(const char* key, T value) : Field(key, ToText(value)) {}

        const char* key;
        std::string text;
    };
    explicit AnalyticsReport(const char* event, std::initializer_list<Field> fields = {}) : m_event(event) {
        Add(fields);
    }
    AnalyticsReport& Add(std::initializer_list<Field> fields);
    AnalyticsReport& Set(const std::string& key, const std::string& text);

    /// Adds the player's progress and possessions.
    AnalyticsReport& Common();
    /// Adds the object that it is about. Without a definition, a name and family can be given.
    AnalyticsReport& Item(Ptr<MatchObjectDefinition> definition, int64_t instanceId,
                          const std::string& name = {}, const std::string& familyId = {});
    /// Adds how much work the dragons can still do; only the camp's count.
    AnalyticsReport& Stamina(bool isInCamp);

    const IAnalyticsService::Values& Values() const { return m_values; }
    /// Does nothing without an analytics service.
    void Send() const;

private:
    const char* m_event;
    IAnalyticsService::Values m_values;
};
