namespace RibbonRoom;

/// <summary>One recurring event as a feature.</summary>
/// <param name="eventID">The event's number among <see cref="FeatureIDs"/>.</param>
public abstract class RecurringEventFeature(int eventID) : GameFeature
{
    public int EventID => eventID;

    /// <summary>What the event has in common with all others; the calendar writes its next turn into it.</summary>
    public abstract RecurringEventConfigItem? MainConfig { get; }

    public override IEnumerable<BoardItemSetData> ReadItemSets() => RecurringEventContentReader.ReadItemSets(EventID).Values;

    /// <summary>The calendar has named the event's next turn, and which of its chapters that tells.</summary>
    public virtual void OnChapterPlanned(int chapter) { }
}

/// <typeparam name="T">The event's remote record: the common one, or one that has it as its <c>MainConfig</c>.</typeparam>
/// <param name="eventID">The event's number among <see cref="FeatureIDs"/>.</param>
/// <param name="configuration">The name of its remote record.</param>
public abstract class RecurringEventFeature<T>(int eventID, string configuration) : RecurringEventFeature(eventID)
    where T : class, new()
{
    private readonly RemoteFeature<T> _remoteConfig = new(configuration) { PrecedingFeature = RemoteFeatures.EventBoards };

    public override IEnumerable<RemoteFeature> RemoteConfigs => [_remoteConfig];

    /// <summary>The event's own record, or else its entry in the list that all events share.</summary>
    public override RecurringEventConfigItem? MainConfig =>
        FindMainConfig(_remoteConfig.Value) is { ID: > 0 } own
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
            return IsMissingCalendar(config) || FindConfigErrors(_remoteConfig.Value, config).Any();
        }
    }

    public override void StartHandlers(MasterFeatureHandler features, BoardEntity player)
    {
        if (MainConfig is not { } config)
            return;
        // Who is in the middle of it when it is switched off has the present as her end: she hears the goodbye.
        if (config.Disable && config.EndTime >= DateUtils.GetCurrentMilliseconds())
            return;
        var configError = config.Disable ? null : FindConfigErrors(_remoteConfig.Value, config).FirstOrDefault();
        if (configError != null)
            LogManager.LogWarningAlways($"The feature {_remoteConfig.Key} is not played: {configError}");
        else
            features.StartHandler(CreateHandler(player, _remoteConfig.Value, config));
    }

    /// <summary>Why the event stays away, by the record that was delivered.</summary>
    protected virtual IEnumerable<string> FindConfigErrors(T remote, RecurringEventConfigItem mainConfig) => [];

    protected abstract RecurringEventHandlerBase CreateHandler(BoardEntity boardEntity, T remote, RecurringEventConfigItem mainConfig);

    /// <summary>The record in force.</summary>
    protected T RemoteConfig => _remoteConfig.Value;

    private static bool IsMissingCalendar(RecurringEventConfigItem config) =>
        config.EndTime == 0 && RemoteFeatures.FeatureCalendar.Value.WeeklyRotation == null;

    private static RecurringEventConfigItem? FindMainConfig(T config) =>
        config as RecurringEventConfigItem ?? (config as RecurringEventWithExtras)?.MainConfig;
}
