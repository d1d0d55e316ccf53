/*
 * Delays the level-up popup of a board week, then settles the level when the popup closes. Closing
 * it claims the level's chest and announces the finished level-up, or leaves the event board after
 * the final level. Initialize must come first with a non-null week entity, which the closing step
 * reads.
 */
namespace RibbonRoom;

/// <summary>Shows the level-ups of a board week.</summary>
public class BoardWeekLevelUpHandler(CancellationToken destroyToken) : LevelUpHandlerBase(destroyToken)
{
    private const float LevelUpPopupDelaySeconds = 2.2f;

    private BoardData _boardData = null!;
    private BoardWeekEntity _boardWeekEntity = null!;

    public override void Initialize(LevelTableRow levelRow, BoardData boardData, BoardWeekEntity? boardWeekEntity)
    {
        _boardData = boardData;
        _boardWeekEntity = boardWeekEntity!;
    }

    public override void OnLevelIncreased(PlayerDataEvents.PlayerOrEventLevelIncreased e) => OpenLevelUpPopupAfterDelay(e).FireAndForget();

    public override void OnLevelUpPopupClosed(LevelUpChest chest)
    {
        var wasFinalLevel = _boardWeekEntity.IsAllLevelsCompleted;
        if (wasFinalLevel)
        {
            // The chest of the final level was already claimed when the level was completed.
            BoardSceneController.Instance?.ScreenNavigator.ExitEventBoard();
            return;
        }

        _boardWeekEntity.ClaimLevelChest(
            _boardData,
            chest.ChestContents,
            $"{AnalyticsEvents.AnalyticsReasonPrefix.LevelUp.Text}_{_boardData.Label}"
        );
        // Raised after the claim, so receivers find the chest already claimed.
        EventBus<CustomerTaskEvents.PlayerOrEventLevelUpFinished>.Raise(new(User, IsOnEventBoard: true));
    }

    private async Task OpenLevelUpPopupAfterDelay(PlayerDataEvents.PlayerOrEventLevelIncreased e)
    {
        await Async.Delay(LevelUpPopupDelaySeconds, DestroyToken);
        // Not awaited, so the popup doesn't wait for the rewards area.
        if (e.ItemRewardOfCompletedTask != null)
            RefreshRewardsArea().FireAndForget();
        // A level without a reward still gets its popup, with an empty reward.
        BoardSceneController.Instance?.ScreenNavigator.ShowLevelUp(new(e.LevelUpReward ?? new(), e.NewLevelRow, IsFromEventBoard: true));
    }
}
