namespace Workbench;

/// <summary>
/// Plays the game with the pointer at the pace of a relaxed person. Gems, boosters and board weeks are only used in simulations of whole
/// days.
/// </summary>
public sealed partial class SimulatedPlayer
{
    private const int MaxSecondsWithoutProgress = 900;

    private readonly HeadlessGame _game;
    private readonly SimulatedPointer _pointer;
    private readonly BoardOverview _overview;
    private readonly BoosterMoves _boosterMoves;
    private readonly PopupMoves _popupMoves;

    private double _lastProgressTime;

    private int _progressAtLastCheck;

    public PlayerLevelLog PlayerLevelLog { get; }

    /// <summary>True if the player stops for the day when the energy is used up.</summary>
    public bool StopsWhenOutOfEnergy { get; init; }

    public bool HasStoppedForToday { get; private set; }

    private BoardController Board => _game.Board;

    private UserEntity User => _game.User;

    /// <param name="game">The game that the player plays.</param>
    /// <param name="isHasty">True if the player acts as soon as the pointer is not blocked, and hardly waits.</param>
    /// <param name="closesTutorials">True if the player closes every tutorial except the intro.</param>
    public SimulatedPlayer(HeadlessGame game, bool isHasty = false, bool closesTutorials = false)
    {
        _game = game;
        _lastProgressTime = game.PlayedSeconds;
        PlayerLevelLog = new(game);
        _pointer = new(game, PlayerLevelLog, isHasty);
        _overview = new(game);
        _boosterMoves = new(game, _pointer, _overview);
        _popupMoves = new(game, _pointer, TryRefillEnergy, closesTutorials);
    }

    /// <exception cref="HeadlessGameException">The game logged an error, or the player can't go on.</exception>
    public PlayerLevelLog PlayUntil(Func<bool> isDone)
    {
        while (!isDone() || !_pointer.CanPlayOnBoard)
        {
            PlayerLevelLog.UpdateCurrentEntry();
            PlayOneMove();
            ThrowIfWithoutProgress();
        }
        return PlayerLevelLog;
    }

    private void PlayOneMove()
    {
        if (_pointer.MustWaitForGame)
            _pointer.Wait(0.3f);
        else if (_popupMoves.TryFollowTutorial())
            _pointer.Wait(SimulatedPointer.SecondsBetweenTaps);
        else if (_game.PopupName != "none")
            _popupMoves.AdvanceOrCloseCurrentPopup();
        else if (_game.ScreenName == "home")
            BuyMakeoverOrReturnToBoard();
        else if (Board.EventEntity != null && !PlayerLevelLog.IsPlayerInBoardWeek)
            _pointer.TapIfVisible("HomeButton");
        else if (CurrentGame.EnergyMultiplier.Entity is { Multiplier: > 1 })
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
            || (SpendsGems && _boosterMoves.TryUseAnyBooster())
            || TrySpawnItem()
            || TryMoveCrowdedSpawner();
        if (!hasMoved)
            WaitForEnergyOrSpawner();
    }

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
            _lastProgressTime = _game.PlayedSeconds;
        }
        else if (_game.PlayedSeconds - _lastProgressTime > MaxSecondsWithoutProgress)
            throw new HeadlessGameException($"The simulated player makes no progress.\n{DescribeTouchesAndGameState()}");
    }

    private string DescribeTouchesAndGameState() =>
        $"last touched: {_pointer.DescribeRecentTouches()}\n"
        + $"on top of the board: {Pointer.HitTest(_game.GetCellScreenPosition(3, 3))?.Path}; tutorial step {Tutorials.ActiveStepId}\n"
        + $"{string.Join('\n', _game.LogMessages.TakeLast(SimulatedPointer.MaxLoggedTouches))}\n{_game.DescribeGameState()}"
        + $"tasks ask for: {string.Join("; ", _overview.UncompletedTasks.Select(PlayerLevelLog.DescribeGoals))}";

    private void ChangeEnergyMultiplier()
    {
        _pointer.TapIfVisible("MultiplierButton");
        _pointer.Wait(SimulatedPointer.SecondsToDecide);
        _pointer.TapIfVisible("ChangeMultiplierButton");
    }
}
