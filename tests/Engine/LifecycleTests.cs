/*
 * Holds the engine to its order of events: when hooks, waits and tweens run within a frame, what
 * destroying or switching off stops, and when a gap in the clock counts as sleep. Each test sets
 * up nodes, plays frames through Bench.RunFrames or seconds through Bench.RunFor, and compares
 * lists and counts. Time, App and Device are reached as static state, so a test sets the time
 * scale or the start action before the frames that depend on it. The last tests compare world
 * positions and corners across a change of parent, size or camera.
 */
namespace Tests.EngineTests;

public sealed class LifeTests : EngineTest
{
    [Fact]
    public void A_frame_has_one_order()
    {
        var probe = Probe.At(0, 0);
        Assert.Equal(["create"], probe.Heard);
        Bench.RunFrames();
        Assert.Equal(["create", "start", "update", "late"], probe.Heard);

        probe.Heard.Clear();
        async Task Wait(Task step, string name)
        {
            await step;
            probe.Heard.Add(name);
        }
        // What runs at the end of the frame is asked for first, and what runs earliest is asked
        // for last. An engine that went by the order of asking would fail the list below.
        Wait(Async.WaitForEndOfFrame(), "end").FireAndForget();
        Tween.CallAfter(0, () => probe.Heard.Add("tween"));
        Wait(Async.WaitForNextFrame(), "async").FireAndForget();
        Bench.Tap(Middle);
        // Take(6) leaves out what the tap may add after the first whole frame.
        Assert.Equal(["fixed", "update", "async", "tween", "late", "end"], probe.Heard.Take(6));
    }

    [Fact]
    public void What_is_switched_off_rests_and_goes_on_without_a_second_start()
    {
        var parent = new Node { Active = false };
        var probe = Probe.At(0, 0, parent: parent);
        Bench.RunFrames();
        Assert.Equal(["create"], probe.Heard);
        // The expected numbers are totals: two frames on, two off, then two on again give 2 and 4
        // updates, with one start for both rounds.
        foreach (var updates in new[] { 2, 4 })
        {
            parent.SetActive(true);
            Bench.RunFrames(2);
            parent.SetActive(false);
            Bench.RunFrames(2);
            Assert.Equal((1, updates), (probe.Count("start"), probe.Count("update")));
        }
    }

    /// <summary>As an item that is put into a bag which is closed.</summary>
    [Fact]
    public void What_moves_to_where_all_is_switched_off_rests_there()
    {
        var (probe, bag) = (Probe.At(0, 0), new Node { Active = false });
        Bench.RunFrames();
        foreach (var isInBag in new[] { true, false })
        {
            // Cleared in each round, so that the count covers only the two frames after the move.
            probe.Heard.Clear();
            probe.Node.SetParent(isInBag ? bag : null);
            Bench.RunFrames(2);
            Assert.Equal((!isInBag, isInBag ? 0 : 2), (probe.IsRunning, probe.Count("update")));
        }
    }

    [Fact]
    public void A_component_that_is_taken_off_leaves_its_node_alive()
    {
        var probe = Probe.At(0, 0);
        probe.RemoveFromNode();
        // No frame runs in between: the component is gone at once and has heard its destroy, while
        // the node lives on.
        Assert.Equal((false, true, 1), (probe.IsAlive(), probe.Node.IsAlive(), probe.Count("destroy")));
        Assert.Null(probe.Node.GetComponent<Probe>());
    }

    [Fact]
    public void Destroying_takes_effect_inside_the_call()
    {
        var parent = new Node();
        var probe = Probe.At(0, 0, parent: parent);
        var (killed, completed, wentOn) = (0, 0, false);
        probe.Node.ScaleTo(2, 1).OnKill(() => killed++).OnComplete(() => completed++);
        async Task Step()
        {
            // The token ends this wait with an exception when the probe is destroyed, so the next
            // line is not reached.
            await Async.Delay(0.1f, probe.DestroyToken);
            wentOn = true;
        }
        Step().FireAndForget();

        parent.Destroy();
        parent.Destroy();
        Assert.False(probe.IsAlive());
        Assert.True(parent.DestroyToken.IsCancellationRequested);
        // Both are still one after two calls of Destroy, and no frame has run yet.
        Assert.Equal((1, 1), (probe.Count("destroy"), killed));
        Bench.RunFor(2);
        // The probe was destroyed before its first frame, so not even one update may come.
        Assert.Equal((0, false, 0), (completed, wentOn, probe.Count("update")));
    }

    [Fact]
    public void A_failing_hook_or_forgotten_step_is_logged_and_the_frame_goes_on()
    {
        Probe.At(0, 0).EachFrame = () => throw new InvalidOperationException("hook");
        var healthy = Probe.At(0, 0);
        static async Task Fail()
        {
            await Async.WaitForNextFrame();
            throw new InvalidOperationException("step");
        }
        Fail().FireAndForget();
        var frame = Time.FrameNumber;
        // The check of the frame number puts the fault off: thrown at once, it would leave through
        // this call instead of being caught by the frame.
        Async.WaitUntil(() => Time.FrameNumber > frame ? throw new InvalidOperationException("condition") : false).FireAndForget();
        // The next line needs a current context, and what is posted to it must fail in the frame
        // and not here.
        App.SetGameThreadContext();
        SynchronizationContext.Current!.Post(_ => throw new InvalidOperationException("answer"), null);

        // The faults come out together once the frame is over, as one report that must name all
        // four.
        var report = Assert.Throws<PlayException>(() => Bench.RunFrames()).Message;
        Assert.All(["hook", "step", "condition", "answer"], fault => Assert.Contains(fault, report));
        Assert.Equal(1, healthy.Count("late"));
    }

    [Fact]
    public void Chains_of_steps_end_in_the_same_frame_and_a_long_frame_arrives_whole()
    {
        var frames = new List<long>();
        Bench.RunFrames();
        async Task Inner() => await Async.WaitForNextFrame();
        async Task Outer()
        {
            await Inner();
            await Task.CompletedTask;
            frames.Add(Time.FrameNumber);
            await Async.WaitForNextFrame();
            frames.Add(Time.FrameNumber);
        }
        Outer().FireAndForget();
        Bench.RunFrames(3, 0.35f);
        // Outer wakes in frame 2 and again in frame 3; neither the return from Inner nor the
        // finished task costs a frame of its own.
        Assert.Equal([2, 3], frames);
        Assert.Equal(0.35f, Time.DeltaSeconds);
    }

    [Fact]
    public void Time_scale_zero_stops_the_game_but_not_real_time()
    {
        Time.TimeScale = 0;
        var (game, real) = (Async.Delay(0.1f), Async.DelayInRealTime(0.1f));
        // Also while a popup holds the game, a server's time to answer ends.
        var patience = Async.WaitUntil(() => false, timeoutSeconds: 0.1f);
        var (tween, realTween) = (Tween.CallAfter(0.1f, () => { }), Tween.CallAfter(0.1f, () => { }).UseRealTime());
        Bench.RunFor(1);
        Assert.True(patience.IsCompleted);
        // One second is ten times what each of the four needs, so the two still open are held by
        // the time scale alone.
        Assert.Equal((false, true, false, true), (game.IsCompleted, real.IsCompleted, tween.IsComplete, realTween.IsComplete));
    }

    /// <summary>Only a gap between two frames is a sleep: neither a long play nor a window that was put away and has said so.</summary>
    [Fact]
    public void A_sleep_of_the_computer_is_a_pause_that_begins_where_the_last_frame_was()
    {
        var sleeper = new Node("Sleeper").AddComponent<Sleeper>();
        Bench.RunFrames(30, 0.5f);
        Assert.False(App.TryPauseForSleep());
        var asleep = Device.UtcNow;
        Device.AdvanceVirtualTime(60);
        Assert.True(App.TryPauseForSleep());
        // The pause must be told with the time of the last frame, although the clock has moved on
        // by then; only the return carries the present time.
        Assert.Equal([(true, asleep), (false, asleep.AddSeconds(60))], sleeper.Told);
        Assert.False(App.TryPauseForSleep());

        App.SetPaused(true);
        Device.AdvanceVirtualTime(60);
        Assert.False(App.TryPauseForSleep());
        App.SetPaused(false);
        Assert.False(App.TryPauseForSleep());
        // Two entries come from the sleep and two from SetPaused; a sleep found on top of the
        // pause would add more.
        Assert.Equal(4, sleeper.Told.Count);
    }

    /// <summary>One more frame, or a word of her return, and it would take the time away for played.</summary>
    [Theory]
    [InlineData("put away")]
    [InlineData("asleep")]
    [InlineData("left on screen")]
    public void AGameThatMayNotGoOnEndsWhereItWasLeftAndAnotherBegins(string how)
    {
        var (sleeper, probe, begun) = (new Node("Sleeper").AddComponent<Sleeper>(), Probe.At(0, 0), 0);
        (sleeper.MayGoOn, App.StartGame) = (false, () => begun++);
        // A single frame of 61 seconds gives the one update that is counted at the end.
        Bench.RunFrames(1, 61);
        var left = Device.UtcNow;
        if (how == "left on screen")
        {
            // No clock is moved by hand in this case: the first input after the long frame must
            // end the game before the probe gets a second update.
            Pointer.QueueAction(PointerAction.Move, Middle);
            Bench.RunFrames();
        }
        else
        {
            App.SetPaused(how == "put away");
            Device.AdvanceVirtualTime(61);
            App.TryPauseForSleep();
            App.SetPaused(false);
        }
        // No entry with false follows, so the listener is not told of a return.
        Assert.Equal([(true, left)], sleeper.Told);
        Assert.Equal((1, 1, true, false), (begun, probe.Count("update"), sleeper.IsDestroyed, App.IsPaused));
    }

    [Fact]
    public void A_new_parent_keeps_either_the_place_on_screen_or_the_local_values()
    {
        var parent = new Node
        {
            Position = new Vector2(10, 0),
            Scale = new Vector2(2),
            Rotation = 90,
            Size = new Vector2(100),
        };
        // The first node is anchored to a corner of its parent, so keeping its place also means
        // making up for the anchor's offset; the second has only its local position to carry over.
        var (stays, follows) = (
            new Node
            {
                Position = new Vector2(1, 0),
                AnchorMin = Vector2.One,
                AnchorMax = Vector2.One,
            },
            new Node { Position = new Vector2(1, 0) }
        );
        stays.SetParent(parent);
        follows.SetParent(parent, keepWorldTransform: false);
        AssertNear(new Vector2(1, 0), stays.WorldPosition);
        AssertNear(Vector2.One, stays.WorldScale);
        // Scale 2 makes (1, 0) into (2, 0), the turn by 90 degrees makes that (0, 2), and the
        // parent's place adds (10, 0).
        AssertNear(new Vector2(10, 2), follows.WorldPosition);
        Assert.Throws<InvalidOperationException>(() => parent.SetParent(stays));
    }

    /// <summary>As an item does that flies from its cell to a popup, which may still be scaled to nothing.</summary>
    [Fact]
    public void Under_a_new_parent_it_looks_the_same_and_a_flat_one_does_not_spoil_it()
    {
        var (from, to) = (new Node { Scale = new Vector2(3), Rotation = 20 }, new Node { Scale = new Vector2(0.5f), Rotation = -70 });
        var item = new Node("Item", from)
        {
            Position = new Vector2(7, 5),
            Size = new Vector2(40, 20),
            Rotation = 30,
        };
        var before = item.GetWorldCorners();
        // To look the same, the item needs a scale of 3 / 0.5 = 6 and a rotation of 20 + 30 + 70 =
        // 120 below its new parent.
        item.SetParent(to);
        foreach (var (old, now) in before.Zip(item.GetWorldCorners()))
            AssertNear(old, now);

        foreach (var flat in new Vector2[] { new(0, 1), new(1, 0), Vector2.Zero })
        {
            // Set before both moves, so that the item is taken out of a flat parent as well as put
            // into one. The scale goes back to 1 before the corners are read, as a flat parent
            // would hide a broken local value.
            to.Scale = flat;
            item.SetParent(from);
            item.SetParent(to);
            to.Scale = Vector2.One;
            Assert.All(item.GetWorldCorners(), corner => Assert.True(float.IsFinite(corner.Length())));
        }
    }

    [Fact]
    public void Stretched_children_follow_their_parent()
    {
        var parent = new Node { Size = new Vector2(100) };
        var child = new Node("Child", parent);
        child.Stretch(new Edges(10, 20, 30, 40));
        AssertNear(new Vector2(60, 40), child.Size);
        parent.Size = new Vector2(200);
        // The parent now spans -100 to 100, so the edges give -100 + 10 and 100 - 30 across, and
        // -100 + 40 and 100 - 20 in height. Stretch is not called again.
        Assert.Equal([new(-90, -60), new(-90, 80), new(70, 80), new(70, -60)], child.GetWorldCorners());
    }

    [Fact]
    public void The_screen_space_follows_a_zooming_camera()
    {
        var camera = new Node().AddComponent<Camera>();
        var corner = new Node("Corner", Probe.NewScreen()) { Position = new Vector2(500, 1000) };
        var before = Camera.WorldToScreen(corner.WorldPosition);
        camera.Zoom(3, 0.2f);
        camera.Node.Move(new Vector2(4, 30), 0.2f);
        // Half of the 0.2 seconds, so zoom and move are both under way when the corner is
        // compared.
        Bench.RunFor(0.1f);
        AssertNear(before, Camera.WorldToScreen(corner.WorldPosition));
    }

    private sealed class Sleeper : Component, IAppListener
    {
        public List<(bool IsAsleep, DateTime At)> Told { get; } = [];
        public bool MayGoOn { get; set; } = true;

        /// <summary>
        /// The answer comes from a property, so that a test can forbid going on before it plays its
        /// frames.
        /// </summary>
        bool IAppListener.CanContinue() => MayGoOn;

        /// <summary>
        /// Reads the clock during the call, which lets the tests see what time the engine shows to
        /// a listener.
        /// </summary>
        public void OnApplicationPause(bool paused) => Told.Add((paused, Device.UtcNow));
    }
}
