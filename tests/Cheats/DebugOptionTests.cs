/*
 * Presses debug options in a developer's game and checks what remains after a restart, a crash or
 * a change of date. PressButton passes the option's name and inputs to Game.CallCheat, the same
 * entry that cheats use. Tests of stored effects then restart or crash the game before they read
 * the player, the attributes or the content packs. Other tests read the game's log, which
 * LogAttributesAndFeatures clears first so that only new messages count.
 */
using Tests.PacksTests;
using Tests.ScreensTests;

namespace Tests.CheatsTests;

/// <summary>Tests the debug options whose effect lasts.</summary>
public sealed class DebugOptionTests() : ScreenTestBase(developer: true)
{
    /// <param name="startLevel">The player's level before the tested skip. The same option sets this level.</param>
    [Theory]
    [InlineData(2, 12)]
    [InlineData(8, 16)]
    public void TasksCanBeCompletedAfterADebugOptionSkipsLevels(int startLevel, int targetLevel)
    {
        // The second skip starts from a state that the option itself has made, for example from
        // level 2 to level 12.
        SkipToLevel(startLevel);
        SkipToLevel(targetLevel);
        Assert.Equal(targetLevel, User.Level);
        var player = new SimulatedPlayer(Game);
        player.PlayUntil(() => player.PlayerLevelLog.CompletedTaskCount >= 5);

        void SkipToLevel(int level) => PressButton("UpdateGameplayLevel", $"SkipToGameplayLevel={level}");
    }

    [Fact]
    public void FeatureRulesUseAChangedInstallVersionAfterARestart()
    {
        PressButton("UpdateInstallVersion", "InstallVersion=2.9.1");
        Game.Restart();
        // Feature rules compare versions as whole numbers, such as 291.
        Assert.Equal(291, (int?)UserAttributes.Current.GetAttribute(UserAttributes.INSTALL_VERSION));
    }

    [Fact]
    public void AReplacedSaveIsStillThereAfterACrash()
    {
        const int LevelOfTestPlayer = 12;
        PressButton("LoadLocalBoardData");
        // The crash follows the button directly, without an orderly restart, so the option must
        // already have stored the new save by then.
        CrashAndStart();
        Assert.Equal(LevelOfTestPlayer, User.Level);

        PressButton("ClearPrefs");
        CrashAndStart();
        Assert.Equal(1, User.Level);
        Assert.Equal(0, User.TotalXP);

        void CrashAndStart()
        {
            Game.SimulateCrash();
            Game.Start();
        }
    }

    [Fact]
    public void ExperienceFromACheatIsReportedWithTheReasonOfTheDebugPanel()
    {
        // The recorder is created before the cheat runs so that it catches the event.
        var reports = new RecordedBusEvents<AnalyticsEvents.XpReceived>();
        PlayerCheats.XPChange(5);
        var report = Assert.Single(reports);
        Assert.Equal("DP", report.Reason);
        Assert.Equal(5, report.Amount);
    }

    [Fact]
    public void TheDebugPanelOpensNoPopupBeforeTheDeveloperHasChosenAPopupType()
    {
        // Nothing is chosen in these new options, so opening a popup at once and queueing one must
        // both do nothing and throw nothing.
        var options = new DebugOptions();
        options.OpenGenericPopup();
        options.EnqueueGenericPopup();
        WaitUntilIdle();
        Assert.Equal("none", Game.PopupName);
    }

    [Fact]
    public void PlayerAttributesAreLoggedInGroupsBeforeTheListOfFeatures()
    {
        LogAttributesAndFeatures();
        string[] titles = ["Custom Attributes:\n", "Appsflyer Attributes:\n", "Predefined Attributes:\n", " Features:\n"];
        var positionsInLog = titles.Select(title => Game.LogMessages.FindIndex(line => line.Contains(title)));
        const int NotFound = -1;
        // This check is needed besides the order check: FindIndex returns -1 for a missing title,
        // and positions such as -1, 4, 9, 12 would still count as sorted.
        Assert.DoesNotContain(NotFound, positionsInLog);
        Assert.Equal(positionsInLog.Order(), positionsInLog);
    }

    [Fact]
    public void ALongPlayerAttributeIsLoggedInSeveralShortMessages()
    {
        const int MaxLinesPerMessage = 16;
        // The number after the attribute's name marks the second message, so finding it proves
        // that the attribute was split.
        const string SecondMessageOfLongAttribute = UserAttributes.CONFIG_VALUE_SOURCES + "2";
        LogAttributesAndFeatures();
        var messages = Game.LogMessages.FindAll(line => line.Contains("Predefined Attributes: "));
        Assert.Contains(messages, message => message.Contains(SecondMessageOfLongAttribute));
        Assert.All(messages, message => Assert.InRange(message.Count(letter => letter == '\n'), 1, MaxLinesPerMessage));
    }

    private void LogAttributesAndFeatures()
    {
        Game.LogMessages.Clear();
        RemoteConfigLog.LogAttributesAndFeatures();
        // The game runs on for two seconds so that messages logged in later frames are collected
        // too.
        Game.RunFor(2);
    }

    [Fact]
    public void EnergyIsFullAndDailyFeaturesStartAgainAfterTheDateOptionIsSetToTomorrow()
    {
        PressButton("UpdateGameplayLevel", "SkipToGameplayLevel=12");
        // Energy, spin level and check-in get values that differ from those of a new day,
        // otherwise the checks would pass without any reset.
        Game.CallCheat("SetPlayer", "Field=Energy", "Value=20");
        User.DailyJackpotSpinLevel = 2;
        (User.DailyReward.CheckedInToday, User.DailyReward.TotalProgress) = (true, 3);
        PressButton("ChangeBothDateOffset", "ChangeDay=1");
        // The values are read only after a restart, so the new date must have been stored.
        Game.Restart();
        Assert.Equal(CurrentGame.MainBoardData.GetMaxEnergy(), User.Energy);
        Assert.Equal(0, User.DailyJackpotSpinLevel);
        Assert.False(User.DailyReward.CheckedInToday);
    }

    [Fact]
    public void EnergyIsStillRefilledAfterTheDateOptionIsResetToToday()
    {
        SetDateOption(daysFromToday: 1);
        Game.Restart();
        // Energy is spent while the clock shows tomorrow, which ties the next refill to that later
        // time. Energy must also be below its maximum, or no refill would be due.
        UseSomeEnergy();
        // The next refill is scheduled for tomorrow, but must come today.
        SetDateOption(daysFromToday: 0);
        var energy = User.Energy;
        const int SecondsForOneOrTwoEnergy = 125;
        Game.RunFor(SecondsForOneOrTwoEnergy);
        // Either one or two refills fit, because part of the current interval may already be over
        // when the measurement starts.
        Assert.InRange(User.Energy, energy + 1, energy + 2);

        void SetDateOption(int daysFromToday) => PressButton("ChangeBothDateOffset", $"ChangeDay={daysFromToday}");

        static void UseSomeEnergy() => PlayerCheats.EnergyChange(-50);
    }

    [Fact]
    public void ContentIsDownloadedFromAnotherHostOnlyWhileTheHostOptionIsOn()
    {
        // The host must stay alive through the restart that downloads from it, so it is disposed
        // only at the end of the test.
        using var host = new ContentPackHost().AddFile("cake", "content/events/cake.json", "1").PublishPacks();
        PressButton("EnableAddressableQaEnvironment", $"AdressableQaBaseUrl={host.Url}");
        // The option applies from the next start on.
        Assert.False(ContentPacks.HasDownloadHost);
        Game.Restart();
        // The pack's label may arrive some time after the start, so the test waits for it.
        Game.RunUntil(() => ContentPacks.PackLabels.Contains("cake"));

        PressButton("DisableAddressableQaEnvironment");
        Game.Restart();
        Assert.False(ContentPacks.HasDownloadHost);
    }

    [Fact]
    public void TheDateOptionHasNoEffectForPlayersWithoutTheDebugPanel()
    {
        PressButton("ChangeBothDateOffset", "ChangeHour=5");
        // The second game starts on the same data folder, so the stored shift of five hours is
        // there and only the developer flag differs.
        using var gameOfPlayer = RestartGame(isDeveloper: false);
        Assert.Equal(Device.UtcNow, DateUtils.GetUtcNow());
    }

    /// <summary>
    /// The running game is closed before another one opens its data folder. The caller owns the
    /// returned game and must dispose it.
    /// </summary>
    private HeadlessGame RestartGame(bool isDeveloper)
    {
        Game.Close();
        return new HeadlessGame(Game.DataFolder, isDeveloper: isDeveloper).Start();
    }

    private void PressButton(string button, params string[] inputs) => Game.CallCheat(button, inputs);
}
