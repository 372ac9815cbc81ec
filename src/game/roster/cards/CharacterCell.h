#pragma once

#include "game/Prelude.h"

namespace game {

// The card of a hero or minion in a list.
class CharacterCell : public Component {
public:
    int ID = 0;
    bool isUsing = false;  // in the party, or on an expedition

    void Init(int id, bool _isUsing, bool _isHero);
    void SimpleInit(int id, bool _isHero, int _level, int _playerLevel);  // only shows
    void RefreshMinionListCard();
    void OnClickHandle();
};

}  // namespace game
