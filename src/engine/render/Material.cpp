/*
 * Stores shader values in a plain list that is searched by name id. Getters go through Find and
 * fall back to defaults, while setters go through Place, which adds what is missing. Materials
 * inherit this store, and the shader globals are one more instance of it.
 */
#include "engine/render/Material.h"

#include "base/Numbers.h"
#include "base/Statics.h"

namespace engine {

const ShaderValues::Value* ShaderValues::Find(NameId id) const {
    for (const Value& value : values_) {
        // Files hold only the name, so the id is worked out on the first search and kept.
        if (!value.id) value.id = NameId(value.name);
        // Id 0 marks an entry without an id yet, so it must never count as a match.
        if (value.id == id && id != 0) return &value;
    }
    return nullptr;
}

// The reference holds only until the next new value, which may move the whole list.
ShaderValues::Value& ShaderValues::Place(NameId id) {
    if (id == 0) throw base::ArgumentError("a shader value without a name");
    if (const Value* value = Find(id)) return const_cast<Value&>(*value);
    Value& value = values_.emplace_back();
    value.id = id;
    return value;
}

int ShaderValues::GetInt(NameId id) const { return base::ToInt32(GetFloat(id)); }

base::Vec4 ShaderValues::GetVector(NameId id) const {
    const Value* value = Find(id);
    float numbers[4] = {};
    // Takes at most four numbers and leaves the rest 0: a float 5 reads as (5, 0, 0, 0), a matrix
    // as its first four numbers.
    if (value) std::copy_n(value->numbers.begin(), std::min<std::size_t>(value->numbers.size(), 4), numbers);
    return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

base::Color ShaderValues::GetColor(NameId id) const {
    const base::Vec4 v = GetVector(id);
    return {v.x, v.y, v.z, v.w};
}

Matrix ShaderValues::GetMatrix(NameId id) const {
    const Value* value = Find(id);
    Matrix matrix;
    // An entry with any other count, such as a colour, gives the default matrix rather than a
    // partly filled one.
    if (value && value->numbers.size() == 16) std::copy_n(value->numbers.begin(), 16, matrix.m[0]);
    return matrix;
}

Texture* ShaderValues::GetTexture(NameId id) const {
    const Value* value = Find(id);
    return value ? value->texture.Get() : nullptr;
}

Vec2 ShaderValues::GetTextureScale(NameId id) const {
    const Value* value = Find(id);
    return value ? value->scale : Vec2{1, 1};
}

Vec2 ShaderValues::GetTextureOffset(NameId id) const {
    const Value* value = Find(id);
    return value ? value->offset : Vec2{};
}

bool ShaderValues::HasKeyword(std::string_view keyword) const {
    return std::find(keywords_.begin(), keywords_.end(), keyword) != keywords_.end();
}

void ShaderValues::SetKeyword(const std::string& keyword, bool on) {
    // Erasing first keeps a keyword that is switched on twice from being listed twice.
    std::erase(keywords_, keyword);
    if (on) keywords_.push_back(keyword);
}

ShaderValues& Shader::Globals() {
    static base::StaticSlot<ShaderValues, base::ResetStage::Engine> slot;
    return slot.Get();
}

Material* Material::Copy() const {
    auto* copy = NewAsset<Material>();
    copy->SetName(Name());
    copy->CopyFrom(*this);
    return copy;
}

void Material::CopyFrom(const Material& other) {
    shader = other.shader;
    // Assigns only the part with the values, so the name stays. Values and keywords that the other
    // lacks are gone afterwards.
    static_cast<ShaderValues&>(*this) = other;
}

} // namespace engine
