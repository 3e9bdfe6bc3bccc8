/*
 * Brings a bundle in from its source and completes it. StartLoad picks the way by m_Source and
 * ends in OnLoaded, or straight in LoadedHandle when there is nothing to open. With a bundle or
 * objects in hand, the routine WaitLoadOver waits for the resources it needs, takes the objects
 * and waits for a sound's data. LoadedHandle is the common exit: it sets LOADED and answers the
 * listeners, with null after a failure.
 */
#include "common/framework/Man.h"
#include "common/objects/SceneComponents.h"
#include "engine/assets/Bundle.h"
#include "engine/core/Routine.h"
#include "engine/core/Time.h"
#include "engine/render/Material.h"
#include "resources/bundles/ResourceManager.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/DataFiles.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/Loader.h"
#include "resources/storage/PackResourceManager.h"
#include "resources/storage/ResourceHost.h"

using ClientLogic::Debug;
using engine::Bundle;

namespace Com::Res {

namespace {

constexpr float RefrenceWarningTime = 60; // seconds

/// The enciphered files of the package can only be had as a whole, by their address.
bool IsFetchedByUrl(const std::string& path) {
    const RESOURCE_MOD mod = GameConfig::ResMod();
    const auto holds = [&](const std::string& part) { return path.find(part) != std::string::npos; };
    // In the two pack mods every file under the streaming assets is fetched, in the others only
    // one whose path holds a web address. Without IsEncryptPack none is.
    return GameConfig::IsEncryptPack && holds(AssetsPath::streamingAssetsPath()) &&
           (mod == RESOURCE_MOD::MOBILE_PACK || mod == RESOURCE_MOD::SERVER_PACK || holds("http://") ||
            holds("https://"));
}

/// Null when deciphering fails.
Bundle* OpenEnciphered(const std::string& bytes) {
    // A file that can't be deciphered becomes null instead of an exception, so OnLoaded treats it
    // like any bundle that can't be had.
    try {
        return DataFiles::OpenBundle(bytes);
    } catch (const std::exception& error) {
        Debug::LogWarning(error.what());
        return nullptr;
    }
}

} // namespace

std::string ResourceInstance::SandBoxPath() const {
    return AssetsPath::PrivatePath(AssetsPath::ASSET_BUNDLES) + std::to_string(m_ResID);
}

void ResourceInstance::StartLoad(const std::string& packagePath) {
    if (packagePath.empty() || m_Source == Source::Nowhere) {
        Debug::LogWarning("There is no bundle ", m_ResID);
        // Ends LOADED without an object, so those waiting get null.
        return LoadedHandle();
    }
    if (m_Source == Source::SandBox) return OnLoaded(Bundle::OpenFile(SandBoxPath()));
    if (m_Source != Source::Package) return OpenFromPack();
    if (!IsFetchedByUrl(packagePath)) return OnLoaded(Bundle::OpenFile(packagePath));
    const auto answer = [this](const base::Variant&, engine::WebRequest* www) { OnLoaded(OpenAnswer(www)); };
    Loader::Instance()->StartLoad(packagePath, Loader::CallBack::Guarded(this, answer));
}

void ResourceInstance::OpenFromPack() {
    const bool isStream = m_Source == Source::StreamPack;
    const std::string name = std::to_string(m_ResID);
    const auto answer = [this, isStream](const std::string& bytes, const base::Variant&, const base::Variant&) {
        // Empty bytes count as a failure. Only what comes from the stream pack has to be
        // deciphered.
        OnLoaded(bytes.empty() ? nullptr : isStream ? OpenEnciphered(bytes) : Bundle::Open(bytes));
    };
    PackResourceManager::GetAssetBundleFromPack(isStream ? AssetsPath::GetNewPath(name) : name,
                                                PackResourceManager::OnBytes::Guarded(this, answer), isStream);
}

Bundle* ResourceInstance::OpenAnswer(const engine::WebRequest* www) const {
    if (!www || !www->Error().empty()) {
        Debug::LogWarningFormat("The bundle {0} can't be read: {1}", m_ResID, www ? www->Error() : "no request");
        return nullptr;
    }
    if (!www->Bytes().empty()) return OpenEnciphered(www->Bytes());
    Debug::LogFormat("1 资源出错，资源id:{0}", m_ResID);
    return nullptr;
}

void ResourceInstance::OnLoaded(Bundle* bundle) {
    m_Bound = bundle;
    if (!bundle) ReportDamage();
    // Without a bundle there is nothing to wait for, so the listeners are answered at once.
    bundle ? StartWaitLoadOver() : LoadedHandle();
}

void ResourceInstance::OnLoaded(Objects objects) {
    m_AllAssets = std::move(objects);
    StartWaitLoadOver();
}

void ResourceInstance::StartWaitLoadOver() {
    if (const auto host = Man::Coroutine())
        host->StartRoutine(WaitLoadOver(this));
    else
        LoadedHandle();
}

engine::Routine ResourceInstance::WaitLoadOver(base::Ref<ResourceInstance> self) {
    // self is a Ref because the instance may go while the routine is suspended, so it is tested
    // again after a wait. The warning repeats every 60 seconds, but the wait goes on.
    for (float since = engine::Time::UnscaledNow(); self && self->WaitsForRefrence();) {
        if (engine::Time::UnscaledNow() - since >= RefrenceWarningTime) {
            Debug::LogWarningFormat("资源等待引用项时间过长，资源id:{0}", self->m_ResID);
            since = engine::Time::UnscaledNow();
        }
        co_await engine::NextFrame{};
    }
    if (!self) co_return;
    self->TakeObjects();
    const auto clip = base::DynamicCast<engine::AudioClip>(self->m_ResObject);
    // A sound is complete only when its data is there. The loop also ends if the clip goes
    // meanwhile.
    while (clip && !clip->IsLoaded()) {
        co_await engine::NextFrame{};
    }
    if (self) self->LoadedHandle();
}

// What has failed for good or is gone will never come. Of bundles that need each other it is enough that they are open.
bool ResourceInstance::WaitsForRefrence() const {
    return std::ranges::any_of(m_Refrence, [this](int id) {
        const ResourceInstance* other = m_Controller->GetInstance(id);
        if (!other) return false;
        // If A and B need each other, both would stay LOADING for ever. As soon as B's bundle is
        // open, A no longer waits for it, and the other way round.
        if (other->m_CurrentState == STATE::LOADING) return !(other->m_Bound && other->Needs(m_ResID));
        return other->m_CurrentState == STATE::WAIT_LOADING;
    });
}

void ResourceInstance::TakeObjects() {
    try {
        if (m_Bound && !m_Bound->IsSceneBundle())
            for (engine::Object* asset : m_Bound->LoadAll()) m_AllAssets.emplace_back(asset);
    } catch (const std::exception& error) {
        Debug::LogWarningFormat("assets load error,{0}", error.what());
        ReportDamage();
    }
    if (m_AllAssets.empty()) return;
    // A sheet of sprites begins with their texture.
    const bool isSheet = m_AllAssets.size() > 1 && base::DynamicCast<engine::Sprite>(m_AllAssets[1]);
    // From a texture and the sprites a and b, the main object is a, and the map gets a and b. A
    // texture alone is itself the main object.
    m_ResObject = m_AllAssets[isSheet ? 1 : 0];
    if (!isSheet) return;
    for (const auto& asset : m_AllAssets)
        if (const auto sprite = base::DynamicCast<engine::Sprite>(asset)) m_AllAssetsMap[sprite->Name()] = sprite;
}

void ResourceInstance::ReportDamage() const {
    if (m_Source == Source::ResourcePack) PackResourceManager::ReportDamage(std::to_string(m_ResID));
}

void ResourceInstance::LoadedHandle() {
    // A shader claims itself, with its own address as clamer, so the EngineObjectManager's Tick
    // passes it over as long as that claim stands.
    if (dynamic_cast<engine::Shader*>(ResObj())) SetStatic(reinterpret_cast<Clamer>(this), true);
    lastLoadSceneID = ResourceHost::Get().CurrentMapID();
    // Set before the answers go out, as a listener may borrow the object inside the call.
    m_CurrentState = STATE::LOADED;
    AnswerAll();
}

} // namespace Com::Res
