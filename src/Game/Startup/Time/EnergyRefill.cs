namespace RibbonRoom;

/// <summary>
/// Refills energy over time. The energy for the time in which no board was shown is added all at once. Also pauses and ends unlimited energy.
/// </summary>
public sealed class EnergyRefill(BoardData mainBoard)
    : IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<ScreenChangeEvents.ScreenReadyForPopups>,
        IEventReceiver<ScreenEvents.InterstitialAdClosed>
{
    /// <summary>The milliseconds between two units of energy on the board that was built last.</summary>
    public long IntervalMs { get; private set; } = mainBoard.GetEnergyRefillIntervalMs();

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        var boardWithUsedEnergy = e.BoardData.UsesEventEnergy() ? e.BoardData : mainBoard;
        IntervalMs = boardWithUsedEnergy.GetEnergyRefillIntervalMs();
    }

    /// <summary>
    /// Grants the energy that was refilled while the player was away. If <paramref name="isBoardInit"/> is true, this happens only once for
    /// each board.
    /// </summary>
    public void GrantOfflineEnergy(PlayerSave player, bool isBoardInit = false)
    {
        if (BoardSceneController.Instance?.BoardController is not { } board)
            return;
        if (isBoardInit)
        {
            if (board.Session.IsOfflineEnergyGranted)
                return;
            board.Session.MarkOfflineEnergyGranted();
        }
        var usesEventEnergy = board.IsEventBoard && board.BoardData.UsesEventEnergy();
        var units = usesEventEnergy ? GrantOfflineEventEnergy(player, board.EventEntity) : GrantOfflineMainBoardEnergy(player);
        LogManager.Log($"Offline Change Energy amount: {units} isBoardInit: {isBoardInit} isEvent : {board.IsEventBoard}");
    }

    private int GrantOfflineMainBoardEnergy(PlayerSave player)
    {
        var user = player.User;
        var offlineEnergy = OfflineEnergyRefill.Calculate(
            DateUtils.GetCurrentUnixMilliseconds(),
            user.NextEnergyUpdatesAt,
            mainBoard.GetEnergyRefillIntervalMs(),
            mainBoard.GetMaxEnergy() - user.Energy
        );
        user.NextEnergyUpdatesAt = offlineEnergy.NextEnergyDueAtMs;
        if (offlineEnergy.RefilledEnergy == 0)
            return 0;
        LogManager.Log("offline energy gained: " + offlineEnergy.RefilledEnergy);
        player.Wallet.AddRegeneratedEnergy(offlineEnergy.RefilledEnergy);
        return offlineEnergy.RefilledEnergy;
    }

    private int GrantOfflineEventEnergy(PlayerSave player, BoardWeekEntity? boardWeekEntity)
    {
        if (boardWeekEntity == null || FindConfigOfEventWithOwnEnergy(boardWeekEntity) is not { } config)
            return 0;
        var offlineEnergy = OfflineEnergyRefill.Calculate(
            DateUtils.GetCurrentUnixMilliseconds(),
            boardWeekEntity.NextEnergyUpdatesAt,
            config.GetEnergyRefillIntervalMs(),
            config.MaxUserEnergy - boardWeekEntity.GetEventEnergy()
        );
        boardWeekEntity.NextEnergyUpdatesAt = offlineEnergy.NextEnergyDueAtMs;
        if (offlineEnergy.RefilledEnergy == 0)
            return 0;
        LogManager.Log($"offline special energy gained for event id{boardWeekEntity.Index} : {offlineEnergy.RefilledEnergy}");
        player.Wallet.AddRegeneratedEnergy(offlineEnergy.RefilledEnergy, boardWeekEntity);
        return offlineEnergy.RefilledEnergy;
    }

    /// <summary>Adds the energy that is due, and ends unlimited energy when its time is over.</summary>
    public void Update()
    {
        if (BoardSceneController.Instance?.BoardController is not { Session.IsOfflineEnergyGranted: true } board)
            return;
        if (board.PlayerSave.TryEndUnlimitedEnergy())
            EventRaiser.RequestPlayerDataSave();
        var time = DateUtils.GetCurrentUnixMilliseconds();
        if (board.BoardData.UsesEventEnergy())
            RefillEventEnergies(board.PlayerSave, time);
        else
            RefillMainBoardEnergy(board.PlayerSave, time);
    }

    // Does nothing while the energy is full. TapCost restarts the interval when the player spends the first unit.
    private void RefillMainBoardEnergy(PlayerSave player, long nowMs)
    {
        var user = player.User;
        if (nowMs < user.NextEnergyUpdatesAt || user.Energy >= mainBoard.GetMaxEnergy())
            return;
        user.NextEnergyUpdatesAt = nowMs + IntervalMs;
        player.Wallet.AddRegeneratedEnergy(1);
    }

    private void RefillEventEnergies(PlayerSave player, long nowMs)
    {
        var nextEnergyOfAllEventsAt = nowMs + IntervalMs;
        foreach (var eventEntity in player.BoardEventEntities ?? [])
        {
            if (eventEntity == null || nowMs < eventEntity.NextEnergyUpdatesAt)
                continue;
            var config = FindConfigOfEventWithOwnEnergy(eventEntity);
            if (config == null || eventEntity.GetEventEnergy() >= config.MaxUserEnergy)
                continue;
            eventEntity.NextEnergyUpdatesAt = nextEnergyOfAllEventsAt;
            player.Wallet.AddRegeneratedEnergy(1, eventEntity);
        }
    }

    /// <summary>Returns the event's config if the event is still running and has its own energy, otherwise null.</summary>
    private static BoardWeekConfig? FindConfigOfEventWithOwnEnergy(BoardWeekEntity eventRun)
    {
        var boardWeeks = CurrentGame.Features?.BoardWeekHandler;
        var hasOwnEnergy = !eventRun.IsFinishPopupShown && !eventRun.UseDefaultEnergy;
        return hasOwnEnergy && boardWeeks?.GetEventTheme(eventRun.Index) != null ? boardWeeks.FindWeekConfig(eventRun.Index) : null;
    }

    public bool IsUnlimitedEnergyPaused =>
        CurrentGame.Player?.User.UnlimitedEnergyEntity is { Active: true } unlimited && unlimited.IsPaused();

    /// <summary>True if the countdown is paused only because the player is on the home screen.</summary>
    public bool IsUnlimitedEnergyWaitingForBoard { get; private set; }

    /// <summary>Stops the countdown of unlimited energy until it is resumed.</summary>
    public void PauseUnlimitedEnergy() => SetUnlimitedEnergyPaused(true);

    /// <summary>Continues the countdown. On the home screen, it waits until the player reaches the board.</summary>
    public void ResumeUnlimitedEnergy()
    {
        IsUnlimitedEnergyWaitingForBoard = CurrentGame.IsHomeScreenSelected && IsUnlimitedEnergyPaused;
        if (!IsUnlimitedEnergyWaitingForBoard)
            SetUnlimitedEnergyPaused(false);
    }

    public void OnEvent(ScreenChangeEvents.ScreenReadyForPopups e)
    {
        if (IsUnlimitedEnergyWaitingForBoard && CurrentGame.IsBoardShown)
            ResumeUnlimitedEnergy();
    }

    public void OnEvent(ScreenEvents.InterstitialAdClosed e)
    {
        if (CurrentGame.Player?.User.UnlimitedEnergyEntity.Active == true)
            ResumeUnlimitedEnergy();
    }

    private void SetUnlimitedEnergyPaused(bool isPaused)
    {
        var hasChanged = CurrentGame.Player?.User.UnlimitedEnergyEntity.TrySetPaused(isPaused) == true;
        if (hasChanged)
            EventRaiser.RequestPlayerDataSave();
        LogManager.Log("UnlimitedEnergyCountdownPaused " + isPaused);
    }

    public static void ResetEnergyPrices(UserEntity user)
    {
        user.CurrentEnergyPriceIndex = 0;
        CurrentGame.Features?.BoardWeekHandler?.ShownOrRunningWeekEntity?.CurrentEnergyPriceIndex = 0;
    }
}
