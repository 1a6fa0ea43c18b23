#pragma once
// Necklace, ring and pet of the hero.
#include "game/battle/equipment/BattleEntityEquipBase.h"

// Each is created from the bag, by its itemId, or, in fights with given equipment, from the tables, by the id of an
// item. An id without equipment only logs an error.
class BattleEntityNecklaceBase : public BattleEntityEquipBase {
 public:
  static void CreateNecklace(int itemId, EntityTargetable& actor);
  static void CreateNecklaceByRefId(int refItemId, EntityTargetable& actor);

 protected:
  Task<> AddEquipAttribute() override;
};

class BattleEntityRingBase : public BattleEntityEquipBase {
 public:
  static void CreateRing(int itemId, EntityTargetable& actor);
  static void CreateRingByRefId(int refItemId, EntityTargetable& actor);

 protected:
  Task<> AddEquipAttribute() override;
};

// Walks beside its owner, to `petPoint`.
class BattleEntityPetBase : public BattleEntityEquipBase {
 public:
  static void CreatePet(int itemId, EntityTargetable& actor, Node* petPoint);
  static void CreatePetByRefId(int refItemId, EntityTargetable& actor, Node* petPoint);

 protected:
  std::vector<std::string> AffixNames() const override;
};

// Follows a point, and stops `minDistance` away from it.
class PetFollow : public Component {
 public:
  float followSpeed = 5;                   // metres a second at most
  float rotationSpeed = 10;                // share of the remaining turn per second
  float minDistance = 1, maxDistance = 3;  // stands still within the first, runs from the second on
  float smoothTime = 0.3f;                 // seconds of lag
  float heightOffset = 0.5f;
  RECORD(PetFollow, followSpeed, rotationSpeed, minDistance, maxDistance, smoothTime, heightOffset)

  void SetPetFollowPoint(Node* point);  // moves there at once
  void FixedUpdate() override;

 private:
  Ref<Node> petPoint;
  Vec3 velocity;
};

// Affixes for wearing several pieces of the same suit.
namespace SuitSystem {
struct SuitStatus {
  int SuitId = 0, PieceCount = 0;
  std::vector<std::string> ActivatedAffixNames;
};
using Equipment = std::vector<const BaseEquipData*>;

OrderedMap<int, int> CalculateSuitPieceCounts(const Equipment& equipment);  // by suit
OrderedMap<int, SuitStatus> GetCurrentSuitStatus(const Equipment& equipment);
std::optional<SuitStatus> GetSuitStatusById(const Equipment& equipment, int suitId);  // none without pieces
std::vector<std::string> GetAllActivatedSuitAffixNames(const Equipment& equipment);   // each once
}  // namespace SuitSystem
