namespace Tests.EngineTests;

public sealed class TweenTests : EngineTest
{
    [Theory]
    [InlineData(true, "inner call outer too killed")]
    [InlineData(false, "killed")]
    public void Killing_is_not_completing_and_an_await_goes_on_after_both(bool complete, string expected)
    {
        var (node, heard) = (new Node(), new List<string>());
        var sequence = Tween
            .CreateSequence(node)
            .Append(node.ScaleTo(3, 1).OnComplete(() => heard.Add("inner")))
            .AppendCallback(() => heard.Add("call"))
            .OnComplete(() => heard.Add("outer"))
            .OnComplete(() => heard.Add("too"))
            .OnKill(() => heard.Add("killed"));
        var awaited = sequence.WaitForEnd(default);
        Bench.RunFor(0.2f);
        node.KillTweens(complete);
        sequence.Kill();
        Bench.RunFrames();
        Assert.Equal(expected, string.Join(' ', heard));
        Assert.Equal(complete, node.Scale.X == 3);
        Assert.True(awaited.IsCompletedSuccessfully);
    }

    /// <summary>A popup that grows from nothing must not be seen whole before.</summary>
    [Fact]
    public void What_a_sequence_sets_first_is_there_in_the_first_picture()
    {
        var (node, late) = (new Node(), new Node());
        var probe = Probe.At(0, 0);
        probe.EachFrame = () => Grow(node);
        probe.LateInEachFrame = () => Grow(late);
        Bench.RunFrames();
        Assert.Equal((0, 0), (node.Scale.X, late.Scale.X));

        static void Grow(Node node) => Tween.CreateSequence(node).Append(node.ScaleTo(0, 0)).Append(node.ScaleTo(1, 1));
    }

    [Fact]
    public void Whoever_waits_for_a_tween_and_has_gone_himself_does_not_go_on()
    {
        var (node, guest) = (new Node(), new Node());
        var waiting = node.ScaleTo(2, 1).WaitForEnd(guest.DestroyToken);
        guest.Destroy();
        Bench.RunFor(1.1f);
        Assert.True(waiting.IsCanceled);
    }

    [Fact]
    public void A_part_may_wait_and_what_joins_a_pause_begins_with_it()
    {
        var (late, joined) = (new Node(), new Node());
        Tween
            .CreateSequence()
            .Append(late.MoveLocalX(10, 1).SetEase(Ease.Linear).SetDelay(1))
            .AppendInterval(1)
            .Join(joined.MoveLocalX(10, 1).SetEase(Ease.Linear));
        Bench.RunFrames(6, 0.25f);
        Assert.Equal((5, 0), (late.Position.X, joined.Position.X));
        Bench.RunFrames(4, 0.25f);
        Assert.Equal((10, 5), (late.Position.X, joined.Position.X));
    }

    [Fact]
    public void A_tween_plays_from_the_next_frame()
    {
        var (node, scales) = (new Node(), new List<float>());
        var probe = Probe.At(0, 0);
        probe.EachFrame = () =>
        {
            node.ScaleTo(5, 0);
            probe.EachFrame = null;
        };
        Bench.FrameCompleted = () => scales.Add(node.Scale.X);
        Bench.RunFrames(2);
        Assert.Equal([1, 5], scales);
    }

    [Fact]
    public void The_start_value_is_read_when_a_part_begins()
    {
        var node = new Node();
        Tween
            .CreateSequence()
            .Append(node.MoveLocalX(10, 1))
            .Append(node.MoveLocalX(20, 1).SetEase(Ease.Linear))
            .Join(node.Rotate(90, 0.5f));
        Bench.RunFrames(1, 1.5f);
        Assert.Equal((15, 90), (node.Position.X, node.Rotation));
    }

    [Theory]
    [InlineData(false, 2.25f, 0, 1)]
    [InlineData(false, 3.5f, 5, 1)]
    [InlineData(false, 9f, 10, 3)]
    [InlineData(true, 2.25f, 7.5f, 1)]
    [InlineData(true, 3.5f, 0, 1)]
    public void The_interval_in_front_is_part_of_every_loop(bool yoyo, float after, float x, int calls)
    {
        var (node, called) = (new Node(), 0);
        Tween
            .CreateSequence()
            .Append(node.MoveLocalX(10, 1).SetEase(Ease.Linear))
            .AppendCallback(() => called++)
            .PrependInterval(1)
            .SetLoops(3, yoyo);
        Bench.RunFrames((int)(after * 4), 0.25f);
        Assert.Equal((x, calls), (node.Position.X, called));
    }

    [Fact]
    public void What_joins_the_last_part_waits_with_it()
    {
        var (first, second) = (new Node(), new Node());
        Tween.CreateSequence().Append(first.MoveLocalX(10, 1)).PrependInterval(1).Join(second.MoveLocalX(10, 1));
        Bench.RunFrames(6, 0.25f);
        Assert.InRange(first.Position.X, 1, 9);
        Assert.Equal(first.Position, second.Position);
    }

    [Fact]
    public void On_the_way_back_a_part_with_loops_shows_what_it_showed_before()
    {
        var node = new Node();
        Tween.CreateSequence().Append(node.MoveLocalX(10, 1).SetEase(Ease.Linear).SetLoops(2)).SetLoops(2, yoyo: true);
        List<float> places = [];
        for (var i = 0; i < 15; i++, places.Add(node.Position.X))
            Bench.RunFrames(1, 0.25f);
        Assert.Equal(places[..7], places[8..].Reverse<float>());
    }

    [Fact]
    public void A_kept_tween_restarts_from_its_first_start_value()
    {
        var node = new Node();
        var tween = node.MoveLocalX(10, 1).SetEase(Ease.Linear).KeepForRestart().StartPaused();
        Bench.RunFor(1);
        Assert.False(Tweens.IsRunning(node));
        tween.Play();
        Bench.RunFor(2);
        tween.Pause();
        tween.Restart();
        Bench.RunFrames(1, 0.5f);
        Assert.Equal(5, node.Position.X);
    }

    [Fact]
    public void An_endless_sequence_ends_with_its_last_node()
    {
        var (first, last) = (new Node(), new Node());
        Tween.CreateSequence().Append(first.ScaleTo(2, 1)).Append(last.ScaleTo(2, 1)).AppendCallback(() => { }).SetLoops(-1);
        Bench.RunFor(0.5f);
        first.Destroy();
        Bench.RunFrames();
        Assert.Equal(1, Tweens.Count);
        last.Destroy();
        Bench.RunFrames();
        Assert.Equal(0, Tweens.Count);
    }

    [Fact]
    public void Every_ease_runs_from_rest_to_rest_without_a_leap()
    {
        foreach (var ease in Enum.GetValues<Ease>())
            for (var i = 0; i < 1000; i++)
                Assert.True(MathF.Abs(ease.Evaluate((i + 1) / 1000f) - ease.Evaluate(i / 1000f)) < 0.05f, $"{ease} leaps at {i}");
    }

    [Theory]
    [InlineData(Ease.InSine, 0.29289f)]
    [InlineData(Ease.InQuad, 0.25f)]
    [InlineData(Ease.InCubic, 0.125f)]
    [InlineData(Ease.InQuart, 0.0625f)]
    [InlineData(Ease.InQuint, 0.03125f)]
    [InlineData(Ease.InExpo, 0.03125f)]
    [InlineData(Ease.InCirc, 0.13397f)]
    [InlineData(Ease.InElastic, -0.015625f)]
    [InlineData(Ease.InBack, -0.0877f)]
    [InlineData(Ease.InBounce, 0.234375f)]
    public void Half_way_an_ease_is_where_its_name_says(Ease way, float half)
    {
        Assert.Equal((half, 1 - half), (way.Evaluate(0.5f), (way + 1).Evaluate(0.5f)), Near);
        if (way != Ease.InBack)
            Assert.Equal((half / 2, 1 - half / 2), ((way + 2).Evaluate(0.25f), (way + 2).Evaluate(0.75f)), Near);

        static bool Near((float, float) a, (float, float) b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 1e-4f;
    }

    [Fact]
    public void Each_tween_keeps_its_own_time()
    {
        List<float> places = [0, 0, 0, 0, 0];
        Tween To(int i) => Tween.AnimateValue(0, 8, 2, x => places[i] = x).SetEase(Ease.Linear);
        To(0).SetDelay(0.5f);
        To(1).UseRealTime();
        To(2).Speed = 2;
        To(3).SetLoops(-1).Complete();
        To(4).SetDelay(1).Complete();
        Time.TimeScale = 0.5f;
        Bench.RunFrames(6, 0.25f);
        Assert.Equal([1, 6, 6, 3, 8], places);
    }

    [Fact]
    public void A_tween_that_fails_ends_and_stops_no_other()
    {
        var (node, tries, heard) = (new Node(), 0, new List<string>());
        Bench.ExpectedErrorText = "torn ribbon";
        Tween
            .AnimateProgress(1, _ => throw new InvalidOperationException($"torn ribbon {++tries}"))
            .OnComplete(() => heard.Add("completed"))
            .OnKill(() => heard.Add("killed"));
        node.MoveLocalX(10, 1);
        Bench.RunFrames(5, 0.25f);
        Assert.Equal((1, 10, "killed"), (tries, node.Position.X, string.Join(' ', heard)));
    }

    [Fact]
    public void In_a_sequence_an_endless_part_plays_once()
    {
        var (node, over) = (new Node(), false);
        Tween.CreateSequence().Append(node.MoveLocalX(10, 1).SetLoops(-1)).OnComplete(() => over = true);
        Bench.RunFrames(5, 0.25f);
        Assert.Equal((10, true), (node.Position.X, over));
    }

    [Fact]
    public void Punches_and_shakes_leave_a_node_as_they_found_it()
    {
        var node = new Node { Position = new Vector2(3, 4) };
        var (largest, least) = (0f, 1f);
        var stiff = new Node();
        stiff.PunchScale(new Vector2(0.2f), 0.4f, elasticity: 0).OnUpdate(() => least = MathF.Min(least, stiff.Scale.X));
        node.PunchScale(new Vector2(0.2f), 0.4f).OnUpdate(() => largest = MathF.Max(largest, node.Scale.X));
        node.ShakePosition(new Vector2(5), 0.4f);
        Bench.RunFor(1);
        Assert.InRange(largest, 1.18f, 1.201f);
        Assert.Equal(1, least);
        Assert.Equal((Vector2.One, new Vector2(3, 4)), (node.Scale, node.Position));
    }
}
