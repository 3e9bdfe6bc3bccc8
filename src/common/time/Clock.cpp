/*
 * Fetches a web page of time fields and stores its numbers in netTime, in page order. Get starts
 * the routine, which waits for the answer and passes it to Parse; a standard exception from there
 * is logged and goes no further.
 */
#include "common/time/Clock.h"

#include "base/Numbers.h"
#include "common/objects/SceneComponents.h"
#include "common/text/StringToolkit.h"
#include "engine/device/Web.h"
#include "logic/support/Debug.h"

namespace Assets::Scripts::Utility {

using ClientLogic::Debug;

void Clock::Get() { Common::CoroutineManager::Instance()->StartRoutine(GetTime()); }

engine::Routine Clock::GetTime() {
    const base::Ref<Clock> self(this);
    Debug::Log("Start get web time");
    auto request = engine::WebRequest::Get(timeURL);
    co_await request;
    // The clock may be destroyed while the request is under way, so no member is touched before
    // this check.
    if (!self) co_return;
    try {
        Parse(request->Bytes());
    } catch (const std::exception& error) {
        Debug::LogException(error);
    }
}

void Clock::Parse(const std::string& response) {
    const auto lines = StringToolkit::SplitByLine(response);
    // Seven numbers after the first line need at least eight lines; a shorter page leaves netTime
    // as it was.
    if (!lines || lines->size() <= netTime.size()) return;
    for (std::size_t i = 1; i < lines->size(); ++i) {
        const auto fields = StringToolkit::Split((*lines)[i], StringToolkit::separatorDict);
        std::string_view value = base::At(base::Deref(fields), 1);
        // The minimum covers values under two characters, as removing more than a view holds is
        // undefined.
        value.remove_suffix(std::min<std::size_t>(2, value.size())); // a semicolon and a carriage return
        const auto number = base::ParseInt32(value);
        if (!number) throw base::FormatError("'" + (*lines)[i] + "' holds no number");
        base::At(netTime, i - 1) = *number;
    }
    Debug::Log("end get web time");
}

} // namespace Assets::Scripts::Utility
