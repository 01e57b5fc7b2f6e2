#pragma once

#include <string_view>
#include <vector>

#include "engine/data/Value.h"
#include "src/tables/DropName.h"
#include "src/tables/Reader.h"
#include "src/tables/Table.h"

namespace game {

struct Field;

/// Is shown every number and text of a row, wherever it stands, as if it named a row or a file.
class References {
public:
    virtual ~References() = default;
    virtual void number(const Field& field, std::int64_t id) = 0;
    virtual void text(const Field& field, std::string_view id) = 0;
    /// A number that can't be an id. Those of attributes come behind their names.
    virtual void amount(const Field&, double) {}
};

/// One field of a record: how it is read, and what it refers to.
struct Field {
    std::string_view name;
    void (*read)(Reader&, std::string_view name, void* record);
    void (*visit)(const void* record, const Field&, References&);
    /// The value of a field that holds a single number or text, else nothing.
    engine::Value (*value)(const void* record);
    /// Takes every field that the form does not name, under its name.
    bool isOthers = false;
    std::vector<Word> words = {};
    /// "TB_armature", or "TB_attribute.key" for a field that is not the table's key; "tables" for
    /// the name of a table.
    std::vector<std::string_view> tables = {};
    /// "res/icon/role/{}" with the value in place of the brackets.
    std::vector<std::string_view> files = {};

    /// It is a list of records whose first parts have brackets.
    bool itemsBeginWithGroup = false;
    /// Names a movement of the armature that was named last.
    bool isMovement = false;
    /// The client never reads it.
    bool isForServers = false;
    /// What the record's first part has to be for this one to belong to it; empty: anything.
    std::string_view onlyIf = {};

    // What a proofreader minds, while a game in play takes any number and text.
    /// Numbers that have no word are right too.
    bool hasOtherNumbers = false;
    /// What the number counts, such as "percent"; may be empty.
    std::string_view unit = {};
    double least = -std::numeric_limits<double>::infinity();
    double most = std::numeric_limits<double>::infinity();
    /// How many things the list or map may hold; 0 any number.
    std::size_t leastItems = 0;
    std::size_t mostItems = 0;
    /// Every row has to write it.
    bool isNeeded = false;
    /// No two rows have the same text.
    bool isOwn = false;
    /// From one of the table's steps to the next it never gets less.
    bool isRising = false;
    /// Players read it.
    bool isShown = false;

    bool hasWordFor(std::int64_t number) const;
    /// "a number from 0 to 100 (percent)"
    std::string expected() const;

    bool isReference() const { return !tables.empty() || !files.empty(); }
};

/// How the rows of a table are numbered: one for each number, without a gap.
struct Steps {
    std::string_view field = {};
    /// -1: wherever they begin.
    int first = 0;
    /// 0: wherever they end.
    int last = 0;
    /// The rows with the same value here have numbers of their own; may be empty.
    std::string_view each = {};
};

/// The fields of a record in their order. There is one form for each record and each table.
class Form {
public:
    /// A new record, like `model` unless that is nothing.
    using Make = AnyTable::RowPointer (*)(const void* model);

    Form(std::string_view name, Make make, std::vector<Field> fields, Steps steps = {},
         bool mayBeEmpty = false);

    std::string_view name() const { return mName; }
    AnyTable::RowPointer make(const void* model) const { return mMake(model); }
    /// The field called `name`, or the one that takes all others, or nothing.
    const Field* find(std::string_view name) const;
    /// The field at a place counted from 0, or nothing. Those that don't belong to what the first
    /// part of `record` is are passed over.
    const Field* at(std::size_t place, const void* record) const;
    std::size_t placeOf(const Field& field) const {
        return static_cast<std::size_t>(&field - mFields.data());
    }
    const std::vector<Field>& fields() const { return mFields; }
    const Steps& steps() const { return mSteps; }
    /// Whether the game does without the table's rows.
    bool mayBeEmpty() const { return mMayBeEmpty; }

private:
    std::string_view mName;
    Make mMake;
    std::vector<Field> mFields;
    Steps mSteps;
    bool mMayBeEmpty;
    const Field* mOthers = nullptr;
};

template <class Record>
AnyTable::RowPointer makeRecord(const void* model) {
    return {model == nullptr ? new Record() : new Record(*static_cast<const Record*>(model)),
            [](void* record) { delete static_cast<Record*>(record); }};
}

// What the fields of a record refer to, found in whatever they hold.

inline void visitValue(std::int64_t id, const Field& field, References& to) {
    to.number(field, id);
}
inline void visitValue(int id, const Field& field, References& to) {
    to.number(field, id);
}
inline void visitValue(const std::string& id, const Field& field, References& to) {
    to.text(field, id);
}
inline void visitValue(const Attributes& values, const Field& field, References& to) {
    for (const auto& [name, number] : values) {
        to.text(field, name);
        to.amount(field, number);
    }
}
inline void visitValue(const DropName& name, const Field& field, References& to) {
    for (const std::string& table : name.tables()) to.text(field, table);
}
inline void visitValue(bool, const Field&, References&) {}
inline void visitValue(double amount, const Field& field, References& to) {
    to.amount(field, amount);
}
inline void visitValue(float amount, const Field& field, References& to) {
    to.amount(field, amount);
}
inline void visitValue(const GridCell&, const Field&, References&) {}
inline void visitValue(const ChancePerMillion&, const Field&, References&) {}
inline void visitValue(const PipeText&, const Field&, References&) {}
inline void visitValue(const engine::Point&, const Field&, References&) {}
inline void visitValue(const engine::Size&, const Field&, References&) {}
inline void visitValue(const engine::Rect&, const Field&, References&) {}

template <class T>
void visitValue(const std::optional<T>& value, const Field& field, References& to) {
    if (value) visitValue(*value, field, to);
}

template <class T>
void visitValue(const std::vector<T>& values, const Field& field, References& to) {
    for (const T& value : values) visitValue(value, field, to);
}

/// A map refers with its keys; its values only when they are records.
template <class K, class T>
void visitValue(const std::map<K, T>& values, const Field& field, References& to) {
    for (const auto& [key, value] : values) {
        if (field.isReference()) visitValue(key, field, to);
        if constexpr (isGroup<T>) visitValue(value, Field{}, to);
    }
}

template <class T>
void visitValue(const T& record, const Field&, References& to) {
    for (const Field& field : formOf<T>().fields()) field.visit(&record, field, to);
}

template <class T>
engine::Value plainValue(const T& value) {
    if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) return value;
    return {};
}

template <class Owner, class T>
Owner ownerOf(T Owner::*);

/// Reads a value in place of the one that a row has taken over from another.
template <class T>
void replaceValue(Reader& reader, T& value) {
    value = T();
    readValue(reader, value);
}

/// Describes the member `Member` of a record under the name that the tables use.
template <auto Member>
Field field(std::string_view name) {
    using Record = decltype(ownerOf(Member));
    return {
        .name = name,
        .read = [](Reader& reader, std::string_view,
                   void* record) { replaceValue(reader, static_cast<Record*>(record)->*Member); },
        .visit =
            [](const void* record, const Field& field, References& to) {
                visitValue(static_cast<const Record*>(record)->*Member, field, to);
            },
        .value =
            [](const void* record) {
                return plainValue(static_cast<const Record*>(record)->*Member);
            }};
}

inline double& entryOf(Attributes& values, std::string_view name) {
    return values.at(name);
}
template <class T>
T& entryOf(std::map<std::string, T>& values, std::string_view name) {
    return values[std::string(name)];
}

/// Describes the member that takes every field the record does not name.
template <auto Member>
Field otherFields(std::string_view name) {
    using Record = decltype(ownerOf(Member));
    Field others = field<Member>(name);
    others.isOthers = true;
    others.read = [](Reader& reader, std::string_view name, void* record) {
        replaceValue(reader, entryOf(static_cast<Record*>(record)->*Member, name));
    };
    return others;
}

}  // namespace game
