#include "services/types.h"

#include "engine/content/register.h"
#include "services/advertising.h"
#include "services/apps_flyer.h"
#include "services/cloud_saves.h"
#include "services/dev_to_dev.h"

void RegisterServiceTypes() {
    Register<AppLovinMAXSettings>();
    Register<AppsFlyerSettings>();
    Register<CloudSavesSettings>();
    Register<DevToDevSettings>();
}
