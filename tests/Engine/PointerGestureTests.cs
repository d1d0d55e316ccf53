namespace Tests.EngineTests;

/// <summary>Which of two components gets the input: a button, or the list that contains it and can be dragged.</summary>
public sealed class PointerGestureTests : EngineTestBase
{
    private const string ButtonPress = "Button:pressed Button:released",
        ButtonClick = "Button:pressed Button:released Button:clicked",
        ListClick = "List:pressed List:released List:clicked",
        ListDrag = "List:drag-started List:dragged List:drag-ended";

    private readonly List<string> _recordedCalls = [];
    private readonly InputRecorder _list,
        _button;

    public PointerGestureTests()
    {
        var screen = CallRecorder.CreateScreen();
        var window = new Node("Window", screen) { Size = new(800) };
        window.AddComponent<Clip>();
        _list = new Node("List", window) { Size = new(1000) }.AddComponent<InputRecorder>(component =>
            (component.Calls, component.CanBeDragged) = (_recordedCalls, true)
        );
        _button = new Node("Button", _list.Node) { Size = new(200), Position = new(300, 0) }.AddComponent<InputRecorder>(component =>
            component.Calls = _recordedCalls
        );
        // A group of its own does not enable the button while a group above it is disabled.
        _button.Node.AddComponent<Group>();
        Engine.RunFrames();
    }

    /// <summary>Performs the steps of a gesture one after the other, and compares which input the button and the list have got.</summary>
    /// <param name="gesture">A number after "move" is the distance to the right. The other steps are in the code below.</param>
    /// <param name="expectedCalls">The calls in their order. A call that is repeated at once is listed only once.</param>
    /// <summary>A tap may move a little. Outside the window with the list, it reaches nothing.</summary>
    [Theory]
    [InlineData("press button release", ButtonClick)]
    [InlineData("press edge-of-button release", ButtonClick)]
    [InlineData("press button move +10 release", ButtonClick)]
    [InlineData("press list release", ListClick)]
    [InlineData("press outside release", "")]
    public void ATapClicksTheComponentUnderThePointer(string gesture, string calls) => AssertCalls(gesture, calls);

    [Theory]
    [InlineData("press button move +60 release", $"{ButtonPress} {ListDrag}")]
    [InlineData("press button move -100 move +50 release", $"{ButtonPress} {ListDrag}")]
    [InlineData("press button move +60 move -60 release", $"{ButtonPress} {ListDrag}")]
    [InlineData("press button move outside release", $"{ButtonPress} {ListDrag}")]
    [InlineData("press list move +100 move -50 release", "List:pressed List:drag-started List:dragged List:released List:drag-ended")]
    public void ADragMovesTheListEvenIfItStartsOnTheButton(string gesture, string calls) => AssertCalls(gesture, calls);

    [Theory]
    [InlineData("press button cancel release", ButtonPress)]
    [InlineData("press button move +60 cancel", $"{ButtonPress} List:drag-started List:dragged List:drag-canceled")]
    public void ACanceledPressCausesNoClickAndCancelsADrag(string gesture, string calls) => AssertCalls(gesture, calls);

    /// <summary>"disable" applies to the list and the button, "turn-off-button" only to the button.</summary>
    [Theory]
    [InlineData("press button hide-button release", ButtonPress)]
    [InlineData("disable press button release", "")]
    [InlineData("turn-off-button press button release", ListClick)]
    public void AHiddenOrDisabledComponentGetsNoInput(string gesture, string calls) => AssertCalls(gesture, calls);

    /// <summary>From "fix-list" on, the list cannot be dragged.</summary>
    [Theory]
    [InlineData("fix-list press button move +60")]
    [InlineData("fix-list press button move +60 release")]
    [InlineData("fix-list press button move +60 move -60 release")]
    [InlineData("press button fix-list move +100 move -100 release")]
    public void ADragOfAListThatCannotBeDraggedOnlyReleasesTheButton(string gesture) => AssertCalls(gesture, ButtonPress);

    [Theory]
    [InlineData("move button wheel 2", "List:wheel+2")]
    [InlineData("move list wheel -1", "List:wheel-1")]
    [InlineData("move outside wheel 1", "")]
    [InlineData("disable move button wheel 1", "")]
    public void TheWheelReachesTheListEvenIfThePointerIsOnTheButton(string gesture, string calls) => AssertCalls(gesture, calls);

    [Theory]
    [InlineData("block press button release", "")]
    [InlineData("block move list wheel 1", "")]
    [InlineData("press button block release", ButtonPress)]
    [InlineData("press list move +90 block move +30 release", "List:pressed List:drag-started List:dragged List:released List:drag-ended")]
    public void ABlockedPointerStartsNothingButEndsWhatHasStarted(string gesture, string calls) => AssertCalls(gesture, calls);

    [Theory]
    [InlineData("block press button release unblock", ButtonClick)]
    [InlineData("block press button release wait 1 unblock", ButtonClick)]
    [InlineData("block press button release press list release unblock", $"{ButtonClick} {ListClick}")]
    [InlineData("press button release block press list release unblock", $"{ButtonClick} {ListClick}")]
    // Two taps on the same button count as two if enough time has passed.
    [InlineData("press button release wait 4 block press button release unblock", $"{ButtonClick} {ButtonClick}")]
    // The tap has a target only when the screen is unblocked.
    [InlineData("block press outside release enlarge-window unblock", ListClick)]
    // This tap has a target, and so it is not dropped.
    [InlineData("block press button release drop-untargeted-taps unblock", ButtonClick)]
    public void ATapOnABlockedScreenIsPerformedWhenTheScreenIsUnblocked(string gesture, string calls) => AssertCalls(gesture, calls);

    [Theory]
    [InlineData("block press button unblock release", ButtonClick)]
    [InlineData("block press button unblock wait 1 move +10 release", ButtonClick)]
    [InlineData("block press button unblock move +60 release", $"{ButtonPress} {ListDrag}")]
    public void APressOnABlockedScreenCanContinueAfterTheScreenIsUnblocked(string gesture, string calls) => AssertCalls(gesture, calls);

    /// <summary>An impatient player may tap the same button again.</summary>
    [Theory]
    [InlineData("block press button release press button release unblock")]
    [InlineData("press button release block press button release unblock")]
    [InlineData("wait 9 press button release block press button release unblock")]
    [InlineData("press button release wait 2 block press button release unblock")]
    public void ATapOnABlockedScreenThatRepeatsThePreviousTapIsIgnored(string gesture) => AssertCalls(gesture, ButtonClick);

    /// <summary>
    /// The tap is too old, was canceled, or was not meant for what is there now. <see cref="Pointer.DropQueuedTaps"/> drops taps without a
    /// target. With a time, it also drops all taps before that time.
    /// </summary>
    [Theory]
    [InlineData("block press button release hide-button unblock")]
    [InlineData("block press button release wait 5 unblock")]
    [InlineData("block press button move outside release unblock")]
    [InlineData("block press button release cancel unblock")]
    [InlineData("block press outside release unblock")]
    [InlineData("block press outside release drop-untargeted-taps enlarge-window unblock")]
    [InlineData("block press button release drop-earlier-taps unblock")]
    public void AnOutdatedTapOnABlockedScreenIsNotPerformed(string gesture) => AssertCalls(gesture, "");

    private void AssertCalls(string gesture, string expectedCalls)
    {
        var words = gesture.Split(' ');
        var position = ScreenCenter;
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
        Assert.Equal(expectedCalls, string.Join(' ', _recordedCalls));

        Vector2 GetPosition(string place) =>
            position = place switch
            {
                "list" => ScreenCenter,
                "button" => ScreenCenter + new Vector2(300, 0),
                "edge-of-button" => ScreenCenter + new Vector2(390, 0),
                "outside" => ScreenCenter + new Vector2(450, 0),
                _ => position + new Vector2(float.Parse(place), 0),
            };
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
