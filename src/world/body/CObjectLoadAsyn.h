#pragma once

#include "base/Delegate.h"
#include "base/Variant.h"
#include "resources/bundles/Requests.h"

namespace Com::Res {
class SingleAssetsLoader;
}

/// Work that ends in a later frame, unless it is broken off.
class AsyncObject : public base::Tracked {
public:
    virtual ~AsyncObject() = default;
    virtual void Abort() {}
};

/// Loads one model at a time for its owner, who makes the copy.
class CObjectLoadAsyn final : public AsyncObject, public Com::Res::IResourceRequestEvent {
public:
    enum class EState { None = 0, Loading = 1 };
    enum class EReturn { Success = 0, Fail = 1, Aborted = 2 };
    /// The loader is idle again by then, so that the call may start the next load; TaskID and `par` still tell of this
    /// one.
    using Completion = base::Delegate<void(EReturn result, CObjectLoadAsyn& loader)>;

    CObjectLoadAsyn();
    ~CObjectLoadAsyn() override;
    base::Life Life() const override { return Tracked::Life(); }

    /// Nothing for the id 0, or while a load runs.
    void Load(Completion callback, int strResKey);
    /// Without a word to the completion.
    void Abort() override;
    int TaskID() const { return loadResID; }
    EState State() const { return mState; }

    base::Variant par; // the owner's, for one load
    int priority = 0;

private:
    void OnResourcePrepare(Com::Res::BaseAssetsLoader* rloader, int type, int id, const base::Variant& co) override;
    void StopAllLoader();
    void ClearTempData();

    EState mState = EState::None;
    int loadResID = 0;
    std::unique_ptr<Com::Res::SingleAssetsLoader> m_loaderList;
    Completion mCallback;
};
