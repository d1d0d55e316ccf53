namespace RibbonRoom;

/// <summary>One recurring event as a feature.</summary>
/// <param name="eventID">The event's number among <see cref="FeatureIDs"/>.</param>
public abstract class RecurringEventFeature(int eventID) : GameFeature
{
    public int EventID => eventID;

    /// <summary>What the event has in common with all others; the calendar writes its next turn into it.</summary>
    public abstract RecurringEventConfigItem? MainConfig { get; }

    public override IEnumerable<BoardItemSetData> ReadItemSets() => RecurringEventContent.ReadItemSets(EventID).Values;

    /// <summary>The calendar has named the event's next turn, and which of its chapters that tells.</summary>
    public virtual void SetChapter(int chapter) { }
}

/// <typeparam name="T">The event's remote record: the common one, or one that has it as its <c>MainConfig</c>.</typeparam>
/// <param name="eventID">The event's number among <see cref="FeatureIDs"/>.</param>
/// <param name="configuration">The name of its remote record.</param>
public abstract class RecurringEventFeature<T>(int eventID, string configuration) : RecurringEventFeature(eventID)
    where T : class, new()
{
    private readonly RemoteFeature<T> _own = new(configuration) { After = RemoteFeatures.EventBoards };

    public override IEnumerable<RemoteFeature> Configuration => [_own];

    /// <summary>The event's own record, or else its entry in the list that all events share.</summary>
    public override RecurringEventConfigItem? MainConfig =>
        MainOf(_own.Value) is { ID: > 0 } own ? own : RemoteFeatures.RecurringEvents.Value.RecurringEvents.Find(item => item.ID == EventID);

    public override bool IsAwaited =>
        MainConfig is not { } config || (!config.Disable && (IsWithoutCalendar(config) || FindGaps(_own.Value, config).Any()));

    public override void Start(MasterFeatureHandler features, BoardEntity player)
    {
        // Who is in the middle of it when it is switched off has the present as her end: she hears the goodbye.
        if (MainConfig is not { } config || (config.Disable && config.EndTime >= DateUtils.CurrentMillisecond()))
            return;
        if (!config.Disable && FindGaps(_own.Value, config).FirstOrDefault() is { } gap)
            LogManager.LogWarningToAll($"The feature {_own.Key} is not played: {gap}");
        else
            features.StartHandler(Create(player, _own.Value, config));
    }

    /// <summary>Why the event stays away, by the record that was delivered.</summary>
    protected virtual IEnumerable<string> FindGaps(T remote, RecurringEventConfigItem mainConfig) => [];

    protected abstract RecurringEventHandlerBase Create(BoardEntity player, T remote, RecurringEventConfigItem mainConfig);

    /// <summary>The record in force.</summary>
    protected T Remote => _own.Value;

    private static bool IsWithoutCalendar(RecurringEventConfigItem config) =>
        config.EndTime == 0 && RemoteFeatures.FeatureCalendar.Value.WeeklyRotation == null;

    private static RecurringEventConfigItem? MainOf(T record) =>
        record as RecurringEventConfigItem ?? (record as RecurringEventWithExtras)?.MainConfig;
}
