namespace RibbonRoom;

/// <summary>
/// An event that returns every few weeks. The player earns points and claims steps until all are claimed or time runs out. Events derive
/// from <see cref="RecurringEventHandler{T}"/>.
/// </summary>
public abstract partial class RecurringEventHandlerBase
    : FeatureHandlerBase,
        IRecurringEventHandler,
        IFeatureWithTutorial,
        IFeatureWithIcons,
        IAutoPopupHandler,
        ISystemNotificationHandler,
        IFeatureWithReportedProgress,
        IEventWithOffers
{
    protected readonly PlayerSave playerSave;

    private readonly RecurringEventContentLoader _contentLoader;

    protected RecurringEventHandlerBase(PlayerSave playerSave, RecurringEventMainConfig config, bool canClaimSteps)
    {
        this.playerSave = playerSave;
        Config = config;
        ID = config.ID;
        _contentLoader = new(config.ID, ReadEventContent);
        CurrentRun = new(playerSave, config, () => GetFeatureManager().RecurringEventSchedule.GetEventRun(config), canClaimSteps);
        Invitation = new(this, playerSave);
    }

    public RecurringEventMainConfig Config { get; }

    /// <summary>The current run of the event, or the next one.</summary>
    public RecurringEventRun CurrentRun { get; }

    public EventInvitation Invitation { get; }

    public RecurringEventState EventState => CurrentRun.State;
    public override bool IsActive => EventState == RecurringEventState.Active;
    public EventStepProgress Progress => CurrentRun.Progress;
    public RecurringEventContentBase Content => _contentLoader.Content;

    public RecurringEventTaskStripIcon? TaskStripIcon => CurrentGame.TaskStrip?.Icons.FindFeatureIcon(ID) as RecurringEventTaskStripIcon;

    /// <summary>True if a tap on the home screen icon claims the step instead of opening the popup.</summary>
    public virtual bool CanClaimFromHomeIcon => false;

    /// <summary>True if the tutorial is completed, or if none of its steps exists in this version of the game.</summary>
    public bool IsTutorialCompleted =>
        playerSave.IsTutorialStepCompleted(TutorialId)
        || !GetTutorialStepNumbers().Exists(step => Tutorials.DoesStepExist((TutorialStepId)step));

    public bool IsTutorialRunning => TutorialId != 0 && Tutorials.ActiveFeatureTutorialId == TutorialId;
    public TutorialStepId TutorialId => (TutorialStepId)Content.MainTutorialIndex;
    public string TutorialTextTableName => GetTextTableName();
    public string NotificationKeyPrefix => Content.CodeName;
    public IEnumerable<KeyValuePair<int, int>> EventPointsByCoinRewardLimit => Config.BoardTaskEventPointEconomy;
    public bool AddsPointsToTasksBeforeEventIsActive => CurrentRun.HasPlayerStarted || IsTutorialRunning;

    public List<int> GetTutorialStepNumbers() => Content.SequentialTutorialIndexes;

    /// <summary>
    /// Returns the event's own text for a key, or else the text that all events share. "{0}" is replaced by the number of steps.
    /// </summary>
    public string GetEventText(string key) => Localizer.Instance.GetLocalizedStringFromTable(GetTextTableName(), key, Progress.Steps.Count);

    public string GetTextTableName() =>
        Content.LocalizationTableName is { Length: > 0 } table ? table : Localizer.GetRecurringEventTextTableName(ID);

    public string? GetIconViewName(FeatureIconPosition position) =>
        position switch
        {
            FeatureIconPosition.TaskStrip when CurrentRun.HasTaskStripIcon => Content.BoardIconPrefab,
            FeatureIconPosition.HomeLeft when CurrentRun.HasHomeIcon => Content.HomeIconPrefab,
            _ => null,
        };

    /// <summary>Returns the number on the home screen icon, such as how many steps the player can claim.</summary>
    public virtual int GetCountOnHomeIcon() => Progress.ClaimableStepCount;

    /// <summary>Returns the event's next automatic popup if it is due, such as the start popup.</summary>
    public virtual PopupRequest? GetDuePopupRequest() => Invitation.GetDuePopupRequest();

    /// <summary>Opens the popup for the current state, or for the tutorial, in which the event looks as if it were active.</summary>
    public virtual void OpenEventPopup(bool isTutorial = false, bool isAutomatic = false) =>
        PopupManager.Open<RecurringEventPopupBase>(
            popup => popup.Initialize(this, isTutorial),
            Content.GetPopupViewName(isTutorial ? RecurringEventState.Active : GetEventStateForPopup()),
            isAutomatic: isAutomatic
        );

    public IEnumerable<FeatureNotification> GetNotifications() =>
        _contentLoader.IsLoaded && CurrentRun.HasNotifications
            ? RecurringEventNotifications.Create(CurrentRun.Schedule, Content.NotificationDelayHours, GetEventText)
            : [];

    public string GetFeatureNameForAnalytics() => Content.CodeName;

    public virtual string GetProgressForAnalytics(int gainedPoints) =>
        EventProgressReport.DescribeProgress(Content.CodeName, gainedPoints, Progress, Progress.GetProgressAfterClaims());

    public void ReportGainedPoints(int points, string reason) =>
        EventBus<AnalyticsEvents.RecurringEventPointsReceived>.Raise(new(ID, points, reason));

    public virtual void AddEventPoints(int points)
    {
        Progress.AddPoints(points);
        SavePlayerData();
    }

    /// <summary>Claims a step with enough points, after a tap of the player. By default, the event's popup grants the rewards.</summary>
    public virtual void ClaimRewards() => OpenEventPopup();

    /// <summary>Loads the event's content if necessary, also between event runs. Returns true if the content is available.</summary>
    public bool EnsureContentLoaded() => _contentLoader.IsLoaded || _contentLoader.TryLoad(CurrentRun.Schedule);

    /// <summary>Reads the event's content, or returns null if the content pack is not downloaded.</summary>
    protected abstract RecurringEventContentBase? ReadEventContent(string contentLabel);
}
