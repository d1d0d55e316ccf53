/*
 * Handles a level-up in two stages. The level update credits the reward and requests a save at
 * once, and the later dismissal reports or advances the statistics, uploads the save and informs
 * the features. The statistics are loaded or begun when the splash opens, and they follow the main
 * board only.
 */
namespace RibbonRoom;

// Pays a level-up's currencies, and keeps the statistics of the level being played.
public sealed partial class MasterController
    : IEventReceiver<EntityUpdateEvent.LevelUpdateEntity>,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<EntityUpdateEvent.EnergyConsume>,
        IEventReceiver<ReportEvent.SplashOpened>
{
    /// <summary>
    /// Stays null until the splash opens with a save present, so its users check for null.
    /// </summary>
    private LevelAnalyticsEntity? _levelAnalyticsEntity;

    /// <summary>That of the last completed level, until what it holds flies.</summary>
    public LevelChest? WaitingChest { get; set; }

    public void OnEvent(EntityUpdateEvent.LevelUpdateEntity e)
    {
        ServiceLocator.Instance.Find<UserXPController>()?.ProcessLevelUpdateEntity(e);
        var (reward, eventRecord) = (e.LevelUpReward!, e.EventEntity);
        WaitingChest = new(reward, e.NewLevelData, IsEvent: eventRecord != null);

        // Main level 12 gives "level_up_12" for all three currencies. Event step 3 gives
        // "event_level_up_3" for coins and gems, while energy also gets the event's tag at the
        // end.
        var trigger = eventRecord == null ? $"level_up_{BoardEntity.User.Level}" : $"event_level_up_{eventRecord.Step}";
        var energyTrigger = eventRecord == null ? trigger : $"{trigger}_{_currentEventBoardData?.EventData?.EventTag}";
        Wallet.Gain(CollectableType.Coin, reward.MaxCoinCount, trigger);
        // An event's energy would be worth nothing after its last level.
        Wallet.Gain(
            CollectableType.Energy,
            reward.MaxEnergyCount,
            energyTrigger,
            eventRecord is { IsAllLevelsCompleted: true } ? null : eventRecord
        );
        Wallet.Gain(CollectableType.Gem, reward.MaxGemCount, trigger);
        EventBusRaiser.SaveBoard();
    }

    public void OnEvent(TaskEvent.LevelUpDismissed e)
    {
        // An event level raises its own report and leaves the main board's statistics as they are.
        if (BoardController is { IsEventBoard: true, EventEntity: { } eventRecord })
            EventBus<ReportEvent.EventBoardLevelComplete>.Raise(new(eventRecord));
        else if (_levelAnalyticsEntity != null)
        {
            TopCollectableController.ForgetXPInFlight();
            _levelAnalyticsEntity.ChangeLevel();
        }
        // Comes after ChangeLevel, and runs for main and event boards alike.
        SaveDataToCloud(BoardEntity);
        MasterFeatureHandler.ProcessLevelUp();
    }

    public void OnEvent(EntityUpdateEvent.EnergyConsume e)
    {
        if (BoardController is { IsEventBoard: false })
            _levelAnalyticsEntity?.IncreaseTotalEnergySpent(e.Amount);
    }

    public void OnEvent(ReportEvent.SplashOpened e)
    {
        if (_boardEntity == null)
            return;
        _levelAnalyticsEntity = JsonUtils.Load<LevelAnalyticsEntity>(LEVEL_ANALYTICS_LABEL);
        // Only statistics loaded from disk count a further session. If none were stored, Begin
        // supplies new ones without this increase.
        _levelAnalyticsEntity?.IncreaseSessionCount();
        _levelAnalyticsEntity ??= LevelAnalyticsEntity.Begin();
    }
}
