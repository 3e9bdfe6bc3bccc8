#pragma once

#include "engine/core/Object.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {
class Image;
class Node;
class RectTransform;
class Selectable;
class Sprite;
class TextGraphic;
} // namespace engine

namespace Com::Core::UI {

// Each of these remembers how one element of a panel was authored, and puts that back after scripts have changed it.
// Without its element it does nothing.

struct UIRectTransformData {
    base::Ref<engine::RectTransform> trans;
    float orignWidth = 0, orignHeight = 0;

    void Save();
    void Recover() const;
    template<class V>
    void Fields(V& v) {
        v("trans", trans);
    }
};

struct UITextData {
    base::Ref<engine::TextGraphic> text;
    std::string orignString;
    base::Color orignColor;

    void Save();
    void Recover() const;
    template<class V>
    void Fields(V& v) {
        v("text", text);
    }
};

struct UIGameObjectData {
    base::Ref<engine::Node> go;
    bool orignActive = false;

    void Save();
    void Recover() const;
    template<class V>
    void Fields(V& v) {
        v("go", go);
    }
};

struct UISpritData {
    base::Ref<engine::Image> image;
    base::Ref<engine::Sprite> orignSprit;

    void Save();
    /// Only into an image that shows nothing.
    void Recover() const;
    template<class V>
    void Fields(V& v) {
        v("image", image);
    }
};

struct UISelectData {
    base::Ref<engine::Selectable> select;
    bool startActive = true;

    void Save();
    void Recover() const;
    template<class V>
    void Fields(V& v) {
        v("select", select);
    }
};

/// The elements of a panel that every use of it begins with afresh.
struct UIRecoverData {
    std::vector<UISpritData> imageLst;
    std::vector<UITextData> textLst;
    std::vector<UIGameObjectData> goLst;
    std::vector<UISelectData> selectLst;

    void Save();
    void Recover() const;
    void RecoverImage() const;
    template<class V>
    void Fields(V& v) {
        v("imageLst", imageLst);
        v("textLst", textLst);
        v("goLst", goLst);
        v("selectLst", selectLst);
    }
};

/// Fills an image with a sprite that is a resource of its own, and holds that until it is stopped.
struct UISpritLoader {
    int spritID = 0; // 0 for none
    base::Ref<engine::Image> image;
    int useID = 0; // of the request
    /// What the request answers to: loaders themselves move about in their list.
    struct Listener;
    std::shared_ptr<Listener> listener;

    void StartLoad();
    void StopLoad();
    template<class V>
    void Fields(V& v) {
        v("spritID", spritID);
        v("image", image);
    }
};

} // namespace Com::Core::UI
