namespace RibbonRoom;

/// <summary>Handles level-ups for one kind of board.</summary>
public abstract class LevelUpHandlerBase(CancellationToken destroyToken)
{
    protected CancellationToken DestroyToken => destroyToken;
    protected BoardData BoardData { get; private set; } = null!;
    protected static PlayerSave PlayerSave => CurrentGame.Player!;
    protected static UserEntity User => PlayerSave.User;

    /// <summary>
    /// The level that the player has just reached. It is set from the moment when the level-up popup closes until the experience bar shows
    /// that level.
    /// </summary>
    protected LevelTableRow? NewLevelNotYetShown { get; set; }

    protected bool IsLevelingUp { get; set; }

    public virtual void Initialize(LevelTableRow levelRow, BoardData boardData, BoardWeekEntity? boardWeekEntity) => BoardData = boardData;

    public abstract void OnLevelIncreased(PlayerDataEvents.PlayerOrEventLevelIncreased e);

    public abstract void OnLevelXPChanged(PlayerDataEvents.XpAddedWithinLevel e);

    public abstract void OnLevelUpPopupClosed(LevelUpChest chest);

    public virtual void ShowNewLevel()
    {
        if (NewLevelNotYetShown == null)
            return;
        NewLevelNotYetShown = null;
        IsLevelingUp = false;
    }

    protected static void GrantLevelUpItems(LevelUpReward? reward, int completedLevel)
    {
        var trigger = $"{AnalyticsEvents.AnalyticsReasonPrefix.LevelUp.Text}_{completedLevel}";
        foreach (var item in reward?.Rewards ?? [])
            User.AddWonItem(item.ItemSet, item.ItemLevel, trigger, Math.Max(1, item.Amount));
    }

    protected async Task RefreshRewardsAreaWithSound()
    {
        await RefreshRewardsArea();
        SoundEffects.Play(SoundController.Sounds.RewardControllerArrival);
    }

    /// <summary>Raises the events for the start and end of a reward animation, so that the area with the won items is updated.</summary>
    protected async Task RefreshRewardsArea()
    {
        EventRaiser.RaiseRewardAnimationStartedOrEnded(isPlaying: true);
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitForNextFrame(DestroyToken);
        EventRaiser.RaiseRewardAnimationStartedOrEnded(isPlaying: false);
    }
}
