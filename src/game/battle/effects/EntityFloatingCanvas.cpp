// The numbers that appear over hit actors. All on the player's side look alike; the others depend on the damage type:
// the text style of its name and, for words beside the number, the text "FloatingTextStyle:" with its name. Hits on one
// actor that come almost at once and look alike stand as one number, in a dense fight also those on its neighbours.
// Labels are reused, so a battle has as many as were ever visible at once.
#include <algorithm>
#include <cmath>
#include <optional>

#include "base/Format.h"
#include "base/Preferences.h"
#include "base/Random.h"
#include "base/Time.h"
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
  bool isExcited = false;  // trembles and flashes when it appears
};
const Curve Pop{{{0, 0.6f, {}}, {0.1f, 1.2f, {}}, {0.2f, 1, {}}}}, Never, InOneSecond{{{0, 0, {}}, {1, 1, {}}}};
// Clear at first and quickly gone: pale old numbers would hide the fresh ones.
const Motion Normal{1, 0.6f, 0.6f, 0, InOneSecond, Never, {{{0.5f, 1, {}}, {1, 0, Ease::InQuad}}}, Pop};
const Motion Elemental{1, 0.6f, 1, 0.4f, InOneSecond, InOneSecond, {{{0.5f, 1, {}}, {1, 0, Ease::InQuad}}}, Pop};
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
// Small hits; in a dense fight all but the critical ones and those that sweep away a few enemies.
constexpr float QuietSize = 0.7f, QuietSizeInDense = 0.55f, QuietAlpha = 0.85f, QuietPace = 1.7f;

class EntityFloatingCanvas : public EntityLogic, public IFloatingCanvas {
 public:
  void ShowFloatingTmp(Vec3 position, DamageInfo& hit) override;
  void ShowOtherFloatingTmp(Vec3 position, DamageInfo& hit) override;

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
    const Motion* motion = &Normal;
    float age = 0, up = 0, side = 0;
    float size = 1;  // below 1 it is quiet: also paler and gone sooner
    // What later hits must share to be added to it.
    int target = 0;
    Vec3 hitAt;
    std::string_view opening;
    bool isCritical = false;
    double begun = 0;
    int damage = 0;
    bool isGain = false;  // has a sign and a picture beside the number

    void Take(const Motion& way);
    bool IsQuiet() const { return size < 1; }
    Vec3 End() const { return {side, up, 0}; }
    Vec2 Extent() const;  // on the screen, in layout units
  };
  // What a new number should not cover: the hero and the other numbers, on the screen.
  struct Surroundings {
    struct Other {
      Vec2 now, end, sizes;
    };
    static constexpr float HeroFirst = 2, Free = HeroFirst + 1;
    Surroundings(const Projection& view, const Floating& added, const std::vector<Floating>& floatings);
    float RoomAt(Vec3 place) const;  // up to Free; the hero counts HeroFirst times as much as the other numbers
    float RoomBeside(const Other& other, Vec3 place) const;  // now and at the end of their ways

    Projection view;
    Vec3 way;  // of the new number
    std::optional<Vec2> hero;
    std::vector<Other> others;  // in the order of `floatings`
  };
  const Look& LookOf(const DamageInfo& hit) const { return looks[static_cast<size_t>(hit.damageType)]; }
  void WriteStyled(const DamageInfo& hit, int damage);
  const Motion& Write(const DamageInfo& hit, int damage);
  Floating* SameMoment(const Floating& hit);
  Floating* SameGain(const Floating& gain);
  bool IsDense() const { return floatings.size() >= 5; }
  Vec3 FreePlace(Vec3 around, const Floating& added);
  void GiveWay(const Surroundings& surroundings, Vec3 place);
  void Show(Vec3 position, Floating number);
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

static bool IsOnPlayersSide(const DamageInfo& hit) {
  return hit.Targetter && hit.Targetter->campType != CampType::Attacker;
}

void EntityFloatingCanvas::WriteStyled(const DamageInfo& hit, int damage) {
  const Look& look = LookOf(hit);
  const std::string* format = Localization::Find(look.key);
  text += look.opening;
  text += format ? FormatText(*format, damage) : std::to_string(damage);
  text += Closer;
}

const Motion& EntityFloatingCanvas::Write(const DamageInfo& hit, int damage) {
  static const std::string playerOpener = OpenerOf("player"), critOpener = OpenerOf("Crit");
  const std::string number = std::to_string(damage);
  text.clear();
  if (IsOnPlayersSide(hit)) {
    text.append(playerOpener).append(number).append(Closer);
    return Normal;
  }
  const bool isStyled = !LookOf(hit).opening.empty();
  if (hit.IsCritical) text += critOpener;
  if (isStyled)
    WriteStyled(hit, damage);
  else
    text += number;
  if (hit.IsCritical) text += Closer;
  return isStyled ? Elemental : hit.IsCritical ? Critical : Normal;
}

void EntityFloatingCanvas::ShowFloatingTmp(Vec3 position, DamageInfo& hit) {
  if (!AreNumbersWanted() || hit.Damage == 0) return;           // a hit that takes nothing has an effect of its own
  if (IsDense() && hit.damageType == DamageType::Fire) return;  // flames show who burns
  Floating number{.hitAt = position, .begun = Time.game, .damage = hit.Damage};
  if (hit.Targetter) number.target = hit.Targetter->InstanceId();
  if (!IsOnPlayersSide(hit)) {
    number.opening = LookOf(hit).opening;
    number.isCritical = hit.IsCritical;
  }
  Floating* same = SameMoment(number);
  if (same) number.damage += same->damage;
  number.Take(Write(hit, number.damage));
  if (!number.isCritical && hit.Targetter) {
    const float loud = IsDense() ? 3 : 0.1f;  // shares of the target's health; a sum may be that of a crowd
    if (static_cast<float>(number.damage) < loud * static_cast<float>(hit.Targetter->maxHp))
      number.size = IsDense() ? QuietSizeInDense : QuietSize;
  }
  if (!same) return Show(FreePlace(position + Vec3{0, 1, 0}, number), number);
  same->label->text = text;
  same->damage = number.damage;
  same->size = number.size;
}

// The number to which a hit is added: separate ones would only cover each other, and in a dense fight the fighters.
EntityFloatingCanvas::Floating* EntityFloatingCanvas::SameMoment(const Floating& hit) {
  if (hit.target == 0) return nullptr;
  constexpr float Beside = 3;  // metres
  const bool addsNeighbours = IsDense();
  const double moment = addsNeighbours ? 0.4 : 0.2;  // seconds
  auto isThere = [&](const Floating& number) {
    return number.target == hit.target ||
           (addsNeighbours && number.target != 0 && Distance(number.hitAt, hit.hitAt) < Beside);
  };
  for (Floating& number : floatings)
    if (isThere(number) && number.opening == hit.opening && number.isCritical == hit.isCritical &&
        hit.begun - number.begun < moment)
      return &number;
  return nullptr;
}

// The number to which a gain is added: a thunderstorm brings ten in a second, around the hero.
EntityFloatingCanvas::Floating* EntityFloatingCanvas::SameGain(const Floating& gain) {
  constexpr float Beside = 3, Clear = 0.5f;              // metres; seconds until it fades
  if (!gain.isGain || gain.damage == 0) return nullptr;  // the text of a bounty has no number
  for (Floating& number : floatings)
    if (number.isGain && number.opening == gain.opening && number.age < Clear &&
        Distance(number.hitAt, gain.hitAt) < Beside)
      return &number;
  return nullptr;
}

// Gains, bounties, and strikes on the dead.
void EntityFloatingCanvas::ShowOtherFloatingTmp(Vec3 position, DamageInfo& hit) {
  if (!AreNumbersWanted()) return;
  const std::string& opening = LookOf(hit).opening;
  const bool isStyled = !opening.empty();
  Floating number{.hitAt = position, .opening = opening, .damage = hit.Damage, .isGain = isStyled};
  Floating* same = SameGain(number);
  if (same) number.damage += same->damage;
  text.clear();
  if (isStyled)
    WriteStyled(hit, number.damage);
  else
    text += std::to_string(number.damage);
  if (same) {
    same->label->text = text;
    same->damage = number.damage;
    return;
  }
  const bool isBeside = hit.damageType == DamageType::Bounty || hit.damageType == DamageType::Breeze;
  number.Take(isStyled && !isBeside ? Elemental : hit.IsCritical ? Critical : Normal);
  if (isBeside) return Show(position - Vec3{1.3f, 0, 0}, number);
  Show(FreePlace(position, number), number);
}

// ---- Where it appears

void EntityFloatingCanvas::Floating::Take(const Motion& way) {
  motion = &way;
  up = Looks.Float(way.leastUp, way.mostUp);
  side = Looks.Float(-way.mostSide, way.mostSide);
}

// An estimate: measuring the text would lay it out twice.
Vec2 EntityFloatingCanvas::Floating::Extent() const {
  constexpr float Letter = 21, Height = 32, LargeType = 1.5f;
  const float letters = (isGain ? 3 : 0.5f) + static_cast<float>(std::to_string(damage).size());
  return Vec2{Letter * letters, Height} * (isCritical ? LargeType : size);
}

// How far apart two things on the screen are: 1 when they just do not touch.
static float Room(Vec2 a, Vec2 b, Vec2 sizes) {
  return std::min(1.f, std::max(std::abs(a.x - b.x) / sizes.x, std::abs(a.y - b.y) / sizes.y));
}

EntityFloatingCanvas::Surroundings::Surroundings(const Projection& view, const Floating& added,
                                                 const std::vector<Floating>& floatings)
    : view(view), way(added.End()) {
  if (const EntityTargetable* fighter = BattleHero()) hero = view.ToScreen(fighter->TargetPos());
  others.reserve(floatings.size());
  for (const Floating& number : floatings) {
    const Vec3 from = number.label->GetNode().WorldPosition();
    others.push_back({view.ToScreen(from + number.label->offset), view.ToScreen(from + number.End()),
                      (added.Extent() + number.Extent()) / 2});
  }
}

float EntityFloatingCanvas::Surroundings::RoomBeside(const Other& other, Vec3 place) const {
  return std::min(Room(view.ToScreen(place), other.now, other.sizes),
                  Room(view.ToScreen(place + way), other.end, other.sizes));
}

float EntityFloatingCanvas::Surroundings::RoomAt(Vec3 place) const {
  constexpr Vec2 OfHero{110, 120};  // layout units
  constexpr Vec3 Rise{0, 0.4f, 0};  // the middle of a number's way
  float room = 1;
  for (const Other& other : others) room = std::min(room, RoomBeside(other, place));
  return room + HeroFirst * (hero ? Room(view.ToScreen(place + Rise), *hero, OfHero) : 1);
}

// The best of a few places about a metre from there: it keeps the hero visible and, if possible, stands beside the
// other numbers. Where there is no room, the older ones give way.
Vec3 EntityFloatingCanvas::FreePlace(Vec3 around, const Floating& added) {
  constexpr int Tries = 24;
  constexpr float Farthest = 1.7f;  // metres; the first tries are 1 m away
  const Camera* camera = Camera::Main();
  if (!camera) return around + Looks.OnSphere();
  const Surroundings surroundings(camera->View(), added, floatings);
  Vec3 best;
  float most = -1;
  for (int i = 0; i < Tries && most < Surroundings::Free; i++) {
    const float away = Lerp(1.f, Farthest, static_cast<float>(i) / Tries);
    const Vec3 place = around + Looks.OnSphere() * away;
    const float room = surroundings.RoomAt(place);
    if (room <= most) continue;
    best = place;
    most = room;
  }
  GiveWay(surroundings, best);
  return best;
}

// Numbers that the place touches fade soon, except critical ones.
void EntityFloatingCanvas::GiveWay(const Surroundings& surroundings, Vec3 place) {
  constexpr float Touching = 0.8f, Leaving = 0.7f;  // of Room; share of a number's life
  for (size_t i = 0; i < floatings.size(); i++)
    if (Floating& number = floatings[i];
        !number.isCritical && surroundings.RoomBeside(surroundings.others[i], place) < Touching)
      number.age = std::max(number.age, Leaving * number.motion->seconds);
}

// ---- How it moves

void EntityFloatingCanvas::Show(Vec3 position, Floating number) {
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
  label->isAbove = number.isCritical;
  number.label = label;
  floatings.push_back(number);
  Place(number);
}

void EntityFloatingCanvas::Place(const Floating& number) {
  WorldText& label = *number.label;
  const Motion& motion = *number.motion;
  const float age = number.age;
  constexpr Ease usual = Ease::OutQuad;
  label.offset = {number.side * motion.side.At(age, usual), number.up * motion.up.At(age, usual), 0};
  label.alpha = motion.alpha.At(age, usual) * (number.IsQuiet() ? QuietAlpha : 1);
  label.scale = motion.scale.At(age, usual) * number.size;
  if (!motion.isExcited) return;
  constexpr float trembles = 0.25f, width = 0.16f, speed = 190;  // seconds, metres, radians a second
  label.offset.x += width * std::max(0.f, 1 - age / trembles) * std::sin(speed * age);
  label.color = Lerp(Color{}, FlashColor, Flash.At(age));
}

// The more numbers, the sooner they go, or they would hide the fight.
void EntityFloatingCanvas::OnUpdate(float elapsed, float) {
  constexpr float Readable = 10;  // numbers at once
  const float hurry = std::max(1.f, static_cast<float>(floatings.size()) / Readable);
  for (Floating& number : floatings) {
    number.age += elapsed * std::max(hurry, number.IsQuiet() ? QuietPace : 1);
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
  m_IdleFloatings.push_back(number.label);
}

void EntityFloatingCanvas::OnHide(bool isShutdown) {
  EntityLogic::OnHide(isShutdown);
  for (const Floating& number : std::exchange(floatings, {})) Recycle(number);
}
}  // namespace
