#pragma once

enum class CenterType : int;

// Raises the prices of a center by two pairs of its values: by a share `k`, in whole steps of `m`.
struct PriceOperator {
    float k1 = 0;
    int m1 = 0;
    float k2 = 0;
    int m2 = 0;
    void CacheRemoteValues(CenterType center);
    int Operate(int price, bool useSecondSet) const;
};
