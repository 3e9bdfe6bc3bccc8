/*
 * Loads one resource at a time and reports the result through a completion. Load moves the state
 * from None to Loading, and either OnResourcePrepare or Abort moves it back.
 */
#include "world/body/CObjectLoadAsyn.h"

#include "resources/bundles/AssetsLoadManager.h"
#include "resources/bundles/ResourceManager.h"

using Com::Res::AssetsLoadManager;

// Defined here because the header only declares SingleAssetsLoader, and its unique_ptr needs the
// whole type to delete it.
CObjectLoadAsyn::CObjectLoadAsyn() = default;
CObjectLoadAsyn::~CObjectLoadAsyn() = default;

void CObjectLoadAsyn::Load(Completion callback, int strResKey) {
    if (strResKey == 0 || mState != EState::None) return;
    mCallback = std::move(callback);
    // Set before the loader starts, since OnResourcePrepare ignores an answer that comes in any
    // other state.
    mState = EState::Loading;
    loadResID = strResKey;
    m_loaderList = AssetsLoadManager::Instance().CreatSingleLoader();
    m_loaderList->SetPriority(priority);
    m_loaderList->Load(loadResID, 0, {}, this);
}

void CObjectLoadAsyn::Abort() {
    if (mState != EState::Loading) return;
    StopAllLoader();
    ClearTempData();
}

void CObjectLoadAsyn::StopAllLoader() {
    mState = EState::None;
    if (m_loaderList) AssetsLoadManager::Instance().Recycle(m_loaderList);
}

void CObjectLoadAsyn::ClearTempData() {
    loadResID = 0;
    mCallback = nullptr;
    par = {};
}

void CObjectLoadAsyn::OnResourcePrepare(Com::Res::BaseAssetsLoader*, int, int id, const base::Variant&) {
    if (mState != EState::Loading) return;
    const bool isLoaded = Com::Res::ResourceManager::Instance().GetLoadedObject(id) != nullptr;
    const Completion completion = std::exchange(mCallback, nullptr);
    StopAllLoader();
    completion(isLoaded ? EReturn::Success : EReturn::Fail, *this);
    // If the completion has started another load, the state is Loading again, and clearing would
    // wipe the new load's id and callback.
    if (mState == EState::None) ClearTempData();
}
