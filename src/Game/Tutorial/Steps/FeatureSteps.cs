namespace RibbonRoom;

/// <summary>Presses a part of a popup in a feature's sequence. Popups may open on both screens, and so may this.</summary>
public class FeaturePopupStep(GuideKind guide) : HandedButtonStep(guide)
{
    public override bool IsOnItsScreen => true;

    protected override Node? Button => base.Button ?? FindInPopup();

    private Node? FindInPopup() =>
        Tutorial.SequentialTutorial.Feature is { } feature
            ? PopupManager.GetLastActivePopup<BasePopup>()?.Node.GetInChildren<ITutorialPopup>()?.GetTutorialTarget(feature, Config.Index)
            : null;
}

/// <summary>The heroine speaks of a part of a popup, and goes on with the next tap.</summary>
public sealed class FeatureSpeechStep() : FeaturePopupStep(GuideKind.Hand)
{
    public override void Arrange()
    {
        if (Button is not { } part)
            return;
        Tutorial.SetSortingLayersForward([], part);
        Guide.ActivateTutorialText(Config, about: part);
    }
}

/// <summary>Taps the icon of the feature that teaches itself, on whichever screen it stands.</summary>
public sealed class FeatureIconStep() : ButtonStep(FindButton, GuideKind.ArrowFromBelow)
{
    private static HomeUIController Home => SceneController.Instance!.MetaContextService!.HomeUIController;
    private static int FeatureID => TutorialController.Instance.SequentialTutorial.Feature?.ID ?? 0;

    public override bool IsOnItsScreen => true;

    /// <summary>The columns at home have neighbours above and below.</summary>
    protected override GuideKind Gesture =>
        Index == TutorialIndex.FeatureIcon && !CurrentGame.IsBoardShown ? GuideKind.ArrowFromTheSide : base.Gesture;

    public override void StepStarted()
    {
        if (CurrentGame.IsBoardShown)
            EventBus<TaskEvent.FocusScrollableItem>.Raise(new(FindOnStrip()!.Node, 0, Force: true));
        else
            Home.FocusToHomeIcon(Home.GetFeatureIcon(FeatureID)!);
    }

    protected override bool HasTarget() => Button is { IsActiveInTree: true };

    private static ScrollableItem? FindOnStrip() => Board.BoardScrollableAreaController.GetFeatureIcon(FeatureID);

    private static Node? FindButton() =>
        CurrentGame.IsBoardShown
            ? FindOnStrip() is FeatureStripIcon icon
                ? icon.Button.Node
                : FindOnStrip()?.Node
            : Home.GetFeatureIcon(FeatureID)?.ButtonRectTransform;
}
