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
        if (e.ItemRewardOfCompletedTask != null)
            RefreshRewardsAreaWhenXPBarIsFull().FireAndForget();
    }

    public override void OnLevelUpPopupClosed(LevelUpChest chest)
    {
        SaveChanges.ChangeDespiteErrors(PlayerSave, runStep => CompleteLevelUp(chest.ChestContents, runStep));
        if (chest.NewLevelRow is { } newLevel)
            Log.RunAndLogErrors(() => ShowXPInNewLevel(newLevel));
        EventBus<CustomerTaskEvents.PlayerOrEventLevelUpFinished>.Raise(new(User, IsOnEventBoard: false));
        if (!CurrentGame.IsBoardShown)
            BoardSceneController.Instance!.ScreenNavigator.FlyPendingLevelUpRewardsThenAnimateIcons();
    }

    private static void ShowXPInNewLevel(LevelTableRow newLevel)
    {
        LogManager.Log($"LevelUpdated: {User.LevelXP}/{newLevel.TotalXP}.");
        XpBars.ShowXP(newLevel, User);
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
        var wasLevelUpPending = User.IsLevelUpPending();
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

    private static void GrantLevelUpItems(LevelUpReward reward, int completedLevel)
    {
        var trigger = $"{AnalyticsEvents.AnalyticsReasonPrefix.LevelUp.Text}_{completedLevel}";
        foreach (var item in reward.Rewards ?? [])
            User.AddWonItem(item.ItemSet, item.ItemLevel, trigger, Math.Max(1, item.Amount));
    }

    private static void GenerateTasksForNewLevel()
    {
        if (PlayerSave.BoardTask is { DynamicTaskEnabled: true } tasks)
            tasks.PendingLevelUpTaskGeneration = true;
        CurrentGame.GeneratedTasks?.GeneratePendingTasks();
    }
}
