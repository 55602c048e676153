#pragma once
#include "services/ads_service.h"
#include "services/answering_sheet.h"

class Button;
class Image;

// An ad of the local ads service, over everything. Watched to its end it pays; it can be skipped at any time.
class AdScreen : public AnsweringSheet<AdSignal> {
public:
    float seconds = 5;
    Weak<Button> rewardButton, skipButton;
    Weak<Image> progress;
    FIELDS(seconds, rewardButton, skipButton, progress);

    static Task<AdSignal> Present(std::string format);  // ends with `Reward` or `Hidden`

private:
    void OnStart() override;
    void OnUpdate(float passed) override;
    void OnBackButton() override { Close(AdSignal::Hidden); }
    bool pays = true;
};
