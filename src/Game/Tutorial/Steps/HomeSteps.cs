namespace RibbonRoom;

/// <summary>A character at home speaks, page by page, with the screen's buttons out of the way.</summary>
public sealed class CharacterSpeechStep : TutorialStepBase
{
    private const float TextBoxCenterY = -640,
        SecondsBeforeNextStep = 0.5f;

    public override void OnOpened() => CurrentGame.Home?.HideUIForSpeech();

    public override void ShowGuide()
    {
        if (Guide.TextBox.Config != Config)
            Guide.TextBox.Show(Config, TextBoxCenterY);
    }

    public override void OnClosed() => CurrentGame.Home?.ShowUIAfterSpeech(Id);

    public override void OnCompleted() => Tutorial.RequestNextIntroStep(SecondsBeforeNextStep);

    protected override bool HasTarget() => Config.TextBoxText.Count > 0;
}

/// <summary>Presses one of the two big buttons at home. It waits while a makeover has them off the screen.</summary>
public class HomeButtonStep(Func<HomeScreenService, Node> findButton) : ButtonStep(() => findButton(HomeScreen), PointerKind.ArrowFromAbove)
{
    protected static HomeScreenService HomeScreen => SceneController.Instance!.HomeScreenService!;

    public override bool CanBeShownNow() =>
        base.CanBeShownNow()
        && HomeScreen.HomeCanvas.Enabled
        && Camera.CurrentVisibleArea.Contains(TargetButton!.WorldRect.Min)
        && Camera.CurrentVisibleArea.Contains(TargetButton.WorldRect.Max);
}

/// <summary>Opens the makeover list for the first time.</summary>
public sealed class MakeoverListStep() : HomeButtonStep(home => home.MakeoverButtonNode)
{
    public static bool CanAffordMakeover()
    {
        var player = CurrentGame.Player!;
        return Board.BoardData.MetaData.GetActiveTasks(player.Meta).Exists(task => task.CoinAmount <= player.User.Coin);
    }

    public override bool IsCompletedByMerge(BoardItemData? mergedItem = null) => !CanAffordMakeover();
}

/// <summary>Pays for the first makeover.</summary>
public sealed class FirstMakeoverStep() : AssignedButtonStep(PointerKind.ArrowFromBelow)
{
    public override bool IsCompletedByMerge(BoardItemData? mergedItem = null) => !MakeoverListStep.CanAffordMakeover();

    public override void OnOpened() => PopupManager.FindActivePopup<MetaTasksPopup>()?.StartPaymentTutorial();

    /// <summary>The next step waits for the makeover to be seen.</summary>
    public override void OnCompleted() { }
}
