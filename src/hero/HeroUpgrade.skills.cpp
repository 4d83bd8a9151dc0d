// How the sentences about skills are made.
#include "hero/HeroUpgrade.h"

#include <map>
#include <stdexcept>

#include "core/OrlDebug.h"
#include "core/parse.h"
#include "core/tables/building.h"
#include "core/tables/hero.h"
#include "core/tables/item.h"
#include "core/tables/production.h"
#include "engine/hotfix.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroManagerPlus.h"
#include "hero/skills.h"

namespace {

// What the properties of a skill add up to, by the keys of f_num_type.
struct Skill {
  // Both are overwritten, not joined: the last property that brings a sentence or a group decides.
  std::string sentence, group;
  // Only these four keys are summed; add() passes over a number whose key is neither one of them
  // nor "s".
  std::map<std::string, int64_t> sums{{"w", 0}, {"w1", 0}, {"g", 0}, {"t", 0}};
};

// The search goes on behind the inserted value, so a value that contains the mark is not replaced
// again. The mark must not be empty.
void replaceAll(std::string& text, const std::string& mark, const std::string& value) {
  for (size_t at = text.find(mark); at != std::string::npos; at = text.find(mark, at + value.size()))
    text.replace(at, mark.size(), value);
}

// A property such as "speed--1--201:203--500": its name, 1 for buildings or 2 for recipes, their ids, the
// value.
std::vector<std::string> partsOf(const std::string& property) {
  std::vector<std::string> parts;
  // The example above gives "speed", "1", "201:203" and "500". No "--" follows the last piece,
  // which sets `end` to npos and ends the loop.
  for (size_t from = 0, end = 0; end != std::string::npos; from = end + 2) {
    end = property.find("--", from);
    parts.push_back(property.substr(from, end == std::string::npos ? end : end - from));
  }
  return parts;
}

template <class Name>
std::string namesOf(const std::string& ids, Name name) {
  std::string names;
  // Ids without a name are left out, along with their separator.
  for (const std::string& id : split(ids, ':'))
    if (const std::string one = name(needWholeNumber(id)); !one.empty())
      names += (names.empty() ? "" : "、") + one;
  return names;
}

// Throws when a part or a number is missing or the skill is unknown; parseSkillDescribe catches
// that. Sums added before the throw remain.
void add(const std::string& property, int description, Skill& skill) {
  enum { type = 1, ids = 2, values = 3 };
  enum { buildings = 1, recipes = 2 };
  const auto parts = partsOf(property);
  const int kind = needWholeNumber(parts.at(type));
  const auto row = SkillDescribeJsonData::getItemData(description);
  if (!row) throw std::invalid_argument("there is no skill " + std::to_string(description));
  // Each property starts again from the table's sentence, so the names put in for {j} and {d} are
  // those of the last one.
  if (!row->F_skill_describe.empty()) skill.sentence = row->F_skill_describe;
  if (kind == buildings)
    replaceAll(skill.sentence, "{j}", namesOf(parts.at(ids), [](int id) -> std::string {
                 const auto building = BuildingBaseData::getItemData(id);
                 return building ? building->F_name : "";
               }));
  if (kind == recipes)
    replaceAll(skill.sentence, "{d}", namesOf(parts.at(ids), [](int id) -> std::string {
                 const auto recipe = SynthesisJsonData::getSynthesisData(id);
                 return recipe ? recipe->F_name : "";
               }));
  // Keys and values belong together by position: "w:t" with "500:3000" adds 500 to w and 3000 to
  // t.
  const auto numbers = split(parts.at(values), ':'), keys = split(row->f_num_type, ':');
  for (size_t i = 0; i < keys.size(); ++i) {
    // Here the number is an id to look up, so it is not added to a sum.
    if (keys[i] == "s") {
      if (const auto* group = itemRandomJsonData::dataDic.get(needWholeNumber(numbers.at(i))))
        skill.group = *group;
    } else if (const auto sum = skill.sums.find(keys[i]); sum != skill.sums.end()) {
      sum->second += needWholeNumber(numbers.at(i));
    }
  }
}

// Hundredths of a percent: 1250 is 12.5%. Nothing for none.
std::string percent(int64_t hundredths) {
  return hundredths ? digits(double(hundredths) / 100) + "%" : "";
}

}  // namespace

// Adds up first and writes afterwards: two properties with 500 and 750 under w make 1250, and {w}
// becomes "12.5%". A `destype` below 0 gives the whole sentence with its numbers.
std::string HeroUpgrade::parseSkillDescribe(std::vector<std::string> datalist, int skilldesid, int destype,
                                            std::string color) {
  HOTFIX_VALUE(datalist, skilldesid, destype, color);
  Skill skill;
  for (const std::string& property : datalist) try {
      add(property, skilldesid, skill);
    } catch (const std::exception& failure) {
      OrlDebug::LogException(failure);  // the others still count
    }
  const auto coloured = [&](const std::string& value) {
    return color.empty() ? value : "<color=" + color + ">" + value + "</color>";
  };
  // A sum of zero stays empty, without color tags around nothing.
  const auto share = [&](const std::string& key) {
    const std::string value = percent(skill.sums[key]);
    return value.empty() ? value : coloured(value);
  };
  // The order counts when `destype` is above 0: the first mark of this list that the sentence
  // contains wins, wherever it stands there. The t sum is divided as a whole number, so 2500 shows
  // as 2.
  const std::pair<const char*, std::string> numbers[] = {
      {"{w}", share("w")},
      {"{w1}", share("w1")},
      {"{t}", coloured(std::to_string(skill.sums["t"] / 1000))},
      {"{g}", coloured(std::to_string(skill.sums["g"]))},
  };
  if (destype > 0)
    for (const auto& [mark, value] : numbers)
      if (skill.sentence.find(mark) != std::string::npos) return value;
  for (const auto& [mark, value] : numbers) replaceAll(skill.sentence, mark, destype < 0 ? value : "");
  replaceAll(skill.sentence, "{s}", coloured(skill.group));
  return skill.sentence;
}

std::string skillText(const std::string& property, int skill, const std::string& color) {
  return HeroUpgrade::parseSkillDescribe({property}, skill, -1, color);
}

std::string skillsOf(const HeroInfo& hero) {
  const auto* favor = HeroManagerPlus::heroFavors.get(hero.modelid());
  const auto star = HeroStarJsonData::star(hero.modelid(), hero.star());
  // A hero without an entry in heroFavors is treated as having level 1.
  const auto level = HeroFavorJsonData::getItemData(tableKey(hero.modelid(), favor ? (*favor)->level() : 1));
  if (!star || !level) return star ? skillText(*star) : level ? skillText(*level) : "";
  // When star and level feed the same skill, one sentence shows their sum; different skills get a
  // line each. The star's property comes last, so its names are the ones shown.
  if (star->F_skill_id == level->F_skill_id)
    return HeroUpgrade::parseSkillDescribe({level->f_property, star->f_property}, star->F_skill_id, -1, "");
  return skillText(*star) + "\n" + skillText(*level);
}
