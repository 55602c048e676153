#pragma once
#include "core/library/item_amounts.h"
#include "engine/content/content.h"

// Where granted items come from: a battle pass, a list of quests.
class IAnalyticsItemSource {
public:
    virtual ~IAnalyticsItemSource() = default;
    virtual std::string ID() const = 0;
    virtual std::vector<std::string> StringParams() const { return {}; }
    virtual std::vector<int> IntParams() const { return {}; }
};

// Tells analytics which items one grant brought, together with their source. Designers write a prototype; a grant
// opens a copy, and its end closes it:
//   Ref<AnalyticsItemTracker> scope = AnalyticsItemTracker::Open(*prototype, source);
class AnalyticsItemTracker : public Asset {
public:
    static Ref<AnalyticsItemTracker> Open(const AnalyticsItemTracker& prototype, Ref<IAnalyticsItemSource> source);

protected:
    virtual void SendMessage(const IAnalyticsItemSource& source, const Utilities::IAnalyticsItem& item, int delta) = 0;

private:
    Subscription sub;
};
