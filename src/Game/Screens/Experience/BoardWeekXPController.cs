/*
 * Takes a board week's level-up from the completed level to the claimed chest. A completed level
 * either finishes the whole week or is stored on the event entity and saved; in both cases the
 * popup follows after a delay. Closing the popup then leaves the board if the week is done, or
 * claims the chest and raises LevelUpClosed. IsLevelingUp, set at completion, silences XP changes
 * in the meantime.
 */
namespace RibbonRoom;

/// <summary>Handles the level-ups of a board week, and completes the event after its last level.</summary>
public class BoardWeekXPController(CancellationToken life) : BaseXPController(life)
{
    private const float LevelUpPopupDelaySeconds = 2.2f;

    private BoardWeekEntity _boardWeekEntity = null!;

    public override void Initialize(LevelTableRow levelItem, BoardData boardData, BoardWeekEntity? eventEntity)
    {
        base.Initialize(levelItem, boardData, eventEntity);
        // The entity must not be null here, since the other methods use it unchecked.
        _boardWeekEntity = eventEntity!;
    }

    public override void OnLevelCompleted(PlayerDataEvents.LevelIncreased e)
    {
        IsLevelingUp = true;
        bool wasLastLevel = TryCompleteLastLevel();
        // The last level's chest is claimed on the spot, so nothing is left pending for it.
        if (!wasLastLevel)
            SavePendingLevelUp(e);
        OpenLevelUpPopupAfterDelay(e).FireAndForget();
    }

    public override void OnLevelXPChanged(PlayerDataEvents.LevelXpChanged e)
    {
        if (IsLevelingUp || CurrentGame.ShownBoard == null)
            return;
        LogManager.Log($"XPUpdated: {_boardWeekEntity.Progress}/{e.Level.TotalXP}");
        if (e.TaskItemReward != null)
            ShowWonItemsWithSound().FireAndForget();
    }

    public override void OnLevelUpPopupDismissed(ScreenEvents.LevelUpPopupClosed e)
    {
        if (IsLevelingUp)
            PendingNewLevel = e.Chest.NextLevelConfig;
        // The last chest was already claimed in TryCompleteLastLevel, so returning before the
        // claim below keeps it from being granted twice.
        if (_boardWeekEntity.IsAllLevelsCompleted)
        {
            SceneController.Instance?.ScreenNavigator.ExitEventBoard();
            return;
        }

        _boardWeekEntity.ClaimLevelChest(
            BoardData,
            e.Chest.ChestContents,
            $"{AnalyticsEvents.ReportReasonPrefix.LevelUp.Value}_{BoardData.Label}"
        );
        EventBus<TaskEvents.LevelUpClosed>.Raise(new(User, IsEventBoard: true));
    }

    private async Task OpenLevelUpPopupAfterDelay(PlayerDataEvents.LevelIncreased e)
    {
        await Async.Delay(LevelUpPopupDelaySeconds, DestroyToken);
        // Not awaited, so the popup opens without waiting for the rewards area.
        if (e.TaskItemReward != null)
            RefreshRewardsArea().FireAndForget();
        // A missing reward becomes an empty one, so the popup still opens and can be dismissed.
        SceneController.Instance?.ScreenNavigator.ShowLevelUp(new(e.LevelUpReward ?? new(), e.NewLevelData, IsFromEventBoard: true));
    }

    private bool TryCompleteLastLevel()
    {
        var levels = CurrentGame.Features?.BoardWeekHandler.ShownOrRunningWeekConfig?.Levels?.LevelItems;
        // With 10 levels, step 9 stops here and step 10 goes on to complete the week. Without a
        // week config no level counts as the last.
        if (levels is null || _boardWeekEntity.Step < levels.Count)
            return false;

        // Completion and claim both precede the save, so the stored data holds them together.
        _boardWeekEntity.CompleteAllLevels();
        _boardWeekEntity.ClaimLevelChest(board: null, levels[^1].LevelUpReward, AnalyticsEvents.ReportReasonPrefix.LevelUp.Value);
        EventBusRaiser.SavePlayerData();
        return true;
    }

    /// <summary>
    /// Puts the reward and the popup's details into the saved player data before the popup delay
    /// has passed, so that the level-up does not depend on the popup having been shown.
    /// </summary>
    private void SavePendingLevelUp(PlayerDataEvents.LevelIncreased e)
    {
        _boardWeekEntity.TempLevelUpGameplayReward = e.LevelUpReward;
        _boardWeekEntity.TempLevelUpGameplayPopupInfo = new()
        {
            TempLevelUpReward = e.LevelUpReward,
            ExtraXp = e.ExtraXp,
            RegularRewardsGained = e.RegularRewards,
            NewLevelData = e.NewLevelData,
            Set = true,
        };
        EventBusRaiser.SavePlayerData();
    }
}
