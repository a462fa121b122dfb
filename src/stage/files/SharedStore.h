#pragma once
#include <string>

#include "stage/base/Value.h"

namespace stage {

// A small key/value store in the documents folder, one file a name. Values are nothing, booleans,
// numbers, texts, lists and records. Stores of the same name that live at the same time share their data.
class SharedStore : public Object {
public:
    explicit SharedStore(std::string name) : name_(std::move(name)) {}

    Record& data() { return *data_; }
    // Writes the file; a failure is an Error.
    void flush();
    void clear();

protected:
    // A missing or broken file reads as an empty store.
    void onMade() override;

private:
    std::string path() const;
    std::string name_;
    Ref<Record> data_;
};

}  // namespace stage
