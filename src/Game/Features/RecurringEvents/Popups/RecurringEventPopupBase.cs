namespace RibbonRoom;

/// <summary>
/// An event's popup in the form that its state calls for, and the ways out of it. <see cref="RecurringEventPopup"/> has all forms; an event
/// that is played in its popup derives a <see cref="RecurringEventGamePopup"/> for <see cref="EventState.Active"/>.
/// </summary>
public abstract partial class RecurringEventPopupBase : BasePopup, ITutorialPopup, IEventReceiver<RecurringEvent.EventFinished>
{
    public FeatureCountdownView Countdown = null!;
    public Button InfoButton = null!;
    public Button CloseButton = null!;

    /// <summary>Hidden while the event teaches itself.</summary>
    public List<Node> NodesHiddenInTutorial = [];

    private string _reportName = "";

    /// <summary>The turn that the popup is about. The next one may begin before it is closed.</summary>
    private long _eventRunStart;

    public RecurringEventHandlerBase Handler { get; private set; } = null!;

    /// <summary>The form, which stays while the popup is open, unless that turns into its own farewell.</summary>
    public EventState State { get; protected set; }

    public override string GetReportedName() => _reportName;

    protected bool IsTutorial { get; private set; }

    public void Initialize(RecurringEventHandlerBase handler, bool isTutorial)
    {
        Handler = handler;
        IsTutorial = isTutorial;
        State = isTutorial ? EventState.Active : handler.GetPopupState();
        _eventRunStart = handler.RecurringEventEntity.StartUnix;
        UpdateReportName();
        TitleText?.Text = handler.GetText("key_main_popup_title");
        if (!isTutorial)
            handler.OnPopupShown(State);
        ShowContentForState();
        if (isTutorial)
            NodesHiddenInTutorial.ForEach(part => part.SetActive(false));
    }

    /// <inheritdoc/>
    public Node? GetTutorialTarget(ITutorialHandler feature, TutorialStepId step) => feature == Handler ? FindTutorialTarget(step) : null;

    public virtual void OnInfoClicked() =>
        PopupManager.Open<RecurringEventInfoPopup>(popup => popup.Initialize(Handler), Handler.Content.InfoPopup);

    public void OnEvent(RecurringEvent.EventFinished e)
    {
        if (e.EventHandler != Handler || !ClosesWhenEventEnds(e.FeatureEndType))
            return;
        Close();
        // The player was looking at it, and hears it at once. Only what lies over it goes first.
        if (!PopupManager.IsAnyPopupActive() && Handler.EventRun.IsEndPopupDue)
            CurrentGame.Features!.EndEvent(Handler);
    }

    /// <summary>After a time-out the farewell takes the popup's place; a last claim, or a show that is running, leaves it open.</summary>
    protected virtual bool ClosesWhenEventEnds(FeatureEndType featureEndType) =>
        State != EventState.Finished && !Handler.IsAnimationPlaying && featureEndType != FeatureEndType.MaxReached;

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (State != EventState.Finished)
            Countdown.ShowRemainingTimeOrFinished(CountdownMs);
    }

    protected long CountdownMs => Handler.RecurringEventEntity.IsOfEventRun(_eventRunStart) ? Handler.CountdownMs : 0;

    /// <summary>Each form has a name of its own in reports.</summary>
    protected void UpdateReportName() => _reportName = $"feature_{StateReportName}_{Handler.GetReportName()}";

    /// <summary>Fills the popup in as the state calls for.</summary>
    protected abstract void ShowContentForState();

    /// <summary>Another event has something to say first.</summary>
    protected virtual bool WillAnotherEventPopupOpen() => PopupManager.WillPopupOpen<RecurringEventHandlerBase>();

    /// <summary>What a step of the event's lesson points at; nothing while that is not in view.</summary>
    protected virtual Node? FindTutorialTarget(TutorialStepId step) =>
        State == EventState.Active && step == TutorialStepId.FeatureInfoButton ? InfoButton.Node : null;

    /// <summary>Stands for the form in reports.</summary>
    protected virtual string StateReportName =>
        State switch
        {
            EventState.EligibleOnlyTeaser => "locked",
            EventState.Teaser => "teaser",
            EventState.StartTime => "start",
            EventState.Finished => "finished",
            _ => "main",
        };
}
