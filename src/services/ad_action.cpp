#include "services/ad_action.h"

void AdUnitEventsHandler::OnAdEvent(AdEventContext context) {
    if (context == AdEventContext::Finish) action->OnFinish();
    if (context == AdEventContext::Fail) action->OnFail();
    QelAnalytics::Log(AdInteractionEvent(context, std::string(NameOf(action->AdSource()))));
}
