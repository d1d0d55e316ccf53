namespace RibbonRoom;

/// <summary>A character at home speaks, page by page, with the screen's buttons out of the way.</summary>
public sealed class SpeechStep : TutorialStepBase
{
    private const float Middle = -640,
        ButtonsReturnSeconds = 0.5f;

    public override void StepStarted() => CurrentGame.Home?.BeginSpeech();

    public override void Arrange()
    {
        if (Guide.TextBox.Config != Config)
            Guide.TextBox.Show(Config, Middle);
    }

    public override void StepFinished() => CurrentGame.Home?.EndSpeech(Index);

    public override void OnLearned() => Tutorial.OpenTutorialStepIfAny(ButtonsReturnSeconds);

    protected override bool HasTarget() => Config.TextBoxText.Count > 0;
}

/// <summary>Presses one of the two big buttons at home. It waits while a makeover has them off the screen.</summary>
public class HomeButtonStep(Func<HomeScreenService, Node> findButton) : ButtonStep(() => findButton(Home), GuideKind.ArrowFromAbove)
{
    protected static HomeScreenService Home => SceneController.Instance!.MetaContextService!;

    public override bool IsOnStage() =>
        base.IsOnStage()
        && Home.MetaCanvas.Enabled
        && Camera.CurrentView.Contains(Button!.WorldRect.Min)
        && Camera.CurrentView.Contains(Button.WorldRect.Max);
}

/// <summary>Opens the makeover list for the first time.</summary>
public sealed class MakeoverListStep() : HomeButtonStep(home => home.MetaTasksButton)
{
    public static bool CanAffordMakeover()
    {
        var player = CurrentGame.Player!;
        return Board.BoardData.MetaData.GetActiveMetaTaskItems(player.Meta).Exists(task => task.CoinAmount <= player.User.Coin);
    }

    public override bool IsCompleted(BoardItemData? mergedItem = null) => !CanAffordMakeover();
}

/// <summary>Pays for the first makeover.</summary>
public sealed class FirstMakeoverStep() : HandedButtonStep(GuideKind.ArrowFromBelow)
{
    public override bool IsCompleted(BoardItemData? mergedItem = null) => !MakeoverListStep.CanAffordMakeover();

    public override void StepStarted() => PopupManager.GetActivePopup<MetaTasksPopup>()?.PointAtPrice();

    /// <summary>The next step waits for the makeover to be seen.</summary>
    public override void OnLearned() { }
}
