#include "game/run/hud/BossHPBar.h"

#include "engine/content/Content.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/sound/Haptics.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/combat/displays/BuffStatsDisplayer.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(BossHPBar);

constexpr float BOSS_BAR_FADE = 0.5f;  // seconds

// --- The boss ---

void BossHPBar::Open(const std::string& name) {
    object->SetActive(true);
    renaming.Kill();
    bossNameText->text = name;
    bossNameText->color.a = 1;
    lastBossHPBarAnim->Play("LastBossBarAnim");
    levelBossNameTextAnim->Play("LevelBossNameChange");
}

void BossHPBar::EndForm() { lastBossHPBarAnim->Play("BossBarFormChangeStart"); }

void BossHPBar::ChangeForm(const std::string& name) {
    lastBossHPBarAnim->Play("BossBarFormChangeFinish");
    if (name.empty() || name == bossNameText->text) return;
    renaming.Kill();
    renaming = Sequence(this);
    renaming.Interval(BOSS_BAR_FADE).Append(Tween::Fade(bossNameText, 0, BOSS_BAR_FADE));
    renaming.Call([this, name] {
        bossNameText->text = name;
        Haptics::Play(Haptics::Preset::Failure);
    });
    renaming.Append(Tween::Fade(bossNameText, 1, BOSS_BAR_FADE));
}

void BossHPBar::Close(bool atOnce) {
    constexpr const char* CLEAR = "LastBossBarClearAnim";
    constexpr const char* NAME = "LevelBossNameChange";
    lastBossHPBarAnim->PlayFrom(CLEAR, atOnce ? lastBossHPBarAnim->Length(CLEAR) : 0);
    levelBossNameTextAnim->PlayFrom(NAME, atOnce ? 0 : levelBossNameTextAnim->Length(NAME), -1);
}

// --- Its bars ---

glm::vec4 BossHPBar::ColourOfBar(int count) const { return bossHPColors.at(static_cast<std::size_t>(count - 1) % bossHPColors.size()); }

void BossHPBar::BossHpBarChangeColor(int count) {
    colouring.Kill();
    colouring = Tween::Color(lastBossHPImage, ColourOfBar(count), BOSS_BAR_FADE);
    lastBossNextHPImage->SetEnabled(count > 1);
    if (count > 1) lastBossNextHPImage->color = ColourOfBar(count - 1) * glm::vec4(0.5f, 0.5f, 0.5f, 1);
}

void BossHPBar::ShowCount(int count) {
    lastBossHPBarCountText->text = "X " + ToText(count);
    lastBossHPBarCountText->SetEnabled(count > 1);  // the last one needs no counting
    BossHpBarChangeColor(count);
}

void BossHPBar::BeginBar(int count) {
    emptying.Kill();
    lastBossHPDarkImage->fill = 1;
    ShowCount(count);
}

void BossHPBar::StopTrail() {
    hpfollowing = false;
    timeOnHit = Time::now;
    lastBossHPDarkImage->fill = lastBossHPImage->fill;
}

void BossHPBar::ShowFill(float fill, bool isFreshHit) {
    constexpr float TRAIL_SPEED = 0.5f;  // bars a second
    constexpr double TRAIL_DELAY = 0.6;  // seconds after the last hit
    lastBossHPImage->fill = fill;
    if (!hpfollowing) {
        if (isFreshHit) timeOnHit = Time::now;
        hpfollowing = Time::now > timeOnHit + TRAIL_DELAY;
        return;
    }
    lastBossHPDarkImage->fill -= TRAIL_SPEED * Time::delta;
    if (lastBossHPDarkImage->fill <= fill) StopTrail();
}

void BossHPBar::ShowHeal(float fill, bool isNewBar) {
    lastBossHPImage->fill = fill;
    if (isNewBar || !hpfollowing || fill > lastBossHPDarkImage->fill) StopTrail();
}

bool BossHPBar::Raise(float share) {
    hpfollowing = false;
    lastBossHPDarkImage->fill = 0;
    if (lastBossHPImage->fill >= 1) return false;
    lastBossHPImage->fill = std::min(lastBossHPImage->fill + share, 1.f);
    return true;
}

void BossHPBar::BeginRefill(int count) {
    ShowCount(count);
    colouring.Finish();
    lastBossHPImage->fill = 0;
}

void BossHPBar::Empty() {
    lastBossHPImage->fill = 0;
    emptying.Kill();
    emptying = Tween::Fill(lastBossHPDarkImage, 0, BOSS_BAR_FADE);
    while (!buffStatsDisplayers.empty()) HideBuff(buffStatsDisplayers.begin()->first);
}

void BossHPBar::ShowShields(int count) {
    lastBossHPShieldHolder->DestroyChildren();
    for (int i = 0; i < count; ++i)
        Instantiate(Content::GetTemplate("BossHPShield"), lastBossHPShieldHolder)->GetComponent<ClipPlayer>()->Play("lastBossShieldFadeIn");
}

void BossHPBar::BreakShield(int index) {
    lastBossHPBarAnim->Play("BossBarBreak");
    if (const Ref<Object> shield = lastBossHPShieldHolder->Child(index)) shield->GetComponent<ClipPlayer>()->Play("lastBossShieldBreak");
    else Log::Error("Cannot find Shield Child");
}

// --- Its buffs ---

void BossHPBar::ShowBuff(const std::shared_ptr<Buff>& buff, float time, int count) {
    Ref<BuffStatsDisplayer>& icon = buffStatsDisplayers[buff];
    if (icon) return icon->UpdateState(buff, time, count);
    icon = PoolingManager::instance->GetGameObject(bossBuffStatsPrefab, lastBossBuffStatsCanvas)->GetComponent<BuffStatsDisplayer>();
    icon->Init(buff, time);
}

void BossHPBar::HideBuff(const std::shared_ptr<Buff>& buff) {
    const auto found = buffStatsDisplayers.find(buff);
    if (found == buffStatsDisplayers.end()) return;
    found->second->RemoveBuff();
    buffStatsDisplayers.erase(found);
}

void BossHPBar::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(bossHPColors, lastBossHPBarAnim, levelBossNameTextAnim, bossNameText, lastBossHPBarCountText);
    FIELDS(lastBossHPImage, lastBossHPDarkImage, lastBossNextHPImage, lastBossHPShieldHolder, lastBossBuffStatsCanvas, bossBuffStatsPrefab);
}

}  // namespace game
