namespace RibbonRoom;

/// <summary>A tutorial step that opens the season from its icon on the home screen.</summary>
public sealed class SeasonIconStep() : ButtonStep(() => Icon?.ButtonNode, PointerKind.ArrowFromTheSide)
{
    private static HomeUIController Home => SceneController.Instance!.HomeScreenService!.HomeUIController;
    private static BaseHomeIcon? Icon => Home.FindFeatureIcon(FeatureIDs.SeasonPass);

    public override void OnOpened() => Home.ScrollToHomeIcon(Icon!);

    protected override bool HasTarget() => TargetButton is { IsActiveInTree: true } && CurrentGame.Season != null;
}

/// <summary>A tutorial step that explains a part of the season's track. It ends with any tap, or when the popup closes.</summary>
/// <param name="textKey">The key of the text, which each season can replace.</param>
/// <param name="findTarget">Returns the node to explain.</param>
/// <param name="guide">How the step points at this node.</param>
public sealed class SeasonTrackStep(string textKey, Func<SeasonPassTrackPopup, Node?> findTarget, PointerKind guide)
    : ButtonStep(() => null, guide)
{
    private static SeasonPassTrackPopup? TrackPopup => PopupManager.FindTopLayerPopup<SeasonPassTrackPopup>();

    public override bool IsScreenOfStepShown => TrackPopup != null;

    protected override Node? TargetButton => TrackPopup is { } popup ? findTarget(popup) : null;

    public override bool CanBeShownNow() =>
        TrackPopup is { IsReadyForTutorials: true } popup && PopupManager.FindTopLayerPopup<BasePopup>() == popup;

    public override void OnOpened() => Config.CustomText = TrackPopup!.Season.GetText(textKey);

    protected override bool HasTarget() => TargetButton is { IsActiveInTree: true };
}

public sealed partial class SeasonPassFeature
{
    public override TutorialStepBase? CreateTutorialStep(TutorialStepId index) =>
        index switch
        {
            TutorialStepId.SeasonIcon => new SeasonIconStep(),
            TutorialStepId.SeasonFirstPresent => new SeasonTrackStep(
                "season_pass_tutorial_1",
                popup => popup.FirstFreeRewardButton,
                PointerKind.ArrowFromTheSide
            )
            {
                NextSteps = [TutorialStepId.SeasonPoints],
            },
            TutorialStepId.SeasonPoints => new SeasonTrackStep(
                "season_pass_tutorial_2",
                popup => popup.ProgressParent,
                PointerKind.ArrowFromBelow
            )
            {
                NextSteps = [TutorialStepId.SeasonPass],
            },
            TutorialStepId.SeasonPass => new SeasonTrackStep(
                "season_pass_tutorial_3",
                popup => popup.FirstPaidRewardNode,
                PointerKind.ArrowFromTheSide
            ),
            _ => null,
        };
}
