// The numbers that appear over hit actors, one for each hit. All on the player's side look alike; the others depend on
// the damage type: the text style of its name and, for words beside the number, the text "FloatingTextStyle:" with its
// name. Labels are reused, so a battle has as many as were ever visible at once.
#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "base/Preferences.h"
#include "base/Random.h"
#include "engine/Content.h"
#include "engine/Node.h"
#include "engine/animation/Curve.h"
#include "engine/visual/Camera.h"
#include "framework/Localization.h"
#include "game/battle/entity/EntityTargetable.h"
#include "ui/WorldText.h"
#include "ui/text/Markup.h"

namespace {
// Curves by seconds: up and side as shares of the number's way, alpha and scale as factors.
struct Motion {
  float seconds;
  float leastUp, mostUp, mostSide;  // metres of its way
  Curve up, side, alpha, scale;
  bool isExcited = false;  // shakes and flashes when it appears
};
const Curve Never, Always{{{0, 1, {}}}}, InOneSecond{{{0, 0, {}}, {1, 1, {}}}};
const Motion Normal{1, 0.6f, 0.6f, 0, InOneSecond, Never, {{{0, 1, {}}, {1, 0, {}}}}, Always};
const Motion Elemental{1, 0.6f, 1, 0.4f, InOneSecond, InOneSecond, {{{0.3f, 1, {}}, {1, 0, {}}}}, Always};
const Motion Critical{0.8f,
                      1,
                      1,
                      0.4f,
                      {{{0.25f, 0, {}}, {0.75f, 1, Ease::OutQuart}}},
                      {{{0.25f, 0, {}}, {0.55f, 1, {}}}},
                      {{{0.4f, 1, {}}, {0.8f, 0, Ease::InQuart}}},
                      {{{0, 1, {}},
                        {0.12f, 1.5f, Ease::OutBack},
                        {0.25f, 1.5f, {}},
                        {0.33f, 1.2f, Ease::InOutQuad},
                        {0.4f, 1.2f, {}},
                        {0.8f, 1, Ease::InQuart}}},
                      true};
const Curve Flash{{{0.12f, 0, {}}, {0.2f, 1, {}}, {0.28f, 0, {}}, {0.36f, 1, {}}, {0.44f, 0, {}}}};
constexpr Color FlashColor = Color::FromRgb(0xFFEB04);

class EntityFloatingCanvas : public EntityLogic, public IFloatingCanvas {
 public:
  void ShowFloatingTmp(Vec3 position, DamageInfo& hit) override;
  void ShowOtherFloatingTmp(Vec3 position, DamageInfo& hit) override;
  void ShowFloatingText(Vec3 position, DamageInfo& hit) override;

  void OnInit(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void OnUpdate(float elapsed, float realElapsed) override;

 private:
  struct Look {
    std::string opening;  // empty: the kind has no style
    std::string key;      // of its text
  };
  struct Floating {
    Ref<WorldText> label;
    const Motion* motion;
    float age, up, side;
  };
  const Look& LookOf(const DamageInfo& hit) const { return looks[static_cast<size_t>(hit.damageType)]; }
  void WriteStyled(const DamageInfo& hit);
  Vec3 FreePlace(Vec3 around) const;
  void Show(Vec3 position, const Motion& motion);
  static void Place(const Floating& number);
  void Recycle(const Floating& number);

  std::vector<Look> looks;  // by DamageType
  std::vector<Floating> floatings;
  std::vector<Ref<WorldText>> m_IdleFloatings;
  std::string text;  // of the number that is being written
};
REGISTER(Component, EntityFloatingCanvas);

constexpr std::string_view Closer = "</style>";
std::string OpenerOf(std::string_view style) { return "<style=\"" + std::string(style) + "\">"; }
bool AreNumbersWanted() { return Settings.Get("Setting.DamageFloat", true); }

void EntityFloatingCanvas::OnInit(Recyclable* userData) {
  EntityLogic::OnInit(userData);
  for (const EnumItem& type : EnumItems(DamageType{}))
    looks.push_back(
        {HasTextStyle(type.name) ? OpenerOf(type.name) : "", "FloatingTextStyle:" + std::string(type.name)});
}

// ---- What it says

void EntityFloatingCanvas::WriteStyled(const DamageInfo& hit) {
  const Look& look = LookOf(hit);
  const std::string* format = Localization::Find(look.key);
  text += look.opening;
  text += format ? FormatText(*format, hit.Damage) : std::to_string(hit.Damage);
  text += Closer;
}

void EntityFloatingCanvas::ShowFloatingTmp(Vec3 position, DamageInfo& hit) {
  if (!AreNumbersWanted()) return;
  static const std::string playerOpener = OpenerOf("player"), critOpener = OpenerOf("Crit");
  const Motion* motion = &Normal;
  const bool isPlayers = hit.Targetter && hit.Targetter->campType != CampType::Attacker;
  text.clear();
  if (isPlayers) {
    text += playerOpener;
    text += std::to_string(hit.Damage);
    text += Closer;
  } else {
    if (hit.IsCritical) text += critOpener;
    if (!LookOf(hit).opening.empty()) {
      WriteStyled(hit);
      motion = &Elemental;
    } else {
      text += std::to_string(hit.Damage);
      if (hit.IsCritical) motion = &Critical;
    }
    if (hit.IsCritical) text += Closer;
  }
  Show(FreePlace(position + Vec3{0, 1, 0}), *motion);
}

// Gains, bounties, and strikes on the dead.
void EntityFloatingCanvas::ShowOtherFloatingTmp(Vec3 position, DamageInfo& hit) {
  if (!AreNumbersWanted()) return;
  const bool isStyled = !LookOf(hit).opening.empty();
  text.clear();
  if (isStyled)
    WriteStyled(hit);
  else
    text += std::to_string(hit.Damage);
  const Motion& plain = hit.IsCritical ? Critical : Normal;
  if (hit.damageType == DamageType::Bounty || hit.damageType == DamageType::Breeze)
    return Show(position - Vec3{1.3f, 0, 0}, plain);
  Show(FreePlace(position), isStyled ? Elemental : plain);
}

void EntityFloatingCanvas::ShowFloatingText(Vec3 position, DamageInfo& hit) {
  if (!AreNumbersWanted()) return;
  auto shown = DamageInfo::Create(nullptr, hit.Targetter.Get());
  shown->Damage = hit.Damage;
  shown->IsCritical = hit.IsCritical;
  shown->hitPosition = position;
  GameEntities().ShowEntity<EntityLogic>("FloatingText", "Default", nullptr, std::move(shown));
}

// ---- Where it appears

// How far apart two things on the screen are: 1 when they just do not touch.
static float Room(Vec2 a, Vec2 b, Vec2 sizes) {
  return std::min(1.f, std::max(std::abs(a.x - b.x) / sizes.x, std::abs(a.y - b.y) / sizes.y));
}

// The best of a few places a metre from there: it keeps the hero visible and, if possible, other numbers.
Vec3 EntityFloatingCanvas::FreePlace(Vec3 around) const {
  constexpr int Tries = 8;
  constexpr Vec2 OfNumbers{75, 34}, OfHero{110, 120};  // layout units
  constexpr Vec3 Rise{0, 0.4f, 0};                     // the middle of a number's way
  const Camera* camera = Camera::Main();
  if (!camera) return around + Util::Looks.OnSphere();
  const EntityTargetable* hero = BattleHero();
  const Projection view = camera->View();
  const Vec2 body = hero ? view.ToScreen(hero->TargetPos()) : Vec2{};
  std::vector<Vec2> others;
  others.reserve(floatings.size());
  for (const Floating& number : floatings)
    others.push_back(view.ToScreen(number.label->GetNode().WorldPosition() + Rise));

  constexpr float HeroFirst = 2;
  Vec3 best;
  float most = -1;
  for (int i = 0; i < Tries && most < HeroFirst + 1; i++) {
    const Vec3 place = around + Util::Looks.OnSphere();
    const Vec2 at = view.ToScreen(place + Rise);
    float room = 1;
    for (Vec2 other : others) room = std::min(room, Room(at, other, OfNumbers));
    room += HeroFirst * (hero ? Room(at, body, OfHero) : 1);
    if (room <= most) continue;
    best = place;
    most = room;
  }
  return best;
}

// ---- How it moves

void EntityFloatingCanvas::Show(Vec3 position, const Motion& motion) {
  if (m_IdleFloatings.empty()) {
    Node* node = Content::Spawn("FloatingTextTmp", &GetNode());
    if (!node) return;
    m_IdleFloatings.push_back(node->GetOrAdd<WorldText>());
  }
  Ref<WorldText> label = m_IdleFloatings.back();
  m_IdleFloatings.pop_back();
  label->text = text;
  label->GetNode().SetWorldPosition(position);
  label->SetEnabled(true);
  floatings.push_back({label, &motion, 0, Util::Looks.Range(motion.leastUp, motion.mostUp),
                       Util::Looks.Range(-motion.mostSide, motion.mostSide)});
  Place(floatings.back());
}

void EntityFloatingCanvas::Place(const Floating& number) {
  const auto& [label, motion, age, up, side] = number;
  constexpr Ease usual = Ease::OutQuad;
  label->offset = {side * motion->side.At(age, usual), up * motion->up.At(age, usual), 0};
  label->alpha = motion->alpha.At(age, usual);
  label->scale = motion->scale.At(age, usual);
  if (!motion->isExcited) return;
  constexpr float seconds = 0.25f, width = 0.16f, degrees = 25;
  const float strength = std::max(0.f, 1 - age / seconds);
  label->offset += Vec3{std::sin(190 * age), std::sin(150 * age), 0} * (width * strength);
  label->turn = degrees * strength * std::sin(110 * age);
  label->color = Lerp(Color{}, FlashColor, Flash.At(age));
}

void EntityFloatingCanvas::OnUpdate(float elapsed, float) {
  for (Floating& number : floatings) {
    number.age += elapsed;
    if (number.age < number.motion->seconds)
      Place(number);
    else
      Recycle(number);
  }
  std::erase_if(floatings, [](const Floating& number) { return number.age >= number.motion->seconds; });
}

void EntityFloatingCanvas::Recycle(const Floating& number) {
  number.label->SetEnabled(false);
  number.label->color = {};
  number.label->turn = 0;
  m_IdleFloatings.push_back(number.label);
}

void EntityFloatingCanvas::OnHide(bool isShutdown) {
  EntityLogic::OnHide(isShutdown);
  for (const Floating& number : std::exchange(floatings, {})) Recycle(number);
}
}  // namespace
