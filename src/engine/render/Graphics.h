#pragma once

#include "engine/render/Material.h"

#include <optional>

namespace engine {

enum class TextureFormat { Bytes = 0, HalfFloats = 2, Floats = 11 };

/// A picture that cameras and image effects draw into. Nothing appears in it here.
class RenderTexture : public Texture {
public:
    RenderTexture() = default;
    RenderTexture(int width, int height, int depthBits = 0, TextureFormat format = TextureFormat::Bytes)
        : Texture(width, height), depthBits(depthBits), format(format) {}

    int depthBits = 0;
    TextureFormat format = TextureFormat::Bytes;

    /// One that is given back soon: in the same frame or when its user ends.
    static RenderTexture* Temporary(int width, int height, int depthBits = 0,
                                    TextureFormat format = TextureFormat::Bytes);
    static void GiveBack(Ref<RenderTexture> texture);
    /// How many were taken and not given back.
    static int TemporaryCount();

    template<class V>
    void Fields(V& v) {
        Texture::Fields(v);
        v("depthBits", depthBits);
        v("format", format);
    }
};

/// Steps that a camera adds to its own. Recorded only.
class CommandBuffer : public Asset {
public:
    enum class Step { TakeTemporary, CopyScreen, SetGlobalTexture };
    struct Command {
        Step step;
        NameId texture;
        NameId value = 0; // of the shaders, for SetGlobalTexture
    };
    std::vector<Command> commands;
};

/// A component beside a camera that changes its finished picture. Those that are enabled work in the order in which
/// they were added.
class ImageEffect {
public:
    virtual ~ImageEffect() = default;
    /// Draws from the source into the target; null is the screen.
    virtual void OnRenderImage(RenderTexture& source, RenderTexture* target) = 0;
};

/// Drawing of whole pictures.
class Graphics {
public:
    struct Drawing {
        Ref<Texture> source;
        Ref<RenderTexture> target;
        Ref<Material> material;
        int pass;
        ShaderValues values; // of the material at that moment
    };
    /// Without a material it copies.
    static void Draw(Texture* source, RenderTexture* target, Material* material = nullptr, int pass = 0);

    /// Tests turn it on, and read and empty it; nothing is kept otherwise.
    static std::optional<std::vector<Drawing>>& Recorder();

    static bool SupportsDepthTextures() { return true; }
};

/// Lines that show developers what code computes.
class Gizmos {
public:
    struct Line {
        Vec3 from, to;
        base::Color color;
    };
    /// Of the lines that follow.
    static void SetColor(base::Color color);
    static void DrawLine(Vec3 from, Vec3 to);
    /// As with Graphics.
    static std::optional<std::vector<Line>>& Recorder();
};

} // namespace engine
