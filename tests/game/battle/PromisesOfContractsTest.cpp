// Contracts and traps do what their words say.
#include "game/battle/contracts/Contracts.h"
#include "game/screens/battle/CardParts.h"
#include "tests/game/battle/Promises.h"

using namespace InWords;

namespace {
// How often hits of that kind make the contract strike, in percent.
Value Strikes(ContractType weaker, ContractType stronger, DamageType kind = DamageType::None) {
  return [=](Stand& s) {
    constexpr int Blows = 100'000;
    auto& contracts = *ContractController::Instance;
    IContract& contract = *contracts.GetContract(contracts.IsContractActive(stronger) ? stronger : weaker);
    EntityTargetable& foe = s.Foe();
    int strikes = 0;
    for (int i = 0; i < Blows; i++) {
      auto hit = DamageInfo::Create(nullptr, &foe);
      hit->damageType = kind;
      strikes += contract.CheckCondition(foe, *hit);
    }
    return 100. * strikes / Blows;
  };
}
Value Strike(ContractType type) {
  return [=](Stand& s) {
    EntityTargetable& foe = s.Foe();
    s.blows.clear();
    ContractController::Instance->GetContract(type)->CastContract(&s.Hero(), foe);
    s.Play(0.3);
    return Share(s);
  };
}
const std::vector<Promise> OfContracts{
    {"#% of hits explode", Now, Strikes(ContractType::OverLoad, ContractType::OverLoading)},
    {"thunder or fire: #%", Now, Strikes(ContractType::OverLoad, ContractType::OverLoading, DamageType::Fire)},
    {"explode, #% damage", Now, Strike(ContractType::OverLoad)},
    {"a bolt, #% damage", Now, Strike(ContractType::Justice)},
    {"land with #% damage", Now, Strike(ContractType::Pulse)},
    {"thunder damage +#%", Greater,
     [](Stand& s) { return s.Loss(s.Foe(), &s.Hero(), {DamageTag::Thunder}, DamageType::Thunder); }},
    {"stuns # times as often", Now,
     [](Stand&) { return ActiveContract<ContractElectric>(ContractType::Electric)->paralysisRatePercent; }},
    {"stuns .* as often", More,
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
    {"every stun brings", More,
     [](Stand& s) {
       Under(s, "Thunder");
       s.Play(3);
       return Hits(s);
     }},
    {"#% of attacks throw", Now,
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
    {"enemies slowed by water freeze for # s", More,
     [](Stand& s) {
       EntityTargetable& foe = Under(s, "Water");
       s.Loss(foe, &s.Hero());
       const double began = Time.game;
       for (s.Play(0.1); foe.BuffLogic->HaveBuff("Ice");) s.Play(0.02);
       return Time.game - began;
     }},
    {"freeze below #% health fall asleep", Now,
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
    {"painful steps hurt up to # times", Times,
     [](Stand& s) {
       EntityTargetable& foe = Under(s, "Knife");
       s.Strengthen(foe, moveSpeed, 1.4f);  // as fast as a Slipperdash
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
