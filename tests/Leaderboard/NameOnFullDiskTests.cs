namespace Tests.LeaderboardTests;

public sealed class NameOnFullDiskTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NamingEnds(bool isFull)
    {
        using var game = new HeadlessGame();
        HeadlessEngine.AlsoRun("Leaderboard");
        game.ReturnAt(9);
        game.ComeHomeTo(() => false);
        game.Tap("TrophyButton");
        game.Step(2);
        game.Tap("ChangeNamePopup/InputField");
        Keyboard.Queue("Rosie77");
        game.Step(1);
        if (isFull)
            foreach (var file in Directory.GetFiles($"{game.DataFolder}/town"))
                Directory.CreateDirectory(file + ".new");
        // As in the real game: the answer comes frames later.
        game.HasThreads = true;
        game.Tap("DoneButton");
        game.StepUntil(() => game.TakesInput, 60);
        game.HasThreads = false;
        game.Step(1);
        Assert.NotEqual("CircularLoadingPopup", game.PopupName);
        Assert.Equal(isFull, game.PopupName == nameof(ChangeNamePopup));
    }
}
