#pragma once

#include "game/Prelude.h"

namespace game {

// The start screen's ways in without an address: by the social network, and without an account.
class LoginViewController : public Component {
public:
    static inline Ref<LoginViewController> instance;

    Ref<Object> UIBlock;

    void FacebookLogin();
    void AnonymousLogin();

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
