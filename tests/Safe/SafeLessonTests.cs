namespace Tests.SafeTests;

public class SafeLessonTests
{
    [Fact]
    public void The_first_safe_comes_with_an_explanation()
    {
        using var game = new PlayedGame(developer: true, lessons: true);
        Bench.AlsoRun("Safe");
        game.Start();
        game.User.Level = 12;
        foreach (var step in Enum.GetValues<TutorialIndex>().Where(step => step != TutorialIndex.Tutorial_126))
            game.Master.BoardEntity.AddToCompletedTutorials(step, false, false);
        game.SkipIntroductions();
        game.Master.BoardEntity.GetShopEntity().SetStarterPackDisabled();
        game.Reopen();
        if (game.ScreenName == "board")
            game.Tap("HomeButton");
        for (int tries = 0; tries < 12 && game.PopupName != nameof(OrlanSafeMainPopup); tries++)
        {
            game.Step(3);
            if (game.PopupName is not ("none" or nameof(OrlanSafeMainPopup)))
                game.PressKey(Key.Escape);
        }

        game.StepUntil(() => TutorialController.Instance.ActiveIndex == TutorialIndex.Tutorial_126 && game.TakesInput);
        game.Step(1);
        game.Tap("OrlanSafeMainPopup/InfoButton");
        game.Step(3);
        Assert.Equal(nameof(OrlanSafeInfoPopup), game.PopupName);
        game.PressKey(Key.Escape);
        game.Step(1);
        Assert.Equal(nameof(OrlanSafeMainPopup), game.PopupName);
        Assert.True(game.Master.BoardEntity.IsTutorialStepCompleted(126));
    }
}
