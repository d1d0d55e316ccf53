namespace RibbonRoom;

/// <summary>The map of the trip. It opens where the van last stood, the van drives on, and what it passes is the player's.</summary>
public sealed partial class RushMapPopup : TravelPopup
{
    public ScrollView Scroll = null!;
    public RushRoadController Map = null!;

    /// <summary>The current step, and what stands at its end.</summary>
    public CircularImageProgressBar StepRing = null!;
    public Layout StepRewards = null!;

    public Node HostParent = null!;
    public Figure Host = null!;
    public Label SpeechText = null!;

    private bool _isAutoScrollFinished;

    private RushHandler Rush => (RushHandler)Handler;

    /// <summary>The lessons wait until the whole map has been seen.</summary>
    protected override Node? TargetOf(TutorialIndex step) =>
        !_isAutoScrollFinished
            ? null
            : step switch
            {
                TutorialIndex.FeaturePurpose => StepRing.Node.Parent,
                TutorialIndex.FeaturePlayButton => PlayButton.Node,
                _ => base.TargetOf(step),
            };

    protected override void ShowForm()
    {
        HostParent.SetActive(false);
        var drive = State == EventState.Active && !IsTutorial ? Rush.Drive() : Rush.Stay();
        Map.Show(Rush.Road, drive.From);
        SetProgressBar(drive.From);
        Scroll.FocusOnItem(Map.Van.Node);
        PlayText.Text = Localizer.Text(IsRecurringEventAutoPopupWaiting() ? "key_ok" : "key_play");
        if (State == EventState.Finished)
        {
            SayFarewell();
            return;
        }
        (
            IsTutorial ? StartAutoScroll()
            : drive.IsMoving ? Drive(drive)
            : Greet()
        ).Forget();
    }

    /// <summary>Only the lesson's form goes when the turn ends. The map stays, and becomes the farewell when the van has arrived.</summary>
    protected override bool ClosesWithEvent(FeatureEndType featureEndType) => IsTutorial;

    private void SetProgressBar(TravelPlace place)
    {
        var step = Handler.GetReward(place.Step)!;
        var miles = place.Step > Handler.Rewards.Count ? step.NeededPoint : Math.Min(place.Points, step.NeededPoint);
        StepRing.SetMinMax(step.NeededPoint);
        StepRing.SetFillAmount(miles);
        StepRewards.Node.DestroyChildren();
        step.Read().ShowIn(StepRewards.Node, tellsMore: true);
    }
}
