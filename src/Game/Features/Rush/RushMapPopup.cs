/*
 * Shows the rush road and chooses one scene when it opens: end content, tutorial scroll, drive
 * with praise, or greeting. ShowContentForState first gets a journey from the handler and draws
 * the map at its starting position, so that a drive can then be animated to its target. The ring
 * and the rewards below it follow the van's step and are rebuilt after the drive. Scenes outlast
 * the method that starts them, so they use DestroyToken for their waits and check the event state
 * again afterwards.
 */
namespace RibbonRoom;

/// <summary>
/// The map of the rush event. The van drives on from where the player last saw it, and the rewards that it passes are granted.
/// </summary>
public sealed class RushMapPopup : TravelingFigurePopup
{
    private const int GreetingTextCount = 2,
        PraiseTextCount = 5;

    public ScrollView MapScrollView = null!;
    public RushRoadMap RoadMap = null!;

    /// <summary>The progress of the current step, with its reward.</summary>
    public ProgressRingWithText StepProgressRing = null!;
    public Layout StepRewardsLayout = null!;

    public Node HostCharacterPanel = null!;
    public Figure HostFigure = null!;
    public Label SpeechText = null!;

    public float SecondsBeforeScroll = 0.8f,
        MapScrollSeconds = 3.2f,
        SpeechBubbleSeconds = 2.8f;

    /// <summary>
    /// Set at the end of ScrollMapToRoadStart. FindTutorialTarget gives no target before that,
    /// which keeps the tutorial from pointing at a map in motion.
    /// </summary>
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
        HostCharacterPanel.SetActive(false);
        // In the tutorial or outside the active state, an empty journey is used instead, so
        // opening the map then doesn't call the method that grants rewards.
        var canTravel = ShownEventState == RecurringEventState.Active && !IsOpenedForTutorial;
        var journey = canTravel ? RushHandler.DriveVanAndGrantRewards() : RushHandler.CreateEmptyJourney();
        // The map starts at journey.From, not at the target. Rewards up to that point are left
        // out, and those ahead can still be collected during the drive.
        RoadMap.ShowRoad(RushHandler.Road, journey.From);
        ShowStepProgress(journey.From);
        // Needs the van in its place, so it has to follow ShowRoad.
        MapScrollView.JumpToNode(RoadMap.Van.Node);
        PlayButtonText.Text = Localizer.GetText(WillAnotherEventPopupOpen() ? "key_ok" : "key_play");
        // The order matters: a finished event takes precedence over the tutorial, and the tutorial
        // over a drive or greeting.
        if (ShownEventState == RecurringEventState.Finished)
            ShowEndPopupContent();
        else if (IsOpenedForTutorial)
            ScrollMapToRoadStart().FireAndForget();
        else if (journey.HasChangedPosition)
            RunOrClose(DriveVanAndShowPraise(journey));
        else
            ShowGreeting().FireAndForget();
    }

    /// <summary>
    /// When the event ends, the popup closes only if it shows the tutorial. Otherwise it turns into the end popup when the van has arrived.
    /// </summary>
    protected override bool ShouldCloseWhenEventEnds(EventEndReason endReason) => IsOpenedForTutorial;

    private void ShowStepProgress(TravelingFigurePosition position)
    {
        // Step numbers start at 1. With 3 steps, a position in step 4 falls back to step 3 and
        // shows its ring as full. Within a step, points are capped: 120 points in a step that
        // needs 100 show as 100.
        var step = Handler.Progress.GetStepOrLast(position.Step)!;
        var miles = position.Step > Handler.Progress.Steps.Count ? step.NeededPoint : Math.Min(position.PointsInStep, step.NeededPoint);
        StepProgressRing.SetRange(step.NeededPoint);
        StepProgressRing.SetValue(miles);
        // This method runs again after a drive, so the views of the previous step must go before
        // new ones are added.
        StepRewardsLayout.Node.DestroyChildren();
        step.GetValidRewards().CreateRewardViews(StepRewardsLayout.Node, opensTooltip: true);
    }

    /// <summary>Scrolls in the tutorial from the end of the road down to its start.</summary>
    private async Task ScrollMapToRoadStart()
    {
        const float top = 1,
            bottom = 0;
        // Input is blocked until the scroll ends, so the player can't drag the map against the
        // tween.
        using (InputBlocker.Block(this))
        {
            MapScrollView.NormalizedVerticalPosition = top;
            await Async.Delay(SecondsBeforeScroll, DestroyToken);
            await Tween
                .AnimateValue(top, bottom, MapScrollSeconds, position => MapScrollView.NormalizedVerticalPosition = position, Node)
                .SetEase(Ease.InOutSine)
                .WaitForEnd(DestroyToken);
        }
        _isAutoScrollFinished = true;
    }

    private async Task DriveVanAndShowPraise(TravelingFigureJourney journey)
    {
        await ShowJourneyAndRewards(journey, new() { RibbonColor = RibbonColor.Turquoise, TitleKey = "key_rush_prizes" });
        // The end text may have appeared during the drive, and praise would replace it.
        if (ShownEventState != RecurringEventState.Finished)
            await ShowSpeechBubble(PickRandomText("key_main_popup_bubble_reward_", PraiseTextCount));
    }

    protected override async Task PlayJourneyAnimation(TravelingFigureJourney drive)
    {
        await RoadMap.DriveVanTo(drive.To, () => MapScrollView.JumpToNode(RoadMap.Van.Node));
        ShowStepProgress(drive.To);
    }

    private Task ShowGreeting() => ShowSpeechBubble(PickRandomText("key_main_popup_bubble_static_", GreetingTextCount));

    /// <summary>Replaces the rewards of the current step with the end text.</summary>
    protected override void ShowEndText(string text)
    {
        StepRewardsLayout.Node.DestroyChildren();
        ShowHostWithText(text);
    }

    private async Task ShowSpeechBubble(string text)
    {
        ShowHostWithText(text);
        await Async.Delay(SpeechBubbleSeconds, DestroyToken);
        // Hiding the panel after the event has ended would remove the end text, which uses the
        // same panel.
        if (ShownEventState == RecurringEventState.Finished)
            return;
        await HostCharacterPanel.ScaleTo(0, 0.25f).SetEase(Ease.InBack).WaitForEnd(DestroyToken);
        HostCharacterPanel.SetActive(false);
    }

    private void ShowHostWithText(string text)
    {
        SpeechText.Text = text;
        // The skin name joins the configured host with the state, so the art needs both an "-over"
        // and a "-map" variant of each configured host skin.
        HostFigure.SetSkins(Handler.Content.Look.HostSkin + (ShownEventState == RecurringEventState.Finished ? "-over" : "-map"));
        HostCharacterPanel.KillTweens();
        HostCharacterPanel.SetActive(true);
        HostCharacterPanel.SetScale(0);
        _ = HostCharacterPanel.ScaleTo(1, 0.45f).SetEase(Ease.OutBack);
    }

    private string PickRandomText(string keyPrefix, int count)
    {
        // Gives an index from 0 to count - 1. For 5 texts, a value of 4.7 becomes 4, and 5 is
        // capped at 4.
        var textIndex = Math.Min(count - 1, (int)Rng.PickInRangeForVisualEffect(0, count));
        return Handler.GetEventText($"{keyPrefix}{textIndex}");
    }
}
