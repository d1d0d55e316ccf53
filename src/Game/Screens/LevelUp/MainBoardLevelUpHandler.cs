namespace RibbonRoom;

/// <summary>Increases the player's level when the level-up popup closes, and applies everything that depends on the level.</summary>
public class MainBoardLevelUpHandler(CancellationToken destroyToken) : LevelUpHandlerBase(destroyToken)
{
    private const float XPBarFillSeconds = 0.3f;

    public override void Initialize(LevelTableRow levelRow, BoardData boardData, BoardWeekEntity? boardWeekEntity)
    {
        base.Initialize(levelRow, boardData, boardWeekEntity);
        XpBars.ShowXP(levelRow, User);
    }

    public override void OnLevelIncreased(PlayerDataEvents.PlayerOrEventLevelIncreased e)
    {
        IsLevelingUp = true;
        if (e.ItemRewardOfCompletedTask != null)
            RefreshRewardsAreaWhenXPBarIsFull().FireAndForget();
    }

    public override void OnLevelXPChanged(PlayerDataEvents.XpAddedWithinLevel e)
    {
        if (IsLevelingUp || CurrentGame.ShownBoard == null)
            return;
        LogManager.Log($"XPUpdated: {User.LevelXP}/{e.CurrentLevelRow.TotalXP}");
        if (e.ItemRewardOfCompletedTask != null)
            RefreshRewardsAreaWithSound().FireAndForget();
    }

    public override void OnLevelUpPopupClosed(LevelUpChest chest)
    {
        // Sets the new level again, because the level-up may have started before the game was last closed. Without the new level, the
        // experience bar would stay full.
        NewLevelNotYetShown = chest.NewLevelRow;
        SaveChanges.ChangeDespiteErrors(PlayerSave, runStep => CompleteLevelUp(chest.ChestContents, runStep));
        EventBus<CustomerTaskEvents.PlayerOrEventLevelUpFinished>.Raise(new(User, IsOnEventBoard: false));
        if (!CurrentGame.IsBoardShown)
            BoardSceneController.Instance!.ScreenNavigator.FlyPendingLevelUpRewardsThenAnimateIcons();
    }

    public override void ShowNewLevel()
    {
        if (NewLevelNotYetShown == null)
            return;
        LogManager.Log($"LevelUpdated: {User.LevelXP}/{NewLevelNotYetShown.TotalXP}.");
        XpBars.ShowXP(NewLevelNotYetShown, User);
        base.ShowNewLevel();
    }

    private async Task RefreshRewardsAreaWhenXPBarIsFull()
    {
        var delay = CurrentGame.GameConfig.BoardTaskXPUpdateDelay;
        if (delay > 0)
            await Async.Delay(delay, DestroyToken);
        if (XpBars.VisibleBars.FirstOrDefault() is { } bar)
            await Async.Delay(bar.Duration - XPBarFillSeconds, DestroyToken);
        await RefreshRewardsArea();
    }

    private void CompleteLevelUp(LevelUpReward reward, Action<Action> runStep)
    {
        var oldLevel = User.Level;
        var wasLevelUpPending = User.TempLevelUpPopupInfo.Set;
        IsLevelingUp = false;
        runStep(User.AdvanceToNextLevelAndClearPendingLevelUp);

        runStep(() => CurrentGame.ItemChains.ActivateNewChains(User.Level));
        runStep(() => new ItemChainArchiver(CurrentGame.ItemChains).ArchiveChainVersionsAtPlayerLevel(User.Level));
        runStep(() => GrantLevelUpItems(reward, oldLevel));
        runStep(() => LevelUpRewardGranter.GrantBoostersAndUnlimitedEnergy(reward, AnalyticsEvents.AnalyticsReasonPrefix.LevelUp.Text));
        if (wasLevelUpPending)
            EventRaiser.RequestRewardsAreaUpdate();
        runStep(GenerateTasksForNewLevel);
        runStep(EventRaiser.RequestPlayerDataSave);
    }

    private static void GenerateTasksForNewLevel()
    {
        if (PlayerSave.BoardTask is { DynamicTaskEnabled: true } tasks)
            tasks.PendingLevelUpTaskGeneration = true;
        CurrentGame.GeneratedTasks?.GeneratePendingTasks();
    }
}
