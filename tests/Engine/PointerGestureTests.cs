namespace Tests.EngineTests;

/// <summary>Which of two components gets the input: a button, or the list that contains it and can be dragged.</summary>
public sealed class PointerGestureTests : EngineTestBase
{
    private readonly List<string> _calls = [];
    private readonly InputRecorder _list,
        _button;

    public PointerGestureTests()
    {
        var screen = Probe.CreateScreen();
        var window = new Node("Window", screen) { Size = new(800) };
        window.AddComponent<Clip>();
        _list = new Node("List", window) { Size = new(1000) }.AddComponent<InputRecorder>(component =>
            (component.Calls, component.CanBeDragged) = (_calls, true)
        );
        _button = new Node("Button", _list.Node) { Size = new(200), Position = new(300, 0) }.AddComponent<InputRecorder>(component =>
            component.Calls = _calls
        );
        // A group of its own does not enable the button while a group above it is disabled.
        _button.Node.AddComponent<Group>();
        Engine.RunFrames();
    }

    /// <summary>
    /// Positions are measured from the middle of the screen to the right. The button is on the list and reaches from 200 to 400, where the
    /// window with the list ends.
    /// </summary>
    [Theory]
    [InlineData("press 300 release", "Button:pressed Button:released Button:clicked")]
    [InlineData("press 300 move 310 release", "Button:pressed Button:released Button:clicked")]
    [InlineData("press 300 move 360 release", "Button:pressed Button:released List:drag-started List:dragged List:drag-ended")]
    [InlineData("press 300 move 200 move 250 release", "Button:pressed Button:released List:drag-started List:dragged List:drag-ended")]
    [InlineData("press 300 move 360 move 300 release", "Button:pressed Button:released List:drag-started List:dragged List:drag-ended")]
    [InlineData("press 0 release", "List:pressed List:released List:clicked")]
    [InlineData("press 0 move 100 move 50 release", "List:pressed List:drag-started List:dragged List:released List:drag-ended")]
    [InlineData("press 390 release", "Button:pressed Button:released Button:clicked")]
    [InlineData("press 450 release", "")]
    [InlineData("press 300 move 450 release", "Button:pressed Button:released List:drag-started List:dragged List:drag-ended")]
    [InlineData("press 300 move 360 cancel", "Button:pressed Button:released List:drag-started List:dragged List:drag-canceled")]
    [InlineData("press 300 cancel release", "Button:pressed Button:released")]
    public void ATapReachesTheButtonAndADragMovesTheList(string gesture, string calls) => AssertCalls(gesture, calls);

    /// <summary>With "fix-list", the list cannot be dragged at the moment.</summary>
    [Theory]
    [InlineData("press 300 hide-button release", "Button:pressed Button:released")]
    [InlineData("disable press 300 release", "")]
    [InlineData("turn-off-button press 300 release", "List:pressed List:released List:clicked")]
    [InlineData("fix-list press 300 move 360 release", "Button:pressed Button:released")]
    [InlineData("fix-list press 300 move 360 move 300 release", "Button:pressed Button:released")]
    [InlineData("press 300 fix-list move 400 move 300 release", "Button:pressed Button:released")]
    [InlineData("fix-list press 300 move 360", "Button:pressed Button:released")]
    public void AHiddenOrDisabledComponentGetsNoInput(string gesture, string calls) => AssertCalls(gesture, calls);

    [Theory]
    [InlineData("move 300 wheel 2", "List:wheel+2")]
    [InlineData("move 0 wheel -1", "List:wheel-1")]
    [InlineData("move 450 wheel 1", "")]
    [InlineData("disable move 300 wheel 1", "")]
    public void TheWheelReachesTheListEvenIfThePointerIsOnTheButton(string gesture, string calls) => AssertCalls(gesture, calls);

    [Theory]
    [InlineData("block press 300 release", "")]
    [InlineData("block move 0 wheel 1", "")]
    [InlineData("press 300 block release", "Button:pressed Button:released")]
    [InlineData("press 0 move 90 block move 120 release", "List:pressed List:drag-started List:dragged List:released List:drag-ended")]
    public void ABlockedPointerStartsNothingButEndsWhatHasStarted(string gesture, string calls) => AssertCalls(gesture, calls);

    [Theory]
    [InlineData("block press 300 release unblock", "Button:pressed Button:released Button:clicked")]
    [InlineData("block press 300 release wait 1 unblock", "Button:pressed Button:released Button:clicked")]
    [InlineData(
        "block press 300 release press 0 release unblock",
        "Button:pressed Button:released Button:clicked List:pressed List:released List:clicked"
    )]
    [InlineData(
        "block press 300 unblock move 360 release",
        "Button:pressed Button:released List:drag-started List:dragged List:drag-ended"
    )]
    [InlineData("block press 300 unblock release", "Button:pressed Button:released Button:clicked")]
    [InlineData(
        "press 300 release block press 0 release unblock",
        "Button:pressed Button:released Button:clicked List:pressed List:released List:clicked"
    )]
    [InlineData("block press 300 unblock wait 1 move 310 release", "Button:pressed Button:released Button:clicked")]
    [InlineData("block press 450 release enlarge-window unblock", "List:pressed List:released List:clicked")]
    [InlineData("block press 300 release drop-untargeted-taps unblock", "Button:pressed Button:released Button:clicked")]
    [InlineData(
        "press 300 release wait 4 block press 300 release unblock",
        "Button:pressed Button:released Button:clicked Button:pressed Button:released Button:clicked"
    )]
    public void ATapOnABlockedScreenIsPerformedWhenTheScreenIsUnblocked(string gesture, string calls) => AssertCalls(gesture, calls);

    /// <summary>An impatient player may tap the same button again.</summary>
    [Theory]
    [InlineData("block press 300 release press 300 release unblock")]
    [InlineData("press 300 release block press 300 release unblock")]
    [InlineData("wait 9 press 300 release block press 300 release unblock")]
    [InlineData("press 300 release wait 2 block press 300 release unblock")]
    public void ATapOnABlockedScreenThatOnlyRepeatsTheLastOneIsIgnored(string gesture) =>
        AssertCalls(gesture, "Button:pressed Button:released Button:clicked");

    /// <summary>
    /// The tap is too old, was canceled, or was not meant for what is there now. <see cref="Pointer.DropQueuedTaps"/> drops taps without a
    /// target. With a time, it also drops all taps before that time.
    /// </summary>
    [Theory]
    [InlineData("block press 300 release hide-button unblock")]
    [InlineData("block press 300 release wait 5 unblock")]
    [InlineData("block press 300 move 450 release unblock")]
    [InlineData("block press 300 release cancel unblock")]
    [InlineData("block press 450 release unblock")]
    [InlineData("block press 450 release drop-untargeted-taps enlarge-window unblock")]
    [InlineData("block press 300 release drop-earlier-taps unblock")]
    public void AnOutdatedTapOnABlockedScreenIsNotPerformed(string gesture) => AssertCalls(gesture, "");

    private void AssertCalls(string gesture, string expectedCalls)
    {
        var words = gesture.Split(' ');
        for (var i = 0; i < words.Length; i++)
        {
            switch (words[i])
            {
                case "press":
                    Engine.PressPointer(GetPosition(words[++i]));
                    break;
                case "move":
                    Engine.MovePointerTo(GetPosition(words[++i]));
                    break;
                case "release":
                    Engine.ReleasePointer();
                    break;
                case "wheel":
                    Pointer.QueueAction(PointerAction.Wheel, new(0, float.Parse(words[++i])));
                    break;
                case "cancel":
                    Pointer.QueueAction(PointerAction.Cancel, Pointer.Position);
                    break;
                case "disable":
                    _list.Node.AddComponent<Group>().Interactable = false;
                    break;
                case "block":
                    Pointer.IsBlocked = true;
                    break;
                case "unblock":
                    Pointer.IsBlocked = false;
                    Engine.RunFor(1);
                    break;
                case "wait":
                    Engine.RunFor(float.Parse(words[++i]));
                    break;
                case "fix-list":
                    _list.IsDragRefused = true;
                    break;
                case "turn-off-button":
                    _button.Enabled = false;
                    break;
                case "enlarge-window":
                    _list.Node.Parent!.Size = new(1000);
                    break;
                case "drop-untargeted-taps":
                    Pointer.DropQueuedTaps();
                    break;
                case "drop-earlier-taps":
                    Pointer.DropQueuedTaps(visibleSince: Time.RealSeconds);
                    break;
                case "hide-button":
                    _button.Node.SetActive(false);
                    break;
            }
            Engine.RunFrames();
        }
        Assert.Equal(expectedCalls, string.Join(' ', _calls));

        static Vector2 GetPosition(string x) => ScreenCenter + new Vector2(float.Parse(x), 0);
    }

    private sealed class InputRecorder : Component, IPressHandler, IClickHandler, IDragHandler, IWheelHandler
    {
        public List<string> Calls { get; set; } = [];
        public bool CanBeDragged { get; set; }
        public bool IsDragRefused { get; set; }

        public bool CanUseWheel => CanBeDragged;

        public void OnPress(PointerEvent pointer) => Record("pressed");

        public void OnRelease(PointerEvent pointer) => Record("released");

        public void OnClick(PointerEvent pointer) => Record("clicked");

        public bool CanDrag(PointerEvent pointer) => CanBeDragged && !IsDragRefused;

        public void OnBeginDrag(PointerEvent pointer) => Record("drag-started");

        public void OnDrag(PointerEvent pointer) => Record("dragged");

        public void OnEndDrag(PointerEvent pointer) => Record("drag-ended");

        public void OnCancelDrag(PointerEvent pointer) => Record("drag-canceled");

        public void OnWheel(float notches) => Record($"wheel{notches:+0;-0}");

        private void Record(string call)
        {
            var entry = $"{Node.Name}:{call}";
            if (Calls.LastOrDefault() != entry)
                Calls.Add(entry);
        }
    }
}
