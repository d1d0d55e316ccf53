namespace RibbonRoom;

/// <summary>A tutorial step that points at the season's icon on the home screen.</summary>
public sealed class SeasonIconTutorialStep() : ButtonTutorialStep(() => SeasonPassIcon?.ButtonNode, TutorialHandOrArrow.ArrowFromTheSide)
{
    private static HomeIcons HomeIcons => CurrentGame.HomeUI!.Icons;
    private static BaseHomeIcon? SeasonPassIcon => HomeIcons.FindFeatureIcon(FeatureIDs.SeasonPass);

    public override void OnOpened() => HomeIcons.IconColumns.ScrollToIcon(SeasonPassIcon!);

    protected override bool HasTargetOnScreen() => TargetButton is { IsActiveInTree: true } && CurrentGame.Season != null;
}

/// <summary>A tutorial step that explains a part of the season's track. It ends with any tap, or when the popup closes.</summary>
/// <param name="textKey">The key of the text, which each season can replace.</param>
/// <param name="guide">How the step points at the part that it explains, for example with an arrow from the side.</param>
public sealed class SeasonTrackTutorialStep(string textKey, Func<SeasonPassTrackPopup, Node?> findTarget, TutorialHandOrArrow guide)
    : ButtonTutorialStep(() => null, guide)
{
    private static SeasonPassTrackPopup? TrackPopup => PopupManager.FindPopupInTopLayer<SeasonPassTrackPopup>();

    public override bool IsRequiredScreenShown => TrackPopup != null;

    protected override Node? TargetButton => TrackPopup is { } popup ? findTarget(popup) : null;

    public override bool CanBeShownNow() =>
        TrackPopup is { IsReadyForTutorials: true } popup && PopupManager.FindPopupInTopLayer<BasePopup>() == popup;

    public override void OnOpened() => Config.HeroineTextSetByCode = TrackPopup!.Season.GetSeasonText(textKey);

    protected override bool HasTargetOnScreen() => TargetButton is { IsActiveInTree: true };
}

public sealed partial class SeasonPassFeature
{
    public override TutorialStepBase? CreateTutorialStep(TutorialStepId stepId) =>
        stepId switch
        {
            TutorialStepId.SeasonIcon => new SeasonIconTutorialStep(),
            TutorialStepId.SeasonFirstPresent => new SeasonTrackTutorialStep(
                "season_pass_tutorial_1",
                popup => popup.FirstFreeRewardButton,
                TutorialHandOrArrow.ArrowFromTheSide
            )
            {
                NextSteps = [TutorialStepId.SeasonPoints],
            },
            TutorialStepId.SeasonPoints => new SeasonTrackTutorialStep(
                "season_pass_tutorial_2",
                popup => popup.ProgressParent,
                TutorialHandOrArrow.ArrowFromBelow
            )
            {
                NextSteps = [TutorialStepId.SeasonPass],
            },
            TutorialStepId.SeasonPass => new SeasonTrackTutorialStep(
                "season_pass_tutorial_3",
                popup => popup.FirstPaidRewardNode,
                TutorialHandOrArrow.ArrowFromTheSide
            ),
            _ => null,
        };
}
