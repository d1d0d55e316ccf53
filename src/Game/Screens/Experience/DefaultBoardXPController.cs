/*
 * Runs the level-up of the board that belongs to no event. A completed level merely sets
 * IsLevelUp; the player's level, chains, items, boosters and tasks change when the chest popup is
 * dismissed. The bars move to the new level later, when ProcessLevelUpdateUI finds NewLevelData
 * set.
 */
namespace RibbonRoom;

/// <summary>Raises the player's level when its chest is dismissed, with all that hangs on a level.</summary>
public class DefaultBoardXPController(CancellationToken life) : BaseXPController(life)
{
    /// <summary>
    /// How long before the bar is full the reward area takes in the item: a bar lasting 1 second
    /// gives a wait of 0.7.
    /// </summary>
    private const float RewardAreaLead = 0.3f;

    public override void Initialize(LevelItem levelItem, BoardData boardData, EventEntity? eventEntity)
    {
        base.Initialize(levelItem, boardData, eventEntity);
        XpBars.Reset(levelItem, User);
    }

    public override void ProcessLevelUpdateEntity(EntityUpdateEvent.LevelUpdateEntity e)
    {
        IsLevelUp = true;
        if (e.TaskItemReward != null)
            ShowItemWhenBarIsFull().Forget();
    }

    public override void ProcessXPUpdate(EntityUpdateEvent.LevelXPUpdate e)
    {
        // Between completion and dismissal the level-up owns the reward animation, so XP updates
        // are dropped.
        if (IsLevelUp || CurrentGame.ShownBoard == null)
            return;
        LogManager.Log($"XPUpdated: {User.LevelXP}/{e.Level.TotalXP}");
        if (e.TaskItemReward != null)
            PlayItemTaskRewardAnimation().Forget();
    }

    public override void DismissLevelUpPopup(CanvasEvent.DismissLevelUpPopup e)
    {
        // Also for a level-up that an earlier run began, or its bar would stay full.
        NewLevelData = e.Chest.NextLevel;
        // Must come before the event below, whose listeners read the new level; the sell button,
        // for one, unlocks by it.
        ProcessLevelupDismiss(e.Chest.Reward);
        EventBus<TaskEvent.LevelUpDismissed>.Raise(new(User, IsEvent: false));
        if (!CurrentGame.IsBoardShown)
            SceneController.Instance!.ScreenNavigator.GoOnAfterLevelUp();
    }

    public override void ProcessLevelUpdateUI()
    {
        if (NewLevelData == null)
            return;
        LogManager.Log($"LevelUpdated: {User.LevelXP}/{NewLevelData.TotalXP}.");
        // Has to run before the base method, which sets NewLevelData to null.
        XpBars.Reset(NewLevelData, User);
        base.ProcessLevelUpdateUI();
    }

    private async Task ShowItemWhenBarIsFull()
    {
        var delay = MasterController.Instance.GameConfig.BoardTaskXPUpdateDelay;
        if (delay > 0)
            await Async.Delay(delay, Life);
        // With no bar on screen there is nothing to wait for, and the area updates at once.
        if (XpBars.Shown.FirstOrDefault() is { } bar)
            await Async.Delay(bar.Duration - RewardAreaLead, Life);
        await UpdateRewardArea();
    }

    private void ProcessLevelupDismiss(LevelUpReward chest)
    {
        // Level and popup flag are read before CompleteLevelUp changes the user. Going from level
        // 4 to 5, the items are reported under 4, while the chains below use 5.
        var oldLevel = User.Level;
        var wasDrawn = User.TempLevelUpPopupInfo.Set;
        IsLevelUp = false;
        User.CompleteLevelUp();

        CurrentGame.Chains.OpenNewChains(User.Level);
        CurrentGame.Chains.RetireLinksAt(User.Level);
        GrantItems(chest, oldLevel);
        GrantBoosters(chest, ReportEvent.TriggerPrefix.LevelUp.Value);
        if (wasDrawn)
            EventBusRaiser.RewardAreaUIUpdate();

        // The flag is set before task generation is triggered, and the board is saved last so that
        // the save covers the whole level-up.
        if (BoardEntity.BoardTask is { DynamicTaskEnabled: true } tasks)
            tasks.PendingLevelUpTaskGeneration = true;
        MasterController.Instance.MasterFeatureHandler?.BoardTaskHandler?.TriggerLevelUpTaskGeneration();
        EventBusRaiser.SaveBoard();
    }
}
