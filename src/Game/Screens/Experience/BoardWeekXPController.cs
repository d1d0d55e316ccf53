namespace RibbonRoom;

/// <summary>Handles the level-ups of a board week, and completes the event after its last level.</summary>
public class BoardWeekXPController(CancellationToken life) : BaseXPController(life)
{
    private const float LevelUpPopupDelaySeconds = 2.2f;

    private EventEntity _eventEntity = null!;

    public override void Initialize(LevelItem levelItem, BoardData boardData, EventEntity? eventEntity)
    {
        base.Initialize(levelItem, boardData, eventEntity);
        _eventEntity = eventEntity!;
    }

    public override void OnLevelCompleted(EntityUpdateEvents.LevelIncreased e)
    {
        IsLevelingUp = true;
        bool wasLastLevel = TryCompleteLastLevel();
        if (!wasLastLevel)
            SavePendingLevelUp(e);
        OpenLevelUpPopupAfterDelay(e).FireAndForget();
    }

    public override void OnXPUpdated(EntityUpdateEvents.LevelXpChanged e)
    {
        if (IsLevelingUp || CurrentGame.ShownBoard == null)
            return;
        LogManager.Log($"XPUpdated: {_eventEntity.Progress}/{e.Level.TotalXP}");
        if (e.TaskItemReward != null)
            ShowWonItemsWithSound().FireAndForget();
    }

    public override void OnLevelUpPopupDismissed(CanvasEvents.LevelUpPopupClosed e)
    {
        if (IsLevelingUp)
            PendingNewLevel = e.Chest.NextLevel;
        if (_eventEntity.IsAllLevelsCompleted)
        {
            SceneController.Instance?.ScreenNavigator.ExitEventBoard();
            return;
        }

        _eventEntity.ClaimLevelChest(BoardData, e.Chest.Reward, $"{ReportEvents.ReasonPrefix.LevelUp.Value}_{BoardData.Label}");
        EventBus<TaskEvents.LevelUpClosed>.Raise(new(User, IsEventBoard: true));
    }

    private async Task OpenLevelUpPopupAfterDelay(EntityUpdateEvents.LevelIncreased e)
    {
        await Async.Delay(LevelUpPopupDelaySeconds, DestroyToken);
        if (e.TaskItemReward != null)
            RefreshRewardsArea().FireAndForget();
        SceneController.Instance?.ScreenNavigator.ShowLevelUp(new(e.LevelUpReward ?? new(), e.NewLevelData, IsFromEventBoard: true));
    }

    private bool TryCompleteLastLevel()
    {
        var levels = CurrentGame.Features?.BoardWeekHandler.ShownOrRunningWeek?.Levels?.LevelItems;
        if (levels is null || _eventEntity.Step < levels.Count)
            return false;

        _eventEntity.CompleteAllLevels();
        _eventEntity.ClaimLevelChest(board: null, levels[^1].LevelUpReward, ReportEvents.ReasonPrefix.LevelUp.Value);
        EventBusRaiser.SaveBoard();
        return true;
    }

    private void SavePendingLevelUp(EntityUpdateEvents.LevelIncreased e)
    {
        _eventEntity.TempLevelUpGameplayReward = e.LevelUpReward;
        _eventEntity.TempLevelUpGameplayPopupInfo = new()
        {
            TempLevelUpReward = e.LevelUpReward,
            ExtraXp = e.ExtraXp,
            RegularRewardsGained = e.RegularRewards,
            NewLevelData = e.NewLevelData,
            Set = true,
        };
        EventBusRaiser.SaveBoard();
    }
}
