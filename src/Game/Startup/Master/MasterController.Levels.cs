namespace VevazAzovaz.Startup;

// Pays a level-up's currencies, and keeps the statistics of the level being played.
public sealed partial class MasterController
    : IEventReceiver<EntityUpdateEvent.LevelUpdateEntity>,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<EntityUpdateEvent.EnergyConsume>,
        IEventReceiver<FirebaseEvent.SplashOpened>
{
    private LevelAnalyticsEntity? _levelAnalyticsEntity;

    /// <summary>The last level-up, whose rewards may still have to be shown.</summary>
    public CanvasEvent.DismissLevelUpPopup WaitingLevelUpDismissEvent { get; set; }

    public void ClearWaitingNewLevelData() => WaitingLevelUpDismissEvent = WaitingLevelUpDismissEvent with { NewLevelData = null };

    public void OnEvent(EntityUpdateEvent.LevelUpdateEntity e)
    {
        ServiceLocator.Instance.Find<UserXPController>()?.ProcessLevelUpdateEntity(e);
        var (reward, eventRecord) = (e.LevelUpReward!, e.EventEntity);
        WaitingLevelUpDismissEvent = new()
        {
            ExtraXp = e.ExtraXp,
            RegularRewardsGained = e.RegularRewards,
            NewLevelData = e.NewLevelData,
            LevelUpReward = reward,
            GemReward = reward.MaxGemCount,
            CoinReward = reward.MaxCoinCount,
            EnergyReward = reward.MaxEnergyCount,
            IsEvent = eventRecord != null,
        };

        var user = BoardEntity.User;
        var trigger = eventRecord == null ? $"level_up_{user.Level}" : $"event_level_up_{eventRecord.Step}";
        if (reward.MaxCoinCount > 0)
            user.ChangeCoin(reward.MaxCoinCount, false, false, trigger, "");
        if (reward.MaxEnergyCount > 0)
            PayLevelUpEnergy(reward.MaxEnergyCount, trigger, eventRecord);
        if (reward.MaxGemCount > 0)
        {
            user.ChangeGem(reward.MaxGemCount, false, false);
            EventBusRaiser.FirebaseGemGet(BoardEntity, reward.MaxGemCount, trigger);
        }
        EventBusRaiser.SaveBoard(eventRecord?.Index ?? 0);
    }

    public void OnEvent(TaskEvent.LevelUpDismissed e)
    {
        if (BoardController is { IsEventBoard: true, EventEntity: { } eventRecord })
            EventBus<FirebaseEvent.EventBoardLevelComplete>.Raise(new(eventRecord));
        else if (_levelAnalyticsEntity != null)
        {
            TopCollectableController.UpdateXP();
            _levelAnalyticsEntity.ChangeLevel();
        }
        EventBusRaiser.SaveDataToCloud(BoardEntity);
        MasterFeatureHandler.ProcessLevelUp();
    }

    public void OnEvent(EntityUpdateEvent.EnergyConsume e)
    {
        if (BoardController is { IsEventBoard: false })
            _levelAnalyticsEntity?.IncreaseTotalEnergySpent(e.Amount);
    }

    public void OnEvent(FirebaseEvent.SplashOpened e)
    {
        if (_boardEntity == null)
            return;
        _levelAnalyticsEntity = JsonUtils.Load<LevelAnalyticsEntity>(LEVEL_ANALYTICS_LABEL);
        _levelAnalyticsEntity?.IncreaseSessionCount();
        _levelAnalyticsEntity ??= new LevelAnalyticsEntity(true);
    }

    private void PayLevelUpEnergy(int amount, string trigger, EventEntity? eventRecord)
    {
        if (eventRecord == null)
            BoardEntity.User.ChangeEnergy(amount, false, false);
        else
        {
            eventRecord.ChangeEnergy(amount, false, false);
            trigger += "_" + _currentEventBoardData?.EventData?.EventTag;
        }
        EventBus<FirebaseEvent.EnergyGet>.Raise(new(BoardEntity, amount, trigger, eventRecord));
    }
}
