/*
 * Describes how records are written in the tables: which fields a form has, which values they take
 * and how to name that in an error. `find` serves records written with names, `at` those written
 * by position. The `formOf` specialisations at the end build the forms of the engine's geometry
 * types and of Attributes.
 */
#include "src/tables/Form.h"

#include <algorithm>
#include <cmath>

namespace game {

bool Field::hasWordFor(std::int64_t number) const {
    // Words restrict a number only if the field has some and admits no others.
    return hasOtherNumbers || words.empty() ||
           std::ranges::any_of(words, [&](const Word& word) { return word.number == number; });
}

std::string Field::expected() const {
    const auto listed = [](const auto& names, const char* between) {
        std::string text;
        for (const std::string_view name : names)
            text += (text.empty() ? "" : between) + std::string(name);
        return text;
    };
    // The most telling description wins: words first, then tables, files, shown text and at last
    // the range.
    if (!words.empty()) {
        std::vector<std::string_view> names;
        for (const Word& word : words) names.push_back(word.text);
        return (hasOtherNumbers ? "a number or one of: " : "one of: ") + listed(names, ", ");
    }
    if (!tables.empty()) return "a row of " + listed(tables, " or ");
    if (!files.empty()) return "a file";
    // An infinite bound means there is none on that side.
    const bool hasLeast = std::isfinite(least), hasMost = std::isfinite(most);
    if (isShown) return "words for the players";
    if (!hasLeast && !hasMost) return "a value";
    std::string text = "a number ";
    if (hasLeast && hasMost) {
        text += "from " + engine::numberText(least) + " to " + engine::numberText(most);
    } else {
        // With a least of 0, no most and the unit "s" this gives "a number of 0 or more (s)".
        text += "of " + engine::numberText(hasLeast ? least : most) +
                (hasLeast ? " or more" : " or less");
    }
    return unit.empty() ? text : text + " (" + std::string(unit) + ")";
}

Form::Form(std::string_view name, Make make, std::vector<Field> fields, Steps steps,
           bool mayBeEmpty)
    : mName(name), mMake(make), mFields(std::move(fields)), mSteps(steps), mMayBeEmpty(mayBeEmpty) {
    // The field for all other names counts only in last place. The pointer goes into `mFields`,
    // which must not be changed after this.
    if (!mFields.empty() && mFields.back().isOthers) mOthers = &mFields.back();
}

const Field* Form::find(std::string_view name) const {
    for (const Field& field : mFields) {
        if (field.name == name && !field.isOthers) return &field;
    }
    // An unknown name falls to the field for others, or gives null if the form has none.
    return mOthers;
}

const Field* Form::at(std::size_t place, const void* record) const {
    const auto belongs = [&](const Field& field) {
        // A conditional field belongs when the record's first field has the wanted text, so that
        // one must be read into the record before later places are asked for.
        return field.onlyIf.empty() || field.onlyIf == mFields.front().value(record).text();
    };
    while (place < mFields.size() && !belongs(mFields[place])) ++place;
    // Null past the end and also for the field for others, which has no position of its own.
    return place < mFields.size() && !mFields[place].isOthers ? &mFields[place] : nullptr;
}

template <>
const Form& formOf<engine::Point>() {
    // Built at the first call and shared from then on, so the returned reference stays valid. The
    // order of the fields is the order of the written values.
    static const Form form("a point (x, y)", makeRecord<engine::Point>,
                           {field<&engine::Point::x>("x"), field<&engine::Point::y>("y")});
    return form;
}

/// Of a length.
Field notBelowNothing(Field field) {
    field.least = 0;
    return field;
}

template <>
const Form& formOf<engine::Size>() {
    static const Form form("a size (width, height)", makeRecord<engine::Size>,
                           {notBelowNothing(field<&engine::Size::width>("width")),
                            notBelowNothing(field<&engine::Size::height>("height"))});
    return form;
}

template <>
const Form& formOf<engine::Rect>() {
    // The corner may lie at negative coordinates; only the lengths are bounded, and 0 is allowed.
    static const Form form("an area (x, y, width, height)", makeRecord<engine::Rect>,
                           {field<&engine::Rect::x>("x"), field<&engine::Rect::y>("y"),
                            notBelowNothing(field<&engine::Rect::width>("width")),
                            notBelowNothing(field<&engine::Rect::height>("height"))});
    return form;
}

/// Attributes are lines of the row they belong to, so by themselves they have no fields.
template <>
const Form& formOf<Attributes>() {
    static const Form form("attributes", makeRecord<Attributes>, {});
    return form;
}

}  // namespace game
