/*
 * Answers for the content of plain assets: text, pixels stored row by row, and whether a clip's
 * frame of arrival has come.
 */
#include "engine/assets/Assets.h"

#include "engine/core/Time.h"

namespace engine {

std::string_view TextAsset::Text() const {
    const std::string_view text = bytes;
    return text.substr(text.starts_with("\xEF\xBB\xBF") ? 3 : 0);
}

std::size_t Texture::Place(int x, int y) const {
    if (width < 1 || height < 1) throw base::InvalidOperation("the texture has no pixels: " + Name());
    const auto inside = [this](int i, int size) {
        // The remainder of a negative number is negative in C++: for -1 and size 4 it is -1, and
        // adding 4 gives 3, the opposite side.
        return clamp ? std::clamp(i, 0, size - 1) : ((i % size) + size) % size;
    };
    return static_cast<std::size_t>(inside(y, height)) * static_cast<std::size_t>(width) +
           static_cast<std::size_t>(inside(x, width));
}

base::Color Texture::GetPixel(int x, int y) const {
    return pixels_.empty() ? base::Color{1, 1, 1, 1} : base::At(pixels_, Place(x, y));
}

void Texture::SetPixel(int x, int y, base::Color color) {
    // Comes first, so that a texture without pixels throws before anything is stored.
    const std::size_t place = Place(x, y);
    if (pixels_.empty())
        pixels_.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), {1, 1, 1, 1});
    base::At(pixels_, place) = color;
}

bool AudioClip::IsLoaded() const { return Time::FrameCount() >= loadedInFrame_; }

} // namespace engine
