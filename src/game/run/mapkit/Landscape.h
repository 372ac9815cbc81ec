#pragma once

#include <string>

#include "game/Prelude.h"

namespace game {

// All that the maps of one landscape have in common, from content/landscapes. See docs/maps.md.
class Landscape : public Asset {
public:
    // How often a model is scattered, and how.
    struct Growth {
        float amount = 1;            // a weight among the others; on a ground, how many there are on a cell
        glm::vec2 size{0.8f, 1.2f};  // least and greatest scale
        bool aligned = false;        // of a hedge: runs along the edge, a cell long, instead of being turned at random

        void Describe(Fields& f);
        static bool Expand(const Value& written, Value& whole);  // a number is the amount
    };
    using Mixture = OrderedMap<std::string, Growth>;  // by model

    // What a cell of a plan is made of.
    struct Ground {
        std::string tile;       // model, a cell wide; empty: what lies beyond the map shows
        std::string edge;       // model in its place where this ground ends; empty: the tile
        std::string under;      // mark of a ground that is drawn below it
        std::string wall;       // layer of the wall that keeps everybody off it; empty: it can be walked on
        float clearing = 1.4f;  // metres from the cell's middle in which no wood grows
        Mixture dress;

        void Describe(Fields& f);
    };

    OrderedMap<std::string, Ground> grounds;  // by mark; "." is the usual one
    OrderedMap<std::string, Value> pieces;    // by mark: a template's key, or an object as templates write it
    std::string door;                         // template, a cell wide
    std::string sun;                          // template, once on a map
    std::string air;                          // template, every so often along it; may be empty

    std::string trail;    // model that is dabbed along the way from the start to the exit; may be empty
    std::string beyond;   // model of the ground around the map, a metre wide
    Mixture hedge;        // along the edges
    Mixture woods;        // behind the hedge, wherever they hide nobody
    Mixture undergrowth;  // between them, and where they would

    const Ground* GroundOf(char mark) const;  // none: it is no ground's

    void Describe(Fields& f);
};

}  // namespace game
