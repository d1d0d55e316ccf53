/*
 * Presses buttons of the debug panel through Game.CallCheat, with inputs written as Name=Value,
 * and checks the state that they leave in the game. Many effects show only after a new start, so
 * the tests restart the game, crash it or reopen its data folder before they look. A few tests
 * call the cheat classes directly instead of pressing a button.
 */
using Tests.PacksTests;
using Tests.ScreensTests;

namespace Tests.CheatsTests;

/// <summary>What the larger buttons of the debug panel leave behind.</summary>
public sealed class OptionTests() : ScreenTest(developer: true)
{
    [Theory]
    [InlineData(2, 12)]
    [InlineData(8, 16)]
    public void AJumpGoesOnWithTasksThatCanBeServed(int from, int to)
    {
        Press("UpdateGameplayLevel", $"SkipToGameplayLevel={from}");
        // The second jump starts from a level that was itself reached by a jump, for example 2 and
        // then 12.
        Press("UpdateGameplayLevel", $"SkipToGameplayLevel={to}");
        Assert.Equal(to, User.Level);
        var player = new SimulatedPlayer(Game);
        // The level number alone would not show that the tasks can be solved, so a simulated
        // player has to complete five.
        player.PlayUntil(() => player.LevelLog.CompletedTaskCount >= 5);
    }

    [Fact]
    public void AnotherInstallVersionIsWhatTheRulesSeeFromTheNextStartOn()
    {
        Press("UpdateInstallVersion", "InstallVersion=2.9.1");
        Game.Restart();
        // The version 2.9.1 becomes the number 291, which rules can compare.
        Assert.Equal(291, (int?)UserAttributes.GetAttribute(UserAttributes.INSTALL_VERSION));
    }

    [Fact]
    public void APlayerIsExchangedForGood()
    {
        Press("LoadLocalBoardData");
        // A crash gives the game no orderly end, so the exchanged player must already have been
        // stored by the button.
        Game.SimulateCrash();
        Game.Start();
        Assert.Equal(12, User.Level);

        Press("ClearPrefs");
        Game.SimulateCrash();
        Game.Start();
        Assert.Equal((1, 0), (User.Level, User.TotalXP));
    }

    [Fact]
    public void WhatATesterGivesHerselfIsReportedAsSuch()
    {
        var reports = new Heard<ReportEvents.XpReceived>();
        PlayerCheats.XPChange(5);
        Assert.Equal(("DP", 5), (Assert.Single(reports).Reason, reports[0].Amount));
    }

    [Fact]
    public void WhoHasChosenNoPopupYetGetsNone()
    {
        var first = new DebugOptions().GenericPopupType;
        DebugPopups.OpenPopup(first);
        DebugPopups.OpenPopupLater(first);
        Settle();
        Assert.Equal("none", Game.PopupName);
    }

    [Fact]
    public void TheLogTellsInPiecesByWhatTheFeaturesWereChosen()
    {
        Game.LogMessages.Clear();
        RemoteFeatures.PrintAttributesAndFeatures();
        Game.RunFor(2);
        var pieces = Game.LogMessages.FindAll(line => line.Contains("Predefined Attributes: "));
        Assert.Contains(pieces, piece => piece.Contains("feature_value_trackers2"));
        Assert.All(pieces, piece => Assert.InRange(piece.Count(letter => letter == '\n'), 1, 16));
        string[] titles = ["Custom Attributes:\n", "Appsflyer Attributes:\n", "Predefined Attributes:\n", " Features:\n"];
        var places = titles.Select(title => Game.LogMessages.FindIndex(line => line.Contains(title)));
        Assert.Equal(places.Order(), places);
        // A missing title has the index -1, which could pass the check of the order: -1, 4, 6, 9
        // is sorted too. This line rules that out.
        Assert.DoesNotContain(-1, places);
    }

    [Fact]
    public void ADayIsSkippedByClosingTheGame()
    {
        Press("UpdateGameplayLevel", "SkipToGameplayLevel=12");
        Game.CallCheat("SetPlayer", "Field=Energy", "Value=20");
        // These values must differ from those of a new day, or the assertion after the restart
        // would prove nothing.
        User.DailyJackpotSpinLevel = 2;
        (User.DailyReward.CheckedInToday, User.DailyReward.TotalProgress) = (true, 3);
        Press("ChangeBothDateOffset", "ChangeDay=1");
        Game.Restart();
        Assert.Equal(
            (CurrentGame.MainBoardData.GetMaxEnergy(), 0, false),
            (User.Energy, User.DailyJackpotSpinLevel, User.DailyReward.CheckedInToday)
        );

        // Energy has to be below its maximum to refill. After the clock goes back a day, 125
        // seconds must still bring one or two points.
        PlayerCheats.EnergyChange(-50);
        Press("ChangeBothDateOffset", "ChangeDay=0");
        var energy = User.Energy;
        Game.RunFor(125);
        Assert.InRange(User.Energy, energy + 1, energy + 2);
    }

    [Fact]
    public void ContentComesFromAnotherHostUntilTheTesterHasEnough()
    {
        using var host = new PackHost().Put("cake", "content/events/cake.json", "1").Publish();
        Press("EnableAddressableQaEnvironment", $"AdressableQaBaseUrl={host.Address}");
        Assert.False(Packs.HasHost);
        Game.Restart();
        Game.RunUntil(() => Packs.Labels.Contains("cake"));

        Press("DisableAddressableQaEnvironment");
        Game.Restart();
        Assert.False(Packs.HasHost);
    }

    [Fact]
    public void AClockThatNobodyCouldPutBackIsRight()
    {
        Press("ChangeBothDateOffset", "ChangeHour=5");
        using var asPlayer = Reopened(developer: false);
        Assert.Equal(Device.UtcNow, DateUtils.GetUtcNow());
    }

    private HeadlessGame Reopened(bool developer)
    {
        // The first game is closed before another one starts on the same data folder.
        Game.Close();
        return new HeadlessGame(Game.DataFolder, isDeveloper: developer).Start();
    }

    private void Press(string button, params string[] inputs) => Game.CallCheat(button, inputs);
}
