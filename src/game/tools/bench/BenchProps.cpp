// Small aids that the developers' scenes are furnished with.
#include "engine/navigation/Agent.h"
#include "engine/records/Preferences.h"
#include "engine/views/input/Input.h"
#include "game/combat/units/Character.h"
#include "game/control/input/InputController.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/Holds.h"

namespace game {

// Shows one unit of many.
class CharacterEditorController : public Component {
public:
    Ref<Object> heroContainer;
    std::vector<Ref<Character>> characters;
    int currentHero = 0;

    void SelectHero(int id) {
        const Ref<Character> chosen = characters.at(id);
        for (const Ref<Character>& each : characters) each->object->SetActive(each == chosen);
        currentHero = id;
    }
    void Attack() {}

    void OnCreate() override {
        for (const Ref<Character>& each : heroContainer->GetComponentsInChildren<Character>()) characters.push_back(each);
        SelectHero(0);
    }
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(heroContainer, characters);
        CALLS(SelectHero, Attack);
    }
};
REGISTER(CharacterEditorController);

// Goes up and down for ever, to see how units find their way around it.
class DoorOpenner : public Component {
public:
    bool open = false;

    void Door() {
        constexpr float METRES = 3, SECONDS = 3;
        object->Translate(object->Up() * (open ? -METRES : METRES));
        open = !open;
        CallLater(SECONDS, [this] { Door(); });
    }

    void OnStart() override { Door(); }
};
REGISTER(DoorOpenner);

// Walks after something.
class TempAI : public Component {
public:
    Ref<Agent> agent;
    Ref<Object> target;

    void OnCreate() override { agent = GetComponent<Agent>(); }
    void OnUpdate() override {
        if (target) agent->SetDestination(target->Position());
    }
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(target);
    }
};
REGISTER(TempAI);

// Space stops and starts the time, D fells the leader. These keys also play the game, so it listens only with
// "DebugKeys": 1 in preferences.json.
class CustomDebugger : public Component {
public:
    static inline Ref<CustomDebugger> instance;

    void OnCreate() override {
        instance = this;
        SetEnabled(Preferences::GetInt("DebugKeys", 0) == 1);
    }
    void OnUpdate() override {
        if (GameManager::instance->currGameState != GameManager::GameState::Playing) return;
        if (Input::KeyDown("Space")) time.IsHeld() ? time.Release() : time.Set(this);
        if (const Ref<Character> leader = InputController::Leader(); leader && Input::KeyDown("D")) leader->Death(/*isFall=*/false);
    }

private:
    TimeHold time;
};
REGISTER(CustomDebugger);

}  // namespace game
