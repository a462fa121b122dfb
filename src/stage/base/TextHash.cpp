#include "stage/base/TextHash.h"

#include <cstdint>
#include <cstring>
#include <random>

namespace stage {

namespace {

struct Secrets {
    uint64_t start, factor;
    Secrets() {
        std::random_device chance;
        auto draw = [&] { return uint64_t{chance()} << 32 | chance(); };
        start = draw();
        factor = draw() | 1;
    }
};

// Both halves of the product: the lower one alone lets one guess which texts fall together, whatever the factor is.
uint64_t mix(uint64_t word, uint64_t factor) {
    __extension__ using Product = unsigned __int128;
    const Product product = Product{word} * factor;
    return static_cast<uint64_t>(product) ^ static_cast<uint64_t>(product >> 64);
}

template <class Word>
uint64_t read(const char* text) {
    Word word;
    std::memcpy(&word, text, sizeof word);
    return word;
}

}  // namespace

size_t TextHash::operator()(std::string_view text) const {
    static const Secrets secrets;  // tables are filled before main(), too
    const char* next = text.data();
    size_t left = text.size();
    uint64_t hash = secrets.start ^ left;
    for (; left > 8; left -= 8, next += 8) hash = mix(hash ^ read<uint64_t>(next), secrets.factor);
    uint64_t last = 0;
    if (left >= 4)
        last = read<uint32_t>(next) << 32 | read<uint32_t>(next + left - 4);
    else
        for (; left > 0; --left) last = last << 8 | static_cast<uint8_t>(next[left - 1]);
    return mix(hash ^ last, secrets.factor);
}

}  // namespace stage
