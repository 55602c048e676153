/*
 * Adds to a price a share of it, rounded to whole steps, with one of two pairs of values fetched
 * for a center.
 */
#include "world/price_operator.h"

#include "app/saves/config_values.h"
#include "engine/base/math.h"

void PriceOperator::CacheRemoteValues(CenterType center) {
    *this = {RemoteHelper::K1(center), RemoteHelper::M1(center), RemoteHelper::K2(center), RemoteHelper::M2(center)};
}

int PriceOperator::Operate(int price, bool useSecondSet) const {
    float k = useSecondSet ? k2 : k1;
    int m = useSecondSet ? m2 : m1;
    if (m == 0) return price;
    // Price 130, `k` 0.5 and `m` 50: 1.3 steps become 1, so 180.
    return price + m * ToInt(k * float(price) / float(m));
}
