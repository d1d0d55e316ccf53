namespace RibbonRoom;

/// <summary>The player presses a part of a popup during a feature's tutorial.</summary>
public class FeaturePopupTutorialStep(TutorialHandOrArrow handOrArrow) : ButtonSetByCallerTutorialStep(handOrArrow)
{
    public override bool IsRequiredScreenShown => true;

    protected override Node? TargetButton => base.TargetButton ?? FindTargetInPopup();

    private Node? FindTargetInPopup()
    {
        var feature = Tutorial.FeatureTutorialSequence.Feature;
        if (feature == null)
            return null;
        var popup = PopupManager.FindPopupInTopLayer<BasePopup>();
        var tutorialPopup = popup?.Node.GetComponentInChildren<IPopupWithTutorial>();
        return tutorialPopup?.FindNodeForTutorialStep(feature, Config.Index);
    }
}

/// <summary>The heroine explains a part of a popup. The next tap closes the text.</summary>
public sealed class FeatureSpeechTutorialStep() : FeaturePopupTutorialStep(TutorialHandOrArrow.Hand)
{
    public override void ShowInstructions()
    {
        if (TargetButton is not { } part)
            return;
        Highlights.Add([], part);
        Overlay.ShowText(Config, targetOfText: part);
    }
}

/// <summary>The player taps the feature's icon.</summary>
public sealed class FeatureIconTutorialStep() : ButtonTutorialStep(FindFeatureIconButton, TutorialHandOrArrow.ArrowFromBelow)
{
    private static HomeIcons HomeIcons => CurrentGame.HomeUI!.Icons;
    private static int FeatureID => TutorialController.Instance.FeatureTutorialSequence.Feature?.ID ?? 0;

    public override bool IsRequiredScreenShown => true;

    /// <summary>
    /// On the home screen, the arrow comes from the side, because there are other icons above and below the feature's icon.
    /// </summary>
    protected override TutorialHandOrArrow HandOrArrow =>
        Id == TutorialStepId.FeatureIcon && !CurrentGame.IsBoardShown ? TutorialHandOrArrow.ArrowFromTheSide : base.HandOrArrow;

    public override void OnOpened()
    {
        if (CurrentGame.IsBoardShown)
            CurrentGame.TaskStrip?.ScrollToEntry(FindIconOnTaskStrip()!.Node, ignoresTutorial: true);
        else
            HomeIcons.IconColumns.ScrollToIcon(HomeIcons.FindFeatureIcon(FeatureID)!);
    }

    protected override bool HasTargetOnScreen() => TargetButton is { IsActiveInTree: true };

    private static TaskStripEntry? FindIconOnTaskStrip() => CurrentGame.TaskStrip!.Icons.FindFeatureIcon(FeatureID);

    private static Node? FindFeatureIconButton()
    {
        if (!CurrentGame.IsBoardShown)
            return HomeIcons.FindFeatureIcon(FeatureID)?.ButtonNode;
        var icon = FindIconOnTaskStrip();
        return icon is FeatureTaskStripIcon iconWithButton ? iconWithButton.Button.Node : icon?.Node;
    }
}
