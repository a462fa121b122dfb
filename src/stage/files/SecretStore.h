#pragma once
#include <optional>
#include <string>

#include "stage/base/Bytes.h"

namespace stage {

// Keeps secrets encrypted and authenticated in the documents folder; the key lies in a file that
// only its owner can read. A changed or foreign entry reads as none.
class SecretStore {
public:
    static std::optional<Bytes> get(const std::string& name);
    static void set(const std::string& name, ByteView secret);
    static void remove(const std::string& name);
};

}  // namespace stage
