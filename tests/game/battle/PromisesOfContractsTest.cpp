// Contracts and traps do what their words say.
#include "game/screens/battle/CardParts.h"
#include "tests/game/battle/Promises.h"

using namespace InWords;

namespace {
const std::vector<Promise> OfContracts{
    {"hits may burst|bursts more often|landing shakes", More, InBattle(90, Hits)},
    {"thunder damage +#%", Greater,
     [](Stand& s) { return s.Loss(s.Foe(), &s.Hero(), {DamageTag::Thunder}, DamageType::Thunder); }},
    {"stuns more often", More,
     [](Stand& s) {
       s.Cards().AddCard(5023, CardType::Relic);  // some thunder
       s.Strengthen(s.Hero(), thunderRate, 0.5f);
       double held = 0;
       for (int i = 0; i < 500; i++) {
         EntityTargetable& foe = s.Foe();
         s.Loss(foe, &s.Hero());
         s.Play(0.02);
         held += Here("Buff_Thunder");
         foe.BuffLogic->RemoveAllBuff();
         s.Play(0.02);
       }
       return held;
     }},
    {"stun is followed by a strike", More,
     [](Stand& s) {
       Under(s, "Thunder");
       s.Play(3);
       return Hits(s);
     }},
    {"#% chance to send|make that #%", Now,
     [](Stand& s) {
       EntityTargetable& foe = s.Foe();
       auto& contracts = *ContractController::Instance;
       const bool isStronger = contracts.IsContractActive(ContractType::FlowPulse);
       IContract& contract = *contracts.GetContract(isStronger ? ContractType::FlowPulse : ContractType::Pulse);
       constexpr int Blows = 100'000;
       int flights = 0;
       for (int i = 0; i < Blows; i++) {
         auto hit = DamageInfo::Create(nullptr, &foe);
         contract.CheckHitDown(foe, *hit);
         flights += hit->Impact > 0;
       }
       return 100. * flights / Blows;
     }},
    {"hits freeze whoever is wet", More,
     [](Stand& s) {
       EntityTargetable& foe = Under(s, "Water");
       s.Loss(foe, &s.Hero());
       s.Play(0.1);
       return foe.BuffLogic->HaveBuff("Ice");
     }},
    {"frozen below #% health: asleep", Now,
     [](Stand& s) {
       int percent = 50;
       for (bool sleeps = false; !sleeps && percent > 0; percent--) {
         EntityTargetable& foe = s.Foe();
         foe.hp = static_cast<int>(static_cast<double>(foe.maxHp) * percent / 100);
         foe.BuffLogic->AddBuff("Ice", &s.Hero());
         s.Play(0.1);
         sleeps = foe.IsDead || !foe.Available();
         if (!sleeps) s.Alone();
       }
       return percent + 1;
     }},
    {"hurts more at every step", More,
     [](Stand& s) {
       EntityTargetable& foe = Under(s, "Knife");
       const int before = foe.hp;
       for (int i = 0; i < 10; i++) {
         dynamic_cast<WalkingActor&>(foe).Teleport(s.Hero().FootPos() + Vec3{0, 0, i % 2 ? 5.f : 8.f});
         s.Play(0.1);
       }
       return before - foe.hp;
     }},
};

double Ring(Stand& s, double (*seen)(Stand&)) {  // the alarm clock in a crowd
  auto& alarm = Alarm(s);
  s.by = "Weapon_StageTrap";
  s.Spar(alarm.RealTriggerTime() + 1);
  s.Gather(alarm.FootPos() + Vec3{2, 0, 0});
  alarm.ActiveTrap();
  s.Play(4);
  return seen(s);
}
const std::vector<Promise> OfTraps{
    {"rings # times", Now,
     [](Stand& s) { return Ring(s, [](Stand& r) { return static_cast<double>(r.sights["Bullet_Ring"].size()); }); }},
    {"everybody jumps", Now,
     [](Stand& s) { return Ring(s, [](Stand& r) { return Greatest(&Stand::Blow::impact)(r); }); }},
    {"hurts whoever walks", Now,
     [](Stand& s) {
       s.by = "Weapon_DamageTrap";
       auto& bricks = s.Build(PlaceHolderType::DamageTrap, "DamageTrap_Bricks");
       s.Foe();
       s.Gather(bricks.FootPos());
       s.Play(2);
       return Hits(s);
     }},
};

}  // namespace

TEST_F(PromisesTest, Contracts) {
  for (const auto& contract : Tables::TbCardDataDetailContract.DataList()) {
    const Config::CardDataBase& card = Tables::TbCardDataBase.Get(contract.Id);
    Check(
        std::to_string(card.Id), Localization::GetString(card.CardDesc),
        [&](Stand& stand) {
          for (const auto& condition : card.PreCondition)
            std::ranges::for_each(condition.Cards, [&](int id) { stand.Sign(id); });
          stand.give = [&] { stand.Sign(card.Id); };
        },
        OfContracts);
  }
}
TEST_F(PromisesTest, Traps) {
  for (const char* text : {"Building:StageTrapDesc", "Building:DamageTrapDesc"})
    Check(text, Localization::GetString(text), [](Stand& stand) { stand.give = [] {}; }, OfTraps);
}

// Each copy of a card brings the elements that its tags show, and takes none away: a contract would end.
TEST_F(PromisesTest, ContractsCountWhatTheTagsOfCardsShow) {
  using Elements = std::map<ElementType, int>;
  const auto held = [] {
    Elements all;
    for (int i = 1; i < static_cast<int>(ElementType::All); i++)
      all[ElementType{i}] = ContractController::Instance->GetElementCount(ElementType{i});
    return all;
  };
  for (const Config::CardDataBase& card : Tables::TbCardDataBase.DataList()) {
    if (!card.IsEnable || card.CardType == CardType::Contract) continue;
    SCOPED_TRACE(card.CardName + " " + std::to_string(card.Id));
    Stand stand;
    const auto* building = Tables::TbCardDataDetailBuilding.GetOrDefault(card.Id);
    EntityTargetable& who = building || card.CardType == CardType::BuildingProperty ? stand.Tower() : stand.Hero();
    EntityAffixHolderInfo& cards = *who.stateInfo->holderInfo;
    for (const auto& condition : card.PreCondition)
      if (condition.PreConditionType == CardPreCondition::All)
        for (const int id : condition.Cards) cards.AddCard(id, Tables::TbCardDataBase.Get(id).CardType);
    stand.Play(0.2);
    Elements expected = held();
    for (size_t taken = 0; taken < static_cast<size_t>(std::max(card.Limit, 1)); taken++) {
      for (const ElementType shown : building ? building->ElementList : NewElements(card, taken)) expected[shown]++;
      cards.AddCard(card.Id, card.CardType);
      stand.Play(0.2);
      EXPECT_EQ(held(), expected) << "copy " << taken + 1;
    }
  }
}
