#include "engine/views/layout/Sides.h"

#include <stdexcept>

namespace engine {

void DescribeSides(Fields& fields, const char* name, glm::vec4& sides) {
    Value written;
    if (fields.Writing()) written = Value::Array{sides.x, sides.y, sides.z, sides.w};
    fields(name, written);
    if (!fields.Reading() || written.IsNull()) return;
    if (written.IsNumber()) {
        sides = glm::vec4(static_cast<float>(written.Fraction()));
        return;
    }
    const auto side = [&](std::size_t index) { return static_cast<float>(written[index].Fraction()); };
    if (written.Size() == 2) sides = {side(0), side(1), side(0), side(1)};
    else if (written.Size() == 4) sides = {side(0), side(1), side(2), side(3)};
    else throw std::runtime_error(std::string(name) + ": one, two or four numbers are expected");
}

}  // namespace engine
