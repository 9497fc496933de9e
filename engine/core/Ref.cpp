#include "engine/core/Ref.h"

#include <cxxabi.h>

uint32_t* Lives::generations = nullptr;

namespace {
uint32_t* next_free = nullptr;  // for a free place: the free one after it
uint32_t places = 0, first_free = 0;

void Grow() {
    uint32_t more = std::max(1024u, places * 2);
    Lives::generations = static_cast<uint32_t*>(std::realloc(Lives::generations, more * sizeof(uint32_t)));
    next_free = static_cast<uint32_t*>(std::realloc(next_free, more * sizeof(uint32_t)));
    if (!Lives::generations || !next_free) throw std::bad_alloc();
    for (uint32_t i = places; i < more; i++) {
        Lives::generations[i] = 0;
        next_free[i] = i + 1;
    }
    first_free = places;
    places = more;
}
}  // namespace

Living::Living() {
    if (first_free == places) Grow();
    life = first_free;
    first_free = next_free[life];
}

Living::~Living() {
    Lives::generations[life]++;
    next_free[life] = first_free;
    first_free = life;
}

EmptyReference::EmptyReference(const std::type_info& type)
    : std::runtime_error([&] {
          int status = 0;
          std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                      std::free);
          return std::string("there is no ") + (name ? name.get() : type.name()) + " any more, or never was";
      }()) {}
