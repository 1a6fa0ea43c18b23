#include "game/common/CheckValues.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <set>
#include <sstream>

#include "base/File.h"
#include "base/Json.h"
#include "engine/Content.h"
#include "framework/Localization.h"
#include "game/common/StageInfo.h"
#include "game/config/Actor.h"
#include "game/config/Affix.h"
#include "game/config/Item.h"
#include "game/config/TableText.h"
#include "game/config/Weapon.h"
#include "ui/Graphics.h"

bool IsStage(const std::string& json) try {
  const StageInfo stage = ReadStage(json);
  return StageRow(stage);
} catch (const std::invalid_argument&) {
  return false;
}

namespace {
using Fail = std::function<void(const std::string&)>;

// ---- Names

bool IsText(const std::string& key) { return key == "#" || Localization::Find(key); }
bool IsTree(const std::string& name) {
  return name == "WeaponAction" || Content::Has(name);  // the exception is a mark, not an object
}
template <auto& Table>
bool HasRow(const std::string& key) {
  return Table.GetOrDefault(key) != nullptr;
}
bool AreGuarantees(const std::string& json) try {
  const Json rules = Json::Parse(json);
  return rules.As<Json::Array>() && std::ranges::all_of(rules.Items(), [](const Json& rule) {
           return EnumFrom<Tire>(rule.Get("tire", "")) && rule.Get("count", 0) > 0;
         });
} catch (const std::invalid_argument&) {
  return false;
}
bool IsSound(const std::string& name) {
  static const std::string sounds = [] {
    std::string all;
    const std::string folder = Content::Folder() + "/sounds/";
    for (const std::string& file : File::List(folder)) all += File::Read(folder + file);
    return all;
  }();
  return sounds.find("\nsound " + name + " ") != sounds.npos;
}

// What the text of a field stands for. A field name means the same in all tables, unless a table is named before it.
struct Meaning {
  const char* what;
  bool (*exists)(const std::string& name);
  std::set<std::string, std::less<>> fields;
};
std::set<std::string, std::less<>> Words(const char* text) {
  std::istringstream in(text);
  return {std::istream_iterator<std::string>(in), {}};
}
const Meaning Meanings[] = {
    {"text", IsText, Words(R"(
      ItemShowName ItemShowType ItemShowTypeDetail ItemShowDesc ItemShowAccess SuitName SuitAccess SuitAffixName PetName
      ActorShowName ActorShowDesc CardName CardDesc DescKey ShowName StageName TaskName AttName FeatureTypeKey
      FeatureNameKey FeatureDescKey HintText UnlockName UnlockDesc TalentGridName EndlessStageTypeKey ActivityName
      ActivityTip ActivityDesc Name Desc PoolDescKey LimitDescKey SeasonName SeasonDesc ExchangeName BtnTextKey
      VipFeatureDesc gachapoolbase.PoolName gachaexchangebase.PoolName packagebreakthough.PackageName
      packagechapter.PackageName packagereformres.PackageName respurchase.PackageName)")},
    {"picture", [](const std::string& name) { return Image::HasSprite(name); }, Words(R"(
      ItemIcon PetIcon CardIcon Icon TalentIcon TalentGridIcon StageIco FeatureIcon ActivityIcon BgImg)")},
    {"affix", HasRow<Tables::TbAffixBaseInfo>, Words("RelateEffect FixedAffix ActionAffix suitbaseinfo.AffixName")},
    {"weapon", HasRow<Tables::TbWeaponBaseInfo>, Words("DefaultWeapon HeroWeapon WeaponNameList")},
    {"actor", HasRow<Tables::TbActorBaseInfo>, Words("StageTrapName BuildingName")},
    {"sound", IsSound, Words("HitSound DeadSound AttackSound FireSound ExplosionSound")},
    {"stage", IsStage, Words("StageStart StageEnd StartStageCondition")},
    {"guarantee", AreGuarantees, Words("GuaranteeRules")},
    {"mode with seasons", [](const std::string& name) { return name == "endless" || name == "tower"; },
     Words("Mode ConnectActivityMode")},
    {"object", IsTree, Words(R"(
      actorbaseinfo.ActorName bulletinfo.BulletName DeadEffect DeadEntity HitEffect AttackEffect MuzzleEffect
      ExplosionEffect DotEffect ChargeFx ChargeReadyFx EnvironmentPrefabName BgPerfab ShowPerfab Prefab CustomPrefab
      CustomWeaponPrefab RelateSkill SkillName StageSceneName)")},
};

const Meaning Colour{"colour", [](const std::string& name) { return ParseColor(name).has_value(); }, {}};

const Meaning* MeaningOf(const std::string& table, const std::string& field) {
  if (field.find("Color") != field.npos) return &Colour;
  for (const Meaning& meaning : Meanings)
    if (meaning.fields.contains(field) || meaning.fields.contains(table + "." + field)) return &meaning;
  return nullptr;
}

// Must not be negative: a price would pay, a reward would take, a weight would distort the odds.
bool IsAmount(std::string_view field) {
  return field.ends_with("Price") || field.ends_with("Count") || field.ends_with("Weight");
}

// Names that must not be left out: the game would stop there. Others only leave a visible gap.
bool IsNeeded(const std::string& table, std::string_view field) {
  return (field == "StageSceneName" && table != "secretstagedifficulty") ||
         (field == "StageStart" && (table == "packagebreakthough" || table == "packagechapter"));
}

// As its files in content/tables are called, such as TbActorBaseInfo; a game without these files knows the table by
// `otherwise`.
std::string NameForPeople(const TableBase& table, const std::string& otherwise) {
  for (const std::string& file : File::List(Content::Folder() + "/tables"))
    if (TableText::TableOfFile(file) == &table) return file.substr(0, file.find('.'));
  return otherwise;
}

class ValueCheck {
 public:
  explicit ValueCheck(const Fail& fail) : fail(fail) {}

  void Check(TableBase& table) {
    std::string file = table.File();
    tableName = file.substr(file.rfind("_tb") + 3);
    const bool isSale = tableName != "iapproduct" && FindField(table.RecordType(), "ProductId");
    const std::string name = NameForPeople(table, tableName);
    for (size_t i = 0; i < table.Count(); i++) {
      place = fmt::format("{} {}", name, table.KeyText(i));
      givesAnything = false;
      CheckRecord(table.RecordType(), table.Row(i));
      if (isSale && !givesAnything) fail(place + " gives nothing for its price");
    }
  }

 private:
  void CheckRecord(const Type& type, void* record) {
    if (&type == &TypeOf<Config::RewardBean>()) {  // a gift, or a price
      const auto& [item, count, row] = *static_cast<Config::RewardBean*>(record);
      if (!item != !count)
        fail(fmt::format("{}: a reward or price needs an item and a count, but has item {} and count {}", place, item,
                         count));
      if (count > 0) givesAnything = true;
    }
    for (const Field& field : type.fields) CheckValue(field, field.type(), field.In(record));
  }
  void CheckValue(const Field& field, const Type& type, void* value) {
    if (type.kind == Type::Record) return CheckRecord(type, value);
    if (type.kind == Type::Text) return CheckName(field.name, *static_cast<std::string*>(value));
    if (type.kind == Type::Int) return CheckNumber(field.name, static_cast<double>(LoadInteger(type, value)));
    if (&type == &TypeOf<float>()) return CheckNumber(field.name, *static_cast<float*>(value));
    if (type.kind != Type::List && type.kind != Type::Optional) return;
    for (size_t i = 0; i < type.count(value); i++) CheckValue(field, type.element(), type.at(value, i));
  }
  void CheckName(const char* field, const std::string& name) {
    if (!name.empty() && field == std::string_view("VipFeature")) givesAnything = true;
    if (name.empty() && IsNeeded(tableName, field)) fail(fmt::format("{}: {} is left out", place, field));
    const Meaning* meaning = name.empty() ? nullptr : MeaningOf(tableName, field);
    if (!meaning || meaning->exists(name) || !missing.insert(meaning->what + name).second) return;
    fail(fmt::format("{}: {}: there is no {} '{}'", place, field, meaning->what, name));
  }
  void CheckNumber(const char* field, double number) {
    if (number < 0 && IsAmount(field)) fail(fmt::format("{}: {} cannot be {}", place, field, number));
  }

  const Fail& fail;
  std::string tableName, place;
  std::set<std::string> missing;  // what it has told
  bool givesAnything = false;     // the row: things, or a feature
};
}  // namespace

void CheckValues(TableBase& table, const Fail& fail) { ValueCheck(fail).Check(table); }
