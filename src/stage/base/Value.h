#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "stage/base/Object.h"

namespace stage {

class List;
class Record;

// A counted text that never changes: keys and texts of values share one.
class SharedText {
public:
    SharedText() = default;
    SharedText(std::string_view text);
    SharedText(const SharedText& other);
    SharedText(SharedText&& other) noexcept;
    ~SharedText();
    SharedText& operator=(SharedText other) noexcept;

    std::string_view view() const;
    explicit operator bool() const { return data_ != nullptr; }
    friend bool operator==(const SharedText& a, const SharedText& b) {
        return a.data_ == b.data_ || a.view() == b.view();
    }

private:
    friend class Value;
    struct Data;
    Data* data_ = nullptr;
};

// The one dynamic value. Lists, records and objects are shared by reference and changed in place.
// The reading operations suit any value, so that data from outside needs no checks of its own.
class Value {
public:
    enum class Type : uint8_t { nothing, boolean, number, text, list, record, object };

    Value() = default;
    Value(std::nullptr_t) {}
    template <class T, std::enable_if_t<std::is_arithmetic_v<T>, int> = 0>
    Value(T value) {
        if constexpr (std::is_same_v<T, bool>) {
            type_ = Type::boolean;
            data_.boolean = value;
        } else {
            type_ = Type::number;
            data_.number = static_cast<double>(value);
        }
    }
    Value(const char* text) : Value(std::string_view(text)) {}
    Value(const std::string& text) : Value(std::string_view(text)) {}
    Value(std::string_view text);
    Value(SharedText text);
    template <class T, std::enable_if_t<std::is_base_of_v<Object, T>, int> = 0>
    Value(const Ref<T>& object) : Value(static_cast<Object*>(object.get()), typeOf<T>()) {}
    template <class T, std::enable_if_t<std::is_base_of_v<Object, T>, int> = 0>
    Value(T* object) : Value(static_cast<Object*>(object), typeOf<T>()) {}
    Value(const Value& other);
    Value(Value&& other) noexcept;
    ~Value();
    Value& operator=(Value other) noexcept;

    Type type() const { return type_; }
    bool isNothing() const { return type_ == Type::nothing; }
    bool isNumber() const { return type_ == Type::number; }
    bool isText() const { return type_ == Type::text; }

    // False for nothing, false, 0, not-a-number and the empty text.
    bool truthy() const;
    // The value as a number; texts are read; `absent` for nothing, for what is no number and for objects.
    double num(double absent = 0) const;
    // The same, cut toward zero into the type's range.
    int32_t integer(int32_t absent = 0) const;
    int64_t integer64(int64_t absent = 0) const;
    // The value as text; numbers and booleans are written; `absent` for nothing, lists, records and objects.
    std::string str(std::string_view absent = {}) const;
    // The text itself, without a copy; empty for anything that is not a text.
    std::string_view view() const;

    // The referred thing, or null for a value of another type.
    List* list() const;
    Record* record() const;
    Object* object() const;
    template <class T>
    T* as() const {
        return dynamic_cast<T*>(object());
    }

    // Safe reading of what may not be there: gives nothing then.
    const Value& operator[](size_t index) const;
    const Value& operator[](std::string_view key) const;
    const Value& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    const Value& operator[](int index) const { return (*this)[static_cast<size_t>(index)]; }

    // Same type and same content; lists, records and objects by identity.
    friend bool operator==(const Value& a, const Value& b) { return a.equals(b); }

    static const Value nothing;

private:
    template <class T>
    static constexpr Type typeOf() {
        if constexpr (std::is_same_v<T, List>)
            return Type::list;
        else if constexpr (std::is_same_v<T, Record>)
            return Type::record;
        else
            return Type::object;
    }
    Value(Object* object, Type type);
    bool equals(const Value& other) const;

    union Data {
        bool boolean;
        double number;
        SharedText::Data* text;
        Object* object;
    } data_{.number = 0};
    Type type_ = Type::nothing;
};

class List : public Object {
public:
    List() = default;
    List(std::initializer_list<Value> values) : items(values) {}
    size_t size() const { return items.size(); }
    // Nothing beyond the end.
    const Value& get(size_t index) const { return index < items.size() ? items[index] : Value::nothing; }
    void add(Value value) { items.push_back(std::move(value)); }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }

    std::vector<Value> items;
};

// Key and value pairs in the order in which the keys were first set. "Absent" differs from nothing,
// 0 and "". Keys may be set and removed while the record is walked; added ones may then be seen.
class Record : public Object {
public:
    struct Entry {
        SharedText key;
        Value value;
    };

    Record() = default;
    Record(std::initializer_list<std::pair<std::string_view, Value>> entries);

    bool has(std::string_view key) const { return find(key) != none; }
    const Value& get(std::string_view key) const;
    void set(std::string_view key, Value value);
    void set(const SharedText& key, Value value);
    bool remove(std::string_view key);
    void clear();
    size_t size() const { return entries_.size() - removed_; }

    double num(std::string_view key, double absent = 0) const { return get(key).num(absent); }
    int32_t integer(std::string_view key, int32_t absent = 0) const { return get(key).integer(absent); }
    std::string str(std::string_view key, std::string_view absent = {}) const { return get(key).str(absent); }
    bool flag(std::string_view key) const { return get(key).truthy(); }
    List* list(std::string_view key) const { return get(key).list(); }
    Record* record(std::string_view key) const { return get(key).record(); }

    // A copy of the entries; lists and records within stay shared.
    Ref<Record> copy() const;

    class Iterator {
    public:
        Iterator(const Record& record, size_t index) : record_(&record), index_(index) { skip(); }
        const Entry& operator*() const { return record_->entries_[index_]; }
        const Entry* operator->() const { return &record_->entries_[index_]; }
        Iterator& operator++() {
            ++index_;
            skip();
            return *this;
        }
        bool operator!=(const Iterator& other) const { return !atEnd() || !other.atEnd(); }

    private:
        bool atEnd() const { return index_ >= record_->entries_.size(); }
        void skip() {
            while (!atEnd() && !record_->entries_[index_].key) ++index_;
        }
        const Record* record_;
        size_t index_;
    };
    Iterator begin() const { return {*this, 0}; }
    Iterator end() const { return {*this, SIZE_MAX}; }

private:
    static constexpr size_t none = SIZE_MAX;
    size_t find(std::string_view key) const;
    void index(size_t position);
    void reindex();

    std::vector<Entry> entries_;   // removed ones have no key, until the next tidying
    std::vector<uint32_t> slots_;  // open addressing, position + 1; only for larger records
    size_t removed_ = 0;
};

// makeRecord({{"id", id}, {"lv", 3}}) and makeList({1, 2, 3}).
inline Ref<Record> makeRecord(std::initializer_list<std::pair<std::string_view, Value>> entries) {
    return make<Record>(entries);
}
inline Ref<List> makeList(std::initializer_list<Value> values) { return make<List>(values); }

}  // namespace stage
