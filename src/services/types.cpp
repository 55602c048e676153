/*
 * Registers the settings, screen parts and other types of the services in one place, through a
 * single call.
 */
#include "services/types.h"

#include "core/register_type.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "services/ad_screen.h"
#include "services/advertising.h"
#include "services/apps_flyer.h"
#include "services/cloud_saves.h"
#include "services/dev_to_dev.h"
#include "services/in_app_review.h"
#include "services/store_stand_in.h"
#include "services/till_sheet.h"
#include "services/yandex_payment.h"

void RegisterServiceTypes() {
    // A new type of this kind needs a line here and its header above.
    Register<AdScreen>();
    Register<AppLovinMAXSettings>();
    Register<AppsFlyerSettings>();
    Register<CloudSavesSettings>();
    Register<DevToDevSettings>();
    Register<StoreStandInSettings>();
    Register<PurseLine>();
    Register<TillSheet>();
    Register<YandexPaySettings>();
    Register<Utilities::InAppReviewSettings>();
    // Unlike the others, this one is registered under a class ID that is given outright.
    RegisterType<Utilities::InAppReviewStatus>(Utilities::ClassID::InAppReviewStatus);
}
