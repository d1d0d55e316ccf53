namespace RibbonRoom;

/// <summary>An event's popup in all its forms: locked, teaser, start, main or farewell. An event derives from it to fill a form its own way.</summary>
public partial class RecurringEventPopup : RecurringEventPopupBase
{
    public Picture Scene = null!;

    /// <summary>The figure that hosts the event.</summary>
    public Figure? Host;
    public Button PlayButton = null!;
    public Label PlayText = null!;

    /// <summary>What the form has to say, and the line above it.</summary>
    public Label InformationText = null!;
    public Label HeadingText = null!;

    /// <summary>How much lower the farewell is written, as it has the track above it.</summary>
    public float EndTextOffset = 500;

    /// <summary>How much taller the popup is when the track, the farewell and the button stand below each other.</summary>
    public float EndPopupExtraHeight = 136;

    /// <summary>Brings the clock to the middle of the plate's two lines.</summary>
    public float TeaserCountdownOffset = 22;

    /// <summary>Tells what the clock counts down to.</summary>
    public Label TeaserText = null!;
    public Node TeaserPlate = null!;

    /// <summary>What the last step pays, shown to who doesn't play yet.</summary>
    public Node? TopRewardPanel;
    public Label? TopRewardTitleText;
    public Layout? TopRewardLayout;

    /// <summary>Only seen while the event runs, and in its farewell.</summary>
    public Node MainParent = null!;
    public ProgressBar CurrentStepProgressBar = null!;
    public RecurringEventTrack? StepTrack;

    protected override Node? FindTutorialTarget(TutorialStepId step)
    {
        if (State != EventState.Active)
            return null;
        return step switch
        {
            TutorialStepId.FeaturePurpose => MainParent,
            TutorialStepId.FeaturePlayButton => PlayButton.Node,
            _ => base.FindTutorialTarget(step),
        };
    }

    protected virtual void ShowTheme()
    {
        var theme = Handler.Content.Look;
        Scene.Sprite = theme.Scene ?? Scene.Sprite;
        if (Host == null)
            return;
        var skinSuffix = State switch
        {
            EventState.Teaser or EventState.EligibleOnlyTeaser => "-teaser",
            EventState.Finished when !Handler.AreAllRewardsClaimed() => "-over",
            _ => "",
        };
        theme.ShowHost(Host, skinSuffix);
    }
}
