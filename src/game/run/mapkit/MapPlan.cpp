#include "game/run/mapkit/MapPlan.h"

#include <limits>
#include <set>

namespace game {

MapPlan::MapPlan(const std::vector<std::string>& rows, const Landscape& landscape) : landscape(landscape) {
    for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
        std::string& cells = marks.emplace_back();
        for (std::size_t i = 0; i < row->size(); ++i) {
            if (i % 2 == 0) cells += (*row)[i];
            else if ((*row)[i] != ' ') throw std::runtime_error("a mark stands between two cells in the row \"" + *row + "\"");
        }
        size = {std::max(size.x, static_cast<int>(cells.size())), size.y + 1};
    }
}

char MapPlan::At(Cell cell) const {
    const auto x = static_cast<std::size_t>(cell.x), y = static_cast<std::size_t>(cell.y);
    return y < marks.size() && x < marks[y].size() ? marks[y][x] : NOTHING;
}

char MapPlan::GroundMark(Cell cell) const {
    const char mark = At(cell);
    return mark == NOTHING || landscape.GroundOf(mark) ? mark : FLOOR;
}

bool MapPlan::IsWalkable(Cell cell) const { return At(cell) != NOTHING && landscape.GroundOf(GroundMark(cell))->wall.empty(); }

bool MapPlan::HoldsPiece(Cell cell) const {
    const char mark = At(cell);
    return mark != GroundMark(cell) && mark != START && mark != EXIT && !IsGate(mark) && !IsFoeSpot(mark) && !IsRoomNumber(mark);
}

bool MapPlan::Touches(Cell cell, int distance, const Test& test) const {
    for (int y = -distance; y <= distance; ++y)
        for (int x = -distance; x <= distance; ++x)
            if (test(cell + Cell(x, y))) return true;
    return false;
}

std::vector<MapPlan::Cell> MapPlan::Where(const Test& test) const {
    std::vector<Cell> cells;
    for (int y = -1; y <= size.y; ++y)
        for (int x = -1; x <= size.x; ++x)
            if (test({x, y})) cells.emplace_back(x, y);
    return cells;
}

std::vector<MapPlan::Cell> MapPlan::Where(char mark) const {
    return Where([&](Cell cell) { return At(cell) == mark; });
}

MapPlan::Cell MapPlan::Only(char mark) const {
    const std::vector<Cell> cells = Where(mark);
    if (cells.size() != 1) throw std::runtime_error(std::string("the plan needs exactly one ") + mark);
    return cells.front();
}

// Each as wide as it can be, and then as long.
std::vector<MapPlan::Block> MapPlan::Blocks(const Test& test) const {
    const std::vector<Cell> cells = Where(test);
    std::vector<bool> left(IndexCount());
    for (const Cell cell : cells) left[IndexOf(cell)] = true;
    const auto isLeft = [&](Cell from, int count) {
        if (from.x + count - 1 > size.x || from.y > size.y) return false;
        const auto first = left.begin() + static_cast<std::ptrdiff_t>(IndexOf(from));
        return std::count(first, first + count, true) == count;
    };

    std::vector<Block> blocks;
    for (const Cell first : cells) {
        if (!isLeft(first, 1)) continue;
        Cell count(1, 0);
        while (isLeft(first, count.x + 1)) ++count.x;
        for (; isLeft(first + Cell(0, count.y), count.x); ++count.y)
            std::fill_n(left.begin() + static_cast<std::ptrdiff_t>(IndexOf(first + Cell(0, count.y))), count.x, false);
        blocks.push_back({first, count});
    }
    return blocks;
}

std::vector<MapPlan::Cell> MapPlan::RoomAround(Cell cell) const {
    std::vector<Cell> room{cell};
    std::vector<bool> seen(IndexCount());
    seen[IndexOf(cell)] = true;
    for (std::size_t i = 0; i < room.size(); ++i) {
        for (const Cell side : SIDES) {
            const Cell next = room[i] + side;
            if (!IsWalkable(next) || IsGate(At(next)) || seen[IndexOf(next)]) continue;
            seen[IndexOf(next)] = true;
            room.push_back(next);
        }
    }
    return room;
}

float MapPlan::Toil(Cell cell) const {
    if (HoldsPiece(cell)) return 12;
    const auto isInTheWay = [this](Cell other) { return !IsWalkable(other) || HoldsPiece(other); };
    return Touches(cell, 1, isInTheWay) ? 2.5f : 1;
}

std::vector<MapPlan::Cell> MapPlan::Way(Cell from, Cell to) const {
    std::vector<float> toil(IndexCount(), std::numeric_limits<float>::infinity());  // from there to the goal
    std::vector<Cell> onward(IndexCount());
    std::set<std::tuple<float, int, int>> open{{0, to.x, to.y}};
    toil[IndexOf(to)] = 0;
    while (!open.empty()) {
        const auto [sum, x, y] = open.extract(open.begin()).value();
        const Cell at(x, y);
        for (int i = 0; i < 9; ++i) {
            const Cell step(i % 3 - 1, i / 3 - 1), next = at + step;
            if (!IsWalkable(next) || !IsWalkable({next.x, y}) || !IsWalkable({x, next.y})) continue;
            const float further = sum + Toil(next) * glm::length(glm::vec2(step));
            if (further >= toil[IndexOf(next)]) continue;
            toil[IndexOf(next)] = further;
            onward[IndexOf(next)] = at;
            open.emplace(further, next.x, next.y);
        }
    }
    if (std::isinf(toil[IndexOf(from)])) return {};
    std::vector<Cell> way{from};
    while (way.back() != to) way.push_back(onward[IndexOf(way.back())]);
    return way;
}

}  // namespace game
