// A pet hatches: the egg breaks, the pet looks around, and flies to the button of the pet window. Takes no touches.
// Arguments: the pet's running id, and where it flies to, on the screen.
#include "engine/animation/Tween.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "framework/Window.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/common/Res.h"
#include "game/common/Text.h"
#include "game/player/BagData.h"

namespace {
class UIEggToPetTip : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Tips};

  void OnCreate() override {
    const PetData* pet = Bag().GetPetData(Argument(0, 0));
    if (!pet) return Close();
    const Config::PetBaseInfo& row = pet->GetPetBaseInfo();
    const std::string& egg = pet->GetItemBaseTypeInfo().ItemIcon;
    Util::Res::LoadSprite(*m_imgIcon, row.PetIcon.value_or(""));
    Util::Res::LoadSprite(*imgEgg, egg);
    petName->SetText(Localization::GetString(row.PetName));
    petName->SetColor(Util::Tire::GetEquipNameTireColor(pet->GetItemBaseInfo().Tire));
    if (std::optional<Color> shell = NamedColor(egg))
      for (Image* half : {imgShellHat.Get(), imgShellFoot.Get()}) half->SetColor(*shell);
    StartAni(Argument(1, Vec2{}));
  }

 private:
  Task<> StartAni(Vec2 end) {
    constexpr double Shaking = 0.42, LookingAround = 1.08;  // as in Moves_Hatch
    Audio::PlayInterface("sfx_ui_EggShow");
    co_await Delay(Shaking);
    EntityParticleOnce::CreateUIParticle("fx_once_hatch", m_imgIcon->GetRect().ScreenRect().Center());
    co_await Delay(LookingAround);
    co_await FlyToEnd(end);
    Close();
  }
  Task<> FlyToEnd(Vec2 end) {
    constexpr float Seconds = 0.6f, SizeAtEnd = 0.13f;
    RectTransform& pet = m_imgIcon->GetRect();
    Vec2 from = pet.At();
    pet.PlaceAt(end);
    Vec2 to = pet.At();
    pet.SetAt(from);
    Tween::To({m_imgIcon->GetNode(), "scale"}, SizeAtEnd, Seconds).SetEase(Ease::InFlash);
    co_await Tween::To({pet, "at"}, to, Seconds).SetEase(Ease::InFlash).Over();
  }

  Bound<Image> m_imgIcon{this, "m_imgIcon"};
  Bound<Image> imgEgg{this, "egg/imgEgg"};
  Bound<Image> imgShellHat{this, "shell/imgShellHat"};
  Bound<Image> imgShellFoot{this, "shellFoot/imgShellFoot"};
  Bound<Label> petName{this, "petName"};
};
REGISTER(Window, UIEggToPetTip);
}  // namespace
