#pragma once

#include "base/Files.h"
#include "base/OrderedMap.h"
#include "engine/assets/Loading.h"
#include "engine/core/Node.h"

#include <memory>
#include <string>
#include <vector>

struct zip;

namespace engine {

class WebRequest;

/// A zip archive of assets. "Icons/Hero.Sprite.json" holds the asset "Icons/Hero" of the registered class Sprite,
/// "Role.Node.json" a template, "1002.Scene.json" a scene, and any other entry a TextAsset with the entry's full name.
/// A number as the archive's comment makes it a slow one: what is loaded from it later takes so many frames.
/// Its own name, which is that of its file, only tells where a damaged asset lies.
class Bundle final : public Asset {
public:
    /// Null, with a warning in the log, for missing or damaged archives.
    static Bundle* OpenFile(const base::Path& path);
    static Bundle* Open(std::string bytes);
    /// Also null, without a warning, when the answer is no bundle at all.
    static Bundle* Open(const WebRequest& answer);

    bool IsSceneBundle() const;
    int AssetCount() const { return static_cast<int>(entries_.size()); }
    std::vector<std::string> AssetNames() const;

    /// Everything but scenes, in stored order. FormatError with the place for a damaged asset.
    std::vector<Object*> LoadAll();
    /// An asset of the class or one derived from it; null when there is none. Texts are found without their extension
    /// too. What was loaded before and still lives is given again.
    Object* Load(std::string_view name, const base::ClassInfo* type);
    template<class T>
    T* Load(std::string_view name) {
        return dynamic_cast<T*>(Load(name, base::ClassOf<T>()));
    }
    /// Loads the asset in a later frame, as Load does.
    std::shared_ptr<Loading> LoadLater(std::string name, const base::ClassInfo* type);

    /// Closes the bundle and destroys it; on request also all that was loaded from it.
    void Unload(bool withObjects);

private:
    friend class Scenes;
    struct Entry {
        std::string file;
        std::string name;
        const base::ClassInfo* type; // null for a scene
        Ref<Object> loaded;
        std::uint64_t index; // in the archive
    };
    struct CloseArchive {
        void operator()(zip* archive) const;
    };

    explicit Bundle(std::string bytes);
    void End() override;

    std::string Read(const Entry& entry) const;
    /// For messages.
    std::string PlaceOf(const Entry& entry) const;
    Object* Load(Entry& entry);
    void Make(Entry& entry, std::string content);
    Object* MakePart(const base::ClassInfo& type);
    Object* FindAsset(const std::string& name, const base::ClassInfo* type);
    /// The nodes of a scene as templates, from whatever open bundle has it; `frames` is the time that loading it takes.
    static std::vector<Node*> ReadScene(std::string_view name, int& frames);

    std::string bytes_;
    std::unique_ptr<zip, CloseArchive> archive_;
    std::vector<Entry> entries_;
    std::vector<Ref<Object>> parts_; // assets that stand inside others
    int frames_ = 1;
};

/// Which bundles a bundle needs.
class BundleManifest : public Asset {
public:
    base::OrderedMap<std::string, std::vector<std::string>> dependencies; // direct ones, by bundle

    std::vector<std::string> AllNames() const;
    /// The bundles that one needs on all levels, each once, nearer ones first.
    std::vector<std::string> AllDependencies(const std::string& bundle) const;

    template<class V>
    void Fields(V& v) {
        v("dependencies", dependencies);
    }
};

/// Ends in the next frame; calls until then share one operation. References to assets are weak, so only those who
/// loaded an asset know that it is unused: this frees nothing by itself.
std::shared_ptr<Loading> UnloadUnusedAssets();

/// The assets that come with the program, found by their path: "Config/Platform".
class BuiltIn {
public:
    static void Add(Bundle* bundle);
    /// Null when there is none of the class. To release an asset, destroy it; the next call loads it afresh.
    template<class T>
    static T* Load(std::string_view path) {
        return dynamic_cast<T*>(Load(path, base::ClassOf<T>()));
    }
    static Object* Load(std::string_view path, const base::ClassInfo* type);
};

} // namespace engine
