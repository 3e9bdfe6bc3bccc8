#pragma once

#include <string>
#include <string_view>

/// The client's catalogue of storage places and server addresses. Folder names end in "/". Any thread may ask, but
/// for the device's id, and for where a file is read from, only the main one.
class AssetsPath {
public:
    // Folders.
    static constexpr const char* ASSETS = "Assets/";
    static constexpr const char* ASSET_BUNDLES = "AssetBundles/";
    static constexpr const char* CONFIG_RES = "ConfigRes/";
    static constexpr const char* RECORD = "Record/";
    static constexpr const char* TAIL_RESOURCE = "TailResource/";
    static constexpr const char* SPLIT_RESOURCE = "SpiltResource/";
    static constexpr const char* OBB = "obb/";
    static constexpr const char* ANDROID = "Android/";
    static constexpr const char* IOS = "iOS/";
    static constexpr const char* LOG = "Log/";
    static constexpr const char* TABLE = "/Config/Resource";
    static constexpr const char* BUILDS = "Builds/";
    static constexpr const char* SRC = "_SRC/";
    static constexpr const char* ART = "Art/";
    static constexpr const char* FONT = "Fonts/";
    static constexpr const char* SHADER = "Shaders/";
    static constexpr const char* RESOURCES = "Resources/";
    static constexpr const char* STANDARD_ASSETS = "Standard Assets/";
    static constexpr const char* SKY_BOXES = "Skyboxes/";
    static constexpr const char* STREAMING_ASSETS = "StreamingAssets/";
    static constexpr const char* TOTAL_RESOURCE = "TotalResource/";
    static constexpr const char* CHECK_RESOURCE = "CheckResource/";
    static constexpr const char* PATCH_RESOURCE = "PatchResource/";
    static constexpr const char* NEW_PATCH_PACK = "NewPathchPack/";
    static constexpr const char* CONFIG = "Config/";
    static constexpr const char* SCRIPT = "Script/";
    static constexpr const char* RUN_PACK_RECORD = "RunPackRecord/";
    static constexpr const char* DEFAULT_RESOURCE = "DefaultResource/";
    static constexpr const char* LOAD_RESOURCE = "LoadResource/";
    static constexpr const char* BACK_UP = "BackUp/";
    static constexpr const char* CREATE_PATCH = "CreatePatch/";
    static constexpr const char* SCENES = "Scenes/";
    static constexpr const char* RES = "Res/";

    // Files.
    static constexpr const char* STREAM_PACK_INFO = "StreamPackInfo.txt";
    static constexpr const char* ASSETS_BUNDLE_LIST = "AssetsBundleList";
    static constexpr const char* ASSETS_BUNDLE_MD5 = "AssetsBundleMd5.txt";
    static constexpr const char* SPLIT_TAIL_PACK_RECORD = "SplitTailPackRecord.txt";
    static constexpr const char* PATCH_RECORD = "PatchRecord.txt";
    static constexpr const char* TOTAL_PACK_LIST = "TotalPackList.txt";
    static constexpr const char* FIRST_PACK_LIST = "FirstPackList.txt";
    static constexpr const char* TAIL_PACK_LIST = "TailPackList.txt";
    static constexpr const char* APP_VERSION = "AppVersion.txt";
    static constexpr const char* RES_VERSION = "ResVersion.txt";
    static constexpr const char* PLATFORM_TXT = "Platform.txt";
    static constexpr const char* GAME_CONFIG = "GameConfig.txt";
    static constexpr const char* RES_MANIFEST = "ResManifest.json";
    static constexpr const char* DATA_MANIFEST = "DataManifest.json";
    static constexpr const char* OBB_VERSION = "ObbVersion.txt";
    static constexpr const char* SPRITE_MANIFEST = "SpriteManifest.dat";
    static constexpr const char* LOGO_VIDEO = "LOGO.mp4";
    static constexpr const char* EXPORT_lOG = "ExportLog.ini";
    static constexpr const char* STREAM_PACK = "StreamPack";
    static constexpr const char* LOAD_RESOURCE_LIST = "LoadResourceList.txt";
    static constexpr const char* PRIORITY_PACK_LIST = "PriorityPackList.txt";
    static constexpr const char* TAIL_PRIORITY_LOAD_LIST = "TailPriorityLoadList.txt";
    static constexpr const char* DEFAULT_AB = "DefaultAssetsBundle.txt";
    static constexpr const char* DEFAULT_DATA = "DefaultData.txt";
    static constexpr const char* SUB_PACK_LIST = "SubPackList.txt";
    static constexpr const char* TAIL_PACK_QUEST = "TailPackQuest.txt";
    static constexpr const char* PACK_TYPE = "PackType.txt";
    static constexpr const char* UPDATE_RES_URL = "UpdateResUrl.txt";
    static constexpr const char* LOAD_INFO = "LoadInfo.txt";

    // Assets that are built into the program.
    static constexpr const char* CAMERA_CANVAS = "Camera/Canvas";
    static constexpr const char* CAMERA_3DCANVAS = "Camera/3DCanvas";
    static constexpr const char* MAIN_CAMERA = "Camera/Camera";
    static constexpr const char* PLATFORM_PATH = "Config/Platform";
    static constexpr const char* PACK_TYPE_PATH = "Config/PackType";
    static constexpr const char* PACK_ENCRYPT_PATH = "Config/IsEncrypt";
    static constexpr const char* PACK_GAME_CONFIG = "Config/GameConfig";

    // Where the program lives.
    static std::string dataPath();
    /// The private storage.
    static std::string persistentDataPath();
    /// The read-only files that come with the package.
    static std::string streamingAssetsPath();
    /// The folder above the program's own files.
    static std::string RootPath();
    static std::string PackPath();
    /// The folder of this platform's files: "Android/".
    static std::string PlatformPath();
    /// A file of this platform's folder in the private storage.
    static std::string PrivatePath(std::string_view name = {});
    static int RunPlatform();
    static std::string PACK();
    static std::string PACK_RESOURCE();
    static std::string PATCH();
    static std::string LOG_PATH();

    /// Where a data file ("ConfigRes/Item.dat") or a bundle ("1001") is read from: the package, or the private storage
    /// when a patch has replaced it.
    static std::string GetDataPackPath(const std::string& path);
    static std::string GetResPackPath(const std::string& path);
    /// The name under which an enciphered package keeps a file or folder; any other keeps names as they are. Folder and
    /// file are named one by one.
    static std::string GetNewPath(const std::string& filePath);
    /// Whether what is read from there must be deciphered.
    static bool IsEncryptPath(std::string_view url);
    /// With "file://" in front, when it is a plain path.
    static std::string MergeUrl(const std::string& url);

    // What the update server is asked.
    static std::string MainUrl();
    static std::string StatisticsUrl();
    static std::string StatisticsDailyUrl();
    static std::string PostServerLogUrl();
    static std::string UpdateResUrl();
    /// The version follows.
    static std::string UpdateVerInfoUrl();
    /// The device's time, by a pattern of base::DateTime.
    static std::string GetTimePath(std::string_view format);

    /// Whether the second version is the greater one: "1.9" < "1.10" < "1.10.0". False when one can't be read.
    static bool CompareVersion(std::string_view oldVer, std::string_view newVer);

    /// Stays the same for as long as the preferences last.
    static std::string GetDeviceUniqueID();
    static std::string GetNetInfo();

    // The cipher of the package. Its key is a setting of the build.
    static std::string EncryptionAssetBundle(std::string_view data);
    static std::string DecryptionAssetBundle(std::string_view data);
    static std::string EncryptionString(std::string_view _input);
    static std::string DecryptionString(std::string_view _valueDense);
    static std::string ENCRYPT_KEY();
};
