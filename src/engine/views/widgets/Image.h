#pragma once

#include <memory>
#include <string>

#include "engine/views/widgets/FillMode.h"
#include "engine/views/widgets/Widget.h"

namespace engine {

class Picture;

// A picture, or a shape of the theme: a panel, a badge, a bar.
class Image : public Widget {
public:
    using FillMode = engine::FillMode;

    std::string style;                 // a box of the theme, drawn behind the picture; with `fill` it is a bar
    std::shared_ptr<Picture> picture;  // by its key in content; also what a camera sees, or a player's photo
    FillMode fillMode = FillMode::Whole;
    float fill = 1;              // 0 to 1, the part that is shown
    bool stretch = false;        // true: fills the rectangle; false: keeps the picture's proportions
    glm::vec4 border{0};         // left, top, right, bottom edges of the picture that keep their size, in its pixels
    glm::vec2 textureOffset{0};  // fractions of the picture; beyond it its edge is drawn out

    glm::vec2 NaturalSize(float width) override;
    void Paint(Brush& brush) override;
    std::string ReadOut() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

    void SetPicture(const std::string& key);  // empty: none

protected:
    void PaintPicture(Brush& brush, const Box& box, const glm::vec4& tint);
};

}  // namespace engine
