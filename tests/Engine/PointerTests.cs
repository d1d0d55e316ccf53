/*
 * Drives the engine's pointer with simulated presses, moves, wheel turns and keys, and checks
 * which nodes hear clicks, drags, hovers and trigger notices. A test builds its nodes, acts
 * through Bench, then reads what a Probe or DragProbe has written down or what a handler on
 * Clicked has added up. Y points upwards and a node without a position sits at its parent's
 * middle, so Middle plus an offset names a point on it. Pointer, Time and Keyboard are reached
 * statically, and the order in which a test blocks the screen, taps and frees it again is often
 * the very thing under test.
 */
namespace Tests.EngineTests;

public sealed class PointerTests : EngineTest
{
    private readonly Node _screen;

    /// <summary>
    /// The screen is made in the constructor body because Bench belongs to the base class: a field
    /// initializer here would run before the engine exists. xUnit builds the class anew for each
    /// case, so each starts with its own screen.
    /// </summary>
    public PointerTests() => _screen = Probe.NewScreen();

    [Fact]
    public void What_is_drawn_on_top_gets_the_click()
    {
        // Both probes cover the same 200 by 200 in the middle. The later sibling lies over the
        // earlier one and takes the first tap.
        var (lifted, later) = (Probe.At(0, 0, parent: _screen), Probe.At(0, 0, parent: _screen));
        Bench.Tap(Middle);
        Assert.Equal((0, 1), (lifted.Count("click"), later.Count("click")));
        // As an item is that she drags, lays down and drags again.
        var sorting = lifted.Node.AddComponent<Sorting>();
        // Round one ends at (1, 2), round two at (2, 3). Nothing here sets Enabled back to true,
        // so the second round also demands that SetLayerAndOrder lifts a node whose Sorting was
        // switched off.
        for (var time = 1; time <= 2; time++)
        {
            sorting.SetLayerAndOrder("Popup", 0);
            Bench.Tap(Middle);
            sorting.Enabled = false;
            Bench.Tap(Middle);
            Assert.Equal((time, 1 + time), (lifted.Count("click"), later.Count("click")));
        }
        // Lifted a third time the node would take the tap, but its Group lets the pointer through
        // to the probe beneath, hence 4 for that one and still 2 here.
        sorting.SetLayerAndOrder("Popup", 0);
        lifted.Node.AddComponent<Group>().BlocksPointer = false;
        Bench.Tap(Middle);
        Assert.Equal((2, 4), (lifted.Count("click"), later.Count("click")));
    }

    /// <summary>
    /// The threshold lies somewhere between 10 and 60. Below it the gesture is a click without
    /// begin or end, above it a drag without a click.
    /// </summary>
    [Theory]
    [InlineData(10, 0, 1)]
    [InlineData(60, 1, 0)]
    public void A_drag_begins_beyond_the_threshold_ends_once_and_is_no_click(float distance, int drags, int clicks)
    {
        var probe = new Node("Item", _screen) { Size = new Vector2(400) }.AddComponent<DragProbe>();
        Bench.Drag(Middle, Middle + new Vector2(distance, 0));
        // Drag has let go already, as the tests show that count clicks straight after it. This
        // second release must add neither an end nor a click.
        Bench.Release();
        Assert.Equal((drags, drags, clicks), (probe.Count("begin"), probe.Count("end"), probe.Count("click")));
    }

    /// <summary>It can be seized by its trigger alone, which may lie beside it.</summary>
    [Theory]
    [InlineData(100, 0, false, 1)]
    [InlineData(140, 0, false, 1)]
    [InlineData(136, 36, false, 0)]
    [InlineData(136, 36, true, 1)]
    [InlineData(156, 0, true, 0)]
    [InlineData(0, 0, false, 0)]
    public void What_has_no_size_is_where_its_trigger_is(float x, float y, bool isBox, int clicks)
    {
        var probe = Probe.At(0, 0, 0, _screen);
        // A radius of 0 leaves the box in force. The shape's centre is 100 to the right of the
        // node: (136, 36) is about 50.9 from it, just outside the circle of 50 but inside the box,
        // which reaches 50 each way. (156, 0) is 56 away and misses the box, and the node's own
        // place, (0, 0), is not hit either.
        probe.Node.AddComponent<OverlapTrigger>(trigger =>
            (trigger.Radius, trigger.BoxSize, trigger.Offset) = (isBox ? 0 : 50, new Vector2(100), new Vector2(100, 0))
        );
        Bench.Tap(Middle + new Vector2(x, y));
        Assert.Equal(clicks, probe.Count("click"));
    }

    [Fact]
    public void The_blocker_stops_new_input_but_lets_a_drag_end()
    {
        var probe = new Node("Item", _screen) { Size = new Vector2(400) }.AddComponent<DragProbe>();
        Bench.Press(Middle);
        Bench.MoveTo(Middle + new Vector2(90, 0));
        // By now the drag is under way, since 90 is beyond the threshold. Its release must get
        // through the block, or the probe would never hear the end; the tap after it is new input
        // and gives no click.
        Pointer.IsBlocked = true;
        Bench.Release();
        Bench.Tap(Middle);
        Assert.Equal((1, 0), (probe.Count("end"), probe.Count("click")));
    }

    /// <summary>A list is dragged by the button that the pointer rested on; then the window is put away.</summary>
    [Fact]
    public void While_it_drags_the_pointer_rests_on_nothing_and_a_window_that_goes_ends_the_drag()
    {
        var probe = new Node("Item", _screen) { Size = new Vector2(400) }.AddComponent<DragProbe>();
        // The button is a child of the DragProbe, so it is what the pointer hits, while the drag
        // goes up to the parent.
        var button = new Node("Button", probe.Node) { Size = new Vector2(200) }.AddComponent<Button>();
        Bench.MoveTo(Middle);
        Bench.RunFor(0.3f);
        Assert.Equal(button.Node, Pointer.HoveredNode);
        Bench.Press(Middle);
        Bench.MoveTo(Middle + new Vector2(90, 0));
        Assert.Equal((true, null), (Pointer.IsDragging, Pointer.HoveredNode));
        // No release is ever sent here. Pausing alone has to end the drag and clear IsDown, or the
        // pointer would come back still holding the item.
        App.SetPaused(true);
        App.SetPaused(false);
        Bench.RunFrames();
        Assert.Equal((false, false, 1), (Pointer.IsDragging, Pointer.IsDown, probe.Count("end")));
    }

    /// <summary>A page of the makers lies over the game, whose drag would otherwise never end.</summary>
    [Fact]
    public void Whoever_takes_the_pointer_for_himself_ends_what_is_under_way()
    {
        var probe = new Node("Item", _screen) { Size = new Vector2(400) }.AddComponent<DragProbe>();
        Bench.Press(Middle);
        Bench.MoveTo(Middle + new Vector2(90, 0));
        // The counts are read without a frame in between, so the drag must end within this very
        // assignment. The release that follows finds nothing more to end and makes no click.
        Pointer.ExclusiveNode = Probe.At(0, 0, parent: _screen).Node;
        Assert.Equal((1, 1), (probe.Count("begin"), probe.Count("end")));
        Bench.Release();
        Assert.Equal((1, 0), (probe.Count("end"), probe.Count("click")));
    }

    /// <summary>Blocked before the press, before it has moved far enough, and in the drag.</summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 0)]
    [InlineData(2, 1)]
    public void No_drag_begins_on_a_blocked_screen(int moment, int drags)
    {
        var probe = new Node("Item", _screen) { Size = new Vector2(400) }.AddComponent<DragProbe>();
        // Moment 0 is blocked throughout. Moment 1 is free for the press only, so the move of 60
        // crosses the threshold under the block and begins nothing. Moment 2 is still free at 60,
        // so the drag begins, and it must also end although the block comes before the release.
        Pointer.IsBlocked = moment == 0;
        Bench.Press(Middle);
        Pointer.IsBlocked = moment <= 1;
        Bench.MoveTo(Middle + new Vector2(60, 0));
        Pointer.IsBlocked = true;
        Bench.MoveTo(Middle + new Vector2(120, 0));
        Bench.Release();
        Assert.Equal((drags, drags), (probe.Count("begin"), probe.Count("end")));
    }

    /// <summary>
    /// A blocked tap is kept for a while and then dropped: after 2 seconds it still clicks, after 3
    /// it is too old. The zero checked before the screen is freed shows that it does not click
    /// early.
    /// </summary>
    [Theory]
    [InlineData(2f, 1)]
    [InlineData(3f, 0)]
    public void A_tap_on_a_blocked_screen_is_done_when_it_is_free_again_but_not_long_after(float seconds, int clicks)
    {
        var probe = Probe.At(0, 0, parent: _screen);
        Pointer.IsBlocked = true;
        Bench.Tap(Middle);
        Bench.RunFor(seconds);
        Assert.Equal(0, probe.Count("click"));
        Pointer.IsBlocked = false;
        Bench.RunFor(0.2f);
        Assert.Equal(clicks, probe.Count("click"));
    }

    [Fact]
    public void A_tap_on_a_blocked_screen_is_forgotten_when_it_repeats_the_last_or_something_else_lies_there()
    {
        var probe = Probe.At(0, 0, parent: _screen);
        Bench.Tap(Middle);
        // The place is the one that was clicked a moment ago, so the kept tap counts as a
        // repetition and is dropped; the count stays at the 1 of the first tap.
        TapWhileBlocked(Middle, () => { });
        Assert.Equal(1, probe.Count("click"));
        // After four seconds the next tap is no longer a repetition. That leaves the new probe,
        // laid over the old one before the screen is freed, as the reason why the old one hears
        // nothing.
        Bench.RunFor(4);
        TapWhileBlocked(Middle, () => Probe.At(0, 0, parent: _screen));
        Assert.Equal(1, probe.Count("click"));
    }

    [Fact]
    public void Taps_and_keys_on_a_blocked_screen_have_their_turn_in_order_and_the_game_hurries_for_them()
    {
        var order = "";
        foreach (var (name, x) in new[] { ("a", 0f), ("b", 300f) })
        {
            // At 200 wide and 300 apart the two buttons do not overlap. The foreach variable is
            // fresh in each round, so each handler adds its own letter.
            var button = new Node(name, _screen) { Size = new Vector2(200), Position = new Vector2(x, 0) }.AddComponent<Button>();
            button.Clicked += () => order += name;
        }
        Pointer.IsBlocked = true;
        Bench.Tap("b");
        // Pressed twice in her impatience, it closes one thing and not two.
        Action key = () => order += "!";
        Pointer.QueueTap(key);
        Pointer.QueueTap(key);
        Bench.Tap("a");
        // Both clocks are read together, so that their advance can be compared over the same
        // stretch: with taps waiting, half a real second must bring more than a whole second of
        // game time.
        var (start, realStart) = (Time.GameSeconds, Time.RealSeconds);
        Bench.RunFor(0.5f);
        Assert.True(Time.GameSeconds - start > 2 * (Time.RealSeconds - realStart));

        Pointer.IsBlocked = false;
        Bench.RunFor(0.5f);
        // Taps and key share one queue: b first, then the key, once for its two entries, then a.
        Assert.Equal("b!a", order);
        (start, realStart) = (Time.GameSeconds, Time.RealSeconds);
        // With the queue empty the game is back at its usual pace, and the two clocks agree to
        // within 0.01 seconds. The last stretch below asks the same of a blocked screen on which
        // nothing waits: it is the waiting input that hurries the game, not the block.
        Bench.RunFor(0.5f);
        Assert.Equal(Time.RealSeconds - realStart, Time.GameSeconds - start, 0.01);
        // The next time that she has to wait she has not tapped yet.
        Pointer.IsBlocked = true;
        (start, realStart) = (Time.GameSeconds, Time.RealSeconds);
        Bench.RunFor(0.5f);
        Assert.Equal(Time.RealSeconds - realStart, Time.GameSeconds - start, 0.01);
    }

    /// <summary>
    /// What counts is whether the screen is free when the threshold is crossed, not when the press
    /// is made. The press under the block still seizes the item, so the move of 90 begins a drag,
    /// and its release is no click.
    /// </summary>
    [Fact]
    public void What_is_seized_on_a_blocked_screen_can_be_dragged_once_it_is_free()
    {
        var probe = new Node("Item", _screen) { Size = new Vector2(400) }.AddComponent<DragProbe>();
        Pointer.IsBlocked = true;
        Bench.Press(Middle);
        Pointer.IsBlocked = false;
        Bench.MoveTo(Middle + new Vector2(90, 0));
        Bench.Release();
        Assert.Equal((1, 1, 0), (probe.Count("begin"), probe.Count("end"), probe.Count("click")));
    }

    /// <summary>
    /// Runs the callback after the tap and before the screen is freed, so it can change what lies
    /// there while the tap waits. The 0.2 seconds at the end give a kept tap the time to be carried
    /// out; without them a count of no new clicks would prove nothing.
    /// </summary>
    private void TapWhileBlocked(Vector2 place, Action meanwhile)
    {
        Pointer.IsBlocked = true;
        Bench.Tap(place);
        meanwhile();
        Pointer.IsBlocked = false;
        Bench.RunFor(0.2f);
    }

    [Fact]
    public void A_button_swells_while_the_pointer_rests_on_it_and_only_if_it_would_answer()
    {
        var button = new Node("Button", _screen) { Size = new Vector2(200) }.AddComponent<Button>();
        Bench.MoveTo(Middle);
        Bench.RunFor(0.3f);
        Assert.Equal((button.Node, true), (Pointer.HoveredNode, button.Node.PressScale > 1));

        // The pointer has not moved, so the button must lose the hover by its own change, and its
        // scale must return to exactly 1, not just near it.
        button.Interactable = false;
        Bench.RunFor(0.5f);
        Assert.Equal((null, 1f), (Pointer.HoveredNode, button.Node.PressScale));
    }

    [Fact]
    public void The_face_of_a_button_sinks_when_pressed_and_is_back_in_its_place_after_each_slip()
    {
        var button = Views.Create<Button>("GreenButton", _screen);
        // One that swells under the pointer would right itself.
        button.ClicksOnAnyKey = true;
        // Taken before the first press, so that a small error left by one press would show up in
        // the later ones instead of becoming the new measure.
        var place = button.Content!.AnchoredPosition;
        for (var press = 0; press < 3; press++)
        {
            Bench.Press(Middle);
            Assert.True(button.Content.AnchoredPosition.Y < place.Y);
            // Rounds 0 and 2 slip off the button by moving 600 up, round 1 has the press
            // cancelled. Mixing them shows that neither way out spoils the next press.
            if (press == 1)
                Pointer.QueueAction(PointerAction.Cancel, Middle);
            else
                Bench.MoveTo(Middle + new Vector2(0, 600));
            Bench.Release();
            AssertNear(place, button.Content.AnchoredPosition);
        }
        // The window was put away in the middle of it.
        Bench.Press(Middle);
        // Unlike in the loop no release follows, so the cancel alone must bring the face back.
        Pointer.QueueAction(PointerAction.Cancel, Middle);
        Bench.RunFrames();
        AssertNear(place, button.Content.AnchoredPosition);
    }

    [Fact]
    public void A_key_answers_the_button_that_waits_for_any_unless_something_covers_it_or_the_screen_is_blocked()
    {
        var clicks = 0;
        var button = new Node("Continue", _screen) { Size = Screen.Size }.AddComponent<Button>();
        button.Clicked += () => clicks++;
        // One that does not say so means nothing by a key.
        Button.ClickAnyKeyButton();
        Assert.Equal(0, clicks);
        // Of the five calls in this test only the next one may click: the first comes before this
        // flag is set, and the later three meet a blocked screen, active text input and a popup
        // over the middle. Hence the single click at the end.
        button.ClicksOnAnyKey = true;
        Button.ClickAnyKeyButton();
        Pointer.IsBlocked = true;
        Button.ClickAnyKeyButton();
        Pointer.IsBlocked = false;
        // The space between two names.
        Keyboard.IsTextInputActive = true;
        Button.ClickAnyKeyButton();
        Keyboard.IsTextInputActive = false;
        _ = new Node("Popup", _screen) { Size = new Vector2(500), BlocksPointer = true };
        Button.ClickAnyKeyButton();
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void A_drag_that_begins_on_a_button_neither_turns_the_page_nor_clicks_but_a_slip_of_the_hand_does()
    {
        var clicks = 0;
        var book = new Node("Book", _screen) { Size = new Vector2(600) };
        // Three pages wide in a book that shows one. The button spans them all but is only 300
        // high, so it reaches 150 above and below the middle.
        var pages = new Node("Pages", book) { Size = new Vector2(1800, 600) };
        var scroll = book.AddComponent<ScrollView>();
        (scroll.Horizontal, scroll.Vertical, scroll.CanDragFromButtons) = (true, false, false);
        scroll.Offset = Vector2.Zero;
        var button = new Node("Button", pages) { Size = new Vector2(1800, 300) }.AddComponent<Button>();
        button.Clicked += () => clicks++;

        // 60 is a drag and 30 is not. With CanDragFromButtons off, the drag from the button is
        // lost altogether, while the shorter move still clicks.
        Bench.Drag(Middle, Middle - new Vector2(60, 0));
        Assert.Equal((0, 0f), (clicks, scroll.Offset.X));
        Bench.Drag(Middle, Middle - new Vector2(30, 0));
        Assert.Equal((1, 0f), (clicks, scroll.Offset.X));

        // 200 above the middle lies outside the button, so the same move of 60 now turns the page.
        // The click count stays at 1.
        Bench.Drag(Middle + new Vector2(0, 200), Middle + new Vector2(-60, 200));
        Assert.Equal((1, true), (clicks, scroll.Offset.X > 0));
    }

    [Theory]
    [InlineData(2000, 0)]
    [InlineData(200, 1)]
    public void A_press_on_a_button_stops_its_list_and_counts_only_if_the_button_could_be_aimed_at(float speed, int clicks)
    {
        var window = new Node("List", _screen) { Size = new Vector2(600) };
        var content = new Node("Content", window) { Size = new Vector2(600, 9000) };
        // As tall as the whole content, so the press meets this probe wherever the list has got
        // to.
        var button = Probe.At(0, 0, 9000, content);
        var list = window.AddComponent<ScrollView>();
        Bench.RunFrames();
        list.Velocity = new Vector2(0, speed);
        Bench.RunFor(0.05f);

        // The press must hold the list still for as long as it lasts, at either speed. At 2000 a
        // second the list was too fast to aim at and the release gives no click; at 200 it does.
        Bench.Press(Middle);
        var held = list.Offset.Y;
        Bench.RunFor(0.5f);
        Assert.Equal(held, list.Offset.Y);
        Bench.Release();
        Assert.Equal(clicks, button.Count("click"));
    }

    /// <summary>A row of 100 ends 300 above the list's middle, where the list is cut off at so many points of the row.</summary>
    [Theory]
    [InlineData(10, null, 0)]
    [InlineData(45, null, 0)]
    [InlineData(55, null, 1)]
    [InlineData(100, null, 1)]
    [InlineData(45, 20f, 1)]
    [InlineData(10, 20f, 0)]
    public void AButtonTakesClicksOnceItsMiddleOrItsTextIsScrolledIntoView(int visibleHeight, float? textBelowTop, int clicks)
    {
        var window = new Node("List", _screen) { Size = new Vector2(600) };
        var content = new Node("Content", window) { Size = new Vector2(600, 3000) };
        // The content's top is at 1500, so the row's top lies 600 below it, exactly at the lower
        // edge of the list before it is scrolled. An offset of 45 therefore shows the upper 45 of
        // the row's 100.
        var row = new Node("Row", content) { Size = new Vector2(600, 100), Position = new Vector2(0, 1500 - 600 - 50) };
        // The row's top is 50 above its own middle, so 20 below the top is 30 above the middle.
        // The label is 10 high and fills 15 to 25: in full view at 45, still hidden at 10. At 45
        // the row's middle, at 50, is out of sight, so there only the text can earn the click.
        if (textBelowTop is { } top)
            new Node("Text", row) { Size = new Vector2(300, 10), Position = new Vector2(0, 50 - top) }.AddComponent<Label>();
        var clicked = 0;
        row.AddComponent<Button>().Clicked += () => clicked++;
        window.AddComponent<Clip>();
        var list = window.AddComponent<ScrollView>();
        Bench.RunFrames();
        list.Offset = new Vector2(0, visibleHeight);
        Bench.RunFor(0.1f);
        // Three points inside the list's lower edge, so even the narrowest strip of 10 is met.
        var visibleEdge = Middle - new Vector2(0, 300 - 3);

        Bench.Tap(visibleEdge);
        Assert.Equal(clicks, clicked);

        // Whether or not the tap counted, the row must pass a drag on to the list. Asking for 100
        // out of 200 leaves room for the threshold.
        Bench.Drag(visibleEdge, visibleEdge + new Vector2(0, 200));
        Assert.True(list.Offset.Y > visibleHeight + 100, "A button that is cut off no longer moves its list");
    }

    [Fact]
    public void AButtonInTheOldPlaceOfAnotherTakesNoClickThatWasMeantForThat()
    {
        // The first two share one place, and only one of them is active at a time; the third
        // stands clear of them.
        var (first, next, other) = (NewButton(0), NewButton(0), NewButton(300));
        next.Node.SetActive(false);
        first.Clicked += () =>
        {
            first.Node.SetActive(false);
            next.Node.SetActive(true);
        };
        var clicks = "";
        next.Clicked += () => clicks += "next ";
        other.Clicked += () => clicks += "other ";

        Bench.Tap(Middle);
        // Neither this tap nor the one 10 beside it, 0.2 seconds later, may reach the button that
        // has just taken the place of the first.
        Bench.Tap(Middle);
        Bench.RunFor(0.2f);
        // A hand is never quite still.
        Bench.Tap(Middle + new Vector2(10, 0));
        Assert.Equal("", clicks);
        // A click elsewhere lifts the guard: without any further wait, both taps in the old place
        // now count.
        Bench.Tap(Middle + new Vector2(300, 0));
        Bench.Tap(Middle);
        Bench.Tap(Middle);
        Assert.Equal("other next next ", clicks);

        Button NewButton(float x) =>
            new Node("Button", _screen) { Size = new Vector2(200), Position = new Vector2(x, 0) }.AddComponent<Button>();
    }

    /// <summary>A list under a resting mouse, whose buttons leave no gap.</summary>
    [Fact]
    public void WhatTheWheelBringsUnderThePointerTakesAClickAtOnce()
    {
        var window = new Node("List", _screen) { Size = new Vector2(600) };
        var content = new Node("Content", window) { Size = new Vector2(600, 9000) };
        var clicks = 0;
        // The 80 rows fill the upper 8000 of the content edge to edge, the first centred 50 below
        // its top, and all add to one counter. Whichever row the wheel brings under the pointer
        // must answer, though another was there before: scrolling does not count as one button
        // replacing another.
        for (var row = 0; row < 80; row++)
            new Node($"Row {row}", content) { Size = new Vector2(600, 100), Position = new(0, 4450 - 100 * row) }
                .AddComponent<Button>()
                .Clicked += () => clicks++;
        window.AddComponent<ScrollView>();
        Bench.MoveTo(Middle);
        Bench.RunFor(1);
        Bench.ScrollWheel("List", -1);
        Bench.RunFor(0.6f);
        Bench.Tap(Middle);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void The_selected_node_is_told_what_was_hit_instead()
    {
        var (selected, other) = (Probe.At(0, 0, parent: _screen), Probe.At(300, 0, parent: _screen));
        // Probe.At calls every node "Probe". This name lets the tap below find its target and
        // turns up in the notice that the selected probe writes down.
        other.Node.Name = "Other";
        Pointer.SelectNode(selected.Node);
        Bench.Tap(Middle);
        Assert.Equal(selected.Node, Pointer.SelectedNode);
        Bench.Tap("Other");
        Assert.Equal(1, selected.Count("deselect Other"));
    }

    [Fact]
    public void A_list_hides_its_rows_from_the_pointer_glides_springs_back_and_hands_sideways_drags_on()
    {
        var pager = new Node("Pager", _screen) { Size = new Vector2(600) }.AddComponent<DragProbe>();
        var window = new Node("List", pager.Node) { Size = new Vector2(600) };
        var content = new Node("Content", window) { Size = new Vector2(600, 3000) };
        var row = Probe.At(0, -1500, 4000, content);
        window.AddComponent<Clip>();
        var list = window.AddComponent<ScrollView>();

        // 400 below the middle is 100 beyond the lower edge of the list, so its clip must keep the
        // rows there from being hit.
        Assert.Null(Pointer.HitTest(Middle - new Vector2(0, 400)));
        Bench.Drag(Middle, Middle + new Vector2(200, 0));
        // The list scrolls up and down only, so a sideways drag goes to the pager around it and
        // the list stays at its top, position 1.
        Assert.Equal((1, 1f), (pager.Count("begin"), list.VerticalPosition));

        Bench.Drag(Middle, Middle + new Vector2(0, 200));
        var released = list.Offset.Y;
        Bench.RunFor(3);
        // 2400 is the end of the list, 3000 of content less the 600 shown. It must glide at least
        // 50 further after the release without passing that.
        Assert.InRange(list.Offset.Y, released + 50, 2400);

        list.VerticalPosition = 1;
        Bench.Drag(Middle, Middle - new Vector2(0, 250));
        // Pulled down 250 at its top, the list gives way by 20 to 200 and then returns to 0. None
        // of these drags may count as a click on the row.
        Assert.InRange(list.Offset.Y, -200, -20);
        Bench.RunFor(2);
        Assert.Equal(0, list.Offset.Y, 0.1f);
        Assert.Equal(0, row.Count("click"));
    }

    [Fact]
    public void Triggers_enter_once_and_exit_when_the_other_is_switched_off()
    {
        var probe = Probe.At(0, 0, 1);
        probe.Node.AddComponent<OverlapTrigger>();
        // Against a corner at (0.5, 0.5) of the unit square the circle's centre is first 0.4 away
        // on both axes, about 0.57 in all and beyond its radius, though their bounding boxes would
        // overlap. Moved to 0.8 it is about 0.42 away and touches.
        var round = new Node { Position = new Vector2(0.9f) }.AddComponent<OverlapTrigger>(trigger => trigger.Radius = 0.5f);
        Bench.RunFor(0.1f);
        Assert.Equal(0, probe.Count("enter"));

        round.Node.Position = new Vector2(0.8f);
        // Five fixed steps of lasting contact must give one enter, not five.
        Bench.RunFrames(5, Time.FixedDeltaSeconds);
        round.Enabled = false;
        Bench.RunFor(0.1f);
        Assert.Equal((1, 1), (probe.Count("enter"), probe.Count("exit")));
        // Switching it on while it still overlaps is a new enter, and destroying it must bring the
        // second exit just as switching it off brought the first.
        round.Enabled = true;
        Bench.RunFor(0.1f);
        round.Node.Destroy();
        Bench.RunFor(0.1f);
        Assert.Equal((2, 2), (probe.Count("enter"), probe.Count("exit")));
    }
}
