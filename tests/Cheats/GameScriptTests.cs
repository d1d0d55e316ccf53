/*
 * Drives a HeadlessGame through GameScriptRunner, whose commands stand in one string and are
 * separated by semicolons. One test brings the game into a situation and checks that home and
 * board both end on their own screen with no popup and free input. The others provoke failures and
 * check that the HeadlessGameException names the cause.
 */
namespace Tests.CheatsTests;

/// <summary>Scripts reach a known screen with one command, and explain what went wrong.</summary>
public sealed class GameScriptTests
{
    [Theory]
    [InlineData("equip 16 3", "board; tap EnergyPanel; step 1")]
    [InlineData("equip 16 3", "home; tap PrizeWheelIcon; step 1")]
    [InlineData("equip 16 3", "cheat ShowStory")]
    [InlineData("makeover 1 2", "home; tap TaskButton")]
    [InlineData("lessons; close; start", "step 1")]
    public void HomeAndBoardCloseWhateverIsOpen(string situation, string commands)
    {
        using var game = new HeadlessGame();
        var script = new GameScriptRunner(game, TextWriter.Null);
        script.RunCommands($"start; {situation}; {commands}");

        script.RunCommands("home; status; expect screen home popup none input free");
        // The commands run a second time, now from home, so that board too has to deal with what
        // they leave behind, such as the popup of EnergyPanel.
        script.RunCommands($"{commands}; board; status; expect screen board popup none input free");
    }

    [Fact]
    public void AWaitInVainNamesWhatCoveredTheTappedButton()
    {
        using var game = new HeadlessGame();
        new GameScriptRunner(game, TextWriter.Null).RunCommands("start; equip 16 3; board; tap EnergyPanel; step 1");
        // The popup still covers the button, so the tap is lost and the wait below runs out after
        // its one second.
        game.Tap("HomeButton");
        var failure = Assert.Throws<HeadlessGameException>(() => game.RunUntil(() => game.ScreenName == "home", timeoutSeconds: 1));
        Assert.Contains("The last tap did not reach 'HomeButton', because MainScene/PopupContainer/", failure.Message);
    }

    [Theory]
    [InlineData("service publish qr_energy_refil_config {}", "Did you mean qr_energy_refill_config?")]
    [InlineData(
        "service publish qr_energy_refill_config {\"InitalCost\":12}",
        "InitalCost: there is no such member: did you mean InitialCost?"
    )]
    [InlineData("equip 16 3; board; tap EnergyPanel; step 1; tap HomeButton", "'HomeButton' cannot be touched, because ")]
    public void AFailedCommandNamesItsMistake(string commands, string expectedError)
    {
        using var game = new HeadlessGame();
        var script = new GameScriptRunner(game, TextWriter.Null);
        var failure = Assert.Throws<HeadlessGameException>(() => script.RunCommands($"start; {commands}"));
        Assert.Contains(expectedError, failure.Message);
    }
}
