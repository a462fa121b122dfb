#pragma once
#include <string>

#include "coe/RichTextField.h"
#include "stage/base/Value.h"

// The links to operations that the server offers, as the windows of NPCs and corpses list them.
namespace ui {

using namespace stage;

// One line, numbered from 1 on.
std::string numberedLink(int number, const std::string& command, const std::string& label);
// "event:op 0" and so on, each on a line of its own.
std::string operationLinks(const Value& operations, int firstNumber = 1);
// Shows a text with such links, as far apart as fingers need them, or as that height allows. Empty lines at
// its end are left out.
void showLinks(coe::RichTextField& text, std::string markup, double room);
// The element that a link names by its index; null for none.
Ref<Record> linkedRecord(const Value& list, const std::string& index);

}  // namespace ui
