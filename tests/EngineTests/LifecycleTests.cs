/*
 * Checks in which order a frame calls components, async methods and tweens, and what happens to
 * them when nodes are deactivated, moved to another parent or destroyed. Other tests cover errors,
 * pauses, sleep of the computer, and the geometry of nodes. Time passes in frames through
 * Engine.RunFrames and Engine.RunFor, or without any frame through Device.AdvanceVirtualTime.
 * ComponentCallRecorder lists the calls that a component receives, and PauseListener lists the
 * pauses with their times. Some tests change static state such as Time.TimeScale and
 * App.RestartCallback, so a test relies on finding the normal values at its start.
 */
namespace Tests.EngineTests;

public sealed class LifecycleTests : EngineTestBase
{
    [Fact]
    public void TheCallsOfAFrameAlwaysHaveTheSameOrder()
    {
        var component = ComponentCallRecorder.Create(x: 0, y: 0);
        // A component is told of its creation immediately, before any frame runs.
        Assert.Equal(["create"], component.CallNames);
        Engine.RunFrames();
        // The first fixed update is due in the second frame.
        Assert.Equal(["create", "start", "update", "late"], component.CallNames);

        component.CallNames.Clear();
        // The three steps are registered in another order (end, tween, async) than the one in
        // which they must run. The result therefore depends on the phases of the frame and not on
        // the order of registration.
        RecordEndOf(Async.WaitForEndOfFrame(), "end").FireAndForget();
        Tween.CallAfter(0, () => component.CallNames.Add("tween"));
        RecordEndOf(Async.WaitForNextFrame(), "async").FireAndForget();
        Engine.RunFrames();
        Assert.Equal(["fixed", "update", "async", "tween", "late", "end"], component.CallNames);

        async Task RecordEndOf(Task step, string name)
        {
            await step;
            component.CallNames.Add(name);
        }
    }

    [Fact]
    public void AComponentOfAnInactiveNodeIsNeitherStartedNorUpdated()
    {
        // The component's own node is not deactivated. The inactive parent alone must prevent the
        // start, while the creation is still reported.
        var component = ComponentCallRecorder.Create(x: 0, y: 0, parent: new Node { Active = false });
        Engine.RunFrames();
        Assert.Equal(["create"], component.CallNames);
    }

    [Fact]
    public void AComponentThatIsActivatedAgainIsUpdatedButNotStartedAgain()
    {
        var parent = new Node { Active = false };
        var component = ComponentCallRecorder.Create(x: 0, y: 0, parent: parent);
        ActivateForTwoFrames();
        Assert.Equal(1, component.CountCalls("start"));
        Assert.Equal(2, component.CountCalls("update"));

        ActivateForTwoFrames();
        Assert.Equal(1, component.CountCalls("start"));
        // Both active phases add two updates. The inactive frames after them must add none, or the
        // sum would be higher than 4.
        Assert.Equal(2 + 2, component.CountCalls("update"));

        void ActivateForTwoFrames()
        {
            parent.SetActive(true);
            Engine.RunFrames(2);
            parent.SetActive(false);
            Engine.RunFrames(2);
        }
    }

    [Fact]
    public void AComponentIsNotUpdatedWhileItHasAnInactiveParent()
    {
        var (component, inactiveParent) = (ComponentCallRecorder.Create(x: 0, y: 0), new Node { Active = false });
        Engine.RunFrames();

        // Only the new parent is inactive, so IsActiveAndEnabled has to take the parents into
        // account and not just the component's own node.
        component.Node.SetParent(inactiveParent);
        component.CallNames.Clear();
        Engine.RunFrames(2);
        Assert.False(component.IsActiveAndEnabled);
        Assert.Equal(0, component.CountCalls("update"));

        component.Node.SetParent(null);
        Engine.RunFrames(2);
        Assert.True(component.IsActiveAndEnabled);
        Assert.Equal(2, component.CountCalls("update"));
    }

    [Fact]
    public void RemovingAComponentDestroysItButNotItsNode()
    {
        var component = ComponentCallRecorder.Create(x: 0, y: 0);
        // No frame runs before the assertions, so the component must be destroyed within this call
        // and not at the end of a frame.
        component.RemoveFromNode();
        Assert.False(component.IsAlive());
        Assert.True(component.Node.IsAlive());
        Assert.Equal(1, component.CountCalls("destroy"));
        Assert.Null(component.Node.GetComponent<ComponentCallRecorder>());
    }

    [Fact]
    public void DestroyingANodeDestroysTheComponentsOfItsChildrenOnce()
    {
        var parent = new Node();
        var component = ComponentCallRecorder.Create(x: 0, y: 0, parent: parent);
        parent.Destroy();
        // Destroying a node again must have no effect. Otherwise "destroy" would be counted twice
        // below.
        parent.Destroy();
        Assert.False(component.IsAlive());
        Assert.Equal(1, component.CountCalls("destroy"));
        Engine.RunFor(2);
        Assert.Equal(0, component.CountCalls("update"));
    }

    [Fact]
    public void DestroyingANodeKillsTheTweensOfItsChildrenWithoutCompletingThem()
    {
        var parent = new Node();
        var (killedTweens, completedTweens) = (0, 0);
        // The tween belongs to the child, but only the parent is destroyed. OnKill must be called
        // during Destroy, because its count is checked before another frame runs.
        new Node("Child", parent).ScaleTo(2, 1).OnKill(() => killedTweens++).OnComplete(() => completedTweens++);
        parent.Destroy();
        Assert.Equal(1, killedTweens);
        Engine.RunFor(2);
        Assert.Equal(0, completedTweens);
    }

    [Fact]
    public void DestroyingANodeCancelsTheAsyncMethodsOfItsChildren()
    {
        var parent = new Node();
        var (child, hasContinued) = (new Node("Child", parent), false);
        // An async method runs up to its first incomplete await at once, so the delay is already
        // waiting with the child's token when the parent is destroyed.
        WaitAndContinue().FireAndForget();
        parent.Destroy();
        Assert.True(parent.DestroyToken.IsCancellationRequested);
        Engine.RunFor(2);
        Assert.False(hasContinued);

        async Task WaitAndContinue()
        {
            // Destroying the parent must also cancel the token of the child. The delay then ends
            // with a cancellation, and the next line is not reached.
            await Async.Delay(0.1f, child.DestroyToken);
            hasContinued = true;
        }
    }

    [Fact]
    public void ExceptionsInComponentsAndAsyncMethodsAreLoggedAndDoNotStopTheFrame()
    {
        ThrowInComponent("update");
        var otherComponent = ComponentCallRecorder.Create(x: 0, y: 0);
        ThrowInAsyncMethod("async method").FireAndForget();
        ThrowInWaitingCondition("condition");
        ThrowInCallback("callback");

        // The four errors come from an update, a continued async method, a polled condition and a
        // posted callback. They all occur in this one frame, and the exception that RunFrames
        // throws must name them together, so the first one may not hide the others.
        var report = Assert.Throws<HeadlessGameException>(() => Engine.RunFrames()).Message;
        Assert.All(["update", "async method", "condition", "callback"], error => Assert.Contains(error, report));
        // The errors did not stop the frame, so its late updates were called too.
        Assert.Equal(1, otherComponent.CountCalls("late"));

        static void ThrowInComponent(string message) =>
            ComponentCallRecorder.Create(x: 0, y: 0).ActionOnUpdate = () => throw new InvalidOperationException(message);

        static async Task ThrowInAsyncMethod(string message)
        {
            await Async.WaitForNextFrame();
            throw new InvalidOperationException(message);
        }

        static void ThrowInWaitingCondition(string message)
        {
            // WaitUntil may check its condition immediately. The condition throws only when the
            // frame number has increased, so the error occurs within the frame and not in this
            // call.
            var frame = Time.FrameNumber;
            Async.WaitUntil(() => Time.FrameNumber > frame ? throw new InvalidOperationException(message) : false).FireAndForget();
        }

        static void ThrowInCallback(string message)
        {
            // This makes the engine's context the current one. With another context, the callback
            // might not run in the engine's frame, and with none, Post could not be called at all.
            App.RestoreSynchronizationContext();
            SynchronizationContext.Current!.Post(_ => throw new InvalidOperationException(message), null);
        }
    }

    [Fact]
    public void AnAsyncMethodContinuesInTheFrameInWhichTheAwaitedOneEnds()
    {
        var framesOfContinuation = new List<long>();
        Engine.RunFrames();
        var firstFrame = Time.FrameNumber;
        AwaitOtherMethodAndThenOneFrame().FireAndForget();
        // If the first frame has number 10, the awaited method ends in frame 11. Its caller must
        // continue in frame 11 too and, after one more wait, in frame 12. The third frame gives a
        // late continuation the time to appear with a wrong number.
        Engine.RunFrames(3);
        Assert.Equal([firstFrame + 1, firstFrame + 2], framesOfContinuation);

        async Task AwaitOtherMethodAndThenOneFrame()
        {
            await EndInNextFrame();
            // Awaiting a completed task takes no additional frame.
            await Task.CompletedTask;
            framesOfContinuation.Add(Time.FrameNumber);
            await Async.WaitForNextFrame();
            framesOfContinuation.Add(Time.FrameNumber);
        }

        static async Task EndInNextFrame() => await Async.WaitForNextFrame();
    }

    [Fact]
    public void TheTimeOfALongFrameIsNotShortened()
    {
        const float LongFrameSeconds = 0.35f;
        Engine.RunFrames(1, LongFrameSeconds);
        // An upper limit for the length of a frame would make this value smaller than 0.35.
        Assert.Equal(LongFrameSeconds, Time.DeltaSeconds);
    }

    [Fact]
    public void OnlyDelaysAndTweensInRealTimeContinueWhileTheGameTimeIsStopped()
    {
        Time.TimeScale = 0;
        var delay = Async.Delay(0.1f);
        var tween = Tween.CallAfter(0.1f, () => { });
        var realDelay = Async.DelayInRealTime(0.1f);
        var realTween = Tween.CallAfter(0.1f, () => { }).UseRealTime();
        // A popup may stop the game time, so the timeout is measured in real time.
        var timeout = Async.WaitUntil(() => false, timeoutSeconds: 0.1f);
        // This is ten times as long as the waiting times above, so whatever is still incomplete
        // afterwards depends on the stopped game time.
        Engine.RunFor(1);
        Assert.False(delay.IsCompleted);
        Assert.False(tween.IsComplete);
        Assert.True(realDelay.IsCompleted);
        Assert.True(realTween.IsComplete);
        Assert.True(timeout.IsCompleted);
    }

    [Fact]
    public void SlowFramesDoNotCountAsSleepOfTheComputerEvenIfTheyTakeLongTogether()
    {
        // Together the frames take 15 seconds, but no gap between two of them is longer than half
        // a second. Sleep must not be recognized by a sum over several frames.
        Engine.RunFrames(30, 0.5f);
        Assert.False(App.TryNotifyListenersOfComputerSleep());
    }

    [Fact]
    public void SleepOfTheComputerIsReportedToTheGameAsOnePause()
    {
        const int SecondsOfSleep = 60;
        var listener = new Node("Listener").AddComponent<PauseListener>();
        Engine.RunFrames();
        var startOfSleep = Device.UtcNow;
        // No frames run while the computer is asleep.
        Device.AdvanceVirtualTime(SecondsOfSleep);
        Assert.True(App.TryNotifyListenersOfComputerSleep());
        // The listener reads Device.UtcNow itself. While the pause is reported, the clock must
        // therefore show the time of the last frame, and only for the end of the pause the current
        // time, 60 seconds later. This lets the game treat the sleep like a normal pause.
        Assert.Equal(
            [(IsPaused: true, Time: startOfSleep), (IsPaused: false, Time: startOfSleep.AddSeconds(SecondsOfSleep))],
            listener.PauseNotifications
        );
        Assert.False(App.TryNotifyListenersOfComputerSleep());
    }

    [Fact]
    public void TheTimeDuringWhichAWindowIsMinimizedDoesNotCountAsSleep()
    {
        var listener = new Node("Listener").AddComponent<PauseListener>();
        const int MinimizedSeconds = 60;
        App.SetPaused(true);
        Device.AdvanceVirtualTime(MinimizedSeconds);
        Assert.False(App.TryNotifyListenersOfComputerSleep());
        App.SetPaused(false);
        // The minimized time must not be discovered afterwards either, or the game would receive a
        // second pause for the same absence.
        Assert.False(App.TryNotifyListenersOfComputerSleep());
        Assert.Equal([true, false], listener.PauseNotifications.Select(notification => notification.IsPaused));
    }

    /// <summary>
    /// One second above 60, so that a limit of one minute is exceeded and not just reached.
    /// </summary>
    private const int MoreThanAMinute = 61;

    [Fact]
    public void AGameThatMustNotContinueAfterAnAbsenceRestartsWhenItsWindowIsRestored() =>
        AssertGameRestartsIfItCannotContinue(() =>
        {
            App.SetPaused(true);
            Device.AdvanceVirtualTime(MoreThanAMinute);
            // A minimized window does not count as sleep, so this call reports nothing and the
            // restart has to come from the next line.
            App.TryNotifyListenersOfComputerSleep();
            App.SetPaused(false);
        });

    [Fact]
    public void AGameThatMustNotContinueAfterAnAbsenceRestartsWhenTheComputerWakesUp() =>
        AssertGameRestartsIfItCannotContinue(() =>
        {
            // The window was not paused before, so the absence can be recognized only by the time
            // that passed without a frame.
            Device.AdvanceVirtualTime(MoreThanAMinute);
            App.TryNotifyListenersOfComputerSleep();
            // When the computer wakes up, the window may also report that it is visible again. This must not start a second game.
            App.SetPaused(false);
        });

    [Fact]
    public void AGameThatMustNotContinueAfterAnAbsenceRestartsAtTheFirstInputAfterAMinute() =>
        AssertGameRestartsIfItCannotContinue(secondsWithoutInput: MoreThanAMinute, letPlayerReturn: () =>
        {
            // The absence is the long frame that was run before this callback. The queued movement
            // is the first input after it and is handled in the next frame.
            Pointer.QueueAction(PointerAction.Move, ScreenCenter);
            Engine.RunFrames();
        });

    /// <summary>
    /// Asserts that a new game replaces the old one after a long absence. The old game gets no further update, because it would count the
    /// absence as playing time.
    /// </summary>
    /// <param name="secondsWithoutInput">The length of the only frame before the player returns.</param>
    private void AssertGameRestartsIfItCannotContinue(Action letPlayerReturn, float secondsWithoutInput = HeadlessEngine.FrameSeconds)
    {
        // The listener refuses to continue the game after an absence, and the callback only counts
        // the restarts instead of starting a real game.
        var (listener, component, startedGames) = (
            new Node("Listener").AddComponent<PauseListener>(),
            ComponentCallRecorder.Create(x: 0, y: 0),
            0
        );
        (listener.CanContinueGame, App.RestartCallback) = (false, () => startedGames++);
        // This frame gives the component the only update that it may receive, and the absence
        // begins when the frame ends.
        Engine.RunFrames(1, secondsWithoutInput);
        var startOfAbsence = Device.UtcNow;
        letPlayerReturn();
        // The end of the pause is not reported, because the old game is destroyed instead of being
        // continued.
        Assert.Equal([(true, startOfAbsence)], listener.PauseNotifications);
        Assert.True(listener.IsDestroyed);
        // The count must still be 1 from the frame before the absence, even if the player's return
        // has run another frame.
        Assert.Equal(1, component.CountCalls("update"));
        Assert.Equal(1, startedGames);
        // The paused state must end with the old game, or the new one would begin paused.
        Assert.False(App.IsPaused);
    }

    [Fact]
    public void ANodeKeepsItsPositionInTheWorldWhenItGetsANewParent()
    {
        var node = new Node
        {
            Position = new Vector2(1, 0),
            // The position is measured from the parent's upper right corner.
            AnchorMin = Vector2.One,
            AnchorMax = Vector2.One,
        };
        // The position, rotation and scale of the node must be converted into those of the parent.
        // As the parent doubles everything, a world scale of 1 needs a local scale of 0.5.
        node.SetParent(CreateRotatedAndScaledParent());
        AssertNear(new Vector2(1, 0), node.WorldPosition);
        AssertNear(Vector2.One, node.WorldScale);
    }

    [Fact]
    public void ANodeCanKeepItsLocalPositionWhenItGetsANewParent()
    {
        var node = new Node { Position = new Vector2(1, 0) };
        node.SetParent(CreateRotatedAndScaledParent(), keepWorldTransform: false);
        // The parent rotates the local position (1, 0) by 90° and doubles it.
        AssertNear(new Vector2(10, 0) + new Vector2(0, 2), node.WorldPosition);
    }

    /// <summary>
    /// The parent's position, scale and rotation all change the result, so none of them can be
    /// ignored unnoticed. The size matters for a child with other anchors: it puts the upper right
    /// corner 50 units from the middle in both directions.
    /// </summary>
    private static Node CreateRotatedAndScaledParent() =>
        new()
        {
            Position = new Vector2(10, 0),
            Scale = new Vector2(2),
            Rotation = 90,
            Size = new Vector2(100),
        };

    [Fact]
    public void ANodeCannotBecomeTheChildOfItsOwnChild()
    {
        var parent = new Node();
        var child = new Node("Child", parent);
        // With such a loop, following the parents of a node would never reach a root.
        Assert.Throws<InvalidOperationException>(() => parent.SetParent(child));
    }

    [Fact]
    public void ANodeKeepsItsCornersUnderAParentWithAnotherScaleAndRotation()
    {
        var (from, to) = (new Node { Scale = new Vector2(3), Rotation = 20 }, new Node { Scale = new Vector2(0.5f), Rotation = -70 });
        var item = new Node("Item", from)
        {
            Position = new Vector2(7, 5),
            Size = new Vector2(40, 20),
            Rotation = 30,
        };
        var before = item.GetWorldCorners();
        // The item's scale in the world is 3 and its rotation is 20 + 30 = 50°. Under the new
        // parent it needs a local scale of 3 / 0.5 = 6 and a local rotation of 50 + 70 = 120°.
        item.SetParent(to);
        foreach (var (old, now) in before.Zip(item.GetWorldCorners()))
            AssertNear(old, now);
    }

    /// <summary>An opening popup may still have a scale of 0 when an item flies to it.</summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(1, 0)]
    [InlineData(0, 0)]
    public void AParentWithScaleZeroDoesNotMakeTheCornersOfANodeInfinite(float scaleX, float scaleY)
    {
        var (board, popup) = (new Node(), new Node());
        var item = new Node("Item", popup) { Position = new Vector2(7, 5), Size = new Vector2(40, 20) };
        popup.Scale = new Vector2(scaleX, scaleY);
        item.SetParent(board);
        // To keep its size, the item would need an infinite scale.
        item.SetParent(popup);
        // At scale 0, the popup could hide a bad local value of the item. At its normal scale, an
        // infinite value would reach the corners.
        popup.Scale = Vector2.One;
        // The length is finite only if both coordinates are, so this also finds values that are
        // not a number.
        Assert.All(item.GetWorldCorners(), corner => Assert.True(float.IsFinite(corner.Length())));
    }

    [Fact]
    public void AStretchedNodeKeepsItsDistancesToTheEdgesOfItsParent()
    {
        const float Left = 10,
            Top = 20,
            Right = 30,
            Bottom = 40;
        var parent = new Node { Size = new Vector2(100) };
        var child = new Node("Child", parent);
        child.Stretch(new EdgeDistances(Left, Top, Right, Bottom));
        // The child is 100 - 10 - 30 = 60 wide and 100 - 20 - 40 = 40 high.
        AssertNear(new Vector2(100 - Left - Right, 100 - Top - Bottom), child.Size);

        // Stretch is not called again, so the child has to follow the new size of its parent by
        // itself.
        parent.Size = new Vector2(200);
        // The corners begin at the lower left and go clockwise. The parent now reaches from -100
        // to 100, so the child reaches from -90 to 70 horizontally and from -60 to 80 vertically.
        Assert.Equal(
            [new(-100 + Left, -100 + Bottom), new(-100 + Left, 100 - Top), new(100 - Right, 100 - Top), new(100 - Right, -100 + Bottom)],
            child.GetWorldCorners()
        );
    }

    [Fact]
    public void NodesInScreenSpaceDoNotMoveOnTheScreenWhenTheCameraZooms()
    {
        var camera = new Node().AddComponent<Camera>();
        var corner = new Node("Corner", ComponentCallRecorder.CreateScreenRoot()) { Position = new Vector2(500, 1000) };
        var before = Camera.WorldToScreen(corner.WorldPosition);
        camera.Zoom(3, 0.2f);
        camera.Node.Move(new Vector2(4, 30), 0.2f);
        // The zoom and the movement are still in progress at this time. The node must keep its
        // place during the animation and not only after it.
        Engine.RunFor(0.1f);
        AssertNear(before, Camera.WorldToScreen(corner.WorldPosition));
    }

    private sealed class PauseListener : Component, IAppListener
    {
        public List<(bool IsPaused, DateTime Time)> PauseNotifications { get; } = [];
        public bool CanContinueGame { get; set; } = true;

        /// <summary>
        /// With false, a long absence ends in a restart through App.RestartCallback instead of a
        /// continued game.
        /// </summary>
        bool IAppListener.CanContinueAfterPlayerAbsence() => CanContinueGame;

        /// <summary>
        /// The time is read during the call, so the tests can see which time the clock shows the
        /// game at that moment.
        /// </summary>
        public void OnApplicationPause(bool paused) => PauseNotifications.Add((paused, Device.UtcNow));
    }
}
