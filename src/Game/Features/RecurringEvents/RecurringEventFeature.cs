namespace RibbonRoom;

/// <param name="eventID">The event's id from <see cref="FeatureIDs"/>.</param>
public abstract class RecurringEventFeature(int eventID) : GameFeature
{
    public int EventID => eventID;

    /// <summary>The common part of the event's configuration.</summary>
    public abstract RecurringEventMainConfig? MainConfig { get; }

    public override IEnumerable<BoardItemSetData> ReadBuiltInItemSets() => RecurringEventContentReader.ReadItemSetsOfEvent(EventID).Values;
}

/// <typeparam name="T">
/// The type of the event's remote configuration: either the common one, or one that contains it as <c>MainConfig</c>.
/// </typeparam>
/// <param name="eventID">The event's id from <see cref="FeatureIDs"/>.</param>
/// <param name="configuration">The key of the remote configuration.</param>
public abstract class RecurringEventFeature<T>(int eventID, string configuration) : RecurringEventFeature(eventID)
    where T : class, new()
{
    private readonly RemoteFeature<T> _remoteConfig = new(configuration);

    public override IEnumerable<RemoteFeature> RemoteConfigs => [_remoteConfig];

    protected T RemoteConfig => _remoteConfig.Value;

    /// <summary>The event's own configuration, or else its entry in the list of all events.</summary>
    public override RecurringEventMainConfig? MainConfig =>
        FindMainConfig(RemoteConfig) is { ID: > 0 } own
            ? own
            : RemoteFeatures.RecurringEvents.Value.RecurringEvents.Find(item => item.ID == EventID);

    public override bool IsWaitingForConfig
    {
        get
        {
            if (MainConfig is not { } config)
                return true;
            if (config.Disable)
                return false;
            return IsEventScheduleMissing(config) || FindConfigErrors(config).Any();
        }
    }

    public override void StartHandlers(FeatureManager features, PlayerSave player)
    {
        if (MainConfig is not { } config)
            return;
        if (config.Disable)
        {
            // If an event is switched off while the player takes part, its end time is set to the past. The handler is still started to
            // show the end popup.
            var mayEndPopupBeDue = features.RecurringEventSchedule.GetEventRun(config).EndMs < DateUtils.GetCurrentUnixMilliseconds();
            if (mayEndPopupBeDue)
                features.StartHandler(CreateEventHandler(player, config));
            return;
        }

        var configError = FindConfigErrors(config).FirstOrDefault();
        if (configError != null)
            LogManager.LogWarningAlways($"The feature {_remoteConfig.Key} is not played: {configError}");
        else
            features.StartHandler(CreateEventHandler(player, config));
    }

    protected virtual IEnumerable<string> FindConfigErrors(RecurringEventMainConfig config) => [];

    protected abstract RecurringEventHandlerBase CreateEventHandler(PlayerSave player, RecurringEventMainConfig config);

    private static bool IsEventScheduleMissing(RecurringEventMainConfig config)
    {
        var endMs = CurrentGame.Features?.RecurringEventSchedule.GetEventRun(config).EndMs ?? config.EndTime;
        return endMs == 0 && RemoteFeatures.FeatureCalendar.Value.WeeklyRotation == null;
    }

    private static RecurringEventMainConfig? FindMainConfig(T config) =>
        config as RecurringEventMainConfig ?? (config as RecurringEventConfigBase)?.MainConfig;
}
