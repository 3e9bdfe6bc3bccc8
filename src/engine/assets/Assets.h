#pragma once

#include "engine/core/Object.h"

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// Assets that are plain data: bundles hold them, code may change them.

/// A text or any other bytes: scripts, configuration.
class TextAsset : public Asset {
public:
    std::string bytes;
    /// Without a byte order mark.
    std::string_view Text() const;
};

class Texture : public Asset {
public:
    explicit Texture(int width = 1, int height = 1) : width(width), height(height) {}

    int width, height;
    bool clamp = false;

    /// Outside of the picture the nearest border or, without clamp, the opposite side answers.
    base::Color GetPixel(int x, int y) const;
    void SetPixel(int x, int y, base::Color color);

    template<class V>
    void Fields(V& v) {
        v("width", width);
        v("height", height);
        v("clamp", clamp);
    }

private:
    std::size_t Place(int x, int y) const;
    std::vector<base::Color> pixels_; // empty while all are white
};

class Sprite : public Asset {
public:
    Ref<Texture> texture;
    Vec2 size{100, 100};
    Vec2 pivot{0.5f, 0.5f};

    template<class V>
    void Fields(V& v) {
        v("texture", texture);
        v("size", size);
        v("pivot", pivot);
    }
};

/// Groups of small pictures that texts show inside their lines, each with the frames of its animation.
class SpriteAtlas : public Asset {
public:
    struct Frame {
        base::Rect rect;      // pixels
        std::vector<Vec2> uv; // upper left, upper right, lower right, lower left
        template<class V>
        void Fields(V& v) {
            v("rect", rect);
            v("uv", uv);
        }
    };
    struct Group {
        std::string tag;
        std::vector<Frame> frames;
        float width = 1, height = 1; // in sizes of the first frame
        Vec3 relativePosition;       // in sizes of the letters
        template<class V>
        void Fields(V& v) {
            v("tag", tag);
            v("frames", frames);
            v("width", width);
            v("height", height);
            v("relativePosition", relativePosition);
        }
    };
    int id = 0;
    bool isStatic = false; // nothing in it moves
    Ref<Texture> texture;
    std::vector<Group> groups;

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("isStatic", isStatic);
        v("texture", texture);
        v("groups", groups);
    }
};

class Mesh : public Asset {
public:
    std::vector<Vec3> vertices, normals;
    std::vector<Vec2> uv;
    std::vector<int> triangles;

    void Clear() { vertices.clear(), normals.clear(), uv.clear(), triangles.clear(); }

    template<class V>
    void Fields(V& v) {
        v("vertices", vertices);
        v("normals", normals);
        v("uv", uv);
        v("triangles", triangles);
    }
};

class AudioClip : public Asset {
public:
    float length = 1; // seconds

    /// Its data may still be on the way when the clip itself is there.
    bool IsLoaded() const;
    void LoadUntilFrame(int frame) { loadedInFrame_ = frame; }

    template<class V>
    void Fields(V& v) {
        v("length", length);
    }

private:
    int loadedInFrame_ = 0;
};

} // namespace engine
