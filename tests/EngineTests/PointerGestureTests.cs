/*
 * Plays written gestures on a button inside a draggable list and compares the handler calls with
 * an expected text. AssertGestureCausesCalls turns each word into pointer input or a change of the
 * scene, runs frames after it, and finally joins the recorded calls. Both components are
 * InputRecorders that write to one shared list, so the order of calls across them is checked too.
 * The list accepts drags and the wheel while the button refuses both, which is why such input
 * passes from the button to the list.
 */
namespace Tests.EngineTests;

/// <summary>Tests whether a button or the draggable list around it gets the input.</summary>
public sealed class PointerGestureTests : EngineTestBase
{
    /// <summary>
    /// These texts have the format in which the recorded calls are joined, so tests can combine
    /// them with a space. The text for a dragged list has no press, because in those gestures the
    /// button was pressed.
    /// </summary>
    private const string HandlerCallsWhenButtonIsPressed = "Button:pressed Button:released",
        HandlerCallsWhenButtonIsClicked = "Button:pressed Button:released Button:clicked",
        HandlerCallsWhenListIsClicked = "List:pressed List:released List:clicked",
        HandlerCallsWhenListIsDragged = "List:drag-started List:dragged List:drag-ended";

    /// <summary>
    /// One list for both recorders keeps the order between them, for example that the button is
    /// released before the list starts to be dragged.
    /// </summary>
    private readonly List<string> _recordedCalls = [];
    private readonly InputRecorder _listInputRecorder,
        _buttonInputRecorder;

    public PointerGestureTests()
    {
        var screen = ComponentCallRecorder.CreateScreenRoot();
        // The window reaches 400 to each side of the center and clips the list, which reaches 500.
        // The button spans 200 to 400, so a point at 390 is still on it, while 450 is on the
        // hidden part of the list.
        var window = new Node("Window", screen) { Size = new(800) };
        window.AddComponent<Clip>();
        // The callback replaces the recorder's own list with the shared one. Only this recorder
        // supports drag and scroll.
        _listInputRecorder = new Node("List", window) { Size = new(1000) }.AddComponent<InputRecorder>(component =>
            (component.Calls, component.SupportsDragAndScroll) = (_recordedCalls, true)
        );
        _buttonInputRecorder = new Node("Button", _listInputRecorder.Node)
        {
            Size = new(200),
            Position = new(300, 0),
        }.AddComponent<InputRecorder>(component => component.Calls = _recordedCalls);
        // The button's own group must not enable it while a parent's group is disabled.
        _buttonInputRecorder.Node.AddComponent<Group>();
        Engine.RunFrames();
    }

    /// <summary>The pointer may move a little during a tap.</summary>
    [Theory]
    [InlineData("press button release", HandlerCallsWhenButtonIsClicked)]
    [InlineData("press edge-of-button release", HandlerCallsWhenButtonIsClicked)]
    [InlineData("press button move +10 release", HandlerCallsWhenButtonIsClicked)]
    [InlineData("press list release", HandlerCallsWhenListIsClicked)]
    [InlineData("press outside release", "")]
    public void ATapClicksTheComponentUnderThePointer(string gesture, string expectedCalls) =>
        AssertGestureCausesCalls(gesture, expectedCalls);

    /// <summary>
    /// A movement of 10 is still a tap, but 60 starts a drag. The button is then released without a
    /// click, even if the pointer returns to where it started. If the list itself was pressed, it
    /// stays pressed during the drag and is released just before the drag ends.
    /// </summary>
    [Theory]
    [InlineData("press button move +60 release", $"{HandlerCallsWhenButtonIsPressed} {HandlerCallsWhenListIsDragged}")]
    [InlineData("press button move -100 move +50 release", $"{HandlerCallsWhenButtonIsPressed} {HandlerCallsWhenListIsDragged}")]
    [InlineData("press button move +60 move -60 release", $"{HandlerCallsWhenButtonIsPressed} {HandlerCallsWhenListIsDragged}")]
    [InlineData("press button move outside release", $"{HandlerCallsWhenButtonIsPressed} {HandlerCallsWhenListIsDragged}")]
    [InlineData("press list move +100 move -50 release", "List:pressed List:drag-started List:dragged List:released List:drag-ended")]
    public void ADragMovesTheListEvenIfItStartsOnTheButton(string gesture, string expectedCalls) =>
        AssertGestureCausesCalls(gesture, expectedCalls);

    /// <summary>
    /// A cancel ends the press for good: the release after it causes no click. A running drag
    /// reports that it was canceled instead of ended.
    /// </summary>
    [Theory]
    [InlineData("press button cancel release", HandlerCallsWhenButtonIsPressed)]
    [InlineData("press button move +60 cancel", $"{HandlerCallsWhenButtonIsPressed} List:drag-started List:dragged List:drag-canceled")]
    public void ACanceledPressCausesNoClickAndCancelsADrag(string gesture, string expectedCalls) =>
        AssertGestureCausesCalls(gesture, expectedCalls);

    [Theory]
    // The button is hidden while it is pressed.
    [InlineData("press button hide-button release", HandlerCallsWhenButtonIsPressed)]
    [InlineData("disable-list-and-button press button release", "")]
    // The pointer reaches the list behind the disabled button.
    [InlineData("disable-button press button release", HandlerCallsWhenListIsClicked)]
    public void AHiddenOrDisabledComponentIsNotClicked(string gesture, string expectedCalls) =>
        AssertGestureCausesCalls(gesture, expectedCalls);

    /// <summary>
    /// Moving too far ends the button's press even if no component takes the drag, so returning to
    /// the button does not click it. The first gesture has no release, which shows that the
    /// movement alone releases the button. In the last one, dragging is disabled after the press,
    /// so the list's answer at the time of the press must not be final.
    /// </summary>
    [Theory]
    [InlineData("disable-dragging press button move +60")]
    [InlineData("disable-dragging press button move +60 release")]
    [InlineData("disable-dragging press button move +60 move -60 release")]
    [InlineData("press button disable-dragging move +100 move -100 release")]
    public void ADragOfAListThatCannotBeDraggedOnlyReleasesTheButton(string gesture) =>
        AssertGestureCausesCalls(gesture, HandlerCallsWhenButtonIsPressed);

    [Theory]
    [InlineData("move button wheel 2", "List:wheel+2")]
    [InlineData("move list wheel -1", "List:wheel-1")]
    public void TheWheelReachesTheListEvenIfThePointerIsOnTheButton(string gesture, string expectedCalls) =>
        AssertGestureCausesCalls(gesture, expectedCalls);

    /// <summary>
    /// The point outside is within the list's size but clipped by the window, so it does not count
    /// as being on the list.
    /// </summary>
    [Theory]
    [InlineData("move outside wheel 1")]
    [InlineData("disable-list-and-button move button wheel 1")]
    public void TheMouseWheelDoesNotScrollAListThatIsDisabledOrNotUnderThePointer(string gesture) => AssertGestureCausesCalls(gesture, "");

    /// <summary>
    /// A button that was pressed before the block is released but not clicked, while a drag that
    /// has started continues to its normal end.
    /// </summary>
    [Theory]
    [InlineData("block press button release", "")]
    [InlineData("block move list wheel 1", "")]
    [InlineData("press button block release", HandlerCallsWhenButtonIsPressed)]
    [InlineData("press list move +90 block move +30 release", "List:pressed List:drag-started List:dragged List:released List:drag-ended")]
    public void BlockingThePointerStopsNewGesturesButLetsStartedOnesEnd(string gesture, string expectedCalls) =>
        AssertGestureCausesCalls(gesture, expectedCalls);

    /// <summary>
    /// A tap during a block waits and is performed on whatever is under its position after the
    /// block. Several waiting taps keep their order. A tap on the list is no repetition of a tap on
    /// the button, so both are performed.
    /// </summary>
    [Theory]
    [InlineData("block press button release unblock", HandlerCallsWhenButtonIsClicked)]
    [InlineData("block press button release wait 1 unblock", HandlerCallsWhenButtonIsClicked)]
    [InlineData(
        "block press button release press list release unblock",
        $"{HandlerCallsWhenButtonIsClicked} {HandlerCallsWhenListIsClicked}"
    )]
    [InlineData(
        "press button release block press list release unblock",
        $"{HandlerCallsWhenButtonIsClicked} {HandlerCallsWhenListIsClicked}"
    )]
    // After more than three seconds, another tap is not taken for an impatient repetition.
    [InlineData(
        "press button release wait 4 block press button release unblock",
        $"{HandlerCallsWhenButtonIsClicked} {HandlerCallsWhenButtonIsClicked}"
    )]
    // The visible part of the list grows and then includes the tapped position.
    [InlineData("block press outside release enlarge-window unblock", HandlerCallsWhenListIsClicked)]
    // Only taps that hit nothing are dropped.
    [InlineData("block press button release drop-untargeted-taps unblock", HandlerCallsWhenButtonIsClicked)]
    public void ATapOnABlockedScreenIsPerformedWhenTheScreenIsUnblocked(string gesture, string expectedCalls) =>
        AssertGestureCausesCalls(gesture, expectedCalls);

    /// <summary>
    /// The pointer is still down when the block ends, so the press reaches the button only then.
    /// From there the usual rules apply: 10 to the right remains a click and 60 becomes a drag of
    /// the list.
    /// </summary>
    [Theory]
    [InlineData("block press button unblock release", HandlerCallsWhenButtonIsClicked)]
    [InlineData("block press button unblock wait 1 move +10 release", HandlerCallsWhenButtonIsClicked)]
    [InlineData("block press button unblock move +60 release", $"{HandlerCallsWhenButtonIsPressed} {HandlerCallsWhenListIsDragged}")]
    public void APressOnABlockedScreenCanContinueAfterTheScreenIsUnblocked(string gesture, string expectedCalls) =>
        AssertGestureCausesCalls(gesture, expectedCalls);

    /// <summary>
    /// A repeated tap is ignored while the first one waits for the end of the block, and for three seconds after a click.
    /// </summary>
    [Theory]
    [InlineData("block press button release press button release unblock")]
    [InlineData("press button release block press button release unblock")]
    // Only the time between the two taps matters.
    [InlineData("wait 9 press button release block press button release unblock")]
    [InlineData("press button release wait 2 block press button release unblock")]
    public void ATapOnABlockedScreenThatRepeatsThePreviousTapIsIgnored(string gesture) =>
        AssertGestureCausesCalls(gesture, HandlerCallsWhenButtonIsClicked);

    /// <summary>These taps waited for more than 2.5 seconds, were canceled or dropped, or have no valid target.</summary>
    [Theory]
    [InlineData("block press button release hide-button unblock")]
    [InlineData("block press button release wait 5 unblock")]
    [InlineData("block press button move outside release unblock")]
    [InlineData("block press button release cancel unblock")]
    [InlineData("block press outside release unblock")]
    [InlineData("block press outside release drop-untargeted-taps enlarge-window unblock")]
    [InlineData("block press button release drop-earlier-taps unblock")]
    public void AnOutdatedTapOnABlockedScreenIsNotPerformed(string gesture) => AssertGestureCausesCalls(gesture, "");

    /// <summary>Performs the steps of a gesture, and compares the input that the button and the list have received.</summary>
    /// <param name="gesture">A number after "move" is the distance to the right. The other steps are in the code below.</param>
    /// <param name="expectedCalls">The expected calls in their order. If a call is repeated immediately, it is listed only once.</param>
    private void AssertGestureCausesCalls(string gesture, string expectedCalls)
    {
        var words = gesture.Split(' ');
        // Distances are measured from the last position, which is the center until a step names
        // another place.
        var position = ScreenCenter;
        // A step with an argument advances the index itself, so the loop continues with the word
        // after the argument.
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
                    // The vertical part carries the notches, and its sign reaches OnWheel
                    // unchanged.
                    Pointer.QueueAction(PointerAction.Wheel, new(0, float.Parse(words[++i])));
                    break;
                case "cancel":
                    Pointer.QueueAction(PointerAction.Cancel, Pointer.Position);
                    break;
                case "disable-list-and-button":
                    // The group on the list's node also covers the button below it, whose own
                    // group stays enabled but must not override it.
                    _listInputRecorder.Node.AddComponent<Group>().Interactable = false;
                    break;
                case "block":
                    Pointer.IsBlocked = true;
                    break;
                case "unblock":
                    Pointer.IsBlocked = false;
                    // Waiting taps are performed after the block has ended, so the engine needs
                    // time before the calls are compared. This second also counts toward any later
                    // wait.
                    Engine.RunFor(1);
                    break;
                case "wait":
                    Engine.RunFor(float.Parse(words[++i]));
                    break;
                case "disable-dragging":
                    // This changes only the answer of CanDrag. The list still takes presses,
                    // clicks and the wheel.
                    _listInputRecorder.IsDragDisabled = true;
                    break;
                case "disable-button":
                    // Only the component is disabled. The node stays visible, but the press goes
                    // through it to the list.
                    _buttonInputRecorder.Enabled = false;
                    break;
                case "enlarge-window":
                    // The window now reaches 500 from the center instead of 400, so the point at
                    // 450 is on the visible part of the list.
                    _listInputRecorder.Node.Parent!.Size = new(1000);
                    break;
                case "drop-untargeted-taps":
                    Pointer.DropTapsWithoutTarget();
                    break;
                case "drop-earlier-taps":
                    // With a time, taps that do have a target are dropped too if they were made
                    // earlier. The case above spares them.
                    Pointer.DropTapsWithoutTarget(dropAllTapsBeforeTime: Time.RealSeconds);
                    break;
                case "hide-button":
                    // The whole node disappears, so a pressed button loses its click and a waiting
                    // tap loses its target.
                    _buttonInputRecorder.Node.SetActive(false);
                    break;
            }
            // Frames run after each step, so that its input is handled before the next step
            // changes the pointer or the scene.
            Engine.RunFrames();
        }
        // Without any call the joined text is empty, which is what tests of ignored input expect.
        Assert.Equal(expectedCalls, string.Join(' ', _recordedCalls));

        // Returns the position of a named place, or moves the last position by a number, and
        // remembers the result. For "press list move +90 move +30" the pointer is at 0, 90 and
        // then 120 from the center.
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

    /// <summary>
    /// Implements the handlers of both components, so the button and the list differ only in what
    /// CanDrag and CanScroll answer.
    /// </summary>
    private sealed class InputRecorder : Component, IPressHandler, IClickHandler, IDragHandler, IWheelHandler
    {
        public List<string> Calls { get; set; } = [];
        public bool SupportsDragAndScroll { get; set; }
        public bool IsDragDisabled { get; set; }

        /// <summary>
        /// This ignores IsDragDisabled, so a list that cannot be dragged can still be scrolled.
        /// </summary>
        public bool CanScroll => SupportsDragAndScroll;

        public void OnPress(PointerEvent pointer) => RecordCall("pressed");

        public void OnRelease(PointerEvent pointer) => RecordCall("released");

        public void OnClick(PointerEvent pointer) => RecordCall("clicked");

        /// <summary>
        /// This is evaluated at each call, so a gesture can disable dragging while the pointer is
        /// already down.
        /// </summary>
        public bool CanDrag(PointerEvent pointer) => SupportsDragAndScroll && !IsDragDisabled;

        public void OnBeginDrag(PointerEvent pointer) => RecordCall("drag-started");

        public void OnDrag(PointerEvent pointer) => RecordCall("dragged");

        public void OnEndDrag(PointerEvent pointer) => RecordCall("drag-ended");

        public void OnCancelDrag(PointerEvent pointer) => RecordCall("drag-canceled");

        /// <summary>
        /// The format writes a sign for positive numbers too: 2 becomes "wheel+2" and -1 becomes
        /// "wheel-1".
        /// </summary>
        public void OnWheel(float notches) => RecordCall($"wheel{notches:+0;-0}");

        private void RecordCall(string callName)
        {
            var entry = $"{Node.Name}:{callName}";
            // A drag can report any number of movements, so equal neighbors are merged and the
            // expected text does not depend on that number. Two clicks in a row remain separate,
            // because a press and a release lie between them. In an empty list the last entry is
            // null, so the first call is added.
            if (Calls.LastOrDefault() != entry)
                Calls.Add(entry);
        }
    }
}
