/*
 * Stresses the game with random input while checks run after every frame. Play repeats a random
 * action, runs a few frames and restarts the game at intervals or when the game asks to quit. The
 * checks throw out of Play at the first problem, so a normal return means that none of them found
 * one. Visit counts and unresponsive buttons are collected on the way for CreateReport.
 */
namespace Workbench;

/// <summary>
/// Taps, drags and types at random on every screen with all features on. Now and then it closes the game or lets the computer sleep.
/// </summary>
internal sealed class RandomInputPlayer(HeadlessGame game, int seed)
{
    private const int MaxInputBlockSeconds = 20;
    private const int SecondsBetweenRestarts = 600;

    /// <summary>Popups are invisible for some seconds while rewards fly in front of them.</summary>
    private const double MaxInvisiblePopupSeconds = 15,
        MaxAnimationSeconds = 60;

    private readonly SaveAudit _saveAudit = new(game);
    private readonly UnresponsiveButtonDetector _unresponsiveButtonDetector = new(game);
    /// <summary>
    /// All random choices in this class come from this one generator, so another call to it changes
    /// every later choice for the same seed.
    /// </summary>
    private readonly Random _random = new(seed);
    private readonly Dictionary<string, int> _visitCountsByScreen = [];
    private double _lastVisiblePopupTime;

    /// <summary>Lists how often each screen and popup was visited, and which buttons did not react.</summary>
    public string CreateReport() =>
        string.Join("\n", _visitCountsByScreen.OrderByDescending(place => place.Value).Select(place => $"{place.Value, 6} {place.Key}"))
        + $"\n{_unresponsiveButtonDetector.CreateReport()}";

    /// <exception cref="HeadlessGameException">The game logged an error, blocked the input too long, or saved an item twice.</exception>
    public void Play(double minutes)
    {
        StartCheckingEachFrame();
        var playedSeconds = 0.0;
        var secondsSinceRestart = 0.0;
        while (playedSeconds < minutes * 60)
        {
            var startTime = game.PlayedSeconds;
            PerformRandomAction();
            game.RunFrames(_random.Next(1, 8), 0.1f);
            // Taken before a restart, which sets the game's clock back. The two sums therefore
            // continue correctly across restarts.
            var actionSeconds = game.PlayedSeconds - startTime;
            playedSeconds += actionSeconds;
            secondsSinceRestart += actionSeconds;
            if (secondsSinceRestart >= SecondsBetweenRestarts || App.IsQuitRequested)
            {
                RestartGame();
                secondsSinceRestart = 0;
            }
        }
    }

    /// <summary>
    /// Subscribes the checks that run after each completed frame. An exception from one of them
    /// ends Play.
    /// </summary>
    private void StartCheckingEachFrame()
    {
        game.ThrowOnLongInputBlocks(MaxInputBlockSeconds);
        game.FrameCompleted += _saveAudit.CheckItemsAreSavedOnce;
        game.FrameCompleted += _unresponsiveButtonDetector.OnFrame;
        game.FrameCompleted += CheckForInvisiblePopup;
        game.FrameCompleted += CheckForEndlessAnimation;
    }

    private void RestartGame()
    {
        // Checks the serialization while the game is still running, before it is crashed or closed
        // with equal chance.
        _saveAudit.CheckSaveSerialization();
        if (_random.Next(2) == 0)
            _saveAudit.CrashGameAndCheckSave();
        else
            game.Close();
        // Moves the clock by 0 to 19 whole hours while the game is down, so that the next start
        // sees time away.
        game.ShiftClock(_random.Next(20) * 3600);
        game.Start();
        game.User.ChangeEnergy(100);
        game.User.ChangeCoins(300);
    }

    /// <summary>Throws if an open popup stays invisible. It would block the board and all other popups.</summary>
    private void CheckForInvisiblePopup()
    {
        // The game's clock starts at 0 again after a restart.
        var hasRestarted = Time.RealSeconds < _lastVisiblePopupTime;
        var areAllPopupsInvisible =
            PopupManager.IsAnyPopupActive() && !PopupManager.GetActivePopups().Exists(popup => IsVisible(popup.Node));
        // Each frame with a visible popup, or with none open, moves the time forward. If the last
        // such frame was at 100 s, the check throws after 115 s.
        if (hasRestarted || !areAllPopupsInvisible)
            _lastVisiblePopupTime = Time.RealSeconds;
        else if (Time.RealSeconds - _lastVisiblePopupTime > MaxInvisiblePopupSeconds)
            throw new HeadlessGameException($"The popup {game.PopupName} is open, but not visible.\n{game.DescribeGameState()}");
    }

    /// <summary>Throws if an animation never ends. Popups would no longer open automatically.</summary>
    private static void CheckForEndlessAnimation()
    {
        // Looks at single blocks, unlike the limit of 20 s that is passed to
        // ThrowOnLongInputBlocks.
        var endlessBlock = InputBlockMonitor.Instance?.ActiveBlocks.FirstOrDefault(block => block.ElapsedSeconds > MaxAnimationSeconds);
        if (endlessBlock != null)
            throw new HeadlessGameException(
                $"{endlessBlock.OwnerName} {endlessBlock.CallerName} has blocked the input for {endlessBlock.ElapsedSeconds:0} s"
            );
    }

    private static bool IsVisible(Node popup)
    {
        var isShown = popup.IsActiveInTree && popup.WorldRect.Size != Vector2.Zero;
        // Walks up to the root, because a parent with an alpha of 0 hides the popup too. A node
        // without a Group does not affect the result.
        for (var node = popup; isShown && node != null; node = node.Parent)
            isShown = node.GetComponent<Group>() is not { Alpha: <= 0 };
        return isShown;
    }

    private void PerformRandomAction()
    {
        CountVisitOfCurrentScreen();
        var anyPosition = GetRandomPosition();
        // In one of three actions the button list stays empty, so a draw below 5 falls through to
        // a tap at a random position.
        var ignoresButtons = _random.Next(3) == 0;
        var buttons = ignoresButtons ? [] : HeadlessEngine.GetReachableButtons().ToList();
        // Of ten draws, five tap a button, two drag an item and one drags between random
        // positions. Escape comes in one of 40 actions and sleep in one of 300. If the condition
        // of a case fails, the tap below the switch is made instead.
        switch (_random.Next(10))
        {
            case < 5 when buttons.Count > 0:
                _unresponsiveButtonDetector.TapAndExpectResponse(buttons[_random.Next(buttons.Count)]);
                return;
            case 5 or 6 when game.ScreenName == "board" && game.Board.Items.Count() > 1:
                DragRandomItem();
                return;
            case 7:
                game.Drag(anyPosition, GetRandomPosition(), 0.05f);
                return;
            case 8 when _random.Next(4) == 0:
                game.PressKey(Key.Escape);
                return;
            case 9 when _random.Next(30) == 0:
                // 1 to 59 quarters of an hour, so the sleep lasts from 15 minutes to 14 hours and
                // 45 minutes.
                var quarterHours = _random.Next(1, 60);
                game.SimulateComputerSleep(quarterHours * 15 * 60);
                return;
        }
        game.Tap(anyPosition);
    }

    private void CountVisitOfCurrentScreen()
    {
        var screen = $"{game.ScreenName} {game.PopupName}";
        _visitCountsByScreen[screen] = _visitCountsByScreen.GetValueOrDefault(screen) + 1;
    }

    private Vector2 GetRandomPosition() => new(_random.Next((int)Screen.Width), _random.Next((int)Screen.Height));

    private void DragRandomItem()
    {
        var items = game.Board.Items.ToList();
        var item = items[_random.Next(items.Count)];
        // Prefers an equal item as the target, since two random items would seldom match. Without
        // one, any item is the target, possibly the dragged one itself.
        var equalItem = items.Find(other => other != item && other.ToItemInfo() == item.ToItemInfo());
        var target = equalItem ?? items[_random.Next(items.Count)];
        game.Drag(Camera.WorldToScreen(item.Node.WorldPosition), Camera.WorldToScreen(target.Node.WorldPosition), 0.05f);
    }
}
