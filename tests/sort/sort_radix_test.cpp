// Radix sorts, of vectors and of the places of their elements.
#include <limits.h>

#include <algorithm>
#include <compare>
#include <numeric>

#include "support.h"

namespace {

// Floats in the order of their bits, with all zeros and NaNs.
template <class T> bool before(const T& a, const T& b) { return std::strong_order(a, b) < 0; }

const std::vector<int> lengths = {1, 2, 3, 10, 100, 257, 1000};

// Of all values, of small ones, and all the same.
template <class T> std::vector<std::vector<T>> vectors(int len) {
    std::vector<T> any = randomBits<T>(len, len), small;
    // 50 elements take i * 7 % 50 through all of 0 to 49, so signed types and floats get -25 to
    // 24. Unsigned types wrap below 0: in 8u these values are 231 to 255 and 0 to 24. Longer
    // vectors repeat them.
    for (int i = 0; i < len; i++) small.push_back(T(i * 7 % 50) - 25);
    return {any, small, std::vector<T>(len, T(7))};
}

typedef ZeqStatus ZEQCALL GetSize(int len, ZeqDataType type, int* size);
int sizeFrom(GetSize* getSize, int len, ZeqDataType type) {
    int size = 0;
    EXPECT_EQ(getSize(len, type, &size), ZEQ_OK);
    return size;
}

template <class T> using Sort = ZeqStatus ZEQCALL(T*, int, Zeq8u*);
// Holds both directions to std::sort. Elements that strong_order finds equal have the same bits
// here, so there is one right result, and it doesn't matter that std::sort isn't stable.
template <class T> void expectSorted(GetSize* getSize, ZeqDataType type, Sort<T>* ascend, Sort<T>* descend) {
    for (int len : lengths)
        for (auto& v : vectors<T>(len)) {
            // The buffer has just the size that the query reports, so a write beyond it shows in
            // intact(). It isn't refilled between the directions: the second sort has to cope with
            // what the first left there.
            Guarded<Zeq8u> buffer(sizeFrom(getSize, len, type), len % 8);
            for (Sort<T>* sort : {ascend, descend}) {
                SCOPED_TRACE(testing::Message() << "type " << type << ", " << len << " elements");
                std::vector<T> expected = v;
                std::sort(expected.begin(), expected.end(), [=](const T& a, const T& b) {
                    return sort == ascend ? before(a, b) : before(b, a);
                });
                Guarded<T> actual(v, len % 16);
                ASSERT_EQ(sort(actual, len, buffer), ZEQ_OK);
                ASSERT_TRUE(sameBits(expected, actual.values()));
                ASSERT_TRUE(actual.intact() && buffer.intact());
            }
        }
    T x[1] = {};
    Zeq8u buffer[1];
    for (Sort<T>* sort : {ascend, descend}) {
        // Null pointers are reported ahead of the length, which is wrong here, too.
        EXPECT_EQ(sort(nullptr, 0, buffer), ZEQ_ERR_NULL);
        EXPECT_EQ(sort(x, 0, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(sort(x, 0, buffer), ZEQ_ERR_LENGTH);
    }
}

// L is empty or _L and ends all three names: 32s with _L gives zeqsSortRadixAscend_32s_I_L and
// zeqsSortRadixGetBufferSize_L.
#define EXPECT_SORTED(T, TYPE, L)                                                       \
    expectSorted<Zeq##T>(zeqsSortRadixGetBufferSize##L, TYPE, zeqsSortRadixAscend_##T##_I##L, \
                         zeqsSortRadixDescend_##T##_I##L)

TEST(SortRadix, Vectors) {
    EXPECT_SORTED(8u, ZEQ_TYPE_8U, );
    EXPECT_SORTED(16u, ZEQ_TYPE_16U, );
    EXPECT_SORTED(16s, ZEQ_TYPE_16S, );
    EXPECT_SORTED(32u, ZEQ_TYPE_32U, );
    EXPECT_SORTED(32s, ZEQ_TYPE_32S, );
    EXPECT_SORTED(32f, ZEQ_TYPE_32F, );
    EXPECT_SORTED(64f, ZEQ_TYPE_64F, );
    EXPECT_SORTED(32s, ZEQ_TYPE_32S, _L);
    EXPECT_SORTED(32f, ZEQ_TYPE_32F, _L);
    EXPECT_SORTED(64f, ZEQ_TYPE_64F, _L);
    EXPECT_SORTED(64s, ZEQ_TYPE_64S, _L);
    EXPECT_SORTED(64u, ZEQ_TYPE_64U, _L);
}

template <class T> using SortIndex = ZeqStatus ZEQCALL(const T*, int, int*, int, Zeq8u*);
// The elements lie stride bytes apart and aren't moved; the sort writes their places to index.
// What to expect comes from sorting the numbers 0 to len - 1 by the elements of v that they stand
// for.
template <class T>
void expectIndexSorted(GetSize* getSize, ZeqDataType type, SortIndex<T>* ascend, SortIndex<T>* descend) {
    constexpr int size = sizeof(T);
    for (int len : lengths)
        for (int stride : {size, -size, size + 1, -3 * size})
            for (auto& v : vectors<T>(len)) {
                SCOPED_TRACE(testing::Message() << "type " << type << ", " << len << " elements, stride " << stride);
                // With a negative stride the first element is the last in memory. For 3 elements
                // of 4 bytes and a stride of -12, span is 2 * 12 + 4 = 28 and first points to byte
                // 24, so the elements start at 24, 12 and 0.
                const int span = (len - 1) * abs(stride) + size;
                std::vector<char> memory(span);
                char* first = stride > 0 ? memory.data() : memory.data() + span - size;
                // A stride of size + 1 leaves larger types misaligned, where storing through a T*
                // would be undefined; hence memcpy.
                for (int i = 0; i < len; i++) memcpy(first + i * stride, &v[i], size);
                Guarded<Zeq8u> buffer(sizeFrom(getSize, len, type), len % 8);
                std::vector<int> expected(len);
                std::iota(expected.begin(), expected.end(), 0);
                for (SortIndex<T>* sort : {ascend, descend}) {
                    Guarded<int> index(len, len % 4);
                    ASSERT_EQ(sort((const T*)first, stride, index, len, buffer), ZEQ_OK);
                    std::sort(expected.begin(), expected.end(), [&](int a, int b) {
                        auto order = std::strong_order(v[a], v[b]);
                        // Equal elements keep the order of their places in both directions, so
                        // descending is not the reverse of ascending: {5, 7, 5} gives 0, 2, 1
                        // ascending and 1, 0, 2 descending.
                        return order == 0 ? a < b : (order < 0) == (sort == ascend);
                    });
                    ASSERT_TRUE(sameBits(expected, index.values()));
                    ASSERT_TRUE(index.intact() && buffer.intact());
                }
            }
    T x[1] = {};
    int index[1] = {7};
    Zeq8u buffer[1];
    for (SortIndex<T>* sort : {ascend, descend}) {
        EXPECT_EQ(sort(nullptr, 0, index, 0, buffer), ZEQ_ERR_NULL);
        EXPECT_EQ(sort(x, 0, nullptr, 0, buffer), ZEQ_ERR_NULL);
        EXPECT_EQ(sort(x, 0, index, 0, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(sort(x, size, index, 0, buffer), ZEQ_ERR_LENGTH);
        // 64 * 2^26 is 2^32 bytes, more than an int can hold. This must be refused before x is
        // read, which has a single element.
        EXPECT_EQ(sort(x, 64, index, 1 << 26, buffer), ZEQ_ERR_LENGTH);
        // A stride shorter than an element would make neighbours overlap. INT_MIN has no positive
        // counterpart, so it can't be judged by its absolute value in an int.
        for (int stride : {0, size - 1, 1 - size, INT_MIN})
            EXPECT_EQ(sort(x, stride, index, 1, buffer), ZEQ_ERR_LENGTH);
    }
    EXPECT_EQ(index[0], 7);
}

#define EXPECT_INDEX_SORTED(T, TYPE, L)                                                                  \
    expectIndexSorted<Zeq##T>(zeqsSortRadixIndexGetBufferSize##L, TYPE, zeqsSortRadixIndexAscend_##T##L, \
                              zeqsSortRadixIndexDescend_##T##L)

TEST(SortRadix, Places) {
    EXPECT_INDEX_SORTED(8u, ZEQ_TYPE_8U, );
    EXPECT_INDEX_SORTED(16u, ZEQ_TYPE_16U, );
    EXPECT_INDEX_SORTED(16s, ZEQ_TYPE_16S, );
    EXPECT_INDEX_SORTED(32u, ZEQ_TYPE_32U, );
    EXPECT_INDEX_SORTED(32s, ZEQ_TYPE_32S, );
    EXPECT_INDEX_SORTED(32f, ZEQ_TYPE_32F, );
    EXPECT_INDEX_SORTED(64s, ZEQ_TYPE_64S, _L);
    EXPECT_INDEX_SORTED(64u, ZEQ_TYPE_64U, _L);
}

// Each query with what it reports for an element type: so many bytes for each element, and as many again.
TEST(SortRadix, BufferSizes) {
    // The size is len * perElement + tables. For 10 elements of 16u that is 10 * 2 + 2048 = 2068
    // bytes to sort the vector and 10 * 4 + 2048 = 2088 to sort places, which take 4 bytes per
    // element whatever the type.
    struct Size { int perElement, tables; };
    using Sizes = std::vector<std::pair<ZeqDataType, Size>>;
    const std::pair<GetSize*, Sizes> queries[] = {
        {zeqsSortRadixGetBufferSize, {{ZEQ_TYPE_8U, {1, 1024}}, {ZEQ_TYPE_16U, {2, 2048}}, {ZEQ_TYPE_16S, {2, 2048}},
                                      {ZEQ_TYPE_32U, {4, 20480}}, {ZEQ_TYPE_32S, {4, 20480}},
                                      {ZEQ_TYPE_32F, {4, 20480}}, {ZEQ_TYPE_64F, {8, 40960}}}},
        {zeqsSortRadixGetBufferSize_L, {{ZEQ_TYPE_32S, {4, 20480}}, {ZEQ_TYPE_32F, {4, 20480}},
                                        {ZEQ_TYPE_64U, {8, 40960}}, {ZEQ_TYPE_64S, {8, 40960}},
                                        {ZEQ_TYPE_64F, {8, 40960}}}},
        {zeqsSortRadixIndexGetBufferSize, {{ZEQ_TYPE_8U, {4, 1024}}, {ZEQ_TYPE_16U, {4, 2048}},
                                           {ZEQ_TYPE_16S, {4, 2048}}, {ZEQ_TYPE_32U, {4, 20480}},
                                           {ZEQ_TYPE_32S, {4, 20480}}, {ZEQ_TYPE_32F, {4, 20480}}}},
        {zeqsSortRadixIndexGetBufferSize_L, {{ZEQ_TYPE_64U, {4, 40960}}, {ZEQ_TYPE_64S, {4, 40960}}}},
    };
    for (auto& [getSize, sizes] : queries) {
        for (ZeqDataType type = -1; type < 25; type++) {
            SCOPED_TRACE(testing::Message() << "type " << type);
            auto known = std::find_if(sizes.begin(), sizes.end(), [=](auto& size) { return size.first == type; });
            int size = 7;
            if (known == sizes.end()) {
                EXPECT_EQ(getSize(10, type, &size), ZEQ_ERR_DATA_TYPE);
                // An unknown type sets size to 0, while a length out of range leaves it alone, as
                // the 7 shows below.
                EXPECT_EQ(size, 0);
                continue;
            }
            const auto [perElement, tables] = known->second;
            // The longest vector whose size still fits an int. With 4 and 20480 it is 536865791,
            // which takes 2147483644 bytes; one more element would need 2147483648, just over
            // INT_MAX.
            const int most = (INT_MAX - tables) / perElement;
            for (int len : {1, 10, most}) EXPECT_EQ(sizeFrom(getSize, len, type), len * perElement + tables);
            EXPECT_EQ(getSize(most + 1, type, &size), ZEQ_ERR_SIZE);
            EXPECT_EQ(getSize(0, type, &size), ZEQ_ERR_LENGTH);
            EXPECT_EQ(size, 7);
        }
        EXPECT_EQ(getSize(0, 0, nullptr), ZEQ_ERR_NULL);
    }
}

}  // namespace
