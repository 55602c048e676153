#include "services/types.h"

#include "core/register_type.h"
#include "engine/canvas/image.h"
#include "engine/controls/button.h"
#include "services/ad_screen.h"
#include "services/advertising.h"
#include "services/apps_flyer.h"
#include "services/cloud_saves.h"
#include "services/dev_to_dev.h"
#include "services/interstitial.h"

void RegisterServiceTypes() {
    Register<AdScreen>();
    Register<AppLovinMAXSettings>();
    Register<AppsFlyerSettings>();
    Register<CloudSavesSettings>();
    Register<DevToDevSettings>();
    RegisterType<InterstitialSettings>();
    RegisterType<InterstitialStatus>();
    RegisterType<InterstitialController>();
}
