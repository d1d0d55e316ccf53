/*
 * Checks starts and restarts of the game: how long they take, what happens when a step throws,
 * which state survives, and what is reported and shown meanwhile. HeadlessGame offers several
 * kinds: Start and Restart run the startup of a process, GameRestart.RestartApp restarts inside
 * it, and MinimizeWindowFor simulates an absence. Overrides, fake services and log listeners have
 * to be set between the constructor and Start, because the start itself reads or triggers them.
 * Recorders of bus events are created after the first start, so they contain only what follows.
 * Many tests end with MergeTwoItems, which shows that the board really accepts input.
 */
using System.Runtime.CompilerServices;

namespace Tests.StartupTests;

public sealed class GameStartTests
{
    /// <summary>
    /// Long enough for the game to begin a new session when the player returns.
    /// </summary>
    private const int FiveHoursInSeconds = 5 * 3600;

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ANewPlayerSeesTheBoardWithinTwoAndAHalfSeconds(bool isOnline)
    {
        const double SecondsOfLogo = 0.6;
        using var game = new HeadlessGame();
        Device.IsOnline = isOnline;
        game.Start();

        // The lower limit fails if the logo is cut short, the upper one if the start waits for
        // something. The same limits apply offline, so a missing connection may not cost extra
        // time.
        Assert.InRange(Time.GameSeconds, SecondsOfLogo, 2.5);
        Assert.Equal(ScreenType.Gameplay, BoardSceneController.Instance!.ScreenNavigator.CurrentScreen);
        Assert.True(game.GameRoot.Progress.IsFirstSession);
        // This line has to be present, or else the next check would also pass with an empty log.
        Assert.Contains(game.LogMessages, line => line.Contains("MasterInitMain OVERALL TOTAL"));
        Assert.DoesNotContain(game.LogMessages, line => line.Contains("FinalizeMasterInit[") || line.Contains("and is skipped"));
        game.MergeTwoItems();
    }

    [Fact]
    public void AllFeaturesInitializeInANewPlayersFirstSession()
    {
        using var game = new HeadlessGame();
        const string AllFeatures = "";
        // Set before Start, because the features are initialized during it.
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = AllFeatures;
        HeadlessGame.SetPaymentStoreEnabled(true);
        game.Start();
        Assert.DoesNotContain(game.LogMessages, line => line.Contains("Initialize Error"));
        // Proves that features were initialized at all.
        Assert.NotNull(GemSafeHandler.Current);
        Assert.NotNull(EndlessTreasureHandler.Current);
    }

    [Fact]
    public void ASecondGameRootRemovesItself()
    {
        using var game = new HeadlessGame().Start();
        // The count is taken before the second root exists. If it is equal afterwards, the
        // children of that root are gone too, not only the root itself.
        var (firstGameRoot, nodesBefore) = (game.GameRoot, Node.AliveNodeCount);

        var secondGameRoot = ViewFactory.Create("GameRoot");

        Assert.True(secondGameRoot.IsDestroyed);
        Assert.Equal(nodesBefore, Node.AliveNodeCount);
        Assert.Same(firstGameRoot, game.GameRoot);
    }

    [Fact]
    public void AnExceptionDuringInitializationDoesNotBlockTheStart()
    {
        using var game = new HeadlessGame();
        // The exception has no message of its own, so the logged error is recognized by the method
        // name in its stack trace. Renaming the local function is harmless thanks to nameof.
        game.ExpectedErrorText = nameof(ThrowDuringInitialization);
        // The listener runs inside the call that writes the log line, so the exception arises at
        // exactly that place of the initialization. If the text of the log line changes, nothing
        // is thrown and Assert.Single fails.
        Log.LineWritten += ThrowDuringInitialization;
        game.Start();

        Assert.Contains("MasterInit exception", Assert.Single(game.LoggedExpectedErrors));
        game.MergeTwoItems();

        static void ThrowDuringInitialization(string line)
        {
            if (line.Contains("MasterInit WaitForAnalyticsEntity"))
                throw new InvalidOperationException();
        }
    }

    [Fact]
    public void IfTheFirstSceneCannotBeLoadedTheGameStartsAgain()
    {
        using var game = new HeadlessGame();
        game.ExpectedErrorText = nameof(ThrowAtFirstScene);
        // The restart removes this listener.
        Log.LineWritten += ThrowAtFirstScene;
        // Covers both the failed attempt and the one after it. If the listener stayed, the second
        // attempt would fail in the same way.
        game.Start();

        Assert.Contains("The game could not start", Assert.Single(game.LoggedExpectedErrors));
        game.MergeTwoItems();

        static void ThrowAtFirstScene(string line)
        {
            if (line.Contains("Trigger: StartSceneLoading"))
                throw new InvalidOperationException();
        }
    }

    [Fact]
    public void ASaveWithoutAPlayerStartsANewGameAndOffersSupport()
    {
        const string SupportButton = "RecoveredSavePopup/CreamButton",
            ContinueButton = "RecoveredSavePopup/GreenButton";
        using var game = new HeadlessGame();
        // Valid JSON without a player: the save can be parsed, but contains nothing to continue
        // from. It has to be stored before Start looks for a save.
        KeyValueStore.SetString("BoardController", "{}");
        game.Start();
        Assert.True(game.GameRoot.Progress.IsFirstSession);
        game.RunFor(1);
        Assert.Equal(Localizer.GetText("key_lost_save_desc"), PopupManager.FindActivePopup<RecoveredSavePopup>()!.DescriptionText.Text);

        var openedUrls = new List<string>();
        // Collects the address instead of opening a mail program on the machine that runs the
        // tests.
        Device.UrlOpener = openedUrls.Add;
        game.Tap(SupportButton);
        Assert.StartsWith("mailto:", Assert.Single(openedUrls));

        // The button belongs to the same popup, so this also requires that asking for support has
        // not closed it.
        game.Tap(ContinueButton);
        game.RunFor(1);
        game.MergeTwoItems();
    }

    [Fact]
    public void RestartsInsideTheGameKeepTheBoardAndTheSessionAndLoadNewConfig()
    {
        using var game = new HeadlessGame();
        var services = game.StartFakeOnlineServices();
        game.Start();
        var sessionCount = Installation.SavedData!.SessionCount;
        // The first restart must leave nothing behind that disturbs the second one.
        for (var round = 0; round < 2; round++)
        {
            game.MergeTwoItems();
            var cells = game.ItemsOnBoardAsText;
            // The value is 31 in the first round and 32 in the second, so the second round cannot
            // pass with config left over from the first.
            var newConfigValue = 31 + round;
            services.PublishRemoteFeature(RemoteFeatures.EnergyPerRewardedAd.Key, newConfigValue);
            game.GameRoot.GameRestart.RestartApp();
            game.RunUntilIdle();

            Assert.Equal(cells, game.ItemsOnBoardAsText);
            // Compares references: after the restart the board must work on the current save
            // object, or merges would change one that is no longer in use.
            Assert.Same(game.GameRoot.PlayerSave, game.Board.PlayerSave);
            Assert.Equal(sessionCount, Installation.SavedData!.SessionCount);
            Assert.Equal(newConfigValue, RemoteFeatures.EnergyPerRewardedAd.Value);
        }
        game.MergeTwoItems();
    }

    /// <summary>Changing the language restarts the game inside the same process.</summary>
    [Fact]
    public void ARestartInsideTheGameContinuesTheSessionWithItsLimits()
    {
        const int BubblePinUses = 3,
            ShortTasks = 2;
        using var game = new HeadlessGame();
        var journal = game.StartAnalyticsReportJournal();
        game.StartAtLevel(9);
        game.RunFor(60);
        var sessionsBefore = Installation.SavedData!.SessionCount;
        CurrentGame.ProgramSession.PoppedBubbleCount = BubblePinUses;
        CurrentGame.ProgramSession.PlayerSession.AddedShortTaskCount = ShortTasks;
        // TryMarkPopupSeen marks and answers in one call: true for the first time in a session,
        // false afterwards. This call uses up the first time, so the one after the restart must
        // return false.
        var isFirstEnergyPopupOfSession = PopupManager.AutoPopupRules.TryMarkPopupSeen(typeof(EnergyPopup));
        Assert.True(isFirstEnergyPopupOfSession);
        // Reading moves the journal forward. Without this call, the reports of the first start
        // would appear in the final check, which expects none.
        SkipReportsOfFirstStart();
        game.GameRoot.GameRestart.RestartApp();
        game.RunUntilIdle();
        game.RunFor(2);

        Assert.Equal(sessionsBefore, Installation.SavedData!.SessionCount);
        Assert.Equal(BubblePinUses, CurrentGame.ProgramSession.PoppedBubbleCount);
        Assert.Equal(ShortTasks, CurrentGame.ProgramSession.PlayerSession.AddedShortTaskCount);
        isFirstEnergyPopupOfSession = PopupManager.AutoPopupRules.TryMarkPopupSeen(typeof(EnergyPopup));
        Assert.False(isFirstEnergyPopupOfSession);
        // The 60 seconds before the restart must still count. A session that began anew would have
        // lasted only for the restart and the 2 seconds after it.
        Assert.InRange(CurrentGame.ProgramSession.DurationSeconds, 60, 80);
        // Sent only once in each session.
        Assert.Empty(journal.GetReportsSinceLastCall("session_start_summary", "board_items"));

        void SkipReportsOfFirstStart() => journal.GetReportsSinceLastCall();
    }

    [Fact]
    public void ReturningAfterHoursResetsTheLimitsOfTheSession()
    {
        using var game = new HeadlessGame();
        game.StartAtLevel(9);
        var sessionsBefore = Installation.SavedData!.SessionCount;
        CurrentGame.ProgramSession.PoppedBubbleCount = 3;
        var isFirstEnergyPopupOfSession = PopupManager.AutoPopupRules.TryMarkPopupSeen(typeof(EnergyPopup));
        Assert.True(isFirstEnergyPopupOfSession);

        // In contrast to a restart inside the game, this absence counts as a new session: the
        // session count rises by one, and the bubble counter and the popup marks start afresh.
        game.MinimizeWindowFor(FiveHoursInSeconds);

        Assert.Equal(sessionsBefore + 1, Installation.SavedData!.SessionCount);
        Assert.Equal(0, CurrentGame.ProgramSession.PoppedBubbleCount);
        isFirstEnergyPopupOfSession = PopupManager.AutoPopupRules.TryMarkPopupSeen(typeof(EnergyPopup));
        Assert.True(isFirstEnergyPopupOfSession);
    }

    [Theory]
    [InlineData("board")]
    [InlineData("home")]
    public void ARestartInsideTheGameFreesTheMemoryOfTheOldSave(string screen)
    {
        using var game = new HeadlessGame();
        // Each popup is opened and closed once before the check, so that references which popups
        // leave behind are found as well.
        OpenAllPopups();
        // Neither the node that was last below the pointer nor the last search for a node may keep the old save in memory.
        MovePointerOutOfWindow();
        Pointer.HitTest(Screen.Size / 2);

        // A weak reference lets the test watch the save without keeping it alive.
        var oldSave = GetCurrentSave();
        game.GameRoot.GameRestart.RestartApp();
        game.RunUntilIdle();
        game.RunFor(5);
        GC.Collect();
        // If the save has survived the collection, the failure message shows the chain of
        // references from a static field, which leads to the code that still holds it.
        if (oldSave.Target is { } saveInMemory)
            Assert.Fail(ObjectReferencePathFinder.DescribePathFromStaticFieldTo(saveInMemory));

        void MovePointerOutOfWindow()
        {
            Pointer.QueueAction(PointerAction.Move, new(-1, -1));
            game.RunFor(1);
        }

        // Locals of the test method are not released before its end.
        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference GetCurrentSave() => new(game.GameRoot.PlayerSave);

        [MethodImpl(MethodImplOptions.NoInlining)]
        void OpenAllPopups()
        {
            // ToList completes the list before the first popup opens, so opening and closing
            // cannot disturb the enumeration.
            foreach (var (_, open) in game.StartWithAllFeaturesAndGetPopups(screen).ToList())
            {
                open();
                game.RunFor(2);
                game.CloseAllPopups();
            }
        }
    }

    /// <summary>The game restarts while the leaderboard is open, so its closing animation cannot play.</summary>
    [Fact]
    public void ReturningAfterHoursFreesTheMemoryOfTheOpenPopup()
    {
        using var game = new HeadlessGame();
        game.StartAtLevel(9);
        var leaderboard = OpenLeaderboard();
        game.MinimizeWindowFor(FiveHoursInSeconds);
        game.RunUntilIdle();
        GC.Collect();
        if (leaderboard.Target is { } popupInMemory)
            Assert.Fail(ObjectReferencePathFinder.DescribePathFromStaticFieldTo(popupInMemory));

        // The strong reference to the popup exists only inside this method. If it were inlined,
        // the caller could keep the popup alive and the test would fail without a leak.
        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference OpenLeaderboard()
        {
            // Keeps the question for the player's name away, since the leaderboard must be the
            // single active popup below.
            game.GameRoot.BackendAccountController.StopAskingForPlayerName();
            PopupManager.Open<LeaderboardPopup>();
            game.RunFor(2);
            return new(Assert.IsType<LeaderboardPopup>(Assert.Single(PopupManager.GetActivePopups())));
        }
    }

    [Fact]
    public void TheEscapeKeyLeadsFromTheBoardToTheHomeScreenAndThenToTheQuitPopup()
    {
        using var game = new HeadlessGame().Start();
        game.PressKey(Key.Escape);
        // This moment lies in the middle of the change of screens, when the loading screen is
        // shown and input is blocked.
        game.RunFor(0.6f);
        Assert.True(game.GameRoot.IsLoadingScreenActive());
        Assert.True(Pointer.IsBlocked);
        game.RunUntilIdle();
        Assert.False(CurrentGame.IsBoardShown);

        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal("QuitPopup", game.PopupName);
        // With the popup open, the same key closes it instead of leading further.
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.False(PopupManager.IsAnyPopupActive());
    }

    [Fact]
    public void TheCurtainIsClosedWhenTheBoardAppearsBehindIt()
    {
        const float PositionOfClosedCurtain = 0;
        using var game = new HeadlessGame().Start();
        GoHome();
        game.Tap("PlayButtonView");
        // Stops as soon as the board is shown. RunUntilIdle would return only after the loading
        // screen has gone, too late to see the closed curtain.
        game.RunUntil(() => CurrentGame.IsBoardShown);
        Assert.Equal(PositionOfClosedCurtain, game.GameRoot.LoadingScreenController.LeftCurtain.AnchoredPosition.X, 0.01f);

        game.RunUntilIdle();
        game.MergeTwoItems();

        void GoHome()
        {
            game.PressKey(Key.Escape);
            // RunUntilIdle returns at once while no loading screen is active, so the change of
            // screens needs time to begin first.
            game.RunFor(0.6f);
            game.RunUntilIdle();
        }
    }

    [Fact]
    public void TheDurationOfEachConfigLoadingStepIsReported()
    {
        using var game = new HeadlessGame().Start();
        var reports = new RecordedBusEvents<AnalyticsEvents.ConfigLoadingStepsFinished>();
        var reporter = new StartupStepReporter();
        // No step has finished yet.
        reporter.OnFetchedConfigDefinitionsApplied();
        // Enum.GetValues sorts by number, so these are the two phases with the highest values.
        var steps = Enum.GetValues<ConfigFetchPhase>().TakeLast(2).ToArray();
        foreach (var step in steps)
            reporter.OnFetchPhaseChanged(step, ConfigFetchPhaseState.Start);
        // Both steps have started at the same moment and finish one after the other, so the first
        // lasts 1 second and the second 2. This shows that each duration counts from the step's
        // own start, not from the end of the previous step.
        foreach (var step in steps)
        {
            game.RunFor(1);
            reporter.OnFetchPhaseChanged(step, ConfigFetchPhaseState.Finish);
        }
        reporter.OnFetchedConfigDefinitionsApplied();
        // Assert.Single also proves that the earlier call, made before any step had finished, sent
        // no report.
        var durationsByStep = Assert.Single(reports).DurationMsByStep;
        Assert.Equal(steps.Select(step => $"LOG_{(int)step}"), durationsByStep.Select(step => step.Key));
        Assert.Equal([1, 2], durationsByStep.Select(step => Math.Round(step.Value / 1000.0, 1)));
    }

    [Fact]
    public void TheStartAndTheEndOfEachStartupStepAreReported()
    {
        using var game = new HeadlessGame().Start();
        var reports = new RecordedBusEvents<AnalyticsEvents.StartupStepChanged>();
        game.Restart();
        // Has to be in the numeric order of the enum, because GetReportedSteps sorts by it. The
        // test therefore checks which steps are reported and how often, but not their order in
        // time.
        StartupStep[] stepsOfThisStart =
        [
            StartupStep.SplashSceneStart,
            StartupStep.MasterInitialize,
            StartupStep.SendDataSave,
            StartupStep.VeskGetFeatures,
            StartupStep.VeskCalculateFeatures,
            StartupStep.MainSceneWaitAddressable,
            StartupStep.BoardInit,
            StartupStep.CloseSplash,
        ];
        Assert.Equal(stepsOfThisStart, GetReportedSteps(StartupStepState.Start));
        // The range skips SplashSceneStart, for which only a start is reported: eight steps start
        // and seven finish.
        Assert.Equal(stepsOfThisStart[1..], GetReportedSteps(StartupStepState.Finish));

        IEnumerable<StartupStep> GetReportedSteps(StartupStepState state) =>
            reports.Where(report => report.State == state).Select(report => (StartupStep)report.StepNumber).Order();
    }

    [Fact]
    public void TheDurationsOfStartupStepsAreReportedInMilliseconds()
    {
        // The last step lasts until the splash screen has faded out.
        const int FadeOutMs = 250,
            MaxStartupMs = 2000;
        using var game = new HeadlessGame().Start();
        var reports = new RecordedBusEvents<AnalyticsEvents.StartupStepChanged>();
        game.Restart();
        // The sum would be far below 250 if the durations were given in seconds: a start of 1.5
        // seconds would yield 1.5 instead of 1500.
        Assert.InRange(reports.Sum(report => report.StepDurationMs), FadeOutMs, MaxStartupMs);
    }

    [Fact]
    public void TheSavedDurationOfTheVeryFirstStartIsReportedAtALaterStart()
    {
        const int DurationMs = 1234;
        using var game = new HeadlessGame().Start();
        var reports = new RecordedBusEvents<AnalyticsEvents.ScreenLoadFinished>();
        // Puts the duration in place as if the first start had left it. A value as exact as 1234
        // shows that the report uses the stored number and not a new measurement.
        KeyValueStoreWriter.SaveInt(LoadingScreenController.SceneLoadDurationOfFirstStartKey, DurationMs);
        game.Restart();
        Assert.Equal(DurationMs, Assert.Single(reports).DurationMs);
    }

    [Fact]
    public void ARestartInsideTheGameReportsNoStartupSteps()
    {
        using var game = new HeadlessGame().Start();
        var steps = new RecordedBusEvents<AnalyticsEvents.StartupStepChanged>();
        // Unlike Restart, this stays in the same process, so the recorder must remain empty
        // although the game loads again.
        game.GameRoot.GameRestart.RestartApp();
        game.RunUntilIdle();
        Assert.Empty(steps);
    }

    [Fact]
    public void TheLoadingBarRisesWithEachStepHoweverLongThePreviousStepTook()
    {
        using var game = new HeadlessGame().Start();
        var splash = ViewFactory.Create("SplashScreen").GetComponent<SplashScreenController>()!;
        splash.Open();
        // During a long step the bar continues slowly, but never reaches the next step.
        List<int> percentages = [0];
        // Follows the order of a start: the config phases lie inside VeskGetFeatures and the
        // download inside MainSceneWaitAddressable. The entries are delegates, so each one runs
        // only when the loop reaches it.
        foreach (
            var step in new[]
            {
                Game(StartupStep.SplashSceneStart, StartupStepState.Start),
                Game(StartupStep.MasterInitialize, StartupStepState.Start),
                Game(StartupStep.MasterInitialize, StartupStepState.Finish),
                Game(StartupStep.SendDataSave, StartupStepState.Start),
                Game(StartupStep.SendDataSave, StartupStepState.Finish),
                Game(StartupStep.VeskGetFeatures, StartupStepState.Start),
                Features(ConfigFetchPhase.EncryptedDecryptData, ConfigFetchPhaseState.Start),
                Features(ConfigFetchPhase.SaveFeaturesTotal, ConfigFetchPhaseState.Start),
                Features(ConfigFetchPhase.SaveFeaturesTotal, ConfigFetchPhaseState.Finish),
                Game(StartupStep.VeskGetFeatures, StartupStepState.Finish),
                Game(StartupStep.VeskCalculateFeatures, StartupStepState.Start),
                Game(StartupStep.VeskCalculateFeatures, StartupStepState.Finish),
                Game(StartupStep.MainSceneWaitAddressable, StartupStepState.Start),
                () => splash.LoadingBar.ShowDownloadProgress(50),
                Game(StartupStep.MainSceneWaitAddressable, StartupStepState.Finish),
            }
        )
        {
            step();
            // Checked before any frame runs, so the step itself must raise the bar. If the bar had
            // crept to 20 during the previous step, it must now show 21 to 99.
            Assert.InRange(splash.LoadingBar.LoadingPercentage, percentages[^1] + 1, 99);
            // Three frames of a second each stand for a long step. The value reached by then is
            // the one that the next step has to exceed.
            game.RunFrames(3, secondsPerFrame: 1);
            percentages.Add(splash.LoadingBar.LoadingPercentage);
        }
        // The last percent is added when the first screen is ready.
        Assert.Equal(99, percentages[^1]);

        // Both helpers only wrap the call, so building the array does not move the bar yet.
        Action Game(StartupStep status, StartupStepState state) => () => splash.LoadingBar.ShowStartupStep(status, state);
        Action Features(ConfigFetchPhase status, ConfigFetchPhaseState state) => () => splash.LoadingBar.OnFetchPhaseChanged(status, state);
    }

    [Fact]
    public void AllTeaserTextsAreShownBeforeOneRepeats()
    {
        const int TextCount = 20,
            Rounds = 200;
        using var game = new HeadlessGame();
        var teasers = new SplashScreenTips();
        var shown = Enumerable.Range(0, Rounds * TextCount).Select(_ => teasers.GetNextText()).ToList();

        // The teasers are new, so each chunk of 20 is exactly one round. An empty text is not
        // counted, so 19 texts and a blank would fail just like a repetition.
        Assert.All(shown.Chunk(TextCount), round => Assert.Equal(TextCount, round.Distinct().Count(text => text != "")));
        // The last text of a round is not also the first of the next round.
        Assert.DoesNotContain(shown.Zip(shown.Skip(1)), pair => pair.First == pair.Second);
    }
}
