/*
 * Runs what boards have in common at a level-up, while subclasses decide what happens at
 * initialisation, when the level rises and when the popup closes. XP gained inside a level is
 * logged here, and if it came with an item reward, the rewards area is refreshed and then a sound
 * plays. The player is read from CurrentGame at each access, so CurrentGame.Player must be set
 * before a handler uses it.
 */
namespace RibbonRoom;

/// <summary>Handles level-ups for one kind of board.</summary>
public abstract class LevelUpHandlerBase(CancellationToken destroyToken)
{
    protected CancellationToken DestroyToken => destroyToken;
    protected static PlayerSave PlayerSave => CurrentGame.Player!;
    protected static UserEntity User => PlayerSave.User;

    public abstract void Initialize(LevelTableRow levelRow, BoardData boardData, BoardWeekEntity? boardWeekEntity);

    public abstract void OnLevelIncreased(PlayerDataEvents.PlayerOrEventLevelIncreased e);

    public abstract void OnLevelUpPopupClosed(LevelUpChest chest);

    public void OnXPAddedWithinLevel(PlayerDataEvents.XpAddedWithinLevel e)
    {
        if (CurrentGame.ShownBoard is not { } board)
            return;
        LogManager.Log($"XPUpdated: {board.SavedBoard.PointsInLevel}/{e.CurrentLevelRow.TotalXP}");
        if (e.ItemRewardOfCompletedTask != null)
            RefreshRewardsAreaWithSound().FireAndForget();
    }

    private async Task RefreshRewardsAreaWithSound()
    {
        await RefreshRewardsArea();
        SoundEffects.Play(SoundController.Sounds.RewardControllerArrival);
    }

    /// <summary>Raises the events for the start and end of a reward animation, so that the area with the won items is updated.</summary>
    protected async Task RefreshRewardsArea()
    {
        EventRaiser.RaiseRewardAnimationStartedOrEnded(isPlaying: true);
        // The two frames keep the start and end events apart; without them both would be raised in
        // the same frame.
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitForNextFrame(DestroyToken);
        EventRaiser.RaiseRewardAnimationStartedOrEnded(isPlaying: false);
    }
}
