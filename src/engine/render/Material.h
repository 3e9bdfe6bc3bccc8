#pragma once

#include "engine/assets/Assets.h"
#include "engine/core/Matrix.h"
#include "engine/core/NameId.h"

namespace engine {

/// What shaders read, kept so that others can read it back. A value that was never set is 0, black or null.
class ShaderValues {
public:
    bool Has(NameId id) const { return Find(id); }

    float GetFloat(NameId id) const { return GetVector(id).x; }
    int GetInt(NameId id) const;
    base::Vec4 GetVector(NameId id) const;
    base::Color GetColor(NameId id) const;
    Matrix GetMatrix(NameId id) const;
    Texture* GetTexture(NameId id) const;
    Vec2 GetTextureScale(NameId id) const;
    Vec2 GetTextureOffset(NameId id) const;

    void SetFloat(NameId id, float value) { SetNumbers(id, &value, 1); }
    void SetInt(NameId id, int value) { SetFloat(id, static_cast<float>(value)); }
    void SetVector(NameId id, base::Vec4 value) { SetNumbers(id, &value.x, 4); }
    void SetColor(NameId id, base::Color value) { SetNumbers(id, &value.r, 4); }
    void SetMatrix(NameId id, const Matrix& value) { SetNumbers(id, value.m[0], 16); }
    void SetTexture(NameId id, Texture* texture) { Place(id).texture = texture; }
    void SetTextureScale(NameId id, Vec2 scale) { Place(id).scale = scale; }
    void SetTextureOffset(NameId id, Vec2 offset) { Place(id).offset = offset; }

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
    const Value* Find(NameId id) const;
    Value& Place(NameId id);
    void SetNumbers(NameId id, const float* numbers, std::size_t count) {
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
