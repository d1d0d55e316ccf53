/*
 * Checks how animation loops turn their steps into a running sequence: timing, joining, repeats,
 * starting values and killing. Cases mostly build a loop with the Loop helper or fetch one by
 * name, start it on the shared _node, step the bench and read the node back. xUnit constructs the
 * class anew for each case, so changes to _node do not leak between cases.
 */
namespace Tests.UiTests;

public class LoopTests : UiBench
{
    private readonly Node _node;

    public LoopTests() => _node = new("Mover");

    [Fact]
    public void Every_authored_loop_plays()
    {
        foreach (var loop in LoopLibrary.All.Values)
        {
            // A fresh subject per loop keeps the loops from animating the same node.
            var picture = new Node("Subject", Canvas).Add<Picture>();
            Assert.True(loop.StartAnim(picture.Node, picture, null, Vector2.One, Vector2.One).Duration > 0);
        }
        Bench.Step(0.5f);
    }

    [Fact]
    public void What_grows_out_of_nothing_is_never_seen_at_full_size_before()
    {
        // Starting from inside a tween callback tests that the zero scale is already applied by
        // the end of that frame.
        Tween.After(0, () => AnimationLoop.Named("PopIn").StartAnim(_node));
        Bench.Frames();
        Assert.Equal(0, _node.Scale.X);
        Bench.Step(1);
        Assert.Equal(1, _node.Scale.X);

        Tween.After(0, () => AnimationLoop.Named("PopIn").StartAnim(_node).Delay(0.2f));
        Bench.Frames(2);
        // The scale is still 1 from the first run: a delayed start must not shrink the node before
        // its delay has passed.
        Assert.Equal(1, _node.Scale.X);
    }

    [Fact]
    public void Steps_join_or_follow_after_the_pause_of_each_pass()
    {
        // The first two steps run together for 0.4 s and the third follows for 0.1 s, its own
        // delay of 9 ignored. With the loop's 0.5 s pause a pass takes 1 s, so two passes take 2
        // s.
        var loop = Loop(
            new DoScale { scale = new(2), Duration = 0.2f },
            new DoLocalMoveY { end = 5, Duration = 0.4f },
            new DoLocalMoveY
            {
                end = 3,
                Duration = 0.1f,
                Delay = 9,
                IgnoreDelay = true,
                Join = false,
            }
        );
        (loop.Delay, loop.RetryCount, _node.Position) = (0.5f, 2, new(0, 1));
        loop.StartAnim(_node);
        Assert.Equal(2, loop.GetDuration(), 0.001f);
        Bench.Step(0.45f);
        // At 0.45 s the opening pause is still running, so nothing has moved.
        Assert.Equal(1, _node.Position.Y);
        Bench.Step(2);
        // Moves are relative: 1 + 5 + 3 = 9. The second pass begins again from 1; if it
        // accumulated, Y would end at 17.
        Assert.Equal((9, 2), (_node.Position.Y, _node.Scale.X));
        loop.IgnoreDelay = true;
        loop.StartAnim(_node);
        Assert.Equal(1, loop.GetDuration(), 0.001f);
    }

    [Fact]
    public void Only_some_kinds_of_step_last_longer_for_a_longer_way()
    {
        float height = -Camera.CurrentView.Min.Y;
        _node.WorldPosition = new(2 * height, 0);
        float Seconds(AnimationItem step)
        {
            (step.Duration, step.Delay, step.IsDurationDynamic) = (1, 0.5f, true);
            return Loop(step).StartAnim(_node).Duration;
        }

        // Standing two heights from the centre doubles the 1.5 s of duration plus delay to 3 s;
        // the kinds below keep 1.5 s despite the same flag.
        Assert.Equal(3, Seconds(new DoMoveXTarget()), 0.001f);
        Assert.All(new AnimationItem[] { new DoMove(), new DoScale(), new DOProjectileMotion() }, step =>
            Assert.Equal(1.5f, Seconds(step), 0.001f)
        );
    }

    [Fact]
    public void A_rotation_is_multiplied_by_its_period_only_within_a_loop()
    {
        var turn = new DoRotate
        {
            EndValue = 360,
            Period = 2,
            Mode = RotateMode.FastBeyond360,
            Duration = 0.1f,
        };
        var single = new Node("Single");
        Loop(turn).StartAnim(_node);
        turn.StartSingle(single);
        Bench.Step(0.3f);
        // Within a loop 360 is multiplied by the period 2 to give 720, while StartSingle turns by
        // the plain 360.
        Assert.Equal((720, 360), (_node.Rotation, single.Rotation));
    }

    /// <summary>
    /// Only the sign of the direction counts: 5 and -0.1 give the same height of 2 on opposite
    /// sides, and 0 gives a straight line. With three points, index 1 is the middle, x = 5.
    /// </summary>
    [Theory]
    [InlineData(5, 2)]
    [InlineData(-0.1f, -2)]
    [InlineData(0, 0)]
    public void An_arc_bulges_by_its_height_to_the_side_of_its_sign(float direction, float middleY) =>
        Assert.Equal(
            new Vector2(5, middleY),
            new DOProjectileMotion
            {
                endPosition = new(10, 0),
                ArcDirection = direction,
                PathResolution = 3,
            }.GetPoints()[1]
        );

    [Fact]
    public void A_controller_kills_its_loops_up_to_an_empty_entry()
    {
        var controller = _node.Add<AnimationController>();
        Sequence Start() => controller.StartLoop(AnimationLoop.Named("Pulse"), new Node("Other"))!;
        var first = Start();
        // The null entry splits the list: killing runs from the front and stops here, so the
        // sequence added later survives.
        controller.Add((Sequence?)null);
        var behindTheGap = Start();
        controller.KillActiveLoops();
        Assert.Equal((true, false), (first.IsKilled, behindTheGap.IsKilled));
    }

    [Fact]
    public void A_broken_loop_gives_no_sequence_and_no_error() =>
        Assert.Null(_node.Add<AnimationController>().StartLoop(Loop(new DoScale(), null!), _node));

    /// <summary>
    /// Keys are the step's index, which keeps them unique and in order; a null step is passed
    /// through as a value, as the broken loop case needs.
    /// </summary>
    private static AnimationLoop Loop(params AnimationItem[] steps) =>
        new() { AnimationItems = new(steps.Select((step, index) => KeyValuePair.Create($"{index}", step))) };
}
