/*
 * Plays short scenes in a headless game and checks the names, values and timing of the gameplay
 * reports they cause, read from a journal instead of a server. Most tests call
 * StartGameWithReporting, act through taps, drags or direct changes to the save, let game time
 * pass, and then take the new reports with GetSingleNewReport. That helper demands exactly one
 * report since the last reading, so several tests empty the journal just before the step they
 * examine. Tests about reporting that is off, or that begins late, start the game without the
 * journal.
 */
using static Tests.ItemCodes;

namespace Tests.AnalyticsTests;

public sealed class GameplayReportTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    /// <summary>
    /// Each access calls StartAnalyticsReportJournal again. The tests rely on this giving back the
    /// journal already in use, with its recorded reports and its reading position.
    /// </summary>
    private AnalyticsReportJournal AnalyticsReportJournal => _game.StartAnalyticsReportJournal();

    private UserEntity User => _game.User;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ACompletedTaskIsReportedWithItsRewardsAndTheNewBalances()
    {
        StartGameWithReporting();
        CompleteFirstTask();

        const long CoinsOfFirstTask = 8;
        var taskReport = GetSingleNewReport("item_task_done");
        Assert.Equal($"{MakeupLevel4}x1", taskReport["item_id"]);
        Assert.Equal("default", taskReport["task_type"]);
        Assert.Equal(CoinsOfFirstTask, taskReport["coin_reward"]);
        var coinReport = GetSingleNewReport("coin_get");
        Assert.Equal("item_task_1", coinReport["trigger"]);
        // The casts give the expected number the type of the reported one: a long and a double are
        // not equal when compared as objects, even if both are 8.
        Assert.Equal((double)CoinsOfFirstTask, coinReport["amount"]);
        Assert.Equal((long)User.Coin, coinReport["coin_balance"]);
        var experienceReport = GetSingleNewReport("xp_get");
        Assert.Equal(1.0, experienceReport["amount"]);
        Assert.Equal((long)User.LevelXP, experienceReport["level_balance"]);
        Assert.Equal($"{User.Coin}", AnalyticsReportJournal.ReportedPlayerProperties["zq_coin"]);

        void CompleteFirstTask()
        {
            // The board is full, so this merge frees a cell for the item that the task needs.
            MergeFirstPair();
            _game.RunFor(1);
            _game.PutItemsForNextTaskOnBoard();
            _game.RunFor(1);
            // Discards what the merge and the placed items have reported, so that the single
            // reports checked afterwards stem from the tap on the button.
            AnalyticsReportJournal.GetReportsSinceLastCall();
            _game.Tap("DoneButton");
            _game.RunFor(4);
        }
    }

    [Fact]
    public void OnlyTheFirstMergeOfAPlayerHasItsOwnReport()
    {
        const string ReportOfFirstMerge = "first_dezov";
        StartGameWithReporting();
        MergeFirstPair();
        _game.RunFor(1);
        Assert.Single(AnalyticsReportJournal.Reports, entry => entry.Name == ReportOfFirstMerge);

        _game.Restart();
        MergeSecondPair();
        _game.RunFor(1);
        // Reports holds the entries from before the restart too. One entry in total therefore
        // means that the second merge, made in a new session, added none.
        Assert.Single(AnalyticsReportJournal.Reports, entry => entry.Name == ReportOfFirstMerge);
    }

    /// <summary>"#" replaces times and IDs, which differ in each run.</summary>
    [Fact]
    public void ThePropertiesOfThePlayerAreReported()
    {
        StartGameWithReporting();
        // This restarts the game, so it comes before the balances and settings, which are then set
        // on the player of the new session.
        _game.SetPlayerLevelAndBoosters(9, 0);
        (User.Coin, User.Gem, User.Energy, User.LevelXP, User.DeviceScore) = (250, 31, 42, 7, 3);
        _game.GameRoot.PlayerSave.Settings.IsMusicMuted = true;
        // The skill ratings ("elo") are reported only for generated tasks.
        _game.GameRoot.PlayerSave.BoardTask.DynamicTaskEnabled = true;
        // The values above were assigned directly, without a report. The properties are brought up
        // to date along with a report, so one has to be raised before they are read.
        SendAnyReportToUpdateProperties();
        // The whole list is compared, so an added, missing or renamed property fails the test.
        // Ordinal sorting makes the order independent of the order of reporting and of the
        // culture.
        Assert.Equal(
            [
                "device_score 3",
                $"elo {CurrentGame.GeneratedTasks!.DescribeSkillRatingsForReport()}",
                "energy_multiplier 1",
                $"level_progression 7_{XpBars.GetCurrentLevelRow(User)!.TotalXP}",
                "session_start_online inactive",
                "zq_af_data 1",
                "zq_coin 250",
                $"zq_device_name {Device.OperatingSystem}",
                "zq_energy 42",
                "zq_first_open_time #",
                "zq_gem 31",
                $"zq_install_version {App.Version}",
                "zq_is_tester 0",
                "zq_level 9",
                "zq_media_source Organic",
                "zq_session_id #",
                // Setting the player's level restarted the game.
                "zq_session_number 2",
                // Sound, music, vibration and notifications.
                "zq_settings 1_0_0_1",
            ],
            AnalyticsReportJournal
                .ReportedPlayerProperties.Select(each =>
                    $"{each.Key} {(each.Key is "zq_first_open_time" or "zq_session_id" ? "#" : each.Value)}"
                )
                .Order(StringComparer.Ordinal)
        );

        static void SendAnyReportToUpdateProperties() => EventBus<AnalyticsEvents.AsyncOperationFailed>.Raise(new("test"));
    }

    [Fact]
    public void OpeningAPopupIsReportedAfterAShortDelay()
    {
        StartGameWithReporting();
        _game.Tap("AvatarButton");
        _game.RunUntil(() => _game.PopupName != "none");
        // This check also reads past all earlier reports. The popup is already open here but not
        // yet reported; its report must follow within the next 0.3 seconds.
        Assert.DoesNotContain(AnalyticsReportJournal.GetReportsSinceLastCall(), entry => entry.Name == "screen_shown");
        _game.RunFor(0.3f);
        Assert.Equal("click_gameplay", GetSingleNewReport("screen_shown")["trigger"]);
    }

    [Fact]
    public void ClosingAPopupIsReportedAtOnceWithTheTimeThatItWasOpen()
    {
        StartGameWithReporting();
        _game.Tap("AvatarButton");
        const int SecondsOpen = 2;
        _game.RunFor(SecondsOpen);
        _game.PressKey(Key.Escape);
        // The popup may need some frames to close after the key press. The report must be there as
        // soon as it is gone, so no further time passes before the check.
        _game.RunUntil(() => _game.PopupName == "none");
        AssertPopupIsReportedAsClosedAfter(SecondsOpen);
    }

    [Fact]
    public void APopupThatIsOpenDuringARestartIsReportedAsClosed()
    {
        StartGameWithReporting();
        _game.Tap("AvatarButton");
        const int SecondsOpen = 2;
        _game.RunFor(SecondsOpen);
        // Nobody closes the popup here; the restart itself has to cause the report, with the time
        // up to the restart.
        _game.GameRoot.GameRestart.RestartApp();
        _game.RunFor(1);
        AssertPopupIsReportedAsClosedAfter(SecondsOpen);
    }

    /// <summary>
    /// The duration is in milliseconds. One second of tolerance on both sides covers opening and
    /// closing: for 2 seconds, 1000 to 3000 is accepted.
    /// </summary>
    private void AssertPopupIsReportedAsClosedAfter(int seconds) =>
        Assert.InRange((long)GetSingleNewReport("screen_dismiss")["duration"]!, (seconds - 1) * 1000, (seconds + 1) * 1000);

    [Fact]
    public void EachStartReportsOnlyThePreviousSession()
    {
        StartGameWithReporting();
        const int OneDay = 24 * 3600;
        const string TwoMergesOnMainBoard = "2,0";
        MergeTwiceInOneMinute();
        AnalyticsReportJournal.GetReportsSinceLastCall();
        // The summary is sent at the start of a session and describes the one before, so the
        // merges can be checked only after a restart.
        _game.Restart(secondsLater: OneDay);
        _game.RunFor(2);
        var report = GetSingleNewReport("session_start_summary");
        Assert.Equal(TwoMergesOnMainBoard, report["cnt_dezov"]);
        // The session before lasted 2 + 58 = 60 seconds of play; up to 4 more are accepted for
        // what surrounds it.
        Assert.InRange((long)report["last_session_duration"]!, 60, 64);

        _game.Restart(secondsLater: OneDay);
        _game.RunFor(2);
        // The session in between had no merges. Counts that were not reset would give "2,0" again.
        Assert.Equal(MergeCountsReportedWithoutMerges, GetSingleNewReport("session_start_summary")["cnt_dezov"]);

        void MergeTwiceInOneMinute()
        {
            MergeFirstPair();
            _game.RunFor(2);
            MergeSecondPair();
            _game.RunFor(58);
        }
    }

    [Fact]
    public void APauseReportContainsThePlayTimeAndSpentEnergySinceThePreviousPause()
    {
        StartGameWithReporting();
        _game.SetPlayerLevelAndBoosters(9, 0);
        _game.PutItem($"{MakeupBagLevel5} full", 3, 4);
        // Three taps spend energy twice, because the first one spends none.
        for (var taps = 0; taps < 3; taps++)
        {
            _game.Tap("3,4");
            _game.RunFor(1);
        }
        _game.RunFor(20);
        // The first tap only selects the spawner.
        MinimizeAndCheckReport(spentEnergy: 2, minSeconds: 20);
        MinimizeAndCheckReport(spentEnergy: 0, minSeconds: 0);

        void MinimizeAndCheckReport(int spentEnergy, int minSeconds)
        {
            // Drops earlier reports, such as the pause of the previous call, so that exactly one
            // app_pause is found below.
            AnalyticsReportJournal.GetReportsSinceLastCall();
            _game.RunFor(2);
            _game.MinimizeWindowFor(600);
            var report = GetSingleNewReport("app_pause");
            // Only the start of the JSON text is compared, which holds the energy spent at
            // multiplier 1. The second call expects 0, so the 2 of the first pause must not be
            // counted again.
            Assert.StartsWith($$"""{"x1":"{{spentEnergy}}",""", $"{report["energy_spends"]}");
            // The first call comes after about 3 + 20 + 2 = 25 seconds of play, within 20 to 35.
            // The second comes after about 2, within 0 to 15, so the 600 seconds in which the
            // window was minimized must not count as play time.
            Assert.InRange((double)report["total_time"]!, minSeconds, minSeconds + 15);
        }
    }

    [Fact]
    public void TheFirstReportsContainOnlyWhatHappenedAfterReportingStarted()
    {
        // The order matters: the game first runs without the journal, so the coins and merges set
        // below belong to a time without reporting. Only then is the journal started, and the
        // restart begins the first session with reports.
        _game.Start();
        const int EarlierCoins = 5000,
            EarlierMerges = 9000;
        User.Level = 3;
        _game.GameRoot.PlayerSave.LevelCoinGet = EarlierCoins;
        _game.GameRoot.PlayerSave.SessionSummary = new() { BoardMerge = EarlierMerges };
        // The changed figures have to be in the save before the restart loads it; the second of
        // game time lets the request be carried out.
        EventRaiser.RequestPlayerDataSave();
        _game.RunFor(1);
        _game.StartAnalyticsReportJournal();
        _game.Restart();
        _game.RunFor(2);
        // The summary must show no merges instead of the 9000 from before, and the coins counted
        // for the level must start again at 0.
        Assert.Equal(MergeCountsReportedWithoutMerges, GetSingleNewReport("session_start_summary")["cnt_dezov"]);
        Assert.Equal(0, _game.GameRoot.PlayerSave.LevelCoinGet);
    }

    /// <summary>The merges on the main board, then those on event boards.</summary>
    private const string MergeCountsReportedWithoutMerges = "0,0";

    [Fact]
    public void WithoutAReportingServiceNoReportsAreQueued()
    {
        _game.Start();
        // Confirms the precondition: without the journal, reporting counts as failed in this game.
        Assert.True(AdsAndAnalyticsController.Instance!.AnalyticsController.HasReportingFailed());
        // Sending a report later would increase the number of pending waits.
        int waitCount = Async.PendingWaitCount;
        // Three different events are raised, and none of them may start a wait or leave reports
        // behind in the stored data.
        EventBus<AnalyticsEvents.AsyncOperationFailed>.Raise(new("lost"));
        EventBus<AnalyticsEvents.PlayerAssignedToExperimentNamespace>.Raise(new(new()));
        EventBus<AnalyticsEvents.PopupOpenedOrClosed>.Raise(new(IsClosed: false, "lost", 0, 0, ""));
        Assert.Equal(waitCount, Async.PendingWaitCount);
        // Queued reports would also be saved.
        Assert.False(KeyValueStore.HasKey("UserProperties") || KeyValueStore.HasKey("PendingBatches"));
    }

    [Fact]
    public void TheGemsEarnedInALevelAreResetAfterTheirReport()
    {
        StartGameWithReporting();
        _game.RunFor(1);
        _game.GameRoot.PlayerSave.LevelGemGet = 7;
        // With reporting on, the 7 gems go into the report and the counter returns to 0, so the
        // next level does not count them again.
        LevelAnalyticsEntity.Create().ReportCompletedLevelAndReset();
        Assert.Equal(0, _game.GameRoot.PlayerSave.LevelGemGet);
    }

    [Fact]
    public void TheGemsEarnedInALevelAreNotResetWhileReportingIsOff()
    {
        // The journal is not started, so reporting is off. The same call as in the test above must
        // then leave the 7 gems in the save, since no report has carried them.
        _game.Start();
        _game.RunFor(1);
        const int EarnedGems = 7;
        _game.GameRoot.PlayerSave.LevelGemGet = EarnedGems;
        LevelAnalyticsEntity.Create().ReportCompletedLevelAndReset();
        Assert.Equal(EarnedGems, _game.GameRoot.PlayerSave.LevelGemGet);
    }

    [Fact]
    public void ACompletedLevelIsReportedWithItsEarnedAndSpentCurrencies()
    {
        StartGameWithReporting();
        _game.RunFor(1);
        // Four different amounts reveal a mix-up of currencies or of earning and spending. Each
        // spent amount is below the one earned just before it, so the wallet can pay. They are
        // long to equal the reported values when compared as objects.
        const long EarnedCoins = 30,
            SpentCoins = 20,
            EarnedGems = 4,
            SpentGems = 3;
        CurrentGame.Player!.Wallet.Add(CollectableType.Coin, (int)EarnedCoins, "test");
        CurrentGame.Player!.Wallet.TrySpend(CollectableType.Coin, (int)SpentCoins, "test");
        CurrentGame.Player!.Wallet.Add(CollectableType.Gem, (int)EarnedGems, "test");
        CurrentGame.Player!.Wallet.TrySpend(CollectableType.Gem, (int)SpentGems, "test");
        LevelAnalyticsEntity.Create().ReportCompletedLevelAndReset();
        var report = GetSingleNewReport("level_complete");
        Assert.Equal(EarnedCoins, report["level_coin_get"]);
        Assert.Equal(SpentCoins, report["level_coin_spend"]);
        Assert.Equal(EarnedGems, report["level_gem_get"]);
        Assert.Equal(SpentGems, report["level_gem_spend"]);
    }

    /// <summary>The board of a new game has two pairs of equal items.</summary>
    private void MergeFirstPair() => _game.Drag("1,5", "2,5");

    /// <summary>
    /// Uses other cells than MergeFirstPair, so it still works after that merge.
    /// </summary>
    private void MergeSecondPair() => _game.Drag("2,4", "3,4");

    /// <summary>
    /// The journal comes before the game, so that reporting already works when the first session
    /// starts.
    /// </summary>
    private void StartGameWithReporting()
    {
        _game.StartAnalyticsReportJournal();
        _game.Start();
    }

    /// <summary>
    /// Fails if there is no such report or more than one. Reading by name must leave reports of
    /// other names unread: the first test asks for item_task_done, coin_get and xp_get in turn
    /// after a single tap.
    /// </summary>
    private AnalyticsReportJournal.RecordedReport GetSingleNewReport(string reportName) =>
        Assert.Single(AnalyticsReportJournal.GetReportsSinceLastCall(reportName));
}
