#include "engine/content/Bundle.h"
#include "engine/objects/DescribedAsset.h"
#include "game/combat/view/choreography/ChoreographyTimeline.h"
#include "game/combat/view/choreography/CommonChoreographies.h"
#include "json/Parser.h"
#include "tools/check/ContentReading.h"

// Every move that can be chosen must have a timeline, and all its effects, reactions and cameras must exist.
namespace {

Folder Timelines(const ContentReading& content) {
  return Folder(content.Package() + "/Choreography");
}

// "ashka_quick_step" of "ashka/ashka_quick_step.timeline.json"
std::string IdOf(const std::string& file) {
  const size_t begin = file.find('/') + 1;
  return file.substr(begin, file.find('.') - begin);
}

NameList::List AllTimelines(const ContentReading& content) {
  NameList::List ids{CommonChoreographies::ApplyDamage};
  for (const std::string& file : Timelines(content).Names()) {
    if (file.ends_with(ChoreographyTimeline::Extension)) ids.push_back(IdOf(file));
  }
  return ids;
}

void CheckTimelines(ContentReading& content) {
  Resources::SetPackage(content.Package());
  std::vector<std::unique_ptr<Bundle>> bundles;
  const std::string delivered = content.Package() + "/Delivery/Assets/VersionedBundles/";
  for (const std::string& file : Folder(delivered).Names()) bundles.push_back(Bundle::Open(delivered + file));

  const Folder timelines = Timelines(content);
  for (const std::string& file : timelines.Names()) {
    if (!file.ends_with(ChoreographyTimeline::Extension)) continue;
    const std::string owner = file.substr(0, file.find('/'));
    content.Blame(owner == "common" ? "content/data/rules/staging.json"
                                    : "content/data/people/" + owner + ".json");
    const auto timeline = DescribedAsset::Read<ChoreographyTimeline>(
        Json::Parser::Parse(*timelines.Read(file)), IdOf(file), &content);
    content.Expect(owner == "common" || timeline->ValidateApplyDamageAfterHitReact(),
                   IdOf(file) + ": its targets react to a blow that never lands");
  }
}

const Check check([](ContentReading& content) {
  content.Blame("content/data/rules/staging.json");
  for (const char* id : CommonChoreographies::All) content.Names("staging", id);
  CheckTimelines(content);
});
const NameList stagings("staging", &AllTimelines);

}  // namespace
