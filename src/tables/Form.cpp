#include "src/tables/Form.h"

namespace game {

Form::Form(std::string_view name, Make make, std::vector<Field> fields)
    : mName(name), mMake(make), mFields(std::move(fields)) {
    if (!mFields.empty() && mFields.back().isOthers) mOthers = &mFields.back();
}

const Field* Form::find(std::string_view name) const {
    for (const Field& field : mFields) {
        if (field.name == name && !field.isOthers) return &field;
    }
    return mOthers;
}

const Field* Form::at(std::size_t place) const {
    return place < mFields.size() && !mFields[place].isOthers ? &mFields[place] : nullptr;
}

template <>
const Form& formOf<engine::Point>() {
    static const Form form("a point (x, y)", makeRecord<engine::Point>,
                           {field<&engine::Point::x>("x"), field<&engine::Point::y>("y")});
    return form;
}

template <>
const Form& formOf<engine::Size>() {
    static const Form form(
        "a size (width, height)", makeRecord<engine::Size>,
        {field<&engine::Size::width>("width"), field<&engine::Size::height>("height")});
    return form;
}

template <>
const Form& formOf<engine::Rect>() {
    static const Form form(
        "an area (x, y, width, height)", makeRecord<engine::Rect>,
        {field<&engine::Rect::x>("x"), field<&engine::Rect::y>("y"),
         field<&engine::Rect::width>("width"), field<&engine::Rect::height>("height")});
    return form;
}

/// Attributes are lines of the row they belong to, so by themselves they have no fields.
template <>
const Form& formOf<Attributes>() {
    static const Form form("attributes", makeRecord<Attributes>, {});
    return form;
}

}  // namespace game
