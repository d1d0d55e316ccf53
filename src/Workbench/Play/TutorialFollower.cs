namespace Workbench;

/// <summary>A player who does what the guide points at. Where it points at nothing, she plays the plainest move there is.</summary>
public sealed class TutorialFollower(HeadlessGame game)
{
    private const float LongestStandstill = 20,
        LookingAround = 1,
        SeeingWhatOpened = 0.4f;

    private const double HoursOfRest = 3;

    private BasePopup? _popup;
    private double _popupSince;
    private double _lastMove = Time.RealNow,
        _lastBlocked;

    /// <summary>The steps that she has been shown, in order.</summary>
    public List<int> Seen { get; } = [];

    /// <summary>Runs when a step has opened and come to rest, before she acts on it.</summary>
    public Action<int>? OnStep { get; set; }

    private static TutorialController Tutorial => TutorialController.Instance;
    private static int OpenStep => (int)Tutorial.ActiveIndex;

    /// <summary>Plays until that step is open.</summary>
    public void FollowUntil(int step) => PlayUntil(() => OpenStep == step);

    /// <summary>Follows the guide as long as it has something to say, and makes no move of her own.</summary>
    public void FollowTheGuide()
    {
        for (var quiet = 0f; quiet < 1.5f; )
        {
            quiet = OpenStep != 0 || Tutorial.IsHolding || Pointer.Blocked ? 0 : quiet + 0.25f;
            Move(byHerself: false);
        }
    }

    public void PlayUntil(Func<bool> isOver, float limit = 1800)
    {
        for (var due = Time.RealNow + limit; !isOver(); Move(byHerself: true))
            if (Time.RealNow > due)
                throw new PlayException($"The pupil did not get there; she saw {string.Join(' ', Seen)}\n{game.Show()}");
    }

    /// <summary>Does the one thing that the guide points at; false when it points at nothing.</summary>
    public bool Obey()
    {
        var guide = Tutorial.Guide;
        if (guide.Target is { } target && guide.Hand.Destination is { } destination)
            game.Drag(Middle(target), Middle(destination));
        else if (guide.Target is { } button)
            game.Tap(Middle(button));
        else if (guide.TextBox.Config != null)
            game.Tap(Screen.Size / 2);
        else
            return false;
        return true;
    }

    private static Vector2 Middle(Node node) => Camera.ToScreen(node.WorldRect.Center);

    private void Move(bool byHerself)
    {
        if (OpenStep != 0 && Seen.LastOrDefault() != OpenStep)
        {
            Seen.Add(OpenStep);
            game.Step(0.6f);
            OnStep?.Invoke(Seen[^1]);
            _lastMove = Time.RealNow;
        }
        else if (game.TakesInput && !Tutorial.IsHolding && Act(byHerself))
            _lastMove = Time.RealNow;
        game.Step(0.25f);
        if (Pointer.Blocked)
            _lastBlocked = Time.RealNow;
        // A restart sets the clock back.
        (_lastMove, _lastBlocked) = (Math.Min(_lastMove, Time.RealNow), Math.Min(_lastBlocked, Time.RealNow));
        if (Time.RealNow - _lastMove > LongestStandstill)
            throw new PlayException($"The pupil has no way on; she saw {string.Join(' ', Seen)}\n{game.Show()}");
    }

    private bool Act(bool byHerself)
    {
        if (OpenStep != 0 && Obey())
            return true;
        if (PopupManager.GetLastActivePopup<BasePopup>() is { } popup)
        {
            // A lesson may open with it.
            if (popup != _popup)
                (_popup, _popupSince) = (popup, Time.RealNow);
            return Math.Abs(Time.RealNow - _popupSince) > SeeingWhatOpened && Leave(popup);
        }
        if (OpenStep != 0 || !byHerself)
            return false;
        if (game.ScreenName == "board")
            return !game.Board.IsAnyItemMoving() && PlayTheBoard();
        return Time.RealNow - _lastBlocked > LookingAround && TryTap("PlayButton");
    }

    private bool Leave(BasePopup popup)
    {
        if (TryTap("Popup/CloseButton"))
            return true;
        game.Tap(Screen.Size / 2);
        // She looks at what she has got.
        game.StepUntil(() => game.Master.Flights.AreEpisodesSeen);
        if (popup.IsAlive() && PopupManager.GetLastActivePopup<BasePopup>() == popup)
            game.PressKey(Key.Escape);
        game.Step(0.2f);
        // Some have only the one button that agrees.
        if (popup.IsAlive() && popup.Node.GetAllInChildren<Button>(activeOnly: true) is [.., var last])
            game.Tap(Middle(last.Node));
        return !popup.IsAlive();
    }

    private bool TryTap(string path)
    {
        if (HeadlessEngine.Visible(path) is not { } button || Pointer.HitTest(Middle(button))?.IsWithin(button) != true)
            return false;
        game.Tap(Middle(button));
        return true;
    }

    private bool PlayTheBoard()
    {
        var (board, player) = (game.Board, game.Master.BoardEntity);
        if (board.GetBoardTaskItemControllers()!.Find(card => card.IsTaskReadyToDone) is { } finished)
        {
            EventBus<TaskEvent.FocusScrollableItem>.Raise(new(finished.Node));
            return TryTap("DoneButton");
        }
        var items = board.Items.Where(item => !item.Entity.IsInactiveItem()).ToList();
        var goals = player.BoardTask.ActiveTasks.SelectMany(task => task.GetGoals()).ToList();
        foreach (var item in items)
        {
            var spare =
                items.Count(other => other.Entity.IsSameLevelAndSet(item.Entity)) - goals.Count(goal => board.IsTaskGoal(item, goal));
            if (!board.TryFindPartners(item, out var partners) || spare < (partners[0].Entity.IsJelly ? 1 : 2))
                continue;
            game.Drag(Middle(item.Node), Middle(partners[0].Node));
            return true;
        }
        var missing = player
            .BoardTask.ActiveTasks.SelectMany(task => task.FindMissingItemForReadyToDone(player))
            .Select(kind => kind[0] / 10 * 10);
        var spawner = items.Find(item => item.Data is BoardItemPerishableSpawner)
            ?? missing.Select(set => items.Find(item => item.Entity.SetID == set && item.IsSpawner())).FirstOrDefault(item => item != null);
        if (spawner == null || board.IsFull())
            return false;
        // The first time she is told, and given some.
        if (player.User.Energy <= 0 && !Lessons.IsPending(TutorialIndex.FreeRefill))
            game.Minimise(HoursOfRest * 3600);
        else
            game.Tap(Middle(spawner.Node));
        return true;
    }
}
