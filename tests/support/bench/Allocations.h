#pragma once

#include <cstdint>
#include <cstdlib>
#include <new>

/// What the benchmark has allocated so far. Include it once in a program: it replaces the global operators.
inline std::int64_t allocations = 0;

// Not inline, or else g++ 12 takes malloc and free for a mismatch with new and delete.
[[gnu::noinline]] void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
