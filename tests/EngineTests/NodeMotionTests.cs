/*
 * Checks how tweens, paths and keyframe curves change nodes over time. The tween tests take their
 * cases from a table: a name selects a row, whose delegates start the tween and read the changed
 * value, and the engine is stepped by fixed frame times so that the middle and the end can be
 * compared with known numbers. The smooth path tests share one recording of positions, from which
 * they derive the steps between frames. The curve tests evaluate parsed curves directly and run no
 * frames.
 */
namespace Tests.EngineTests;

public sealed class NodeMotionTests : EngineTestBase
{
    /// <summary>
    /// The theory receives names because xUnit cannot serialize delegates. This is a property and
    /// not an initialized field because static initializers run in textual order: a field here
    /// would read TweenCases while it is still null.
    /// </summary>
    public static TheoryData<string> TweenNames => [.. TweenCases.Select(tweenCase => tweenCase.Name)];

    /// <summary>
    /// Each tween with the changed value after half of the time and at the end. The node starts at (10, 20) in its parent, which is (120,
    /// 90) in the world.
    /// </summary>
    private static readonly (string Name, Func<Node, Tween> Start, Func<Node, Vector2> Read, Vector2 Half, Vector2 End)[] TweenCases =
    [
        ("to a position in the world", node => node.Move(new(200, 100), 1), node => node.WorldPosition, new(160, 95), new(200, 100)),
        ("horizontally in the world", node => node.MoveX(200, 1), node => node.WorldPosition, new(160, 90), new(200, 90)),
        ("vertically in the world", node => node.MoveY(100, 1), node => node.WorldPosition, new(120, 95), new(120, 100)),
        ("in its parent", node => node.MoveLocal(new(30, 40), 1), node => node.Position, new(20, 30), new(30, 40)),
        ("horizontally in its parent", node => node.MoveLocalX(30, 1), node => node.Position, new(20, 20), new(30, 20)),
        (
            "relative to its anchor",
            node => node.MoveToAnchoredPosition(new(0, 0), 1),
            node => node.AnchoredPosition,
            new(30, 35),
            new(0, 0)
        ),
        ("horizontally relative to its anchor", node => node.MoveToAnchoredX(0, 1), node => node.AnchoredPosition, new(30, 70), new(0, 70)),
        ("vertically relative to its anchor", node => node.MoveToAnchoredY(0, 1), node => node.AnchoredPosition, new(60, 35), new(60, 0)),
        ("in scale", node => node.ScaleTo(new Vector2(3, 5), 1), node => node.Scale, new(2, 3), new(3, 5)),
        (
            "in width and height",
            node => node.AnimateSizeDelta(new(50, 70), 1),
            node => node.SizeRelativeToAnchors,
            new(40, 50),
            new(50, 70)
        ),
        ("in angle", node => node.RotateTo(720, 1), node => new(node.Rotation), new(360), new(720)),
        ("in jumps", node => node.Jump(new(200, 90), 10, 3, 1), node => node.WorldPosition, new(160, 100), new(200, 90)),
        ("in jumps in its parent", node => node.JumpLocal(new(30, 20), 10, 1, 1), node => node.Position, new(20, 30), new(30, 20)),
        (
            "along a path",
            node => node.FollowPath([new(120, 190), new(220, 190)], 1, smooth: false),
            node => node.WorldPosition,
            new(120, 190),
            new(220, 190)
        ),
        (
            "along a path in its parent",
            node => node.FollowPath([new(30, 20)], 1, local: true),
            node => node.Position,
            new(20, 20),
            new(30, 20)
        ),
        (
            "with a curve",
            node => node.MoveLocalX(30, 1).SetEase(KeyframeCurve.Parse("0:0 1:0.25 2:1")),
            node => node.Position,
            new(15, 20),
            new(30, 20)
        ),
        ("after a delay", node => node.MoveLocalX(30, 0.5f).SetDelay(0.5f), node => node.Position, new(10, 20), new(30, 20)),
        ("twice as fast", node => DoubleTweenSpeed(node.MoveLocalX(30, 1)), node => node.Position, new(30, 20), new(30, 20)),
        ("there and back", node => node.MoveLocalX(30, 0.5f).SetLoops(2, yoyo: true), node => node.Position, new(30, 20), new(10, 20)),
        (
            "with a punch that returns",
            node => node.PunchRotation(30, 0.9f, swingsPerSecond: 1),
            node => new(node.Rotation > 1 ? 1 : 0),
            new(1),
            new(0)
        ),
    ];

    /// <param name="name">A name in <see cref="TweenCases"/>. Each of these tweens ends within one second.</param>
    [Theory]
    [MemberData(nameof(TweenNames))]
    public void ATweenIsHalfWayAfterHalfOfItsTimeAndThenReachesItsTarget(string name)
    {
        // Single throws if two rows have the same name, so names in the table must be unique.
        var (_, startTween, readValue, halfWay, end) = TweenCases.Single(tweenCase => tweenCase.Name == name);
        // The position and scale make local and world values differ: 100 + 2 * 10 = 120 and 50 + 2
        // * 20 = 90. A tween that confuses the two spaces therefore misses its expected value.
        var parent = new Node("Parent")
        {
            Size = new(100),
            Position = new(100, 50),
            Scale = new(2),
        };
        // Both anchors are at the corner of the parent, which is 50 away from its center on each
        // axis. The local position (10, 20) is therefore the anchored position (60, 70), and half
        // of the way to zero is (30, 35).
        var node = new Node("Mover", parent)
        {
            AnchorMin = default,
            AnchorMax = default,
            Size = new(30),
            Position = new(10, 20),
        };
        var tween = startTween(node);
        // The two excluded tweens define their own speed.
        if (name is not ("with a curve" or "with a punch that returns"))
            tween.SetEase(Ease.Linear);
        // One long frame leads to the middle. There, three jumps are at the top of the second one
        // (90 + 10 = 100), and the curve has the value 0.25 (10 + 20 * 0.25 = 15), because its two
        // seconds are fitted to the duration of the tween.
        Engine.RunFrames(1, 0.5f);
        AssertNear(halfWay, readValue(node), 0.1f);
        // Together with the first frame, this makes exactly one second, so a tween that lasts
        // longer would fail here.
        Engine.RunFrames(2, 0.25f);
        AssertNear(end, readValue(node), 0.01f);
    }

    /// <summary>
    /// The nearest recorded position is at most about half a step, or 5.5, away from a point on the
    /// path. The limit of 8 leaves some room, but a path that cuts a corner exceeds it.
    /// </summary>
    [Fact]
    public void ASmoothPathPassesAllItsPoints()
    {
        // The node moves by about 11 in each frame.
        const float MaxDistanceToNearestPosition = 8;
        var positions = FollowSmoothPathAndGetPositions();
        Assert.All(PathPoints, point =>
            Assert.True(positions.Min(position => Vector2.Distance(position, point)) < MaxDistanceToNearestPosition)
        );
    }

    [Fact]
    public void ANodeFollowsASmoothPathAtConstantSpeed()
    {
        // The ratio of the longest to the shortest step does not depend on the length of the path,
        // so the points can be changed without a new limit.
        var stepLengths = GetMovementsPerFrame(FollowSmoothPathAndGetPositions()).ConvertAll(step => step.Length());
        Assert.InRange(stepLengths.Max() / stepLengths.Min(), 1, 1.1f);
    }

    [Fact]
    public void ASmoothPathHasNoCorners()
    {
        // Normalizing removes the speed, so only the change of direction counts. A dot product of
        // 0.95 allows a turn of about 18 degrees between two frames.
        var directions = GetMovementsPerFrame(FollowSmoothPathAndGetPositions()).ConvertAll(Vector2.Normalize);
        // The dot product of two equal directions is 1.
        Assert.All(directions.Zip(directions.Skip(1)), pair => Assert.True(Vector2.Dot(pair.First, pair.Second) > 0.95f));
    }

    private static readonly Vector2[] PathPoints = [new(300, 100), new(600, 0), new(700, 400)];

    private List<Vector2> FollowSmoothPathAndGetPositions()
    {
        // The node has no parent and is not positioned, so the path begins at its default
        // position, which is not one of PathPoints.
        var (node, positions) = (new Node(), new List<Vector2>());
        node.FollowPath(PathPoints, 1, smooth: true).SetEase(Ease.Linear);
        // The position is added after the frame has run, so the list starts with the position at
        // 0.01 seconds. The 101st frame lies past the end of the one-second tween, which ensures
        // that the last point is reached.
        for (var i = 0; i < 101; i++, positions.Add(node.WorldPosition))
            Engine.RunFrames(1, 0.01f);
        return positions;
    }

    /// <summary>
    /// Yields 99 steps between the first 100 positions. The last position is left out because the
    /// node has already arrived: a step of length zero would break the division by the shortest
    /// step and could not be normalized.
    /// </summary>
    private static List<Vector2> GetMovementsPerFrame(List<Vector2> positions) =>
        [.. positions[..99].Zip(positions[1..100], (from, to) => to - from)];

    [Fact]
    public void APressedButtonIsAnimatedWhileTheGameTimeAndOtherAnimationsAreStopped()
    {
        var (button, otherNode) = (new Node(), new Node());
        button.AnimatePressScale(2, 1);
        otherNode.ScaleTo(2, 1);
        // Set after both animations have started, so it has to stop one that already exists. The
        // 1.1 seconds that follow are longer than either animation, so the button must have
        // arrived at 2 while the other node keeps its scale of 1.
        Time.TimeScale = 0;
        Engine.RunFor(1.1f);
        Assert.Equal(2, button.PressScale);
        Assert.Equal(1, otherNode.Scale.X);
    }

    [Fact]
    public void ACurveIsStraightIfItsKeysAreOnAStraightLine()
    {
        var line = KeyframeCurve.Parse("0:0 1:10 2:20 3:30 4:40");
        Assert.Equal(4, line.EndTime);
        // Steps of 0.125 are exact in binary, so no rounding error builds up and the time 3 is
        // included. Only the inner segments are checked, not those at both ends of the curve.
        for (var time = 1f; time <= 3; time += 0.125f)
            Assert.Equal(10 * time, line.Evaluate(time), 0.001f);
    }

    [Fact]
    public void ACurveRisesUntilItsHighestKeyAndNotAfterwards()
    {
        // Each key of the curve is a time and a value.
        var curve = KeyframeCurve.Parse("0:0 1:3 2:10 3:9 4:0");
        const int TimeOfHighestKey = 2,
            TimeOfLastKey = 4,
            StepsPerSecond = 20;
        Assert.Equal(10, curve.Evaluate(TimeOfHighestKey));
        for (var step = 0; step < TimeOfLastKey * StepsPerSecond; step++)
        {
            // Both times are computed from whole steps instead of being summed up, so step 40 is
            // exactly 2, where the curve must stop rising.
            var (time, nextTime) = (step / (float)StepsPerSecond, (step + 1) / (float)StepsPerSecond);
            var isRising = curve.Evaluate(nextTime) > curve.Evaluate(time);
            // The comparison with < binds more tightly than ==, so this means isRising == (time <
            // 2). A curve that overshoots its highest key on either side fails.
            Assert.True(isRising == time < TimeOfHighestKey, $"Is the curve rising at {time}? {isRising}");
        }
    }

    [Fact]
    public void ACurveKeepsItsFirstValueBeforeAndItsLastValueAfterItsKeys()
    {
        const float FirstValue = 5,
            LastValue = 7;
        var curve = KeyframeCurve.Parse($"0:{FirstValue} 1:3 2:10 3:9 4:{LastValue}");
        Assert.Equal(FirstValue, curve.Evaluate(-1));
        Assert.Equal(LastValue, curve.Evaluate(9));
    }

    /// <summary>
    /// Returns the tween because the table needs an expression, and a property cannot be set in a
    /// chain of calls. A tween of one second then ends after half a second.
    /// </summary>
    private static Tween DoubleTweenSpeed(Tween tween)
    {
        tween.PlaybackSpeed = 2;
        return tween;
    }
}
