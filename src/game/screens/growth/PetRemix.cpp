// The mix: replaces an affix of one pet by one of another pet, which is used up even if the mix fails.
#include <cmath>

#include "base/Format.h"
#include "base/Random.h"
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "game/common/CloudBackend.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/ShowWaiting.h"
#include "game/config/GlobalConfig.h"
#include "game/config/ResType.h"
#include "game/player/BagData.h"
#include "game/player/GameTutorialData.h"
#include "game/player/ResData.h"
#include "game/screens/equipment/UIEquipPackPanel.h"
#include "game/screens/growth/Flights.h"
#include "game/screens/growth/UIPetPanel.h"

void UIPetPanel::OnClickMergeBtn() {
  if (!CurrentChosenPetId || IsMergeMode) return;
  IsMergeMode = true;
  LoadBasePetInfo(CurrentChosenPetId);
  LoadUsePetInfo(0);
  Animator::PlayOn(&GetNode(), "MergeIn");
  Audio::PlayInterface("sfx_ui_ElfSwitching");
  Tutorial().FinishSmallStep("pet", "clickMerge");
}

void UIPetPanel::OnClickReturnBtn() {
  if (!IsMergeMode || AniLocking) return;
  IsMergeMode = false;
  BasePetId = UsePetId = 0;
  Animator::PlayOn(&GetNode(), "MergeOut");
  OnPetAffixSelect.Send();
  RefreshChosenPet();
  Tutorial().FinishSmallStep("pet", "clickBackToNormal");
}

// ---- The choice

void UIPetPanel::LoadBasePetInfo(int petId) {
  BasePetId = petId;
  BasePetAffixIndex = NoAffix;
  basePetInfo->InitByData(Bag().GetPetData(petId));
  RefreshButtonStatus();
}
void UIPetPanel::LoadUsePetInfo(int petId) {
  UsePetId = petId;
  UsePetAffixIndex = NoAffix;
  usePetInfo->InitByData(Bag().GetPetData(petId));
  RefreshButtonStatus();
}

void UIPetPanel::AskForUsePet(int petId, Vec2 at) {
  BagData& bag = Bag();
  const PetData* pet = bag.GetPetData(petId);
  if (!pet || petId == BasePetId || petId == UsePetId || bag.GetCurrentEquipData(EquipType::Pet) == pet) return;
  if (!pet->isLocked) return void(ChooseUsePet(petId, at));
  AskToUnlock(petId, [panel = Ref(this), petId, at] {
    if (panel && panel->IsMergeMode && !panel->AniLocking) panel->ChooseUsePet(petId, at);
  });
}

// The first one hops over; later ones replace it at once.
Task<> UIPetPanel::ChooseUsePet(int petId, Vec2 at) {
  if (!UsePetId) {
    AniLocking = true;
    Audio::PlayInterface("sfx_ui_ElfSwitching");
    std::string icon = Bag().GetPetData(petId)->GetPetBaseInfo().PetIcon.value_or("");
    auto* pet = CreateWidgetUnder<UIWidgetPetFly>(&GetNode());
    if (pet) co_await pet->StartAni(at, RectTransform::Of(*m_goUnChooseTip).ScreenRect().Center(), std::move(icon));
    AniLocking = false;
  }
  LoadUsePetInfo(petId);
  Tutorial().FinishSmallStep("pet", "clickPet2");
}

void UIPetPanel::SelectAffix(int petId, int index) {
  bool isBase = petId == BasePetId;
  int& chosen = isBase ? BasePetAffixIndex : UsePetAffixIndex;
  if (chosen == index) return;
  chosen = index;
  RefreshButtonStatus();
  Tutorial().FinishSmallStep("pet", isBase ? "clickPet1Affix1" : "clickPet2Affix1");
}

// Shows what is still to be chosen, and at the end the price.
void UIPetPanel::RefreshButtonStatus() {
  usePetInfo->CheckAffixEnable();
  bool hasPet = UsePetId, hasBaseAffix = BasePetAffixIndex != NoAffix, hasUseAffix = UsePetAffixIndex != NoAffix;
  bool isReady = hasPet && hasBaseAffix && hasUseAffix && RefreshRemixSuccessRatio();
  m_goChooseTarget->SetActive(!hasPet);
  m_goUnChooseTip->SetActive(!hasPet);
  m_goElfRightGrp->SetActive(hasPet);
  m_goChooseLeftAffix->SetActive(hasPet && !hasBaseAffix);
  m_goChooseRightAffix->SetActive(hasPet && hasBaseAffix && !hasUseAffix);
  m_btnMergeConfirm->GetNode().SetActive(isReady);
  m_goSuccess->SetActive(isReady);
  RefreshCells();
  OnPetAffixSelect.Send();
}

// Price and chance follow the tier of the affix that the pet would gain.
bool UIPetPanel::RefreshRemixSuccessRatio() {
  const PetData *base = Bag().GetPetData(BasePetId), *used = Bag().GetPetData(UsePetId);
  if (!base || !used) return false;
  const auto* affix =
      Tables::TbAffixBaseInfo.GetOrDefault(used->GetEquipAffix().at(static_cast<size_t>(UsePetAffixIndex)));
  if (!affix || affix->AffixData.empty()) return false;
  const Config::GameConfig& config = Tables::TbGameConfig.Data();
  auto tier = static_cast<size_t>(affix->AffixData.front().AffixTire);
  successRatio = Tutorial().IsMainTutorialRunning("pet") ? 1 : config.PetAffixRemixSuccessRatio.at(tier);
  float price = config.PetAffixRemixPriceRatio.at(tier) * static_cast<float>(base->GetPetBaseInfo().RemixPrice);
  remixPrice = static_cast<int>(std::ceil(price));
  m_textSuccessRatio->SetText(FormatNumber(successRatio, "P0"));
  priceItem->SetPrice(ResType::Soul, remixPrice);
  return true;
}

// ---- Mixing

void UIPetPanel::OnClickMergeConfirmBtn() {
  if (AniLocking || !m_goSuccess->IsActive()) return;
  if (Resources().GetRes(ResType::Soul) < remixPrice) return ShowQuickTip("UIQuickTips:ResNotEnough");
  Tutorial().FinishSmallStep("pet", "clickRemake");
  MergeWithAni();
}

Task<> UIPetPanel::MergeWithAni() {
  AniLocking = true;
  const bool isOnline = co_await IsCloudInReach();
  if (!isOnline || !RefreshRemixSuccessRatio() ||  // the profile may be another one
      Resources().GetRes(ResType::Soul) < remixPrice) {
    AniLocking = false;
    co_return;
  }

  // All changes happen before the next wait: closing the window loses nothing.
  BagData& bag = Bag();
  const PetData& used = *bag.GetPetData(UsePetId);
  std::string affix = used.GetEquipAffix()[static_cast<size_t>(UsePetAffixIndex)];
  std::vector<float> values = used.GetCustomValues(affix);
  bool isSuccess = Util::Random.RandomRoll(successRatio);
  Resources().UseRes(ResType::Soul, remixPrice);
  if (isSuccess) bag.RemixPetAffix(BasePetId, BasePetAffixIndex, UsePetId, UsePetAffixIndex);
  bag.DeletePetById(UsePetId);
  AnnounceIfWorn(*bag.GetPetData(BasePetId));
  Cloud.ForceSaveToCloud();

  Animator::PlayOn(m_goElfRightGrp, "Out");
  if (isSuccess) {
    Vec2 from = usePetInfo->AffixAt(UsePetAffixIndex)->GetRect().ScreenRect().Center();
    Vec2 to = basePetInfo->AffixAt(BasePetAffixIndex)->GetRect().ScreenRect().Center();
    if (auto* flight = CreateWidgetUnder<UIWidgetPetAffixFly>(&GetNode())) {
      flight->LoadAffixData(affix, values);
      co_await flight->StartAni(from, to);
    }
    ShowQuickTip("UIQuickTips:ReMixSuccess", QuickTip::News);
    Audio::PlayInterface("sfx_ui_ElfSuccess");
  } else {
    Audio::PlayInterface("sfx_ui_ElfFail");
    ShowQuickTip("UIQuickTips:ReMixFail", QuickTip::News);
    co_await Delay(0.4);
  }
  AniLocking = false;
  LoadPetSlotItems();
  LoadUsePetInfo(0);
  LoadBasePetInfo(BasePetId);
}
