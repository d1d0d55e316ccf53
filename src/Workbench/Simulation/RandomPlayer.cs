namespace Workbench;

/// <summary>Touches whatever there is, on every screen and with everything on, and now and then closes the game or sets it aside.</summary>
internal sealed class RandomPlayer(HeadlessGame game, int seed)
{
    private const int LongestHold = 20;
    private const int RestartEvery = 600;

    /// <summary>While rewards fly, the popups behind them are away.</summary>
    private const double LongestUnseen = 15,
        LongestShow = 60;

    private readonly SaveAudit _audit = new(game);
    private readonly UnresponsiveButtons _deaf = new(game);
    private readonly Random _whim = new(seed);
    private readonly Dictionary<string, int> _visited = [];
    private double _lastSeen;

    /// <summary>How often she was at each screen and popup, and which buttons did not answer her.</summary>
    public string Report() =>
        string.Join("\n", _visited.OrderByDescending(place => place.Value).Select(place => $"{place.Value, 6} {place.Key}"))
        + $"\n{_deaf.Report()}";

    /// <exception cref="PlayException">The game logged an error, held the input too long, or would save something twice.</exception>
    public void Play(double minutes)
    {
        game.LimitHolds(LongestHold);
        game.AfterFrame += _audit.Check;
        game.AfterFrame += _deaf.Look;
        game.AfterFrame += LookForUnseenPopup;
        game.AfterFrame += LookForEndlessShow;
        for (double played = 0, sinceStart = 0; played < minutes * 60; )
        {
            var before = game.PlayedSeconds;
            Touch();
            game.Frames(_whim.Next(1, 8), 0.1f);
            (played, sinceStart) = (played + game.PlayedSeconds - before, sinceStart + game.PlayedSeconds - before);
            if (sinceStart < RestartEvery && !App.QuitRequested)
                continue;
            sinceStart = 0;
            _audit.CheckText();
            if (_whim.Next(2) == 0)
                _audit.Crash();
            else
                game.Close();
            game.MoveClock(_whim.Next(20) * 3600);
            game.Start();
            game.User.ChangeEnergy(100);
            game.User.ChangeCoin(300);
        }
    }

    /// <summary>It would stop the board and all other popups.</summary>
    private void LookForUnseenPopup()
    {
        // A restart begins at 0.
        if (
            Time.RealNow < _lastSeen
            || !PopupManager.IsAnyPopupActive()
            || PopupManager.GetActivePopups().Exists(popup => IsSeen(popup.Node))
        )
            _lastSeen = Time.RealNow;
        else if (Time.RealNow - _lastSeen > LongestUnseen)
            throw new PlayException($"{game.PopupName} is open, and nobody sees it.\n{game.Show()}");
    }

    /// <summary>She could go on, but nothing would ever come by itself again.</summary>
    private static void LookForEndlessShow()
    {
        if (InputBlockMonitor.Instance?.Holds.FirstOrDefault(hold => hold.Seconds > LongestShow) is { } show)
            throw new PlayException($"{show.Owner} {show.Caller} has shown something for {show.Seconds:0} s");
    }

    private static bool IsSeen(Node popup)
    {
        var isShown = popup.IsActiveInTree && popup.WorldRect.Size != Vector2.Zero;
        for (var node = popup; isShown && node != null; node = node.Parent)
            isShown = node.Get<Group>() is not { Alpha: <= 0 };
        return isShown;
    }

    private void Touch()
    {
        var place = $"{game.ScreenName} {game.PopupName}";
        _visited[place] = _visited.GetValueOrDefault(place) + 1;
        var anywhere = new Vector2(_whim.Next((int)Screen.Width), _whim.Next((int)Screen.Height));
        var buttons = _whim.Next(3) == 0 ? [] : HeadlessEngine.ReachableButtons().ToList();
        switch (_whim.Next(10))
        {
            case < 5 when buttons.Count > 0:
                _deaf.Tap(buttons[_whim.Next(buttons.Count)]);
                break;
            case 5 or 6 when game.ScreenName == "board" && game.Board.Items.ToList() is { Count: > 1 } items:
                var item = items[_whim.Next(items.Count)];
                var twin = items.Find(other => other != item && other.ToItemInfo() == item.ToItemInfo()) ?? items[_whim.Next(items.Count)];
                game.Drag(Camera.ToScreen(item.Node.WorldPosition), Camera.ToScreen(twin.Node.WorldPosition), 0.05f);
                break;
            case 7:
                game.Drag(anywhere, new Vector2(_whim.Next((int)Screen.Width), _whim.Next((int)Screen.Height)), 0.05f);
                break;
            case 8 when _whim.Next(4) == 0:
                game.PressKey(Key.Escape);
                break;
            case 9 when _whim.Next(30) == 0:
                game.Sleep(_whim.Next(1, 60) * 900);
                break;
            default:
                game.Tap(anywhere);
                break;
        }
    }
}
