#include "world/price_operator.h"

#include "engine/base/math.h"

int PriceOperator::Operate(int price, bool useSecondSet) const {
    float k = useSecondSet ? k2 : k1;
    int m = useSecondSet ? m2 : m1;
    if (m == 0) return price;
    return price + m * ToInt(k * float(price) / float(m));
}
