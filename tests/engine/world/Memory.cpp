/*
 * Replaces the program's global new and delete with malloc and free, and counts the requests so
 * that a test can compare the count before and after some work.
 */
#include <atomic>
#include <cstdlib>
#include <new>

namespace {
std::atomic<std::size_t> taken = 0;
}

/// How often C++ code has asked for memory so far.
std::size_t MemoryTaken() { return taken; }

void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    taken++;
    return std::malloc(size);
}
void* operator new(std::size_t size) {
    // Going through the form above counts each request once.
    if (void* memory = operator new(size, std::nothrow)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
