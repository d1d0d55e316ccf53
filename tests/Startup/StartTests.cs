/*
 * Plays whole starts, restarts and long absences of the game without a window and checks what the
 * player, the log and the reports get from them. Most tests create a HeadlessGame, set up device,
 * settings or storage, call Start or ReturnAt, and let simulated time pass with RunFor, RunUntil
 * or Settle before they assert. What a start is meant to see must be set before that call, and
 * recorders of events are created just before the part they should hear. Much of the state is
 * reached through static members such as PopupManager, ConfigClient and CurrentGame, so those are
 * read again after a restart, while values to compare are copied beforehand. The last tests go
 * without a played session and drive the splash screen or its texts directly.
 */
using System.Runtime.CompilerServices;

namespace Tests.StartupTests;

public sealed class StartTests
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ANewPlayerIsAtTheBoardWithinThreeSeconds(bool online)
    {
        using var game = new HeadlessGame();
        Device.IsOnline = online;
        game.Start();

        // The upper bound is stricter than the three seconds in the name, and the lower one
        // catches a start that passes without using any game time.
        Assert.InRange(Time.GameSeconds, 0.6, 2.5);
        Assert.Equal(ScreenType.Gameplay, SceneController.Instance!.ScreenNavigator.CurrentScreen);
        Assert.True(game.Master.IsFirstSession);
        Assert.Contains(game.LogMessages, line => line.Contains("MasterInitMain OVERALL TOTAL"));
        // Either text alone fails the test, so a start that reaches the board with such a line in
        // its log does not pass.
        Assert.DoesNotContain(game.LogMessages, line => line.Contains("FinalizeMasterInit[") || line.Contains("and is skipped"));
        game.Merge();
    }

    [Fact]
    public void EveryFeatureStartsInANewPlayersVeryFirstSession()
    {
        using var game = new HeadlessGame();
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
        // The setting and the store must be in place before Start, because features initialise
        // during it.
        HeadlessEngine.SetPaymentStoreOpen(true);
        game.Start();
        Assert.DoesNotContain(game.LogMessages, line => line.Contains("Initialize Error"));
        Assert.NotNull(SafeHandler.Current);
        Assert.NotNull(EndlessTreasureHandler.Current);
    }

    [Fact]
    public void ASecondMasterControllerRemovesItself()
    {
        using var game = new HeadlessGame().Start();
        // Both values are taken before the second controller is created. A node left behind by it
        // would raise the count, and a takeover would change game.Master.
        var (first, nodes) = (game.Master, Node.AliveCount);

        // No frame runs between creation and this check, so the second controller must be gone by
        // the time Create returns.
        Assert.True(Views.Create("MasterController").IsDestroyed);
        Assert.Equal((first, nodes), (game.Master, Node.AliveCount));
    }

    [Fact]
    public void AFailingInitialisationDoesNotHangTheSplash()
    {
        using var game = new HeadlessGame();
        game.ExpectedErrorText = nameof(Sabotage);
        // The handler runs inside the call that writes the log line, so its exception comes up in
        // the middle of the initialisation. It has to be attached before Start to catch that line.
        LogManager.LineWritten += Sabotage;
        game.Start();

        Assert.Contains("MasterInit exception", Assert.Single(game.ExpectedErrors));
        game.Merge();

        static void Sabotage(string line)
        {
            // Only this one step is broken. Other lines pass, among them the one with which the
            // failure itself is logged.
            if (line.Contains("MasterInit WaitForAnalyticsEntity"))
                throw new InvalidOperationException();
        }
    }

    [Fact]
    public void ARecordWithoutAPlayerCountsAsNone()
    {
        using var game = new HeadlessGame();
        // The record exists but is an empty object, which is a different case from no record at
        // all: the game must start as new and still tell the player about the loss.
        Store.SetString("BoardController", "{}");
        Assert.True(game.Start().Master.IsFirstSession);
        game.RunFor(1);
        Assert.Equal(Localizer.GetText("key_lost_save_desc"), PopupManager.FindActivePopup<RecoveredSavePopup>()!.DescriptionText.Text);
        var mails = new List<string>();
        // Collects the address instead of opening it, so the test can check that one tap leads to
        // exactly one mail.
        Device.UrlOpener = mails.Add;
        game.Tap("RecoveredSavePopup/CreamButton");
        Assert.StartsWith("mailto:", Assert.Single(mails));
        game.Tap("RecoveredSavePopup/GreenButton");
        game.RunFor(1);
        game.Merge();
    }

    [Fact]
    public void TwoRestartsInsideTheGameKeepTheLastMergeAndOneRecordAndBringNewPrices()
    {
        using var game = new HeadlessGame();
        var services = game.StartFakeServices();
        game.Start();
        var session = ConfigClient.AnalyticsEntity!.SessionCount;
        // The rounds publish 31 and then 32, so a price left over from the previous round would be
        // noticed. The second round also shows that a restarted game can itself be restarted.
        for (var round = 0; round < 2; round++)
        {
            game.Merge();
            var cells = game.Cells;
            services.PublishFeature(RemoteFeatures.RewardedEnergy.Key, 31 + round);
            game.Master.RestartApp();
            game.Settle();

            Assert.Equal(cells, game.Cells);
            // Equal contents would not be enough here. If the board and the master held two
            // records, a merge written to one would be missing from the other.
            Assert.Same(game.Master.BoardEntity, game.Board.BoardEntity);
            Assert.Equal((session, 31 + round), (ConfigClient.AnalyticsEntity!.SessionCount, RemoteFeatures.RewardedEnergy.Value));
        }
        game.Merge();
    }

    /// <summary>Whoever changes her language can't have a second helping, and sees nothing twice.</summary>
    [Fact]
    public void WhatIsLimitedOrToldOnceASessionIsSoOverARestart()
    {
        using var game = new HeadlessGame();
        var journal = game.StartReportJournal();
        game.ReturnAt(9);
        game.RunFor(60);
        var (session, popup) = (ConfigClient.AnalyticsEntity!.SessionCount, typeof(EnergyPopup));
        (CurrentGame.Session.BubblePinUseCount, CurrentGame.Session.ShortTaskCount) = (3, 2);
        // The first call returns true and marks the popup as seen. The same call after the restart
        // must return false, which proves that the mark was kept.
        Assert.True(PopupManager.AutoPopupRules.TryMarkPopupSeen(popup));
        // Empties the journal, so that what is read after the restart was written by the restart.
        journal.TakeNewEntries();
        game.Master.RestartApp();
        game.Settle();
        game.RunFor(2);

        Assert.Equal(
            (session, 3, 2),
            (ConfigClient.AnalyticsEntity!.SessionCount, CurrentGame.Session.BubblePinUseCount, CurrentGame.Session.ShortTaskCount)
        );
        Assert.False(PopupManager.AutoPopupRules.TryMarkPopupSeen(popup));
        // The 60 seconds played before the restart must still count. A clock that began anew would
        // show only the few seconds since then.
        Assert.InRange(game.Master.GetSessionDurationSeconds(), 60, 80);
        Assert.Empty(journal.TakeNewEntries("session_start_summary", "board_items"));

        // Five hours away do begin a new session: its number rises by one, the counter returns to
        // 0 and the popup may be marked again. This shows that the values above were kept because
        // of the kind of restart, not because they are never reset.
        game.MinimizeFor(5 * 3600);
        Assert.Equal((session + 1, 0), (ConfigClient.AnalyticsEntity!.SessionCount, CurrentGame.Session.BubblePinUseCount));
        Assert.True(PopupManager.AutoPopupRules.TryMarkPopupSeen(popup));
    }

    [Theory]
    [InlineData("board")]
    [InlineData("home")]
    public void ARestartInsideTheGameLetsGoOfAllThatWasBefore(string place)
    {
        using var game = new HeadlessGame();
        SeeAllPopups();
        // The player points at another window, and nothing makes the pointer look for what lies beneath it.
        Pointer.QueueAction(PointerAction.Move, new(-1, -1));
        game.RunFor(1);
        Pointer.HitTest(Screen.Size / 2);

        // Only a weak reference leaves the local method, so the test itself does not keep the old
        // record alive.
        var before = RecordInPlay();
        game.Master.RestartApp();
        game.Settle();
        game.RunFor(5);
        GC.Collect();
        // A target that survives the collection is still reachable from somewhere, and the failure
        // message is made from that object.
        if (before.Target is { } held)
            Assert.Fail(Holder.Of(held));

        // In methods of their own, or what they have used would live as long as the test.
        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference RecordInPlay() => new(game.Master.BoardEntity);

        [MethodImpl(MethodImplOptions.NoInlining)]
        void SeeAllPopups()
        {
            // The list is completed before the first popup opens, so opening them cannot disturb
            // the enumeration.
            foreach (var (_, open) in game.ArriveForTour(place).ToList())
            {
                open();
                game.RunFor(2);
                game.ListenFor(() => false);
            }
        }
    }

    /// <summary>The town's list cannot say goodbye properly without the game behind it.</summary>
    [Fact]
    public void AReturnAfterHoursLetsGoOfWhatWasOpen()
    {
        using var game = new HeadlessGame();
        game.ReturnAt(9);
        var before = ListInView();
        game.MinimizeFor(5 * 3600);
        game.Settle();
        GC.Collect();
        if (before.Target is { } held)
            Assert.Fail(Holder.Of(held));

        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference ListInView()
        {
            game.Master.LeaderboardController.MarkNameChosen();
            PopupManager.Open<LeaderboardPopup>();
            game.RunFor(2);
            // Checks that the leaderboard is the only popup open before it is watched. With
            // another one in view the test would follow the wrong object.
            return new(Assert.IsType<LeaderboardPopup>(Assert.Single(PopupManager.GetActivePopups())));
        }
    }

    [Fact]
    public void TheCurtainCoversTheWayHomeAndBackAndTheBackKeyLeadsOut()
    {
        using var game = new HeadlessGame().Start();
        game.PressKey(Key.Escape);
        // Stops in the middle of the transition. After Settle the curtain would be gone and there
        // would be nothing left to check.
        game.RunFor(0.6f);
        Assert.True(game.Master.IsLoadingScreenActive() && Pointer.IsBlocked);
        game.Settle();
        Assert.True(!CurrentGame.IsBoardShown);

        // At home the key first opens the question whether to quit, and pressed again it closes
        // that popup.
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal("QuitPopup", game.PopupName);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.False(PopupManager.IsAnyPopupActive());

        game.Tap("PlayButtonView");
        // Stops at the first moment the board is shown, when the curtain must still be closed,
        // with its left half at 0. Settle would run past this moment.
        game.RunUntil(() => CurrentGame.IsBoardShown);
        Assert.Equal(0, game.Master.LoadingScreenController.LeftCurtain.AnchoredPosition.X, 0.01f);
        game.Settle();
        game.Merge();
    }

    /// <summary>While a step takes long the bar creeps on, but not past where the next one begins.</summary>
    [Fact]
    public void WhatTheRemoteConfigurationHasDoneIsReportedAtItsEndWithTheTimeOfEachStep()
    {
        using var game = new HeadlessGame().Start();
        var reports = new Heard<ReportEvents.ConfigLoadingStepsFinished>();
        var funnel = new SessionStartFunnelController();
        // This call comes before any step has run. The single report expected at the end shows
        // that the two calls together produce just one.
        funnel.OnFetchApplied();
        var steps = Enum.GetValues<FetchPhase>().TakeLast(2).ToArray();
        foreach (var step in steps)
            funnel.OnPhaseChanged(step, FetchPhaseState.Start);
        // Both steps began at the same moment but finish one after the other, so the first lasts
        // about 1 second and the second about 2.
        foreach (var step in steps)
        {
            game.RunFor(1);
            funnel.OnPhaseChanged(step, FetchPhaseState.Finish);
        }
        funnel.OnFetchApplied();
        // Adding 50 before the whole-number division forgives a step that is slightly short: 950
        // ms counts as 1 second, 949 ms as 0.
        Assert.Equal(
            steps.Select((step, i) => ($"LOG_{(int)step}", i + 1L)),
            Assert.Single(reports).DurationsByStep.Select(step => (step.Key, (step.Value + 50) / 1000))
        );
    }

    /// <summary>With the seconds that it took. What a restart inside the game does is no start.</summary>
    [Fact]
    public void EachStepOfAStartIsReportedAsItBeginsAndEnds()
    {
        using var game = new HeadlessGame().Start();
        var (steps, loads) = (new Heard<ReportEvents.SessionStartStepChanged>(), new Heard<ReportEvents.ScreenLoadFinished>());
        // What the first start of all took is told ever after.
        DataSaveWrapper.SaveInt(JsonUtils.KeyFirstSceneLoadTime, 1234);
        game.Restart();
        // The part before the comma lists the ranks that began, the part after it those that
        // ended. Rank 1 begins without an end, and 5 occurs in neither. The ranks are sorted, so
        // their order of arrival is not checked, but a missing or repeated one changes the text.
        Assert.Equal(
            "1 2 3 4 6 7 8 9, 2 3 4 6 7 8 9",
            string.Join(
                ", ",
                new[] { StartupStepState.Start, StartupStepState.Finish }.Select(state =>
                    string.Join(' ', steps.Where(step => step.State == state).Select(step => step.StepRank).Order())
                )
            )
        );
        Assert.InRange(steps.Sum(step => step.StepDurationMs), 200, 2000);
        Assert.Equal(1234, Assert.Single(loads).Duration);
        var count = steps.Count;
        game.Master.RestartApp();
        // Waits until the loading screen has gone too, so that a step reported late would still be
        // counted.
        game.RunUntil(() => game.AcceptsInput && !game.Master.IsLoadingScreenActive());
        Assert.Equal(count, steps.Count);
    }

    [Fact]
    public void TheLoadingBarRisesWithEachStepHoweverLongTheOneBeforeTook()
    {
        using var game = new HeadlessGame().Start();
        var splash = Views.Create("SplashScreen").GetComponent<SplashScreenController>()!;
        splash.Open();
        // The leading 0 gives the first step something to exceed.
        List<int> reached = [0];
        foreach (
            var step in new[]
            {
                Game(StartupStep.SplashSceneStart, StartupStepState.Start),
                Game(StartupStep.MasterInitialize, StartupStepState.Start),
                Game(StartupStep.MasterInitialize, StartupStepState.Finish),
                Game(StartupStep.SendDataSave, StartupStepState.Start),
                Game(StartupStep.SendDataSave, StartupStepState.Finish),
                Game(StartupStep.VeskGetFeatures, StartupStepState.Start),
                Features(FetchPhase.EncryptedDecryptData, FetchPhaseState.Start),
                Features(FetchPhase.SaveFeaturesTotal, FetchPhaseState.Start),
                Features(FetchPhase.SaveFeaturesTotal, FetchPhaseState.Finish),
                Game(StartupStep.VeskGetFeatures, StartupStepState.Finish),
                Game(StartupStep.VeskCalculateFeatures, StartupStepState.Start),
                Game(StartupStep.VeskCalculateFeatures, StartupStepState.Finish),
                Game(StartupStep.MainSceneWaitAddressable, StartupStepState.Start),
                () => splash.ShowDownloadProgress(50),
                Game(StartupStep.MainSceneWaitAddressable, StartupStepState.Finish),
            }
        )
        {
            step();
            // Checked before any frame runs, so the step itself must move the bar. If it had crept
            // to 40 during the previous step, it must now show at least 41.
            Assert.InRange(splash.Percentage, reached[^1] + 1, 99);
            // Three frames of a second each stand for a slow step. The value is recorded after
            // them, so the next step is measured against the bar including its creeping.
            game.RunFrames(3, secondsEach: 1);
            reached.Add(splash.Percentage);
        }
        Assert.Equal(99, reached[^1]);

        // Returns an action instead of calling the splash screen, or the whole sequence would run
        // while the array is being built.
        Action Game(StartupStep status, StartupStepState state) => () => splash.ShowStartupStep(status, state);
        Action Features(FetchPhase status, FetchPhaseState state) => () => splash.OnPhaseChanged(status, state);
    }

    [Fact]
    public void TeasersAllComeBeforeAnyRepeatsAndNeverTwiceInARow()
    {
        using var bench = new HeadlessEngine();
        var teasers = new SplashTeaserTexts();
        var shown = Enumerable.Range(0, 4000).Select(_ => teasers.GetNextText()).ToList();

        // 4000 texts make 200 rounds of 20, and each round must hold 20 different texts that are
        // not empty.
        Assert.All(shown.Chunk(20), round => Assert.Equal(20, round.Distinct().Count(text => text != "")));
        // Compares each text with its successor, also across the border of two rounds, where the
        // check above would miss a repeat.
        Assert.DoesNotContain(shown.Zip(shown.Skip(1)), pair => pair.First == pair.Second);
    }
}
