// Sorts by comparison, of vectors alone and with the places where their elements came from.
#include <time.h>
#include <xmmintrin.h>

#include <algorithm>
#include <limits>
#include <numeric>

#include "support.h"

namespace {

// The steps that decide in which order equal elements come, as plainly as they can be told.
template <class T> struct Model {
    // Both are results. index starts as 0, 1, 2 and so on and takes part in the exchanges, so v[i]
    // is the element that came from index[i].
    std::vector<T> v;
    std::vector<int> index;
    bool descending, indexed;

    Model(const std::vector<T>& values, bool descending, bool indexed)
        : v(values), descending(descending), indexed(indexed) {
        for (size_t i = 0; i < v.size(); i++) index.push_back(i);
        sort(0, v.size() - 1);
    }

private:
    bool before(T a, T b) const { return descending ? a > b : a < b; }
    void exchange(int i, int j) { std::swap(v[i], v[j]), std::swap(index[i], index[j]); }
    void order(int i, int j) { if (before(v[j], v[i])) exchange(i, j); }

    // Selects from the far end: the element that belongs last goes to high. Among equal ones the
    // sort with places takes the last it meets, the plain one the first, which can be seen in
    // floats by the signs of zeros.
    void select(int low, int high) {
        for (; high > low; high--) {
            int most = low;
            for (int i = low + 1; i <= high; i++)
                if (before(v[most], v[i]) || (indexed && !before(v[i], v[most]))) most = i;
            exchange(most, high);
        }
    }
    void sort(int low, int high) {
        // Up to 9 elements are selected, from 10 on they are partitioned. Empty ranges, with high
        // below low, end here, too.
        if (high - low < 9) return select(low, high);
        int mid = low + (high - low + 1) / 2;
        // Both branches leave the median of the three at mid, with low not after it and high not
        // before it. They get there by different exchanges, which decides where equal elements end
        // up.
        if (std::is_floating_point_v<T>) {
            order(low, high), order(mid, high), order(low, mid);
        } else {
            if (!descending && v[low] < v[low + 1]) exchange(low, low + 1);
            if (descending && v[high] < v[high - 1]) exchange(high, high - 1);
            order(low, mid), order(low, high), order(mid, high);
        }
        T pivot = v[mid];
        // Elements below i don't come after the pivot, those behind j don't come before it. v[low]
        // is known to fit, so i starts behind it, and it can't pass high. Both parts are therefore
        // shorter than the range, and the recursion ends.
        int i = low + 1, j = high;
        while (i < j) {
            while (i < j && !before(pivot, v[i])) i++;
            while (i < j && before(pivot, v[j])) j--;
            if (i < j) exchange(i, j);
        }
        // A run of elements equal to the pivot at the end of the left part is in place already. If
        // all elements are equal, i runs up to high and left down to low, so a single pass is
        // enough.
        int left = i - 1;
        while (left > low && v[left] == pivot) left--;
        sort(low, left);
        sort(i, high);
    }
};

const std::vector<int> lengths = {1, 2, 3, 7, 9, 10, 11, 31, 32, 33, 64, 65, 100, 127, 128, 129, 200, 257, 513, 1500};

// Vectors that sorts stumble over.
template <class T> std::vector<std::vector<T>> vectors(int len) {
    std::mt19937 random(len);
    std::vector<T> any = randomBits<T>(len, len), few(len), sorted, reversed, pipe;
    // NaNs would break the strict weak order that std::sort needs below.
    for (T& x : any)
        if (x != x) x = T(1);
    for (T& x : few) x = T(random() % 3);
    sorted = any;
    std::sort(sorted.begin(), sorted.end());
    reversed.assign(sorted.rbegin(), sorted.rend());
    // Up and down again: 5 elements become sorted[0], [1], [2], [1], [0].
    for (int i = 0; i < len; i++) pipe.push_back(sorted[std::min(i, len - 1 - i)]);
    return {any, few, sorted, reversed, pipe, std::vector<T>(len, T(7))};
}

// Each function twice: ascending and descending.
template <class T> struct Sorts {
    typedef ZeqStatus ZEQCALL Sort(T*, int);
    typedef ZeqStatus ZEQCALL SortIndex(T*, int*, int);
    // Indexed by descending: false picks the first function, so SORTS must name the ascending one
    // first.
    Sort* sort[2];
    SortIndex* sortIndex[2];

    void expectSteps(const std::vector<T>& v, int offset) const {
        const int len = v.size();
        for (bool descending : {false, true}) {
            SCOPED_TRACE(testing::Message() << len << " elements, offset " << offset << ", down " << descending);
            Guarded<T> plain(v, offset), indexed(v, offset);
            Guarded<int> index(len, offset);
            ASSERT_EQ(sort[descending](plain, len), ZEQ_OK);
            ASSERT_EQ(sortIndex[descending](indexed, index, len), ZEQ_OK);
            ASSERT_TRUE(plain.intact() && indexed.intact() && index.intact());
            // The plain sort needs a Model of its own, since it chooses differently among equal
            // elements than the one with places.
            ASSERT_TRUE(sameBits(Model<T>(v, descending, false).v, plain.values()));
            Model<T> model(v, descending, true);
            ASSERT_TRUE(sameBits(model.v, indexed.values()));
            ASSERT_TRUE(sameBits(model.index, index.values()));
        }
    }

    void check() const {
        for (int len : lengths)
            for (auto& v : vectors<T>(len)) expectSteps(v, len % 2 ? len % 16 : 0);

        // Nothing outside of the vector is read.
        Fence fence;
        for (int len : lengths)
            for (T* v : {fence.atStart<T>(), fence.atEnd<T>(len)})
                for (bool descending : {false, true}) {
                    std::vector<int> index(len);
                    ASSERT_EQ(sort[descending](v, len), ZEQ_OK);
                    // This goes in the other direction, so it meets the vector that the plain sort
                    // has just put in reverse order. The results aren't compared here.
                    ASSERT_EQ(sortIndex[!descending](v, index.data(), len), ZEQ_OK);
                }

        T x[1] = {7};
        int place[1] = {7};
        for (bool descending : {false, true}) {
            EXPECT_EQ(sort[descending](nullptr, 0), ZEQ_ERR_NULL);
            EXPECT_EQ(sort[descending](x, 0), ZEQ_ERR_LENGTH);
            EXPECT_EQ(sortIndex[descending](nullptr, place, 0), ZEQ_ERR_NULL);
            EXPECT_EQ(sortIndex[descending](x, nullptr, 0), ZEQ_ERR_NULL);
            EXPECT_EQ(sortIndex[descending](x, place, 0), ZEQ_ERR_LENGTH);
            EXPECT_EQ(sortIndex[descending](x, place, 1 << 30), ZEQ_ERR_LENGTH);
        }
        EXPECT_EQ(place[0], 7);
    }
};

#define SORTS(T)                                                           \
    Sorts<Zeq##T>{{zeqsSortAscend_##T##_I, zeqsSortDescend_##T##_I},       \
                  {zeqsSortIndexAscend_##T##_I, zeqsSortIndexDescend_##T##_I}}

TEST(Sort, Integers) {
    SORTS(8u).check();
    SORTS(16u).check();
    SORTS(16s).check();
    SORTS(32s).check();
}
TEST(Sort, Floats) {
    SORTS(32f).check();
    SORTS(64f).check();
}

TEST(Sort, OrderOfEqualElements) {
    auto places = []<class T>(auto sortIndex, std::vector<T> v) {
        std::vector<int> index(v.size());
        EXPECT_EQ(sortIndex(v.data(), index.data(), v.size()), ZEQ_OK);
        return index;
    };
    using Places = std::vector<int>;
    const std::vector<Zeq16s> five = {3, 1, 3, 1, 3}, twelve = {2, 1, 2, 1, 2, 1, 2, 1, 2, 1, 2, 1};
    EXPECT_EQ(places(zeqsSortIndexAscend_16s_I, five), (Places{3, 1, 0, 2, 4}));
    EXPECT_EQ(places(zeqsSortIndexDescend_16s_I, five), (Places{0, 4, 2, 1, 3}));
    // Twelve elements are partitioned. First the 2 from place 0 and the 1 from place 11 change
    // ends, as low and high are put in order. In the next range, 0 to 9, the pivot is 1, and
    // places 2 and 9, then 4 and 7 are exchanged.
    EXPECT_EQ(places(zeqsSortIndexAscend_16s_I, twelve), (Places{11, 1, 9, 3, 7, 5, 6, 4, 8, 2, 10, 0}));
    EXPECT_EQ(places(zeqsSortIndexDescend_16s_I, twelve), (Places{0, 10, 2, 8, 4, 6, 5, 7, 3, 9, 11, 1}));
    const std::vector<Zeq32f> zeros = {0, -0.0f, 1, -0.0f, 0, -1, -0.0f, 0, 2, -0.0f, 0, -2};
    EXPECT_EQ(places(zeqsSortIndexAscend_32f_I, zeros), (Places{11, 5, 1, 0, 3, 4, 6, 7, 10, 9, 2, 8}));
    EXPECT_EQ(places(zeqsSortIndexDescend_32f_I, zeros), (Places{8, 2, 0, 1, 3, 4, 10, 6, 7, 9, 5, 11}));

    std::vector<Zeq32f> v = zeros;
    // Without places the zeros come in another order: the third and fourth of them are 0 and -0
    // here, while places 3 and 4 above stand for -0 and 0.
    EXPECT_EQ(zeqsSortAscend_32f_I(v.data(), v.size()), ZEQ_OK);
    EXPECT_TRUE(sameBits({-2, -1, -0.0f, 0, 0, -0.0f, -0.0f, 0, 0, -0.0f, 1, 2}, v));
    v = zeros;
    EXPECT_EQ(zeqsSortDescend_32f_I(v.data(), v.size()), ZEQ_OK);
    EXPECT_TRUE(sameBits({2, 1, -0.0f, 0, 0, -0.0f, 0, -0.0f, 0, -0.0f, -1, -2}, v));
}

// Zeros of either sign are equal, and so are subnormal numbers where the processor takes them for zeros.
template <class T> void expectStepsOfZeros(const Sorts<T>& sorts) {
    std::mt19937 random(1);
    const T tiny = std::numeric_limits<T>::denorm_min(), some[] = {0, -T(0), 1, -1, tiny, -tiny};
    // In the SSE control word, 0x40 makes subnormal operands count as zeros and 0x8000 turns
    // subnormal results into zeros.
    const unsigned word = _mm_getcsr(), denormalsAreZero = 0x8040;
    for (unsigned control : {word, word | denormalsAreZero}) {
        // Model runs under the same setting as the sorts, so tiny equals 0 for both or for
        // neither.
        _mm_setcsr(control);
        for (int len = 1; len < 150; len += 1 + len / 20) {
            std::vector<T> v(len);
            for (T& x : v) x = random() % 2 ? some[random() % 6] : T(int(random() % 100) - 50);
            sorts.expectSteps(v, 0);
        }
        // A failed assertion in expectSteps leaves just that function, so the word is restored in
        // that case, too.
        _mm_setcsr(word);
    }
}

TEST(Sort, ZerosOfEitherSign) {
    expectStepsOfZeros(SORTS(32f));
    expectStepsOfZeros(SORTS(64f));
}

// Numbers in order, then the NaNs; none is lost or changed.
template <class T> void expectNaNsLast(const Sorts<T>& sorts) {
    std::mt19937 random(1);
    for (int len : lengths)
        for (int every : {1, 2, 10}) {
            std::vector<T> v(len);
            for (int i = 0; i < len; i++) v[i] = T(i % 7) - 3;
            // Bytes of 0xFF make a NaN in both types. The places are random and may repeat, so the
            // numbers that remain are found below by x == x.
            for (int i = 0; i < len; i += every) memset(&v[random() % len], 0xFF - i % 2 * 0x80, sizeof(T));
            for (bool descending : {false, true}) {
                std::vector<T> plain = v, indexed = v;
                std::vector<int> index(len);
                ASSERT_EQ(sorts.sort[descending](plain.data(), len), ZEQ_OK);
                ASSERT_EQ(sorts.sortIndex[descending](indexed.data(), index.data(), len), ZEQ_OK);
                // By memcmp, since a NaN doesn't equal itself. With index a permutation, as the
                // next two lines check, no element has been lost, doubled or altered.
                for (int i = 0; i < len; i++) ASSERT_EQ(memcmp(&indexed[i], &v[index[i]], sizeof(T)), 0);
                std::sort(index.begin(), index.end());
                for (int i = 0; i < len; i++) ASSERT_EQ(index[i], i);

                std::vector<T> expected;
                for (T x : v) if (x == x) expected.push_back(x);
                std::sort(expected.begin(), expected.end());
                if (descending) std::reverse(expected.begin(), expected.end());
                ASSERT_TRUE(std::equal(expected.begin(), expected.end(), plain.begin()));
                ASSERT_TRUE(std::equal(expected.begin(), expected.end(), indexed.begin()));
                for (size_t i = expected.size(); i < v.size(); i++) ASSERT_TRUE(plain[i] != plain[i]);
            }
        }
}

TEST(Sort, NaNs) {
    expectNaNsLast(SORTS(32f));
    expectNaNsLast(SORTS(64f));
}

// The two smallest elements of what is left stand where the next pivot is taken from, so that each partition
// splits off no more than these.
std::vector<Zeq32f> hostile(int len) {
    // place follows the exchanges that the sort will make, so that a value can be put where it has
    // to stand in the original vector. For 12 elements the result is 0, 6, 2, 7, 4, 5, 1, 3, 8, 9,
    // 10, 11.
    std::vector<Zeq32f> v(len);
    std::vector<int> place(len);                // where the elements that are on their way came from
    std::iota(place.begin(), place.end(), 0);
    int first = 0;
    for (; len - first >= 10; first += 2) {
        // The same mid as in Model, with low = first and high = len - 1; the limit of 10 elements
        // must match, too. The pivot is the value first + 1, and its partition makes one exchange,
        // of the positions first + 1 and mid, leaving all from first + 2 on to the next.
        int mid = first + (len - first) / 2;
        v[place[first]] = first, v[place[mid]] = first + 1;
        std::swap(place[first + 1], place[mid]);
    }
    for (; first < len; first++) v[place[first]] = first;
    return v;
}

// They take not much longer than others. By the steps alone it would be hundreds of times as long.
TEST(Sort, VectorsMadeToDefeatIt) {
    std::vector<Zeq32f> crafted = hostile(100000), shuffled = crafted;
    std::shuffle(shuffled.begin(), shuffled.end(), std::mt19937(1));
    for (auto* v : {&crafted, &shuffled}) v->push_back(NAN);        // for its sake plain sorts take the steps, too
    const int len = crafted.size();
    for (bool descending : {false, true}) {
        auto timeOf = [&](const std::vector<Zeq32f>& source, bool indexed) {
            std::vector<Zeq32f> v = source;
            std::vector<int> index(len);
            const clock_t start = clock();
            if (indexed) SORTS(32f).sortIndex[descending](v.data(), index.data(), len);
            else SORTS(32f).sort[descending](v.data(), len);
            const clock_t time = clock() - start;
            int misplaced = 0;
            // The numbers are 0 to 99999, negated for the descending sorts, so the one at i has
            // the magnitude i. The NaN in the last place is left out.
            for (int i = 0; i < len - 1; i++) misplaced += fabsf(v[i]) != i || (indexed && source[index[i]] != v[i]);
            EXPECT_EQ(misplaced, 0);
            return time;
        };
        for (bool indexed : {false, true})
            EXPECT_LT(timeOf(crafted, indexed), 40 * timeOf(shuffled, indexed))
                << "down " << descending << ", indexed " << indexed;
        // With all signs turned, the descending sorts meet the same order among their elements as
        // the ascending ones did.
        for (auto* v : {&crafted, &shuffled})
            for (Zeq32f& x : *v) x = -x;
    }
}

}  // namespace
