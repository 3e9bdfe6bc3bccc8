/*
 * Collects the pictures of inline texts by atlas and rebuilds an atlas's mesh when its pictures or
 * their frames change. Initialize has to register the sprite graphics first, since FindGroup and
 * UpdateTextInfo know just the atlases found there. Texts hand in corners in their own space;
 * these are moved into the graphic's space and kept under the text's instance id until replaced or
 * removed. OnFrame advances one frame index that all groups share.
 */
#include "ui/text/InlineManager.h"

#include "common/time/Timer.h"
#include "engine/core/Time.h"
#include "ui/text/InlineText.h"

using namespace engine;

namespace {

/// Takes a point from the space of `outer`, or from the world if that is null, into that of a node below.
Vec3 Into(const Node& node, const Node* outer, Vec3 point) {
    // `outer` must be null or lie above the node, or the climb runs past the root. The recursion
    // undoes the outermost node first, and at each one position, then rotation, then scale.
    if (&node == outer) return point;
    if (node.Parent() != outer) point = Into(*node.Parent(), outer, point);
    point = node.LocalRotation().Inverse() * (point - node.LocalPosition());
    // A node scaled to 0 has no inverse; its points fall to 0 instead of becoming infinite.
    const auto share = [](float value, float factor) { return factor != 0 ? value / factor : 0; };
    const Vec3 scale = node.LocalScale();
    return {share(point.x, scale.x), share(point.y, scale.y), share(point.z, scale.z)};
}

/// Where a node stands in the space of another one, reckoned from what both hang on: in the world, the places of a
/// panel that has hardly begun to grow lie too close to each other.
Vec3 PlaceIn(const Node& space, const Node& node) {
    Vec3 place;
    const Node* common = &node;
    // Climbs until it meets `space` or a node above it, applying scale, rotation and position in
    // the reverse order of Into. If they share no node, `common` ends as null and the place is in
    // the world, which Into accepts.
    for (; common && common != &space && !space.IsBelow(common); common = common->Parent())
        place = common->LocalPosition() + common->LocalRotation() * base::Scale(place, common->LocalScale());
    return Into(space, common, place);
}

} // namespace

void InlineManager::SpriteTagInfo::Show(const SpriteAtlas::Frame& frame) {
    std::copy_n(frame.uv.begin(), std::min(frame.uv.size(), _UV.size()), _UV.begin());
}

void InlineManager::Initialize() {
    for (SpriteGraphic* graphic : GetNode()->AllBelow<SpriteGraphic>(true)) {
        // The first graphic of an atlas wins. This runs at each enabling, and skipping known
        // atlases keeps the pictures their texts have handed in.
        if (!graphic->atlas || _IndexSpriteGraphic.Contains(graphic->atlas->id)) continue;
        SpriteGraphicInfo& info = _IndexSpriteGraphic.Add(graphic->atlas->id, {graphic, graphic->atlas, {}, {}});
        const auto& groups = graphic->atlas->groups;
        for (std::size_t i = 0; i < groups.size(); ++i)
            if (!groups[i].frames.empty()) info.groups.TryAdd(groups[i].tag, i);
    }
    constexpr float FirstDrawDelay = 0.05f; // the texts have been laid out by then
    // Forced, because the animation passes over static atlases and would not draw them.
    Utils::DelayTimer::Create(FirstDrawDelay,
                              Utils::Timer::OnTimer::Guarded(this, [this](Utils::Timer&) { DoDrawSprite(true); }));
}

// A group that is returned has at least one frame, so callers may take the first one or divide by
// their number.
const SpriteAtlas::Group* InlineManager::FindGroup(int atlasID, std::string_view tag) const {
    const SpriteGraphicInfo* info = _IndexSpriteGraphic.Find(atlasID);
    const std::size_t* place = info && info->atlas ? info->groups.Find(tag) : nullptr;
    const SpriteAtlas::Group* group = place ? &base::At(info->atlas->groups, *place) : nullptr;
    return group && !group->frames.empty() ? group : nullptr;
}

void InlineManager::UpdateTextInfo(const InlineText& text, SpritesByAtlas sprites) {
    for (auto& [atlasID, info] : _IndexSpriteGraphic) {
        const auto own = sprites.find(atlasID);
        // The text has no pictures of this atlas now. A redraw is needed only if it had some
        // before; RemoveText comes through here for every atlas.
        if (own == sprites.end() || !info._SpriteGraphic) {
            if (info.texts.Remove(text.InstanceId())) DrawSprites(info);
            continue;
        }
        // Only the text's place is carried over, not its rotation or scale, and depth is dropped.
        const Vec3 origin = PlaceIn(*info._SpriteGraphic->GetNode(), *text.GetNode());
        for (SpriteTagInfo& sprite : own->second)
            for (Vec3& corner : sprite._Pos) corner += {origin.x, origin.y, 0};
        std::vector<SpriteTagInfo>& shown = info.texts[text.InstanceId()];
        if (shown == own->second) continue; // they keep the frames that they have come to
        // The new list shows the frames its text gave it until the next animation step.
        shown = std::move(own->second);
        DrawSprites(info);
    }
}

void InlineManager::DrawSprites(const SpriteGraphicInfo& info) {
    if (!info._SpriteGraphic) return;
    if (!mesh_) mesh_ = NewAsset<Mesh>();
    Mesh& mesh = *mesh_;
    // The same mesh serves one atlas after another, so the last one's pictures must go.
    mesh.Clear();
    for (const auto& [text, sprites] : info.texts) {
        for (const SpriteTagInfo& sprite : sprites) {
            // Two triangles for each picture. The indices go in before the corners, since the
            // vertex count so far is their base: the second picture gets 4, 5, 6, 4, 6, 7.
            for (const int corner : {0, 1, 2, 0, 2, 3})
                mesh.triangles.push_back(static_cast<int>(mesh.vertices.size()) + corner);
            mesh.vertices.insert(mesh.vertices.end(), sprite._Pos.begin(), sprite._Pos.end());
            mesh.uv.insert(mesh.uv.end(), sprite._UV.begin(), sprite._UV.end());
        }
    }
    info._SpriteGraphic->GetRenderer().SetMesh(mesh);
    info._SpriteGraphic->SetMaterialDirty();
}

void InlineManager::OnFrame() {
    if (!_IsStatic && Time::FrameCount() % 2 == 0) DrawSpriteAnimation();
}

void InlineManager::DrawSpriteAnimation() {
    // Adds the time of one frame but runs in every second. At speed 5 and 60 frames a second, a
    // step takes about 12 calls, or 24 frames: 0.4 seconds.
    _animationTime += Time::Delta() * _AnimationSpeed;
    if (_animationTime < 1) return;
    _animationTime = 0;
    // Grows without wrapping; each group takes it modulo its own length. At 7, a group of three
    // frames shows frame 1 and one of four shows frame 3.
    ++_AnimationIndex;
    DoDrawSprite(false);
}

void InlineManager::DoDrawSprite(bool is_force) {
    for (auto& [atlasID, info] : _IndexSpriteGraphic) {
        if (!info.atlas || info.texts.empty() || (info.atlas->isStatic && !is_force)) continue;
        for (auto& [text, sprites] : info.texts)
            for (SpriteTagInfo& sprite : sprites)
                if (const SpriteAtlas::Group* group = FindGroup(atlasID, sprite._Tag))
                    sprite.Show(group->frames[_AnimationIndex % group->frames.size()]);
        DrawSprites(info);
    }
}

void InlineManager::OnDestroyed() {
    _IndexSpriteGraphic.clear(); // texts that go after it find nothing to redraw
    Destroy(mesh_);
}
