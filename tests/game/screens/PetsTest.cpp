#include "ScreenFixture.h"
#include "game/common/CloudBackend.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/PurchaseData.h"
#include "game/screens/growth/UIPetPanel.h"

namespace {
const std::string Nests = "UIEggPanel/incubaterpGrp/WoodenStake/", Dialog = "UIConfirmDialog/center/",
                  Mix = "UIPetPanel/TitleImgGrp/petMergeGrp/", Confirm = Mix + "goTipGrp/m_goTip/m_btnMergeConfirm";

struct PetsTest : ScreenFixture {
  PetsTest() {
    StartUp();
    Bag().petDataList.clear();
  }
  ~PetsTest() override { Cloud = {}; }
  static int GiveEgg(int refItemId) { return Bag().CreateEquipByItemId(refItemId, ItemSource::Loot); }
  static int GivePet(std::vector<std::string> affixes, int refItemId = 24100110) {
    PetData& pet = *Bag().GetPetData(GiveEgg(refItemId));
    pet.IsEgg = false;
    pet.randomAffixes.clear();
    for (std::string& name : affixes) pet.randomAffixes.push_back({std::move(name), {0.5f}});
    return pet.itemId;
  }
  static std::vector<std::string> Affixes(int petId) { return Bag().GetPetData(petId)->GetEquipAffix(); }
  static void TapCell(int itemId) {
    for (const char* window : {"UIEggPanel", "UIPetPanel"})
      if (Window* panel = Windows::Find(Windows::Named(window)))
        for (Widget* widget : panel->Widgets())
          if (auto* cell = dynamic_cast<SalvageCell*>(widget); cell && cell->ItemId() == itemId)
            return Tap(*cell->Find("m_btnTireBg"));
    ADD_FAILURE() << "no cell for " << itemId;
  }
  static std::string Nest(const char* place, const std::string& path) {
    return Nests + place + "/1/m_goUnlocked/" + path;
  }
  static std::string Row(const char* card, int row) {
    return Mix + "ElfUp/" + card + "/affixBg/m_itemAffixList/" + std::to_string(row) + "/m_btnSelect";
  }
  static constexpr const char *Stays = "ElfLeft/m_itemBasePetInfo", *Goes = "ElfRight/m_goElfRightGrp/m_itemUsePetInfo";
  static void ChooseMix(int base, int used) {
    Show("UIPetPanel");
    TapCell(base);
    Tap("UIPetPanel/aniPetGrp/m_goMergeGrp/m_btnMerge");
    Seconds(0.5);
    TapCell(used);
    Seconds(0.2);
    Tap(Row(Stays, 1));  // while the other one still hops over
    Seconds(1);
  }
};
}  // namespace

// Where the first tap falls, a button appears that spends an Hourglass, takes the egg out, or lets all common ones go.
TEST_F(PetsTest, ADoubleTapCostsNoHourglassAndNoEgg) {
  const int warm = GiveEgg(24100120), loose = GiveEgg(24100110);
  Show("UIEggPanel");
  TapCell(warm);
  Seconds(2);
  const auto tapTwice = [](const std::string& path, float height) {
    const Rect rect = RectTransform::Of(At(path)).ScreenRect();
    for (int i = 0; i < 2; i++) {
      for (auto touch : {Pointer::Down, Pointer::Up}) touch(0, {rect.Center().x, rect.y + rect.h * height});
      Seconds(0.4);
    }
  };
  const std::string nest = Nest("WoodenX2/m_goNest1", "");
  const int hourglasses = Wallet().GetRes(ResType::Hourglass);
  tapTwice(nest + "m_btnUnlockedNest", 0.05f);
  EXPECT_EQ(Wallet().GetRes(ResType::Hourglass), hourglasses);
  Tap(nest + "m_goBtn/m_btnMask");
  Seconds(1);
  tapTwice(nest + "m_btnUnlockedNest", 0.5f);
  EXPECT_EQ(Bag().GetNestData(1)->eggId, warm);
  Seconds(1);
  tapTwice(nest + "m_btnUnlockedNest", 0.5f);  // it does lie there
  EXPECT_EQ(Bag().GetNestData(1)->eggId, 0);

  Seconds(1);
  const std::string many = "UIEggPanel/incubaterpGrp/m_goDownLayer/m_goBreakDown/m_btnBatchRecycle";
  tapTwice(many, 0.2f);
  EXPECT_TRUE(Bag().GetPetData(loose));
  Seconds(1);
  tapTwice(many, 0.2f);
  EXPECT_FALSE(Bag().GetPetData(loose));
}

TEST_F(PetsTest, ACardThatIsBoughtOverTheEggsOpensItsNestAtOnce) {
  Show("UIEggPanel");
  const std::string nest = Nests + "WoodenS1/m_goNest4/1/";
  Tap(nest + "m_goLocked/m_btnLockedNest");
  Finish(PurchaseData::HandleReissueByProductId("card_cocoa"));
  EXPECT_TRUE(At(nest + "m_goUnlocked").IsActive());
}

TEST_F(PetsTest, EggsHatchInTheNextFreeNestOnceAndOnlyWhenTheirTimeIsUp) {
  int first = GiveEgg(24100120), second = GiveEgg(24100130), third = GiveEgg(24100120);
  Show("UIEggPanel");
  for (int egg : {first, second, third}) TapCell(egg);
  EXPECT_NE(Toast(), "");  // two nests are open
  EXPECT_EQ(Bag().GetNestData(1)->eggId, first);
  EXPECT_EQ(Bag().GetNestData(2)->eggId, second);
  EXPECT_FALSE(Bag().GetPetData(third)->IsHatching);

  const std::string nest = Nest("WoodenX2/m_goNest1", "m_btnUnlockedNest");
  Seconds(1);
  Calendar::Skip({Bag().GetPetData(first)->GetLeftHatchingTick()});
  Seconds(1.1);
  Tap(nest);
  Tap(nest);
  Windows::CloseAll();
  Seconds(3);
  EXPECT_FALSE(Bag().GetPetData(first)->IsEgg);
  EXPECT_TRUE(Bag().GetPetData(second)->IsEgg);
  EXPECT_EQ(Count(TaskConditionType::HatchEgg), 1);
  EXPECT_TRUE(Bag().GetNestData(1)->IsNestEmpty());
}

TEST_F(PetsTest, AnHourglassSavesAnHourAndTheLastOneGivesWayToTheVideo) {
  int egg = GiveEgg(24100130);  // two hours
  Wallet().ClearRes(ResType::Hourglass);
  Wallet().AddRes(ResType::Hourglass, 1);
  Show("UIEggPanel");
  TapCell(egg);
  Seconds(1);
  const std::string ways = Nest("WoodenX2/m_goNest1", "m_goBtn/");
  Tap(Nest("WoodenX2/m_goNest1", "m_btnUnlockedNest"));
  Tap(ways + "m_btnTicketSpeedUp");
  EXPECT_EQ(Wallet().GetRes(ResType::Hourglass), 0);
  EXPECT_NEAR(TimeSpan{Bag().GetPetData(egg)->GetLeftHatchingTick()}.TotalHours(), 1, 0.01);
  EXPECT_FALSE(At(ways + "m_btnTicketSpeedUp").IsActive());
  EXPECT_TRUE(At(ways + "m_goSpeedUp").IsActive());

  Seconds(1);
  Tap(ways + "m_btnBack");
  EXPECT_FALSE(Bag().GetPetData(egg)->IsHatching);
  TapCell(egg);
  EXPECT_NEAR(TimeSpan{Bag().GetPetData(egg)->GetLeftHatchingTick()}.TotalHours(), 2, 0.01);
}

TEST_F(PetsTest, TheLastFreeHourOfTheDayGivesWayToTheHourglass) {
  Finish(PurchaseData::HandleReissueByProductId("s.remove_ads"));
  Windows::CloseAll();
  Wallet().AddRes(ResType::Hourglass, 1);
  const int egg = GiveEgg(24100140);  // six hours
  Show("UIEggPanel");
  TapCell(egg);
  Seconds(1);
  Tap(Nest("WoodenX2/m_goNest1", "m_btnUnlockedNest"));
  for (int free = 0; free < 5; free++) {
    Tap(Nest("WoodenX2/m_goNest1", "m_goBtn/m_goSpeedUp"));
    Seconds(1);
  }
  Tap(Nest("WoodenX2/m_goNest1", "m_goBtn/m_btnTicketSpeedUp"));
  EXPECT_TRUE(Bag().GetPetData(egg)->IsHatchingFinish());
}

TEST_F(PetsTest, AnEggThatIsDoneTakesNoMoreTickets) {
  int egg = GiveEgg(24100130);  // two hours
  Wallet().ClearRes(ResType::Hourglass);
  Wallet().AddRes(ResType::AdTicket, 5);
  const int tickets = Wallet().GetRes(ResType::AdTicket);
  Show("UIEggPanel");
  TapCell(egg);
  Seconds(1);
  Tap(Nest("WoodenX2/m_goNest1", "m_btnUnlockedNest"));
  for (double pause : {1., 0.6, 0.}) {
    Tap(Nest("WoodenX2/m_goNest1", "m_goBtn/m_goSpeedUp"));
    Seconds(pause);
  }
  EXPECT_TRUE(Bag().GetPetData(egg)->IsHatchingFinish());
  EXPECT_EQ(Wallet().GetRes(ResType::AdTicket), tickets - 2);
}

TEST_F(PetsTest, AMixIsPaidOnceAndStandsAlsoWhenTheWindowIsClosedMeanwhile) {
  int base = GivePet({"Roll_atk", "Roll_hp"}), used = GivePet({"Roll_moveSpeed", "Roll_hp"});
  Bag().EquipItem(base);
  Wallet().ClearRes(ResType::Soul);
  Wallet().AddRes(ResType::Soul, 1000);
  int told = 0;
  EquipChangeEvent.Add(&Wallet(), [&](EquipType, int) { told++; });
  ChooseMix(base, used);
  Tap(Row(Goes, 2));  // the pet that stays would have that kind twice
  EXPECT_FALSE(At(Confirm).IsActive());
  Tap(Row(Goes, 1));
  Tap(Confirm);
  int left = Wallet().GetRes(ResType::Soul);
  EXPECT_LT(left, 1000);
  Tap(Confirm);
  Windows::CloseAll();
  Seconds(2);
  EXPECT_EQ(Wallet().GetRes(ResType::Soul), left);
  EXPECT_FALSE(Bag().GetPetData(used));
  EXPECT_EQ(Affixes(base), (std::vector<std::string>{"Roll_moveSpeed", "Roll_hp"}));
  EXPECT_EQ(told, 1);  // the hero hears of the pet's new affixes
}

TEST_F(PetsTest, WithoutTheNetworkNothingIsMixed) {
  int base = GivePet({"Roll_atk", "Roll_hp"}), used = GivePet({"Roll_moveSpeed", "Roll_hp"});
  Wallet().AddRes(ResType::Soul, 1000);
  int before = Wallet().GetRes(ResType::Soul);
  ChooseMix(base, used);
  Tap(Row(Goes, 1));
  Cloud.IsEnabled = [] { return true; };
  Cloud.IsHealthy = []() -> Task<bool> { co_return false; };
  Cloud.GetServerTime = []() -> Task<std::optional<DateTime>> { co_return std::nullopt; };
  Tap(Confirm);
  Seconds(0.5);
  EXPECT_TRUE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Wallet().GetRes(ResType::Soul), before);
  EXPECT_TRUE(Bag().GetPetData(used));
  Tap(Dialog + "m_btnOk");
  Seconds(0.5);
  Cloud = {};
  Tap(Confirm);  // and it is not stuck
  EXPECT_FALSE(Bag().GetPetData(used));
}

TEST_F(PetsTest, ALockStaysWhenTheGameIsKilledOverThePets) {
  const int pet = GivePet({});
  Show("UIPetPanel");
  TapCell(pet);
  Save();
  Tap("UIPetPanel/aniPetGrp/goUp/m_itemPetInfo/petInfoRoot/elf_icobg/m_btnItemLock");
  Save();
  Kill();
  Start();
  EXPECT_TRUE(Bag().GetPetData(pet)->isLocked);
}

TEST_F(PetsTest, TheEquippedPetIsNotSalvaged) {
  int gone = GivePet({}), follows = GivePet({});
  Bag().EquipItem(follows);
  Show("UIPetPanel");
  const std::string ways = "UIPetPanel/aniPetGrp/m_goDownLayer/m_goBreakDownrpGrp/m_goBreakDown/";
  Tap(ways + "m_btnBreakDownOff");
  for (int pet : {follows, gone}) TapCell(pet);
  int before = Wallet().GetRes(ResType::Soul), yield = Bag().GetPetData(gone)->GetTotalRecycleRes().Get(ResType::Soul);
  Tap(ways + "m_btnConfirmBreak");
  Tap(ways + "m_btnConfirmBreak");
  Seconds(1);
  EXPECT_TRUE(Bag().GetPetData(follows));
  EXPECT_FALSE(Bag().GetPetData(gone));
  EXPECT_EQ(Wallet().GetRes(ResType::Soul), before + yield);
}
