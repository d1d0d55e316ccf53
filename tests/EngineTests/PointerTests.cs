/*
 * Checks how presses, moves, taps, wheel turns and keys reach nodes: who is hit, what separates a
 * click from a drag, what a blocked screen does with input, and how buttons, lists and overlap
 * triggers respond. The constructor gives each test case its own screen root, to which the helpers
 * add nodes, by default at the center. A test then drives Engine or changes the state of Pointer,
 * and reads counts of named calls such as "click", "begin" and "end" from a recorder. Queued input
 * needs frames to take effect, so many tests run the engine before they assert.
 */
namespace Tests.EngineTests;

public sealed class PointerTests : EngineTestBase
{
    /// <summary>
    /// Must stay above the distance at which a press becomes a drag. Movements of 10 and 30 units
    /// are expected to remain clicks.
    /// </summary>
    private static readonly Vector2 MovementThatCountsAsDrag = new(60, 0);

    /// <summary>
    /// Hover tests let this time pass after moving the pointer, before they read the hovered node
    /// or its scale.
    /// </summary>
    private const float SecondsUntilHoverIsNoticed = 0.3f;

    private readonly Node _screen;

    public PointerTests() => _screen = ComponentCallRecorder.CreateScreenRoot();

    [Fact]
    public void OfTwoNodesInTheSamePlaceTheLaterNodeGetsTheClick()
    {
        var earlierNode = ComponentCallRecorder.Create(x: 0, y: 0, parent: _screen);
        var laterNode = ComponentCallRecorder.Create(x: 0, y: 0, parent: _screen);
        Engine.Tap(ScreenCenter);
        Assert.Equal(0, earlierNode.CountCalls("click"));
        Assert.Equal(1, laterNode.CountCalls("click"));
    }

    /// <summary>In the same layer, the later node gets the clicks. A dragged item is moved to a higher layer.</summary>
    [Fact]
    public void AnEarlierNodeGetsTheClicksWhileItIsInAHigherLayer()
    {
        // The item is created first, so it loses the click to the other node as long as both are
        // in the same layer.
        var (item, nodeInFront) = (
            ComponentCallRecorder.Create(x: 0, y: 0, parent: _screen),
            ComponentCallRecorder.Create(x: 0, y: 0, parent: _screen)
        );
        var sorting = item.Node.AddComponent<Sorting>();
        // Nothing here sets Enabled back to true. The second round therefore passes only if
        // SetLayerAndOrder also raises an item whose sorting was disabled by the round before.
        for (var drag = 1; drag <= 2; drag++)
        {
            sorting.SetLayerAndOrder(SortingLayer.Popup, 0);
            AssertTapClicksOnly(item, notClicked: nodeInFront);
            sorting.Enabled = false;
            AssertTapClicksOnly(nodeInFront, notClicked: item);
        }

        void AssertTapClicksOnly(ComponentCallRecorder clicked, ComponentCallRecorder notClicked)
        {
            // The recorders keep their calls, so without clearing them the counts would add up
            // over the four taps.
            clicked.CallNames.Clear();
            notClicked.CallNames.Clear();
            Engine.Tap(ScreenCenter);
            Assert.Equal(1, clicked.CountCalls("click"));
            Assert.Equal(0, notClicked.CountCalls("click"));
        }
    }

    [Fact]
    public void AClickPassesThroughAGroupThatDoesNotBlockThePointer()
    {
        var (behind, inFront) = (
            ComponentCallRecorder.Create(x: 0, y: 0, parent: _screen),
            ComponentCallRecorder.Create(x: 0, y: 0, parent: _screen)
        );
        // The node in front stays visible to the test as a recorder, but the group lets the
        // pointer through to the node behind.
        inFront.Node.AddComponent<Group>().BlocksPointer = false;
        Engine.Tap(ScreenCenter);
        Assert.Equal(1, behind.CountCalls("click"));
        Assert.Equal(0, inFront.CountCalls("click"));
    }

    [Fact]
    public void AShortMovementIsAClick()
    {
        var item = CreateDraggableRecorder();
        Engine.Drag(ScreenCenter, ScreenCenter + new Vector2(10, 0));
        // Engine.Drag alone already leads to a click in other tests, so it includes a release. A
        // further release must not add a second click.
        Engine.ReleasePointer();
        AssertDragStartAndEndCounts(item, expectedStarts: 0, expectedEnds: 0);
        Assert.Equal(1, item.CountCalls("click"));
    }

    [Fact]
    public void ALongMovementIsADrag()
    {
        var item = CreateDraggableRecorder();
        Engine.Drag(ScreenCenter, ScreenCenter + MovementThatCountsAsDrag);
        Engine.ReleasePointer();
        AssertDragStartAndEndCounts(item, expectedStarts: 1, expectedEnds: 1);
        Assert.Equal(0, item.CountCalls("click"));
    }

    /// <summary>The circle has a radius of 50, and its center is 100 units to the right of the node.</summary>
    [Theory]
    [InlineData("the center of the circle", 100, 0, 1)]
    [InlineData("near the right edge of the circle", 140, 0, 1)]
    [InlineData("a corner of the square around the circle", 136, 36, 0)]
    [InlineData("the position of the node", 0, 0, 0)]
    public void ANodeWithoutSizeIsClickedInTheCircleOfItsOverlapTrigger(string place, float x, float y, int expectedClicks)
    {
        // At (136, 36) the tap is 36 units from the center on both axes. That is inside the
        // square, whose half size is 50, but about 50.9 units from the center and so just outside
        // the circle. The square's size is set here as well, which shows that a radius takes
        // precedence over it.
        var target = CreateRecorderWithOverlapTrigger(radius: 50, squareSize: 100, distanceToTheRight: 100);
        Engine.Tap(ScreenCenter + new Vector2(x, y));
        Assert.True(expectedClicks == target.CountCalls("click"), place);
    }

    /// <summary>The square has a size of 100, and its center is 100 units to the right of the node.</summary>
    [Theory]
    [InlineData("a corner of the square", 136, 36, 1)]
    [InlineData("beside the right edge of the square", 156, 0, 0)]
    public void ANodeWithoutSizeIsClickedInTheSquareOfItsOverlapTrigger(string place, float x, float y, int expectedClicks)
    {
        // With a radius of 0, the square counts. The corner case is 36 units from its center on
        // both axes, within the half size of 50, while x = 156 is 56 units away.
        var target = CreateRecorderWithOverlapTrigger(radius: 0, squareSize: 100, distanceToTheRight: 100);
        Engine.Tap(ScreenCenter + new Vector2(x, y));
        Assert.True(expectedClicks == target.CountCalls("click"), place);
    }

    private ComponentCallRecorder CreateRecorderWithOverlapTrigger(float radius, float squareSize, float distanceToTheRight)
    {
        // The node has no size of its own, so a tap can hit it only through the trigger.
        var target = ComponentCallRecorder.Create(x: 0, y: 0, size: 0, parent: _screen);
        target.Node.AddComponent<OverlapTrigger>(trigger =>
            (trigger.Radius, trigger.BoxSize, trigger.Offset) = (radius, new Vector2(squareSize), new Vector2(distanceToTheRight, 0))
        );
        return target;
    }

    [Fact]
    public void BlockingThePointerStopsNewClicksButLetsADragEnd()
    {
        var item = CreateDraggableRecorder();
        Engine.PressPointer(ScreenCenter);
        Engine.MovePointerTo(ScreenCenter + MovementThatCountsAsDrag);
        // The drag has already begun here, so the release must still deliver its end. The tap that
        // follows is held back by the block, which is still on when the clicks are counted.
        Pointer.IsBlocked = true;
        Engine.ReleasePointer();
        Engine.Tap(ScreenCenter);
        AssertDragStartAndEndCounts(item, expectedStarts: 1, expectedEnds: 1);
        Assert.Equal(0, item.CountCalls("click"));
    }

    [Fact]
    public void NoButtonIsHoveredDuringADrag()
    {
        var item = CreateDraggableRecorder();
        // The button is a child of the draggable item and covers its middle. The press lands on
        // the button, while the drag goes to the item.
        var buttonOnItem = new Node("Button", item.Node) { Size = new Vector2(200) }.AddComponent<Button>();
        Engine.MovePointerTo(ScreenCenter);
        Engine.RunFor(SecondsUntilHoverIsNoticed);
        Assert.Equal(buttonOnItem.Node, Pointer.HoveredNode);
        Engine.PressPointer(ScreenCenter);
        Engine.MovePointerTo(ScreenCenter + MovementThatCountsAsDrag);
        Assert.True(Pointer.IsDragging);
        Assert.Null(Pointer.HoveredNode);
    }

    [Fact]
    public void PausingTheGameEndsADrag()
    {
        var item = CreateDraggableRecorder();
        Engine.PressPointer(ScreenCenter);
        Engine.MovePointerTo(ScreenCenter + MovementThatCountsAsDrag);
        // The pointer is never released in this test, so the end of the drag can come only from
        // the pause. The game resumes at once, and the drag must not resume with it.
        App.SetPaused(true);
        App.SetPaused(false);
        Engine.RunFrames();
        AssertDragStartAndEndCounts(item, expectedStarts: 1, expectedEnds: 1);
        Assert.False(Pointer.IsDragging);
        Assert.False(Pointer.IsDown);
    }

    /// <summary>For example, a page for testers opens while the player drags an item.</summary>
    [Fact]
    public void ADragEndsWhenAnotherNodeGetsThePointerExclusively()
    {
        var item = CreateDraggableRecorder();
        Engine.PressPointer(ScreenCenter);
        Engine.MovePointerTo(ScreenCenter + MovementThatCountsAsDrag);
        // The end is expected directly after this assignment, without another frame. The release
        // below must then not end the drag a second time.
        Pointer.OnlyNodeReceivingInput = ComponentCallRecorder.Create(x: 0, y: 0, parent: _screen).Node;
        AssertDragStartAndEndCounts(item, expectedStarts: 1, expectedEnds: 1);
        Engine.ReleasePointer();
        AssertDragStartAndEndCounts(item, expectedStarts: 1, expectedEnds: 1);
        Assert.Equal(0, item.CountCalls("click"));
    }

    [Fact]
    public void NoDragStartsIfThePointerIsBlockedBeforeThePress()
    {
        var item = CreateDraggableRecorder();
        // With the block set before the press, the item must not react to the movement at all,
        // neither after 60 units nor after 120.
        Pointer.IsBlocked = true;
        Engine.PressPointer(ScreenCenter);
        Engine.MovePointerTo(ScreenCenter + MovementThatCountsAsDrag);
        Engine.MovePointerTo(ScreenCenter + 2 * MovementThatCountsAsDrag);
        Engine.ReleasePointer();
        AssertDragStartAndEndCounts(item, expectedStarts: 0, expectedEnds: 0);
    }

    [Fact]
    public void NoDragStartsIfThePointerIsBlockedDirectlyAfterThePress()
    {
        var item = CreateDraggableRecorder();
        Engine.PressPointer(ScreenCenter);
        // The press has reached the item, but the pointer has not moved yet, so no drag has begun
        // that the block would have to let finish.
        Pointer.IsBlocked = true;
        Engine.MovePointerTo(ScreenCenter + MovementThatCountsAsDrag);
        Engine.MovePointerTo(ScreenCenter + 2 * MovementThatCountsAsDrag);
        Engine.ReleasePointer();
        AssertDragStartAndEndCounts(item, expectedStarts: 0, expectedEnds: 0);
    }

    [Fact]
    public void AStartedDragContinuesIfThePointerIsBlocked()
    {
        var item = CreateDraggableRecorder();
        Engine.PressPointer(ScreenCenter);
        Engine.MovePointerTo(ScreenCenter + MovementThatCountsAsDrag);
        // The movement before the block was long enough to begin the drag. This order is what
        // separates the case from a block directly after the press.
        Pointer.IsBlocked = true;
        Engine.MovePointerTo(ScreenCenter + 2 * MovementThatCountsAsDrag);
        Engine.ReleasePointer();
        AssertDragStartAndEndCounts(item, expectedStarts: 1, expectedEnds: 1);
    }

    /// <summary>
    /// A tap on a blocked screen is kept and performed later. After a block of 2 seconds it still
    /// counts, but after 3 seconds it is dropped.
    /// </summary>
    [Theory]
    [InlineData(2f, 1)]
    [InlineData(3f, 0)]
    public void ATapOnABlockedScreenIsPerformedIfTheBlockEndsWithinTwoSeconds(float seconds, int clicks)
    {
        var target = ComponentCallRecorder.Create(x: 0, y: 0, parent: _screen);
        Pointer.IsBlocked = true;
        Engine.Tap(ScreenCenter);
        Engine.RunFor(seconds);
        Assert.Equal(0, target.CountCalls("click"));
        Pointer.IsBlocked = false;
        // The kept tap is not performed by the assignment itself, so the engine needs a moment to
        // run before the click is counted.
        Engine.RunFor(0.2f);
        Assert.Equal(clicks, target.CountCalls("click"));
    }

    /// <summary>Other taps on a blocked screen are performed when the block ends.</summary>
    [Fact]
    public void ATapOnABlockedScreenIsIgnoredIfItRepeatsThePreviousTap()
    {
        var target = ComponentCallRecorder.Create(x: 0, y: 0, parent: _screen);
        Engine.Tap(ScreenCenter);
        Assert.Equal(1, target.CountCalls("click"));
        // The first tap was performed and left the count at 1. This one has the same position and
        // target, so it counts as a repetition and the count must not rise.
        TapBlockedScreenAndEndBlock(ScreenCenter);
        Assert.Equal(1, target.CountCalls("click"));
    }

    [Fact]
    public void ATapOnABlockedScreenIsIgnoredIfItsTargetIsCoveredWhenTheBlockEnds()
    {
        var target = ComponentCallRecorder.Create(x: 0, y: 0, parent: _screen);
        // The cover is created between the tap and the end of the block. As the later node it lies
        // in front, so the tapped node is no longer the one that would be hit.
        TapBlockedScreenAndEndBlock(ScreenCenter, doBeforeBlockEnds: CoverTappedNode);
        Assert.Equal(0, target.CountCalls("click"));

        void CoverTappedNode() => ComponentCallRecorder.Create(x: 0, y: 0, parent: _screen);
    }

    [Fact]
    public void TapsAndKeysOnABlockedScreenArePerformedInOrderWhenTheBlockEnds()
    {
        List<string> performed = [];
        CreateButton("Left", 0).Clicked += () => performed.Add("tap on the left");
        CreateButton("Right", 300).Clicked += () => performed.Add("tap on the right");

        Pointer.IsBlocked = true;
        // The right button is tapped first although it was created last, so neither the order of
        // creation nor the position could produce the expected list by chance.
        Engine.Tap("Right");
        Pointer.QueueKeyPress(() => performed.Add("key"));
        Engine.Tap("Left");
        Engine.RunFor(0.5f);
        Assert.Empty(performed);

        Pointer.IsBlocked = false;
        Engine.RunFor(0.5f);
        Assert.Equal(["tap on the right", "key", "tap on the left"], performed);
    }

    /// <summary>Otherwise, an impatient player would close two popups.</summary>
    [Fact]
    public void AKeyPressedTwiceWhileTheScreenIsBlockedTakesEffectOnceAfterwards()
    {
        var performedCount = 0;
        // Both calls pass the same delegate instance, which stands for the same key. Keep it in
        // one variable instead of writing the lambda twice.
        Action onKey = () => performedCount++;
        Pointer.IsBlocked = true;
        Pointer.QueueKeyPress(onKey);
        Pointer.QueueKeyPress(onKey);
        Pointer.IsBlocked = false;
        Engine.RunFor(0.5f);
        Assert.Equal(1, performedCount);
    }

    [Fact]
    public void TheGameRunsFasterWhileATapWaitsForTheEndOfAnInputBlock()
    {
        CreateButton("Button", 0);
        Pointer.IsBlocked = true;
        Engine.Tap(ScreenCenter);
        // The tap above is still waiting, and that makes the game hurry towards the end of the
        // block.
        Assert.True(MeasureGameSpeed() > 2);

        Pointer.IsBlocked = false;
        Engine.RunFor(0.5f);
        Assert.Equal(1, MeasureGameSpeed(), 0.02);
        // A block without a waiting tap must not change the speed, so blocking alone is not the
        // cause.
        Pointer.IsBlocked = true;
        Assert.Equal(1, MeasureGameSpeed(), 0.02);

        // Returns how many game seconds pass in one real second. For example, 1.5 game seconds in
        // 0.5 real seconds give 3, and normal speed gives 1.
        double MeasureGameSpeed()
        {
            var (gameStart, realStart) = (Time.GameSeconds, Time.RealSeconds);
            Engine.RunFor(0.5f);
            return (Time.GameSeconds - gameStart) / (Time.RealSeconds - realStart);
        }
    }

    [Fact]
    public void AnItemThatWasPressedOnABlockedScreenCanBeDraggedAfterTheBlock()
    {
        var item = CreateDraggableRecorder();
        Pointer.IsBlocked = true;
        // The press comes during the block and the movement after it. In contrast to a press on a
        // screen that is blocked afterwards, the drag is expected to begin.
        Engine.PressPointer(ScreenCenter);
        Pointer.IsBlocked = false;
        Engine.MovePointerTo(ScreenCenter + MovementThatCountsAsDrag);
        Engine.ReleasePointer();
        AssertDragStartAndEndCounts(item, expectedStarts: 1, expectedEnds: 1);
        Assert.Equal(0, item.CountCalls("click"));
    }

    /// <summary>
    /// Performs the steps in the order the tests depend on: block, tap, optional change of the
    /// scene, end of the block. The time at the end lets a kept tap be performed before the caller
    /// counts clicks.
    /// </summary>
    private void TapBlockedScreenAndEndBlock(Vector2 position, Action? doBeforeBlockEnds = null)
    {
        Pointer.IsBlocked = true;
        Engine.Tap(position);
        doBeforeBlockEnds?.Invoke();
        Pointer.IsBlocked = false;
        Engine.RunFor(0.2f);
    }

    /// <summary>
    /// The item extends 200 units from its center, so the pointer is still on it after the longest
    /// movement of 120 units.
    /// </summary>
    private DragCallRecorder CreateDraggableRecorder() =>
        new Node("Item", _screen) { Size = new Vector2(400) }.AddComponent<DragCallRecorder>();

    private Button CreateButton(string name, float x) =>
        new Node(name, _screen) { Size = new Vector2(200), Position = new Vector2(x, 0) }.AddComponent<Button>();

    /// <summary>
    /// Comparing both counts as one pair makes a failure show the starts and the ends together.
    /// </summary>
    private static void AssertDragStartAndEndCounts(DragCallRecorder item, int expectedStarts, int expectedEnds) =>
        Assert.Equal((expectedStarts, expectedEnds), (item.CountCalls("begin"), item.CountCalls("end")));

    [Fact]
    public void AButtonGrowsUnderThePointerUnlessItIsDisabled()
    {
        var button = CreateButton("Button", 0);
        Engine.MovePointerTo(ScreenCenter);
        Engine.RunFor(SecondsUntilHoverIsNoticed);
        Assert.Equal(button.Node, Pointer.HoveredNode);
        Assert.True(button.Node.PressScale > 1);

        // The pointer stays where it is. Disabling the button must be enough to end the hover and
        // bring the scale back to 1.
        button.Interactable = false;
        Engine.RunFor(0.5f);
        Assert.Null(Pointer.HoveredNode);
        Assert.Equal(1, button.Node.PressScale);
    }

    /// <summary>No click follows if the pointer leaves the button or is canceled.</summary>
    [Fact]
    public void APressedButtonReturnsToItsPositionEvenWithoutAClick()
    {
        var button = ViewFactory.Create<Button>("GreenButton", _screen);
        // Most buttons grow under the pointer, which would also correct the position. Buttons that react to any key do not.
        button.ClicksOnAnyKey = true;
        // The resting position is taken before the first press, since a press moves the content
        // down.
        var position = button.Content!.AnchoredPosition;
        PressAndReleaseAfter(MovePointerAway);
        PressAndReleaseAfter(CancelPointer);
        // The button also reacts to a press that follows a canceled one.
        PressAndReleaseAfter(MovePointerAway);
        // Minimizing the window cancels the pointer, and no release follows.
        Engine.PressPointer(ScreenCenter);
        // Canceling only queues an action. No release follows here that would let the engine
        // process it, so frames must run before the position is compared.
        CancelPointer();
        Engine.RunFrames();
        AssertNear(position, button.Content.AnchoredPosition);

        // Checks that the content has moved down before the click is prevented. Otherwise a button
        // that never moves would pass.
        void PressAndReleaseAfter(Action preventClick)
        {
            Engine.PressPointer(ScreenCenter);
            Assert.True(button.Content.AnchoredPosition.Y < position.Y);
            preventClick();
            Engine.ReleasePointer();
            AssertNear(position, button.Content.AnchoredPosition);
        }

        void MovePointerAway() => Engine.MovePointerTo(ScreenCenter + new Vector2(0, 600));

        static void CancelPointer() => Pointer.QueueAction(PointerAction.Cancel, ScreenCenter);
    }

    [Fact]
    public void PressingAnyKeyClicksOnlyButtonsThatAllowIt()
    {
        var clicks = 0;
        var button = CreateButtonClickedByAnyKey(() => clicks++);
        // The helper has switched this on. The test first switches it off and then on again, so
        // that the same button shows both results.
        button.ClicksOnAnyKey = false;
        Button.ClickTopmostButtonForAnyKey();
        Assert.Equal(0, clicks);

        button.ClicksOnAnyKey = true;
        Button.ClickTopmostButtonForAnyKey();
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void NoKeyClicksAButtonWhileTheScreenIsBlocked()
    {
        var clicks = 0;
        CreateButtonClickedByAnyKey(() => clicks++);
        Pointer.IsBlocked = true;
        Button.ClickTopmostButtonForAnyKey();
        Pointer.IsBlocked = false;
        Assert.Equal(0, clicks);
    }

    [Fact]
    public void NoKeyClicksAButtonWhileThePlayerTypesAText()
    {
        var clicks = 0;
        CreateButtonClickedByAnyKey(() => clicks++);
        Keyboard.IsTextInputActive = true;
        Button.ClickTopmostButtonForAnyKey();
        // Switched off before the assertion, so that a failed assertion does not leave it on.
        Keyboard.IsTextInputActive = false;
        Assert.Equal(0, clicks);
    }

    [Fact]
    public void NoKeyClicksAButtonBehindAPopup()
    {
        var clicks = 0;
        CreateButtonClickedByAnyKey(() => clicks++);
        // The button fills the screen, so most of it can remain uncovered around a popup of 500
        // units. The key must still not click it.
        _ = new Node("Popup", _screen) { Size = new Vector2(500), BlocksPointer = true };
        Button.ClickTopmostButtonForAnyKey();
        Assert.Equal(0, clicks);
    }

    /// <summary>Other lists can be scrolled by dragging a button.</summary>
    [Fact]
    public void ADragThatStartsOnAButtonNeitherClicksItNorScrollsThePages()
    {
        var clicks = 0;
        var pages = CreateScrollablePagesWithButton(() => clicks++);
        // The drag goes to the left, the direction that does scroll the pages when it starts
        // outside the button.
        Engine.Drag(ScreenCenter, ScreenCenter - MovementThatCountsAsDrag);
        Assert.Equal(0, clicks);
        Assert.Equal(0, pages.ScrollOffset.X);
    }

    [Fact]
    public void AVeryShortDragOnAButtonClicksItWithoutScrollingThePages()
    {
        var clicks = 0;
        var pages = CreateScrollablePagesWithButton(() => clicks++);
        // 30 units are too short for a drag, so the press remains a click.
        Engine.Drag(ScreenCenter, ScreenCenter - new Vector2(30, 0));
        Assert.Equal(1, clicks);
        Assert.Equal(0, pages.ScrollOffset.X);
    }

    [Fact]
    public void ADragThatStartsOutsideTheButtonScrollsThePages()
    {
        var clicks = 0;
        var pages = CreateScrollablePagesWithButton(() => clicks++);
        // The button reaches 150 units above the center and the pages reach 300, so a point at 200
        // is on the pages but above the button.
        var outsideButton = ScreenCenter + new Vector2(0, 200);
        Engine.Drag(outsideButton, outsideButton - MovementThatCountsAsDrag);
        Assert.Equal(0, clicks);
        Assert.True(pages.ScrollOffset.X > 0);
    }

    /// <summary>
    /// The fast speed must be high enough that a press merely stops the list. At the slow speed,
    /// the same press and release must also click.
    /// </summary>
    private const float FastListSpeed = 2000,
        SlowListSpeed = 200;

    [Theory]
    [InlineData(FastListSpeed)]
    [InlineData(SlowListSpeed)]
    public void APressStopsAMovingList(float speed)
    {
        var list = CreateMovingListWithButton(speed, out _);
        Engine.PressPointer(ScreenCenter);
        var offsetAtPress = list.ScrollOffset.Y;
        Engine.RunFor(0.5f);
        Assert.Equal(offsetAtPress, list.ScrollOffset.Y);
    }

    [Theory]
    [InlineData(FastListSpeed, 0)]
    [InlineData(SlowListSpeed, 1)]
    public void AButtonInAMovingListCanBeClickedOnlyIfTheListIsSlow(float speed, int expectedClicks)
    {
        CreateMovingListWithButton(speed, out var button);
        Engine.PressPointer(ScreenCenter);
        // The press has stopped the list long before the release, so the speed at the moment of
        // the press decides whether the button is clicked.
        Engine.RunFor(0.5f);
        Engine.ReleasePointer();
        Assert.Equal(expectedClicks, button.CountCalls("click"));
    }

    private ScrollView CreateMovingListWithButton(float speed, out ComponentCallRecorder button)
    {
        var window = new Node("List", _screen) { Size = new Vector2(600) };
        var content = new Node("Content", window) { Size = new Vector2(600, 9000) };
        // The button is as tall as the content, so it is still under the pointer after the list
        // has moved.
        button = ComponentCallRecorder.Create(x: 0, y: 0, size: 9000, parent: content);
        var list = window.AddComponent<ScrollView>();
        Engine.RunFrames();
        list.Velocity = new Vector2(0, speed);
        Engine.RunFor(0.05f);
        return list;
    }

    /// <summary>The button has a height of 100. Only the given height of its upper part is visible.</summary>
    [Theory]
    [InlineData("only its upper edge is visible", 10, null, 0)]
    [InlineData("its middle is just hidden", 45, null, 0)]
    [InlineData("its middle is just visible", 55, null, 1)]
    [InlineData("all of it is visible", 100, null, 1)]
    [InlineData("its middle is hidden, but its text is visible", 45, 20f, 1)]
    [InlineData("its middle and its text are hidden", 10, 20f, 0)]
    public void APartlyVisibleButtonCanBeClickedIfItsMiddleOrItsTextIsVisible(
        string situation,
        int visibleHeight,
        float? distanceOfTextFromTop,
        int expectedClicks
    )
    {
        var clicks = 0;
        CreateListWithPartlyVisibleButton(visibleHeight, distanceOfTextFromTop, onClick: () => clicks++);
        // The tap is 3 units above the lower edge of the list, so it hits the button even if just
        // 10 units are visible. What decides is whether the middle, 50 units from the top, or the
        // text is visible. Text at a distance of 20 covers 15 to 25, so 45 visible units show it
        // and 10 do not.
        Engine.Tap(ScreenPositionAtLowerEndOfList);
        Assert.True(expectedClicks == clicks, $"{situation}: {clicks} clicks");
    }

    /// <summary>The player can drag the list by the button even if the button is too hidden to be clicked.</summary>
    /// <param name="visibleHeight">How much of the button is visible. Its whole height is 100.</param>
    /// <param name="distanceOfTextFromTop">Null if the button has no text.</param>
    [Theory]
    [InlineData(10, null)]
    [InlineData(45, null)]
    [InlineData(55, null)]
    [InlineData(100, null)]
    [InlineData(45, 20f)]
    [InlineData(10, 20f)]
    public void APartlyVisibleButtonCanBeUsedToDragItsList(int visibleHeight, float? distanceOfTextFromTop)
    {
        var list = CreateListWithPartlyVisibleButton(visibleHeight, distanceOfTextFromTop, onClick: () => { });
        // The list can also be dragged after a tap that did not click the button.
        Engine.Tap(ScreenPositionAtLowerEndOfList);
        const float DragDistance = 200;
        Engine.Drag(ScreenPositionAtLowerEndOfList, ScreenPositionAtLowerEndOfList + new Vector2(0, DragDistance));
        // The list starts with an offset equal to the visible height, which must be subtracted.
        // With 45 visible units, for example, the offset must exceed 145 after the drag.
        var scrolledDistance = list.ScrollOffset.Y - visibleHeight;
        Assert.True(scrolledDistance > DragDistance / 2);
    }

    private const float ListHeight = 600,
        NormalizedPositionAtTopOfList = 1;

    private static Vector2 ScreenPositionAtLowerEndOfList => ScreenCenter - new Vector2(0, ListHeight / 2 - 3);

    private ScrollView CreateListWithPartlyVisibleButton(int visibleHeight, float? distanceOfTextFromTop, Action onClick)
    {
        const float ContentHeight = 3000,
            ButtonHeight = 100;
        var window = new Node("List", _screen) { Size = new Vector2(600, ListHeight) };
        var content = new Node("Content", window) { Size = new Vector2(600, ContentHeight) };
        // The upper edge of the content is at 1500, so the list first shows 900 to 1500. The row's
        // center is at 1500 - 600 - 50 = 850, which puts its upper edge at exactly 900. An offset
        // of 10 therefore reveals 10 units of the row.
        var row = new Node("Row", content)
        {
            Size = new Vector2(600, ButtonHeight),
            // The row is just below the visible part of the list.
            Position = new Vector2(0, ContentHeight / 2 - ListHeight - ButtonHeight / 2),
        };
        if (distanceOfTextFromTop is { } distance)
            new Node("Text", row)
            {
                // For a distance of 20, the center of the text is at 50 - 20 = 30 above the center
                // of the row.
                Size = new Vector2(300, 10),
                Position = new Vector2(0, ButtonHeight / 2 - distance),
            }.AddComponent<Label>();
        row.AddComponent<Button>().Clicked += onClick;
        window.AddComponent<Clip>();
        var list = window.AddComponent<ScrollView>();
        Engine.RunFrames();
        // Scrolls down by as much as should be visible of the row, since the row begins directly
        // below the visible part.
        list.ScrollOffset = new Vector2(0, visibleHeight);
        Engine.RunFor(0.1f);
        return list;
    }

    [Fact]
    public void AButtonThatReplacesAnotherIgnoresClicksMeantForTheOldOne()
    {
        var (first, next, other) = (CreateButton("First", 0), CreateButton("Next", 0), CreateButton("Other", 300));
        next.Node.SetActive(false);
        first.Clicked += () =>
        {
            // The swap happens inside the click handler, so the next button appears under a
            // pointer that has just clicked.
            first.Node.SetActive(false);
            next.Node.SetActive(true);
        };
        var clicks = "";
        next.Clicked += () => clicks += "next ";
        other.Clicked += () => clicks += "other ";

        // The following clicks were still meant for the old button.
        Engine.Tap(ScreenCenter);
        Engine.Tap(ScreenCenter);
        Engine.RunFor(0.2f);
        // Neither a pause of 0.2 seconds nor a shift of 10 units makes this a click meant for the
        // new button.
        Engine.Tap(ScreenCenter + new Vector2(10, 0));
        Assert.Equal("", clicks);

        // A click on a different button shows that the player has moved on. From then on the new
        // button accepts clicks, even two in a row.
        Engine.Tap(ScreenCenter + new Vector2(300, 0));
        Engine.Tap(ScreenCenter);
        Engine.Tap(ScreenCenter);
        Assert.Equal("other next next ", clicks);
    }

    /// <summary>A button that appears under the pointer without scrolling ignores clicks for a moment.</summary>
    [Fact]
    public void AButtonThatTheMouseWheelScrolledUnderThePointerCanBeClickedAtOnce()
    {
        var window = new Node("List", _screen) { Size = new Vector2(600) };
        var content = new Node("Content", window) { Size = new Vector2(600, 9000) };
        var clicks = 0;
        // Row 0 has its center at 4450 and so touches the upper edge of the content at 4500. The
        // rows follow without gaps, and they share one counter, so it does not matter which of
        // them ends up under the pointer.
        for (var row = 0; row < 80; row++)
            new Node($"Row {row}", content) { Size = new Vector2(600, 100), Position = new(0, 4450 - 100 * row) }
                .AddComponent<Button>()
                .Clicked += () => clicks++;
        window.AddComponent<ScrollView>();
        Engine.MovePointerTo(ScreenCenter);
        // Lets the time pass in which buttons that have just appeared ignore clicks, so that the
        // scrolling alone is tested.
        Engine.RunFor(1);
        Engine.ScrollWheel("List", notches: -1);
        // Buttons cannot be clicked while their list moves fast.
        const float SecondsUntilListIsSlow = 0.6f;
        Engine.RunFor(SecondsUntilListIsSlow);
        Engine.Tap(ScreenCenter);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void TheSelectedNodeIsNotifiedWhenAnotherOneIsClicked()
    {
        var (selected, other) = (
            ComponentCallRecorder.Create(x: 0, y: 0, parent: _screen),
            ComponentCallRecorder.Create(x: 300, y: 0, parent: _screen)
        );
        // The name is needed twice: to find the node for the tap, and in the recorded call, which
        // ends with the name of the newly clicked node.
        other.Node.Name = "Other";
        Pointer.SelectNode(selected.Node);
        // A click on the selected node itself must leave it selected.
        Engine.Tap(ScreenCenter);
        Assert.Equal(selected.Node, Pointer.SelectedNode);
        Engine.Tap("Other");
        Assert.Equal(1, selected.CountCalls("deselect Other"));
    }

    [Fact]
    public void RowsOutsideTheVisibleAreaOfAListCannotBeHit()
    {
        CreateListInPager(out _, out _);
        // The list reaches 300 units below the center, so this point is 100 units beyond its edge.
        // The pager has the same height and cannot be hit there either.
        var belowVisibleArea = ScreenCenter - new Vector2(0, 400);
        Assert.NotNull(Pointer.HitTest(ScreenCenter));
        Assert.Null(Pointer.HitTest(belowVisibleArea));
    }

    [Fact]
    public void AHorizontalDragOnAVerticalListMovesThePagerBehindIt()
    {
        var list = CreateListInPager(out var pager, out var row);
        // The list scrolls vertically, so it must leave a sideways movement to the pager, its
        // parent, and stay at its upper end.
        Engine.Drag(ScreenCenter, ScreenCenter + new Vector2(200, 0));
        Assert.Equal(1, pager.CountCalls("begin"));
        Assert.Equal(NormalizedPositionAtTopOfList, list.NormalizedVerticalPosition);
        Assert.Equal(0, row.CountCalls("click"));
    }

    [Fact]
    public void AListContinuesToScrollAfterAVerticalDragAndItsRowsAreNotClicked()
    {
        var list = CreateListInPager(out _, out var row);
        Engine.Drag(ScreenCenter, ScreenCenter + new Vector2(0, 200));
        var offsetAtRelease = list.ScrollOffset.Y;
        // The end of the list is the height of the content minus that of the window, 3000 - 600 =
        // 2400. The list must move on by at least 50 units without passing it.
        const float MinDistanceAfterRelease = 50,
            OffsetAtEndOfList = 2400;
        Engine.RunFor(3);
        Assert.InRange(list.ScrollOffset.Y, offsetAtRelease + MinDistanceAfterRelease, OffsetAtEndOfList);
        Assert.Equal(0, row.CountCalls("click"));
    }

    [Fact]
    public void AListThatIsDraggedBeyondItsUpperEndSpringsBack()
    {
        var list = CreateListInPager(out _, out var row);
        list.NormalizedVerticalPosition = NormalizedPositionAtTopOfList;
        // A negative offset is a gap above the first row.
        Engine.Drag(ScreenCenter, ScreenCenter - new Vector2(0, 250));
        // The list follows the pointer for only part of the 250 units: the gap must be visible, at
        // least 20, but no larger than 200.
        Assert.InRange(list.ScrollOffset.Y, -200, -20);
        Engine.RunFor(2);
        Assert.Equal(0, list.ScrollOffset.Y, 0.1f);
        Assert.Equal(0, row.CountCalls("click"));
    }

    private Button CreateButtonClickedByAnyKey(Action onClick)
    {
        var button = new Node("Continue", _screen) { Size = Screen.Size }.AddComponent<Button>();
        button.ClicksOnAnyKey = true;
        button.Clicked += onClick;
        return button;
    }

    /// <summary>The player can scroll the pages by dragging above or below the button, but not the button itself.</summary>
    private ScrollView CreateScrollablePagesWithButton(Action onClick)
    {
        // The window shows 600 of 1800 units, so the pages can move sideways. The button is as
        // wide as the pages but half as high as the window, which leaves 150 units free above and
        // below it.
        var book = new Node("Book", _screen) { Size = new Vector2(600) };
        var pages = new Node("Pages", book) { Size = new Vector2(1800, 600) };
        var scroll = book.AddComponent<ScrollView>();
        (scroll.Horizontal, scroll.Vertical, scroll.CanScrollByDraggingButtons) = (true, false, false);
        // Tests compare the offset with exactly 0, so the pages must start there.
        scroll.ScrollOffset = Vector2.Zero;
        new Node("Button", pages) { Size = new Vector2(1800, 300) }
            .AddComponent<Button>()
            .Clicked += onClick;
        return scroll;
    }

    private ScrollView CreateListInPager(out DragCallRecorder pager, out ComponentCallRecorder row)
    {
        // The pager is the parent of the list, so it can receive a drag that the list does not
        // use.
        pager = new Node("Pager", _screen) { Size = new Vector2(600) }.AddComponent<DragCallRecorder>();
        var window = new Node("List", pager.Node) { Size = new Vector2(600) };
        var content = new Node("Content", window) { Size = new Vector2(600, 3000) };
        row = ComponentCallRecorder.Create(x: 0, y: -1500, size: 4000, parent: content);
        window.AddComponent<Clip>();
        return window.AddComponent<ScrollView>();
    }

    [Fact]
    public void AnOverlapStartsWhenTwoTriggersTouchAndEndsWhenOneIsDisabled()
    {
        var (square, circle) = CreateOverlapTriggersThatDoNotTouch();
        Engine.RunFor(0.1f);
        Assert.Equal(0, square.CountCalls("enter"));

        MoveCircleIntoSquare(circle);
        // The overlap must be noticed before the circle is disabled, or there would be no overlap
        // to end. The frames are therefore as long as a fixed time step.
        Engine.RunFrames(5, Time.FixedDeltaSeconds);
        circle.Enabled = false;
        Engine.RunFor(0.1f);
        Assert.Equal(1, square.CountCalls("enter"));
        Assert.Equal(1, square.CountCalls("exit"));
    }

    [Fact]
    public void AnOverlapEndsWhenTheOtherNodeIsDestroyed()
    {
        var (square, circle) = CreateOverlapTriggersThatDoNotTouch();
        MoveCircleIntoSquare(circle);
        Engine.RunFor(0.1f);
        // The square has to be told about the end although the other node no longer exists.
        circle.Node.Destroy();
        Engine.RunFor(0.1f);
        Assert.Equal(1, square.CountCalls("enter"));
        Assert.Equal(1, square.CountCalls("exit"));
    }

    /// <summary>The circle is just beyond the upper right corner of the square.</summary>
    private static (ComponentCallRecorder Square, OverlapTrigger Circle) CreateOverlapTriggersThatDoNotTouch()
    {
        var square = ComponentCallRecorder.Create(x: 0, y: 0, size: 1);
        square.Node.AddComponent<OverlapTrigger>();
        // The corner of the square is at (0.5, 0.5). From (0.9, 0.9) it is about 0.57 away, more
        // than the radius of 0.5, although the bounding box of the circle already overlaps the
        // square.
        var circle = new Node { Position = new Vector2(0.9f) }.AddComponent<OverlapTrigger>(trigger => trigger.Radius = 0.5f);
        return (square, circle);
    }

    /// <summary>
    /// From (0.8, 0.8) the corner of the square is about 0.42 away, less than the radius of 0.5, so
    /// the two shapes touch.
    /// </summary>
    private static void MoveCircleIntoSquare(OverlapTrigger circle) => circle.Node.Position = new Vector2(0.8f);
}
