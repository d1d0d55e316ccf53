namespace RibbonRoom;

/// <summary>Raises the level of a board week, and finishes the event after its last one.</summary>
public class BoardWeekXPController(CancellationToken life) : BaseXPController(life)
{
    private const float PopupDelay = 2.2f;

    private EventEntity _event = null!;

    public override void Initialize(LevelItem levelItem, BoardData boardData, EventEntity? eventEntity)
    {
        base.Initialize(levelItem, boardData, eventEntity);
        _event = eventEntity!;
    }

    public override void ProcessLevelUpdateEntity(EntityUpdateEvent.LevelUpdateEntity e)
    {
        IsLevelUp = true;
        if (!TryCompleteEvent())
            StoreLevelUp(e);
        OpenPopupSoon(e).Forget();
    }

    public override void ProcessXPUpdate(EntityUpdateEvent.LevelXPUpdate e)
    {
        if (IsLevelUp || CurrentGame.ShownBoard == null)
            return;
        LogManager.Log($"XPUpdated: {_event.Progress}/{e.Level.TotalXP}");
        if (e.TaskItemReward != null)
            PlayItemTaskRewardAnimation().Forget();
    }

    public override void DismissLevelUpPopup(CanvasEvent.DismissLevelUpPopup e)
    {
        if (IsLevelUp)
            NewLevelData = e.Chest.NextLevel;
        if (_event.IsAllLevelsCompleted)
        {
            SceneController.Instance?.ScreenNavigator.LeaveEventBoard();
            return;
        }

        _event.ClaimChest(BoardData, e.Chest.Reward, $"{ReportEvent.TriggerPrefix.LevelUp.Value}_{BoardData.Label}");
        EventBus<TaskEvent.LevelUpDismissed>.Raise(new(User, IsEvent: true));
    }

    private async Task OpenPopupSoon(EntityUpdateEvent.LevelUpdateEntity e)
    {
        await Async.Delay(PopupDelay, Life);
        if (e.TaskItemReward != null)
            UpdateRewardArea().Forget();
        SceneController.Instance?.ScreenNavigator.ShowLevelUp(new(e.LevelUpReward ?? new(), e.NewLevelData, IsEvent: true));
    }

    private bool TryCompleteEvent()
    {
        if (CurrentGame.Features?.BoardWeekHandler.Current is not { Levels.LevelItems: { } levels } || _event.Step < levels.Count)
            return false;

        _event.AllLevelsFinished();
        _event.ClaimChest(board: null, levels[^1].LevelUpReward, ReportEvent.TriggerPrefix.LevelUp.Value);
        EventBusRaiser.SaveBoard();
        return true;
    }

    private void StoreLevelUp(EntityUpdateEvent.LevelUpdateEntity e)
    {
        _event.TempLevelUpGameplayReward = e.LevelUpReward;
        _event.TempLevelUpGameplayPopupInfo = new()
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
