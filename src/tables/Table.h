#pragma once

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/data/Value.h"

namespace game {

class Form;
class RowLines;
template <class T>
const Form& formOf();

/// A table as its form describes it, whatever its rows are: what reads it, checks it and finds it
/// by name works with this. Copies are cheap: they share the rows until one of them reads others.
class AnyTable {
public:
    AnyTable(std::string_view name, const Form& form) : mName(name), mForm(form) {}
    AnyTable(const AnyTable&) = default;
    AnyTable& operator=(const AnyTable&) = delete;

    std::string_view name() const { return mName; }
    /// Where its rows stand.
    std::string path() const { return "data/" + std::string(mName) + ".txt"; }
    const Form& form() const { return mForm; }
    std::size_t size() const { return rows().size(); }

    /// The key has to be of the table's own kind: 2 and "2" are different.
    bool has(const engine::Key& key) const { return row(key) != nullptr; }
    /// A field that holds a single number or text; nothing when there is no such row or field.
    engine::Value value(const engine::Key& key, std::string_view field) const;

    using Names = std::set<std::string, std::less<>>;

    /// Replaces all rows by those in `text`. With a mistake the table is empty afterwards, and the
    /// mistakes are returned, each with its place: "data/TB_sound.txt, line 7, row 26030001, loop:
    /// ...". Fields that only a newer version knows are passed over; where a row has lines for
    /// attributes, those are all that are not among `attributes`, if it is given.
    std::vector<std::string> read(std::string_view text, const Names* attributes = nullptr);
    /// The same for those who check what designers wrote: it minds more than a game in play, which
    /// has to live with what an update brings, notes where everything stands, and keeps the rows
    /// whatever is wrong with them.
    std::vector<std::string> proofread(std::string_view text, RowLines& lines);

    /// The row whose id is written so, or nothing.
    const void* rowWritten(std::string_view key) const;

    /// Lets all rows go.
    void clear();

    /// A row made by its form, and the way to end it.
    using RowPointer = std::unique_ptr<void, void (*)(void*)>;
    const std::vector<RowPointer>& rows() const { return mRows->all; }

protected:
    std::vector<int> ascendingIds() const;
    const void* row(int id) const {
        const auto found = mRows->byNumber.find(id);
        return found == mRows->byNumber.end() ? nullptr : found->second;
    }
    const void* row(std::string_view id) const {
        const auto found = mRows->byText.find(id);
        return found == mRows->byText.end() ? nullptr : found->second;
    }

private:
    friend class TableReader;
    struct TextHash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    struct Rows {
        std::vector<RowPointer> all;
        std::unordered_map<int, const void*> byNumber;
        std::unordered_map<std::string, const void*, TextHash, std::equal_to<>> byText;
    };

    const void* row(const engine::Key& key) const;
    /// A new row, or nothing when `key` is taken or of the wrong kind; `mistake` says which. Starts
    /// as a copy of `model` unless that is nothing.
    void* add(std::string_view key, const void* model, std::string& mistake);
    std::vector<std::string> take(std::string_view text, RowLines* lines, const Names* attributes);

    std::string_view mName;
    const Form& mForm;
    std::shared_ptr<Rows> mRows = std::make_shared<Rows>();
};

/// A table with rows of the type Row, looked up by a whole number or by a text. The rows are
/// constant and stay where they are until the tables end, so a row may be kept by its address.
///
///     if (const MonsterRow* monster = the<Tables>().TB_monster.find(id)) ...
template <class Row, class Id>
class Table : public AnyTable {
public:
    explicit Table(std::string_view name) : AnyTable(name, formOf<Row>()) {}

    /// The row under `id`, or nothing.
    const Row* find(Id id) const { return static_cast<const Row*>(row(id)); }

    /// The rows 1, 2, 3 and so on, up to the first number that has none.
    std::vector<const Row*> inOrder() const {
        std::vector<const Row*> found;
        while (const Row* next = find(static_cast<int>(found.size()) + 1)) found.push_back(next);
        return found;
    }

    /// All rows of a table with numbers for ids, the lowest id first.
    std::vector<const Row*> byId() const {
        std::vector<const Row*> found;
        for (const int id : ascendingIds()) found.push_back(find(id));
        return found;
    }

    /// Walks over every row, in no order to rely on.
    class Iterator {
    public:
        explicit Iterator(const RowPointer* at) : mAt(at) {}
        const Row& operator*() const { return *static_cast<const Row*>(mAt->get()); }
        Iterator& operator++() { return ++mAt, *this; }
        bool operator==(const Iterator&) const = default;

    private:
        const RowPointer* mAt;
    };
    Iterator begin() const { return Iterator(rows().data()); }
    Iterator end() const { return Iterator(rows().data() + rows().size()); }
};

}  // namespace game
