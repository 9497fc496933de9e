/*
 * Gives each living object a place in a table and raises that place's generation when the object
 * ends, which empties all references to it. Free places form a list through nextFree, so a new
 * object takes the place that was freed last.
 */
#include "engine/core/Ref.h"

#include <cxxabi.h>

uint32_t* Lives::generations = nullptr;

namespace {
uint32_t* nextFree = nullptr;  // for a free place: the free one after it
uint32_t places = 0, firstFree = 0;

void Grow() {
    uint32_t more = std::max(1024u, places * 2);
    Lives::generations = static_cast<uint32_t*>(std::realloc(Lives::generations, more * sizeof(uint32_t)));
    nextFree = static_cast<uint32_t*>(std::realloc(nextFree, more * sizeof(uint32_t)));
    if (!Lives::generations || !nextFree) throw std::bad_alloc();
    // The last new place points to more, which then becomes places, so firstFree == places means
    // that none is free. The first call adds places 0 to 1023.
    for (uint32_t i = places; i < more; i++) {
        Lives::generations[i] = 0;
        nextFree[i] = i + 1;
    }
    firstFree = places;
    places = more;
}
}  // namespace

Living::Living() {
    if (firstFree == places) Grow();
    life = firstFree;
    firstFree = nextFree[life];
}

Living::~Living() {
    Lives::generations[life]++;
    nextFree[life] = firstFree;
    firstFree = life;
}

EmptyReference::EmptyReference(const std::type_info& type)
    : std::runtime_error([&] {
          int status = 0;
          std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                      std::free);
          return std::string("there is no ") + (name ? name.get() : type.name()) + " any more, or never was";
      }()) {}
