/*
 * Keeps the analytics of the player's current level, which are loaded or created when the splash
 * screen opens, and adds play time and spent energy to them. A finished level-up reports them and
 * starts a save upload.
 */
namespace RibbonRoom;

/// <summary>Reports completed levels, and notifies features of the next one.</summary>
public sealed class PlayerLevelTracker(CurrencyCounters currencyCounters, CloudSaves cloudSaves, FeatureManager featureManager)
    : IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<PlayerDataEvents.CurrencyChanged>,
        IEventReceiver<AnalyticsEvents.SplashScreenOpened>
{
    private LevelAnalyticsEntity? _levelAnalyticsEntity;

    public void AddPlayTime(float seconds) => _levelAnalyticsEntity?.AddPlayTime(seconds);

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e)
    {
        // While an event run is shown, its own report is raised and the analytics of the player's
        // level stay untouched.
        if (CurrentGame.ShownEventRun is { } eventEntity)
            EventBus<AnalyticsEvents.BoardWeekLevelCompleted>.Raise(new(eventEntity));
        else if (_levelAnalyticsEntity != null)
        {
            // Each step logs its own errors, so a failed one doesn't keep the upload or the
            // features' notice from following.
            Log.RunAndLogErrors(currencyCounters.ShowSavedXP);
            Log.RunAndLogErrors(_levelAnalyticsEntity.ReportCompletedLevelAndReset);
        }
        Log.RunAndLogErrors(() => cloudSaves.StartSaveUpload(CurrentGame.Player!));
        if (!e.IsOnEventBoard)
            featureManager.NotifyOfLevelUp();
    }

    public void OnEvent(PlayerDataEvents.CurrencyChanged e)
    {
        // Energy spent on an event board, or while no board is shown, isn't counted for the level.
        if (e.SpentEnergy > 0 && CurrentGame.ShownBoard is { IsEventBoard: false })
            _levelAnalyticsEntity?.IncreaseTotalEnergySpent(e.SpentEnergy);
    }

    public void OnEvent(AnalyticsEvents.SplashScreenOpened e)
    {
        _levelAnalyticsEntity = StoredSaves.LoadSave<LevelAnalyticsEntity>(SaveKeys.LevelAnalytics);
        // Only loaded analytics gain a session here; new ones are created afterwards.
        _levelAnalyticsEntity?.IncreaseSessionCount();
        _levelAnalyticsEntity ??= LevelAnalyticsEntity.Create();
    }
}
