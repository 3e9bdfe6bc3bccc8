#pragma once

#include "app/foundation/SingletonKemo.h"
#include "base/Delegate.h"

/// Knows for each file whether the package or the private storage holds the one that counts. No lists are read yet: the
/// package counts.
class ResPackPath : public Com::Base::BaseSingletonKemo<ResPackPath> {
public:
    using CallBack = base::Delegate<void()>;

    void Init(CallBack callBack) { callBack(); }
    /// Earlier, which files came with the package.
    void InitFirstPackList(CallBack callBack) { callBack(); }
};
