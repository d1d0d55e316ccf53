/*
 * Reacts to level-ups and keeps the analytics of the current level. A level increase stores its
 * chest in PendingLevelUpChest and requests a save, while the event for a finished level-up
 * reports the level, starts a cloud upload and notifies the features. Both the energy count and
 * the level report depend on _levelAnalyticsEntity, which stays null until SplashScreenOpened
 * arrives with a save present.
 */
namespace RibbonRoom;

public sealed partial class GameRoot
    : IEventReceiver<PlayerDataEvents.PlayerOrEventLevelIncreased>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<PlayerDataEvents.EnergyConsume>,
        IEventReceiver<AnalyticsEvents.SplashScreenOpened>
{
    private LevelAnalyticsEntity? _levelAnalyticsEntity;

    /// <summary>The chest of the last completed level. Null as soon as the rewards in the chest fly to their counters.</summary>
    public LevelUpChest? PendingLevelUpChest { get; set; }

    public void OnEvent(PlayerDataEvents.PlayerOrEventLevelIncreased e)
    {
        FollowUp.Run(() => ServiceLocator.Instance.Find<LevelUpController>()?.OnLevelIncreased(e));
        PendingLevelUpChest = new(e.LevelUpReward!, e.NewLevelRow, IsFromEventBoard: e.EventEntity != null);
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Shows the saved currencies after a change of the save was undone, and forgets the chest of an undone level-up.</summary>
    public void ShowRestoredCurrencies()
    {
        PendingLevelUpChest = null;
        CurrencyCounters.ShowSavedAmounts();
        EventRaiser.RequestRewardsAreaUpdate();
    }

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e)
    {
        // A level-up on an event board raises its own analytics event and leaves
        // _levelAnalyticsEntity untouched, so the counts for the main level continue. The other
        // branch also applies when there is no board controller.
        if (BoardController is { IsEventBoard: true, EventEntity: { } eventEntity })
            EventBus<AnalyticsEvents.BoardWeekLevelCompleted>.Raise(new(eventEntity));
        else if (_levelAnalyticsEntity != null)
        {
            FollowUp.Run(CurrencyCounters.ShowSavedXP);
            FollowUp.Run(_levelAnalyticsEntity.ReportCompletedLevelAndReset);
        }
        FollowUp.Run(() => CloudSaves.StartSaveUpload(PlayerSave));
        FeatureManager.NotifyOfLevelUp();
    }

    public void OnEvent(PlayerDataEvents.EnergyConsume e)
    {
        // The pattern fails for a null controller too, so energy spent on an event board or
        // without a board is not counted.
        if (BoardController is { IsEventBoard: false })
            _levelAnalyticsEntity?.IncreaseTotalEnergySpent(e.Amount);
    }

    public void OnEvent(AnalyticsEvents.SplashScreenOpened e)
    {
        if (SaveStore.PlayerSave == null)
            return;
        // A stored entity continues with one more session. A newly created one skips that
        // increase, because it is assigned afterwards.
        _levelAnalyticsEntity = JsonUtils.LoadSave<LevelAnalyticsEntity>(SaveKeys.LevelAnalytics);
        _levelAnalyticsEntity?.IncreaseSessionCount();
        _levelAnalyticsEntity ??= LevelAnalyticsEntity.Create();
    }
}
