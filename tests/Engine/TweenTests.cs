/*
 * Checks tweens, sequences and ease functions against a simulated clock. Most tests start a tween
 * on a new node, let the engine advance by a number of frames or seconds, and compare the node's
 * values or the recorded callbacks. Many use linear easing and frames of 0.25 seconds, which
 * floats represent exactly, so that positions can be compared without a tolerance. Probes run code
 * inside a frame where the moment of creation matters.
 */
namespace Tests.EngineTests;

public sealed class TweenTests : EngineTestBase
{
    [Theory]
    [InlineData(true, "part completed, callback, completed, completed too, killed")]
    [InlineData(false, "killed")]
    public void KillingATweenCallsItsCompletionCallbacksOnlyOnRequest(bool complete, string expectedCalls)
    {
        var (node, calls) = (new Node(), new List<string>());
        var sequence = Tween
            .CreateSequence(node)
            .Append(node.ScaleTo(3, 1).OnComplete(() => calls.Add("part completed")))
            .AppendCallback(() => calls.Add("callback"))
            .OnComplete(() => calls.Add("completed"))
            .OnComplete(() => calls.Add("completed too"))
            .OnKill(() => calls.Add("killed"));
        // Waiting must end successfully in both cases, so a killed tween does not count as a
        // canceled wait.
        var awaited = sequence.WaitForEnd(default);
        Engine.RunFor(0.2f);
        node.KillTweens(complete);
        // The sequence is already dead here. A second kill must not report "killed" again.
        sequence.Kill();
        Engine.RunFrames();
        Assert.Equal(expectedCalls, string.Join(", ", calls));
        // The kill comes after 0.2 of 1 second, so the node can have its full scale only if the
        // kill completed the tween.
        Assert.Equal(complete, node.Scale.X == 3);
        Assert.True(awaited.IsCompletedSuccessfully);
    }

    /// <summary>Otherwise a popup that grows from nothing would be visible in full size for one frame.</summary>
    [Fact]
    public void AnInitialPartWithoutDurationTakesEffectInTheSameFrame()
    {
        var (nodeOfUpdate, nodeOfLateUpdate) = (new Node(), new Node());
        var probe = Probe.Create(0, 0);
        probe.UpdateAction = () => Grow(nodeOfUpdate);
        probe.LateUpdateAction = () => Grow(nodeOfLateUpdate);
        Engine.RunFrames();
        // A new node has scale 1. The part without duration must set it to 0 at once, although a
        // tween outside a sequence waits for the next frame, as ATweenStartsInTheNextFrame shows.
        Assert.Equal(0, nodeOfUpdate.Scale.X);
        Assert.Equal(0, nodeOfLateUpdate.Scale.X);

        static void Grow(Node node) => Tween.CreateSequence(node).Append(node.ScaleTo(0, 0)).Append(node.ScaleTo(1, 1));
    }

    [Fact]
    public void WaitingForATweenIsCanceledWithTheGivenToken()
    {
        var (node, waitingNode) = (new Node(), new Node());
        // The token belongs to the waiting node, not to the animated one, which lives on and
        // finishes its tween.
        var waiting = node.ScaleTo(2, 1).WaitForEnd(waitingNode.DestroyToken);
        waitingNode.Destroy();
        Engine.RunFor(1.1f);
        Assert.True(waiting.IsCanceled);
    }

    [Fact]
    public void ATweenThatJoinsAnIntervalStartsWithTheInterval()
    {
        var (delayed, joined) = (new Node(), new Node());
        // With its delay, the first move lasts until second 2. The interval and the joined move
        // both begin there.
        Tween
            .CreateSequence()
            .Append(delayed.MoveLocalX(10, 1).SetEase(Ease.Linear).SetDelay(1))
            .AppendInterval(1)
            .Join(joined.MoveLocalX(10, 1).SetEase(Ease.Linear));
        Engine.RunFrames(6, 0.25f);
        // After 1.5 seconds, of which the first one was the delay.
        Assert.Equal((5, 0), (delayed.Position.X, joined.Position.X));
        // Now 2.5 seconds have passed, so the joined move is half done.
        Engine.RunFrames(4, 0.25f);
        Assert.Equal((10, 5), (delayed.Position.X, joined.Position.X));
    }

    [Fact]
    public void ATweenStartsInTheNextFrame()
    {
        var (node, scales) = (new Node(), new List<float>());
        var probe = Probe.Create(0, 0);
        probe.UpdateAction = () =>
        {
            node.ScaleTo(5, 0);
            // Without this, the second frame would create another tween.
            probe.UpdateAction = null;
        };
        Engine.FrameCompleted = () => scales.Add(node.Scale.X);
        Engine.RunFrames(2);
        Assert.Equal([1, 5], scales);
    }

    [Fact]
    public void APartOfASequenceStartsWhereThePreviousOneEnded()
    {
        var node = new Node();
        Tween
            .CreateSequence()
            .Append(node.MoveLocalX(10, 1))
            .Append(node.MoveLocalX(20, 1).SetEase(Ease.Linear))
            .Join(node.Rotate(90, 0.5f));
        // One long frame must pass through the whole first part and half of the second. That gives
        // 15 only if the second move reads its start value of 10 when it begins. Starting from 0,
        // it would be at 10.
        Engine.RunFrames(1, 1.5f);
        Assert.Equal((15, 90), (node.Position.X, node.Rotation));
    }

    [Theory]
    [InlineData(false, 2.25f, 0, 1)]
    [InlineData(false, 3.5f, 5, 1)]
    [InlineData(false, 9f, 10, 3)]
    [InlineData(true, 2.25f, 7.5f, 1)]
    [InlineData(true, 3.5f, 0, 1)]
    public void APrependedIntervalIsRepeatedInEachLoop(bool yoyo, float seconds, float expectedX, int expectedCalls)
    {
        var (node, callCount) = (new Node(), 0);
        Tween
            .CreateSequence()
            .Append(node.MoveLocalX(10, 1).SetEase(Ease.Linear))
            .AppendCallback(() => callCount++)
            .PrependInterval(1)
            .SetLoops(3, yoyo);
        // One loop lasts 2 seconds: the interval, then the move. After 3.5 seconds the second loop
        // is at 1.5, so X is 5. With yoyo it runs backwards and is at 0.5, inside the interval, so
        // X is 0. After 9 seconds the three loops are over.
        Engine.RunFrames((int)(seconds * 4), 0.25f);
        Assert.Equal(expectedX, node.Position.X);
        Assert.Equal(expectedCalls, callCount);
    }

    [Fact]
    public void ATweenThatJoinsTheLastPartIsDelayedByAPrependedIntervalToo()
    {
        var (first, second) = (new Node(), new Node());
        // Join refers to the part that was appended last, not to the interval that was put before
        // it. Both moves therefore run from second 1 to 2.
        Tween.CreateSequence().Append(first.MoveLocalX(10, 1)).PrependInterval(1).Join(second.MoveLocalX(10, 1));
        Engine.RunFrames(6, 0.25f);
        Assert.InRange(first.Position.X, 1, 9);
        Assert.Equal(first.Position, second.Position);
    }

    [Fact]
    public void APartWithLoopsIsPlayedBackwardsInAYoyoSequence()
    {
        var node = new Node();
        Tween.CreateSequence().Append(node.MoveLocalX(10, 1).SetEase(Ease.Linear).SetLoops(2)).SetLoops(2, yoyo: true);
        List<float> positions = [];
        for (var i = 0; i < 15; i++, positions.Add(node.Position.X))
            Engine.RunFrames(1, 0.25f);
        // The sequence lasts 4 seconds and turns at second 2, which is index 7 and has no
        // counterpart. Index 0 at 0.25 seconds must equal index 14 at 3.75 seconds.
        Assert.Equal(positions[..7], positions[8..].Reverse<float>());
    }

    [Fact]
    public void ARestartedTweenBeginsAtItsFirstStartValue()
    {
        var node = new Node();
        var tween = node.MoveLocalX(10, 1).SetEase(Ease.Linear).KeepForRestart().StartPaused();
        Engine.RunFor(1);
        Assert.False(Tweens.HasRunningTween(node));
        tween.Play();
        // This is longer than the tween lasts, so it ends at 10. It can be restarted afterwards
        // because it was kept.
        Engine.RunFor(2);
        tween.Pause();
        tween.Restart();
        Engine.RunFrames(1, 0.5f);
        // Half of the way from the first start value 0. A restart from the current position would
        // stay at 10.
        Assert.Equal(5, node.Position.X);
    }

    [Fact]
    public void AnEndlessSequenceEndsWhenAllItsNodesAreDestroyed()
    {
        var (first, last) = (new Node(), new Node());
        // The sequence is not tied to a node itself, so its life depends on the nodes of its
        // parts. The callback has no node and must not keep it alive.
        Tween.CreateSequence().Append(first.ScaleTo(2, 1)).Append(last.ScaleTo(2, 1)).AppendCallback(() => { }).SetLoops(-1);
        Engine.RunFor(0.5f);
        first.Destroy();
        Engine.RunFrames();
        Assert.Equal(1, Tweens.Count);
        last.Destroy();
        Engine.RunFrames();
        Assert.Equal(0, Tweens.Count);
    }

    [Fact]
    public void NoEaseFunctionHasAJump()
    {
        foreach (var ease in Enum.GetValues<Ease>())
            for (var i = 0; i < 1000; i++)
                Assert.True(MathF.Abs(ease.Evaluate((i + 1) / 1000f) - ease.Evaluate(i / 1000f)) < 0.05f, $"{ease} jumps at {i / 1000f}");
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
    public void EachOutEaseMirrorsItsInEase(Ease inEase, float valueAtHalfTime)
    {
        // In the enum, the three forms of an ease follow each other: in, out and in-out.
        var outEase = inEase + 1;
        Assert.Equal(valueAtHalfTime, inEase.Evaluate(0.5f), 1e-4f);
        // An out ease is the in ease turned around: out(t) = 1 - in(1 - t). At half time both read
        // the same point, so 0.25 for InQuad means 0.75 for OutQuad.
        Assert.Equal(1 - valueAtHalfTime, outEase.Evaluate(0.5f), 1e-4f);
    }

    /// <summary>InOutBack is missing, because it swings further than InBack and OutBack.</summary>
    [Theory]
    [InlineData(Ease.InOutSine, 0.29289f)]
    [InlineData(Ease.InOutQuad, 0.25f)]
    [InlineData(Ease.InOutCubic, 0.125f)]
    [InlineData(Ease.InOutQuart, 0.0625f)]
    [InlineData(Ease.InOutQuint, 0.03125f)]
    [InlineData(Ease.InOutExpo, 0.03125f)]
    [InlineData(Ease.InOutCirc, 0.13397f)]
    [InlineData(Ease.InOutElastic, -0.015625f)]
    [InlineData(Ease.InOutBounce, 0.234375f)]
    public void AnInOutEaseCombinesTheInEaseAndTheOutEase(Ease inOutEase, float valueOfInEaseAtHalfTime)
    {
        // Each half is squeezed into half the time and half the height. For InOutQuad, a quarter
        // of the time gives 0.25 / 2 = 0.125, and three quarters give 0.875.
        Assert.Equal(valueOfInEaseAtHalfTime / 2, inOutEase.Evaluate(0.25f), 1e-4f);
        Assert.Equal(1 - valueOfInEaseAtHalfTime / 2, inOutEase.Evaluate(0.75f), 1e-4f);
    }

    [Fact]
    public void DelaySpeedAndRealTimeChangeTheProgressOfATween()
    {
        var (delayed, realTime, fast) = (0f, 0f, 0f);
        AnimateToEight(value => delayed = value).SetDelay(0.5f);
        AnimateToEight(value => realTime = value).UseRealTime();
        AnimateToEight(value => fast = value).Speed = 2;
        // 1.5 seconds are 0.75 seconds in the game. The value rises by 4 per second.
        Time.TimeScale = 0.5f;
        Engine.RunFrames(6, 0.25f);
        // The delay also passes in game time, so 0.25 of the 0.75 seconds are left for the
        // animation, which gives 1.
        Assert.Equal(4 * (0.75f - 0.5f), delayed);
        Assert.Equal(4 * 1.5f, realTime);
        Assert.Equal(4 * 2 * 0.75f, fast);
    }

    [Fact]
    public void CompletingATweenSkipsItsDelayButDoesNotEndAnEndlessOne()
    {
        var (delayed, endless) = (0f, 0f);
        AnimateToEight(value => delayed = value).SetDelay(1).Complete();
        AnimateToEight(value => endless = value).SetLoops(-1).Complete();
        Engine.RunFrames(3, 0.25f);
        // Only 0.75 seconds have passed, less than the delay, so the value can be 8 only because
        // of the completion. The endless tween has no end to jump to and simply runs on.
        Assert.Equal(8, delayed);
        Assert.Equal(4 * 0.75f, endless);
    }

    /// <summary>Animates a value from 0 to 8 in two seconds.</summary>
    private static Tween AnimateToEight(Action<float> setValue) => Tween.AnimateValue(0, 8, 2, setValue).SetEase(Ease.Linear);

    [Fact]
    public void ATweenThatThrowsIsKilledAndStopsNoOther()
    {
        var (node, updateCount, calls) = (new Node(), 0, new List<string>());
        Engine.ExpectedErrorText = "torn ribbon";
        Tween
            .AnimateProgress(1, _ => throw new InvalidOperationException($"torn ribbon {++updateCount}"))
            .OnComplete(() => calls.Add("completed"))
            .OnKill(() => calls.Add("killed"));
        node.MoveLocalX(10, 1);
        Engine.RunFrames(5, 0.25f);
        // A tween that stayed alive after its error would be updated and counted again in the next
        // frames.
        Assert.Equal(1, updateCount);
        Assert.Equal(["killed"], calls);
        Assert.Equal(10, node.Position.X);
    }

    [Fact]
    public void AnEndlessTweenPlaysOnlyOnceInASequence()
    {
        var (node, isComplete) = (new Node(), false);
        // An endless part would keep the sequence from ever finishing, so it counts as a single
        // pass of 1 second here.
        Tween.CreateSequence().Append(node.MoveLocalX(10, 1).SetLoops(-1)).OnComplete(() => isComplete = true);
        Engine.RunFrames(5, 0.25f);
        Assert.Equal(10, node.Position.X);
        Assert.True(isComplete);
    }

    [Fact]
    public void APunchAndAShakeReturnToTheOriginalScaleAndPosition()
    {
        var node = new Node { Position = new Vector2(3, 4) };
        var maxScale = 0f;
        node.PunchScale(new Vector2(0.2f), 0.4f).OnUpdate(() => maxScale = MathF.Max(maxScale, node.Scale.X));
        node.ShakePosition(new Vector2(5), 0.4f);
        Engine.RunFor(1);
        // The peak is 1 + 0.2, but it may fall between two frames, so the highest value seen can
        // be slightly lower.
        Assert.InRange(maxScale, 1.18f, 1.201f);
        Assert.Equal(Vector2.One, node.Scale);
        Assert.Equal(new Vector2(3, 4), node.Position);
    }

    [Fact]
    public void APunchWithoutElasticityNeverSwingsToTheOtherSide()
    {
        var node = new Node();
        var minScale = 1f;
        node.PunchScale(new Vector2(0.2f), 0.4f, elasticity: 0).OnUpdate(() => minScale = MathF.Min(minScale, node.Scale.X));
        Engine.RunFor(1);
        // The scale starts at 1, so a swing to the other side would show as a smaller value.
        Assert.Equal(1, minScale);
    }
}
