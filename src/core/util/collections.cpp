/*
 * Seeds one generator on the first call and keeps it.
 */
#include "core/util/collections.h"

#include <random>

Random& ShuffleChance() {
    static Random chance(std::random_device{}());
    return chance;
}
