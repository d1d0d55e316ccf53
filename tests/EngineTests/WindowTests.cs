/*
 * Drives a GameWindow through SDL and checks what reaches the game and what the window shows. Most
 * tests push an event with SendEvent, which also lets the window poll it and the engine react, or
 * draw with ShowFrame and read pixels back from the window's surface. Others start the window's
 * own loop with RunUntilClosed and act from a callback on each update, which has to request the
 * end of the loop. The placement tests close the window and open a new one, so _window changes
 * during a test, and NativeWindow looks up the SDL window again for each access. ScreenToWindowX
 * and ScreenToWindowY convert positions of the game into those of the window.
 */
using System.Net.NetworkInformation;
using SDL;
using SkiaSharp;
using static System.Reflection.BindingFlags;
using static SDL.SDL3;

namespace Tests.EngineTests;

/// <summary>
/// Sends system events to the game's window without a display. The window shows the game at a third of its size, with an empty strip on
/// both sides.
/// </summary>
public sealed unsafe class WindowTests : EngineTestBase
{
    /// <summary>
    /// Between the strips, 575 - 2 * 100 = 375 pixels remain for the scene. At a third of its size,
    /// this is a scene of 1125 by 2436 units.
    /// </summary>
    private const int WindowWidth = 575,
        WindowHeight = 812,
        SideStripWidth = 100;

    /// <summary>Measured from the middle of the screen.</summary>
    private const int PictureX = 300,
        PictureY = 600;

    /// <summary>Measured from the middle of the screen.</summary>
    private const int PointerX = 300,
        PointerY = 600;

    /// <summary>
    /// A placement must last this long before the window remembers it. CreateWindow passes the
    /// value on, and the tests that change the placement wait at least as long.
    /// </summary>
    private const ulong MsBeforeRememberingPlacement = 100;

    /// <summary>
    /// The size in the saved texts of the placement tests. These tests compare it with the size of
    /// the reopened window.
    /// </summary>
    private static readonly (int, int) SavedWindowSize = (500, 700);
    /// <summary>
    /// Field initializers run before the constructor, so this is the value from before the window
    /// wrote the size of the real display. Dispose restores it.
    /// </summary>
    private readonly (int, int) _displaySize = Device.DisplaySize;
    private readonly Node _screen;
    private GameWindow _window;

    public WindowTests()
    {
        // This must be set before the window is created. Drawing with the processor puts the image
        // into the window's surface, from which GetPixel reads.
        AppSettings.SettingOverridesByName["Drawing"] = "cpu";
        _screen = ComponentCallRecorder.CreateScreenRoot();
        _window = CreateWindow();
        // The window may have opened with another size. The conversions from screen to window
        // positions are valid only for this one.
        SDL_SetWindowSize(NativeWindow, WindowWidth, WindowHeight);
    }

    /// <summary>
    /// Returns the first window of the process, so exactly one must be open. The array belongs to
    /// the caller and has to be freed, but the window it points to lives on.
    /// </summary>
    private static SDL_Window* NativeWindow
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
        // The window is closed before the static state of the device is restored, so that the
        // following tests do not start with values from this one.
        _window.Dispose();
        (Device.DisplaySize, Audio.HasDevice) = (_displaySize, false);
        base.Dispose();
    }

    [Theory]
    [InlineData(SDLButton.SDL_BUTTON_LEFT, 1)]
    [InlineData(SDLButton.SDL_BUTTON_RIGHT, 0)]
    public void OnlyALeftClickReachesTheNodeUnderThePointer(SDLButton button, int expectedClicks)
    {
        // The second node lies far from the pointer and shows that a click does not simply reach
        // all nodes.
        var otherNode = ComponentCallRecorder.Create(x: -300, y: -900, parent: _screen);
        var nodeBelowPointer = ComponentCallRecorder.Create(x: PointerX, y: PointerY, parent: _screen);
        SendMouseButtonEvent(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, button);
        SendMouseButtonEvent(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP, button);
        Assert.Equal(expectedClicks, nodeBelowPointer.CountCalls("click"));
        Assert.Equal(0, otherNode.CountCalls("click"));
    }

    [Fact]
    public void APressIsNoClickIfTheWindowLosesItsFocusBeforeTheRelease()
    {
        var otherNode = ComponentCallRecorder.Create(x: -300, y: -900, parent: _screen);
        var nodeBelowPointer = ComponentCallRecorder.Create(x: PointerX, y: PointerY, parent: _screen);
        SendMouseButtonEvent(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, SDLButton.SDL_BUTTON_LEFT);
        // Losing the focus must cancel the press, so that the release that follows completes no
        // click.
        SendEvent(SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST);
        SendMouseButtonEvent(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP, SDLButton.SDL_BUTTON_LEFT);
        Assert.Equal(0, nodeBelowPointer.CountCalls("click"));
        Assert.Equal(0, otherNode.CountCalls("click"));
    }

    /// <summary>
    /// SDL_Event is a union whose members all begin with the type, so setting the type of the
    /// button event also sets that of the whole event. The position is in pixels of the window, as
    /// SDL would report it.
    /// </summary>
    private void SendMouseButtonEvent(SDL_EventType type, SDLButton button) =>
        SendEvent(
            new SDL_Event
            {
                button = new()
                {
                    type = type,
                    button = (byte)button,
                    down = type == SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN,
                    x = ScreenToWindowX(PointerX),
                    y = ScreenToWindowY(PointerY),
                },
            }
        );

    [Fact]
    public void AButtonIsHoveredUntilThePointerLeavesTheWindow()
    {
        var button = new Node("Button", _screen) { Size = new(200), Position = new(PointerX, PointerY) }.AddComponent<Button>();
        Engine.RunFrames();
        MovePointerIntoWindow();
        Assert.Equal(button.Node, Pointer.HoveredNode);
        // The pointer sends no further position after it has left, so without this event the
        // button would stay hovered.
        SendEvent(SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE);
        Assert.Null(Pointer.HoveredNode);
    }

    /// <summary>The player can drag an item beyond the edge of the window and back.</summary>
    [Fact]
    public void APressedPointerThatLeavesTheWindowStaysPressedAtItsLastPosition()
    {
        MovePointerIntoWindow();
        Engine.PressPointer(Pointer.Position);
        var lastPosition = Pointer.Position;
        // Without a press, this event ends the hovering, as the test above shows. A pressed
        // pointer must keep its position and its press, or a drag would end at the edge.
        SendEvent(SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE);
        Assert.Equal(lastPosition, Pointer.Position);
        Assert.True(Pointer.IsDown);
    }

    [Fact]
    public void BothAxesOfTheMouseWheelReachTheNodeUnderThePointer()
    {
        // The node covers the whole screen, so it is under the pointer wherever that is.
        var wheel = new Node("Wheel", _screen) { Size = Screen.Size }.AddComponent<WheelRecorder>();
        MovePointerIntoWindow();
        TurnWheel(x: 0, y: 2);
        TurnWheel(x: 3, y: 0);
        // Turning the wheel to the right has the same effect as turning it down.
        Assert.Equal([2, -3], wheel.Notches);

        void TurnWheel(float x, float y) =>
            SendEvent(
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
    }

    [Theory]
    [InlineData(SDL_Keycode.SDLK_ESCAPE, Key.Escape)]
    [InlineData(SDL_Keycode.SDLK_RETURN, Key.Enter)]
    [InlineData(SDL_Keycode.SDLK_KP_ENTER, Key.Enter)]
    [InlineData(SDL_Keycode.SDLK_SPACE, Key.Space)]
    [InlineData(SDL_Keycode.SDLK_F2, Key.F2)]
    [InlineData(SDL_Keycode.SDLK_F3, Key.F3)]
    [InlineData(SDL_Keycode.SDLK_BACKSPACE, Key.Backspace, Key.Backspace)]
    public void EachKeyIsRecognizedButOnlyBackspaceIsRepeatedWhileHeld(SDL_Keycode code, Key key, params Key[] repeatedKeys)
    {
        // Rows without a third value give an empty array of repeated keys, so for them a held key
        // must not count as pressed again.
        Assert.Equal([key], SendKeyAndFindPressedKeys(isHeld: false));
        Assert.Equal(repeatedKeys, SendKeyAndFindPressedKeys(isHeld: true));

        IEnumerable<Key> SendKeyAndFindPressedKeys(bool isHeld)
        {
            SendEvent(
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
            // The query is lazy and reads the keyboard when Assert.Equal goes through it, which
            // happens before the next event is sent.
            return Enum.GetValues<Key>().Where(each => Keyboard.WasPressed(each));
        }
    }

    [Fact]
    public void ATextThatTheGameCopiesIsInTheSystemsClipboard()
    {
        // The text contains a character outside ASCII, so a wrong encoding would be noticed.
        Device.Clipboard = "Maë 7";
        Assert.Equal("Maë 7", SDL_GetClipboardText());
    }

    [Fact]
    public void TypedTextReachesTheKeyboard()
    {
        // SDL passes typed text as a pointer to UTF-8 bytes that end with a zero. SendEvent polls
        // the event before it returns, so the bytes are still pinned when the window reads them.
        fixed (byte* text = "Maë\0"u8)
            SendEvent(
                new SDL_Event
                {
                    text = new() { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = text },
                }
            );
        Assert.Equal("Maë", Keyboard.TypedText);
    }

    [Fact]
    public void TheSizeOfTheDisplayIsRead()
    {
        SDL_Rect display;
        SDL_GetDisplayBounds(SDL_GetPrimaryDisplay(), &display);
        // Nothing has to be triggered here, because the window was created in the constructor and
        // has already stored the size.
        Assert.Equal((display.w, display.h), Device.DisplaySize);
    }

    [Fact]
    public void TheLanguageAndCountryOfTheSystemAreRead()
    {
        // Only Linux reads these environment variables.
        if (!OperatingSystem.IsLinux())
            return;
        // The variables are set through SDL because on Linux, .NET changes only its own copy of
        // the environment, which native code does not see.
        SDL_setenv_unsafe("LANG", "de_AT.UTF-8", overwrite: 1);
        // An empty value keeps the languages of the machine that runs the test out of the result.
        SDL_setenv_unsafe("LANGUAGE", "", overwrite: 1);
        GameWindow.SetLocaleFromSystem();
        Assert.Equal(("de", "AT"), (Device.Language, Device.Country));
    }

    /// <summary>The saved position may be from a display that is no longer connected.</summary>
    /// <param name="savedPlacement">
    /// The saved distances to the left and upper edge of the display, and the width and height of the window.
    /// </param>
    [Theory]
    [InlineData("beyond the right edge", "9000 40 500 700")]
    [InlineData("beyond the left edge", "-300 200 500 700 maximised")]
    public void AWindowThatWasOutsideTheDisplayOpensInsideWithItsSavedSize(string situation, string savedPlacement) =>
        Assert.True(OpenWindowInsideDisplayAndGetSize(savedPlacement) == SavedWindowSize, situation);

    [Theory]
    [InlineData("too high for the display", "30 40 500 9000")]
    [InlineData("unreadable", "nonsense")]
    [InlineData("empty", "0 0 0 0 maximised")]
    public void AWindowWithoutAUsableSavedSizeOpensInsideTheDisplayWithTheDefaultSize(string situation, string savedPlacement) =>
        Assert.False(OpenWindowInsideDisplayAndGetSize(savedPlacement) == SavedWindowSize, situation);

    private (int Width, int Height) OpenWindowInsideDisplayAndGetSize(string savedPlacement)
    {
        // The new window reads the saved text when it is created, so the text has to be written
        // first.
        PlayerDataFiles.WriteText("window", savedPlacement);
        ReopenWindow();
        var (x, y, width, height, _) = WindowPlacement;
        SDL_Rect display;
        // The usable bounds leave out what the system reserves, such as a task bar. The window
        // must fit completely into an area of this size.
        SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &display);
        Assert.True(new SKRectI(0, 0, display.w, display.h).Contains(SKRectI.Create(x, y, width, height)), $"{WindowPlacement}");
        return (width, height);
    }

    /// <summary>A window is moved into the display only when the game starts.</summary>
    /// <param name="isMaximized">True if the player maximizes the window before closing the game.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AWindowThatThePlayerMovesOutOfTheDisplayStaysThereUntilTheNextStart(bool isMaximized)
    {
        const int LeftOfDisplay = -200;
        // The window is moved before its first frame, so the start still has to correct it. A
        // height of 900 is more than the display offers.
        ResizeAndMoveOutOfDisplay(height: 900);
        Action[] playerActions = [() => ResizeAndMoveOutOfDisplay(height: 800), MakeWindowLower, CloseGame];
        // A placement is recorded before the action with the same index: the first one shows the
        // result of the start, the second one that of the first action, and so on. The effect of
        // CloseGame is checked after reopening.
        var placementsBeforeActions = PerformActionsAndGetWindowPlacements(playerActions);
        Assert.Equal(playerActions.Length, placementsBeforeActions.Count);
        var (afterStart, afterMove, afterResize) = (placementsBeforeActions[0], placementsBeforeActions[1], placementsBeforeActions[2]);
        // A window that is too large for the display gets its default size.
        Assert.Equal(new(X: 0, Y: 40, Width: 326, Height: 706, IsMaximized: false), afterStart);
        Assert.Equal(new(X: LeftOfDisplay, Y: 40, Width: 500, Height: 800, IsMaximized: false), afterMove);
        Assert.Equal(new(X: LeftOfDisplay, Y: 40, Width: 500, Height: 700, IsMaximized: false), afterResize);

        // The last placement was at -200, so the new window has to move to 0. Its size of 500 by
        // 700 fits and is kept, also if the window was maximized in between.
        ReopenWindow();
        Assert.Equal(new(X: 0, Y: 40, Width: 500, Height: 700, isMaximized), WindowPlacement);

        static void ResizeAndMoveOutOfDisplay(int height)
        {
            SDL_SetWindowSize(NativeWindow, 500, height);
            SDL_SetWindowPosition(NativeWindow, LeftOfDisplay, 40);
        }

        static void MakeWindowLower() => SDL_SetWindowSize(NativeWindow, 500, 700);

        void CloseGame()
        {
            // Maximizing comes last, so the window must save the normal placement that it had
            // remembered before.
            if (isMaximized)
                _window.WindowState.Maximize();
            App.RequestQuit();
        }
    }

    /// <summary>Returns the placement of the window before each action, when the window has already remembered it.</summary>
    private List<WindowPositionAndSize> PerformActionsAndGetWindowPlacements(Action[] actions)
    {
        List<WindowPositionAndSize> placements = [];
        // A time of 0 means that no frame has run since the last action.
        var (firstFrameAfterActionMs, framesAfterSettling) = (0UL, 0);
        ComponentCallRecorder.Create(x: 0, y: 0, size: 0).ActionOnUpdate = () =>
        {
            if (firstFrameAfterActionMs == 0)
                firstFrameAfterActionMs = SDL_GetTicks();
            if (SDL_GetTicks() - firstFrameAfterActionMs > MsBeforeRememberingPlacement)
                framesAfterSettling++;
            // After the waiting time, three more frames pass, so that the window itself has had
            // the chance to notice the time and to remember its placement.
            if (framesAfterSettling < 3)
                return;
            (firstFrameAfterActionMs, framesAfterSettling) = (0, 0);
            placements.Add(WindowPlacement);
            // The placement was added just before, so the first one leads to action 0. The last
            // action must request the end of the loop, or the index would run past the array.
            actions[placements.Count - 1]();
        };
        _window.DrawFrame();
        _window.RunUntilClosed();
        return placements;
    }

    [Fact]
    public void TextInputOfTheSystemIsActiveOnlyWhileAFieldIsEdited()
    {
        Assert.True(IsTextInputOfSystemActive(isFieldEdited: true));
        Assert.False(IsTextInputOfSystemActive(isFieldEdited: false));

        bool IsTextInputOfSystemActive(bool isFieldEdited)
        {
            Keyboard.IsTextInputActive = isFieldEdited;
            // PollEvents also passes the state of the keyboard on to SDL, so the result can be
            // read only after this call.
            _window.PollEvents();
            return SDL_TextInputActive(NativeWindow);
        }
    }

    [Fact]
    public void MinimizingTheWindowPausesTheGameAndItsSound()
    {
        Assert.False(_window.IsSoundOff);
        // The game and the sound have separate states, and AssertGamePauseState requires that they
        // change together.
        SendEvent(SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED);
        AssertGamePauseState(true);
        SendEvent(SDL_EventType.SDL_EVENT_WINDOW_RESTORED);
        AssertGamePauseState(false);
    }

    /// <summary>
    /// Some desktops do not report that a window is hidden, but only stop requesting frames. If the window is visible after all, the game
    /// must continue as soon as it receives input.
    /// </summary>
    [Theory]
    [InlineData(SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED)]
    [InlineData(SDL_EventType.SDL_EVENT_MOUSE_MOTION)]
    [InlineData(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN)]
    [InlineData(SDL_EventType.SDL_EVENT_MOUSE_WHEEL)]
    public void AHiddenWindowPausesTheGameUntilItGetsInput(SDL_EventType input)
    {
        StopFrameRequestsOfDesktop();
        AssertGamePauseState(true);

        SendEvent(input);
        // The input only tells the window that it is visible. The pause ends when the window
        // checks again whether it is hidden.
        _window.PauseWhileHidden();
        AssertGamePauseState(false);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AGameContinuesWhenItsWindowBecomesVisible(bool isInFront)
    {
        HideWindowAndShowItAgain(isInFront);
        Assert.False(App.IsPaused);
    }

    /// <summary>The window may become visible only because another window was moved, so popups should not open yet.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ShowingTheWindowCountsAsPlayerInputOnlyIfTheWindowIsInFront(bool isInFront)
    {
        HideWindowAndShowItAgain(isInFront);
        // A negative time means that there has been no input yet.
        var hasReceivedInput = Pointer.LastInputTime >= 0;
        Assert.Equal(isInFront, hasReceivedInput);
    }

    private void HideWindowAndShowItAgain(bool bringsToFront)
    {
        StopFrameRequestsOfDesktop();
        // The window must be in front before it is marked as visible, because its state at that
        // moment decides whether showing it counts as input.
        if (bringsToFront)
            _window.WindowState.BringToFront();
        _window.HiddenWindowDetector!.MarkVisible();
        _window.PauseWhileHidden();
    }

    /// <summary>A desktop requests no frames for a hidden window.</summary>
    private void StopFrameRequestsOfDesktop()
    {
        _window.HiddenWindowDetector = new(_ => true);
        // The subtraction wraps around on purpose, and without "unchecked" the constant would not
        // compile. An unsigned difference to the current time then gives that time plus 3000, so
        // the last frame seems old enough for a hidden window even right after the start.
        for (var frame = 0; frame < 2; frame++)
            _window.HiddenWindowDetector.OnFrameShown(unchecked(0UL - 3000));
        _window.PauseWhileHidden();
    }

    private void AssertGamePauseState(bool isPaused)
    {
        Assert.Equal(isPaused, App.IsPaused);
        Assert.Equal(isPaused, _window.IsSoundOff);
    }

    /// <summary>
    /// The tests expect the notifications to be numbered from 1 in the order in which they are
    /// sent.
    /// </summary>
    private const uint FirstNotificationId = 1,
        SecondNotificationId = 2;

    [Fact]
    public void ClickingANotificationCallsItsActionOnce()
    {
        List<string> clicked = [];
        Device.SystemNotificationSender!("energy", "", () => clicked.Add("energy"));
        Device.SystemNotificationSender!("wheel", "", () => clicked.Add("wheel"));

        ClickNotification(SecondNotificationId);
        ClickNotification(FirstNotificationId);
        // The second click on the same notification must not run its action again. The list also
        // shows that the order of the clicks counts and not that of sending.
        ClickNotification(FirstNotificationId);
        Assert.Equal(["wheel", "energy"], clicked);
    }

    [Fact]
    public void ClickingAWithdrawnNotificationHasNoEffect()
    {
        List<string> clicked = [];
        Device.SystemNotificationSender!("energy", "", () => clicked.Add("energy"));
        var withdrawChestNotification = Device.SystemNotificationSender!("chest", "", () => clicked.Add("chest"));
        // The sender returns an action that withdraws the notification. It must remove only this
        // one, so the other notification still works below.
        withdrawChestNotification!();

        ClickNotification(SecondNotificationId);
        Assert.Empty(clicked);
        ClickNotification(FirstNotificationId);
        Assert.Equal(["energy"], clicked);
    }

    [Fact]
    public void ClickingANotificationShowsAMinimizedWindowAsLargeAsBefore()
    {
        Device.SystemNotificationSender!("energy", "", () => { });
        // Maximized before it is minimized, so the click must bring back the large window and not
        // the normal size.
        _window.WindowState.Maximize();
        _window.WindowState.Minimize();
        ClickNotification(FirstNotificationId);
        Assert.False(_window.WindowState.IsMinimized);
        Assert.True(_window.WindowState.HasInputFocus);
        Assert.True(_window.WindowState.IsMaximized);
    }

    private void ClickNotification(uint notificationId) =>
        SendEvent(
            new SDL_Event
            {
                notification = new() { type = SDL_EventType.SDL_EVENT_NOTIFICATION_ACTION_INVOKED, which = notificationId },
            }
        );

    [Fact]
    public void AMinimizedWindowClosesIfTheGameAllowsIt()
    {
        _screen.AddComponent<TestAppListener>().CanClose = true;
        _window.WindowState.Minimize();
        // SendEvent returns the result of PollEvents, which is false as soon as the window is to
        // close.
        var isOpen = SendEvent(SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED);
        Assert.False(isOpen);
        Assert.True(_window.WindowState.IsMinimized);
    }

    [Fact]
    public void AMinimizedWindowIsShownIfTheGameDoesNotAllowToCloseIt()
    {
        _screen.AddComponent<TestAppListener>().CanClose = false;
        _window.WindowState.Minimize();
        var isOpen = SendEvent(SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED);
        Assert.True(isOpen);
        // The player must see why the window stays open.
        Assert.False(_window.WindowState.IsMinimized);
    }

    [Fact]
    public void TheWindowShowsDecoratedStripsOnBothSidesOfTheScene()
    {
        ShowFrame();
        // On the left, the strip covers the columns 0 to 99, so its middle is 50 and its edge 99.
        // On the right, the middle is 575 - 50 = 525 and the edge 475. Both edges are the columns
        // next to the scene.
        AssertStripIsVelvetWithBrassEdge(middleX: SideStripWidth / 2, edgeX: SideStripWidth - 1);
        AssertStripIsVelvetWithBrassEdge(middleX: WindowWidth - SideStripWidth / 2, edgeX: WindowWidth - SideStripWidth);

        static void AssertStripIsVelvetWithBrassEdge(int middleX, int edgeX)
        {
            var velvet = GetPixel(middleX, WindowHeight / 2);
            var brass = GetPixel(edgeX, WindowHeight / 2);
            // The brass is yellow, so it has much more green than the velvet.
            Assert.True(velvet.Red > velvet.Green && brass.Green > velvet.Green + 60, $"{velvet} {brass}");
        }
    }

    [Fact]
    public void TheWindowCanTemporarilyShowAnotherImage()
    {
        CreateRedPicture();
        ShowFrame();
        var velvet = GetPixel(SideStripWidth / 2, WindowHeight / 2);
        // The callback draws instead of the scene and covers the strips as well.
        _window.DrawFrame((canvas, _) => canvas.Clear(SKColors.Blue));
        Assert.Equal(SKColors.Blue, GetPixel(SideStripWidth / 2, WindowHeight / 2));
        // Nothing in the scene has changed, but the other image has replaced all pixels. The
        // window must therefore draw the scene and both strips again and not just what has
        // changed.
        ShowFrame();
        Assert.True(IsPixelRed(PictureX, PictureY));
        Assert.Equal(velvet, GetPixel(SideStripWidth / 2, WindowHeight / 2));
    }

    [Fact]
    public void TheWindowShowsAPictureAtItsNewPositionAfterItHasMoved()
    {
        var picture = CreateRedPicture();
        ShowFrame();
        Assert.True(IsPixelRed(PictureX, PictureY));
        // The opposite position is checked before the move as well, so that the red pixel found
        // there later can only come from the move.
        Assert.False(IsPixelRed(-PictureX, -PictureY));

        picture.Node.Position = new(-PictureX, -PictureY);
        // Two areas need to be drawn again: the one that the picture has left and the one that it
        // covers now.
        ShowFrame();
        Assert.False(IsPixelRed(PictureX, PictureY));
        Assert.True(IsPixelRed(-PictureX, -PictureY));
    }

    [Fact]
    public void TheSceneBeginsAtTheLeftEdgeOfAWindowThatHasBecomeTooNarrowForEmptySideStrips()
    {
        CreateRedPicture();
        ShowFrame();
        // This takes away both strips, so the remaining 375 pixels are just wide enough for the
        // scene.
        SDL_SetWindowSize(NativeWindow, WindowWidth - 2 * SideStripWidth, WindowHeight);
        ShowFrame();
        // ScreenToWindowX includes the left strip, which no longer exists. The picture at 300 was
        // in column 387 and must now be in column 287.
        Assert.Equal(SKColors.Red, GetPixel((int)ScreenToWindowX(PictureX) - SideStripWidth, (int)ScreenToWindowY(PictureY)));
    }

    /// <summary>The system may have lost the pixels behind another window.</summary>
    [Fact]
    public void TheWholeWindowIsDrawnAgainAfterItWasCovered()
    {
        var picture = CreateRedPicture();
        (picture.Node.Position, picture.Node.Size) = (default, Screen.Size);
        SDL_SetWindowSize(NativeWindow, WindowWidth - 2 * SideStripWidth, WindowHeight);
        ShowFrame();
        Assert.True(IsAllRed());
        LosePixelsBehindOtherWindow();
        // Confirms that the pixels are really lost, or the last assertion would prove nothing.
        Assert.False(IsAllRed());
        // The scene is unchanged, so this event is the only reason for the window to draw
        // everything again.
        SendEvent(SDL_EventType.SDL_EVENT_WINDOW_EXPOSED);
        ShowFrame();
        Assert.True(IsAllRed());

        static void LosePixelsBehindOtherWindow() => SDL_ClearSurface(SDL_GetWindowSurface(NativeWindow), 0, 0, 0, 1);

        // One column and one row across the whole window are enough to notice parts that were not
        // drawn, and are much faster than reading all pixels.
        static bool IsAllRed() =>
            Enumerable.Range(0, WindowHeight).All(y => GetPixel(9, y) == SKColors.Red)
            && Enumerable.Range(0, WindowWidth - 2 * SideStripWidth).All(x => GetPixel(x, 9) == SKColors.Red);
    }

    private Picture CreateRedPicture()
    {
        var picture = new Node("Picture", _screen) { Size = new(300), Position = new(PictureX, PictureY) }.AddComponent<Picture>();
        (picture.Solid, picture.Color) = (true, Color.Parse("#FF0000"));
        return picture;
    }

    /// <summary>
    /// The order matters: the engine first applies changes to the scene, then the window learns its
    /// new size from the events, and then it draws.
    /// </summary>
    private void ShowFrame()
    {
        Engine.RunFrames();
        _window.PollEvents();
        _window.DrawFrame();
    }

    private static bool IsPixelRed(float x, float y) => GetPixel((int)ScreenToWindowX(x), (int)ScreenToWindowY(y)) == SKColors.Red;

    /// <summary>Only the changed tiles of the image are copied into the window.</summary>
    [Theory]
    [InlineData(SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888)]
    [InlineData(SDL_PixelFormat.SDL_PIXELFORMAT_XBGR8888)]
    [InlineData(SDL_PixelFormat.SDL_PIXELFORMAT_RGB24)]
    public void CopiedTilesHaveTheSameColorsInEachPixelFormatOfTheSystem(SDL_PixelFormat format)
    {
        const int Width = 50,
            Height = 40;
        using var picture = new SKBitmap(Width, Height, SKColorType.Bgra8888, SKAlphaType.Premul);
        // Red depends on the column and green on the row, so a shifted tile would be noticed. Blue
        // is 200, far above the highest red of 49, so swapped channels would be noticed too.
        for (var y = 0; y < Height; y++)
        for (var x = 0; x < Width; x++)
            picture.SetPixel(x, y, new(red: (byte)x, green: (byte)(100 + y), blue: 200));
        var surface = SDL_CreateSurface(Width, Height, format);
        // The rectangles are given by left, top, right and bottom. The tiles touch only at a
        // corner and leave two areas uncopied, and the second one reaches the edge of the image.
        SKRectI[] tiles = [new(0, 0, 20, 20), new(20, 20, Width, Height)];
        foreach (var tile in tiles)
            SoftwareFramePresenter.CopyTile(picture, tile, surface);

        for (var y = 0; y < Height; y++)
        for (var x = 0; x < Width; x++)
        {
            byte red,
                green,
                blue,
                alpha;
            SDL_ReadSurfacePixel(surface, x, y, &red, &green, &blue, &alpha);
            // Nothing was copied between the tiles, so the window is still black there.
            var isInTile = tiles.Any(tile => tile.Contains(x, y));
            Assert.Equal(isInTile ? picture.GetPixel(x, y) : SKColors.Black, new SKColor(red, green, blue));
        }
        // The surface is native memory that the garbage collector does not free.
        SDL_DestroySurface(surface);
    }

    /// <summary>
    /// When the player is idle, only every fourth frame is drawn, or every second one if something moves or fades noticeably.
    /// </summary>
    [Theory]
    [InlineData(WindowWidth)]
    [InlineData(4 * WindowWidth)]
    public void FewerFramesAreDrawnWhenThePlayerIsIdleAndOnlySmallThingsChange(int width)
    {
        const int EveryFrame = 1,
            EverySecondFrame = 2,
            EveryFourthFrame = 4;
        // The height stays the same, so the scene is still shown at a third of its size, even in
        // the wide window.
        SDL_SetWindowSize(NativeWindow, width, WindowHeight);
        var wall = CreateArea(0, 1100, 2300);
        var clock = CreateArea(0, 60, 60);
        var lamp = CreateArea(400, 60, 60);
        // Without input for this long, the player counts as idle. The changing clock alone is too
        // small to raise the frame rate.
        Engine.RunFor(5);
        Assert.Equal(EveryFourthFrame, CountFramesPerDrawing(ChangeNothing));
        Assert.Equal(EveryFourthFrame, CountFramesPerDrawing(MoveLampSlowly));
        Assert.Equal(EverySecondFrame, CountFramesPerDrawing(MoveLampFast));
        Assert.Equal(EverySecondFrame, CountFramesPerDrawing(FadeLamp));
        Assert.Equal(EveryFrame, CountFramesPerDrawing(FadeLargeWall));
        // Moving the pointer ends the idle state, so each frame is drawn although nothing else
        // happens. After another five seconds, the window saves frames again.
        MovePointerIntoWindow();
        Assert.Equal(EveryFrame, CountFramesPerDrawing(ChangeNothing));
        Engine.RunFor(5);
        Assert.Equal(EveryFourthFrame, CountFramesPerDrawing(ChangeNothing));

        static void ChangeNothing(int frame) { }

        // At a third of the size, this is 0.2 pixels per frame, which is hardly visible. The fast
        // movement of 3 units is a whole pixel per frame.
        void MoveLampSlowly(int frame) => lamp.Node.Position += new Vector2(0.6f, 0);

        void MoveLampFast(int frame) => lamp.Node.Position += new Vector2(3, 0);

        void FadeLamp(int frame) => lamp.Alpha = 1 - 0.06f * frame;

        // The steps are smaller than those of the lamp, but the wall covers nearly the whole
        // screen, so each frame must be drawn.
        void FadeLargeWall(int frame) => wall.Color = Color.White.WithAlpha(1 - 0.02f * frame);

        Picture CreateArea(float y, float width, float height)
        {
            var picture = new Node("Area", _screen) { Size = new(width, height), Position = new(0, y) }.AddComponent<Picture>();
            picture.Solid = true;
            return picture;
        }

        // The picture "clock" gets another color in each frame, so the number of different colors is the number of drawings.
        int CountFramesPerDrawing(Action<int> change)
        {
            const int Frames = 12;
            HashSet<SKColor> colors = [];
            for (var frame = 0; frame < Frames; frame++)
            {
                clock.Color = new Color(frame / 15f, 0, 0);
                change(frame);
                Engine.RunFrames();
                _window.DrawFrame();
                // The clock is in the middle of the scene and so of the window, whatever its
                // width. The lamp is 400 units higher and does not cover this pixel.
                colors.Add(GetPixel(width / 2, (int)ScreenToWindowY(0)));
            }
            // Three different colors in 12 frames mean that every fourth frame was drawn, and 12
            // colors mean that each one was.
            return Frames / colors.Count;
        }
    }

    /// <summary>The player may move the window to a display with another refresh rate.</summary>
    [Fact]
    public void TheGameDrawsSixtyFramesPerSecondOnDisplaysWith60And120Hertz()
    {
        // The constructor has created a window that draws with the processor. It must be closed
        // first, because the way of drawing and the video driver are chosen when a window is
        // created.
        _window.Dispose();
        AppSettings.SettingOverridesByName["Drawing"] = "opengl";
        SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "offscreen", SDL_HintPriority.SDL_HINT_OVERRIDE);
        try
        {
            _window = CreateWindow();
            // The rest of the test needs an emulated graphics card.
            if (!_window.UsesOpenGl)
                return;
            // The interval is the number of refreshes per frame, so 120 Hz needs 2 and 60 Hz needs
            // 1. Going back to 120 Hz shows that the interval can also grow again.
            Assert.Equal(120 / 60, MoveToDisplayAndGetRefreshesPerFrame(hertz: 120));
            Assert.Equal(60 / 60, MoveToDisplayAndGetRefreshesPerFrame(hertz: 60));
            Assert.Equal(120 / 60, MoveToDisplayAndGetRefreshesPerFrame(hertz: 120));
        }
        finally
        {
            // The hint applies to the whole process, so it is also reset if the test returns early
            // or fails.
            SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
        }

        int MoveToDisplayAndGetRefreshesPerFrame(int hertz)
        {
            int interval;
            _window.SimulatedDisplayRefreshRate = hertz;
            // The simulated rate has no effect by itself. This event makes the window read it and
            // set the interval again.
            SendEvent(SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED);
            SDL_GL_GetSwapInterval(&interval);
            return interval;
        }
    }

    [Fact]
    public void ChangesOfTheNetworkConnectionAreNoticed()
    {
        ReportNetworkChange(isAvailable: false);
        Assert.False(Device.IsOnline);
        ReportNetworkChange(isAvailable: true);
        Assert.True(Device.IsOnline);

        static void ReportNetworkChange(bool isAvailable)
        {
            // The constructor of these event arguments is not public, so the object can be created
            // only by reflection.
            var change = Activator.CreateInstance(typeof(NetworkAvailabilityEventArgs), NonPublic | Instance, null, [isAvailable], null)!;
            NetworkStateTracker.OnAvailabilityChanged(system: null, (NetworkAvailabilityEventArgs)change);
        }
    }

    [Fact]
    public void TheGameRunsUntilItRequestsToQuit()
    {
        _screen.AddComponent<TestAppListener>().CanClose = true;
        // The sixth update requests the end. A higher number would mean that the loop went on
        // afterwards.
        Assert.Equal(6, QuitInSixthFrameAndCountFrames(onFrame: _ => { }));
    }

    [Fact]
    public void TheGameStopsWhileItsWindowIsMinimized()
    {
        const int FrameOfMinimizing = 3;
        var listener = _screen.AddComponent<TestAppListener>();
        listener.CanClose = true;
        // The normal updates stop while the window is minimized, so the window has to be restored
        // from the update that runs during the pause. Otherwise the loop would wait until the
        // timeout.
        listener.ActionOnUpdateWhilePaused = RestoreWindow;
        var frames = QuitInSixthFrameAndCountFrames(frame =>
        {
            if (frame == FrameOfMinimizing)
                MinimizeWindow();
        });
        Assert.True(listener.WasUpdatedWhilePaused);
        // The paused time must not count as frames, so the number is the same as without
        // minimizing.
        Assert.Equal(6, frames);

        // The event is only queued, because this runs inside the window's loop, which polls the
        // events itself.
        static void MinimizeWindow() => QueueEvent(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED });

        static void RestoreWindow() => QueueEvent(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_RESTORED });
    }

    [Fact]
    public void TheCursorIsAHandWhileItIsOverAButton()
    {
        // The pointer moves in the next frame, and the test sees the new cursor one more frame later.
        const int FrameOfMoveToButton = 1,
            FrameOfMoveAway = 3,
            FramesUntilNewCursorIsSeen = 2;
        _screen.AddComponent<TestAppListener>().CanClose = true;
        new Node("Button", _screen) { Size = new(200) }.AddComponent<Button>();
        List<int> framesWithHandCursor = [];
        QuitInSixthFrameAndCountFrames(frame =>
        {
            // The cursor is read before the pointer is moved, so a frame sees the effect of
            // earlier frames only.
            if (_window.WindowState.HasHandCursor)
                framesWithHandCursor.Add(frame);
            if (frame == FrameOfMoveToButton)
                Pointer.QueueAction(PointerAction.Move, ScreenCenter);
            if (frame == FrameOfMoveAway)
                Pointer.QueueAction(PointerAction.Move, positionOrWheelNotches: default);
        });
        // The pointer is sent to the button in frame 1 and away in frame 3, so the range contains
        // 1 and 2. Two frames later, the hand is seen in the frames 3 and 4.
        var framesOverButton = Enumerable.Range(FrameOfMoveToButton, FrameOfMoveAway - FrameOfMoveToButton);
        Assert.Equal(framesOverButton.Select(frame => frame + FramesUntilNewCursorIsSeen), framesWithHandCursor);
    }

    private int QuitInSixthFrameAndCountFrames(Action<int> onFrame)
    {
        const int TimeoutMs = 60_000;
        // If the game never reaches the sixth frame, for example because it stays paused, this
        // event ends the loop after a minute, so that the test fails instead of hanging. The timer
        // calls back on another thread, from which SDL allows events to be pushed.
        using var timeout = new Timer(
            _ => QueueEvent(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_QUIT }),
            null,
            TimeoutMs,
            TimeoutMs
        );
        var frame = 0;
        // The recorder has no size, so it serves only for its updates and cannot be hit by the
        // pointer.
        ComponentCallRecorder.Create(x: 0, y: 0, size: 0).ActionOnUpdate = () =>
        {
            frame++;
            // During a start, the first frames do not wait for the display.
            App.RunsAtMaxSpeed = frame == 1;
            onFrame(frame);
            if (frame == 6)
                App.RequestQuit();
        };
        _window.RunUntilClosed();
        return frame;
    }

    [Fact]
    public void AWindowReopensWithItsLastPlacement()
    {
        WindowPositionAndSize normalPlacement = new(X: 30, Y: 40, Width: 500, Height: 700, IsMaximized: false);
        // The loop ends with its first update, and the placement must be saved nevertheless.
        ComponentCallRecorder.Create(x: 0, y: 0, size: 0).ActionOnUpdate = App.RequestQuit;
        SDL_SetWindowSize(NativeWindow, normalPlacement.Width, normalPlacement.Height);
        SDL_SetWindowPosition(NativeWindow, normalPlacement.X, normalPlacement.Y);
        _window.RunUntilClosed();
        ReopenWindow();
        Assert.Equal(normalPlacement, WindowPlacement);

        MaximizeAndReopen();
        Assert.Equal(normalPlacement with { IsMaximized = true }, WindowPlacement);
        // The second time, the window already starts maximized, so it must keep the normal
        // placement that it has read and not replace it with its current one.
        MaximizeAndReopen();
        Assert.Equal(normalPlacement with { IsMaximized = true }, WindowPlacement);

        void MaximizeAndReopen()
        {
            _window.WindowState.Maximize();
            // The size of the maximized window must not replace the normal one.
            SDL_SetWindowSize(NativeWindow, 800, 750);
            _window.RunUntilClosed();
            ReopenWindow();
        }
    }

    [Theory]
    [InlineData(true, false, false)]
    [InlineData(false, true, false)]
    [InlineData(true, true, false)]
    [InlineData(true, true, true)]
    public void AMaximizedOrFullScreenWindowKeepsItsNormalPlacementForLater(bool isMaximized, bool isFullScreen, bool isMinimized)
    {
        SDL_SetWindowSize(NativeWindow, 500, 700);
        SDL_SetWindowPosition(NativeWindow, 30, 40);
        var (start, framesAfterSettling) = (0UL, 0);
        ComponentCallRecorder.Create(x: 0, y: 0, size: 0).ActionOnUpdate = () =>
        {
            if (start == 0)
                start = SDL_GetTicks();
            // The normal placement must have lasted long enough to be remembered before it is
            // disturbed.
            if (SDL_GetTicks() - start <= MsBeforeRememberingPlacement)
                return;
            framesAfterSettling++;
            switch (framesAfterSettling)
            {
                // The temporary size and the change of the state follow each other directly, so
                // the size does not last for the 100 milliseconds and must not be remembered.
                case 3:
                    // The window has this size only for a moment.
                    SDL_SetWindowSize(NativeWindow, 800, 750);
                    if (isMaximized)
                        _window.WindowState.Maximize();
                    else
                        _window.WindowState.EnterFullScreen();
                    break;
                // Full screen follows one frame after maximizing, so that both states are active
                // together and both must be saved.
                case 4 when isMaximized && isFullScreen:
                    _window.WindowState.EnterFullScreen();
                    break;
                case 5:
                    // Minimizing just before the end must not replace the other states, because
                    // the window should not reopen without them.
                    if (isMinimized)
                        _window.WindowState.Minimize();
                    App.RequestQuit();
                    break;
            }
        };
        _window.DrawFrame();
        _window.RunUntilClosed();
        ReopenWindow();
        _window.DrawFrame();
        Assert.Equal(isMaximized, _window.WindowState.IsMaximized);
        Assert.Equal(isFullScreen, _window.WindowState.IsFullScreen);
        // The normal position and size can be read only after the window has left the full screen.
        SDL_SetWindowFullscreen(NativeWindow, false);
        Assert.Equal(new(X: 30, Y: 40, Width: 500, Height: 700, isMaximized), WindowPlacement);
    }

    /// <summary>
    /// A record compares by value, so a whole placement can be checked with one assertion.
    /// </summary>
    private readonly record struct WindowPositionAndSize(int X, int Y, int Width, int Height, bool IsMaximized);

    /// <summary>
    /// Asks SDL for the position and size, so it shows where the window really is and not what the
    /// game has saved.
    /// </summary>
    private WindowPositionAndSize WindowPlacement
    {
        get
        {
            int x,
                y,
                width,
                height;
            SDL_GetWindowPosition(NativeWindow, &x, &y);
            SDL_GetWindowSize(NativeWindow, &width, &height);
            return new(x, y, width, height, _window.WindowState.IsMaximized);
        }
    }

    /// <summary>
    /// The old window must be closed first, because NativeWindow takes the first window that SDL
    /// knows, and the new one has to find the saved placement.
    /// </summary>
    private void ReopenWindow()
    {
        _window.Dispose();
        _window = CreateWindow();
    }

    private static GameWindow CreateWindow() =>
        new("Test", "coin", isUnseen: true) { MsBeforeRememberingPlacement = MsBeforeRememberingPlacement };

    /// <summary>
    /// The scene is measured from its middle and the window from its left edge, so x = 300 becomes
    /// 100 + (300 + 562.5) / 3 = 387.5.
    /// </summary>
    private static float ScreenToWindowX(float x) => SideStripWidth + (x + Screen.Width / 2) / 3;

    /// <summary>
    /// The y axis of the scene points up and that of the window down, so y = 600 becomes (1218 -
    /// 600) / 3 = 206.
    /// </summary>
    private static float ScreenToWindowY(float y) => (Screen.Height / 2 - y) / 3;

    /// <summary>
    /// Reads the surface of the window, so it sees a drawing only after DrawFrame. The alpha value
    /// is read because SDL returns it, but it is dropped.
    /// </summary>
    private static SKColor GetPixel(int x, int y)
    {
        byte red,
            green,
            blue,
            alpha;
        SDL_ReadSurfacePixel(SDL_GetWindowSurface(NativeWindow), x, y, &red, &green, &blue, &alpha);
        return new(red, green, blue);
    }

    private void MovePointerIntoWindow() =>
        SendEvent(
            new SDL_Event
            {
                motion = new()
                {
                    type = SDL_EventType.SDL_EVENT_MOUSE_MOTION,
                    x = ScreenToWindowX(PointerX),
                    y = ScreenToWindowY(PointerY),
                },
            }
        );

    private bool SendEvent(SDL_EventType type) => SendEvent(new SDL_Event { type = (uint)type });

    /// <summary>
    /// Returns whether the window is still open after the event. The frames run after polling,
    /// because the game handles the input in its next update.
    /// </summary>
    private bool SendEvent(SDL_Event message)
    {
        QueueEvent(message);
        var isOpen = _window.PollEvents();
        Engine.RunFrames();
        return isOpen;
    }

    /// <summary>
    /// SDL copies the event into its queue, so a pointer to the parameter is enough. Memory to
    /// which the event itself points, such as typed text, must stay valid until it is polled.
    /// </summary>
    private static void QueueEvent(SDL_Event message) => SDL_PushEvent(&message);

    private sealed class WheelRecorder : Component, IWheelHandler
    {
        public List<float> Notches { get; } = [];

        public void OnWheel(float notches) => Notches.Add(notches);
    }

    /// <summary>
    /// Answers whether the game may close and records updates during a pause. Without a change of
    /// CanClose it answers no, so tests that end the loop with a request to quit set it to true
    /// first.
    /// </summary>
    private sealed class TestAppListener : Component, IAppListener
    {
        public bool CanClose { get; set; }
        public Action? ActionOnUpdateWhilePaused { get; set; }
        public bool WasUpdatedWhilePaused { get; private set; }

        /// <summary>
        /// The explicit implementation allows the method of the interface to have the same name as
        /// the property that it returns.
        /// </summary>
        bool IAppListener.CanClose() => CanClose;

        public void OnApplicationPause(bool paused) { }

        public void OnUpdateWhilePaused()
        {
            WasUpdatedWhilePaused = true;
            ActionOnUpdateWhilePaused?.Invoke();
        }
    }
}
