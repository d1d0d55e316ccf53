namespace RibbonRoom;

/// <summary>
/// An event's popup in the form that its state calls for, and the ways out of it. <see cref="RecurringEventPopup"/> has all forms; an event
/// that is played in its popup derives a <see cref="RecurringEventStage"/> for <see cref="EventState.Active"/>.
/// </summary>
public abstract partial class RecurringEventPopupBase : BasePopup, ITutorialPopup, IEventReceiver<RecurringEvent.FinishEventOnUpdateTick>
{
    public CountdownBackgroundController Countdown = null!;
    public Button InfoButton = null!;
    public Button CloseButton = null!;

    /// <summary>Hidden while the event teaches itself.</summary>
    public List<Node> DisableGameObjectsOnTutorial = [];

    private string _name = "";

    /// <summary>The turn that the popup is about. The next one may begin before it is closed.</summary>
    private long _turn;

    public RecurringEventHandlerBase Handler { get; private set; } = null!;

    /// <summary>The form, which stays while the popup is open, unless that turns into its own farewell.</summary>
    public EventState State { get; protected set; }

    public override string GetName() => _name;

    protected bool IsTutorial { get; private set; }

    public void Initialize(RecurringEventHandlerBase handler, bool isTutorial)
    {
        (Handler, IsTutorial) = (handler, isTutorial);
        State = isTutorial ? EventState.Active : handler.GetEventStateForPopupInitialize();
        _turn = handler.RecurringEventEntity.StartUnix;
        NameForm();
        TitleText?.Text = handler.Text("key_main_popup_title");
        if (!isTutorial)
            handler.Enter(State);
        ShowForm();
        if (isTutorial)
            DisableGameObjectsOnTutorial.ForEach(part => part.SetActive(false));
    }

    /// <inheritdoc/>
    public Node? GetTutorialTarget(ITutorialHandler feature, TutorialIndex step) => feature == Handler ? TargetOf(step) : null;

    public virtual void OnInfoClicked() =>
        PopupManager.Open<RecurringEventInfoPopup>(popup => popup.Initialize(Handler), Handler.Content.InfoPopup);

    public void OnEvent(RecurringEvent.FinishEventOnUpdateTick e)
    {
        if (e.recurringEventHandlerBase != Handler || !ClosesWithEvent(e.FeatureEndType))
            return;
        Close();
        // The player was looking at it, and hears it at once. Only what lies over it goes first.
        if (!PopupManager.IsAnyPopupActive() && Handler.Turn.IsGoodbyeDue)
            CurrentGame.Features!.SayGoodbye(Handler);
    }

    /// <summary>After a time-out the farewell takes the popup's place; a last claim, or a show that is running, leaves it open.</summary>
    protected virtual bool ClosesWithEvent(FeatureEndType featureEndType) =>
        State != EventState.Finished && !Handler.IsAnimationPlaying && featureEndType != FeatureEndType.MaxReached;

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (State != EventState.Finished)
            Countdown.Show(RemainingTime);
    }

    protected long RemainingTime => Handler.RecurringEventEntity.IsOfTurn(_turn) ? Handler.RemainingTime : 0;

    /// <summary>Each form has a name of its own in reports.</summary>
    protected void NameForm() => _name = $"feature_{StateName}_{Handler.GetReportName()}";

    /// <summary>Fills the popup in as the state calls for.</summary>
    protected abstract void ShowForm();

    /// <summary>Another event has something to say first.</summary>
    protected virtual bool IsRecurringEventAutoPopupWaiting() => PopupManager.WillPopupOpen<RecurringEventHandlerBase>();

    /// <summary>What a step of the event's lesson points at; nothing while that is not in view.</summary>
    protected virtual Node? TargetOf(TutorialIndex step) =>
        State == EventState.Active && step == TutorialIndex.FeatureInfoButton ? InfoButton.Node : null;

    /// <summary>Stands for the form in reports.</summary>
    protected virtual string StateName =>
        State switch
        {
            EventState.EligibleOnlyTeaser => "locked",
            EventState.Teaser => "teaser",
            EventState.StartTime => "start",
            EventState.Finished => "finished",
            _ => "main",
        };
}
