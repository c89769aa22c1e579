#include "engine/base/Heap.h"

#include <malloc.h>

void prepareHeap() {
    mallopt(M_MMAP_THRESHOLD, 1 << 18);
    mallopt(M_TRIM_THRESHOLD, 1 << 24);
}
