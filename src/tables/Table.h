#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "src/tables/Form.h"

namespace game {

/// What every table can do, whatever its rows are. Data that names a table finds it this way.
class AnyTable {
public:
    explicit AnyTable(std::string_view name, const Form& form) : mName(name), mForm(form) {}
    virtual ~AnyTable() = default;
    AnyTable(const AnyTable&) = delete;
    AnyTable& operator=(const AnyTable&) = delete;

    std::string_view name() const { return mName; }
    const Form& form() const { return mForm; }

    /// A field that holds a single number or text; nothing when there is no such row or field.
    /// The key has to be of the table's own kind: 2 and "2" are different.
    engine::Value value(const engine::Key& key, std::string_view field) const;
    bool has(const engine::Key& key) const { return row(key) != nullptr; }
    /// All rows in the order of the file, as their form describes them.
    virtual std::vector<const void*> allRows() const = 0;
    virtual std::size_t size() const = 0;

    /// Replaces all rows by those in `text`. With a mistake the table is empty afterwards, and the
    /// mistakes are returned, each with its place: "data/TB_sound.txt, line 7, row 26030001, loop: ...".
    std::vector<std::string> read(std::string_view text);

protected:
    virtual const void* row(const engine::Key& key) const = 0;
    virtual void clear() = 0;
    /// A new row, or nothing when `key` is taken or of the wrong kind; `mistake` says which. Starts
    /// as a copy of the row `like` unless that is empty.
    virtual void* add(std::string_view key, std::string_view like, std::string& mistake) = 0;

private:
    friend class TableText;
    std::string_view mName;
    const Form& mForm;
};

template <class Row, class Key>
Row rowOf(Key Row::*);
template <class Row, class Key>
Key keyOf(Key Row::*);

struct TextHash : std::hash<std::string_view> {
    using is_transparent = void;
};

/// The rows of one table. They are constant and stay where they are until the tables end, so a row
/// may be kept by its address.
///
///     if (const MonsterRow* monster = the<Tables>().TB_monster.find(id)) ...
template <auto KeyMember>
class Table : public AnyTable {
public:
    using Row = decltype(rowOf(KeyMember));
    using Key = decltype(keyOf(KeyMember));
    /// What a row is looked up by.
    using Id = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, int>;

    explicit Table(std::string_view name) : AnyTable(name, formOf<Row>()) {}

    /// The row under `id`, or nothing.
    const Row* find(Id id) const {
        const auto found = mIndex.find(id);
        return found == mIndex.end() ? nullptr : found->second;
    }
    /// The rows 1, 2, 3 and so on, up to the first number that has none.
    std::vector<const Row*> inOrder() const
        requires std::is_same_v<Id, int>
    {
        std::vector<const Row*> rows;
        while (const Row* row = find(static_cast<int>(rows.size()) + 1)) rows.push_back(row);
        return rows;
    }

    /// Every row, in no order to rely on.
    auto begin() const { return mRows.begin(); }
    auto end() const { return mRows.end(); }
    std::size_t size() const override { return mRows.size(); }
    std::vector<const void*> allRows() const override {
        std::vector<const void*> rows;
        for (const Row& row : mRows) rows.push_back(&row);
        return rows;
    }

private:
    const void* row(const engine::Key& key) const override {
        if (key.isNumber() == std::is_same_v<Key, std::string>) return nullptr;
        if constexpr (std::is_same_v<Key, std::string>) {
            return find(key.text());
        } else {
            return std::in_range<int>(key.whole()) ? find(static_cast<int>(key.whole())) : nullptr;
        }
    }

    void clear() override {
        mIndex.clear();
        mRows.clear();
    }

    void* add(std::string_view keyText, std::string_view like, std::string& mistake) override {
        Key key = readKey(keyText, mistake);
        const Row* model = like.empty() ? nullptr : find(readKey(like, mistake));
        if (mistake.empty() && !like.empty() && model == nullptr) {
            mistake = "expected a row that stands further up behind \"like\", but there is no " + std::string(like);
        }
        if (mistake.empty() && find(key) != nullptr) mistake = "expected every row once, but this one stood before";
        if (!mistake.empty()) return nullptr;
        Row& row = model == nullptr ? mRows.emplace_back() : mRows.emplace_back(*model);
        row.*KeyMember = key;
        mIndex.emplace(std::move(key), &row);
        return &row;
    }

    static Key readKey(std::string_view text, std::string& mistake) {
        Reader reader(text);
        Key key{};
        readValue(reader, key);
        if (mistake.empty()) mistake = reader.finish();
        return key;
    }

    std::deque<Row> mRows;
    std::unordered_map<Key, const Row*,
                       std::conditional_t<std::is_same_v<Key, std::string>, TextHash, std::hash<Key>>,
                       std::equal_to<>>
        mIndex;
};

}  // namespace game
