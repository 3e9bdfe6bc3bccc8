/*
 * Holds at most one request and answers it from the frame callback, with a way found on the active
 * graph. Asking only stores it; the search and the call of its delegate come in a later frame.
 */
#include "engine/navigation/Seeker.h"

#include "engine/Register.h"
#include "engine/core/Time.h"

namespace engine {

float NavPath::Length() const {
    float length = 0;
    for (std::size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
    return length;
}

void Seeker::Ask(Vec3 start, Vec3 other, std::optional<float> flight, Done done) {
    request_ = {start, other, flight, std::move(done), Time::FrameCount()};
}

void Seeker::OnFrame() {
    if (!request_ || request_->frame == Time::FrameCount()) return;
    // Taken out before the delegate runs, so that a new request made from inside it stays for a
    // later frame.
    const Request request = *std::exchange(request_, std::nullopt);
    NavGraph* graph = NavGraph::Active();
    if (!graph)
        path_.points.clear();
    else if (request.flight)
        graph->FindFlight(request.start, request.other, *request.flight, path_.points);
    else if (Vec3 reached; goesStraight)
        path_.points = {request.start,
                        graph->IsStraight(request.start, request.other, &reached) ? request.other : reached};
    else
        graph->FindPath(request.start, request.other, endMode, prefersRoads, path_.points);
    // A straight way has two points even when it is blocked, so that one fails only without a
    // graph.
    path_.failed = path_.points.empty();
    request.done(path_);
}

void RegisterNavigation() {
    base::ClassRegistry::Register<NavGraph>("engine.NavGraph").Base<Component>();
    base::ClassRegistry::Register<Seeker>("engine.Seeker").Base<Component>();
}

} // namespace engine
