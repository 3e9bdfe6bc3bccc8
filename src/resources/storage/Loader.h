#pragma once

#include "base/OrderedMap.h"
#include "common/objects/SingletonKemo.h"
#include "engine/device/Web.h"

#include <deque>
#include <vector>

namespace Com::Res {

/// Fetches web addresses and files for the whole client. Requests for the same address share one answer.
class Loader : public Com::Base::BaseSingletonKemo<Loader> {
public:
    /// Gets the finished request, which may have failed; none when it could not be started.
    using CallBack = base::Delegate<void(const base::Variant& par, engine::WebRequest* www)>;

    static constexpr std::size_t MaxLoadCount = 100; // that run at once

    Loader() { Wants(EachFrame); }
    /// The answer comes in a later frame. A plain path stands for the file.
    void StartLoad(const std::string& url, CallBack callBack, base::Variant markPar = {});

private:
    struct LoaderDelegate {
        CallBack callBack;
        base::Variant par;
    };
    struct LoaderInfo {
        std::string url;
        std::shared_ptr<engine::WebRequest> www;
        std::vector<LoaderDelegate> DelegateList;
    };

    void OnFrame() override;
    static void StartRequest(LoaderInfo& info);

    base::OrderedMap<std::string, std::shared_ptr<LoaderInfo>> LoaderList; // all, by address
    std::vector<std::shared_ptr<LoaderInfo>> LoadingList;
    std::deque<std::shared_ptr<LoaderInfo>> WaitList;
};

} // namespace Com::Res
