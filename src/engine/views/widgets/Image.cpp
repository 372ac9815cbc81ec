#include "engine/views/widgets/Image.h"

#include "engine/Engine.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/motion/MotionValue.h"
#include "engine/views/layout/Sides.h"
#include "engine/views/painting/Theme.h"

namespace engine {

namespace {
REGISTER(Image);
const MotionValue fill("fill", &Image::fill);
}  // namespace

void Image::SetPicture(const std::string& key) { picture = key.empty() ? nullptr : Picture::Named(key); }

glm::vec2 Image::NaturalSize(float width) {
    const BoxStyle& box = Theme::BoxOf(style);
    if (box.width > 0 || box.height > 0) return {box.width, box.height};
    if (!picture || picture->Width() <= 0) return {0, 0};
    const glm::vec2 size(picture->Width(), picture->Height());
    return width == Rect::AUTO || width <= 0 ? size : size * (width / size.x);
}

std::string Image::ReadOut() {
    if (fillMode != FillMode::Whole || !Theme::BoxOf(style).filled.empty()) return Value(fill).ToText();
    return picture ? picture->key : "";
}

void Image::OnDestroy() { picture = nullptr; }  // a scene's is large, and the memory of what is gone stands for a while

void Image::Describe(Fields& f) {
    FIELDS(picture);
    Widget::Describe(f);
    FIELDS(style, fillMode, fill, stretch);
    DescribeSides(f, "border", border);
    FIELDS(textureOffset);
}

}  // namespace engine
