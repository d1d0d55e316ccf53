/*
 * Confirms a new player name once with the server's files blocked and once with them writable.
 * Both tests type the name first and confirm it last, so the failing case can block the files in
 * between, after the game has already started. The popup left at the end shows the outcome: the
 * name popup remains after a refusal.
 */
namespace Tests.LeaderboardTests;

public sealed class NicknameOnFullDiskTests
{
    [Fact]
    public void ANameIsRefusedWithoutEndlessWaitingIfTheDiskIsFull()
    {
        using var game = new HeadlessGame();
        TypeNewName(game);
        PreventWritingOfServerFiles();
        ConfirmNameAndWait(game);
        Assert.Equal(nameof(ChangeNamePopup), game.PopupName);

        // A folder in the place of the temporary file makes writing fail.
        void PreventWritingOfServerFiles()
        {
            // A file "a" is blocked by a folder "a.new". Files have to exist by now, or nothing
            // gets blocked.
            foreach (var file in Directory.GetFiles($"{game.DataFolder}/town"))
                Directory.CreateDirectory(file + ".new");
        }
    }

    [Fact]
    public void ANameIsAcceptedIfTheDiskHasFreeSpace()
    {
        using var game = new HeadlessGame();
        TypeNewName(game);
        ConfirmNameAndWait(game);
        Assert.NotEqual(nameof(ChangeNamePopup), game.PopupName);
    }

    private static void TypeNewName(HeadlessGame game)
    {
        HeadlessGame.EnableGameFeatures("Leaderboard");
        game.StartAtLevel(9);
        game.GoHomeAndClosePopupsUntil(() => false);
        game.Tap("TrophyButton");
        game.RunFor(2);
        game.Tap("ChangeNamePopup/NameField");
        Keyboard.QueueInput("Rosie77");
        game.RunFor(1);
    }

    private static void ConfirmNameAndWait(HeadlessGame game)
    {
        // With jobs on other threads, the server's response arrives some frames later.
        game.RunsJobsOnOtherThreads = true;
        game.Tap("DoneButton");
        game.RunUntil(() => game.AcceptsInput, 60);
        game.RunsJobsOnOtherThreads = false;
        game.RunFor(1);
        // The success test would otherwise also pass with the loading popup still open.
        Assert.NotEqual("CircularLoadingPopup", game.PopupName);
    }
}
