namespace VevazAzovaz.RecurringEvents;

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
    private bool _isNewCycle;

    public RecurringEventHandlerBase Handler { get; private set; } = null!;

    /// <summary>The form, which stays while the popup is open, unless that turns into its own farewell.</summary>
    public EventState State { get; protected set; }

    public override Action CloseAction => ClosePopupClick;

    public override string GetName() => _name;

    public override bool ManualCustomPopupShownEvent() => true;

    protected bool IsTutorial { get; private set; }

    public void Initialize(RecurringEventHandlerBase handler, bool isTutorial)
    {
        (Handler, IsTutorial) = (handler, isTutorial);
        State = isTutorial ? EventState.Active : handler.GetEventStateForPopupInitialize();
        _isNewCycle = handler.IsNewCycleArrivedSession;
        _name = $"feature_{StateName}_{handler.GetFireBaseCodeName()}";
        SendShowEvent();
        TitleText?.Text = handler.Text("key_main_popup_title");
        ShowForm();
        if (isTutorial)
            DisableGameObjectsOnTutorial.ForEach(part => part.SetActive(false));
    }

    /// <inheritdoc/>
    public virtual Node? GetTutorialTarget(ITutorialHandler feature, TutorialIndex step) =>
        feature == Handler && State == EventState.Active && step == TutorialIndex.Tutorial_1008 ? InfoButton.Node : null;

    public virtual void OnInfoClicked() => PopupManager.ShowRecurringEventInfo(Handler);

    public void OnEvent(RecurringEvent.FinishEventOnUpdateTick e)
    {
        if (e.recurringEventHandlerBase == Handler && IsCloseOnFinishEventOnUpdateTick(e.FeatureEndType))
            PopupManager.DismissPopup(this);
    }

    /// <summary>A time-out takes the popup away; a last claim, or a show that is running, does not.</summary>
    protected virtual bool IsCloseOnFinishEventOnUpdateTick(FeatureEndType featureEndType) =>
        State != EventState.Finished && !Handler.IsAnimationPlaying && featureEndType != FeatureEndType.MaxReached;

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (State != EventState.Finished)
            Paint(Handler.RemainingTime);
    }

    protected virtual void Paint(long remainingTime) => Countdown.SetCountdownOnly2TimeScope(Math.Max(0, remainingTime));

    /// <summary>Fills the popup in as the state calls for.</summary>
    protected abstract void ShowForm();

    /// <summary>Another event has something to say first.</summary>
    protected virtual bool IsRecurringEventAutoPopupWaiting() => PopupManager.HasPopupRequest<RecurringEventLocation>();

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
