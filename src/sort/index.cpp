// Vectors sorted together with the places where their elements came from.
//
// Which of several equal elements comes first is part of the result, and it follows from the exchanges of one
// certain quicksort: from its pivots, from the pairs that a partition exchanges, and from how it sorts small
// parts. All of that is fixed. How the pairs are found is not. Only a vector that is made to defeat the
// quicksort is left to another sort before it is done.
#include <algorithm>
#include <bit>

#include "blocks/check.h"
#include "sort/sort.h"

namespace zeq {
namespace {

template <class T, bool descending, bool indexed> class Steps {
    Loose<T>* v;
    Loose<int>* index;
    int len;
    Zeq64s patience;        // how many elements partitions may still pass over

    static ZEQ_INLINE bool before(T a, T b) { return descending ? a > b : a < b; }

    ZEQ_INLINE void exchange(int i, int j) {
        std::swap(v[i], v[j]);
        if (indexed) std::swap(index[i], index[j]);
    }
    ZEQ_INLINE void order(int i, int j) {
        if (before(v[j].value, v[i].value)) exchange(i, j);
    }

    // The last element of a small part is exchanged with the one that belongs there: with the last of several
    // equal ones, or the first of them where there is no index.
    void select(int first, int last) {
        for (; last > first; last--) {
            int place = last;
            T most = v[last].value;
            for (int i = last - 1; i >= first; i--) {
                T x = v[i].value;
                bool more = indexed ? before(most, x) : !before(x, most);
                place = more ? i : place;
                most = more ? x : most;
            }
            exchange(place, last);
        }
    }

    // One bit for each of the 32 elements from `at` on: whether it belongs behind the pivot. What lies outside
    // of the vector isn't read.
    ZEQ_INLINE unsigned behind(int at, Vec<T> pivot) const {
        unsigned bits = 0;
        if (len < 32) {
            for (int i = len - 1; i >= 0; i--) bits = 2 * bits + before(pivot[0], v[i].value);
            return at < 0 ? bits << -at : bits >> at;
        }
        int from = std::clamp(at, 0, len - 32);
#pragma GCC unroll 16
        for (int i = 32 - lanes<T>; i >= 0; i -= lanes<T>) {
            Vec<T> x = load((const T*)(v + from + i));
            bits = bits << lanes<T> | lanesWhere<T>(descending ? x < pivot : x > pivot);
        }
        return at < from ? bits << (from - at) : bits >> (at - from);
    }

    // Exchanges the first element that belongs behind the pivot with the last one that doesn't, then the second
    // with the last but one, until they meet: there the right part begins. The first element is in its place.
    int partition(int first, int last, T at) {
        const Vec<T> pivot = splat(at);
        int up = first + 1 - 32, down = last + 1, right = last;
        unsigned above = 0, below = 0;          // those still to be exchanged from `up` and from `down` on
        for (;;) {
            while (!above && up + 32 <= last) above = behind(up += 32, pivot);
            while (!below && down > first + 1) below = ~behind(down -= 32, pivot);
            int i = above ? up + std::countr_zero(above) : last + 1;
            int j = below ? down + std::bit_width(below) - 1 : first;
            if (i >= j) return std::min(i, right);
            exchange(i, j);
            right = j;
            above &= above - 1;
            below ^= std::bit_floor(below);
        }
    }

    void heap(int first, int last) {
        sortByHeap(last - first + 1, [=, this](int i, int j) { return before(v[first + i].value, v[first + j].value); },
                   [=, this](int i, int j) { exchange(first + i, first + j); });
    }

public:
    // Ordinary vectors take less than half of this patience.
    Steps(T* v, int* index, int len)
        : v((Loose<T>*)v), index((Loose<int>*)index), len(len), patience(16LL * len * std::bit_width((unsigned)len)) {}

    void sort(int first, int last) {
        while (last - first >= 9) {
            if ((patience -= last - first) < 0) return heap(first, last);
            int mid = first + (last - first + 1) / 2;
            if constexpr (std::is_integral_v<T>) {
                int neighbours = descending ? last - 1 : first;
                if (before(v[neighbours].value, v[neighbours + 1].value)) exchange(neighbours, neighbours + 1);
                order(first, mid), order(first, last), order(mid, last);
            } else {
                order(first, last), order(mid, last), order(first, mid);
            }
            T pivot = v[mid].value;
            int right = partition(first, last, pivot), left = right - 1;
            while (left > first && v[left].value == pivot) left--;
            if (left - first < last - right) sort(first, left), first = right;
            else sort(right, last), last = left;
        }
        select(first, last);
    }

    // Moves NaNs behind the numbers, which it counts.
    int numbersFirst() {
        int numbers = len;
        for (int i = len - 1; i >= 0; i--)
            if (v[i].value != v[i].value) exchange(i, --numbers);
        return numbers;
    }
};

template <bool descending, class T> ZeqStatus sortIndex(T* v, int* index, int len) {
    ZEQ_REQUIRE_VECTORS(len, v, index);
    for (int i = 0; i < len; i++) put(index + i, i);
    Steps<T, descending, true> steps(v, index, len);
    steps.sort(0, steps.numbersFirst() - 1);
    return ZEQ_OK;
}

}  // namespace

template <bool descending, class T> void sortInSteps(T* v, int len) {
    Steps<T, descending, false> steps(v, nullptr, len);
    steps.sort(0, steps.numbersFirst() - 1);
}
template ZEQ_SHARED void sortInSteps<false>(Zeq32f*, int);
template ZEQ_SHARED void sortInSteps<true>(Zeq32f*, int);
template ZEQ_SHARED void sortInSteps<false>(Zeq64f*, int);
template ZEQ_SHARED void sortInSteps<true>(Zeq64f*, int);

}  // namespace zeq

#define SORT_INDEX(T)                                                                   \
    ZeqStatus zeqsSortIndexAscend_##T##_I(Zeq##T* pSrcDst, int* pDstIndx, int len) {    \
        return zeq::sortIndex<false>(pSrcDst, pDstIndx, len);                           \
    }                                                                                   \
    ZeqStatus zeqsSortIndexDescend_##T##_I(Zeq##T* pSrcDst, int* pDstIndx, int len) {   \
        return zeq::sortIndex<true>(pSrcDst, pDstIndx, len);                            \
    }

SORT_INDEX(8u)
SORT_INDEX(16u)
SORT_INDEX(16s)
SORT_INDEX(32s)
SORT_INDEX(32f)
SORT_INDEX(64f)
