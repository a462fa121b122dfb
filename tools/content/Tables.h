#pragma once
#include <string>

#include "stage/base/Bytes.h"
#include "stage/base/Value.h"

// Writes the definition tables that the client reads: "config.o", "defs.o".
namespace content {

// YAML or JSON: what is not in quotation marks can be a number, true, false or null; all else is text.
// An Error names the line.
stage::Value readYaml(const std::string& text);

stage::Bytes writeAmf3(const stage::Value& value);
stage::Bytes writeTables(const stage::Value& tables);

}  // namespace content
