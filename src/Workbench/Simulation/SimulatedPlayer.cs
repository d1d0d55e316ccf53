namespace Workbench;

/// <summary>
/// Plays the game with the pointer at the pace of a relaxed person. Gems, boosters and board weeks are only used in simulations of whole
/// days.
/// </summary>
public sealed partial class SimulatedPlayer(HeadlessGame game)
{
    private const float SecondsToFindMergePair = 1.6f;
    private const float SecondsToDrag = 0.7f;
    private const float SecondsToDecide = 1.5f;
    private const float SecondsBetweenTaps = 0.5f;
    private const float SecondsToReadScreen = 2;
    private const float MaxFrameSeconds = 0.25f;
    private const int MaxSecondsWithoutProgress = 900;
    private const int MaxLoggedTouches = 12;

    private readonly TutorialAutoPlayer _tutorialAutoPlayer = new(game);
    private readonly Queue<string> _recentTouches = [];
    private double _lastProgressTime = game.PlayedSeconds;
    private int _progressAtLastCheck;

    public PlayerLevelLog PlayerLevelLog { get; } = new(game);

    /// <summary>True if the player stops for the day when the energy is used up.</summary>
    public bool StopsWhenOutOfEnergy { get; init; }

    public bool HasStoppedForToday { get; private set; }

    private BoardController Board => game.Board;

    private UserEntity User => game.User;

    private bool CanPlayOnBoard => game.AcceptsInput && game.PopupName == "none" && game.ScreenName == "board";

    private static bool CanAffordMakeover => HeadlessEngine.FindVisibleNode("TaskButton/NotificationBadge") != null;

    private static bool IsInTutorial => TutorialController.Instance.ActiveStepConfig != null;

    /// <exception cref="HeadlessGameException">The game logged an error, or the player can't go on.</exception>
    public PlayerLevelLog PlayUntil(Func<bool> isDone)
    {
        while (!isDone() || !CanPlayOnBoard)
        {
            PlayerLevelLog.UpdateCurrentEntry();
            PlayOneMove();
            ThrowIfWithoutProgress();
        }
        return PlayerLevelLog;
    }

    private void PlayOneMove()
    {
        if (!game.AcceptsInput || TutorialController.Instance.IsInputBlocked)
            Wait(0.3f);
        else if (TryFollowTutorial())
            Wait(SecondsBetweenTaps);
        else if (game.PopupName != "none")
            AdvanceOrCloseCurrentPopup();
        else if (game.ScreenName == "home")
            BuyMakeoverOrReturnToBoard();
        else if (Board.EventEntity != null && !PlayerLevelLog.IsPlayerInBoardWeek)
            TapIfVisible("HomeButton");
        else if (Board.Session.EnergyMultiplierHandler.Entity is { Multiplier: > 1 })
            ChangeEnergyMultiplier();
        else
            PlayMoveOnBoard();
    }

    private void PlayMoveOnBoard()
    {
        var hasMoved =
            TryDeliverTaskItems()
            || TryTapTaskStripIcon()
            || TryMergeItems()
            || TryCollectItem()
            || TryOpenBoxes()
            || TryPutRewardOnBoard()
            || TryTakeNeededItemFromInventory()
            || TryUseAnyBooster()
            || TrySpawnItem()
            || TryMoveCrowdedSpawner();
        if (!hasMoved)
            WaitForEnergyOrSpawner();
    }

    private static Vector2 GetScreenPosition(Node node) => Camera.WorldToScreen(node.WorldRect.Center);

    private Vector2 GetScreenPosition(ItemController item) =>
        game.GetCellScreenPosition(item.Entity.BoardIndex.x, item.Entity.BoardIndex.y);

    private void ThrowIfWithoutProgress()
    {
        int progress = PlayerLevelLog
            .PlayerLevelEntries.Append(PlayerLevelLog.BoardWeekEntry)
            .Sum(level => level.CompletedTasks.Count + level.SpentEnergy);
        // Unlimited energy is not counted as spent, so the player may be playing without measured progress.
        var isSpentEnergyUncounted = User.UnlimitedEnergyEntity.Active;
        if (progress != _progressAtLastCheck || isSpentEnergyUncounted)
        {
            _progressAtLastCheck = progress;
            _lastProgressTime = game.PlayedSeconds;
        }
        else if (game.PlayedSeconds - _lastProgressTime > MaxSecondsWithoutProgress)
            throw new HeadlessGameException($"The simulated player makes no progress.\n{DescribeTouchesAndGameState()}");
    }

    private string DescribeTouchesAndGameState() =>
        $"last touched: {string.Join(", ", _recentTouches)}\n"
        + $"on top of the board: {Pointer.HitTest(game.GetCellScreenPosition(3, 3))?.Path}; tutorial step {TutorialController.Instance.ActiveTutorialStepId}\n"
        + $"{string.Join('\n', game.LogMessages.TakeLast(MaxLoggedTouches))}\n{game.DescribeGameState()}"
        + $"tasks ask for: {string.Join("; ", UncompletedTasks.Select(PlayerLevelLog.DescribeGoals))}";

    private void LogTouch(Vector2 position)
    {
        var hit = Pointer.HitTest(position);
        LogTouch($"{game.ScreenName} {game.PopupName} {hit?.GetComponentInParents<ItemController>()?.Entity.ToString() ?? hit?.Name}");
    }

    private void LogTouch(string touch)
    {
        _recentTouches.Enqueue(touch);
        if (_recentTouches.Count > MaxLoggedTouches)
            _recentTouches.Dequeue();
    }

    private void Wait(float seconds)
    {
        var frameCount = MathF.Ceiling(seconds / MaxFrameSeconds);
        game.RunFrames((int)frameCount, seconds / frameCount);
    }

    private void WaitUntilGameAcceptsInput(float timeoutSeconds)
    {
        var endTime = game.PlayedSeconds + timeoutSeconds;
        while (!game.AcceptsInput && game.PlayedSeconds < endTime)
            Wait(SecondsBetweenTaps);
    }

    private void Tap(Vector2 position, float secondsToWaitAfterwards = SecondsBetweenTaps)
    {
        LogTouch(position);
        game.Tap(position);
        PlayerLevelLog.CurrentEntry.TapCount++;
        Wait(secondsToWaitAfterwards);
    }

    /// <summary>Taps the first of these buttons that the pointer can reach.</summary>
    private bool TapIfVisible(params string[] paths)
    {
        var button = paths
            .Select(HeadlessEngine.FindVisibleNode)
            .FirstOrDefault(node => node != null && HeadlessEngine.CanPointerReach(node));
        if (button == null)
        {
            Wait(SecondsBetweenTaps);
            return false;
        }
        Tap(GetScreenPosition(button));
        return true;
    }

    private void Drag(Vector2 from, Vector2 to)
    {
        LogTouch(from);
        game.Drag(from, to, 0.05f);
        PlayerLevelLog.CurrentEntry.DragCount++;
        Wait(SecondsToDrag);
    }

    private bool TryFollowTutorial()
    {
        if (!IsInTutorial)
            return false;
        Wait(SecondsToReadScreen);
        return IsInTutorial && _tutorialAutoPlayer.TryFollowHint();
    }

    private void ChangeEnergyMultiplier()
    {
        TapIfVisible("MultiplierButton");
        Wait(SecondsToDecide);
        TapIfVisible("ChangeMultiplierButton");
    }
}
