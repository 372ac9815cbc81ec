#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/motion/Tween.h"
#include "game/Prelude.h"

namespace game {

class Buff;
class BuffStatsDisplayer;

// Shows a boss's name, buffs and HP. The HP lie in several bars on top of each other; a dark trail follows each hit.
class BossHPBar : public Component {
public:
    std::vector<glm::vec4> bossHPColors;  // by bar, the lowest first; they repeat
    Ref<ClipPlayer> lastBossHPBarAnim;
    Ref<ClipPlayer> levelBossNameTextAnim;
    Ref<Text> bossNameText;
    Ref<Text> lastBossHPBarCountText;
    Ref<Image> lastBossHPImage;
    Ref<Image> lastBossHPDarkImage;      // the trail
    Ref<Image> lastBossNextHPImage;      // the bar beneath
    Ref<Object> lastBossHPShieldHolder;  // a mark for each bar at whose end hits stop
    Ref<Object> lastBossBuffStatsCanvas;
    Ref<Object> bossBuffStatsPrefab;

    // --- The boss ---
    void Open(const std::string& name);
    void EndForm();                            // another one follows
    void ChangeForm(const std::string& name);  // empty: the name stays
    void Close(bool atOnce);

    // --- Its bars ---
    void BeginBar(int count);  // `count` are left, this one included
    void ShowCount(int count);
    void ShowFill(float fill, bool isFreshHit);  // in every frame
    void ShowHeal(float fill, bool isNewBar);
    bool Raise(float share);  // false: it is full already
    void BeginRefill(int count);
    void Empty();
    void ShowShields(int count);
    void BreakShield(int index);

    // --- Its buffs ---
    void ShowBuff(const std::shared_ptr<Buff>& buff, float time, int count);
    void HideBuff(const std::shared_ptr<Buff>& buff);

    void Describe(Fields& f) override;

private:
    glm::vec4 ColourOfBar(int count) const;
    void BossHpBarChangeColor(int count);
    void StopTrail();

    bool hpfollowing = false;  // the trail is on its way down
    double timeOnHit = 0;
    OrderedMap<std::shared_ptr<Buff>, Ref<BuffStatsDisplayer>> buffStatsDisplayers;
    Tween colouring, emptying;
    Sequence renaming;
};

}  // namespace game
