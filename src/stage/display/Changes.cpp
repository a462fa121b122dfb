/*
 * Keeps one counter: captured() returns its value and then raises it, so a drawing stamped 1 is
 * outdated by changes stamped 2.
 */
#include "stage/display/Changes.h"

namespace stage {

namespace {
uint64_t stamp = 1;
}

uint64_t Changes::now() { return stamp; }
uint64_t Changes::captured() { return stamp++; }

}  // namespace stage
