// Counts what a program allocates, for tests and benchmarks. One file of a program may include this.
#pragma once

#include <cstddef>
#include <cstdlib>
#include <new>

inline size_t allocations = 0;

inline void* AllocateCounted(size_t size, size_t alignment) noexcept {
    ++allocations;
    // Sizes must be whole multiples of the alignment.
    return std::aligned_alloc(alignment, (size + alignment - 1) / alignment * alignment);
}

void* operator new(size_t size) {
    if (void* memory = AllocateCounted(size, alignof(std::max_align_t))) return memory;
    throw std::bad_alloc();
}
void* operator new(size_t size, const std::nothrow_t&) noexcept {
    return AllocateCounted(size, alignof(std::max_align_t));
}
void* operator new(size_t size, std::align_val_t alignment) {
    if (void* memory = AllocateCounted(size, static_cast<size_t>(alignment))) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}
void operator delete(void* memory, std::align_val_t) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t, std::align_val_t) noexcept {
    std::free(memory);
}
