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
        ServiceLocator.Instance.Find<LevelUpController>()?.OnLevelIncreased(e);
        PendingLevelUpChest = new(e.LevelUpReward!, e.NewLevelRow, IsFromEventBoard: e.EventEntity != null);
        AddLevelUpRewardToWallet(e.LevelUpReward!, e.EventEntity);
        EventRaiser.RequestPlayerDataSave();
    }

    private void AddLevelUpRewardToWallet(LevelUpReward reward, BoardWeekEntity? eventEntity)
    {
        var reason = eventEntity == null ? $"level_up_{PlayerSave.User.Level}" : $"event_level_up_{eventEntity.Step}";
        var energyReason = eventEntity == null ? reason : $"{reason}_{_lastEventBoardData?.EventData?.EventTag}";
        Wallet.Add(CollectableType.Coin, reward.MaxCoinCount, reason);
        // After an event's last level, its own energy can't be used any more.
        var isBoardWeekCompleted = eventEntity is { IsAllLevelsCompleted: true };
        var eventThatGetsEnergy = isBoardWeekCompleted ? null : eventEntity;
        Wallet.Add(CollectableType.Energy, reward.MaxEnergyCount, energyReason, eventThatGetsEnergy);
        Wallet.Add(CollectableType.Gem, reward.MaxGemCount, reason);
    }

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e)
    {
        if (BoardController is { IsEventBoard: true, EventEntity: { } eventEntity })
            EventBus<AnalyticsEvents.BoardWeekLevelCompleted>.Raise(new(eventEntity));
        else if (_levelAnalyticsEntity != null)
        {
            CurrencyCounters.ShowSavedXP();
            _levelAnalyticsEntity.ReportCompletedLevelAndReset();
        }
        StartSaveUpload(PlayerSave);
        FeatureManager.NotifyOfLevelUp();
    }

    public void OnEvent(PlayerDataEvents.EnergyConsume e)
    {
        if (BoardController is { IsEventBoard: false })
            _levelAnalyticsEntity?.IncreaseTotalEnergySpent(e.Amount);
    }

    public void OnEvent(AnalyticsEvents.SplashScreenOpened e)
    {
        if (_playerSave == null)
            return;
        _levelAnalyticsEntity = JsonUtils.LoadSave<LevelAnalyticsEntity>(LevelAnalyticsSaveKey);
        _levelAnalyticsEntity?.IncreaseSessionCount();
        _levelAnalyticsEntity ??= LevelAnalyticsEntity.Create();
    }
}
