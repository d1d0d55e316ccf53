/*
 * Drives a headless game with random input for a given amount of played time, so that logged
 * errors, blocked input and damaged saves come to light. Play hooks several checks into
 * FrameCompleted, then repeats one random action followed by a few frames. A check that fails
 * throws a PlayException, which ends the run. From time to time the loop checks the save, closes
 * or crashes the game, moves the clock and starts again. The action choices, the pauses and the
 * kind of restart come from one random generator, so their order depends on the seed and on the
 * state of the game.
 */
namespace Workbench;

/// <summary>Touches whatever there is, on every screen and with everything on, and now and then closes the game or sets it aside.</summary>
internal sealed class RandomPlayer(HeadlessGame game, int seed)
{
    private const int MaxInputBlockSeconds = 20;
    private const int SecondsBetweenRestarts = 600;

    /// <summary>While rewards fly, the popups behind them are away.</summary>
    private const double MaxInvisiblePopupSeconds = 15,
        MaxAnimationSeconds = 60;

    private readonly SaveAudit _saveAudit = new(game);
    private readonly UnresponsiveButtons _unresponsiveButtons = new(game);
    private readonly Random _random = new(seed);
    /// <summary>
    /// The key is the screen name and the popup name with a space between them. It counts actions
    /// begun there, not seconds spent there.
    /// </summary>
    private readonly Dictionary<string, int> _visitCounts = [];
    /// <summary>
    /// The Time.RealSeconds of the last frame in which no popup was open or at least one open popup
    /// could be seen.
    /// </summary>
    private double _lastVisibleTime;

    /// <summary>How often she was at each screen and popup, and which buttons did not answer her.</summary>
    public string CreateReport() =>
        string.Join("\n", _visitCounts.OrderByDescending(place => place.Value).Select(place => $"{place.Value, 6} {place.Key}"))
        + $"\n{_unresponsiveButtons.CreateReport()}";

    /// <exception cref="PlayException">The game logged an error, held the input too long, or would save something twice.</exception>
    public void Play(double minutes)
    {
        game.LimitInputBlocks(MaxInputBlockSeconds);
        game.FrameCompleted += _saveAudit.CheckItems;
        game.FrameCompleted += _unresponsiveButtons.OnFrame;
        game.FrameCompleted += CheckForInvisiblePopup;
        game.FrameCompleted += CheckForEndlessAnimation;
        // The loop has no step of its own: both counters grow by the difference in PlayedSeconds.
        // The difference is taken from before the action, so time that passes inside a tap or drag
        // counts too, not only the 1 to 7 frames after it.
        for (double played = 0, sinceStart = 0; played < minutes * 60; )
        {
            var before = game.PlayedSeconds;
            PerformRandomAction();
            game.RunFrames(_random.Next(1, 8), 0.1f);
            (played, sinceStart) = (played + game.PlayedSeconds - before, sinceStart + game.PlayedSeconds - before);
            // A restart comes after 600 played seconds, or sooner if an action made the game ask
            // to quit.
            if (sinceStart < SecondsBetweenRestarts && !App.IsQuitRequested)
                continue;
            sinceStart = 0;
            // This needs the running game, so it comes before the crash or the close.
            _saveAudit.CheckSerialization();
            if (_random.Next(2) == 0)
                _saveAudit.CrashAndCheckSave();
            else
                game.Close();
            // Moves the clock by 0 to 19 whole hours while the game is down, so the next start has
            // to cope with the time away.
            game.ShiftClock(_random.Next(20) * 3600);
            game.Start();
            game.User.ChangeEnergy(100);
            game.User.ChangeCoin(300);
        }
    }

    /// <summary>It would stop the board and all other popups.</summary>
    private void CheckForInvisiblePopup()
    {
        // A restart begins at 0.
        if (
            Time.RealSeconds < _lastVisibleTime
            || !PopupManager.IsAnyPopupActive()
            || PopupManager.GetActivePopups().Exists(popup => IsVisible(popup.Node))
        )
            _lastVisibleTime = Time.RealSeconds;
        else if (Time.RealSeconds - _lastVisibleTime > MaxInvisiblePopupSeconds)
            throw new PlayException($"{game.PopupName} is open, and nobody sees it.\n{game.DescribeState()}");
    }

    /// <summary>She could go on, but nothing would ever come by itself again.</summary>
    private static void CheckForEndlessAnimation()
    {
        // Without a monitor the chain gives null and the check passes.
        if (InputBlockMonitor.Instance?.InputBlocks.FirstOrDefault(hold => hold.ElapsedSeconds > MaxAnimationSeconds) is { } show)
            throw new PlayException($"{show.Owner} {show.Caller} has shown something for {show.ElapsedSeconds:0} s");
    }

    /// <summary>
    /// A popup counts as seen if it is active, has a size, and neither it nor any ancestor has a
    /// Group with an alpha of 0 or less. Nodes without a Group do not hide it, and an alpha of 0.01
    /// still counts as seen.
    /// </summary>
    private static bool IsVisible(Node popup)
    {
        var isShown = popup.IsActiveInTree && popup.WorldRect.Size != Vector2.Zero;
        for (var node = popup; isShown && node != null; node = node.Parent)
            isShown = node.GetComponent<Group>() is not { Alpha: <= 0 };
        return isShown;
    }

    private void PerformRandomAction()
    {
        var place = $"{game.ScreenName} {game.PopupName}";
        _visitCounts[place] = _visitCounts.GetValueOrDefault(place) + 1;
        var anywhere = new Vector2(_random.Next((int)Screen.Width), _random.Next((int)Screen.Height));
        // In one of three rounds the list stays empty, which turns a button tap into a tap at a
        // random point.
        var buttons = _random.Next(3) == 0 ? [] : HeadlessEngine.GetReachableButtons().ToList();
        // A case whose guard fails ends in the default tap. So a roll of 8 presses Escape in one
        // of four cases, which is 1 in 40 rounds, and a roll of 9 sleeps in 1 of 300 rounds.
        switch (_random.Next(10))
        {
            case < 5 when buttons.Count > 0:
                _unresponsiveButtons.TapAndCheck(buttons[_random.Next(buttons.Count)]);
                break;
            case 5 or 6 when game.ScreenName == "board" && game.Board.Items.ToList() is { Count: > 1 } items:
                var item = items[_random.Next(items.Count)];
                // Prefers another item with equal item info, so that the drag joins two of a kind.
                // Without one, it takes a random item, which can be the dragged item itself.
                var twin = items.Find(other => other != item && other.ToItemInfo() == item.ToItemInfo())
                    ?? items[_random.Next(items.Count)];
                game.Drag(Camera.WorldToScreen(item.Node.WorldPosition), Camera.WorldToScreen(twin.Node.WorldPosition), 0.05f);
                break;
            case 7:
                game.Drag(anywhere, new Vector2(_random.Next((int)Screen.Width), _random.Next((int)Screen.Height)), 0.05f);
                break;
            case 8 when _random.Next(4) == 0:
                game.PressKey(Key.Escape);
                break;
            case 9 when _random.Next(30) == 0:
                // The factor runs from 1 to 59, so the sleep is a multiple of 900 between 900 and
                // 53,100.
                game.SleepFor(_random.Next(1, 60) * 900);
                break;
            default:
                game.Tap(anywhere);
                break;
        }
    }
}
