/*
 * Implements a dynamic value as a type tag beside a union, with the counted text and the keyed
 * record that go with it. The tag decides which member of the union is valid and, when a value is
 * copied or destroyed, whose count changes. Conversions fall back on the caller's `absent` and
 * lookups on the shared `nothing`, so a value of the wrong type raises no error. A Record keeps
 * its entries in one array in order of insertion; larger ones add a table of hashed slots that
 * hold positions in that array, so moving entries means refilling the slots.
 */
#include "stage/base/Value.h"

#include <cmath>
#include <cstring>
#include <new>

#include "stage/base/Numbers.h"
#include "stage/base/TextHash.h"

namespace stage {

// One allocation: the header, then the characters.
struct SharedText::Data {
    uint32_t count;
    uint32_t length;
    // The characters start right behind the header and have no NUL at their end, so `length` is
    // the only mark of where they stop.
    char* characters() { return reinterpret_cast<char*>(this + 1); }

    // The count of 1 belongs to the caller, who must store the pointer or drop it.
    static Data* make(std::string_view text) {
        if (text.size() > UINT32_MAX) throw Error("a text is too long");
        auto* data = static_cast<Data*>(::operator new(sizeof(Data) + text.size()));
        data->count = 1;
        data->length = static_cast<uint32_t>(text.size());
        // An empty view may hold a null pointer, which memcpy must not get even for zero bytes.
        if (!text.empty()) std::memcpy(data->characters(), text.data(), text.size());
        return data;
    }
    static void drop(Data* data) {
        if (data && --data->count == 0) ::operator delete(data);
    }
    std::string_view view() { return {characters(), length}; }
};

SharedText::SharedText(std::string_view text) : data_(Data::make(text)) {}
SharedText::SharedText(const SharedText& other) : data_(other.data_) {
    if (data_) ++data_->count;
}
SharedText::SharedText(SharedText&& other) noexcept : data_(std::exchange(other.data_, nullptr)) {}
SharedText::~SharedText() { Data::drop(data_); }
SharedText& SharedText::operator=(SharedText other) noexcept {
    std::swap(data_, other.data_);
    return *this;
}
std::string_view SharedText::view() const { return data_ ? data_->view() : std::string_view(); }

const Value Value::nothing;

Value::Value(std::string_view text) : type_(Type::text) { data_.text = SharedText::Data::make(text); }

// Takes over the reference that `text` holds, so the count stays as it is. A SharedText without
// data becomes nothing, not the empty text.
Value::Value(SharedText text) {
    if (!text) return;
    type_ = Type::text;
    data_.text = std::exchange(text.data_, nullptr);
}

Value::Value(Object* object, Type type) {
    if (!object) return;
    type_ = type;
    data_.object = object;
    Ref<Object>::hold(object);
}

// The comparison with Type::list relies on the order of the enum: list and the types after it keep
// an Object in the union.
Value::Value(const Value& other) : data_(other.data_), type_(other.type_) {
    if (type_ == Type::text)
        ++data_.text->count;
    else if (type_ >= Type::list)
        Ref<Object>::hold(data_.object);
}

// The other's union still holds the pointer, but with its type set to nothing its destructor
// leaves the count alone.
Value::Value(Value&& other) noexcept : data_(other.data_), type_(std::exchange(other.type_, Type::nothing)) {}

Value::~Value() {
    if (type_ == Type::text)
        SharedText::Data::drop(data_.text);
    else if (type_ >= Type::list)
        Ref<Object>::drop(data_.object);
}

// The old content leaves with `other`, after this value already holds the new one; a destructor
// set off by that finds the assignment done.
Value& Value::operator=(Value other) noexcept {
    std::swap(data_, other.data_);
    std::swap(type_, other.type_);
    return *this;
}

bool Value::truthy() const {
    switch (type_) {
        case Type::nothing:
            return false;
        case Type::boolean:
            return data_.boolean;
        case Type::number:
            return data_.number != 0 && !std::isnan(data_.number);
        case Type::text:
            return data_.text->length > 0;
        default:
            return true;
    }
}

double Value::num(double absent) const {
    double number = absent;
    if (type_ == Type::boolean)
        number = data_.boolean;
    else if (type_ == Type::number)
        number = data_.number;
    else if (type_ == Type::text)
        number = textNumber(data_.text->view());
    // Covers both unreadable texts and a stored not-a-number: with `absent` 5, "12" gives 12 and
    // "x" gives 5.
    return std::isnan(number) ? absent : number;
}

int32_t Value::integer(int32_t absent) const { return whole(num(absent)); }
int64_t Value::integer64(int64_t absent) const {
    // Asks with NAN instead of passing `absent` through a double, which would round large ones:
    // 9007199254740993 would come back as 9007199254740992.
    double number = num(NAN);
    return std::isnan(number) ? absent : whole64(number);
}

std::string Value::str(std::string_view absent) const {
    switch (type_) {
        case Type::boolean:
            return data_.boolean ? "true" : "false";
        case Type::number:
            return numberText(data_.number);
        case Type::text:
            return std::string(data_.text->view());
        default:
            return std::string(absent);
    }
}

// The view points into the shared text and is valid only while some value or key still holds it.
std::string_view Value::view() const { return type_ == Type::text ? data_.text->view() : std::string_view(); }

List* Value::list() const { return type_ == Type::list ? static_cast<List*>(data_.object) : nullptr; }
Record* Value::record() const { return type_ == Type::record ? static_cast<Record*>(data_.object) : nullptr; }
Object* Value::object() const { return type_ >= Type::list ? data_.object : nullptr; }

const Value& Value::operator[](size_t index) const {
    const List* items = list();
    return items ? items->get(index) : nothing;
}

const Value& Value::operator[](std::string_view key) const {
    const Record* entries = record();
    return entries ? entries->get(key) : nothing;
}

// Nothing is converted: the number 1 and the text "1" differ. Not-a-number differs even from
// itself.
bool Value::equals(const Value& other) const {
    if (type_ != other.type_) return false;
    switch (type_) {
        case Type::nothing:
            return true;
        case Type::boolean:
            return data_.boolean == other.data_.boolean;
        case Type::number:
            return data_.number == other.data_.number;
        case Type::text:
            return data_.text->view() == other.data_.text->view();
        default:
            return data_.object == other.data_.object;
    }
}

Record::Record(std::initializer_list<std::pair<std::string_view, Value>> entries) {
    for (const auto& [key, value] : entries) set(key, value);
}

// The reference may point into the entries, so setting a new key can leave it dangling.
const Value& Record::get(std::string_view key) const {
    size_t position = find(key);
    return position == none ? Value::nothing : entries_[position].value;
}

// A key that is present keeps its place and only changes its value; one that was removed before
// comes back at the end.
void Record::set(std::string_view key, Value value) {
    size_t position = find(key);
    if (position != none)
        entries_[position].value = std::move(value);
    else {
        entries_.push_back({SharedText(key), std::move(value)});
        index(entries_.size() - 1);
    }
}

void Record::set(const SharedText& key, Value value) {
    size_t position = find(key.view());
    if (position != none)
        entries_[position].value = std::move(value);
    else {
        // An entry whose key has no data counts as removed, so such a key is stored as an empty
        // text with data.
        entries_.push_back({key ? key : SharedText(std::string_view()), std::move(value)});
        index(entries_.size() - 1);
    }
}

bool Record::remove(std::string_view key) {
    size_t position = find(key);
    if (position == none) return false;
    // Leaves a hole, so the other positions and the slots stay valid. The old key and value die on
    // return, when removed_ is already right, in case a destructor comes back to this record.
    Entry gone = std::exchange(entries_[position], Entry());
    ++removed_;
    return true;
}

void Record::clear() {
    // The entries are destroyed on return, when the record is already empty for whatever their
    // destructors call.
    std::vector<Entry> gone;
    std::swap(gone, entries_);
    slots_.clear();
    removed_ = 0;
}

Ref<Record> Record::copy() const {
    auto twin = make<Record>();
    for (const Entry& entry : *this) twin->set(entry.key, entry.value);
    return twin;
}

namespace {
constexpr size_t smallRecord = 8;
constexpr TextHash hashOf;
}  // namespace

size_t Record::find(std::string_view key) const {
    // Having no slots means at most eight entries, few enough to compare one by one.
    if (slots_.empty()) {
        for (size_t i = 0; i < entries_.size(); ++i)
            if (entries_[i].key && entries_[i].key.view() == key) return i;
        return none;
    }
    size_t mask = slots_.size() - 1;
    // A slot holds position + 1, with 0 for a free one, which ends the search. The mask replaces a
    // division because the table's size is a power of two. A slot that leads to a removed entry
    // doesn't end the search, since the key may lie behind it.
    for (size_t slot = hashOf(key) & mask; slots_[slot]; slot = (slot + 1) & mask) {
        const Entry& entry = entries_[slots_[slot] - 1];
        if (entry.key && entry.key.view() == key) return slots_[slot] - 1;
    }
    return none;
}

void Record::index(size_t position) {
    if (entries_.size() <= smallRecord) return;
    // Keeps at least half of the slots free, so the searches for a free slot come to an end. With
    // nine entries and no slots yet, 18 > 0 leads to reindex(), which passes over 32, being less
    // than 36, and takes 64.
    if (entries_.size() * 2 > slots_.size()) return reindex();
    size_t mask = slots_.size() - 1;
    size_t slot = hashOf(entries_[position].key.view()) & mask;
    while (slots_[slot]) slot = (slot + 1) & mask;
    slots_[slot] = static_cast<uint32_t>(position + 1);
}

void Record::reindex() {
    // Removed entries keep their places, so that a walk that is under way stays true; only when
    // they are the majority are they dropped.
    if (removed_ * 2 > entries_.size()) {
        // This shifts positions, which makes the old slots useless; all of them are filled anew
        // below.
        std::erase_if(entries_, [](const Entry& entry) { return !entry.key; });
        removed_ = 0;
    }
    size_t size = 32;
    while (size < entries_.size() * 4) size *= 2;
    slots_.assign(size, 0);
    for (size_t i = 0; i < entries_.size(); ++i) {
        // Holes get no slot, so searches no longer pass through them after this.
        if (!entries_[i].key) continue;
        size_t slot = hashOf(entries_[i].key.view()) & (size - 1);
        while (slots_[slot]) slot = (slot + 1) & (size - 1);
        slots_[slot] = static_cast<uint32_t>(i + 1);
    }
}

}  // namespace stage
