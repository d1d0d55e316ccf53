namespace RibbonRoom;

/// <summary>An event's popup for all states: locked, teaser, start, active or ended.</summary>
public partial class RecurringEventPopup : RecurringEventPopupBase
{
    public Picture ScenePicture = null!;

    /// <summary>The figure that represents the event.</summary>
    public Figure? HostFigure;
    public Button PlayButton = null!;
    public Label PlayButtonText = null!;

    /// <summary>The main text, and the heading above it.</summary>
    public Label InformationText = null!;
    public Label HeadingText = null!;

    /// <summary>How far the main text moves down in the end popup, where the row of steps is above it.</summary>
    public float EndPopupTextOffset = 500;

    /// <summary>How much taller the end popup is if it contains the track, the text and the button.</summary>
    public float EndPopupExtraHeight = 136;

    /// <summary>How far the clock of the countdown moves up in the teaser.</summary>
    public float TeaserCountdownOffset = 22;

    /// <summary>The text that explains what the countdown refers to.</summary>
    public Label TeaserText = null!;
    public Node TeaserBackground = null!;

    /// <summary>The event's main reward, shown until the player has started the event.</summary>
    public Node? TopRewardPanel;
    public Label? TopRewardTitleText;
    public Layout? TopRewardLayout;

    /// <summary>The row of steps and the progress of the current step.</summary>
    public Node MainContentParent = null!;
    public ProgressBar CurrentStepProgressBar = null!;
    public RecurringEventStepTrack? StepTrack;

    protected override Node? FindTutorialTarget(TutorialStepId step)
    {
        if (ShownEventState != RecurringEventState.Active)
            return null;
        return step switch
        {
            TutorialStepId.FeaturePurpose => MainContentParent,
            TutorialStepId.FeaturePlayButton => PlayButton.Node,
            _ => base.FindTutorialTarget(step),
        };
    }

    protected virtual void ShowTheme()
    {
        var theme = Handler.Content.Look;
        ScenePicture.Sprite = theme.Scene ?? ScenePicture.Sprite;
        if (HostFigure == null)
            return;
        var skinSuffix = ShownEventState switch
        {
            RecurringEventState.Teaser or RecurringEventState.EligibleOnlyTeaser => "-teaser",
            RecurringEventState.Finished when !Handler.Progress.AreAllStepsCompleted => "-over",
            _ => "",
        };
        theme.ShowHost(HostFigure, skinSuffix);
    }
}
