/*
 * Drives a real GameWindow with SDL events and reads back its pixels, its place and the state of
 * the game. Tell pushes an event, lets the window poll it and runs frames, so that the game has
 * reacted when a test looks. XOf and YOf turn places of the game into window pixels, and PixelAt
 * reads what the window has drawn. Tests about closing and reopening run the window's own loop and
 * act from a probe's EachFrame, then use Reopen and Place to see what was remembered. The
 * constructor selects drawing by the processor before it opens the window, and Dispose puts shared
 * device state back.
 */
using System.Net.NetworkInformation;
using SDL;
using SkiaSharp;
using static System.Reflection.BindingFlags;
using static SDL.SDL3;

namespace Tests.EngineTests;

/// <summary>What the system tells a window reaches the game, and what the window shows can be read back. No display is needed.</summary>
public sealed unsafe class WindowTests : EngineTest
{
    /// <summary>A third of the surface, which stands in the middle.</summary>
    private const int Width = 575,
        Height = 812,
        Left = 100;

    /// <summary>
    /// Initializers run before the constructor's body, so this is the size from before the window
    /// reports that of its display.
    /// </summary>
    private readonly (int, int) _display = Device.DisplaySize;
    private readonly Node _screen;
    private GameWindow _window;

    public WindowTests()
    {
        // The setting is read when a window is made, so it has to come before NewWindow. PixelAt
        // depends on it, as it reads the surface that this way of drawing fills.
        Settings.Overrides["Drawing"] = "cpu";
        _screen = Probe.NewScreen();
        _window = NewWindow();
        // All of XOf, YOf and the constants count on this size. Tests that change it have to
        // correct for it.
        SDL_SetWindowSize(Native, Width, Height);
    }

    /// <summary>
    /// It is looked up at each use, so it stays right after Reopen. It takes the first window SDL
    /// knows, which is why a test must close one window before it opens the next. SDL hands over
    /// the list, so it is freed here, after the entry has been read.
    /// </summary>
    private static SDL_Window* Native
    {
        get
        {
            int count;
            var all = SDL_GetWindows(&count);
            var window = all[0];
            SDL_free(all);
            return window;
        }
    }

    public override void Dispose()
    {
        // The window goes first, while the state it was given still stands. The static values
        // after it would otherwise reach the next test.
        _window.Dispose();
        (Device.DisplaySize, Device.ClipboardWriter, Audio.HasDevice) = (_display, null, false);
        base.Dispose();
    }

    /// <summary>Only the left button counts, and none while somebody else has the keyboard and mouse.</summary>
    [Theory]
    [InlineData(SDLButton.SDL_BUTTON_LEFT, false, 1)]
    [InlineData(SDLButton.SDL_BUTTON_RIGHT, false, 0)]
    [InlineData(SDLButton.SDL_BUTTON_LEFT, true, 0)]
    public void AClickReachesWhatLiesThere(SDLButton button, bool losesFocus, int clicks)
    {
        // One probe lies where the click goes, the other far from it. The second shows that the
        // click does not simply reach everything.
        var (low, high) = (Probe.At(-300, -900, parent: _screen), Probe.At(300, 600, parent: _screen));
        Tell(Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, button));
        if (losesFocus)
            Tell(SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST);
        Tell(Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP, button));
        Assert.Equal((0, clicks), (low.Count("click"), high.Count("click")));

        // The variants of an SDL_Event share their memory and each begins with the type, so
        // setting it inside the variant sets it for the event.
        static SDL_Event Mouse(SDL_EventType type, SDLButton button) =>
            new()
            {
                button = new()
                {
                    type = type,
                    button = (byte)button,
                    down = type == SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN,
                    x = XOf(300),
                    y = YOf(600),
                },
            };
    }

    [Fact]
    public void ThePointerRestsWhereItIsUntilItLeaves()
    {
        // It lies at the point to which Move sends the pointer.
        var button = new Node("Button", _screen) { Size = new(200), Position = new(300, 600) }.AddComponent<Button>();
        Bench.RunFrames();
        Move();
        Assert.Equal(button.Node, Pointer.HoveredNode);
        Tell(SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE);
        Assert.Null(Pointer.HoveredNode);
    }

    /// <summary>Whoever drags a thing past the edge still holds it.</summary>
    [Fact]
    public void APressedPointerStaysWhereItLeftTheWindow()
    {
        Move();
        // Without the press the pointer would be gone after the window is left, as the test above
        // shows.
        Bench.Press(Pointer.Position);
        var place = Pointer.Position;
        Tell(SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE);
        Assert.Equal((place, true), (Pointer.Position, Pointer.IsDown));
    }

    [Fact]
    public void TheWheelTurnsTheListBelowIt()
    {
        // It fills the screen, so it lies below the pointer wherever that is. Move has to come
        // first, because the wheel events below carry no place of their own.
        var wheel = new Node("Wheel", _screen) { Size = Screen.Size }.AddComponent<WheelProbe>();
        Move();
        foreach (var (x, y) in new[] { (0, 2), (3, 0) })
            Tell(
                new SDL_Event
                {
                    wheel = new()
                    {
                        type = SDL_EventType.SDL_EVENT_MOUSE_WHEEL,
                        x = x,
                        y = y,
                    },
                }
            );
        // Two notches upwards arrive as 2. Three to the right arrive as -3, so a sideways turn is
        // reversed and drives the same list.
        Assert.Equal([2, -3], wheel.Turns);
    }

    [Theory]
    [InlineData(SDL_Keycode.SDLK_ESCAPE, Key.Escape, false)]
    [InlineData(SDL_Keycode.SDLK_RETURN, Key.Enter, false)]
    [InlineData(SDL_Keycode.SDLK_KP_ENTER, Key.Enter, false)]
    [InlineData(SDL_Keycode.SDLK_SPACE, Key.Space, false)]
    [InlineData(SDL_Keycode.SDLK_F2, Key.F2, false)]
    [InlineData(SDL_Keycode.SDLK_F3, Key.F3, false)]
    [InlineData(SDL_Keycode.SDLK_BACKSPACE, Key.Backspace, true)]
    public void AKeyThatIsHeldCountsOnceUnlessItDeletes(SDL_Keycode code, Key key, bool repeats)
    {
        // First the key goes down, then the system repeats it. Backspace counts both times, the
        // others once. Comparing the whole list also shows that no second key was taken for
        // pressed.
        foreach (var isHeld in new[] { false, true })
        {
            Tell(
                new SDL_Event
                {
                    key = new()
                    {
                        type = SDL_EventType.SDL_EVENT_KEY_DOWN,
                        key = code,
                        repeat = isHeld,
                    },
                }
            );
            Assert.Equal(isHeld && !repeats ? [] : [key], Enum.GetValues<Key>().Where(each => Keyboard.WasPressed(each)));
        }
    }

    [Fact]
    public void WhatIsCopiedCanBePastedElsewhere()
    {
        // The letter beyond ASCII shows that the text survives the way through UTF-8.
        Device.Clipboard = "Maë 7";
        Assert.Equal("Maë 7", SDL_GetClipboardText());
    }

    [Fact]
    public void WhatIsTypedArrives()
    {
        // The event holds a pointer and not the text, so the bytes must stay in place until Tell
        // has polled it. The zero marks the end for SDL.
        fixed (byte* text = "Maë\0"u8)
            Tell(
                new SDL_Event
                {
                    text = new() { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = text },
                }
            );
        Assert.Equal("Maë", Keyboard.TypedText);
    }

    [Fact]
    public void TheDisplaysSizeIsKnown()
    {
        SDL_Rect display;
        SDL_GetDisplayBounds(SDL_GetPrimaryDisplay(), &display);
        Assert.Equal((display.w, display.h), Device.DisplaySize);
    }

    /// <summary>The game's first words are in it.</summary>
    [Fact]
    public void TheSystemsLanguageIsTaken()
    {
        // Elsewhere no variable decides it.
        if (!OperatingSystem.IsLinux())
            return;
        // The language is the part before the underscore and the country the one between it and
        // the dot. LANGUAGE is set as well, because it could otherwise outrank LANG.
        SDL_setenv_unsafe("LANG", "de_AT.UTF-8", overwrite: 1);
        SDL_setenv_unsafe("LANGUAGE", "", overwrite: 1);
        GameWindow.ReadLocale();
        Assert.Equal(("de", "AT"), (Device.Language, Device.Country));
    }

    /// <summary>A screen was taken away, or another has fewer pixels.</summary>
    [Theory]
    [InlineData("9000 40 500 700")]
    [InlineData("-300 200 500 700 maximised")]
    [InlineData("30 40 500 9000")]
    [InlineData("nonsense")]
    [InlineData("0 0 0 0 maximised")]
    public void ItOpensWhereItCanBeSeen(string place)
    {
        // The words are x, y, width and height, and "maximised" if it filled the screen. Reopen
        // reads them, so they have to be written before it.
        DataFiles.WriteText("window", place);
        Reopen();
        var (x, y, width, height, _) = Place;
        SDL_Rect screen;
        SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &screen);
        Assert.True(new SKRectI(0, 0, screen.w, screen.h).Contains(SKRectI.Create(x, y, width, height)), $"{Place}");
        // The size is kept where it fits, even if the place has to change. In the first two cases
        // 500 by 700 is still there; 9000 is too high, and the last two give no usable size, so
        // there it must be another.
        Assert.Equal(place.Contains(" 500 700"), (width, height) == (500, 700));
    }

    /// <summary>She lets it go half over the edge and later makes it taller than the screen: it is hers. At the next start all of it is in view.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatSheDoesWithItStaysUntilTheNextStart(bool isMaximised)
    {
        SDL_SetWindowSize(Native, 500, 900);
        SDL_SetWindowPosition(Native, -200, 40);
        List<(int, int, int, int, bool)> seen = [];
        var since = SDL_GetTicks();
        // The steps run inside the window's own loop, because RunUntilClosed does not return
        // before the end.
        Probe.At(0, 0, 0).EachFrame = () =>
        {
            if (SDL_GetTicks() - since < 700)
                return;
            // Each step waits 700 milliseconds of real time, long enough for the window to have
            // reacted to the last change and to have settled.
            since = SDL_GetTicks();
            seen.Add(Place);
            if (seen.Count == 1)
            {
                // Now it hangs over the left edge and is taller than the screen. The next entry
                // shows that the window leaves both alone.
                SDL_SetWindowSize(Native, 500, 800);
                SDL_SetWindowPosition(Native, -200, 40);
            }
            // This size fits the screen again, so it can come back unchanged at the next start.
            if (seen.Count == 2)
                SDL_SetWindowSize(Native, 500, 700);
            if (seen.Count < 3)
                return;
            if (isMaximised)
                _window.State.Maximise();
            App.RequestQuit();
        };
        _window.DrawFrame();
        _window.RunUntilClosed();
        // Too large for the screen on which it opened.
        Assert.Equal((0, 40, 326, 706, false), seen[0]);
        // Nothing has moved it back while it was open. After Reopen the x of -200 has become 0,
        // and the size is as she left it. The 326 by 706 of the first entry has the proportions of
        // the surface, 375 by 812.
        Assert.Equal([(-200, 40, 500, 800, false), (-200, 40, 500, 700, false)], seen[1..]);
        Reopen();
        Assert.Equal((0, 40, 500, 700, isMaximised), Place);
    }

    [Fact]
    public void TheSystemOffersItsInputMethodsOnlyWhereSomethingCanBeTyped()
    {
        foreach (var wantsText in new[] { true, false })
        {
            Keyboard.IsTextInputActive = wantsText;
            // The game states its wish in a property, and polling hands it on to SDL. Both
            // directions are tried, as the input has to stop too.
            _window.PollEvents();
            Assert.Equal(wantsText, (bool)SDL_TextInputActive(Native));
        }
    }

    [Fact]
    public void AWindowThatIsPutAwayPausesTheGame()
    {
        Assert.False(_window.IsSoundOff);
        Tell(SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED);
        // Game and sound stop together and come back together, so both are compared at once.
        Assert.Equal((true, true), (App.IsPaused, _window.IsSoundOff));
        Tell(SDL_EventType.SDL_EVENT_WINDOW_RESTORED);
        Assert.Equal((false, false), (App.IsPaused, _window.IsSoundOff));
    }

    /// <summary>Some desktops only stop to ask for pictures. None that forgets to may stop a game in play.</summary>
    [Theory]
    [InlineData(SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED)]
    [InlineData(SDL_EventType.SDL_EVENT_MOUSE_MOTION)]
    [InlineData(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN)]
    [InlineData(SDL_EventType.SDL_EVENT_MOUSE_WHEEL)]
    public void AWindowOutOfSightPausesTheGameUntilItIsUsed(SDL_EventType use)
    {
        // The test sets the visibility itself, as no desktop is there to hide the window.
        _window.Visibility = new(_ => true);
        for (var frame = 0; frame < 2; frame++)
            _window.Visibility.OnFrameShown(unchecked(0UL - 3000));
        // The frames above claim a time 3000 below zero, which wraps round to a huge number. A
        // subtraction without overflow checks turns it back: at tick 200 such a frame is 3200 old.
        // So the window seems to have waited for seconds without any waiting in the test.
        _window.PauseWhileHidden();
        Assert.Equal((true, true), (App.IsPaused, _window.IsSoundOff));

        Tell(use);
        // The event alone does not lift the pause. It marks the window as used, and this call
        // draws the conclusion.
        _window.PauseWhileHidden();
        Assert.Equal((false, false), (App.IsPaused, _window.IsSoundOff));
    }

    /// <summary>She may have moved another window that stood before it. What opened by itself would then be news for an empty chair.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void SheIsBackWhenTheWindowIsInFrontAndNotOnlyInSight(bool isInFront)
    {
        // It begins like the test above, with a window that is out of sight and a game that is
        // paused.
        _window.Visibility = new(_ => true);
        for (var frame = 0; frame < 2; frame++)
            _window.Visibility.OnFrameShown(unchecked(0UL - 3000));
        _window.PauseWhileHidden();
        if (isInFront)
            _window.State.BringToFront();
        _window.Visibility.MarkVisible();
        _window.PauseWhileHidden();
        // The game goes on in both cases. The time of the last input, which is below zero while
        // nobody is there, is renewed only if the window is in front.
        Assert.Equal((false, isInFront), (App.IsPaused, Pointer.LastInputTime >= 0));
    }

    [Fact]
    public void AClickOnANoticeIsAnsweredUnlessItWasTakenBack()
    {
        List<string> answered = [];
        foreach (var name in new[] { "energy", "chest", "wheel" })
        {
            // Showing a notice returns the action that takes it back. The window supplies
            // ShowNotification, so it must be open by now.
            var takeBack = Device.ShowNotification!(name, "", () => answered.Add(name));
            if (name == "chest")
                takeBack!();
        }
        // Maximised and then put away, so that the answer has to bring back the larger state and
        // not just some window.
        _window.State.Maximise();
        _window.State.Minimise();
        // The notices are numbered from 1 in the order they were shown. 3 is "wheel", 2 is "chest"
        // and was taken back, and 1 is "energy", whose second click finds nothing left to answer.
        foreach (var number in new uint[] { 3, 2, 1, 1 })
            Tell(
                new SDL_Event
                {
                    notification = new() { type = SDL_EventType.SDL_EVENT_NOTIFICATION_ACTION_INVOKED, which = number },
                }
            );
        Assert.Equal(["wheel", "energy"], answered);
        // The game is there at once, and as large as it was.
        Assert.Equal((false, true, true), (_window.State.IsMinimised, _window.State.IsInFront, _window.State.IsMaximised));
    }

    [Fact]
    public void ItClosesWhenTheGameHasNothingMoreToSay()
    {
        var listener = _screen.AddComponent<LastWord>();
        // First the listener objects: polling returns true, so the window stays open, and it comes
        // back up. Then it agrees, polling returns false, and the window stays put away.
        foreach (var mayClose in new[] { false, true })
        {
            listener.MayClose = mayClose;
            _window.State.Minimise();
            Assert.Equal(!mayClose, Tell(SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED));
            // She is to read what it has to say.
            Assert.Equal(mayClose, _window.State.IsMinimised);
        }
    }

    /// <summary>The surface stands between strips of velvet with a brass edge, and only what changes is drawn again.</summary>
    [Fact]
    public void ItShowsTheScene()
    {
        var picture = new Node("Picture", _screen) { Size = new(300), Position = new(300, 600) }.AddComponent<Picture>();
        (picture.Solid, picture.Color) = (true, Color.Parse("#FF0000"));
        // The place is red and its mirror image is not, which would fail if the picture were
        // turned round.
        Show();
        Assert.Equal((true, false), (IsRed(300, 600), IsRed(-300, -600)));
        // The middle of the left strip, and its last column before the surface begins.
        var (velvet, brass) = (PixelAt(Left / 2, Height / 2), PixelAt(Left - 1, Height / 2));
        Assert.True(velvet.Red > velvet.Green && brass.Green > velvet.Green + 60, $"{velvet} {brass}");

        // Something else may be shown for a while.
        _window.DrawFrame((canvas, _) => canvas.Clear(SKColors.Blue));
        Assert.Equal(SKColors.Blue, PixelAt(Left / 2, Height / 2));
        // The blue covered the strips as well. Drawing only what changed in the scene would leave
        // them blue, so the window has to know that its picture is no longer its own.
        Show();
        Assert.Equal((true, velvet), (IsRed(300, 600), PixelAt(Left / 2, Height / 2)));

        // Both the place it left and the one it reached have to be drawn again.
        picture.Node.Position = new(-300, -600);
        Show();
        Assert.Equal((false, true), (IsRed(300, 600), IsRed(-300, -600)));
        // At 575 - 200 = 375 pixels the surface fills the window and the strips are gone. XOf
        // still counts the left one, hence the subtraction below.
        SDL_SetWindowSize(Native, Width - 2 * Left, Height);
        Show();
        Assert.Equal(SKColors.Red, PixelAt((int)XOf(-300) - Left, (int)YOf(-600)));

        (picture.Node.Position, picture.Node.Size) = (default, Screen.Size);
        Show();
        Assert.True(IsAllRed());
        // Another window lay before it, and the system has not kept what was there.
        SDL_ClearSurface(SDL_GetWindowSurface(Native), 0, 0, 0, 1);
        // Shows that the clearing took effect, or the last check would prove nothing.
        Assert.False(IsAllRed());
        // The scene itself has not changed, so without this event the window would have no reason
        // to draw.
        Tell(SDL_EventType.SDL_EVENT_WINDOW_EXPOSED);
        Show();
        Assert.True(IsAllRed());

        // The frames settle the scene, polling takes in a new size or a lost picture, and drawing
        // comes last to show both.
        void Show()
        {
            Bench.RunFrames();
            _window.PollEvents();
            _window.DrawFrame();
        }

        static bool IsRed(float x, float y) => PixelAt((int)XOf(x), (int)YOf(y)) == SKColors.Red;

        // Looks at one column over the full height and one row over the full width. It fits a
        // window without strips, since the row begins at 0 and ends at 375.
        static bool IsAllRed() =>
            Enumerable.Range(0, Height).All(y => PixelAt(9, y) == SKColors.Red)
            && Enumerable.Range(0, Width - 2 * Left).All(x => PixelAt(x, 9) == SKColors.Red);
    }

    /// <summary>Systems order the bytes of a colour in their own way. The picture comes tile by tile, and nothing beside a tile changes.</summary>
    [Theory]
    [InlineData(SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888)]
    [InlineData(SDL_PixelFormat.SDL_PIXELFORMAT_XBGR8888)]
    [InlineData(SDL_PixelFormat.SDL_PIXELFORMAT_RGB24)]
    public void EachKindOfDisplayShowsTheSameColours(SDL_PixelFormat format)
    {
        using var picture = new SKBitmap(50, 40, SKColorType.Bgra8888, SKAlphaType.Premul);
        // The colour tells the place: red is the column, green is 100 more than the row, blue is
        // 200. Pixel 123 is (23, 2) and gets 23, 102, 200. A swapped channel or a shifted tile
        // therefore shows.
        for (var i = 0; i < 50 * 40; i++)
            picture.SetPixel(i % 50, i / 50, new((byte)(i % 50), (byte)(100 + i / 50), 200));
        var surface = SDL_CreateSurface(50, 40, format);
        // Two tiles that touch at one corner, 400 and 600 of the 2000 pixels. The other half has
        // to stay black, which catches a copy that runs past the edge of its tile.
        SKRectI[] tiles = [new(0, 0, 20, 20), new(20, 20, 50, 40)];
        foreach (var tile in tiles)
            CpuPresenter.CopyTile(picture, tile, surface);
        for (var i = 0; i < 50 * 40; i++)
        {
            var (x, y) = (i % 50, i / 50);
            byte red,
                green,
                blue,
                alpha;
            SDL_ReadSurfacePixel(surface, x, y, &red, &green, &blue, &alpha);
            Assert.Equal(tiles.Any(tile => tile.Contains(x, y)) ? picture.GetPixel(x, y) : SKColors.Black, new SKColor(red, green, blue));
        }
        // The surface is SDL's memory, which the garbage collector does not free.
        SDL_DestroySurface(surface);
    }

    /// <summary>
    /// While nobody plays, small changes are drawn together. What is plain to see is drawn more often, and to whoever plays at once. That goes by
    /// the game, however much lies beside it.
    /// </summary>
    [Theory]
    [InlineData(Width)]
    [InlineData(4 * Width)]
    public void AtRestItSavesFrames(int width)
    {
        SDL_SetWindowSize(Native, width, Height);
        // The wall covers nearly the whole surface. The clock lies on it in the middle, where the
        // pixel is read, and the lamp stands above it.
        var (wall, clock, lamp) = (Lamp(0, 1100, 2300), Lamp(0, 60, 60), Lamp(400, 60, 60));
        // Five seconds without input count as nobody playing.
        Bench.RunFor(5);
        Assert.Equal(4, FramesPerPicture(_ => { }));
        // The surface is drawn at a third, so 0.6 is a fifth of a pixel in each frame and still
        // counts as small. The 3 of the next line is a whole pixel and does not.
        Assert.Equal(4, FramesPerPicture(_ => lamp.Node.Position += new Vector2(0.6f, 0)));
        Assert.Equal(2, FramesPerPicture(_ => lamp.Node.Position += new Vector2(3, 0)));
        Assert.Equal(2, FramesPerPicture(i => lamp.Alpha = 1 - 0.06f * i));
        // The step is smaller than the lamp's, 0.02 instead of 0.06, but it covers nearly the
        // whole surface, so each frame is drawn.
        Assert.Equal(1, FramesPerPicture(i => wall.Color = Color.White.WithAlpha(1 - 0.02f * i)));
        // A moved pointer means that somebody plays, so even the small clock is drawn at once,
        // until five quiet seconds have passed.
        Move();
        Assert.Equal(1, FramesPerPicture(_ => { }));
        Bench.RunFor(5);
        Assert.Equal(4, FramesPerPicture(_ => { }));

        Picture Lamp(float y, float width, float height)
        {
            var picture = new Node("Lamp", _screen) { Size = new(width, height), Position = new(0, y) }.AddComponent<Picture>();
            picture.Solid = true;
            return picture;
        }

        // Counts the pictures by the colours seen. The clock changes in each of 12 frames, so a
        // colour that is seen twice means that nothing was drawn in between. Three colours give 12
        // / 3 = 4 frames for each picture. The division is one of integers: five colours give 2,
        // just as six do.
        int FramesPerPicture(Action<int> happen)
        {
            const int Frames = 12;
            HashSet<SKColor> seen = [];
            for (var i = 0; i < Frames; i++)
            {
                // Steps of a fifteenth are 17 of 255, so no two frames share a colour.
                clock.Color = new Color(i / 15f, 0, 0);
                happen(i);
                Bench.RunFrames();
                _window.DrawFrame();
                seen.Add(PixelAt(width / 2, (int)YOf(0)));
            }
            return Frames / seen.Count;
        }
    }

    /// <summary>She may draw it from a fast display to a slow one, where pictures that stay for two turns would be half as many.</summary>
    [Fact]
    public void EachDisplayGetsItsOwnPace()
    {
        // SDL reads the hint for its driver when its video part starts. So the first window is
        // closed, then the hint is set, and then the new window opens.
        _window.Dispose();
        Settings.Overrides["Drawing"] = "opengl";
        SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "offscreen", SDL_HintPriority.SDL_HINT_OVERRIDE);
        try
        {
            _window = NewWindow();
            // Only where the system can emulate a graphics card.
            if (!_window.UsesOpenGl)
                return;
            List<int> turns = [];
            foreach (var rate in new[] { 120, 60, 120 })
            {
                int kept;
                // The rate is replaced first, as the event makes the window look it up.
                _window.RefreshRateOverride = rate;
                Tell(SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED);
                SDL_GL_GetSwapInterval(&kept);
                turns.Add(kept);
            }
            // At 120 turns a second each picture stays for two, at 60 for one, which makes 60
            // pictures a second on both. The way back to 120 shows that the pace can slow down
            // again.
            Assert.Equal([2, 1, 2], turns);
        }
        finally
        {
            // Also after an early return or a failure, or the windows of later tests would open
            // with this driver.
            SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
        }
    }

    [Fact]
    public void ANetworkThatComesBackIsNoticedAsIsOneThatGoes()
    {
        foreach (var isThere in new[] { false, true })
        {
            // The constructor of these arguments is not public, so reflection has to make them.
            var notice = Activator.CreateInstance(typeof(NetworkAvailabilityEventArgs), NonPublic | Instance, null, [isThere], null)!;
            NetworkState.OnAvailabilityChanged(system: null, (NetworkAvailabilityEventArgs)notice);
            Assert.Equal(isThere, Device.IsOnline);
        }
    }

    /// <summary>It plays until the game asks for the end, stands still while it is put away, and comes back where it was.</summary>
    [Fact]
    public void ItPlaysUntilTheEnd()
    {
        // Milliseconds. If the loop misses its end, the timer asks it to quit, so that the test
        // fails and does not hang.
        const int LastResort = 60_000;
        using var alarm = new Timer(_ => Push(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_QUIT }), null, LastResort, LastResort);
        var listener = _screen.AddComponent<LastWord>();
        listener.MayClose = true;
        // Called while the game is put away. No frame runs then, so EachFrame could not bring the
        // window back.
        listener.Away = () => Push(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_RESTORED });
        new Node("Button", _screen) { Size = new(200) }.AddComponent<Button>();
        var (frames, hands) = (0, new List<bool>());
        // Runs once for each frame of the game. Frame 1 sends the pointer onto the button, frame 3
        // puts the window away and sends the pointer off, and frame 6 asks for the end. The pause
        // in between must add no frame, hence the 6 below.
        Probe.At(0, 0, 0).EachFrame = () =>
        {
            hands.Add(_window.State.HasHandCursor);
            // As in a start, whose steps follow each other faster.
            App.RunsAtMaxSpeed = frames == 0;
            if (++frames == 1)
                Pointer.QueueAction(PointerAction.Move, Middle);
            if (frames == 3)
            {
                Push(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED });
                Pointer.QueueAction(PointerAction.Move, value: default);
            }
            if (frames == 6)
                App.RequestQuit();
        };
        SDL_SetWindowSize(Native, 500, 700);
        SDL_SetWindowPosition(Native, 30, 40);
        _window.RunUntilClosed();
        // The game may be told more than once that it is still away, so repeated words are
        // dropped.
        Assert.Equal((6, "away"), (frames, string.Join(' ', listener.Heard.Distinct())));
        // Over what can be pressed the pointer is a hand.
        Assert.Equal([false, false, true, true, false, false], hands);

        // The first round opens at the usual size and leaves the window maximised, the second has
        // to open that way. In both the size of 800 by 750, set while it fills the screen, must
        // not replace the 500 by 700.
        foreach (var isMaximised in new[] { false, true })
        {
            Reopen();
            Assert.Equal((30, 40, 500, 700, isMaximised), Place);
            // Once it no longer fills the screen, it has the size of before.
            _window.State.Maximise();
            SDL_SetWindowSize(Native, 800, 750);
            _window.RunUntilClosed();
        }
    }

    /// <summary>What counts is the size at which she left it for a while, not one on the way to the whole screen.</summary>
    [Theory]
    [InlineData(true, false, false)]
    [InlineData(false, true, false)]
    [InlineData(true, true, false)]
    [InlineData(true, true, true)]
    public void AWindowThatFillsTheScreenRemembersTheSizeOfBefore(bool isMaximised, bool isFullScreen, bool isMinimised)
    {
        // In milliseconds. After this time the size of 500 by 700 counts as one at which she left
        // the window.
        const ulong Settled = 500;
        SDL_SetWindowSize(Native, 500, 700);
        SDL_SetWindowPosition(Native, 30, 40);
        var (began, later) = (0UL, 0);
        Probe.At(0, 0, 0).EachFrame = () =>
        {
            // The clock starts with the first frame, as opening the window may take a while. Zero
            // means that it has not started.
            if (began == 0)
                began = SDL_GetTicks();
            if (SDL_GetTicks() - began <= Settled)
                return;
            later++;
            // From here one step follows the other in neighbouring frames. 800 by 750 is set in
            // the same frame in which the window begins to fill the screen, so it has no time to
            // settle and must not be remembered.
            if (later == 3)
                SDL_SetWindowSize(Native, 800, 750);
            if (later == 3 && isMaximised)
                _window.State.Maximise();
            // If both are wanted, full screen comes a frame after maximising, so that the window
            // has two states to remember.
            if (later == (isMaximised ? 4 : 3) && isFullScreen)
                _window.State.EnterFullScreen();
            if (later == 5 && isMinimised)
                _window.State.Minimise();
            if (later == 5)
                App.RequestQuit();
        };
        _window.DrawFrame();
        _window.RunUntilClosed();
        Reopen();
        _window.DrawFrame();
        Assert.Equal((isMaximised, isFullScreen), (_window.State.IsMaximised, _window.State.IsFullScreen));
        // A full screen has the size of the display, so it is left before the remembered place can
        // be read.
        SDL_SetWindowFullscreen(Native, false);
        Assert.Equal((30, 40, 500, 700, isMaximised), Place);
    }

    /// <summary>
    /// Position and size as SDL reports them, and whether the window is maximised. The same values,
    /// in the same order, are what the data file "window" holds.
    /// </summary>
    private (int, int, int, int, bool) Place
    {
        get
        {
            int x,
                y,
                width,
                height;
            SDL_GetWindowPosition(Native, &x, &y);
            SDL_GetWindowSize(Native, &width, &height);
            return (x, y, width, height, _window.State.IsMaximised);
        }
    }

    /// <summary>
    /// As at a new start of the game. The old window must not write its place when it is disposed,
    /// as a test may have written another just before.
    /// </summary>
    private void Reopen()
    {
        _window.Dispose();
        _window = NewWindow();
    }

    /// <summary>
    /// Unseen, so that the tests need no display.
    /// </summary>
    private static GameWindow NewWindow() => new("Test", "coin", isUnseen: true);

    /// <summary>
    /// The game counts from the middle of its surface, the window from its left edge, at a third of
    /// the size and after the strip: 300 becomes 100 + (300 + 562.5) / 3 = 387.5.
    /// </summary>
    private static float XOf(float x) => Left + (x + Screen.Width / 2) / 3;

    /// <summary>
    /// The game's y points up and the window's down, hence the subtraction: 600 becomes (1218 -
    /// 600) / 3 = 206. No strip lies above or below.
    /// </summary>
    private static float YOf(float y) => (Screen.Height / 2 - y) / 3;

    /// <summary>
    /// Alpha is read because SDL delivers it, but it is dropped. The result is opaque and can be
    /// compared with colours such as SKColors.Red.
    /// </summary>
    private static SKColor PixelAt(int x, int y)
    {
        byte red,
            green,
            blue,
            alpha;
        SDL_ReadSurfacePixel(SDL_GetWindowSurface(Native), x, y, &red, &green, &blue, &alpha);
        return new(red, green, blue);
    }

    private void Move() =>
        Tell(
            new SDL_Event
            {
                motion = new()
                {
                    type = SDL_EventType.SDL_EVENT_MOUSE_MOTION,
                    x = XOf(300),
                    y = YOf(600),
                },
            }
        );

    /// <summary>
    /// For events that carry nothing but their type.
    /// </summary>
    private bool Tell(SDL_EventType type) => Tell(new SDL_Event { type = (uint)type });

    /// <summary>
    /// The frames come after the polling, since the game reacts to input in its next frame. The
    /// result is false once the window is to close.
    /// </summary>
    private bool Tell(SDL_Event message)
    {
        Push(message);
        var isOpen = _window.PollEvents();
        Bench.RunFrames();
        return isOpen;
    }

    /// <summary>
    /// SDL copies the event into its queue, so the address of the parameter is good enough. What
    /// the event itself points to is not copied.
    /// </summary>
    private static void Push(SDL_Event message) => SDL_PushEvent(&message);

    private sealed class WheelProbe : Component, IWheelHandler
    {
        public List<float> Turns { get; } = [];

        public void OnWheel(float notches) => Turns.Add(notches);
    }

    /// <summary>
    /// Decides whether the window may close and notes that the game was told of its absence.
    /// </summary>
    private sealed class LastWord : Component, IAppListener
    {
        public bool MayClose { get; set; }
        public Action? Away { get; set; }
        public List<string> Heard { get; } = [];

        bool IAppListener.CanClose() => MayClose;

        public void OnApplicationPause(bool paused) { }

        public void OnApplicationStillPaused()
        {
            Heard.Add("away");
            // Lets a test end the pause from within. Where none is set, the call is skipped.
            Away?.Invoke();
        }
    }
}
