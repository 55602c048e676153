#pragma once
#include "app/app.h"
#include "app/game.h"
#include "app/time/network_time.h"
#include "app/time/server_time.h"
#include "app/time/time_system.h"
#include "core/core_test.h"
#include "ui/technical_message.h"

// Stands for the screen that says what is missing.
class TechMessageProbe : public ElementOf<TechMessageContext> {
public:
    TechMessageContext message;
    ::UiElementType UiElementType() const override { return ::UiElementType::TechMessageScreen; }

private:
    void OnShow(const TechMessageContext& context) override { message = context; }
};

// The shell without a picture: a server time of 1 January 2024, 12:00, and running timers.
class AppTest : public CoreTest {
protected:
    AppTest();
    ~AppTest() override;
    void Run(std::vector<Ref<IStackState>> states);  // one sequence, to be looked at by `sequence`
    bool SeesMessage();
    void Retry();  // closes the message, as its button does

    const DateTime Noon = Date(2024, 1, 1, 12);
    Ref<ServerTimeSettings> timeSettings = Make<ServerTimeSettings>();
    DateTime webTime = Noon;  // what all web sites say; `DateTime{}`: they do not answer
    int webRequests = 0;
    Ref<SequenceSSM> sequence;
    Ref<TimeSystem> timeSystem;
};
