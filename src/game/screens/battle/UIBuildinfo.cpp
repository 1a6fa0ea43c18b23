// Describes the building of a slot, or what could stand there, and what its next upgrade brings. Argument: the slot.
#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Window.h"
#include "game/battle/entity/EntityAttributeHolder.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/stage/BuildActions.h"
#include "game/common/Res.h"
#include "game/config/AttributeType.h"
#include "ui/Layouts.h"

namespace {
struct Numbers {
  int income = 0, hp = 0, atk = 0;
};

// The strength of most buildings is that of their weapon.
Numbers NumbersOf(const Config::ActorBaseInfo& actor) {
  const auto* weapon = Tables::TbWeaponBaseInfo.GetOrDefault(actor.DefaultWeapon.value_or(""));
  return {actor.CoinPreWave, actor.Hp, weapon ? weapon->Atk : actor.Atk};
}

class UIBuildinfo : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Bottom, .closeDelay = 0.3f};
  void OnCreate() override {
    _placeHolder = Argument<Ref<BattleEntityPlaceHolder>>(0, {});
    UpdateInfo();
  }

 private:
  void UpdateInfo() {
    if (!_placeHolder) {
      Log::Error("[UIBuildinfo] _placeHolder is null in UpdateInfo, closing UI to prevent errors.");
      return Close();
    }
    const PlaceHolderType type = _placeHolder->placeHolderType;
    Util::Res::LoadSprite(*m_imgBuildBg, FormatText("buildBg_{0}", type));
    Util::Res::LoadSprite(*m_imgBuildDescBg, FormatText("buildDescBg_{0}", type));
    Util::Res::LoadSprite(*m_imgBuildTitleBg, FormatText("buildTitleBg_{0}", type));
    for (Image* icon : {&*m_imgBuildIcon1, &*m_imgBuildIcon2})
      Util::Res::LoadSprite(*icon, FormatText("miniTowerIcon_{0}", type));
    m_tmpBuildLevel->GetNode().SetActive(_placeHolder->buildingBase != nullptr);
    m_itemRedTask->SetActive(false);
    _placeHolder->buildingBase ? ShowCurrent() : ShowFirstBuild();
    if (type == PlaceHolderType::Obstacle || type == PlaceHolderType::DamageTrap || type == PlaceHolderType::SlowTrap)
      m_goHp->SetActive(false);
    if (type == PlaceHolderType::BaseCamp) m_goAtk->SetActive(false);  // it never attacks
  }

  void ShowFirstBuild() {
    const std::string& name = _placeHolder->GetBuildingBaseInfo()->BuildBean.at(0).BuildingName;
    const Config::ActorBaseInfo* actor = Tables::TbActorBaseInfo.GetOrDefault(name);
    if (!actor) return Log::Error("ActorBase null for building name: {}", name);
    ShowNumbers(*actor, NumbersOf(*actor), NumbersOf(*actor));
  }

  void ShowCurrent() {
    const Config::BuildingBaseInfo& row = *_placeHolder->GetBuildingBaseInfo();
    const BuildOffers offers = BuildActions::OffersAt(*_placeHolder);
    const auto level = static_cast<size_t>(_placeHolder->ActorLevel);
    const int shownLevel = static_cast<int>(_placeHolder->affixHolder->propertyCardId.size() + level);
    m_tmpBuildLevel->SetText(FormatText(Localization::GetString("UIBuildinfo:BuildLv"), shownLevel));
    ShowGain(*m_tmpBuildLevel, *m_tmpBuildLevelUp, offers.upgrade ? 1 : 0);

    const Config::ActorBaseInfo& actor = *_placeHolder->buildingBase->actorBaseInfo;
    Numbers now = NumbersOf(actor), next = now;
    if (offers.upgrade) next = NumbersOf(Tables::TbActorBaseInfo.Get(row.BuildBean[level].BuildingName));
    if (!row.CanUpgrade && row.CanChooseCard) {
      const EntityAttributeHolder& attributes = *_placeHolder->affixHolder->stateInfo->AttributeHolder;
      now = next = {0, attributes.GetAttValue(AttributeType::hp), attributes.GetAttValue(AttributeType::atk)};
      m_itemRedTask->SetActive(offers.chooseCard || (offers.promotion && !offers.campNeeded));
    }
    ShowNumbers(actor, now, next);
  }

  void ShowNumbers(const Config::ActorBaseInfo& actor, const Numbers& now, const Numbers& next) {
    m_tmpBuildName->SetText(Localization::GetString(actor.ActorShowName));
    m_tmpBuildDesc->SetText(Localization::GetString(actor.ActorShowDesc));
    SetTextInfo(*m_goIncome, *m_tmpBuildIncome, *m_tmpBuildIncomeUp, now.income, next.income);
    SetTextInfo(*m_goHp, *m_tmpBuidHp, *m_tmpBuidHpUp, now.hp, next.hp);
    SetTextInfo(*m_goAtk, *m_tmpBuildAtk, *m_tmpBuildAtkUp, now.atk, next.atk);
  }

  // Hides rows without a value, such as the income of a tower.
  static void SetTextInfo(Node& row, Label& value, Label& gain, int current, int next) {
    row.SetActive(current != 0 || next != 0);
    value.SetText(std::to_string(current));
    ShowGain(value, gain, next - current);
  }
  static void ShowGain(Label& number, Label& label, int gain) {
    constexpr float Gap = 8;
    label.GetNode().SetActive(gain != 0);
    label.SetText(gain > 0 ? FormatText("<color=#00ff00>+{0}</color>", gain)
                           : FormatText("<color=red>-{0}</color>", -gain));
    number.GetNode().Get<RowLayout>()->padding.left = number.WidthOf(number.Text()) + Gap;
    number.GetRect().MarkChanged();
  }

  Ref<BattleEntityPlaceHolder> _placeHolder;
  Bound<Image> m_imgBuildBg{this, "safeTop/Scale/m_imgBuildBg"};
  Bound<Label> m_tmpBuildLevel{this, "safeTop/Scale/m_imgBuildBg/layout/m_tmpBuildLevel"};
  Bound<Label> m_tmpBuildLevelUp{this, "safeTop/Scale/m_imgBuildBg/layout/m_tmpBuildLevel/m_tmpBuildLevelUp"};
  Bound<Node> m_goIncome{this, "safeTop/Scale/m_imgBuildBg/layout/m_goIncome"};
  Bound<Label> m_tmpBuildIncome{this, "safeTop/Scale/m_imgBuildBg/layout/m_goIncome/m_tmpBuildIncome"};
  Bound<Label> m_tmpBuildIncomeUp{this,
                                  "safeTop/Scale/m_imgBuildBg/layout/m_goIncome/m_tmpBuildIncome/m_tmpBuildIncomeUp"};
  Bound<Node> m_goHp{this, "safeTop/Scale/m_imgBuildBg/layout/m_goHp"};
  Bound<Label> m_tmpBuidHp{this, "safeTop/Scale/m_imgBuildBg/layout/m_goHp/m_tmpBuidHp"};
  Bound<Label> m_tmpBuidHpUp{this, "safeTop/Scale/m_imgBuildBg/layout/m_goHp/m_tmpBuidHp/m_tmpBuidHpUp"};
  Bound<Node> m_goAtk{this, "safeTop/Scale/m_imgBuildBg/layout/m_goAtk"};
  Bound<Label> m_tmpBuildAtk{this, "safeTop/Scale/m_imgBuildBg/layout/m_goAtk/m_tmpBuildAtk"};
  Bound<Label> m_tmpBuildAtkUp{this, "safeTop/Scale/m_imgBuildBg/layout/m_goAtk/m_tmpBuildAtk/m_tmpBuildAtkUp"};
  Bound<Image> m_imgBuildDescBg{this, "safeTop/Scale/m_imgBuildDescBg"};
  Bound<Label> m_tmpBuildDesc{this, "safeTop/Scale/m_imgBuildDescBg/m_tmpBuildDesc"};
  Bound<Image> m_imgBuildTitleBg{this, "safeTop/Scale/m_imgBuildTitleBg"};
  Bound<Label> m_tmpBuildName{this, "safeTop/Scale/m_imgBuildTitleBg/m_tmpBuildName"};
  Bound<Image> m_imgBuildIcon1{this, "safeTop/Scale/m_imgBuildTitleBg/towerIconLayer/m_imgBuildIcon1"};
  Bound<Image> m_imgBuildIcon2{this, "safeTop/Scale/m_imgBuildTitleBg/towerIconLayer/m_imgBuildIcon2"};
  Bound<Node> m_itemRedTask{this, "safeTop/Scale/m_itemRedTask"};
};
REGISTER(Window, UIBuildinfo);
}  // namespace
