/*
 * Keeps an error's text in std::runtime_error and its code beside it.
 */
#include "stage/base/Error.h"

namespace stage {

Error::Error(const std::string& text, int code) : std::runtime_error(text), code_(code) {}
Error::~Error() = default;

}  // namespace stage
