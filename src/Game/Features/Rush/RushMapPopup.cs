namespace RibbonRoom;

/// <summary>
/// The map of the rush event. The van drives on from where the player last saw it, and the rewards that it passes are granted.
/// </summary>
public sealed partial class RushMapPopup : TravelEventPopup
{
    public ScrollView MapScrollView = null!;
    public RushRoadMap RoadMap = null!;

    /// <summary>The progress of the current step, with its reward.</summary>
    public ProgressRingWithText StepProgressRing = null!;
    public Layout StepRewardsLayout = null!;

    public Node HostPanel = null!;
    public Figure HostFigure = null!;
    public Label SpeechText = null!;

    private bool _isAutoScrollFinished;

    private RushHandler RushHandler => (RushHandler)Handler;

    /// <summary>Returns null until the map has finished scrolling automatically.</summary>
    protected override Node? FindTutorialTarget(TutorialStepId step)
    {
        if (!_isAutoScrollFinished)
            return null;
        return step switch
        {
            TutorialStepId.FeaturePurpose => StepProgressRing.Node.Parent,
            TutorialStepId.FeaturePlayButton => PlayButton.Node,
            _ => base.FindTutorialTarget(step),
        };
    }

    protected override void ShowContentForState()
    {
        HostPanel.SetActive(false);
        var canTravel = ShownEventState == RecurringEventState.Active && !IsOpenedForTutorial;
        var journey = canTravel ? RushHandler.DriveVanAndGrantRewards() : RushHandler.CreateEmptyJourney();
        RoadMap.ShowRoad(RushHandler.Road, journey.From);
        ShowStepProgress(journey.From);
        MapScrollView.JumpToNode(RoadMap.Van.Node);
        PlayButtonText.Text = Localizer.GetText(WillAnotherEventPopupOpen() ? "key_ok" : "key_play");
        if (ShownEventState == RecurringEventState.Finished)
            ShowEndPopupContent();
        else if (IsOpenedForTutorial)
            ScrollMapToRoadStart().FireAndForget();
        else if (journey.HasChangedPosition)
            DriveVanAndShowPraise(journey).FireAndForget();
        else
            ShowGreeting().FireAndForget();
    }

    /// <summary>
    /// When the event ends, the popup closes only if it shows the tutorial. Otherwise it turns into the end popup when the van has arrived.
    /// </summary>
    protected override bool ShouldCloseWhenEventEnds(EventEndReason endReason) => IsOpenedForTutorial;

    private void ShowStepProgress(TravelEventPosition position)
    {
        var step = Handler.GetStepData(position.Step)!;
        var miles = position.Step > Handler.Steps.Count ? step.NeededPoint : Math.Min(position.PointsInStep, step.NeededPoint);
        StepProgressRing.SetRange(step.NeededPoint);
        StepProgressRing.SetValue(miles);
        StepRewardsLayout.Node.DestroyChildren();
        step.GetValidRewards().CreateRewardViews(StepRewardsLayout.Node, opensTooltip: true);
    }
}
