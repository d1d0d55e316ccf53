/*
 * Plays short scripts of pointer actions on a button that lies on a draggable list inside a
 * clipping window, and compares which of the two was told what. The constructor builds the three
 * nodes and gives the list and the button a Teller each. Both Tellers write into the same list of
 * notices, so the order between them is part of the result. The test carries out a script word by
 * word and runs the engine after each word, because the pointer's actions only take effect in a
 * frame.
 */
namespace Tests.EngineTests;

/// <summary>Who hears of what the pointer does: a button on a list that is dragged, and what hides or disables them.</summary>
public sealed class GestureTests : EngineTest
{
    private readonly List<string> _heard = [];
    private readonly Teller _list,
        _button;

    public GestureTests()
    {
        var screen = Probe.NewScreen();
        // The window shows places from -400 to 400, while the list reaches from -500 to 500. A
        // press at 450 therefore hits the list only where it is cut off, and nobody hears of it.
        var window = new Node("Window", screen) { Size = new(800) };
        window.AddComponent<Clip>();
        // Only the list accepts drags and the wheel. The button leaves both to the list below it.
        _list = new Node("List", window) { Size = new(1000) }.AddComponent<Teller>(made => (made.Heard, made.Drags) = (_heard, true));
        _button = new Node("Button", _list.Node) { Size = new(200), Position = new(300, 0) }.AddComponent<Teller>(made =>
            made.Heard = _heard
        );
        // It would answer, were it not for what lies above it.
        _button.Node.AddComponent<Group>();
        Bench.RunFrames();
    }

    /// <summary>Places count from the middle to the right; the button reaches from 200 to 400, where the window ends.</summary>
    [Theory]
    [InlineData("press 300 release", "Button:pressed Button:released Button:clicked")]
    [InlineData("press 300 to 310 release", "Button:pressed Button:released Button:clicked")]
    [InlineData("press 300 to 360 release", "Button:pressed Button:released List:taken List:dragged List:dropped")]
    [InlineData("press 300 to 200 to 250 release", "Button:pressed Button:released List:taken List:dragged List:dropped")]
    [InlineData("press 300 to 360 to 300 release", "Button:pressed Button:released List:taken List:dragged List:dropped")]
    [InlineData("press 0 release", "List:pressed List:released List:clicked")]
    [InlineData("press 0 to 100 to 50 release", "List:pressed List:taken List:dragged List:released List:dropped")]
    [InlineData("press 390 release", "Button:pressed Button:released Button:clicked")]
    [InlineData("press 450 release", "")]
    [InlineData("press 300 to 450 release", "Button:pressed Button:released List:taken List:dragged List:dropped")]
    [InlineData("press 300 to 360 away", "Button:pressed Button:released List:taken List:dragged List:returned")]
    [InlineData("press 300 away release", "Button:pressed Button:released")]
    [InlineData("press 300 hide release", "Button:pressed Button:released")]
    [InlineData("off press 300 release", "")]
    [InlineData("asleep press 300 release", "List:pressed List:released List:clicked")]
    [InlineData("blocked press 300 release", "")]
    [InlineData("refuse press 300 to 360 release", "Button:pressed Button:released")]
    [InlineData("refuse press 300 to 360 to 300 release", "Button:pressed Button:released")]
    [InlineData("press 300 refuse to 400 to 300 release", "Button:pressed Button:released")]
    [InlineData("to 300 turn 2", "List:turned+2")]
    [InlineData("to 0 turn -1", "List:turned-1")]
    [InlineData("to 450 turn 1", "")]
    [InlineData("off to 300 turn 1", "")]
    [InlineData("blocked to 0 turn 1", "")]
    [InlineData("press 300 blocked release", "Button:pressed Button:released")]
    [InlineData("press 0 to 90 blocked to 120 release", "List:pressed List:taken List:dragged List:released List:dropped")]
    [InlineData("refuse press 300 to 360", "Button:pressed Button:released")]
    [InlineData("blocked press 300 release free", "Button:pressed Button:released Button:clicked")]
    [InlineData("blocked press 300 release hide free", "")]
    [InlineData("blocked press 300 release wait 5 free", "")]
    [InlineData("blocked press 300 release wait 1 free", "Button:pressed Button:released Button:clicked")]
    [InlineData("blocked press 300 release press 300 release free", "Button:pressed Button:released Button:clicked")]
    [InlineData("blocked press 300 to 450 release free", "")]
    [InlineData("blocked press 300 release away free", "")]
    [InlineData(
        "blocked press 300 release press 0 release free",
        "Button:pressed Button:released Button:clicked List:pressed List:released List:clicked"
    )]
    [InlineData("blocked press 300 free to 360 release", "Button:pressed Button:released List:taken List:dragged List:dropped")]
    [InlineData("blocked press 300 free release", "Button:pressed Button:released Button:clicked")]
    [InlineData("press 300 release blocked press 300 release free", "Button:pressed Button:released Button:clicked")]
    [InlineData("wait 9 press 300 release blocked press 300 release free", "Button:pressed Button:released Button:clicked")]
    [InlineData("press 300 release wait 2 blocked press 300 release free", "Button:pressed Button:released Button:clicked")]
    [InlineData(
        "press 300 release blocked press 0 release free",
        "Button:pressed Button:released Button:clicked List:pressed List:released List:clicked"
    )]
    [InlineData("blocked press 300 free wait 1 to 310 release", "Button:pressed Button:released Button:clicked")]
    [InlineData("blocked press 450 release free", "")]
    [InlineData("blocked press 450 release news widen free", "")]
    [InlineData("blocked press 450 release widen free", "List:pressed List:released List:clicked")]
    [InlineData("blocked press 300 release news free", "Button:pressed Button:released Button:clicked")]
    [InlineData("blocked press 300 release surprise free", "")]
    [InlineData(
        "press 300 release wait 4 blocked press 300 release free",
        "Button:pressed Button:released Button:clicked Button:pressed Button:released Button:clicked"
    )]
    public void EachGestureReachesWhomItIsMeantFor(string gesture, string heard)
    {
        // A move by 10 is still a click, a move by 60 becomes a drag. The button is then released
        // without a click and the list takes over, even if the pointer comes back. If the list
        // itself was pressed, its release comes only at the end, just before the drop.
        var words = gesture.Split(' ');
        for (var i = 0; i < words.Length; i++)
        {
            switch (words[i])
            {
                case "press":
                    // Words with an argument advance the index themselves, so the loop does not
                    // take the argument for a command.
                    Bench.Press(At(words[++i]));
                    break;
                case "to":
                    Bench.MoveTo(At(words[++i]));
                    break;
                case "release":
                    Bench.Release();
                    break;
                case "turn":
                    // The wheel has no place of its own. It goes to what lies under the pointer,
                    // so the scripts move there first.
                    Pointer.QueueAction(PointerAction.Wheel, new(0, float.Parse(words[++i])));
                    break;
                case "away":
                    // The pointer disappears instead of being released: a drag is returned rather
                    // than dropped, and a press ends without a click.
                    Pointer.QueueAction(PointerAction.Cancel, Pointer.Position);
                    break;
                case "off":
                    // Disables the button as well, because it lies below the list in the tree.
                    _list.Node.AddComponent<Group>().Interactable = false;
                    break;
                case "blocked":
                    // A tap during the block is kept and answered afterwards, if its target is
                    // still there and not too much time has passed: one second is fine, five are
                    // too many. A drag that has already begun continues. A second tap on the same
                    // target is left out if it follows within two seconds, but counts after four.
                    Pointer.IsBlocked = true;
                    break;
                case "free":
                    Pointer.IsBlocked = false;
                    // Leaves time for the kept taps to be answered before the notices are
                    // compared.
                    Bench.RunFor(1);
                    break;
                case "wait":
                    Bench.RunFor(float.Parse(words[++i]));
                    break;
                case "refuse":
                    // Nobody takes the drag then, but the button still loses its click as soon as
                    // the pointer has moved too far.
                    _list.Refuses = true;
                    break;
                case "asleep":
                    // A disabled component lets the press through to the list, unlike a disabled
                    // group, which swallows it.
                    _button.Enabled = false;
                    break;
                case "widen":
                    // The window now reaches 500, so a tap that was kept at 450 finds the list
                    // when the block ends.
                    _list.Node.Parent!.Size = new(1000);
                    break;
                case "news":
                    // Drops a kept tap that hit nothing, so it cannot reach what appears there
                    // later. A tap on the button survives this.
                    Pointer.DropQueuedTaps();
                    break;
                case "surprise":
                    // With the current time, the earlier tap on the button is dropped, too.
                    Pointer.DropQueuedTaps(visibleSince: Time.RealSeconds);
                    break;
                case "hide":
                    // If this happens during a press, the button still hears of the release but
                    // not of a click.
                    _button.Node.SetActive(false);
                    break;
            }
            // Each word gets its own frame. Otherwise, a press and its release could arrive
            // together, and a change such as "hide" would not fall between them.
            Bench.RunFrames();
        }
        // Scripts that nobody should hear of expect an empty text, which is what joining no
        // notices gives.
        Assert.Equal(heard, string.Join(' ', _heard));

        static Vector2 At(string place) => Middle + new Vector2(float.Parse(place), 0);
    }

    /// <summary>
    /// Serves as both the list and the button. What differs is set from outside through Drags and
    /// Refuses.
    /// </summary>
    private sealed class Teller : Component, IPressHandler, IClickHandler, IDragHandler, IWheelHandler
    {
        public List<string> Heard { get; set; } = [];
        public bool Drags { get; set; }
        public bool Refuses { get; set; }

        public bool CanUseWheel => Drags;

        public void OnPress(PointerEvent pointer) => Tell("pressed");

        public void OnRelease(PointerEvent pointer) => Tell("released");

        public void OnClick(PointerEvent pointer) => Tell("clicked");

        public bool CanDrag(PointerEvent pointer) => Drags && !Refuses;

        public void OnBeginDrag(PointerEvent pointer) => Tell("taken");

        public void OnDrag(PointerEvent pointer) => Tell("dragged");

        public void OnEndDrag(PointerEvent pointer) => Tell("dropped");

        public void OnCancelDrag(PointerEvent pointer) => Tell("returned");

        /// <summary>
        /// The format writes the sign in both directions, so 2 becomes "turned+2" and -1 becomes
        /// "turned-1".
        /// </summary>
        public void OnWheel(float notches) => Tell($"turned{notches:+0;-0}");

        private void Tell(string what)
        {
            var notice = $"{Node.Name}:{what}";
            // A drag can be reported many times in a row, so equal neighbors count as one notice.
            // Two complete taps remain distinguishable, because their notices alternate.
            if (Heard.LastOrDefault() != notice)
                Heard.Add(notice);
        }
    }
}
