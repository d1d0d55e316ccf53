namespace RibbonRoom;

/// <summary>How a turn of an event ended.</summary>
public enum FeatureEndType
{
    None,
    TimeOut,
    MaxReached,
}

/// <summary>
/// A feature that comes back every few weeks: the player gathers points and claims steps until all are claimed or time runs out.
/// An event derives from <see cref="RecurringEventHandler{T}"/>, says how points are gathered, and overrides what it does its own way.
/// </summary>
public abstract partial class RecurringEventHandlerBase : FeatureHandlerBase, IRecurringEventHandler, ITutorialHandler, IFeatureIconHandler
{
    protected readonly BoardEntity boardEntity;

    private RecurringEventEntity? _recurringEventEntity;
    private RecurringEventContentBase? _content;

    protected RecurringEventHandlerBase(BoardEntity boardEntity, RecurringEventConfigItem config) =>
        (this.boardEntity, Config, ID) = (boardEntity, config, config.ID);

    public RecurringEventEntity RecurringEventEntity => _recurringEventEntity!;

    public EventState EventState { get; set; }

    /// <summary>The event's numbers, and its next turn.</summary>
    public RecurringEventConfigItem Config { get; }

    public RecurringEventContentBase Content => _content ?? throw new InvalidOperationException($"The content of event {ID} is not loaded");

    /// <summary>The step that the player is working towards; the last one once all are claimed.</summary>
    public RecurringRewardData? CurrentRewardData => _recurringEventEntity == null ? null : GetReward(Step);

    /// <summary>A show of the event is running, which a time-out must not cut short.</summary>
    public bool IsAnimationPlaying { get; private set; }

    public int Progress => RecurringEventEntity.Progress;
    public int Step => RecurringEventEntity.Step;

    /// <summary>The steps as they were when her turn began.</summary>
    public List<RecurringRewardData> Rewards =>
        _recurringEventEntity is { SavedActiveRewards: { Count: > 0 } steps } ? steps : Config.Rewards;

    public bool IsStarted => _recurringEventEntity is { IsStarted: true };
    public override bool IsActive => EventState == EventState.Active;

    public long MsUntilTeaser => Config.TeaserStartTime - DateUtils.GetCurrentMilliseconds();
    public long MsUntilStart => Config.StartTime - DateUtils.GetCurrentMilliseconds();
    public long MsUntilEnd => Config.EndTime - DateUtils.GetCurrentMilliseconds();

    /// <summary>What the event's icons count down.</summary>
    public long CountdownMs =>
        EventState switch
        {
            // Once it is over, the configuration speaks of the next turn.
            EventState.StartTime or EventState.Active => MsUntilEnd,
            EventState.Teaser => MsUntilStart,
            EventState.EligibleOnlyTeaser => IsStartTimePassed() ? MsUntilEnd : MsUntilStart,
            _ => 0,
        };

    private UserEntity User => boardEntity.User;

    /// <summary>The event's icon above the board, where it has one.</summary>
    public RecurringEventIcon? TaskStripIcon => CurrentGame.ShownBoard?.TaskStripController?.FindFeatureIcon(ID) as RecurringEventIcon;

    /// <summary>A step past the end is the last one.</summary>
    public RecurringRewardData? GetReward(int step) =>
        Rewards is { Count: > 0 } rewards ? rewards[Math.Min(step, rewards.Count) - 1] : null;

    /// <summary>Whether its content is here, also between its turns.</summary>
    public bool HasContent() => _content != null || TryLoadContent();

    public bool IsStartTimePassed() => MsUntilStart < 0;

    public bool HasTimeRunOut() => MsUntilEnd < 0;

    public void SetAnimationPlaying(bool isPlaying) => IsAnimationPlaying = isPlaying;

    /// <summary>A text of the event, or else the common one. "{0}" is the number of its steps.</summary>
    public string GetText(string key) => Localizer.Instance.GetLocalizedStringFromTable(GetTextTableName(), key, Rewards.Count);

    public string GetTextTableName() =>
        Content.LocalizationTableName is { Length: > 0 } table ? table : Localizer.GetRecurringEventTable(ID);

    public string? GetIconViewName(FeatureIconPosition position) =>
        position switch
        {
            FeatureIconPosition.TaskStrip
                when IsStarted && EventState >= EventState.StartTime && !RecurringEventEntity.IsFinishedCompletely =>
                Content.BoardIconPrefab,
            FeatureIconPosition.HomeLeft when ShouldShowHomeIcon() => Content.HomeIconPrefab,
            _ => null,
        };

    // What the event adds to the common course of things.

    /// <summary>What it is made of, in the look of that name; none while it is not here.</summary>
    protected abstract RecurringEventContentBase? ReadContent(string label);

    /// <summary>The content is there and the event may begin.</summary>
    protected virtual void OnInitialized() { }

    /// <summary>The player has just started the turn.</summary>
    protected virtual void OnEventStarted() { }

    /// <summary>Every frame on the main board, while the event runs.</summary>
    protected virtual void UpdateWhileActive() { }

    /// <summary>The turn has ended, one way or the other.</summary>
    protected virtual void OnEventFinished(FeatureEndType featureEndType) { }

    /// <summary>A task that carries event points was completed on the main board.</summary>
    public virtual void OnBoardTaskDoneClicked(BoardTaskItem boardTaskItem) { }

    /// <summary>Shows what a claimed step has paid. When it has landed, the event's icon comes back.</summary>
    protected virtual void ShowClaimedStepRewards(RecurringRewardData step, GrantedRewards payment) =>
        payment.ShowThenFly(new(), onAllLanded: OnRewardsLanded);

    protected void OnRewardsLanded()
    {
        TaskStripIcon?.ShowNextStep().FireAndForget();
    }

    private bool TryLoadContent()
    {
        _content = ReadContent(GetConfiguredContentLabel());
        return _content != null;
    }
}

/// <typeparam name="T">What the event is made of.</typeparam>
public abstract class RecurringEventHandler<T>(BoardEntity boardEntity, RecurringEventConfigItem config)
    : RecurringEventHandlerBase(boardEntity, config)
    where T : RecurringEventContentBase
{
    public new T Content => (T)base.Content;

    protected override RecurringEventContentBase? ReadContent(string label) => RecurringEventContentReader.LoadContent<T>(ID, label);
}
