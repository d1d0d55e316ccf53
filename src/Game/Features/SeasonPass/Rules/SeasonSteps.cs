namespace RibbonRoom;

/// <summary>Opens the season from its icon at home.</summary>
public sealed class SeasonIconStep() : ButtonStep(() => Icon?.ButtonRectTransform, GuideKind.ArrowFromTheSide)
{
    private static HomeUIController Home => SceneController.Instance!.MetaContextService!.HomeUIController;
    private static BaseHomeIcon? Icon => Home.GetFeatureIcon(FeatureIDs.SeasonPass);

    public override void StepStarted() => Home.FocusToHomeIcon(Icon!);

    protected override bool HasTarget() => Button is { IsActiveInTree: true } && CurrentGame.Season != null;
}

/// <summary>Explains a part of the season's track, in the season's own words. It ends with any tap, and with the popup at the latest.</summary>
/// <param name="words">The key of what it says.</param>
/// <param name="findPart">What it speaks of.</param>
/// <param name="guide">How that is pointed at.</param>
public sealed class SeasonTrackStep(string words, Func<SeasonPassUIController, Node?> findPart, GuideKind guide)
    : ButtonStep(() => null, guide)
{
    private static SeasonPassUIController? Popup => PopupManager.GetLastActivePopup<SeasonPassUIController>();

    public override bool IsOnItsScreen => Popup != null;

    protected override Node? Button => Popup is { } popup ? findPart(popup) : null;

    public override bool IsOnStage() => Popup is { IsReadyForLessons: true } popup && PopupManager.GetLastActivePopup<BasePopup>() == popup;

    public override void StepStarted() => Config.Words = Popup!.Season.Text(words);

    protected override bool HasTarget() => Button is { IsActiveInTree: true };
}

public sealed partial class SeasonPassFeature
{
    public override TutorialStepBase? CreateLesson(TutorialIndex index) =>
        index switch
        {
            TutorialIndex.SeasonIcon => new SeasonIconStep(),
            TutorialIndex.SeasonFirstPresent => new SeasonTrackStep(
                "season_pass_tutorial_1",
                popup => popup.FreePresent,
                GuideKind.ArrowFromTheSide
            )
            {
                Then = [TutorialIndex.SeasonPoints],
            },
            TutorialIndex.SeasonPoints => new SeasonTrackStep(
                "season_pass_tutorial_2",
                popup => popup.ProgressParent,
                GuideKind.ArrowFromBelow
            )
            {
                Then = [TutorialIndex.SeasonPass],
            },
            TutorialIndex.SeasonPass => new SeasonTrackStep(
                "season_pass_tutorial_3",
                popup => popup.PaidPresent,
                GuideKind.ArrowFromTheSide
            ),
            _ => null,
        };
}
