/*
 * Plays tweens in frames of known length and compares where the node is with places worked out by
 * hand. ANodeMovesToItsTarget goes through the Motions table, in which each row starts a tween and
 * says what to read at half time and at the end. The other tests look at the evenness of smooth
 * paths, at real time while the game is stopped, and at the curves that can serve as an ease.
 */
namespace Tests.EngineTests;

/// <summary>Every way in which a node can move: half of the way at half of the time, and there at its end.</summary>
public sealed class MotionTests : EngineTest
{
    /// <summary>
    /// The numbers follow from the set-up in ANodeMovesToItsTarget. The mover's local (10, 20) is
    /// (100 + 2 * 10, 50 + 2 * 20) = (120, 90) in the world, and (60, 70) from its anchor, the
    /// parent's corner at (-50, -50). Of three jumps the middle one is at its peak at half time, at
    /// 90 + 10 = 100. The curve gives 0.25 in the middle of its keys, so 10 + 20 * 0.25 = 15. The
    /// punch is read as 1 while turned and 0 at rest, as its exact angle does not matter.
    /// </summary>
    private static readonly (string Name, Func<Node, Tween> Start, Func<Node, Vector2> Read, Vector2 Half, Vector2 End)[] Motions =
    [
        ("to a place in the world", node => node.Move(new(200, 100), 1), node => node.WorldPosition, new(160, 95), new(200, 100)),
        ("across the world", node => node.MoveX(200, 1), node => node.WorldPosition, new(160, 90), new(200, 90)),
        ("up the world", node => node.MoveY(100, 1), node => node.WorldPosition, new(120, 95), new(120, 100)),
        ("in its parent", node => node.MoveLocal(new(30, 40), 1), node => node.Position, new(20, 30), new(30, 40)),
        ("across its parent", node => node.MoveLocalX(30, 1), node => node.Position, new(20, 20), new(30, 20)),
        ("from its anchor", node => node.MoveAnchored(new(0, 0), 1), node => node.AnchoredPosition, new(30, 35), new(0, 0)),
        ("across from its anchor", node => node.MoveAnchoredX(0, 1), node => node.AnchoredPosition, new(30, 70), new(0, 70)),
        ("up from its anchor", node => node.MoveAnchoredY(0, 1), node => node.AnchoredPosition, new(60, 35), new(60, 0)),
        ("in size", node => node.ScaleTo(new Vector2(3, 5), 1), node => node.Scale, new(2, 3), new(3, 5)),
        ("in width and height", node => node.AnimateSizeDelta(new(50, 70), 1), node => node.SizeDelta, new(40, 50), new(50, 70)),
        ("in angle", node => node.Rotate(720, 1), node => new(node.Rotation), new(360), new(720)),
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
            "in a curve",
            node => node.MoveLocalX(30, 1).SetEase(Curve.Parse("0:0 1:0.25 2:1")),
            node => node.Position,
            new(15, 20),
            new(30, 20)
        ),
        ("after a while", node => node.MoveLocalX(30, 0.5f).SetDelay(0.5f), node => node.Position, new(10, 20), new(30, 20)),
        ("twice as fast", node => Fast(node.MoveLocalX(30, 1)), node => node.Position, new(30, 20), new(30, 20)),
        ("there and back", node => node.MoveLocalX(30, 0.5f).SetLoops(2, yoyo: true), node => node.Position, new(30, 20), new(10, 20)),
        (
            "out and home by a punch",
            node => node.PunchRotation(30, 0.9f, vibrato: 1),
            node => new(node.Rotation > 1 ? 1 : 0),
            new(1),
            new(0)
        ),
    ];

    [Fact]
    public void ANodeMovesToItsTarget()
    {
        foreach (var (name, start, read, half, end) in Motions)
        {
            var parent = new Node("Parent")
            {
                Size = new(100),
                Position = new(100, 50),
                Scale = new(2),
            };
            var node = new Node("Mover", parent)
            {
                AnchorMin = default,
                AnchorMax = default,
                Size = new(30),
                Position = new(10, 20),
            };
            var tween = start(node);
            // Half of the way at half time holds only without easing. The shorter motions are not
            // read halfway through a plain move and keep their ease, and the curve is an ease
            // itself, which this would replace.
            if (tween.Duration >= 1 && name != "in a curve")
                tween.SetEase(Ease.Linear);
            Bench.RunFrames(1, 0.5f);
            Assert.True(Vector2.Distance(half, read(node)) < 0.1f, $"{name}: {read(node)} at half time, not {half}");
            // 0.5 + 2 * 0.25 makes one second, by which the delayed and the looped motion are over
            // too.
            Bench.RunFrames(2, 0.25f);
            Assert.True(Vector2.Distance(end, read(node)) < 0.01f, $"{name}: {read(node)} at the end, not {end}");
            // Takes the mover along, so that nothing moves on into the next row.
            parent.Destroy();
        }
    }

    [Fact]
    public void ASmoothPathPassesItsPointsEvenlyAndWithoutACorner()
    {
        Vector2[] points = [new(300, 100), new(600, 0), new(700, 400)];
        var (node, places) = (new Node(), new List<Vector2>());
        node.FollowPath(points, 1, smooth: true).SetEase(Ease.Linear);
        for (var i = 0; i < 101; i++, places.Add(node.WorldPosition))
            Bench.RunFrames(1, 0.01f);
        // The straight legs alone add up to about 1045, so one of 100 frames covers more than 10,
        // and a point may lie over 5 from the nearest place.
        Assert.All(points, point => Assert.True(places.Min(place => Vector2.Distance(place, point)) < 8));
        // Leaves out the last step, taken after the end: the node stands still there, and a length
        // of 0 would spoil the ratio.
        var steps = places[..99].Zip(places[1..100], (from, to) => to - from).ToList();
        Assert.InRange(steps.Max(step => step.Length()) / steps.Min(step => step.Length()), 1, 1.1f);
        // 0.95 allows a turn of about 18 degrees from one step to the next.
        Assert.All(steps.Zip(steps.Skip(1)), pair =>
            Assert.True(Vector2.Dot(Vector2.Normalize(pair.First), Vector2.Normalize(pair.Second)) > 0.95f)
        );
    }

    /// <summary>What the player presses answers her also while the game stands still.</summary>
    [Fact]
    public void OnlyRealTimeGoesOnWhileTheGameStandsStill()
    {
        var (still, pressed) = (new Node(), new Node());
        still.ScaleTo(2, 1);
        pressed.AnimatePressScale(2, 1);
        Time.TimeScale = 0;
        Bench.RunFor(1.1f);
        Assert.Equal((1, 2), (still.Scale.X, pressed.PressScale));
    }

    /// <summary>Keys on one line give that line, and a peak is not passed.</summary>
    [Fact]
    public void ACurveRunsThroughItsKeysWithoutSwinging()
    {
        var line = Curve.Parse("0:0 1:10 2:20 3:30 4:40");
        // Steps of 0.125 are exact in binary, so the loop does reach 3.
        for (var time = 1f; time <= 3; time += 0.125f)
            Assert.Equal(10 * time, line.Evaluate(time), 0.001f);
        var hill = Curve.Parse("0:0 1:3 2:10 3:9 4:0");
        // The peak at time 2 is i = 40: each step before it must rise and none after it may, so
        // the curve cannot swing above 10.
        for (var i = 0; i < 80; i++)
            Assert.Equal(i < 40, hill.Evaluate((i + 1) / 20f) > hill.Evaluate(i / 20f));
        // Outside its keys the curve holds its end values: -1 gives the first and 9 the last.
        Assert.Equal((0, 10, 0, 40), (hill.Evaluate(-1), hill.Evaluate(2), hill.Evaluate(9), line.EndTime * 10));
    }

    /// <summary>
    /// An assignment gives back the number and not the tween, so the table's lambda needs this
    /// method.
    /// </summary>
    private static Tween Fast(Tween tween)
    {
        tween.Speed = 2;
        return tween;
    }
}
