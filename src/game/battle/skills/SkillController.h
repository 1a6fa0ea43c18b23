#pragma once
// Turns the cards and affixes of a holder into skills, and takes them back. Each skill is an entity whose asset tells
// its class. Further cards and affixes of the same kind raise the level of the existing skill, also while its entity is
// still loading.
#include "base/OrderedMap.h"
#include "framework/EntityModule.h"
#include "game/battle/entity/AddAffixInfo.h"
#include "game/battle/entity/EntityAffixHolderInfo.h"
#include "game/config/Affix.h"

class SkillController : public ISkillController {
 public:
  static constexpr char SkillEntityGroupName[] = "SKILL_GROUP";
  static constexpr const char* Const_WeaponAction = "WeaponAction";  // an affix that unlocks moves of the weapon
  static Pooled<ISkillController> Create(EntityAffixHolderInfo& holder);

  static void PreCreateSkillGroup();
  static void ClearSkillGroup();  // hides the skills of all owners
  // Shows a skill without a card, for the owner of `controller`. Returns the serial id of its entity.
  static int CreateSkillEntity(const std::string& skillName, SkillController& controller, Vec3 position,
                               Vec3 rotation = {}, Vec3 scale = {1, 1, 1});
  // The same, attached to an entity: it is hidden together with it.
  static int CreateSkillEntity(const std::string& skillName, EntityLogic& attachTarget, SkillController& controller,
                               Vec3 position, Vec3 rotation = {}, Vec3 scale = {1, 1, 1});

  Ref<EntityAffixHolderInfo> affixHolder;

  void AddSkill(int cardId) override;
  void RemoveSkill(int cardId) override;  // the whole skill, whichever of its cards is given
  void AddGlobalSkill(int cardId) override;
  void RemoveGlobalSkill(int cardId) override;
  void AddRelic(int cardId) override;
  void RemoveRelic(int cardId) override;
  void AddAffixOnly(Pooled<AddAffixInfo> request) override;
  void RemoveAffixOnly(Pooled<AddAffixInfo> request) override;
  std::vector<Skill*> GetAutoSkills() override;  // in the order in which they came
  bool HasBannedAffix() override;                // one that closes the endless modes

  void Clear() override;

 private:
  struct Held {
    std::string key;                   // under which later cards and affixes find it
    std::string assetName;             // of its entity
    std::vector<std::string> affixes;  // one for each level, in the order given
    std::vector<float> customValues;   // rolled for it
    const char* grant;                 // the kind of card or affix that brought it, for messages
    int entityId = 0;                  // also while loading
    ::Ref<::Skill> skill = nullptr;    // null while it is loading
  };
  // How an affix is granted: one skill of its own for each source, one that several affixes share, or one that repeated
  // grants raise.
  enum class Route { WeaponAction, OfSource, Shared, Raised };
  static Route RouteOf(const AddAffixInfo& request, const Config::AffixBean& first);
  static std::string KeyOf(const AddAffixInfo& request, const Config::AffixBean& first);

  void Grant(const AddAffixInfo& request);
  void Withdraw(const AddAffixInfo& request);
  Held* Find(std::string_view key);
  void Show(const char* grant, const std::string& key, const std::string& assetName, const std::string& affix,
            const std::vector<float>& customValues = {});
  void Request(Held& held);
  void Arrived(int entityId, EntityLogic& entity);
  void Raise(Held& held, const std::string& affix);
  void Lower(const std::string& key, const std::string& affix);  // hides it at level 0
  void Hide(const std::string& key);

  struct Accepted {
    std::string name, from;  // the affix and its source text
    bool operator==(const Accepted&) const = default;
  };
  std::vector<Held> skillDict;
  OrderedMap<int, int> cardDict;  // global cards, and how often each was given
  std::vector<Accepted> accepted;
};
