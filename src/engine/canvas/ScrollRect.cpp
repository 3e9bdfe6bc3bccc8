/*
 * Moves a content rectangle within a view by finger, wheel, scroll bar or code. Pointer events
 * move the content at once. OnLateFrame then keeps to the end if asked, follows the bars, glides
 * or measures the finger's speed, and last updates the bars and tells the listeners. Edges are
 * compared as spans in the view's space, and ReturnWay gives the correction at them. ownPlace_ is
 * where the view last knew the content to be, so a difference shows that something else has moved
 * it.
 */
#include "engine/canvas/ScrollRect.h"

#include "engine/canvas/CanvasLayout.h"
#include "engine/canvas/CanvasUpdates.h"
#include "engine/canvas/Tween.h"
#include "engine/core/Time.h"

#include <limits>

namespace engine {

namespace {

/// The further, the harder it gets.
float Rubber(float beyond, float length) {
    if (length <= 0) return 0;
    // Approaches length but doesn't exceed it: with a length of 100, a pull of 100 gives about 35
    // and one of 1000 about 85.
    const float pulled = (1 - 1 / (std::abs(beyond) * 0.55f / length + 1)) * length;
    return beyond < 0 ? -pulled : pulled;
}

std::ptrdiff_t CountItems(const RectTransform& content) {
    // Hidden and doomed children are left out, so an item destroyed in this frame no longer counts
    // even while it is still in the list.
    return std::ranges::count_if(content.GetNode()->Children(),
                                 [](const Node* item) { return item->ActiveSelf() && !item->IsDoomed(); });
}

} // namespace

RectTransform& ScrollRect::View() const { return viewport ? *viewport : base::Deref(GetNode()->GetRect()); }

ScrollRect::Span ScrollRect::ViewSpan(int axis) const {
    const base::Rect& rect = View().GetRect();
    return axis ? Span{rect.y, rect.y + rect.height} : Span{rect.x, rect.x + rect.width};
}

ScrollRect::Span ScrollRect::ContentSpan(int axis) const {
    // Corners 0 and 2 lie opposite each other and serve as low and high ends. The way through the
    // world takes in scale and offset between content and view. Content must not be null here.
    const std::array<Vec3, 4> corners = content->WorldCorners();
    const Vec3 low = View().GetNode()->InverseTransformPoint(corners[0]);
    const Vec3 high = View().GetNode()->InverseTransformPoint(corners[2]);
    return axis ? Span{low.y, high.y} : Span{low.x, high.x};
}

bool ScrollRect::CanTellPlaces() const {
    constexpr float Finest = 0.05f;
    const Vec3 place = View().GetNode()->Position(), scale = View().GetNode()->LossyScale();
    // The step between neighbouring floats at this distance from the origin. At 1000 it is about
    // 0.00012: a scale of 1 makes 0.05 units far larger than that, a scale of 0.001 makes them
    // smaller, and the check below fails.
    const float grain = std::max(std::abs(place.x), std::abs(place.y)) * std::numeric_limits<float>::epsilon();
    const float unit = std::min(std::abs(scale.x), std::abs(scale.y));
    if (unit * Finest > grain) return true;
    // On a canvas whose units are small in the world, places are never told that exactly. So only a panel that still
    // grows has to wait.
    for (const Node* node = View().GetNode(); node; node = node->Parent())
        if (TweenScale::ScaleAtRest(*node) != node->LocalScale()) return false;
    return unit > 0;
}

float ScrollRect::Normalized(int axis) const {
    if (!content) return 0;
    const Span view = ViewSpan(axis), inner = ContentSpan(axis);
    const float hidden = inner.Length() - view.Length();
    // Nothing is hidden, so there is no range to divide by, and the answer is one end or the
    // other.
    if (hidden <= 0) return view.low > inner.low ? 1.0f : 0.0f;
    // With a view from 0 to 100 and content from -50 to 250, 200 units are hidden and the result
    // is 50 / 200 = 0.25.
    return (view.low - inner.low) / hidden;
}

float ScrollRect::WayTo(int axis, float normalized) const {
    const Span view = ViewSpan(axis), inner = ContentSpan(axis);
    const float hidden = inner.Length() - view.Length();
    // For the same spans the way to 1 is 0 - 200 + 50 = -150, which brings the content's high end
    // from 250 to the view's 100.
    return hidden > 0 ? view.low - normalized * hidden - inner.low : 0;
}

void ScrollRect::SetNormalizedPosition(Vec2 position) {
    if (content)
        content->SetAnchoredPosition(content->AnchoredPosition() + Vec2{WayTo(0, position.x), WayTo(1, position.y)});
}

void ScrollRect::LayOutContent() {
    if (!content) return;
    CanvasUpdates& updates = CanvasUpdates::Get();
    MarkLayout(*content->GetNode()); // nothing does when a child is only going to leave
    const Node* const before = std::exchange(updates.early, content->GetNode());
    updates.Update();
    // Restores the earlier value, so a call made during another one doesn't disturb the outer one.
    updates.early = before;
}

void ScrollRect::StopMovement() {
    velocity = {};
    end_.reset();
}

void ScrollRect::ScrollToEnd(int axis, base::Delegate<void()> fit) {
    StopMovement();
    LayOutContent();
    fit();
    if (!content) return;
    Vec2 place = content->AnchoredPosition();
    // Read after fit, which may have changed the size. Content of 500 in a rectangle of 200 goes
    // to 300, and smaller content goes to 0.
    place[axis] = std::max(content->Size()[axis] - RectTransform::Of(*GetNode()).Size()[axis], 0.0f);
    content->SetAnchoredPosition(place);
    // Other content than such a list isn't laid out by itself.
    if (content->GetNode()->Get<LayoutGroup>())
        end_ = {axis, std::move(fit), place, CountItems(*content), Time::FrameCount()};
}

void ScrollRect::StayAtEnd() {
    if (!end_) return;
    // Taken out first, so each return below gives up for good. The local copy also keeps fit alive
    // while ScrollToEnd clears end_.
    const End end = *std::exchange(end_, std::nullopt);
    constexpr float Trembling = 0.5f; // the view can tell only so exactly where the end is
    if (!content || finger_ || Distance(content->AnchoredPosition(), end.place) > Trembling) return;
    // An end set in frame 10 is renewed in frames 10 and 11 and dropped in 12.
    if (Time::FrameCount() > end.frame + 1) return; // new items have shown by then how large they are
    if (CountItems(*content) > end.items) return;   // whoever brings more has to send it there again
    ScrollToEnd(end.axis, end.fit);
    // Keeps the first frame number, or each renewal would extend the time by another frame.
    if (end_) end_->frame = end.frame;
}

Vec2 ScrollRect::ReturnWay(Vec2 moved) const {
    Vec2 way;
    if (movementType == Movement::Unrestricted) return way;
    for (const int axis : {0, 1}) {
        if (!(axis ? vertical : horizontal)) continue;
        const Span view = ViewSpan(axis);
        Span inner = ContentSpan(axis);
        inner.low += moved[axis];
        inner.high += moved[axis];
        // content that is too small lies at the left and at the top
        const float atLow = view.low - inner.low, atHigh = view.high - inner.high;
        // For x, a view from 0 to 100 and content from 20 to 320 give -20 and -220, so the way is
        // -20 and closes the gap at the left. Content from 10 to 50 gives -10 and 50: x takes -10,
        // to the left, and y takes 50, to the top.
        if (axis)
            way.y = std::max(atHigh, std::min(atLow, 0.0f));
        else
            way.x = std::min(atLow, std::max(atHigh, 0.0f));
    }
    return way;
}

void ScrollRect::MoveTo(Vec2 position) {
    const Vec2 present = content->AnchoredPosition();
    if (!horizontal) position.x = present.x;
    if (!vertical) position.y = present.y;
    if (position != present) content->SetAnchoredPosition(position);
    // Noted even when nothing moved, since later checks compare against it.
    ownPlace_ = content->AnchoredPosition();
}

void ScrollRect::KeepUnderFinger() {
    const Vec2 place = content->AnchoredPosition(), moved = place - ownPlace_;
    if (moved == Vec2()) return;
    ownPlace_ = place;
    // Drag reckons from this start. If the finger has pulled the content from 0 to 30 and code
    // adds 100, the start becomes 100 and the next target is 130, not 30.
    contentStart_ = contentStart_ + moved;
    lastPosition_ = lastPosition_ + moved; // or this would pass for a throw of the finger
    // lastPosition_ has moved along, so OnLateFrame couldn't see this change by itself.
    isNews_ = true;
}

bool ScrollRect::Handles(PointerKind kind) const {
    return IsOneOf(kind, PointerKind::InitializeDrag, PointerKind::BeginDrag, PointerKind::Drag, PointerKind::EndDrag,
                   PointerKind::Scroll);
}

void ScrollRect::OnPointer(PointerKind kind, PointerEventData& data) {
    const bool isHeld = finger_ == data.pointerId;
    // Comes before the check for content, so a drag also ends when the content has gone meanwhile.
    if (kind == PointerKind::EndDrag && isHeld) finger_.reset();
    if (!content) return;
    if (kind == PointerKind::Scroll) {
        // With both axes free the wheel moves the vertical one. ReturnWay stops it at the edge, in
        // elastic mode too, unless movement is unrestricted.
        const Vec2 moved = vertical ? Vec2{0, -data.scrollDelta.y * scrollSensitivity}
                                    : Vec2{data.scrollDelta.y * scrollSensitivity, 0};
        return MoveTo(content->AnchoredPosition() + moved + ReturnWay(moved));
    }
    if (kind == PointerKind::InitializeDrag && !finger_) velocity = {};
    // A second finger can't take over while the first one drags, and its Drag events fail the
    // isHeld check.
    if (kind == PointerKind::BeginDrag && (!finger_ || isHeld)) {
        finger_ = data.pointerId;
        contentStart_ = ownPlace_ = content->AnchoredPosition();
    }
    if (kind != PointerKind::Drag || !isHeld) return;
    KeepUnderFinger();
    // Reckoned from the press, not from where the drag began, so the first Drag makes up for the
    // threshold. Both points use the press camera and so can be subtracted.
    const std::optional<Vec2> from = View().ScreenToLocal(data.pressPosition, data.pressCamera.Get());
    const std::optional<Vec2> to = View().ScreenToLocal(data.position, data.pressCamera.Get());
    if (!from || !to) return;
    Vec2 target = contentStart_ + *to - *from;
    // First brings the target back to the edge. Elastic mode then lets it out again by the
    // softened part: 100 too far in a view of 100 ends about 35 beyond.
    const Vec2 back = ReturnWay(target - content->AnchoredPosition());
    target = target + back;
    if (movementType == Movement::Elastic)
        target = target - Vec2{Rubber(back.x, ViewSpan(0).Length()), Rubber(back.y, ViewSpan(1).Length())};
    MoveTo(target);
}

void ScrollRect::Glide(float seconds) {
    const Vec2 back = ReturnWay({});
    // Velocity is kept while places can't be told, so the movement goes on once they can.
    if ((back == Vec2() && velocity == Vec2()) || !CanTellPlaces()) return;
    Vec2 position = content->AnchoredPosition();
    for (const int axis : {0, 1}) {
        float& speed = velocity[axis];
        float& place = position[axis];
        Vec2 way = back;
        if (movementType == Movement::Elastic && way[axis] != 0) {
            place = base::SmoothDamp(place, place + way[axis], speed, elasticity,
                                     std::numeric_limits<float>::infinity(), seconds);
        } else if (inertia) {
            // The power makes the slowdown independent of the frame rate: at 0.135, a speed of
            // 1000 is about 367 after half a second and 135 after a whole one.
            speed *= std::pow(decelerationRate, seconds);
            place += speed * seconds;
        } else {
            speed = 0;
        }
        // Slowing by a factor hardly gets to zero, and only a speed of exactly 0 lets the early
        // return above end the glide.
        if (std::abs(speed) < 1) speed = 0;
    }
    if (movementType == Movement::Clamped) position = position + ReturnWay(position - content->AnchoredPosition());
    MoveTo(position);
}

bool ScrollRect::FollowBar(int axis) {
    Scrollbar* const bar = BarOf(axis);
    KnownBar& known = bars_[static_cast<std::size_t>(axis)];
    const int moves = bar ? bar->Moves() : 0;
    // A bar seen for the first time brings its old count of moves, which is taken as known so that
    // it doesn't shift the content.
    if (known.bar != bar) known = {bar, moves};
    if (std::exchange(known.moves, moves) == moves) return false;
    if (finger_) {
        known.isShown = false; // the handle goes back to where the content is
        return false;
    }
    // The bar decides the place, and a leftover glide would carry the content away from it.
    velocity[axis] = 0;
    Vec2 place = content->AnchoredPosition();
    place[axis] += WayTo(axis, bar->Value());
    MoveTo(place);
    return true;
}

// Without news the bar is set only once, as soon as the content is longer than the view. FollowBar
// clears isShown to have the handle put back.
void ScrollRect::ShowInBar(int axis, float normalized, bool isNews) {
    Scrollbar* const bar = BarOf(axis);
    bool& isShown = bars_[static_cast<std::size_t>(axis)].isShown;
    // Content that isn't laid out yet has no place.
    const bool isDue = isNews || (!isShown && ContentSpan(axis).Length() > ViewSpan(axis).Length());
    if (!bar || !isDue) return;
    isShown = true;
    bar->ShowPlace(normalized);
}

void ScrollRect::OnEnabled() {
    RectTransform::Of(*GetNode());
    // Execute skips inactive nodes, so the EndDrag may have been missed while this was hidden.
    finger_.reset();
    velocity = {};
    // Others may have used the bars meanwhile.
    for (const int axis : {0, 1})
        if (Scrollbar* bar = BarOf(axis)) bars_[static_cast<std::size_t>(axis)] = {bar, bar->Moves()};
    if (!content) return;
    ownPlace_ = content->AnchoredPosition();
    if (hasTold_) return; // what has moved while it was hidden is news
    // Until something has been told, the present place counts as known, and enabling alone isn't a
    // change.
    lastPosition_ = ownPlace_;
    lastTold_ = NormalizedPosition();
}

void ScrollRect::OnLateFrame() {
    StayAtEnd();
    if (!content) return;
    const float seconds = Time::UnscaledDelta();
    if (finger_) KeepUnderFinger();
    const bool isLed[]{FollowBar(0), FollowBar(1)};
    if (!finger_) {
        // A move by a bar has already updated ownPlace_, so what still differs came from elsewhere
        // and ends the glide.
        if (content->AnchoredPosition() != ownPlace_) velocity = {};
        if (seconds > 0) Glide(seconds);
    } else if (inertia && seconds > 0) {
        const Vec2 speed = (content->AnchoredPosition() - lastPosition_) / seconds;
        // Smooths the speed, so one uneven frame doesn't decide the throw: at 60 frames a second
        // each frame goes a sixth of the way to the new value.
        velocity = Lerp(velocity, speed, seconds * 10);
    }
    hasTold_ = true;
    const Vec2 position = content->AnchoredPosition(), normalized = NormalizedPosition();
    const bool moved = position != lastPosition_;
    lastPosition_ = ownPlace_ = position;
    // The exchange stands first so that the flag is cleared in every case. The normalised place is
    // compared as well, because it changes when the content is resized without moving.
    const bool isNews = std::exchange(isNews_, false) || moved || normalized != lastTold_;
    for (const int axis : {0, 1})
        if (!isLed[axis]) ShowInBar(axis, normalized[axis], isNews);
    if (!isNews) return;
    // Stored before the listeners run, so content moved by one of them, or a call to TellAgain,
    // counts as news in the next frame.
    lastTold_ = normalized;
    onValueChanged.Raise(normalized);
}

} // namespace engine
