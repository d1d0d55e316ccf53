namespace RibbonRoom;

public enum EventEndReason
{
    None,
    TimeOut,
    MaxReached,
}

/// <summary>
/// An event that returns every few weeks. The player earns points and claims steps until all are claimed or time runs out. Events derive
/// from <see cref="RecurringEventHandler{T}"/>.
/// </summary>
public abstract partial class RecurringEventHandlerBase
    : FeatureHandlerBase,
        IRecurringEventHandler,
        IFeatureWithTutorial,
        IFeatureWithIcons,
        IEventWithOffers,
        IPlayerActionHandler
{
    protected readonly PlayerSave playerSave;

    private readonly RecurringEventContentPack _contentPack;
    private RecurringEventEntity? _savedEvent;
    private EventStepProgress? _progress;
    private RecurringEventContentBase? _content;

    protected RecurringEventHandlerBase(PlayerSave playerSave, RecurringEventMainConfig config) =>
        (this.playerSave, Config, ID, _contentPack) = (playerSave, config, config.ID, new(config.ID));

    public RecurringEventEntity SavedEvent => _savedEvent!;

    public RecurringEventState EventState { get; set; }

    public RecurringEventMainConfig Config { get; }

    /// <summary>The times and the content of the current or next run.</summary>
    public ScheduledRecurringEvent ScheduledRun => GetFeatureManager().RecurringEventSchedule.GetEventRun(Config);

    public RecurringEventContentBase Content => _content ?? throw new InvalidOperationException($"The content of event {ID} is not loaded");

    /// <summary>The steps of the event run, and how far the player has come.</summary>
    public EventStepProgress Progress => _progress ?? throw new InvalidOperationException($"The event {ID} has no saved event run");

    /// <summary>True while an animation of the event plays. The popup then stays open when time runs out.</summary>
    public bool IsPopupAnimationPlaying { get; private set; }

    public bool HasEventStarted => _savedEvent is { IsStarted: true };
    public override bool IsActive => EventState == RecurringEventState.Active;

    private UserEntity User => playerSave.User;

    public RecurringEventTaskStripIcon? TaskStripIcon =>
        CurrentGame.ShownBoard?.ScreenParts.TaskStripController?.Icons.FindFeatureIcon(ID) as RecurringEventTaskStripIcon;

    public void SetPopupAnimationPlaying(bool isPlaying) => IsPopupAnimationPlaying = isPlaying;

    /// <summary>
    /// Returns the event's own text for a key, or else the text that all events share. "{0}" is replaced by the number of steps.
    /// </summary>
    public string GetEventText(string key) => Localizer.Instance.GetLocalizedStringFromTable(GetTextTableName(), key, Progress.Steps.Count);

    public string GetTextTableName() =>
        Content.LocalizationTableName is { Length: > 0 } table ? table : Localizer.GetRecurringEventTextTableName(ID);

    public string? GetIconViewName(FeatureIconPosition position) =>
        position switch
        {
            FeatureIconPosition.TaskStrip
                when HasEventStarted && EventState >= RecurringEventState.StartTime && !SavedEvent.IsFinishedCompletely =>
                Content.BoardIconPrefab,
            FeatureIconPosition.HomeLeft when ShouldShowHomeIcon() => Content.HomeIconPrefab,
            _ => null,
        };

    /// <summary>Reads the event's content, or returns null if the content pack is not downloaded.</summary>
    protected abstract RecurringEventContentBase? ReadEventContent(string contentLabel);

    /// <summary>Called when the content is loaded and the event may begin.</summary>
    protected virtual void OnInitialized() { }

    /// <summary>Called when the player has started the event.</summary>
    protected virtual void OnEventStarted() { }

    /// <summary>Called in every frame on the main board, while the event is active.</summary>
    protected virtual void UpdateEveryFrameWhileActive() { }

    protected virtual void OnEventFinished(EventEndReason endReason) { }

    public void OnTaskCompleted(CompletedTask completed)
    {
        if (!completed.CanGrantFeaturePoints || !CanEarnPointsFromTasks)
            return;
        if (completed.Task.FeatureExtraTaskInfo?.TryGetPointsOfFeature(ID, out var points) == true)
            OnTaskWithPointsCompleted(completed.Task, points);
    }

    public virtual void OnCoinsCollected(int amount, string reason) { }

    /// <summary>Called when the player has completed a task with points of this event.</summary>
    protected virtual void OnTaskWithPointsCompleted(CustomerTask task, int points) { }
}
