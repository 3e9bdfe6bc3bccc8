/*
 * Runs web requests up to a fixed number at once and tells their listeners when they end.
 * StartLoad files a request under its merged address and starts or queues it; OnFrame first moves
 * queued ones up, then hands out the finished ones. LoaderList knows a request through both
 * stages, which is how a second call for the same address finds it.
 */
#include "resources/storage/Loader.h"

#include "base/Log.h"
#include "resources/storage/AssetsPath.h"

#include <algorithm>

namespace Com::Res {

void Loader::StartLoad(const std::string& url, CallBack callBack, base::Variant markPar) {
    const std::string address = AssetsPath::MergeUrl(url);
    LoaderDelegate listener{std::move(callBack), std::move(markPar)};
    if (const auto* present = LoaderList.Find(address)) {
        (*present)->DelegateList.push_back(std::move(listener));
        return;
    }
    const auto info = std::make_shared<LoaderInfo>();
    info->url = address;
    info->DelegateList.push_back(std::move(listener));
    LoaderList.Set(address, info);
    if (LoadingList.size() < MaxLoadCount) {
        LoadingList.push_back(info);
        StartRequest(*info);
    } else {
        WaitList.push_back(info);
    }
}

void Loader::StartRequest(LoaderInfo& info) {
    // If this fails, www stays null, and OnFrame takes the request as finished and passes the null
    // on.
    base::Guard("web request", [&] { info.www = engine::WebRequest::Get(info.url); });
}

void Loader::OnFrame() {
    while (!WaitList.empty() && LoadingList.size() < MaxLoadCount) {
        LoadingList.push_back(std::move(WaitList.front()));
        WaitList.pop_front();
        StartRequest(*LoadingList.back());
    }
    // Those that callbacks start come behind the present place.
    for (std::size_t i = LoadingList.size(); i-- > 0;) {
        const std::shared_ptr<LoaderInfo> info = LoadingList[i];
        if (info->www && !info->www->IsDone()) continue;
        // Leaves both lists before the callbacks run, so one that asks for the same address again
        // starts a new request instead of joining an answered one.
        LoaderList.Remove(info->url);
        LoadingList.erase(LoadingList.begin() + static_cast<std::ptrdiff_t>(i));
        for (const LoaderDelegate& listener : info->DelegateList)
            base::Guard("loaded", [&] { listener.callBack(listener.par, info->www.get()); });
    }
}

} // namespace Com::Res
