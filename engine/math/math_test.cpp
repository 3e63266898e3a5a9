/*
 * Pins down the conventions of the maths types: turning directions, the order of Euler angles,
 * rounding, depth range and hex colours. Vectors and rotations are compared through their own
 * tolerant operators, so small rounding errors pass. Some cases feed in vectors and quaternions of
 * no length, which must give a defined result instead of NaN.
 */
#include <gtest/gtest.h>

#include "engine/math/color.h"
#include "engine/math/shapes.h"

namespace engine {
namespace {

TEST(Math, PositiveYawTurnsForwardTowardsRight) {
    EXPECT_EQ(Quaternion::Euler(0, 90, 0) * Vector3::Forward(), Vector3::Right());
    EXPECT_EQ(Quaternion::Euler(90, 0, 0) * Vector3::Forward(), Vector3::Down());
    EXPECT_EQ(Quaternion::Euler(0, 0, 90) * Vector3::Right(), Vector3::Up());
}

TEST(Math, EulerAnglesApplyRollThenPitchThenYawAndReadBackPositive) {
    // The rightmost factor acts first: roll 50, then pitch -20, then yaw 30.
    const Quaternion steps = Quaternion::AngleAxis(30, Vector3::Up()) *
                             Quaternion::AngleAxis(-20, Vector3::Right()) *
                             Quaternion::AngleAxis(50, Vector3::Forward());
    EXPECT_EQ(Quaternion::Euler(-20, 30, 50), steps);
    // Only angles that read back unchanged can stand here: pitch within 90 degrees of level, and
    // no roll at 90 or 270, where EulerAngles() tells roll as yaw.
    for (const Vector3 angles :
         {Vector3{340, 30, 50}, {10, 200, 300}, {90, 40, 0}, {270, 40, 0}, {0, 0, 0}}) {
        const Vector3 read = Quaternion::Euler(angles).EulerAngles();
        EXPECT_LT(Vector3::Distance(read, angles), 0.01f) << read.x << " " << read.y << " " << read.z;
    }
}

TEST(Math, TinyLengthsAndEmptyRotationsAreHarmless) {
    EXPECT_EQ((Vector3{1e-6f, 0, 0}.Normalized().Length()), 0.0f);
    EXPECT_EQ((Quaternion{0, 0, 0, 0}.Inverse()), Quaternion::Identity());
    // A quaternion of zeros counts as no rotation, so the point only moves by the position.
    const Matrix4 pose = Matrix4::Pose({1, 2, 3}, {0, 0, 0, 0}, {1, 1, 1});
    EXPECT_EQ(pose.Point({1, 1, 1}), (Vector3{2, 3, 4}));
    EXPECT_EQ(Quaternion::LookRotation({}), Quaternion::Identity());
}

TEST(Math, LookRotationCarriesForwardAndUp) {
    const Vector3 forward = Vector3{1, 0.5f, -2}.Normalized();
    const Quaternion look = Quaternion::LookRotation(forward);
    EXPECT_EQ(look * Vector3::Forward(), forward);
    EXPECT_GT((look * Vector3::Up()).y, 0.0f);
    EXPECT_NEAR((look * Vector3::Right()).y, 0.0f, 1e-6f);
    EXPECT_EQ(Quaternion::LookRotation(Vector3::Down()) * Vector3::Forward(), Vector3::Down());
}

TEST(Math, InverseUndoesAPoseAndNormalsStayOutwardWhenMirrored) {
    // One negative scale mirrors the pose: the determinant is -2 * 1 * 3 = -6.
    const Matrix4 pose = Matrix4::Pose({3, -1, 2}, Quaternion::Euler(10, 70, 5), {-2, 1, 3});
    EXPECT_EQ(pose.Inverse().Point(pose.Point({0.3f, 0.7f, -4})), (Vector3{0.3f, 0.7f, -4}));
    EXPECT_LT(pose.Determinant(), 0.0f);
    // The face x = 1 of a box keeps pointing away from the box's middle.
    const Vector3 outward = pose.Point({1, 0, 0}) - pose.Point({0, 0, 0});
    EXPECT_GT(Vector3::Dot(pose.Normal({1, 0, 0}), outward), 0.0f);
    EXPECT_EQ(Matrix4::Pose({}, {}, {1e-3f, 1e-3f, 1e-3f}).Normal(Vector3::Up()), Vector3::Up());
}

TEST(Math, RoundingAndToleranceFollowTheRules) {
    EXPECT_EQ(RoundToInt(0.5f), 0);
    EXPECT_EQ(RoundToInt(1.5f), 2);
    EXPECT_EQ(RoundToInt(-2.5f), -2);
    EXPECT_TRUE(Approximately(1.0f, 1.0000005f));
    // The tolerance shrinks with the values: it is about 1e-6 near 1, but only 1e-16 here.
    EXPECT_FALSE(Approximately(0.0f, 1e-10f));
    // -90 / 360 rounds down to -1, so one full length is added.
    EXPECT_FLOAT_EQ(Repeat(-90, 360), 270);
    EXPECT_FLOAT_EQ(DeltaAngle(350, 10), 20);
}

TEST(Math, ProjectionPutsNearAndFarAtTheEnds) {
    const Matrix4 view = Matrix4::Perspective(60, 2, 0.5f, 100);
    EXPECT_NEAR(view.Project({0, 0, 0.5f}).z, -1, 1e-4f);
    EXPECT_NEAR(view.Project({0, 0, 100}).z, 1, 1e-4f);
    EXPECT_GT(view.Project({1, 1, 5}).x, 0);
    EXPECT_GT(view.Project({1, 1, 5}).y, 0);
}

TEST(Math, ColoursReadAndWriteHex) {
    EXPECT_EQ(Color::FromHex("#1463E6")->ToHex(), "1463E6");
    EXPECT_EQ(Color::FromHex("0D152080")->a, 128 / 255.0f);
    // Four of these fail by their length; "#GGGGGG" has the right length but no hex digits.
    for (const char* wrong : {"", "#12", "#GGGGGG", "#12345", "#1234567"})
        EXPECT_FALSE(Color::FromHex(wrong));
}

}  // namespace
}  // namespace engine
