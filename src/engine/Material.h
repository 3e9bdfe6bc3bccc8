#pragma once

#include "base/Text.h"
#include "engine/Assets.h"
#include "engine/Matrix.h"

namespace engine {

/// Names a value of a shader, "_Color", by its text or by the hash of it; 0 names none.
class PropertyId {
public:
    constexpr PropertyId(int id) : id_(id) {}
    PropertyId(std::string_view name) : id_(name.empty() ? 0 : base::StringHash(name)) {}
    PropertyId(const std::string& name) : PropertyId(std::string_view(name)) {}
    PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
    constexpr operator int() const { return id_; }

private:
    int id_;
};

/// What shaders read, kept so that others can read it back. A value that was never set is 0, black or null.
class ShaderValues {
public:
    bool Has(PropertyId id) const { return Find(id); }

    float GetFloat(PropertyId id) const { return GetVector(id).x; }
    int GetInt(PropertyId id) const;
    base::Vec4 GetVector(PropertyId id) const;
    base::Color GetColor(PropertyId id) const;
    Matrix GetMatrix(PropertyId id) const;
    Texture* GetTexture(PropertyId id) const;
    Vec2 GetTextureScale(PropertyId id) const;
    Vec2 GetTextureOffset(PropertyId id) const;

    void SetFloat(PropertyId id, float value) { SetNumbers(id, &value, 1); }
    void SetInt(PropertyId id, int value) { SetFloat(id, static_cast<float>(value)); }
    void SetVector(PropertyId id, base::Vec4 value) { SetNumbers(id, &value.x, 4); }
    void SetColor(PropertyId id, base::Color value) { SetNumbers(id, &value.r, 4); }
    void SetMatrix(PropertyId id, const Matrix& value) { SetNumbers(id, value.m[0], 16); }
    void SetTexture(PropertyId id, Texture* texture) { Place(id).texture = texture; }
    void SetTextureScale(PropertyId id, Vec2 scale) { Place(id).scale = scale; }
    void SetTextureOffset(PropertyId id, Vec2 offset) { Place(id).offset = offset; }

    bool HasKeyword(std::string_view keyword) const;
    void SetKeyword(const std::string& keyword, bool on);

    template<class V>
    void Fields(V& v) {
        v("values", values_);
        v("keywords", keywords_);
    }

private:
    struct Value {
        std::string name;           // in files
        std::vector<float> numbers; // 1, 4 for a colour or vector, 16 for a matrix
        Ref<Texture> texture;
        Vec2 scale{1, 1}, offset;
        mutable int id = 0;

        template<class V>
        void Fields(V& v) {
            v("name", name);
            v("numbers", numbers);
            v("texture", texture);
            v("scale", scale);
            v("offset", offset);
        }
    };
    const Value* Find(PropertyId id) const;
    Value& Place(PropertyId id);
    void SetNumbers(PropertyId id, const float* numbers, std::size_t count) {
        Place(id).numbers.assign(numbers, numbers + count);
    }

    std::vector<Value> values_;
    std::vector<std::string> keywords_;
};

class Shader : public Asset {
public:
    bool supported = true;

    /// Read by the shaders of all materials.
    static ShaderValues& Globals();

    template<class V>
    void Fields(V& v) {
        v("supported", supported);
    }
};

/// How a surface looks. It has the values that its file gave it or that code set.
class Material : public Asset, public ShaderValues {
public:
    explicit Material(Ref<Shader> shader = {}) : shader(shader) {}

    Ref<Shader> shader;

    Material* Copy() const;
    /// Takes over everything but the name.
    void CopyFrom(const Material& other);

    template<class V>
    void Fields(V& v) {
        v("shader", shader);
        ShaderValues::Fields(v);
    }
};

} // namespace engine
