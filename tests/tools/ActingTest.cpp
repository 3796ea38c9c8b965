#include <gtest/gtest.h>

#include "engine/content/FileSet.h"
#include "json/Parser.h"
#include "tools/pack/Moves.h"

namespace {

Json::Value ReadContent(const std::string& file) {
  return Json::Parser::Parse(ReadFile("content/" + file).value());
}

// One act of one figure, frame by frame.
struct Performance {
  const Figure& figure;
  Timing timing;
  std::vector<BonePlaces> frames;

  Vec3 At(size_t frame, Bone bone, Vec3 fromIt = Vec3(0)) const {
    return Carried(figure.skeleton, frames[frame], bone, figure.skeleton.At(bone) + fromIt);
  }
  Vec3 At(size_t frame, const Tip& tip) const {
    return Carried(figure.skeleton, frames[frame], tip.hand, tip.place);
  }
};

float DistanceFromLine(Vec3 point, Vec3 from, Vec3 to) {
  return Distance(point, Lerp(from, to, Dot(point - from, to - from) / Dot(to - from, to - from)));
}

// If a foot is on the ground in two frames, its tip, its heel or the point below its ankle has not moved.
void ExpectNoSliding(const Performance& played, size_t frame, Bone foot) {
  const float sole = played.figure.body.FootLength(), ankle = played.figure.skeleton.At(foot).y;
  float slid = INFINITY;
  bool wasDown = false, isDown = false;
  for (const float along : {-0.25f, 0.0f, 0.75f}) {
    const Vec3 point(0, -ankle, along * sole);
    const Vec3 before = played.At(frame - 1, foot, point), now = played.At(frame, foot, point);
    wasDown |= before.y < 0.005f;
    isDown |= now.y < 0.005f;
    slid = std::min(slid, Distance(before, now));
    EXPECT_GT(now.y, -0.03f) << "a foot is in the ground at frame " << frame;
  }
  EXPECT_FALSE(wasDown && isDown && slid > 0.015f) << "a foot slides " << slid << " at frame " << frame;
}

// Forearms and weapons must stay away from the spine and the middle of the head.
void ExpectNothingInTheBody(const Performance& played, size_t frame, const Tip& tip) {
  const Body& body = played.figure.body;
  const Vec3 elbow = played.At(frame, Skeleton::ParentOf(tip.hand));
  const Vec3 palm = played.At(frame, tip.hand, body.Palm()), end = played.At(frame, tip);
  const Vec3 hips = played.At(frame, Bone::Hips),
             chest = played.At(frame, Bone::Chest, {0, 0.08f * body.height, 0});
  const Vec3 head = played.At(frame, Bone::Head, {0, body.HeadHeight() / 2, 0});
  float nearest = INFINITY;
  for (float along = 0; along <= 1; along += 0.125f) {
    for (const Vec3& point : {Lerp(elbow, played.At(frame, tip.hand), along), Lerp(palm, end, along)}) {
      nearest = std::min({nearest, DistanceFromLine(point, hips, chest) - 0.055f * body.height * body.girth,
                          Distance(point, head) - 0.32f * body.HeadHeight()});
    }
  }
  EXPECT_GT(nearest, 0) << "an arm or a weapon is in the body at frame " << frame;
  EXPECT_GT(end.y, -0.06f) << "a weapon is in the ground at frame " << frame;
}

void ExpectASoundPerformance(const Performance& played) {
  for (size_t frame = 1; frame < played.frames.size(); ++frame) {
    for (const Bone foot : {Bone::LeftFoot, Bone::RightFoot}) ExpectNoSliding(played, frame, foot);
    for (const Tip& tip : {played.figure.weapon, played.figure.offhand})
      ExpectNothingInTheBody(played, frame, tip);
  }
}

void ExpectABlow(const Performance& played) {
  ASSERT_FALSE(played.timing.blows.empty());
  EXPECT_GE(played.timing.swing, 3) << "nothing announces it";
  EXPECT_LT(played.timing.swing, played.timing.blows.front());
  EXPECT_GE(played.timing.frames - played.timing.blows.back(), 12) << "it is not held";
  const size_t last = played.frames.size() - 1;
  EXPECT_LT(Distance(played.At(0, played.figure.weapon), played.At(last, played.figure.weapon)), 0.08f);
}

// How far the eyelids are closed, from 0 to 1.
float Closed(const Performance& played, size_t frame) {
  const Skeleton& skeleton = played.figure.skeleton;
  const Vec3 open = skeleton.At(Bone::Lids) - skeleton.At(Bone::Head);
  return Distance(played.At(frame, Bone::Lids), played.At(frame, Bone::Head, open)) / played.figure.lids;
}

void ExpectLivingEyes(const Performance& played, const std::string& act) {
  const Skeleton& skeleton = played.figure.skeleton;
  const Vec3 ahead = skeleton.At(Bone::Eyes) - skeleton.At(Bone::Head);
  float least = INFINITY, most = 0, gaze = 0;
  for (size_t frame = 0; frame < played.frames.size(); ++frame) {
    least = std::min(least, Closed(played, frame));
    most = std::max(most, Closed(played, frame));
    gaze = std::max(gaze, Distance(played.At(frame, Bone::Eyes), played.At(frame, Bone::Head, ahead)));
  }
  EXPECT_LT(least, 0.01f);
  EXPECT_LT(gaze, 0.03f * played.figure.body.HeadHeight()) << "they leave the face";
  if (act == "Idle") {
    EXPECT_GT(most, 0.9f) << "they never close";
    EXPECT_GT(gaze, 0.01f * played.figure.body.HeadHeight()) << "they stare";
  }
  if (act == "Death") {
    EXPECT_GT(Closed(played, played.frames.size() - 1), 0.9f);
  }
}

TEST(ActingTest, EverybodyPlaysEveryActWithoutSlidingOrReachingThroughTheBody) {
  std::map<std::string, bool> acts;  // the value says whether it is a move
  const Json::Value controller = ReadContent("resources/Figures/Hero.animator.json");
  for (const auto [state, entry] : controller["states"].Members())
    acts[entry["clip"].Text()] |= state.starts_with("Move");

  for (const std::string& file : Folder("content/figures").Names()) {
    const Json::Value description = ReadContent("figures/" + file);
    const Figure figure = CarveFigure(description);
    const Repertoire repertoire = RepertoireOf(description, ReadContent);
    for (const auto& [name, isMove] : acts) {
      SCOPED_TRACE(file + " " + name);
      const Act act = repertoire.Read(name);
      const Clip clip = Record(figure, act);
      Performance played{figure, TimingOf(figure, act, clip)};
      for (int32_t frame = 0; frame <= act.Frames(); ++frame)
        played.frames.push_back(PlaceBones(figure.skeleton, clip, frame));
      ExpectASoundPerformance(played);
      if (isMove) ExpectABlow(played);
      if (figure.lids > 0) ExpectLivingEyes(played, name);
      EXPECT_EQ(clip.events.size(), played.timing.blows.size());
    }
  }
}

TEST(ActingTest, TheNearestPoseHoldsAndAMistakeNamesItsLine) {
  const auto read = [](const std::string& lines) {
    const Json::Value all = Json::Parser::Parse(
        R"({"poses": {"stance": "hips 0 -3 0 hold", "hold": "right 1 1 1", "odd": "odd"}})");
    const Json::Value own =
        Json::Parser::Parse(R"({"poses": {"hold": "right 0 0 50"}, "acts": {"Try": [)" + lines + "]}}");
    return Repertoire({own, all}).Read("Try");
  };
  const Act act = read(R"("4> +hips 0 -10 0", "8! right 50 0 0", "12 again")");
  EXPECT_TRUE(act.loops);
  EXPECT_EQ(act.At(8)[Channel::Hips], Vec3(0, -13, 0));
  EXPECT_NEAR(Length(act.At(6)[Channel::Right]), 50, 0.01f) << "a hand goes in an arc";
  EXPECT_EQ(act.At(12)[Channel::Right], Vec3(0, 0, 50));

  for (const std::string line : {"3 nowhere", "3 hips 1 2", "2 stand", "soon stand", "3 odd"}) {
    try {
      read("\"2 stand\", \"" + line + "\"");
      ADD_FAILURE() << line;
    } catch (const std::runtime_error& problem) {
      EXPECT_NE(std::string(problem.what()).find(line), std::string::npos) << problem.what();
    }
  }
}

}  // namespace
