#pragma once

#include "base/OrderedMap.h"
#include "engine/canvas/CanvasGraphic.h"

#include <array>
#include <map>

class InlineText;

/// Draws the pictures of all inline texts below it, in one mesh for each atlas, and lets them move. The atlases are
/// those of the sprite graphics below it.
class InlineManager final : public engine::Component {
public:
    /// One picture: corners from the upper left on, clockwise.
    struct SpriteTagInfo {
        std::string _Tag;
        std::array<base::Vec3, 4> _Pos;
        std::array<base::Vec2, 4> _UV;

        void Show(const engine::SpriteAtlas::Frame& frame);
        /// Whatever frame they show.
        bool operator==(const SpriteTagInfo& other) const { return _Tag == other._Tag && _Pos == other._Pos; }
    };
    using SpritesByAtlas = std::map<int, std::vector<SpriteTagInfo>>;

    bool _IsStatic = false;    // nothing moves
    float _AnimationSpeed = 5; // it is counted in every second frame only

    InlineManager() { Wants(EachFrame); }
    void Initialize();
    /// Null for an unknown one, and for one without frames.
    const engine::SpriteAtlas::Group* FindGroup(int atlasID, std::string_view tag) const;
    /// All pictures of a text, in its own space, in place of those before.
    void UpdateTextInfo(const InlineText& text, SpritesByAtlas sprites);
    void RemoveText(const InlineText& text) { UpdateTextInfo(text, {}); }

    /// Shows the present frames; with force also those of atlases that don't move.
    void DoDrawSprite(bool is_force);
    void DrawSpriteAnimation();

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("_IsStatic", _IsStatic);
        v("_AnimationSpeed", _AnimationSpeed);
    }

protected:
    void OnEnabled() override { Initialize(); }
    void OnFrame() override;
    void OnDestroyed() override;

private:
    struct SpriteGraphicInfo {
        base::Ref<engine::SpriteGraphic> _SpriteGraphic;
        base::Ref<engine::SpriteAtlas> atlas;
        base::OrderedMap<std::string, std::size_t> groups;       // their places in the atlas
        base::OrderedMap<int, std::vector<SpriteTagInfo>> texts; // by instance id, in the graphic's space
    };
    void DrawSprites(const SpriteGraphicInfo& info);

    base::OrderedMap<int, SpriteGraphicInfo> _IndexSpriteGraphic;
    base::Ref<engine::Mesh> mesh_; // whichever is being put together
    float _animationTime = 0;
    std::size_t _AnimationIndex = 0;
};
