#pragma once

#include "game/Prelude.h"

namespace game {

// What several may stop at once is held by each of them, and goes on when the last one lets go. A hold ends with its owner.
class Hold {
public:
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;
    ~Hold() { Release(); }

    void Release();  // nothing when it is not held, or no longer
    bool IsHeld() const;

protected:
    enum class Kind { Time, BackKey };
    explicit Hold(Kind kind) : kind(kind) {}
    void Take(const Ref<Entity>& owner, float speed);
    static void EndAll(Kind kind);

private:
    friend struct HoldsInForce;

    Kind kind;
    int number = 0;  // 0: never taken
};

// Slows the game's time down, or lets it stand. The slowest hold counts; without any, `Time::scale` is 1. All end with the scene.
class TimeHold : public Hold {
public:
    TimeHold() : Hold(Kind::Time) {}
    explicit TimeHold(const Ref<Entity>& owner, float speed = 0) : TimeHold() { Set(owner, speed); }

    void Set(const Ref<Entity>& owner, float speed = 0) { Take(owner, speed); }  // 0: it stands. Again: changes the speed
    static void EndAll() { Hold::EndAll(Kind::Time); }
};

// Keeps the back key from working, for a view that has to be answered.
class BackKeyLock : public Hold {
public:
    BackKeyLock() : Hold(Kind::BackKey) {}
    explicit BackKeyLock(const Ref<Entity>& owner) : BackKeyLock() { Set(owner); }

    void Set(const Ref<Entity>& owner) { Take(owner, 0); }
};

}  // namespace game
