/*
 * Pins down the rules by which nodes, components, tweens and async waits live from frame to frame.
 * A test builds a small tree, moves time on with Bench.Frames, counted in frames, or Bench.Step,
 * counted in seconds, and compares what was heard with the expected order or count. Probe keeps
 * its calls by name in Heard, and Sleeper keeps the pauses it is told of with their times. The
 * later tests check how place, scale and corners follow a parent or a camera.
 */
namespace Tests.EngineTests;

public sealed class LifeTests : EngineTest
{
    [Fact]
    public void A_frame_has_one_order()
    {
        var probe = Probe.At(0, 0);
        // Creation is heard at once, before a frame has run; the start waits for the first frame.
        Assert.Equal(["create"], probe.Heard);
        Bench.Frames();
        Assert.Equal(["create", "start", "update", "late"], probe.Heard);

        probe.Heard.Clear();
        async Task Wait(Task step, string name)
        {
            await step;
            probe.Heard.Add(name);
        }
        // The waits are begun as end, tween, async, but must be heard as async, tween, end. So the
        // phase of the frame decides, and not who came first.
        Wait(Async.EndOfFrame(), "end").Forget();
        Tween.After(0, () => probe.Heard.Add("tween"));
        Wait(Async.NextFrame(), "async").Forget();
        Bench.Tap(Middle);
        Assert.Equal(["fixed", "update", "async", "tween", "late", "end"], probe.Heard.Take(6));
    }

    [Fact]
    public void What_is_switched_off_rests_and_goes_on_without_a_second_start()
    {
        var parent = new Node { Active = false };
        var probe = Probe.At(0, 0, parent: parent);
        Bench.Frames();
        Assert.Equal(["create"], probe.Heard);
        // Heard is not cleared between the rounds, so the updates add up, two for each time the
        // parent is on, while the start stays at one.
        foreach (var updates in new[] { 2, 4 })
        {
            parent.SetActive(true);
            Bench.Frames(2);
            parent.SetActive(false);
            Bench.Frames(2);
            Assert.Equal((1, updates), (probe.Count("start"), probe.Count("update")));
        }
    }

    /// <summary>As an item that is put into a bag which is closed.</summary>
    [Fact]
    public void What_moves_to_where_all_is_switched_off_rests_there()
    {
        var (probe, bag) = (Probe.At(0, 0), new Node { Active = false });
        Bench.Frames();
        foreach (var isInBag in new[] { true, false })
        {
            probe.Heard.Clear();
            probe.Node.SetParent(isInBag ? bag : null);
            Bench.Frames(2);
            Assert.Equal((!isInBag, isInBag ? 0 : 2), (probe.IsRunning, probe.Count("update")));
        }
    }

    [Fact]
    public void A_component_that_is_taken_off_leaves_its_node_alive()
    {
        var probe = Probe.At(0, 0);
        probe.Remove();
        Assert.Equal((false, true, 1), (probe.IsAlive(), probe.Node.IsAlive(), probe.Count("destroy")));
        Assert.Null(probe.Node.Get<Probe>());
    }

    [Fact]
    public void Destroying_takes_effect_inside_the_call()
    {
        var parent = new Node();
        var probe = Probe.At(0, 0, parent: parent);
        var (killed, completed, wentOn) = (0, 0, false);
        probe.Node.ScaleTo(2, 1).OnKill(() => killed++).OnComplete(() => completed++);
        // The step hangs on the life of the probe: once that is cancelled, the await throws and
        // wentOn stays false.
        async Task Step()
        {
            await Async.Delay(0.1f, probe.Life);
            wentOn = true;
        }
        Step().Forget();

        parent.Destroy();
        // The second call must change nothing: destroy and kill are still counted once below.
        parent.Destroy();
        Assert.False(probe.IsAlive());
        Assert.True(parent.Life.IsCancellationRequested);
        Assert.Equal((1, 1), (probe.Count("destroy"), killed));
        // Two seconds are more than the delay of 0.1 and the tween of 1 need, so whatever had
        // survived would show here.
        Bench.Step(2);
        Assert.Equal((0, false, 0), (completed, wentOn, probe.Count("update")));
    }

    [Fact]
    public void A_failing_hook_or_forgotten_step_is_logged_and_the_frame_goes_on()
    {
        Probe.At(0, 0).EachFrame = () => throw new InvalidOperationException("hook");
        // Made after the failing probe, so its late call shows that the frame went on past the
        // fault.
        var healthy = Probe.At(0, 0);
        static async Task Fail()
        {
            await Async.NextFrame();
            throw new InvalidOperationException("step");
        }
        Fail().Forget();
        var frame = Time.Frame;
        // The condition gives false in the current frame and throws only in a later one, so the
        // fault arises inside a frame and not in this call.
        Async.Until(() => Time.Frame > frame ? throw new InvalidOperationException("condition") : false).Forget();
        App.ClaimThread();
        SynchronizationContext.Current!.Post(_ => throw new InvalidOperationException("answer"), null);

        var report = Assert.Throws<PlayException>(() => Bench.Frames()).Message;
        Assert.All(["hook", "step", "condition", "answer"], fault => Assert.Contains(fault, report));
        Assert.Equal(1, healthy.Count("late"));
    }

    [Fact]
    public void Chains_of_steps_end_in_the_same_frame_and_a_long_frame_arrives_whole()
    {
        var frames = new List<long>();
        Bench.Frames();
        async Task Inner() => await Async.NextFrame();
        async Task Outer()
        {
            // One frame has been run before, so this wait ends in frame 2. If handing back from
            // Inner to Outer cost a frame, the numbers would be 3 and 4.
            await Inner();
            await Task.CompletedTask;
            frames.Add(Time.Frame);
            await Async.NextFrame();
            frames.Add(Time.Frame);
        }
        Outer().Forget();
        Bench.Frames(3, 0.35f);
        Assert.Equal([2, 3], frames);
        Assert.Equal(0.35f, Time.Delta);
    }

    [Fact]
    public void Time_scale_zero_stops_the_game_but_not_real_time()
    {
        Time.Scale = 0;
        var (game, real) = (Async.Delay(0.1f), Async.RealDelay(0.1f));
        // Also while a popup holds the game, a server's time to answer ends.
        var patience = Async.Until(() => false, timeout: 0.1f);
        var (tween, realTween) = (Tween.After(0.1f, () => { }), Tween.After(0.1f, () => { }).RealTime());
        Bench.Step(1);
        // IsCompleted is also true for a task that failed or was cancelled, so this says only that
        // the wait ended, not how.
        Assert.True(patience.IsCompleted);
        Assert.Equal((false, true, false, true), (game.IsCompleted, real.IsCompleted, tween.IsComplete, realTween.IsComplete));
    }

    /// <summary>Only a gap between two frames is a sleep: neither a long play nor a window that was put away and has said so.</summary>
    [Fact]
    public void A_sleep_of_the_computer_is_a_pause_that_begins_where_the_last_frame_was()
    {
        var sleeper = new Node("Sleeper").Add<Sleeper>();
        // These are 15 seconds of play, but in frames of half a second, so no gap between two of
        // them is a sleep.
        Bench.Frames(30, 0.5f);
        Assert.False(App.NoticeSleep());
        var asleep = Device.UtcNow;
        Device.Advance(60);
        Assert.True(App.NoticeSleep());
        // The clock already stands 60 seconds later, yet the listener must read the old time while
        // it is told of the pause, and the new one when it is told of the return.
        Assert.Equal([(true, asleep), (false, asleep.AddSeconds(60))], sleeper.Told);
        Assert.False(App.NoticeSleep());

        App.SetPaused(true);
        Device.Advance(60);
        Assert.False(App.NoticeSleep());
        App.SetPaused(false);
        Assert.False(App.NoticeSleep());
        Assert.Equal(4, sleeper.Told.Count);
    }

    /// <summary>One more frame, or a word of her return, and it would take the time away for played.</summary>
    [Theory]
    [InlineData("put away")]
    [InlineData("asleep")]
    [InlineData("left on screen")]
    public void AGameThatMayNotGoOnEndsWhereItWasLeftAndAnotherBegins(string how)
    {
        var (sleeper, probe, begun) = (new Node("Sleeper").Add<Sleeper>(), Probe.At(0, 0), 0);
        (sleeper.MayGoOn, App.Boot) = (false, () => begun++);
        Bench.Frames(1, 61);
        var left = Device.UtcNow;
        if (how == "left on screen")
        {
            Pointer.Queue(PointerAction.Move, Middle);
            Bench.Frames();
        }
        else
        {
            // When put away, the pause is open and the end comes as it is lifted. When asleep,
            // this call pauses nothing, and the gap in the clock is left for NoticeSleep to find.
            App.SetPaused(how == "put away");
            Device.Advance(61);
            App.NoticeSleep();
            App.SetPaused(false);
        }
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
        follows.SetParent(parent, keepWorld: false);
        AssertNear(new Vector2(1, 0), stays.WorldPosition);
        AssertNear(Vector2.One, stays.WorldScale);
        // The local (1, 0) is doubled to (2, 0), turned by 90 degrees to (0, 2) and moved by (10,
        // 0).
        AssertNear(new Vector2(10, 2), follows.WorldPosition);
        // The node stays is already below parent, so this would close a ring.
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
        var before = item.WorldCorners();
        item.SetParent(to);
        foreach (var (old, now) in before.Zip(item.WorldCorners()))
            AssertNear(old, now);

        foreach (var flat in new Vector2[] { new(0, 1), new(1, 0), Vector2.Zero })
        {
            // Keeping the look means dividing by the parent's scale, which 0 does not allow. The
            // item both leaves and enters the flat parent, and no infinity or NaN may remain in it
            // afterwards.
            to.Scale = flat;
            item.SetParent(from);
            item.SetParent(to);
            to.Scale = Vector2.One;
            Assert.All(item.WorldCorners(), corner => Assert.True(float.IsFinite(corner.Length())));
        }
    }

    [Fact]
    public void Stretched_children_follow_their_parent()
    {
        var parent = new Node { Size = new Vector2(100) };
        var child = new Node("Child", parent);
        child.Stretch(new Edges(10, 20, 30, 40));
        // The width loses 10 + 30 and the height 20 + 40, which leaves 60 x 40 of the 100.
        AssertNear(new Vector2(60, 40), child.Size);
        parent.Size = new Vector2(200);
        Assert.Equal([new(-90, -60), new(-90, 80), new(70, 80), new(70, -60)], child.WorldCorners());
    }

    [Fact]
    public void The_screen_space_follows_a_zooming_camera()
    {
        var camera = new Node().Add<Camera>();
        var corner = new Node("Corner", Probe.NewScreen()) { Position = new Vector2(500, 1000) };
        var before = Camera.ToScreen(corner.WorldPosition);
        camera.Zoom(3, 0.2f);
        camera.Node.Move(new Vector2(4, 30), 0.2f);
        // Stops halfway through both motions, so the corner must hold its place during the move
        // and not only after it.
        Bench.Step(0.1f);
        AssertNear(before, Camera.ToScreen(corner.WorldPosition));
    }

    private sealed class Sleeper : Component, IAppListener
    {
        public List<(bool IsAsleep, DateTime At)> Told { get; } = [];
        public bool MayGoOn { get; set; } = true;

        /// <summary>
        /// Implemented explicitly, as a class cannot have a property and a method of the same name.
        /// </summary>
        bool IAppListener.MayGoOn() => MayGoOn;

        public void OnApplicationPause(bool paused) => Told.Add((paused, Device.UtcNow));
    }
}
