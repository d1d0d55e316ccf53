namespace RibbonRoom;

/// <summary>The player presses a part of a popup during a feature's tutorial. Works on both screens, like the popups.</summary>
public class FeaturePopupStep(PointerKind guide) : AssignedButtonStep(guide)
{
    public override bool IsScreenOfStepShown => true;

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

/// <summary>The heroine explains a part of a popup. The next tap closes the text.</summary>
public sealed class FeatureSpeechStep() : FeaturePopupStep(PointerKind.Hand)
{
    public override void ShowGuide()
    {
        if (TargetButton is not { } part)
            return;
        Tutorial.HighlightAboveDimBackground([], part);
        Guide.ShowText(Config, targetOfText: part);
    }
}

/// <summary>The player taps the feature's icon, on the board or on the home screen.</summary>
public sealed class FeatureIconStep() : ButtonStep(FindButton, PointerKind.ArrowFromBelow)
{
    private static HomeUIController HomeScreen => SceneController.Instance!.HomeScreenService!.HomeUIController;
    private static int FeatureID => TutorialController.Instance.TutorialSequence.Feature?.ID ?? 0;

    public override bool IsScreenOfStepShown => true;

    /// <summary>Icons on the home screen are in columns, so they have neighbors above and below.</summary>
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
