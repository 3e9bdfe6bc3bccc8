/*
 * Opens zip archives held in memory and makes objects from their entries on demand. The
 * constructor lists the entries and takes their types from the file names; Load reads and builds
 * an entry once and then gives the same object as long as it exists. References inside an asset go
 * through FindAsset, which looks in its own bundle and then in the other open ones, so loading
 * recurses across bundles. Failures travel as exceptions that gain the place of the entry being
 * made, while opening turns them into a warning and null.
 */
#include "engine/assets/Bundle.h"

#include "base/Log.h"
#include "base/Numbers.h"
#include "base/Statics.h"
#include "engine/Register.h"
#include "engine/assets/Assets.h"
#include "engine/assets/TreeFile.h"
#include "engine/core/Time.h"
#include "engine/device/Web.h"

#include <zip.h>

namespace engine {

namespace {

using base::ClassInfo;
using base::FormatError;

// No honest asset comes near it, and a small archive can claim to hold far more.
constexpr std::size_t LargestAsset = 256u << 20;
// Loads nested deeper than this fail before they can use up the stack: 100 pass, the next one
// throws.
constexpr int DeepestChain = 100;

struct Registry {
    // An archive's entries get their types by a registry lookup, so the classes must be there
    // before the first bundle is read.
    Registry() { RegisterEngine(); }
    std::vector<Ref<Bundle>> open, builtIn;
    std::weak_ptr<Loading> unloading;
};
Registry& Bundles() {
    static base::StaticSlot<Registry, base::ResetStage::Engine> slot;
    return slot.Get();
}

// Cuts only in the last part of a path: a/b.Mesh.json gives a/b.Mesh, while a.b/c stays whole.
std::string_view WithoutExtension(std::string_view name) {
    const std::size_t dot = name.rfind('.');
    return dot == std::string_view::npos || name.find('/', dot) != std::string_view::npos ? name : name.substr(0, dot);
}

} // namespace

void Bundle::CloseArchive::operator()(zip* archive) const { zip_discard(archive); }

Bundle* Bundle::OpenFile(const base::Path& path) {
    std::optional<std::string> bytes = base::ReadFile(path);
    if (bytes) {
        Bundle* bundle = Open(std::move(*bytes));
        if (bundle) bundle->SetName(path.filename());
        return bundle;
    }
    base::Log::Warning("no bundle can be read at " + path.string());
    return nullptr;
}

Bundle* Bundle::Open(std::string bytes) {
    Registry& registry = Bundles();
    try {
        Bundle* bundle = new Bundle(std::move(bytes));
        Adopt(bundle);
        registry.open.push_back(bundle);
        return bundle;
    } catch (const std::exception& error) {
        base::Log::Warning(std::string("the bundle can't be opened: ") + error.what());
        return nullptr;
    }
}

Bundle* Bundle::Open(const WebRequest& answer) {
    // Zip files begin with PK, so an answer of another kind gives null without a warning.
    return answer.Bytes().starts_with("PK") ? Open(answer.Bytes()) : nullptr;
}

Bundle::Bundle(std::string bytes) : bytes_(std::move(bytes)) {
    if (bytes_.empty()) throw FormatError("there is nothing in it");
    zip_error_t error;
    zip_error_init(&error);
    const auto fail = [&] {
        // Copied before zip_error_fini, which may free the message.
        const std::string text = zip_error_strerror(&error);
        zip_error_fini(&error);
        throw FormatError(text);
    };
    // The 0 leaves the memory with bytes_, which has to stay in place as long as the archive is
    // open.
    zip_source_t* source = zip_source_buffer_create(bytes_.data(), bytes_.size(), 0, &error);
    if (!source) fail();
    archive_.reset(zip_open_from_source(source, ZIP_RDONLY, &error));
    if (!archive_) {
        // The archive takes over the source only when it opens, so after a failure it is freed
        // here.
        zip_source_free(source);
        fail();
    }
    zip_error_fini(&error);

    const std::int64_t count = zip_get_num_entries(archive_.get(), 0);
    for (std::int64_t i = 0; i < count; ++i) {
        const char* raw = zip_get_name(archive_.get(), static_cast<zip_uint64_t>(i), ZIP_FL_ENC_RAW);
        const std::string file = raw ? raw : "";
        if (file.ends_with('/')) continue;
        // Counts as text under its full file name until the name proves more; a null type marks a
        // scene.
        Entry entry{file, file, base::ClassOf<TextAsset>(), {}, static_cast<std::uint64_t>(i)};
        if (file.ends_with(".json")) {
            // ui/Main.Texture.json gives the stem ui/Main.Texture, the name ui/Main and the kind
            // Texture. For config.json stem and name are equal, and the min keeps substr in range
            // and the kind empty.
            const std::string_view stem = WithoutExtension(file), name = WithoutExtension(stem);
            const std::string_view kind = stem.substr(std::min(name.size() + 1, stem.size()));
            const ClassInfo* type = base::ClassRegistry::Find(kind);
            if (kind == "Scene") entry.type = nullptr;
            if (type && (type->IsA(base::ClassOf<Asset>()) || type == base::ClassOf<Node>())) entry.type = type;
            if (entry.type != base::ClassOf<TextAsset>()) entry.name = name;
        }
        entries_.push_back(std::move(entry));
    }
    int length = 0;
    const char* comment = zip_get_archive_comment(archive_.get(), &length, 0);
    // The archive's comment holds the number of frames that loading takes; one that is no number
    // counts as 1.
    if (comment) frames_ = base::ParseInt32({comment, static_cast<std::size_t>(length)}).value_or(1);
}

bool Bundle::IsSceneBundle() const {
    return std::any_of(entries_.begin(), entries_.end(), [](const Entry& entry) { return !entry.type; });
}

std::vector<std::string> Bundle::AssetNames() const {
    std::vector<std::string> names;
    for (const Entry& entry : entries_) names.push_back(entry.name);
    return names;
}

std::string Bundle::PlaceOf(const Entry& entry) const {
    return Name().empty() ? entry.file : Name() + ": " + entry.file;
}

std::string Bundle::Read(const Entry& entry) const {
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(archive_.get(), entry.index, 0),
                                                                 zip_fclose);
    if (!file) throw FormatError(PlaceOf(entry) + ": " + zip_strerror(archive_.get()));
    std::string content;
    char block[16384];
    while (true) {
        const std::int64_t read = zip_fread(file.get(), block, sizeof block);
        if (read < 0) throw FormatError(PlaceOf(entry) + ": the packed data is damaged");
        if (read == 0) return content;
        content.append(block, static_cast<std::size_t>(read));
        // Counts the bytes really unpacked, so the content goes past the limit by one block at
        // most.
        if (content.size() > LargestAsset) throw FormatError(PlaceOf(entry) + ": too large");
    }
}

Object* Bundle::Load(Entry& entry) {
    if (entry.loaded) return entry.loaded.Get();
    static int depth = 0; // assets load the ones that they name
    struct Level {
        Level() { ++depth; }
        ~Level() { --depth; }
    } level;
    if (depth > DeepestChain) throw FormatError("too many assets that need each other");
    // Outside the try, because errors from Read already carry the place.
    std::string content = Read(entry);
    try {
        Make(entry, std::move(content));
    } catch (const std::exception& error) {
        // A half-read asset must not stay in loaded, or the next Load would give it out as
        // complete.
        DestroyNow(entry.loaded);
        throw FormatError(PlaceOf(entry) + ": " + error.what());
    }
    return entry.loaded.Get();
}

static Asset* MakeAsset(const ClassInfo& type) {
    if (!type.IsA(base::ClassOf<Asset>())) throw FormatError(type.ShortName() + " is no asset");
    auto* asset = static_cast<Asset*>(type.CastTo(base::ClassOf<Asset>(), type.New()));
    Adopt(asset);
    return asset;
}

// Parts have no entry of their own; parts_ keeps them so that Unload can destroy them too.
Object* Bundle::MakePart(const ClassInfo& type) { return parts_.emplace_back(MakeAsset(type)).Get(); }

// Sets `loaded` before it reads what the asset refers to, so that assets may refer to each other in a circle.
void Bundle::Make(Entry& entry, std::string content) {
    const auto findAsset = [this](const std::string& name, const ClassInfo* type) { return FindAsset(name, type); };
    const auto makePart = std::bind_front(&Bundle::MakePart, this);
    if (entry.type == base::ClassOf<TextAsset>()) {
        auto* text = NewAsset<TextAsset>();
        text->SetName(entry.name);
        text->bytes = std::move(content);
        entry.loaded = text;
        return;
    }
    const Json json = ParseJson(content);
    if (entry.type == base::ClassOf<Node>()) {
        TreeReader reader(findAsset, makePart);
        Node* node = reader.Add(json);
        entry.loaded = node;
        // A nameless root gets the last part of the path, Main for ui/Main; without a slash, npos
        // + 1 is 0 and the whole name stays.
        if (node->Name().empty()) node->SetName(entry.name.substr(entry.name.rfind('/') + 1));
        reader.Finish();
        return;
    }
    Asset* asset = MakeAsset(*entry.type);
    asset->SetName(entry.name);
    entry.loaded = asset;
    // dynamic_cast to void* gives the start of the complete object, which need not be where its
    // Asset part lies.
    JsonReader{findAsset, makePart}.ReadFields(entry.type->Fields(), dynamic_cast<void*>(asset), json);
    // With 3 frames, a clip made in frame 10 is loaded from frame 12 on; with 1 it is at once.
    if (auto* clip = dynamic_cast<AudioClip*>(asset)) clip->LoadUntilFrame(Time::FrameCount() + frames_ - 1);
}

Object* Bundle::FindAsset(const std::string& name, const ClassInfo* type) {
    if (Object* own = Load(name, type)) return own;
    for (const Ref<Bundle>& other : Bundles().open)
        if (other && other != this)
            if (Object* found = other->Load(name, type)) return found;
    // Throws instead of giving null, so that an asset with a missing reference fails as a whole.
    throw FormatError("no open bundle holds " + name);
}

std::vector<Object*> Bundle::LoadAll() {
    std::vector<Object*> objects;
    for (Entry& entry : entries_)
        if (entry.type) objects.push_back(Load(entry));
    return objects;
}

Object* Bundle::Load(std::string_view name, const ClassInfo* type) {
    for (Entry& entry : entries_) {
        // A text also answers to its name without extension. The type decides among equal names,
        // so hero.Texture.json and hero.Sprite.json can both be hero.
        const bool named = entry.name == name || (entry.name == entry.file && WithoutExtension(entry.name) == name);
        if (named && entry.type && entry.type->IsA(type)) return Load(entry);
    }
    return nullptr;
}

std::shared_ptr<Loading> Bundle::LoadLater(std::string name, const ClassInfo* type) {
    return Loading::Start(
        frames_, [bundle = Ref<Bundle>(this), name = std::move(name), type] { return bundle->Load(name, type); });
}

void Bundle::Unload(bool withObjects) {
    // Otherwise what was loaded outlives the bundle, which is destroyed either way.
    if (withObjects) {
        for (const Entry& entry : entries_) DestroyNow(entry.loaded);
        for (const Ref<Object>& part : parts_) DestroyNow(part);
    }
    DestroyNow(this);
}

void Bundle::End() {
    std::erase(Bundles().open, this);
    Asset::End();
}

std::vector<Node*> Bundle::ReadScene(std::string_view name, int& frames) {
    for (const Ref<Bundle>& bundle : Bundles().open) {
        if (!bundle) continue;
        for (const Entry& entry : bundle->entries_) {
            if (entry.type || entry.name != name) continue;
            const std::string content = bundle->Read(entry);
            try {
                const Json json = ParseJson(content);
                if (!json.is_array()) throw FormatError("expected a list of nodes");
                // One reader takes all the roots, and Finish comes once after the last of them.
                TreeReader reader(
                    [&](const std::string& asset, const ClassInfo* type) { return bundle->FindAsset(asset, type); },
                    std::bind_front(&Bundle::MakePart, bundle.Get()));
                for (const Json& node : json) reader.Add(node);
                frames = bundle->frames_;
                return reader.Finish();
            } catch (const std::exception& error) {
                throw FormatError(bundle->PlaceOf(entry) + ": " + error.what());
            }
        }
    }
    throw base::InvalidOperation("no open bundle holds the scene " + std::string(name));
}

std::vector<std::string> BundleManifest::AllNames() const {
    std::vector<std::string> names;
    for (const auto& [bundle, needed] : dependencies) names.push_back(bundle);
    return names;
}

std::vector<std::string> BundleManifest::AllDependencies(const std::string& bundle) const {
    std::vector<std::string> all{bundle};
    // The list grows while it is walked, and a name already in it isn't added again, so circles
    // end. If A needs B and C, and B needs C and D, it becomes A, B, C, D and, without A, the
    // answer is B, C, D.
    for (std::size_t i = 0; i < all.size(); ++i)
        if (const auto* direct = dependencies.Find(all[i]))
            for (const std::string& needed : *direct)
                if (std::find(all.begin(), all.end(), needed) == all.end()) all.push_back(needed);
    all.erase(all.begin());
    return all;
}

std::shared_ptr<Loading> UnloadUnusedAssets() {
    std::weak_ptr<Loading>& pending = Bundles().unloading;
    std::shared_ptr<Loading> unloading = pending.lock();
    // Calls made while one is pending share it. The registry holds it weakly, so it lasts no
    // longer than its other owners.
    if (!unloading || unloading->IsDone()) pending = unloading = Loading::Start(1, [] { return nullptr; });
    return unloading;
}

void BuiltIn::Add(Bundle* bundle) { Bundles().builtIn.push_back(bundle); }

// The first bundle added that has it wins; null means that none does.
Object* BuiltIn::Load(std::string_view path, const ClassInfo* type) {
    for (const Ref<Bundle>& bundle : Bundles().builtIn)
        if (bundle)
            if (Object* found = bundle->Load(path, type)) return found;
    return nullptr;
}

} // namespace engine
