#pragma once

#include "game/shell/screens/BackEntry.h"

namespace game {

// Presents a hero who has joined.
class GetHeroViewController : public Component {
public:
    void GetNewHero(int ID);
    void BackToTitle();

    void Describe(Fields& f) override;

private:
    BackEntry back;
};

}  // namespace game
