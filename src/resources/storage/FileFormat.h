/*
 * Compile-time strings for file endings and a few bare words; nothing here runs or holds state.
 * They are plain const char*, so two of them can't be joined with + and == compares addresses: one
 * side has to be a std::string or std::string_view.
 */
#pragma once

/// The parts of file names that resources and updates share.
struct FileFormat {
    static constexpr const char* NULL_STR = "NULL";
    static constexpr const char* MATERIAL = "mat";
    static constexpr const char* PREFAB = "prefab";
    static constexpr const char* DOT_PREFAB = ".prefab";
    static constexpr const char* DOT_META = ".meta";
    static constexpr const char* DOT_SVN = ".svn";
    static constexpr const char* DOT_EXR = ".exr";
    static constexpr const char* DOT_APK = ".apk";
    static constexpr const char* DOT_IPA = ".ipa";
    static constexpr const char* DOT_JSON = ".json";
    // The value is singular though the name is plural: "x.assets" does not end in it.
    static constexpr const char* DOT_ASSETS = ".asset";
    static constexpr const char* DOT_DAT = ".dat";
    static constexpr const char* DOT_TEXT = ".txt";
    static constexpr const char* DOT_FONT = ".ttf";
    static constexpr const char* DOT_MATERIAL = ".mat";
    static constexpr const char* DOT_SHADER = ".shader";
    static constexpr const char* DOT_MOVIETEXTURE = ".mp4";
    static constexpr const char* DOT_CONTROLLER = ".controller";
    static constexpr const char* DOT_VEXA3D = ".vexa3d"; // resource bundles
    static constexpr const char* DOT_MANIFEST = ".manifest";
    static constexpr const char* DOT_ZIP = ".zip";
    static constexpr const char* DOT_ANIM = ".anim";
};
