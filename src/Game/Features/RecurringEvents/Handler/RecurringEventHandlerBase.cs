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
public abstract partial class RecurringEventHandlerBase(BoardEntity boardEntity)
    : FeatureHandlerBase,
        IRecurringEventHandler,
        ITutorialHandler,
        IFeatureIconHandler
{
    protected readonly BoardEntity boardEntity = boardEntity;

    private RecurringEventEntity? _recurringEventEntity;

    public RecurringEventEntity RecurringEventEntity => _recurringEventEntity!;

    public EventState EventState { get; set; }

    public RecurringEventData ModelData => GetBaseConfig().ModelData;

    public RecurringEventContentBase Content => GetBaseConfig().GetBaseContent()!;

    /// <summary>The step that the player is working towards; the last one once all are claimed.</summary>
    public RecurringRewardData? CurrentRewardData { get; private set; }

    /// <summary>A show of the event is running, which a time-out must not cut short.</summary>
    public bool IsAnimationPlaying { get; private set; }

    public int Progress => RecurringEventEntity.Progress;
    public int Step => RecurringEventEntity.Step;
    public List<RecurringRewardData> Rewards => ModelData.Rewards;
    public bool IsStarted => _recurringEventEntity is { IsStarted: true };
    public override bool IsActive => EventState == EventState.Active;

    public long RemainingTimeToTeaser => ModelData.TeaserStartTime - DateUtils.CurrentMillisecond();
    public long RemainingTimeToStart => ModelData.StartTime - DateUtils.CurrentMillisecond();
    public long RemainingTimeToEnd => ModelData.EndTime - DateUtils.CurrentMillisecond();

    /// <summary>What the event's icons count down.</summary>
    public long RemainingTime =>
        EventState switch
        {
            // Once it is over, the configuration speaks of the next turn.
            EventState.StartTime or EventState.Active => RemainingTimeToEnd,
            EventState.Teaser => RemainingTimeToStart,
            EventState.EligibleOnlyTeaser => IsStartTimePassed() ? RemainingTimeToEnd : RemainingTimeToStart,
            _ => 0,
        };

    private UserEntity User => boardEntity.User;

    /// <summary>The event's icon above the board, where it has one.</summary>
    public RecurringEventIcon? StripIcon => Live.ShownBoard?.BoardScrollableAreaController.GetFeatureIcon(ID) as RecurringEventIcon;

    public abstract RecurringEventConfigBase GetBaseConfig();

    public bool IsStartTimePassed() => RemainingTimeToStart < 0;

    public bool IsTimeOut() => RemainingTimeToEnd < 0;

    public virtual void SetAnimationState(bool isPlaying) => IsAnimationPlaying = isPlaying;

    /// <summary>A text of the event, or else the common one. "{0}" is the number of its steps.</summary>
    public string Text(string key) => Localizer.Instance.GetLocalizedStringFromTable(GetRecurringEventTableName(), key, Rewards.Count);

    public virtual string GetRecurringEventTableName() =>
        Content.LocalizationTableName is { Length: > 0 } table ? table : Localizer.GetRecurringEventTable(ID);

    public virtual T? GetHomeIconAsset<T>()
        where T : class => Content.MetaIconSprite as T;

    public virtual string? GetIconView(IconPlace place) =>
        place switch
        {
            IconPlace.TaskStrip when IsStarted && EventState >= EventState.StartTime && !RecurringEventEntity.IsFinishedCompletely =>
                Content.BoardIconPrefab,
            IconPlace.HomeLeft when IsEventReadyToShowIcon() => Content.HomeIconPrefab,
            _ => null,
        };

    public virtual Sprite? GetTickSprite() => RecurringEventContent.Shared.TickImage;

    // What the event adds to the common course of things.

    /// <summary>The content is there and the event may begin.</summary>
    protected virtual void FinishInitialize() { }

    /// <summary>The player has just started the turn.</summary>
    protected virtual void StartEventInner() { }

    /// <summary>Every frame on the main board, while the event runs.</summary>
    protected virtual void ActiveUpdate() { }

    /// <summary>The turn has ended, one way or the other.</summary>
    protected virtual void FinishEventOnUpdateTick(FeatureEndType featureEndType) { }

    /// <summary>A task that carries event points was completed on the main board.</summary>
    public virtual void OnBoardTaskDoneClicked(BoardTaskItem boardTaskItem) { }

    /// <summary>Shows what a claimed step has paid. When it has landed, the event's icon comes back.</summary>
    protected virtual void ShowRewardsArea(RecurringRewardData step, Payment payment) => payment.Show(new(), landed: OnRewardsLanded);

    protected void OnRewardsLanded()
    {
        EventBus<RecurringEvent.UpdateRecurringEventBoardIconOnAnimatedRewardItemFinished>.Raise(new(ID));
        PopupManager.InvokePopups();
    }
}

/// <typeparam name="T">The event's configuration.</typeparam>
public abstract class RecurringEventHandler<T> : RecurringEventHandlerBase
    where T : RecurringEventConfigBase
{
    protected RecurringEventHandler(BoardEntity boardEntity, T config)
        : base(boardEntity)
    {
        Config = config;
        ID = config.ModelData.ID;
    }

    public T Config { get; }

    public override RecurringEventConfigBase GetBaseConfig() => Config;
}
