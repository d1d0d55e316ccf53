namespace RibbonRoom;

/// <summary>Presses a part of a popup in a feature's sequence. Popups may open on both screens, and so may this.</summary>
public class FeaturePopupStep(PointerKind guide) : AssignedButtonStep(guide)
{
    public override bool IsScreenShown => true;

    protected override Node? TargetButton => base.TargetButton ?? FindTargetInPopup();

    private Node? FindTargetInPopup()
    {
        var feature = Tutorial.TutorialSequence.Feature;
        if (feature == null)
            return null;
        var popup = PopupManager.FindTopLayerPopup<BasePopup>();
        var tutorialPopup = popup?.Node.GetComponentInChildren<ITutorialPopup>();
        return tutorialPopup?.GetTutorialTarget(feature, Config.Index);
    }
}

/// <summary>The heroine speaks of a part of a popup, and goes on with the next tap.</summary>
public sealed class FeatureSpeechStep() : FeaturePopupStep(PointerKind.Hand)
{
    public override void ShowGuide()
    {
        if (TargetButton is not { } part)
            return;
        Tutorial.RaiseAboveDimBackground([], part);
        Guide.ShowText(Config, targetOfText: part);
    }
}

/// <summary>Taps the icon of the feature that teaches itself, on whichever screen it stands.</summary>
public sealed class FeatureIconStep() : ButtonStep(FindButton, PointerKind.ArrowFromBelow)
{
    private static HomeUIController HomeScreen => SceneController.Instance!.HomeScreenService!.HomeUIController;
    private static int FeatureID => TutorialController.Instance.TutorialSequence.Feature?.ID ?? 0;

    public override bool IsScreenShown => true;

    /// <summary>The columns at home have neighbours above and below.</summary>
    protected override PointerKind PointerKind =>
        Id == TutorialStepId.FeatureIcon && !CurrentGame.IsBoardShown ? PointerKind.ArrowFromTheSide : base.PointerKind;

    public override void OnOpened()
    {
        if (CurrentGame.IsBoardShown)
            EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new(FindIconOnTaskStrip()!.Node, 0, IsForced: true));
        else
            HomeScreen.ScrollToHomeIcon(HomeScreen.FindFeatureIcon(FeatureID)!);
    }

    protected override bool HasTarget() => TargetButton is { IsActiveInTree: true };

    private static TaskStripElement? FindIconOnTaskStrip() => Board.TaskStripController.FindFeatureIcon(FeatureID);

    private static Node? FindButton()
    {
        if (!CurrentGame.IsBoardShown)
            return HomeScreen.FindFeatureIcon(FeatureID)?.ButtonNode;
        var icon = FindIconOnTaskStrip();
        return icon is FeatureTaskStripIcon iconWithButton ? iconWithButton.Button.Node : icon?.Node;
    }
}
