// What takes over where a vector defeats every partition.
#include "sort/sort.h"

#include <algorithm>

#include "support.h"

template <class T> void expectSortedWithin(int partitions) {
    for (int len : {65, 129, 1000}) {
        std::vector<T> v = randomBits<T>(len), expected;
        for (T& x : v)
            if (x != x) x = T(1);
        expected = v;
        std::sort(expected.begin(), expected.end());
        Guarded<T> actual(v, 1);
        zeq::sortAscending(actual.data(), len, partitions);
        EXPECT_TRUE(sameBits(expected, actual.values()));
        EXPECT_TRUE(actual.intact());
    }
}

TEST(Sort, WithoutFurtherPartitions) {
    for (int partitions : {0, 1, 2}) {
        expectSortedWithin<Zeq16s>(partitions);
        expectSortedWithin<Zeq32s>(partitions);
        expectSortedWithin<Zeq64f>(partitions);
    }
}

// In a vector of more than 2 GB, which would take too long to sort.
TEST(Sort, PlacesFarApart) {
    EXPECT_EQ(zeq::bytesBetween((void*)0x10, (void*)0xF0000011), 0xF0000001u);
}
