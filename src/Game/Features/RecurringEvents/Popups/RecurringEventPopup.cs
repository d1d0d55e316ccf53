namespace VevazAzovaz.RecurringEvents;

/// <summary>
/// An event's popup in the form that its state calls for: locked, teaser, start, main or farewell. An event derives from it to fill a form
/// its own way.
/// </summary>
public partial class RecurringEventPopup : BasePopup, ITutorialPopup, IEventReceiver<RecurringEvent.FinishEventOnUpdateTick>
{
    public Picture Scene = null!;

    /// <summary>The figure that hosts the event.</summary>
    public Figure? Host;
    public CountdownBackgroundController Countdown = null!;
    public Button PlayButton = null!;
    public Label PlayText = null!;
    public Button CloseButton = null!;
    public Button InfoButton = null!;

    /// <summary>What the form has to say, and the line above it.</summary>
    public Label InformationText = null!;
    public Label HeadingText = null!;

    /// <summary>How much lower the farewell is written, as it has the track above it.</summary>
    public float FarewellDrop = 490;

    /// <summary>Tells what the clock counts down to.</summary>
    public Label TeaserText = null!;

    /// <summary>What the last step pays, shown to who doesn't play yet.</summary>
    public Node? PrizeParent;
    public Label? PrizeText;
    public Layout? PrizeRewards;
    public float PrizeSize = 186;

    /// <summary>Only seen while the event runs, and in its farewell.</summary>
    public Node MainParent = null!;
    public ProgressBar CurrentStepProgressBar = null!;
    public RecurringEventTrack? Track;

    /// <summary>Hidden while the event teaches itself.</summary>
    public List<Node> DisableGameObjectsOnTutorial = [];

    private string _name = "";
    private bool _isNewCycle;

    public RecurringEventHandlerBase Handler { get; private set; } = null!;

    /// <summary>The form, which stays while the popup is open.</summary>
    public EventState State { get; private set; }

    public override Action CloseAction => ClosePopupClick;

    public override string GetName() => _name;

    public override bool ManualCustomPopupShownEvent() => true;

    public virtual void Initialize(RecurringEventHandlerBase handler, bool isTutorial)
    {
        Handler = handler;
        State = isTutorial ? EventState.Active : handler.GetEventStateForPopupInitialize();
        _isNewCycle = handler.IsNewCycleArrivedSession;
        _name = $"feature_{NameOf(State)}_{handler.GetFireBaseCodeName()}";
        SendShowEvent();
        TitleText?.Text = handler.Text("key_main_popup_title");
        ShowLook();
        ShowForm();
        if (isTutorial)
            DisableGameObjectsOnTutorial.ForEach(part => part.SetActive(false));
    }

    public virtual Node? GetTutorialTarget(ITutorialHandler feature, TutorialIndex step) =>
        feature != Handler || State != EventState.Active
            ? null
            : step switch
            {
                TutorialIndex.Tutorial_1002 => MainParent,
                TutorialIndex.Tutorial_1008 => InfoButton.Node,
                TutorialIndex.Tutorial_1003 => PlayButton.Node,
                _ => null,
            };

    public void OnInfoClicked() => PopupManager.ShowRecurringEventInfo(Handler);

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

    protected virtual void ShowLook()
    {
        var look = Handler.Content.Look;
        Scene.Sprite = look.Scene ?? Scene.Sprite;
        if (Host == null || look.Host == "")
            return;
        Host.Data = FigureData.Get(look.Host);
        Host.SetSkins(
            look.HostSkin
                + State switch
                {
                    EventState.Teaser or EventState.EligibleOnlyTeaser => "-teaser",
                    EventState.Finished when !Handler.IsAllRewardsClaimed() => "-over",
                    _ => "",
                }
        );
        Host.Play("idle", loop: true);
    }

    private static string NameOf(EventState state) =>
        state switch
        {
            EventState.EligibleOnlyTeaser => "locked",
            EventState.Teaser => "teaser",
            EventState.StartTime => "start",
            EventState.Finished => "finished",
            _ => "main",
        };
}
