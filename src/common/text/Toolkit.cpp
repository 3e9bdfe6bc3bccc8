/*
 * Helpers for file paths, temporary files, simple time measurement and the sorting of values and
 * assets into types. Values are classified by their kind first, and objects then by their class.
 * Assets are classified by the extension of their path alone, without opening the file. The
 * stopwatches by key share one static map of start times, while the others leave the start time
 * with the caller.
 */
#include "common/text/Toolkit.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "base/Statics.h"
#include "base/Text.h"
#include "engine/assets/Assets.h"
#include "engine/core/Node.h"
#include "engine/playback/Animator.h"
#include "engine/render/Material.h"
#include "logic/support/Debug.h"

#include <filesystem>
#include <unistd.h>

namespace Assets::Scripts::Utility {

namespace {

using base::Variant;
namespace fs = std::filesystem;

base::StaticSlot<std::unordered_map<std::string, Toolkit::Duration>, base::ResetStage::Base> mStopwatchSpan;

// The missing cell is tested before the class is read, so it counts as empty rather than as some
// object.
OBJECT_TYPE TypeOfObject(const base::ObjectRef& object) {
    if (!object || ::Utility::DBNull::Is(object)) return OBJECT_TYPE::Empty;
    const base::ClassInfo* type = object.Type();
    if (!type) return OBJECT_TYPE::Object;
    // These four are recognised by name: the short name of the class has to equal the name of the
    // enum entry.
    for (const auto known : {OBJECT_TYPE::Vector2, OBJECT_TYPE::Vector3, OBJECT_TYPE::Vector4, OBJECT_TYPE::Color})
        if (type->ShortName() == base::EnumOf<OBJECT_TYPE>().NameOf(static_cast<int>(known))) return known;
    // The node is asked for first, so that it keeps its own answer even where it is an engine
    // object too.
    if (type->IsA(base::ClassOf<engine::Node>())) return OBJECT_TYPE::SceneNode;
    return type->IsA(base::ClassOf<engine::Object>()) ? OBJECT_TYPE::VexaEngine_Object : OBJECT_TYPE::Object;
}

} // namespace

std::string Toolkit::GetExtension(const std::string& path) {
    const std::string name = GetFileName(path);
    const std::size_t dot = name.rfind('.');
    // The dot is part of the result: "a.tar.gz" gives ".gz". A name without a dot or with one at
    // its end gives an empty text.
    return dot == std::string::npos || dot + 1 == name.size() ? std::string() : name.substr(dot);
}

std::string Toolkit::GetFileNameWithoutExtension(const std::string& path) {
    return RemoveExtensionName(GetFileName(path));
}

std::string Toolkit::GetDirectoryName(const std::string& path) {
    const std::size_t end = path.rfind('/');
    // "a/b/c.txt" gives "a/b". A slash at the very start gives an empty text, just as a path
    // without any slash does.
    return end == std::string::npos ? std::string() : path.substr(0, end);
}

// Works on the text of the path and the current directory; the file needn't exist, and symbolic
// links are not resolved.
std::string Toolkit::GetFullPath(const std::string& path) { return fs::absolute(path).lexically_normal(); }

std::string Toolkit::GetRandomFileName() {
    // Starts as twelve dots, of which the one at index 8 stays: eight characters, a dot and three
    // more. The alphabet has 32 characters, matching the bounds of the draw. No file is made.
    std::string name(12, '.');
    for (std::size_t i = 0; i < name.size(); ++i)
        if (i != 8) name[i] = "abcdefghijklmnopqrstuvwxyz012345"[base::Random::Range(0, 32)];
    return name;
}

std::string Toolkit::GetTempFileName() {
    std::string path = GetTempPath() + "/tmpXXXXXX";
    // Creates the file and replaces the six X in the path's own buffer, so the path is final only
    // after this call.
    const int file = mkstemp(path.data());
    if (file < 0) throw base::InvalidOperation("can't make a temporary file");
    // Only the name is wanted; the file itself stays on the disk, empty, until someone removes it.
    close(file);
    return path;
}

std::string Toolkit::GetTempPath() {
    std::error_code error;
    // With an error code the call reports failure instead of throwing, so it ends in a warning.
    const fs::path path = fs::temp_directory_path(error);
    if (!error) return path;
    ClientLogic::Debug::LogWarning(error.message());
    return "null";
}

Toolkit::Duration Toolkit::Start_Stopwatch() { return base::DateTime::LocalNow().Ticks(); }
// The span is in ticks of the clock. The absolute value keeps it from being negative if the clock
// was set back in between.
Toolkit::Duration Toolkit::Stop_Stopwatch(Duration span) { return std::abs(Start_Stopwatch() - span); }
void Toolkit::Start_SimpleStopwatch(const std::string& key) { mStopwatchSpan.Get()[key] = Start_Stopwatch(); }
Toolkit::Duration Toolkit::Stop_SimpleStopwatch(const std::string& key) {
    const auto found = mStopwatchSpan.Get().find(key);
    // The start time stays in the map, so a key can be read repeatedly, each time measured from
    // its last start. An unknown key gives 0.
    return found == mStopwatchSpan.Get().end() ? 0 : Stop_Stopwatch(found->second);
}

OBJECT_TYPE Toolkit::OBJ_TYPE_OF(const Variant& obj) {
    switch (obj.GetKind()) {
    case Variant::Kind::Text:
        return OBJECT_TYPE::String;
    case Variant::Kind::Float:
        return OBJECT_TYPE::Single;
    case Variant::Kind::Bool:
        return OBJECT_TYPE::Boolean;
    case Variant::Kind::Int32:
        return OBJECT_TYPE::Int32;
    case Variant::Kind::Vector:
        return OBJECT_TYPE::Vector3;
    case Variant::Kind::List:
        return OBJECT_TYPE::Object;
    case Variant::Kind::Object:
        return TypeOfObject(obj.ToObject());
    default:
        return OBJECT_TYPE::Empty;
    }
}

OBJECT_TYPE Toolkit::GetObjectType(const Variant& obj) {
    const OBJECT_TYPE type = OBJ_TYPE_OF(obj);
    // Lists and objects of no special class come out as Object above; here they count as empty.
    return type == OBJECT_TYPE::Object ? OBJECT_TYPE::Empty : type;
}

OBJECT_TYPE Toolkit::GetObjectTypeByName(std::string_view obj) {
    // These two names differ from those of their enum entries, so the comparison by entry name
    // below can't cover them.
    if (obj == "Node") return OBJECT_TYPE::SceneNode;
    if (obj == "Object") return OBJECT_TYPE::VexaEngine_Object;
    for (const auto type : {OBJECT_TYPE::Boolean, OBJECT_TYPE::Int32, OBJECT_TYPE::Single, OBJECT_TYPE::String,
                            OBJECT_TYPE::Vector2, OBJECT_TYPE::Vector3, OBJECT_TYPE::Vector4, OBJECT_TYPE::Color})
        if (obj == base::EnumOf<OBJECT_TYPE>().NameOf(static_cast<int>(type))) return type;
    return OBJECT_TYPE::Empty;
}

const base::ClassInfo* Toolkit::GetAssetTypeByPath(const std::string& path) {
    // Built once, at the first call. It holds functions instead of class infos, so a class is
    // looked up only when its extension is asked for.
    static const std::unordered_map<std::string_view, const base::ClassInfo* (*)()> types = [] {
        std::unordered_map<std::string_view, const base::ClassInfo* (*)()> map{
            {".template", &base::ClassOf<engine::Node>},
            {".mat", &base::ClassOf<engine::Material>},
            {".shader", &base::ClassOf<engine::Shader>},
            {".txt", &base::ClassOf<engine::TextAsset>},
            {".anim", &base::ClassOf<engine::AnimationClip>},
            {".asset", &base::ClassOf<engine::Asset>},
            {".controller", &base::ClassOf<engine::AnimatorController>}};
        for (const char* sound : {".mp3", ".wav", ".ogg"}) map[sound] = &base::ClassOf<engine::AudioClip>;
        for (const char* picture : {".png", ".exr", ".tga", ".dds", ".psd", ".tif", ".bmp", ".jpg", ".mp4"})
            map[picture] = &base::ClassOf<engine::Texture>;
        return map;
    }();
    // Lower case makes "A.PNG" match ".png". An unknown or absent extension falls back to the
    // general engine object, so the result comes from a class lookup either way.
    const auto found = types.find(base::ToLower(GetExtension(path)));
    return found == types.end() ? base::ClassOf<engine::Object>() : found->second();
}

} // namespace Assets::Scripts::Utility
