#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/run/mapkit/Landscape.h"

namespace game {

// A map seen from above, as its author draws it: a mark for each cell, a blank between two. The first row is the far end.
class MapPlan {
public:
    using Cell = glm::ivec2;  // from the near left corner
    using Test = std::function<bool(Cell)>;

    // Cells that make a rectangle.
    struct Block {
        Cell first, count;

        glm::vec3 Middle() const { return (PlaceOf(first) + PlaceOf(first + count - 1)) / 2.f; }
        glm::vec2 Size() const { return glm::vec2(count) * CELL; }  // metres
    };

    static constexpr float CELL = 1.6f;  // metres
    static constexpr char NOTHING = ' ', FLOOR = '.', START = 'S', EXIT = 'E', FAIRY = 'F', DOOR = '=', THRESHOLD = ':', REMARK = '!';
    static constexpr Cell SIDES[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};

    // Throws when a mark stands between two cells.
    MapPlan(const std::vector<std::string>& rows, const Landscape& landscape);

    static glm::vec3 PlaceOf(Cell cell) {
        return glm::vec3(static_cast<float>(cell.x) + 0.5f, 0, static_cast<float>(cell.y) + 0.5f) * CELL;
    }
    static Cell CellAt(const glm::vec3& place) { return Cell(glm::floor(glm::vec2(place.x, place.z) / CELL)); }
    static bool IsFoeSpot(char mark) { return mark >= 'a' && mark <= 'z'; }
    static bool IsRoomNumber(char mark) { return mark >= '1' && mark <= '9'; }
    static bool IsGate(char mark) { return mark == DOOR || mark == THRESHOLD; }

    Cell Size() const { return size; }
    char At(Cell cell) const;          // NOTHING outside the plan
    char GroundMark(Cell cell) const;  // FLOOR under all that stands on the map
    bool IsWalkable(Cell cell) const;
    bool HoldsPiece(Cell cell) const;
    bool Touches(Cell cell, int distance, const Test& test) const;  // itself, or one at most so many cells away in any direction

    // --- These go row by row from the near end, and one cell beyond the plan on all sides. ---
    std::vector<Cell> Where(const Test& test) const;
    std::vector<Cell> Where(char mark) const;
    Cell Only(char mark) const;  // throws unless there is exactly one
    std::vector<Block> Blocks(const Test& test) const;

    std::vector<Cell> RoomAround(Cell cell) const;    // all that can be reached without passing a gate
    std::vector<Cell> Way(Cell from, Cell to) const;  // keeps away from edges and pieces; empty: there is none

private:
    std::size_t IndexOf(Cell cell) const { return static_cast<std::size_t>((cell.y + 1) * (size.x + 2) + cell.x + 1); }
    std::size_t IndexCount() const { return IndexOf(size) + 1; }
    float Toil(Cell cell) const;

    const Landscape& landscape;
    std::vector<std::string> marks;  // by y, then x
    Cell size{0};
};

}  // namespace game
