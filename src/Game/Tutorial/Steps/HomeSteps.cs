namespace RibbonRoom;

/// <summary>A character speaks on the home screen, page by page. The screen's buttons are hidden meanwhile.</summary>
public sealed class CharacterSpeechTutorialStep : TutorialStepBase
{
    private const float TextBoxCenterY = -640,
        SecondsBeforeNextStep = 0.5f;

    public override void OnOpened() => CurrentGame.HomeUI?.HideUI().FireAndForget();

    public override void ShowInstructions()
    {
        if (Overlay.TextBox.Config != Config)
            Overlay.TextBox.Show(Config, TextBoxCenterY);
    }

    public override void OnClosed()
    {
        CurrentGame.HomeUI?.ShowUI().FireAndForget();
        if (Id == TutorialStepId.CharacterLovesRoom && CurrentGame.MainBoardData.MakeoverData.CanAffordTask(PlayerSave))
            MakeoverTaskPopup.Open(isAutomatic: true);
    }

    public override void OnCompleted() => Tutorial.Selector.RequestNextIntroStep(SecondsBeforeNextStep);

    protected override bool HasTargetOnScreen() => Config.TextBoxText.Count > 0;
}

/// <summary>The player presses one of the two large buttons of the home screen. The step waits while a makeover hides them.</summary>
public class HomeScreenButtonTutorialStep(Func<HomeScreenService, Node> findButton)
    : ButtonTutorialStep(() => findButton(HomeScreen), TutorialHandOrArrow.ArrowFromAbove)
{
    protected static HomeScreenService HomeScreen => BoardSceneController.Instance!.HomeScreenService!;

    public override bool CanBeShownNow() =>
        base.CanBeShownNow()
        && HomeScreen.HomeCanvas.Enabled
        && Camera.CurrentVisibleArea.Contains(TargetButton!.WorldRect.Min)
        && Camera.CurrentVisibleArea.Contains(TargetButton.WorldRect.Max);
}

/// <summary>The player opens the makeover list for the first time.</summary>
public sealed class MakeoverListTutorialStep() : HomeScreenButtonTutorialStep(home => home.MakeoverButtonNode)
{
    public static bool CanAffordMakeover() => Board.BoardData.MakeoverData.CanAffordTask(PlayerSave);

    public override bool IsCompletedByMerge(BoardItemData? mergedItem = null) => !CanAffordMakeover();

    public override void OnCompletedWithoutBeingShown() => Tutorial.Selector.RequestNextIntroStep();
}

/// <summary>The player pays for the first makeover.</summary>
public sealed class FirstMakeoverTutorialStep() : ButtonSetByCallerTutorialStep(TutorialHandOrArrow.ArrowFromBelow)
{
    public override bool IsCompletedByMerge(BoardItemData? mergedItem = null) => !MakeoverListTutorialStep.CanAffordMakeover();

    /// <summary>The player can't close the popup before paying.</summary>
    public override void OnOpened()
    {
        if (PopupManager.FindActivePopup<MakeoverTaskPopup>() is not { } popup)
            return;
        popup.CloseButton.Enabled = false;
        SetTargetButtonOrItem(popup.PayButton);
    }

    /// <summary>Requests no next step, because the player must see the makeover first.</summary>
    public override void OnCompleted() { }
}
