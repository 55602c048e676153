#pragma once
#include "core/localization/localizable_text.h"
#include "engine/base/math.h"
#include "engine/draw/sprite.h"
#include "services/ads_service.h"
#include "services/answering_sheet.h"

class Button;
class Image;
class Label;

struct Advertiser {
    LocalizableText title, text;
    Ref<Sprite> picture;
    Color plate;
    FIELDS(title, text, picture, plate);
};

// An ad of the local ads service, over everything. Watched to its end it pays, however it is closed; it can be skipped
// at any time.
class AdScreen : public AnsweringSheet<AdSignal> {
public:
    float seconds = 5;
    std::vector<Advertiser> advertisers;  // one after the other
    Weak<Label> title, text;
    Weak<Image> plate, picture;
    Weak<Button> rewardButton, skipButton;
    Weak<Image> progress;
    Weak<SceneObject> hint;  // that leaving early pays nothing
    FIELDS(seconds, advertisers, title, text, plate, picture, rewardButton, skipButton, progress, hint);

    static Task<AdSignal> Present(std::string format);  // ends with `Reward` or `Hidden`
    static void LeaveAny();                             // before the game ends
    static void LeaveSeen();                            // one that was watched to its end

private:
    void OnStart() override;
    void OnUpdate(float passed) override;
    void OnBackButton() override { Leave(); }
    void Leave() { Close(pays && progress->fillAmount == 1 ? AdSignal::Reward : AdSignal::Hidden); }
    void ShowNextAdvertiser();
    bool pays = true;
};
