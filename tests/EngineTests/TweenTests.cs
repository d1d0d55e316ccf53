/*
 * Runs tweens and sequences in a simulated engine and checks the values, callbacks and waiting
 * tasks they leave behind. A test starts a tween on new nodes or on a local variable, advances the
 * inherited Engine by seconds or by frames of a chosen length, and then reads the result. Frames
 * of 0.25 seconds and linear eases give sums that a float holds exactly, so many tests can compare
 * with Assert.Equal instead of a tolerance. The looping, killing and time-scale tests share
 * private helpers, whose constants have to stay in step with the tweens they describe.
 */
namespace Tests.EngineTests;

public sealed class TweenTests : EngineTestBase
{
    [Fact]
    public void KillingASequenceDoesNotCompleteIt()
    {
        var node = new Node();
        // OnKill is expected without the OnComplete calls, so the end of a killed sequence must
        // not be reported as a completion.
        Assert.Equal(["OnKill"], KillSequenceAndGetCalledCallbacks(node, completesSequence: false));
        // After 0.2 of 1 second the scale is still on its way from 1 to 3, and killing must leave
        // it there.
        Assert.NotEqual(NodeScaleAfterSequence, node.Scale.X);
    }

    [Fact]
    public void KillingASequenceWithCompletionMovesItToItsEndAndCallsItsCallbacks()
    {
        var node = new Node();
        // The order matters: the callbacks of the skipped parts come first, in their order in the
        // sequence, then both OnComplete handlers of the sequence itself, and OnKill last.
        Assert.Equal(
            ["OnComplete of the scaling", "callback after the scaling", "first OnComplete", "second OnComplete", "OnKill"],
            KillSequenceAndGetCalledCallbacks(node, completesSequence: true)
        );
        Assert.Equal(NodeScaleAfterSequence, node.Scale.X);
    }

    /// <summary>
    /// Must differ from 1, the scale of a new node, or the two tests could not tell a completed
    /// scaling from an untouched one.
    /// </summary>
    private const float NodeScaleAfterSequence = 3;

    /// <summary>
    /// Stops the sequence 0.2 seconds into its scaling of one second and returns the names of the
    /// callbacks in the order of their calls. With completesSequence, the remaining parts are
    /// expected to be run through before the kill.
    /// </summary>
    private List<string> KillSequenceAndGetCalledCallbacks(Node node, bool completesSequence)
    {
        List<string> calls = [];
        var sequence = Tween
            .CreateSequence(node)
            .Append(node.ScaleTo(NodeScaleAfterSequence, 1).OnComplete(() => calls.Add("OnComplete of the scaling")))
            .AppendCallback(() => calls.Add("callback after the scaling"))
            .OnComplete(() => calls.Add("first OnComplete"))
            .OnComplete(() => calls.Add("second OnComplete"))
            .OnKill(() => calls.Add("OnKill"));
        // The default token can't be canceled, so this task can only end through the sequence. The
        // check below demands a successful end in both modes, which means that a plain kill also
        // releases whoever waits.
        var waiting = sequence.WaitForEnd(default);
        Engine.RunFor(0.2f);
        node.KillTweens(completesSequence);
        // The sequence is already killed here. Both expected lists contain a single "OnKill", so a
        // second kill must not call the handler again.
        sequence.Kill();
        Engine.RunFrames();
        Assert.True(waiting.IsCompletedSuccessfully);
        return calls;
    }

    /// <summary>Otherwise, a popup that grows from nothing would be visible in full size for one frame.</summary>
    [Fact]
    public void TheFirstPartOfASequenceTakesEffectAtOnceIfItHasNoDuration()
    {
        // A popup can be created during the updates or the late updates of a frame.
        var (nodeOfUpdate, nodeOfLateUpdate) = (new Node(), new Node());
        var component = ComponentCallRecorder.Create(x: 0, y: 0);
        component.ActionOnUpdate = () => Grow(nodeOfUpdate);
        component.ActionOnLateUpdate = () => Grow(nodeOfLateUpdate);
        Engine.RunFrames();
        // A single tween without duration would wait for the next frame and leave the scale at 1.
        // The value 0 also shows that the growing second part has not advanced yet.
        Assert.Equal(0, nodeOfUpdate.Scale.X);
        Assert.Equal(0, nodeOfLateUpdate.Scale.X);

        static void Grow(Node node) => Tween.CreateSequence(node).Append(node.ScaleTo(0, 0)).Append(node.ScaleTo(1, 1));
    }

    [Fact]
    public void WaitingForATweenIsCanceledAtItsEndIfTheTokenWasCanceled()
    {
        var (node, waitingNode) = (new Node(), new Node());
        // The token belongs to another node than the tween, so destroying that node cancels the
        // wait but leaves the scaling running.
        var waiting = node.ScaleTo(2, 1).WaitForEnd(waitingNode.DestroyToken);
        // The waiting code only notices the canceled token when the tween ends.
        waitingNode.Destroy();
        // Slightly more than the duration of one second, so that the tween surely reaches its end,
        // where the token is looked at.
        Engine.RunFor(1.1f);
        Assert.True(waiting.IsCanceled);
    }

    /// <summary>The interval begins after the tween before it, including the delay of that tween.</summary>
    [Fact]
    public void AParallelTweenAfterAnIntervalStartsTogetherWithTheInterval()
    {
        var (delayed, parallel) = (new Node(), new Node());
        // The resulting timeline is: delay from 0 to 1 second, first move from 1 to 2, interval
        // and parallel move both from 2 to 3.
        Tween
            .CreateSequence()
            .Append(delayed.MoveLocalX(10, 1).SetEase(Ease.Linear).SetDelay(1))
            .AppendInterval(1)
            .AppendInParallel(parallel.MoveLocalX(10, 1).SetEase(Ease.Linear));
        // The delay took the first second.
        Engine.RunFrames(6, 0.25f);
        // Six frames make 1.5 seconds. Without the delay, half a second of the move is over, which
        // gives 10 * 0.5 = 5.
        Assert.Equal(5, delayed.Position.X);
        Assert.Equal(0, parallel.Position.X);
        // The interval began after two seconds.
        Engine.RunFrames(4, 0.25f);
        Assert.Equal(10, delayed.Position.X);
        // Ten frames make 2.5 seconds, so the parallel move is half a second old and stands at 5.
        // Had it started with the delayed move, it would have ended at 10.
        Assert.Equal(5, parallel.Position.X);
    }

    [Fact]
    public void ATweenStartsInTheNextFrame()
    {
        const int NormalScale = 1,
            TargetScale = 5;
        var (node, scales) = (new Node(), new List<float>());
        var component = ComponentCallRecorder.Create(x: 0, y: 0);
        // The action removes itself after its first call, so a single tween is started, during the
        // update of the first frame.
        component.ActionOnUpdate = () =>
        {
            node.ScaleTo(TargetScale, 0);
            component.ActionOnUpdate = null;
        };
        Engine.FrameCompleted = () => scales.Add(node.Scale.X);
        Engine.RunFrames(2);
        // The tween has no duration, yet the first frame still ends with scale 1. The target is
        // reached one frame later.
        Assert.Equal([NormalScale, TargetScale], scales);
    }

    [Fact]
    public void APartOfASequenceStartsWhereThePreviousOneEnded()
    {
        var node = new Node();
        Tween
            .CreateSequence()
            .Append(node.MoveLocalX(10, 1))
            .Append(node.MoveLocalX(20, 1).SetEase(Ease.Linear))
            .AppendInParallel(node.RotateTo(90, 0.5f));
        // The second move is halfway between 10 and 20, and the parallel rotation has ended.
        Engine.RunFrames(1, 1.5f);
        Assert.Equal(15, node.Position.X);
        Assert.Equal(90, node.Rotation);
    }

    /// <summary>A loop consists of an interval and a move of one second each.</summary>
    [Theory]
    [InlineData("in the interval of the second loop", 2.25f, 0, 1)]
    [InlineData("halfway through the second move", 3.5f, 5, 1)]
    [InlineData("after all three loops", 9f, 10, 3)]
    public void APrependedIntervalIsRepeatedInEachLoop(string moment, float seconds, float expectedX, int expectedCallbacks) =>
        AssertStateOfLoopingSequence(moment, isYoyo: false, seconds, expectedX, expectedCallbacks);

    /// <summary>The second loop is played backwards.</summary>
    [Theory]
    [InlineData("after a quarter of the way back", 2.25f, 7.5f, 1)]
    [InlineData("in the interval after the way back", 3.5f, 0, 1)]
    public void APrependedIntervalComesLastWhenAYoyoSequencePlaysBackwards(
        string moment,
        float seconds,
        float expectedX,
        int expectedCallbacks
    ) => AssertStateOfLoopingSequence(moment, isYoyo: true, seconds, expectedX, expectedCallbacks);

    /// <summary>
    /// Plays three loops of two seconds and compares position and callback count after the given
    /// time. Forwards, 3.5 seconds are 1.5 seconds into the second loop, half a second after its
    /// interval, so x is 5. As a yoyo, the second loop runs back from 10 at 2 seconds, so x is 7.5
    /// at 2.25 seconds. The way back must not call the callback again, so the count stays at 1.
    /// </summary>
    private void AssertStateOfLoopingSequence(string moment, bool isYoyo, float seconds, float expectedX, int expectedCallbacks)
    {
        var (node, callbackCount) = (new Node(), 0);
        // PrependInterval comes after the move and the callback in this chain but must push both
        // back by one second.
        Tween
            .CreateSequence()
            .Append(node.MoveLocalX(10, 1).SetEase(Ease.Linear))
            .AppendCallback(() => callbackCount++)
            .PrependInterval(1)
            .SetLoops(3, isYoyo);
        // The times of the test cases are multiples of 0.25, for example 2.25 * 4 = 9 frames. The
        // cast would cut off the rest of other times.
        Engine.RunFrames((int)(seconds * 4), 0.25f);
        // The message carries the described moment and the real value, which a plain comparison of
        // two numbers would not show.
        Assert.True(expectedX == node.Position.X, $"{moment}: x is {node.Position.X}");
        Assert.True(expectedCallbacks == callbackCount, $"{moment}: {callbackCount} callbacks");
    }

    [Fact]
    public void AParallelTweenStartsTogetherWithThePreviousOneEvenAfterAPrependedInterval()
    {
        var (first, second) = (new Node(), new Node());
        // The order of the calls is the point: the interval moves the start of the first tween,
        // and the parallel tween that is added afterwards must use the moved start, not the old
        // one at zero.
        Tween.CreateSequence().Append(first.MoveLocalX(10, 1)).PrependInterval(1).AppendInParallel(second.MoveLocalX(10, 1));
        Engine.RunFrames(6, 0.25f);
        // After 1.5 seconds, both moves should be half a second old. The range excludes 0 and 10,
        // where equal positions would prove nothing.
        Assert.InRange(first.Position.X, 1, 9);
        Assert.Equal(first.Position, second.Position);
    }

    [Fact]
    public void APartWithLoopsIsPlayedBackwardsInAYoyoSequence()
    {
        var node = new Node();
        // The part repeats its move of one second, so one pass of the sequence takes two seconds,
        // or eight frames of 0.25 seconds. The second pass has to undo both repetitions, the later
        // one first.
        Tween.CreateSequence().Append(node.MoveLocalX(10, 1).SetEase(Ease.Linear).SetLoops(2)).SetLoops(2, yoyo: true);
        // The eighth frame is the turning point, which is passed only once.
        var forwardPositions = RecordPositions(frames: 7);
        RecordPositions(frames: 1);
        var backwardPositions = RecordPositions(frames: 7);
        // Frames 1 to 7 must mirror frames 9 to 15: frame 9 at 2.25 seconds equals frame 7 at
        // 1.75. The type argument selects the Reverse of LINQ, which returns a sequence, while the
        // method of List reverses in place and returns nothing.
        Assert.Equal(forwardPositions, backwardPositions.Reverse<float>());

        List<float> RecordPositions(int frames)
        {
            List<float> positions = [];
            for (var i = 0; i < frames; i++)
            {
                Engine.RunFrames(1, 0.25f);
                positions.Add(node.Position.X);
            }
            return positions;
        }
    }

    [Fact]
    public void APausedTweenWaitsUntilItIsPlayed()
    {
        var node = new Node();
        var tween = node.MoveLocalX(10, 1);
        tween.Pause();
        // Twice the duration of the move, so an ignored pause would show up as x = 10.
        Engine.RunFor(2);
        Assert.Equal(0, node.Position.X);
        // A paused tween must not count as animating its node, although it can still be continued.
        Assert.False(ActiveTweens.IsTargetAnimated(node));
        tween.Play();
        Engine.RunFor(2);
        Assert.Equal(10, node.Position.X);
    }

    [Fact]
    public void AnEndlessSequenceEndsWhenAllItsNodesAreDestroyed()
    {
        var (first, last) = (new Node(), new Node());
        // No node is passed to CreateSequence, so the life of the sequence depends on the nodes of
        // its parts. The empty callback belongs to no node and must not keep the sequence alive.
        Tween.CreateSequence().Append(first.ScaleTo(2, 1)).Append(last.ScaleTo(2, 1)).AppendCallback(() => { }).SetLoops(-1);
        Engine.RunFor(0.5f);
        first.Destroy();
        Engine.RunFrames();
        // The sequence counts as one active tween despite its two parts, and it goes on as long as
        // one of their nodes exists. The exact count needs a start without other active tweens.
        Assert.Equal(1, ActiveTweens.Count);
        last.Destroy();
        Engine.RunFrames();
        Assert.Equal(0, ActiveTweens.Count);
    }

    [Fact]
    public void NoEaseFunctionHasAJump()
    {
        // Compares 1000 neighboring pairs from 0 to 1, including both ends. The limit of 0.05 per
        // step leaves room for steep but continuous curves: a circle ease rises by about 0.045 in
        // its last step, because 1 - sqrt(1 - 0.999²) is about 0.955.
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
        // In the enum, the in, out and in-out forms of an ease follow each other.
        var outEase = inEase + 1;
        Assert.Equal(valueAtHalfTime, inEase.Evaluate(0.5f), 1e-4f);
        // An out ease is the in ease turned around, 1 - in(1 - t). At half time both use the same
        // input, so InQuad with 0.25 demands 0.75 from OutQuad.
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
        // The first half of an in-out ease is the in ease at double speed and half height. For
        // InOutQuad, the value at 0.25 is 0.25 / 2 = 0.125.
        Assert.Equal(valueOfInEaseAtHalfTime / 2, inOutEase.Evaluate(0.25f), 1e-4f);
        // The second half mirrors the first, so InOutQuad gives 1 - 0.125 = 0.875 here.
        Assert.Equal(1 - valueOfInEaseAtHalfTime / 2, inOutEase.Evaluate(0.75f), 1e-4f);
    }

    [Fact]
    public void ADelayedTweenStartsAfterItsDelayInGameTime()
    {
        var value = 0f;
        const float DelaySeconds = 0.5f;
        StartTweenFromZeroToEight(newValue => value = newValue).SetDelay(DelaySeconds);
        RunAtHalfSpeed(realSeconds: 1.5f);
        // 1.5 real seconds are 0.75 game seconds, which leaves 0.25 after the delay and a value of
        // 1. A delay in real time would give 2 instead.
        Assert.Equal(ValueRisePerSecond * (1.5f / 2 - DelaySeconds), value);
    }

    [Fact]
    public void ATweenInRealTimeIgnoresTheTimeScale()
    {
        var value = 0f;
        StartTweenFromZeroToEight(newValue => value = newValue).UseRealTime();
        RunAtHalfSpeed(realSeconds: 1.5f);
        // Gives 6, while a tween that follows the time scale would be at 3.
        Assert.Equal(ValueRisePerSecond * 1.5f, value);
    }

    [Fact]
    public void ATweenWithDoubleSpeedProgressesTwiceAsFastAsTheGameTime()
    {
        var value = 0f;
        StartTweenFromZeroToEight(newValue => value = newValue).PlaybackSpeed = 2;
        RunAtHalfSpeed(realSeconds: 1.5f);
        const float GameSeconds = 1.5f / 2;
        // Gives 4 * 2 * 0.75 = 6, which is below the end value of 8, so the result is not cut off
        // by the end of the tween.
        Assert.Equal(ValueRisePerSecond * 2 * GameSeconds, value);
    }

    /// <summary>
    /// The frame length counts as real time, and the time scale halves what the tweens see of it.
    /// For 1.5 seconds, six frames run with 0.125 game seconds each. Times that are no multiple of
    /// 0.25 would be shortened by the cast.
    /// </summary>
    private void RunAtHalfSpeed(float realSeconds)
    {
        const float FrameSeconds = 0.25f;
        Time.TimeScale = 0.5f;
        Engine.RunFrames((int)(realSeconds / FrameSeconds), FrameSeconds);
    }

    [Fact]
    public void CompletingATweenSkipsItsDelay()
    {
        var value = 0f;
        StartTweenFromZeroToEight(newValue => value = newValue).SetDelay(1).Complete();
        // These 0.75 seconds are shorter than the delay, so the value would still be 0 if Complete
        // kept the delay.
        Engine.RunFrames(3, 0.25f);
        Assert.Equal(8, value);
    }

    [Fact]
    public void CompletingAnEndlessTweenHasNoEffect()
    {
        var value = 0f;
        StartTweenFromZeroToEight(newValue => value = newValue).SetLoops(-1).Complete();
        Engine.RunFrames(3, 0.25f);
        // An endless tween has no last state to jump to, so it just plays on: 4 * 0.75 = 3.
        Assert.Equal(ValueRisePerSecond * 0.75f, value);
    }

    /// <summary>
    /// The linear ease makes the value proportional to the time played, which the expected values
    /// of the callers rely on.
    /// </summary>
    private static Tween StartTweenFromZeroToEight(Action<float> setValue) => Tween.AnimateValue(0, 8, 2, setValue).SetEase(Ease.Linear);

    /// <summary>
    /// Follows from the end value 8 and the duration of 2 seconds in StartTweenFromZeroToEight and
    /// must change with them.
    /// </summary>
    private const float ValueRisePerSecond = 8 / 2f;

    [Fact]
    public void ATweenThatThrowsIsKilledWithoutStoppingOthers()
    {
        var (node, updateCount, calls) = (new Node(), 0, new List<string>());
        // Has to match the start of the exception message below, to which the number of the call
        // is added.
        Engine.ExpectedErrorText = "torn ribbon";
        // The counter rises before the exception is thrown, so it counts the attempted updates. A
        // tween that stayed active would raise it in the following frames too.
        Tween
            .AnimateProgress(1, _ => throw new InvalidOperationException($"torn ribbon {++updateCount}"))
            .OnComplete(() => calls.Add("completed"))
            .OnKill(() => calls.Add("killed"));
        // Started after the failing tween, so it would stand still if the exception ended the
        // update of the remaining tweens.
        node.MoveLocalX(10, 1);
        Engine.RunFrames(5, 0.25f);
        Assert.Equal(1, updateCount);
        Assert.Equal(["killed"], calls);
        Assert.Equal(10, node.Position.X);
    }

    /// <summary>Otherwise, the sequence would never end.</summary>
    [Fact]
    public void AnEndlessTweenPlaysOnlyOnceInASequence()
    {
        var (node, isComplete) = (new Node(), false);
        Tween.CreateSequence().Append(node.MoveLocalX(10, 1).SetLoops(-1)).OnComplete(() => isComplete = true);
        // 1.25 seconds are enough for one pass of the move, after which the sequence must
        // complete.
        Engine.RunFrames(5, 0.25f);
        Assert.Equal(10, node.Position.X);
        Assert.True(isComplete);
    }

    [Fact]
    public void APunchEnlargesANodeAndReturnsToItsOriginalScale()
    {
        var node = new Node();
        var maxScale = 0f;
        node.PunchScale(new Vector2(0.2f), 0.4f).OnUpdate(() => maxScale = MathF.Max(maxScale, node.Scale.X));
        Engine.RunFor(1);
        // The peak is 1 + 0.2. The maximum is sampled once per update and can miss the peak
        // slightly, hence the lower limit of 1.18, and the upper limit allows for rounding.
        Assert.InRange(maxScale, 1.18f, 1.201f);
        Assert.Equal(Vector2.One, node.Scale);
    }

    [Fact]
    public void AShakeReturnsToTheOriginalPosition()
    {
        // A position other than zero reveals a shake that ends at the origin instead of at its
        // start.
        var node = new Node { Position = new Vector2(3, 4) };
        node.ShakePosition(new Vector2(5), 0.4f);
        Engine.RunFor(1);
        Assert.Equal(new Vector2(3, 4), node.Position);
    }

    [Fact]
    public void APunchWithoutElasticityNeverSwingsToTheOtherSide()
    {
        var node = new Node();
        var minScale = 1f;
        node.PunchScale(new Vector2(0.2f), 0.4f, elasticity: 0).OnUpdate(() => minScale = MathF.Min(minScale, node.Scale.X));
        Engine.RunFor(1);
        // The minimum starts at the normal scale of 1 and would drop with the first swing below
        // it.
        Assert.Equal(1, minScale);
    }
}
