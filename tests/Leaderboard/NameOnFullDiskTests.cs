namespace Tests.LeaderboardTests;

public sealed class NameOnFullDiskTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ANameIsRefusedWithoutEndlessWaitingIfTheDiskIsFull(bool isFull)
    {
        using var game = new HeadlessGame();
        HeadlessEngine.EnableFeatures("Leaderboard");
        game.StartAtLevel(9);
        game.GoHomeAndClosePopupsUntil(() => false);
        game.Tap("TrophyButton");
        game.RunFor(2);
        game.Tap("ChangeNamePopup/NameField");
        Keyboard.QueueInput("Rosie77");
        game.RunFor(1);
        if (isFull)
            foreach (var file in Directory.GetFiles($"{game.DataFolder}/town"))
                // A folder in the place of the temporary file makes writing fail.
                Directory.CreateDirectory(file + ".new");
        // With threads, the response arrives some frames later, as in the real game.
        game.RunsJobsOnOtherThreads = true;
        game.Tap("DoneButton");
        game.RunUntil(() => game.AcceptsInput, 60);
        game.RunsJobsOnOtherThreads = false;
        game.RunFor(1);
        Assert.NotEqual("CircularLoadingPopup", game.PopupName);
        Assert.Equal(isFull, game.PopupName == nameof(ChangeNamePopup));
    }
}
