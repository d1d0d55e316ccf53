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

        Assert.InRange(Time.Now, 0.6, 2.5);
        Assert.Equal(ScreenType.Gameplay, SceneController.Instance!.ScreenNavigator.CurrentScreen);
        Assert.True(game.Master.IsFirstSession);
        Assert.Contains(game.Messages, line => line.Contains("MasterInitMain OVERALL TOTAL"));
        Assert.DoesNotContain(game.Messages, line => line.Contains("FinalizeMasterInit[") || line.Contains("is passed over"));
        game.Merge();
    }

    [Fact]
    public void EveryFeatureStartsInANewPlayersVeryFirstSession()
    {
        using var game = new HeadlessGame();
        Settings.Overrides[FeatureList.OnlySetting] = "";
        HeadlessEngine.SetStore(true);
        game.Start();
        Assert.DoesNotContain(game.Messages, line => line.Contains("Initialize Error"));
        Assert.NotNull(SafeHandler.Current);
        Assert.NotNull(EndlessTreasureOfferHandler.Current);
    }

    [Fact]
    public void ASecondMasterControllerRemovesItself()
    {
        using var game = new HeadlessGame().Start();
        var (first, nodes) = (game.Master, Node.LiveCount);

        Assert.True(Views.Create("MasterController").IsDestroyed);
        Assert.Equal((first, nodes), (game.Master, Node.LiveCount));
    }

    [Fact]
    public void AFailingInitialisationDoesNotHangTheSplash()
    {
        using var game = new HeadlessGame();
        game.BrokenOnPurpose = nameof(Sabotage);
        LogManager.Written += Sabotage;
        game.Start();

        Assert.Contains("MasterInit exception", Assert.Single(game.ExpectedErrors));
        game.Merge();

        static void Sabotage(string line)
        {
            if (line.Contains("MasterInit WaitForAnalyticsEntity"))
                throw new InvalidOperationException();
        }
    }

    [Fact]
    public void ARecordWithoutAPlayerCountsAsNone()
    {
        using var game = new HeadlessGame();
        Store.SetString("BoardController", "{}");
        Assert.True(game.Start().Master.IsFirstSession);
        game.Step(1);
        Assert.Equal(Localizer.Text("key_lost_save_desc"), PopupManager.GetActivePopup<RescuedSavePopup>()!.DescriptionText.Text);
        var mails = new List<string>();
        Device.AddressOpener = mails.Add;
        game.Tap("RescuedSavePopup/CreamButton");
        Assert.StartsWith("mailto:", Assert.Single(mails));
        game.Tap("RescuedSavePopup/GreenButton");
        game.Step(1);
        game.Merge();
    }

    [Fact]
    public void TwoRestartsInsideTheGameKeepTheLastMergeAndOneRecordAndBringNewPrices()
    {
        using var game = new HeadlessGame();
        var services = game.OpenServices();
        game.Start();
        var session = ConfigClient.AnalyticsEntity!.SessionCount;
        for (var round = 0; round < 2; round++)
        {
            game.Merge();
            var cells = game.Cells;
            services.Publish(RemoteFeatures.RewardedEnergy.Key, 31 + round);
            game.Master.RestartApp();
            game.Settle();

            Assert.Equal(cells, game.Cells);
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
        var journal = game.KeepJournal();
        game.ReturnAt(9);
        game.Step(60);
        var (session, popup) = (ConfigClient.AnalyticsEntity!.SessionCount, typeof(EnergyPopup));
        (CurrentGame.Session.BubblePinUseCount, CurrentGame.Session.ShortTaskCount) = (3, 2);
        Assert.True(PopupManager.Manners.NoteSeen(popup));
        journal.Take();
        game.Master.RestartApp();
        game.Settle();
        game.Step(2);

        Assert.Equal(
            (session, 3, 2),
            (ConfigClient.AnalyticsEntity!.SessionCount, CurrentGame.Session.BubblePinUseCount, CurrentGame.Session.ShortTaskCount)
        );
        Assert.False(PopupManager.Manners.NoteSeen(popup));
        Assert.InRange(game.Master.GetSessionDurationSeconds(), 60, 80);
        Assert.Empty(journal.Take("session_start_summary", "board_items"));

        game.Minimise(5 * 3600);
        Assert.Equal((session + 1, 0), (ConfigClient.AnalyticsEntity!.SessionCount, CurrentGame.Session.BubblePinUseCount));
        Assert.True(PopupManager.Manners.NoteSeen(popup));
    }

    [Theory]
    [InlineData("board")]
    [InlineData("home")]
    public void ARestartInsideTheGameLetsGoOfAllThatWasBefore(string place)
    {
        using var game = new HeadlessGame();
        SeeAllPopups();
        // The player points at another window, and nothing makes the pointer look for what lies beneath it.
        Pointer.Queue(PointerAction.Move, new(-1, -1));
        game.Step(1);
        Pointer.HitTest(Screen.Size / 2);

        var before = RecordInPlay();
        game.Master.RestartApp();
        game.Settle();
        game.Step(5);
        GC.Collect();
        if (before.Target is { } held)
            Assert.Fail(Holder.Of(held));

        // In methods of their own, or what they have used would live as long as the test.
        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference RecordInPlay() => new(game.Master.BoardEntity);

        [MethodImpl(MethodImplOptions.NoInlining)]
        void SeeAllPopups()
        {
            foreach (var (_, open) in game.ArriveForTour(place).ToList())
            {
                open();
                game.Step(2);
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
        game.Minimise(5 * 3600);
        game.Settle();
        GC.Collect();
        if (before.Target is { } held)
            Assert.Fail(Holder.Of(held));

        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference ListInView()
        {
            game.Master.LeaderboardController.KeepName();
            PopupManager.Open<LeaderboardControllerView>();
            game.Step(2);
            return new(Assert.IsType<LeaderboardControllerView>(Assert.Single(PopupManager.GetActivePopups())));
        }
    }

    [Fact]
    public void TheCurtainCoversTheWayHomeAndBackAndTheBackKeyLeadsOut()
    {
        using var game = new HeadlessGame().Start();
        game.PressKey(Key.Escape);
        game.Step(0.6f);
        Assert.True(game.Master.IsLoadingScreensActive() && Pointer.Blocked);
        game.Settle();
        Assert.True(!CurrentGame.IsBoardShown);

        game.PressKey(Key.Escape);
        game.Step(1);
        Assert.Equal("QuitPopup", game.PopupName);
        game.PressKey(Key.Escape);
        game.Step(1);
        Assert.False(PopupManager.IsAnyPopupActive());

        game.Tap("PlayButtonView");
        game.StepUntil(() => CurrentGame.IsBoardShown);
        Assert.Equal(0, game.Master.LoadingScreenController.LeftSide.AnchoredPosition.X, 0.01f);
        game.Settle();
        game.Merge();
    }

    /// <summary>While a step takes long the bar creeps on, but not past where the next one begins.</summary>
    [Fact]
    public void WhatTheRemoteConfigurationHasDoneIsReportedAtItsEndWithTheTimeOfEachStep()
    {
        using var game = new HeadlessGame().Start();
        var reports = new Heard<ReportEvent.ConfigStartFunnel>();
        var funnel = new SessionStartFunnelController();
        funnel.AllStatusFinalized();
        var steps = Enum.GetValues<ConfigStatus>().TakeLast(2).ToArray();
        foreach (var step in steps)
            funnel.SetListenerStatus(step, StatusState.Start);
        foreach (var step in steps)
        {
            game.Step(1);
            funnel.SetListenerStatus(step, StatusState.Finish);
        }
        funnel.AllStatusFinalized();
        Assert.Equal(
            steps.Select((step, i) => ($"LOG_{(int)step}", i + 1L)),
            Assert.Single(reports).StatusDurations.Select(step => (step.Key, (step.Value + 50) / 1000))
        );
    }

    /// <summary>With the seconds that it took. What a restart inside the game does is no start.</summary>
    [Fact]
    public void EachStepOfAStartIsReportedAsItBeginsAndEnds()
    {
        using var game = new HeadlessGame().Start();
        var (steps, loads) = (new Heard<ReportEvent.SessionStartFunnel>(), new Heard<ReportEvent.ScreenLoadFinished>());
        // What the first start of all took is told ever after.
        DataSaveWrapper.SaveInt(JsonUtils.KeyFirstSceneLoadTime, 1234);
        game.Reopen();
        Assert.Equal(
            "1 2 3 4 6 7 8 9, 2 3 4 6 7 8 9",
            string.Join(
                ", ",
                new[] { GameStatusState.Start, GameStatusState.Finish }.Select(state =>
                    string.Join(' ', steps.Where(step => step.State == state).Select(step => step.StatusRank).Order())
                )
            )
        );
        Assert.InRange(steps.Sum(step => step.StepDurationMs), 200, 2000);
        Assert.Equal(1234, Assert.Single(loads).Duration);
        var count = steps.Count;
        game.Master.RestartApp();
        game.StepUntil(() => game.TakesInput && !game.Master.IsLoadingScreensActive());
        Assert.Equal(count, steps.Count);
    }

    [Fact]
    public void TheLoadingBarRisesWithEachStepHoweverLongTheOneBeforeTook()
    {
        using var game = new HeadlessGame().Start();
        var splash = Views.Create("SplashScreen").Get<SplashScreenController>()!;
        splash.Open();
        List<int> reached = [0];
        foreach (
            var step in new[]
            {
                Game(GameSessionStatus.SplashSceneStart, GameStatusState.Start),
                Game(GameSessionStatus.MasterInitialize, GameStatusState.Start),
                Game(GameSessionStatus.MasterInitialize, GameStatusState.Finish),
                Game(GameSessionStatus.SendDataSave, GameStatusState.Start),
                Game(GameSessionStatus.SendDataSave, GameStatusState.Finish),
                Game(GameSessionStatus.VeskGetFeatures, GameStatusState.Start),
                Features(ConfigStatus.EncryptedDecryptData, StatusState.Start),
                Features(ConfigStatus.SaveFeaturesTotal, StatusState.Start),
                Features(ConfigStatus.SaveFeaturesTotal, StatusState.Finish),
                Game(GameSessionStatus.VeskGetFeatures, GameStatusState.Finish),
                Game(GameSessionStatus.VeskCalculateFeatures, GameStatusState.Start),
                Game(GameSessionStatus.VeskCalculateFeatures, GameStatusState.Finish),
                Game(GameSessionStatus.MainSceneWaitAddressable, GameStatusState.Start),
                () => splash.OpenDownloadingState(50),
                Game(GameSessionStatus.MainSceneWaitAddressable, GameStatusState.Finish),
            }
        )
        {
            step();
            Assert.InRange(splash.Percentage, reached[^1] + 1, 99);
            game.Frames(3, secondsEach: 1);
            reached.Add(splash.Percentage);
        }
        Assert.Equal(99, reached[^1]);

        Action Game(GameSessionStatus status, GameStatusState state) => () => splash.ShowStep(status, state);
        Action Features(ConfigStatus status, StatusState state) => () => splash.SetListenerStatus(status, state);
    }

    [Fact]
    public void TeasersAllComeBeforeAnyRepeatsAndNeverTwiceInARow()
    {
        using var bench = new HeadlessEngine();
        var teasers = new MakeoverRandomTextProcessor();
        var shown = Enumerable.Range(0, 4000).Select(_ => teasers.GetNextText()).ToList();

        Assert.All(shown.Chunk(20), round => Assert.Equal(20, round.Distinct().Count(text => text != "")));
        Assert.DoesNotContain(shown.Zip(shown.Skip(1)), pair => pair.First == pair.Second);
    }
}
