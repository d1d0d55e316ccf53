/*
 * Starts animation presets and single steps on nodes, advances the engine by simulated time or
 * frames, and compares the resulting position, rotation, scale or duration with computed values.
 * Some tests use presets from the content, while most build their own through CreateLoop, which
 * turns a list of steps into a preset. An animation only moves on while the engine runs, so the
 * values are read after RunFor or RunFrames, whereas the duration can be read from the returned
 * sequence at once.
 */
namespace Tests.EngineTests;

/// <summary>An animation loop is a sequence of steps that is defined in the content.</summary>
public class AnimationLoopTests : UiTestBase
{
    private readonly Node _node;

    public AnimationLoopTests() => _node = new("Mover");

    [Fact]
    public void EveryAnimationLoopInTheContentCanBePlayed()
    {
        foreach (var loop in AnimationPresetLibrary.PresetsByName.Values)
        {
            var picture = new Node("Subject", Canvas).AddComponent<Picture>();
            // The fallback image is null, so each preset must start without one and still yield a
            // positive duration.
            Assert.True(loop.StartAnimation(picture.Node, picture, fallbackImage: null, Vector2.One, Vector2.One).Duration > 0);
        }
        // An exception in an animation would fail the test.
        Engine.RunFor(0.5f);
    }

    [Fact]
    public void ANodeThatPopsInGrowsFromInvisibleToItsNormalSize()
    {
        // The node must be invisible from the first frame on.
        Tween.CallAfter(0, () => AnimationPreset.GetByName("PopIn").StartAnimation(_node));
        // The callback starts the animation inside the engine's frame. The scale must already be 0
        // when that frame ends, or the node would flash at full size.
        Engine.RunFrames();
        Assert.Equal(0, _node.Scale.X);
        Engine.RunFor(1);
        Assert.Equal(1, _node.Scale.X);
    }

    [Fact]
    public void ANodeStaysVisibleUntilItsDelayedAnimationStarts()
    {
        Tween.CallAfter(0, () => AnimationPreset.GetByName("PopIn").StartAnimation(_node).SetDelay(0.2f));
        // The two frames cover the start of the animation but not its delay of 0.2 seconds, so the
        // initial scale of 0 must not be applied yet.
        Engine.RunFrames(2);
        Assert.Equal(1, _node.Scale.X);
    }

    private const int RepetitionCount = 2;
    private const float LoopDelaySeconds = 0.5f,
        DurationOfFirstMove = 0.4f,
        DurationOfSecondMove = 0.1f,
        DistanceOfFirstMove = 5,
        DistanceOfSecondMove = 3,
        NodeScaleAfterLoop = 2;

    /// <summary>The loop plays twice. After a delay, it moves a node up while enlarging it, and then moves the node up again.</summary>
    private static AnimationPreset CreateLoopWithTwoMovesAndGrowth()
    {
        // The scaling takes half as long as the first move and runs alongside it, so it adds
        // nothing to the total. The second move has Join = false and therefore starts after the
        // first. Its delay of 9 seconds is ignored; if it counted, the expected durations would be
        // far exceeded.
        var loop = CreateLoop(
            new DoScale { Scale = new(NodeScaleAfterLoop), Duration = DurationOfFirstMove / 2 },
            new DoLocalMoveY { End = DistanceOfFirstMove, Duration = DurationOfFirstMove },
            new DoLocalMoveY
            {
                End = DistanceOfSecondMove,
                Duration = DurationOfSecondMove,
                Delay = 9,
                IgnoreDelay = true,
                Join = false,
            }
        );
        // RetryCount is the total number of plays, not the number of extra ones: with 2, the loop
        // lasts 2 * (0.5 + 0.4 + 0.1) = 2 seconds.
        return loop with { Delay = LoopDelaySeconds, RetryCount = RepetitionCount };
    }

    [Fact]
    public void EachRepetitionOfALoopBeginsWithTheDelayAndAtTheOriginalPosition()
    {
        var loop = CreateLoopWithTwoMovesAndGrowth();
        const float StartY = 1;
        _node.Position = new(0, StartY);
        var sequence = loop.StartAnimation(_node);
        // The node grows during its first move.
        Assert.Equal(RepetitionCount * (LoopDelaySeconds + DurationOfFirstMove + DurationOfSecondMove), sequence.TotalDuration, 0.001f);
        // At 0.45 seconds the first delay of 0.5 seconds is still running, so the node has not
        // moved.
        Engine.RunFor(LoopDelaySeconds - 0.05f);
        Assert.Equal(StartY, _node.Position.Y);
        const float SecondsUntilLoopHasEnded = 2;
        // This reaches 2.45 seconds, past the total of 2. The node ends at 1 + 5 + 3 = 9; if the
        // second repetition continued from the end of the first, it would be at 17.
        Engine.RunFor(SecondsUntilLoopHasEnded);
        // The second repetition begins where the first one began.
        Assert.Equal(StartY + DistanceOfFirstMove + DistanceOfSecondMove, _node.Position.Y);
        Assert.Equal(NodeScaleAfterLoop, _node.Scale.X);
    }

    [Fact]
    public void ALoopThatIgnoresItsDelayIsShorterByTheDelayOfEachRepetition()
    {
        // Dropping the delay of 0.5 seconds from both repetitions leaves 2 * (0.4 + 0.1) = 1
        // second.
        var loop = CreateLoopWithTwoMovesAndGrowth() with { IgnoreDelay = true };
        var sequence = loop.StartAnimation(_node);
        Assert.Equal(RepetitionCount * (DurationOfFirstMove + DurationOfSecondMove), sequence.TotalDuration, 0.001f);
    }

    /// <summary>The strength decreases evenly over ten seconds. At 9.3 seconds, only 7 percent are left.</summary>
    [Fact]
    public void AShakeThatFadesOutIsWeakInItsLastSecond() =>
        Assert.InRange(GetShakeStrengthInLastSecond(fadeOut: true), 0, 0.08f * ShakeStrength);

    /// <summary>The strength is measured once per frame, so the highest value can be missed.</summary>
    [Fact]
    public void AShakeThatDoesNotFadeOutKeepsItsStrength() =>
        Assert.InRange(GetShakeStrengthInLastSecond(fadeOut: false), 0.9f * ShakeStrength, ShakeStrength);

    /// <summary>
    /// The largest deviation of the scale from 1. With fading, 7 percent of it is 0.035, just below
    /// the accepted limit of 0.04.
    /// </summary>
    private const float ShakeStrength = 0.5f;

    /// <summary>Returns the largest change of the scale in the last second.</summary>
    private float GetShakeStrengthInLastSecond(bool fadeOut)
    {
        CreateLoop(
                new DoShakeScale
                {
                    Strength = new(ShakeStrength),
                    Duration = 10,
                    FadeOut = fadeOut,
                }
            )
            .StartAnimation(_node);
        // Skips to 9.3 of the 10 seconds, so that the frames measured next lie in the tail of the
        // shake.
        Engine.RunFor(9.3f);
        var amplitude = 0f;
        for (var frame = 0; frame < 30; frame++)
        {
            Engine.RunFrames(1);
            // The shake swings to both sides of the resting scale of 1, so the absolute deviation
            // counts.
            amplitude = MathF.Max(amplitude, MathF.Abs(_node.Scale.X - 1));
        }
        return amplitude;
    }

    /// <summary>
    /// Each case lists a step and the local position, rotation and size the node must end with.
    /// Properties a step does not animate must keep their starting values, and a punch must return
    /// to them.
    /// </summary>
    [Fact]
    public void EachKindOfStepEndsAtItsPositionRotationAndSize()
    {
        // The node starts at (1, 0) with a rotation of 30°. Its parent is at (10, 0) and rotated by 90°. Steps without their own target use
        // (4, 5).
        (AnimationStep Step, Vector2 Position, float Rotation, Vector2 Size)[] cases =
        [
            (new DoMove(), new(5, 6), 30, new(10, 20)),
            (new DoMoveXTarget(), new(1, 6), 30, new(10, 20)),
            (new DoMoveYTarget(), new(5, 0), 30, new(10, 20)),
            (new DoMoveOffset { Offset = new(2, 3) }, new(4, -2), 30, new(10, 20)),
            (new DoMoveXOffset { Offset = 2 }, new(1, -2), 30, new(10, 20)),
            (new DoMoveYOffset { Offset = 3 }, new(4, 0), 30, new(10, 20)),
            (new DoLocalMove(), new(4, 5), 30, new(10, 20)),
            (new DoLocalMoveX { End = 2 }, new(3, 0), 30, new(10, 20)),
            (new DoLocalMoveY { End = 2 }, new(1, 2), 30, new(10, 20)),
            (new DoJump { JumpPower = 3, NumberOfJumps = 2 }, new(5, 6), 30, new(10, 20)),
            (new DoLocalJump { JumpPower = 3 }, new(4, 5), 30, new(10, 20)),
            (new DoAnchorPos { TargetPosition = new(2, 3) }, new(2, 3), 30, new(10, 20)),
            (new DoAnchorPosOffset { Offset = new(2, 3) }, new(3, 3), 30, new(10, 20)),
            (new DoAnchorPosX { End = 7 }, new(7, 0), 30, new(10, 20)),
            (new DoAnchorPosXOffset { Offset = 7 }, new(8, 0), 30, new(10, 20)),
            (new DoAnchorPosY { End = 7 }, new(1, 7), 30, new(10, 20)),
            (new DoAnchorPosYOffset { Offset = -7 }, new(1, -7), 30, new(10, 20)),
            (new DoSizeDelta { SizeDelta = new(30, 40) }, new(1, 0), 30, new(30, 40)),
            (new DoRotate { EndValue = 400 }, new(1, 0), 40, new(10, 20)),
            (new DoRotate { EndValue = 400, Mode = RotateMode.FastBeyond360 }, new(1, 0), 400, new(10, 20)),
            (new DoRotate { EndValue = 400, Mode = RotateMode.LocalAxisAdd }, new(1, 0), 430, new(10, 20)),
            (new DoRotateQuaternion { EndValue = 100 }, new(1, 0), 10, new(10, 20)),
            (new DoLocalRotateQuaternion { EndValue = 100 }, new(1, 0), 100, new(10, 20)),
            (new DoPunchRotation { Punch = 50 }, new(1, 0), 30, new(10, 20)),
            (new DoDelay(), new(1, 0), 30, new(10, 20)),
        ];
        // The rotated parent separates world from local coordinates: local (x, y) lies at world
        // (10 - y, x). The node thus starts at world (10, 1), and the world target (4, 5) is local
        // (5, 6). An offset of (2, 3) leads to world (12, 4), which is local (4, -2). Likewise, a
        // world rotation of 100° is a local one of 10°.
        var parent = new Node("Parent") { Position = new(10, 0), Rotation = 90 };
        foreach (var (step, position, rotation, size) in cases)
        {
            // A new node for each case keeps the result of one step from becoming the start of the
            // next.
            var node = new Node("Mover", parent)
            {
                Position = new(1, 0),
                Rotation = 30,
                Size = new(10, 20),
            };
            // The shared duration is set here, which keeps the table free of it. The point (4, 5)
            // serves only steps that have no target of their own.
            CreateLoop(step with { Duration = 0.5f })
                .StartAnimation(node, fadeComponent: null, fallbackImage: null, new(4, 5), pointWhoseDistanceSetsDuration: default);
            // Runs slightly longer than the step's 0.5 seconds, so that it has reached its end.
            Engine.RunFor(0.6f);
            // The three deviations are added up, so one limit covers them all. Rotations are
            // compared without wrapping, which is why 40°, 400° and 430° count as different
            // results for the rotation modes.
            Assert.True(
                Vector2.Distance(position, node.Position) + MathF.Abs(rotation - node.Rotation) + Vector2.Distance(size, node.Size) < 0.01f,
                $"{step.GetType().Name} ended at {node.Position}, {node.Rotation}°, {node.Size}"
            );
        }
    }

    /// <summary>
    /// All jumps share the duration of 0.5 seconds. A single jump peaks at 0.25 seconds; with two,
    /// each takes 0.25 seconds, so the first peaks at 0.125 and the node is back on the ground at
    /// 0.25.
    /// </summary>
    [Theory]
    [InlineData("the middle of a single jump", 1, 0.25f, JumpHeight)]
    [InlineData("the end of a single jump", 1, 0.5f, 0)]
    [InlineData("between two jumps", 2, 0.25f, 0)]
    [InlineData("the middle of the first of two jumps", 2, 0.125f, JumpHeight)]
    public void AJumpReachesItsHeightOncePerConfiguredJump(string moment, int jumps, float seconds, float expectedHeight)
    {
        // The target has the same height as the start, so Y shows the jump alone. Linear easing
        // keeps the middle of the time at the middle of the path.
        CreateLoop(
                new DoJump
                {
                    Duration = 0.5f,
                    JumpPower = JumpHeight,
                    NumberOfJumps = jumps,
                    Ease = Ease.Linear,
                }
            )
            .StartAnimation(_node, new Vector2(8, 0));
        Engine.RunFor(seconds);
        // The tolerance is a tenth of the jump height, because a frame need not fall exactly on
        // the peak or the landing.
        Assert.True(MathF.Abs(expectedHeight - _node.Position.Y) <= 0.3f, $"{moment}: {_node.Position.Y}");
    }

    private const float JumpHeight = 3;

    [Fact]
    public void OnlySomeStepKindsCanTakeLongerForALongerDistance()
    {
        // The configured duration is the time for the distance from (0, 0) to the lower edge of the screen. The node is twice as far away.
        float distanceForConfiguredDuration = -Camera.CurrentVisibleArea.Min.Y;
        const int DistanceFactor = 2;
        // The target is left at (0, 0), so the distance is exactly twice the one the configured
        // duration stands for.
        _node.WorldPosition = new(DistanceFactor * distanceForConfiguredDuration, 0);
        const float Duration = 1,
            Delay = 0.5f;

        // The delay is stretched together with the duration: 2 * (1 + 0.5) = 3 seconds.
        Assert.Equal(DistanceFactor * (Duration + Delay), GetDurationOf(new DoMoveXTarget()), 0.001f);
        Assert.Equal(DistanceFactor * (Duration + Delay), GetDurationOf(new DoJump()), 0.001f);
        // These kinds ignore IsDurationDynamic and keep 1 + 0.5 = 1.5 seconds despite the
        // distance.
        Assert.All(new AnimationStep[] { new DoMove(), new DoScale(), new DoMoveOffset(), new DoProjectileMotion() }, step =>
            Assert.Equal(Duration + Delay, GetDurationOf(step), 0.001f)
        );

        float GetDurationOf(AnimationStep step)
        {
            var dynamicStep = step with { Duration = Duration, Delay = Delay, IsDurationDynamic = true };
            return CreateLoop(dynamicStep).StartAnimation(_node).Duration;
        }
    }

    /// <summary>
    /// In a loop, the step turns by 2 * 360 = 720 degrees; started alone, it turns by 360.
    /// FastBeyond360 matters here, since full turns would otherwise not show in the final angle.
    /// </summary>
    [Fact]
    public void TheAngleOfARotationIsMultipliedByItsPeriodOnlyInALoop()
    {
        const int FullTurn = 360,
            Period = 2;
        var rotation = new DoRotate
        {
            EndValue = FullTurn,
            Period = Period,
            Mode = RotateMode.FastBeyond360,
            Duration = 0.1f,
        };
        var (nodeInLoop, nodeWithSingleStep) = (_node, new Node("Single"));
        CreateLoop(rotation).StartAnimation(nodeInLoop);
        rotation.StartWithoutOtherSteps(nodeWithSingleStep);
        // Both rotations take 0.1 seconds, so they have ended by now.
        Engine.RunFor(0.3f);
        Assert.Equal(Period * FullTurn, nodeInLoop.Rotation);
        Assert.Equal(FullTurn, nodeWithSingleStep.Rotation);
    }

    /// <summary>
    /// The amounts 5 and -0.1 differ widely but bend the path equally far, by 2 units, so only the
    /// sign matters. Zero gives a straight path.
    /// </summary>
    [Theory]
    [InlineData("above the straight line", 5, 2)]
    [InlineData("below the straight line", -0.1f, -2)]
    [InlineData("on the straight line", 0, 0)]
    public void TheSignOfTheArcDirectionSelectsTheSideOfAProjectilePath(string side, float arcDirection, float expectedY)
    {
        var motion = new DoProjectileMotion
        {
            EndPosition = new(10, 0),
            ArcDirection = arcDirection,
            PathResolution = 3,
        };
        // With a resolution of 3, the point at index 1 is halfway along the path, at X = 5.
        var middleOfPath = motion.GetPathPoints()[1];
        Assert.True(new Vector2(5, expectedY) == middleOfPath, $"{middleOfPath} is not {side}");
    }

    /// <summary><see cref="RunningAnimations.StopAllAnimations"/> is documented to end at the first null in its list.</summary>
    [Fact]
    public void StopAllAnimationsEndsAtTheFirstNullInItsList()
    {
        var controller = _node.AddComponent<RunningAnimations>();
        // Every call animates a new node, so the two sequences do not share a target.
        TweenSequence Start() => controller.StartAnimation(AnimationPreset.GetByName("Pulse"), new Node("Other"))!;
        var first = Start();
        // The null sits between the two sequences. Stopping must reach the first one and leave the
        // second one running.
        controller.AddSequence((TweenSequence?)null);
        var afterNull = Start();
        controller.StopAllAnimations();
        Assert.True(first.IsKilled);
        Assert.False(afterNull.IsKilled);
    }

    /// <summary>
    /// The missing step follows a valid one, so a single null is enough to reject the whole loop,
    /// without an exception.
    /// </summary>
    [Fact]
    public void StartingALoopWithAMissingStepReturnsNull() =>
        Assert.Null(_node.AddComponent<RunningAnimations>().StartAnimation(CreateLoop(new DoScale(), null!), _node));

    /// <summary>
    /// Builds a preset that plays the steps in the order of the arguments. The index serves as the
    /// key, "0", "1" and so on, which keeps keys unique even for equal steps. A null step is stored
    /// as it is, which the test above relies on.
    /// </summary>
    private static AnimationPreset CreateLoop(params AnimationStep[] steps) =>
        new()
        {
            AnimationItems = new OrderedDictionary<string, AnimationStep>(
                steps.Select((step, index) => KeyValuePair.Create($"{index}", step))
            ),
        };
}
