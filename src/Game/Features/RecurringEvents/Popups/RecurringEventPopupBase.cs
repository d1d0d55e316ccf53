namespace RibbonRoom;

/// <summary>
/// An event's popup for one state of the event. <see cref="RecurringEventPopup"/> covers all states; an event that is played in its popup
/// uses a <see cref="RecurringEventFullScreenPopup"/> for <see cref="RecurringEventState.Active"/>.
/// </summary>
public abstract partial class RecurringEventPopupBase : BasePopup, IPopupWithTutorial, IEventReceiver<RecurringEvent.EventFinished>
{
    public FeatureCountdownView Countdown = null!;
    public Button InfoButton = null!;
    public Button CloseButton = null!;

    public List<Node> NodesHiddenInTutorial = [];

    private string _nameForAnalytics = "";

    /// <summary>The start of the event run that the popup shows. The next run may begin while the popup is open.</summary>
    private long _eventRunStartMs;

    public RecurringEventHandlerBase Handler { get; private set; } = null!;

    /// <summary>The state that the popup shows. It only changes if the popup turns into the end popup.</summary>
    public RecurringEventState ShownEventState { get; protected set; }

    /// <summary>True while an animation of the event plays. The popup then stays open when time runs out.</summary>
    protected bool IsEventAnimationPlaying { get; set; }

    /// <summary>True if the popup may show a button for a special offer.</summary>
    protected bool HasSpecialOffer => CurrentGame.Features?.GetHandler<IRecurringEventOfferHandler>()?.HasOfferForEvent(Handler) == true;

    public override string GetNameForAnalytics() => _nameForAnalytics;

    protected bool IsOpenedForTutorial { get; private set; }

    public void Initialize(RecurringEventHandlerBase handler, bool isTutorial)
    {
        Handler = handler;
        IsOpenedForTutorial = isTutorial;
        ShownEventState = isTutorial ? RecurringEventState.Active : handler.GetEventStateForPopup();
        _eventRunStartMs = handler.CurrentRun.SavedEvent.StartUnix;
        UpdateNameForAnalytics();
        TitleText?.Text = handler.GetEventText("key_main_popup_title");
        if (isTutorial)
        {
            ShowContentForState();
            NodesHiddenInTutorial.ForEach(part => part.SetActive(false));
        }
        else
        {
            ApplyShownState();
            ShowContentForState();
        }
    }

    /// <summary>Updates the event, because the player sees its state. For example, the start popup starts the event.</summary>
    private void ApplyShownState()
    {
        if (ShownEventState == RecurringEventState.StartTime)
            Handler.Invitation.Accept();
        else if (ShownEventState == RecurringEventState.Finished)
            Handler.OnEndPopupShown();
        else if (ShownEventState is RecurringEventState.Teaser or RecurringEventState.EligibleOnlyTeaser)
            Handler.Invitation.MarkTeaserAsShown();
    }

    /// <inheritdoc/>
    public Node? FindNodeForTutorialStep(IFeatureWithTutorial feature, TutorialStepId step) =>
        feature == Handler ? FindTutorialTarget(step) : null;

    public virtual void OnInfoClicked() =>
        PopupManager.Open<RecurringEventInfoPopup>(popup => popup.Initialize(Handler), Handler.Content.InfoPopup);

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (ShownEventState != RecurringEventState.Finished)
            Countdown.ShowCountdownOrFinishedText(MsUntilNextStartOrEnd);
    }

    protected long MsUntilNextStartOrEnd =>
        Handler.CurrentRun.SavedEvent.BelongsToEventRun(_eventRunStartMs) ? Handler.CurrentRun.MsUntilNextStartOrEnd : 0;

    /// <summary>Updates the popup's name in reports, which contains the state.</summary>
    protected void UpdateNameForAnalytics() =>
        _nameForAnalytics = $"feature_{ShownStateNameForAnalytics}_{Handler.GetFeatureNameForAnalytics()}";

    protected void OpenSpecialOfferIfDue(EventOfferOpenReason reason)
    {
        if (!Handler.CurrentRun.SavedEvent.IsFinishedCompletely)
            CurrentGame.Features?.GetHandler<IRecurringEventOfferHandler>()?.OpenEventOfferIfDue(Handler, reason);
    }

    protected abstract void ShowContentForState();

    /// <summary>True if a popup of another event is about to open.</summary>
    protected virtual bool WillAnotherEventPopupOpen() => PopupManager.WillPopupOpenWhenIdle<RecurringEventHandlerBase>();

    /// <summary>Returns the node that a step of the tutorial points at, or null while it is not visible.</summary>
    protected virtual Node? FindTutorialTarget(TutorialStepId step) =>
        ShownEventState == RecurringEventState.Active && step == TutorialStepId.FeatureInfoButton ? InfoButton.Node : null;

    protected virtual string ShownStateNameForAnalytics =>
        ShownEventState switch
        {
            RecurringEventState.EligibleOnlyTeaser => "locked",
            RecurringEventState.Teaser => "teaser",
            RecurringEventState.StartTime => "start",
            RecurringEventState.Finished => "finished",
            _ => "main",
        };
}
