/*
 * Checks when an interstitial may appear and what it does to the rating prompt, the offer to
 * remove ads and unlimited energy. A test sets the limits with SetInterstitialRules, then the
 * player's progress and the clock, and either asks InterstitialRules for its verdict or shows an
 * ad through AdController. The rules must be set again after an app restart, which loads the
 * default ones. Tests that show an ad run the game until it has closed before they check what
 * follows.
 */
using Tests.ScreensTests;
using Tests.StartupTests;
using static Tests.ItemCodes;

namespace Tests.SdkTests;

/// <summary>Only developers and players on platforms with an ad network see interstitial ads.</summary>
public class InterstitialTests() : ScreenTestBase(developer: true)
{
    /// <summary>
    /// Reads Instance at each use, so it follows the current controller after a restart. The
    /// property may share its type's name: C# still finds the static member Instance through the
    /// type.
    /// </summary>
    private static AdController AdController => AdController.Instance!;

    /// <summary>
    /// With a limit of 60 seconds, 50 is too early and 61 is enough. Energy is exactly at the
    /// minimum of 10, which shows that the minimum itself is allowed.
    /// </summary>
    [Theory]
    [InlineData(SecondsBeforeFirstInterstitial - 10, false)]
    [InlineData(SecondsBeforeFirstInterstitial + 1, true)]
    public void AnInterstitialNeedsSixtySecondsOfPlayFromTheFifthTaskOn(int playSeconds, bool isAllowed) =>
        AssertInterstitialIsAllowed(
            isAllowed,
            completedTaskCount: FirstTaskWithRegularInterstitials,
            playSeconds,
            energy: MinEnergyForInterstitial
        );

    [Fact]
    public void InterstitialsAreShownOnTheHomeScreenFromTheFifthTaskOn() =>
        AssertInterstitialIsAllowed(
            isAllowed: true,
            completedTaskCount: FirstTaskWithRegularInterstitials,
            playSeconds: SecondsBeforeFirstInterstitial + 1,
            isOnHomeScreen: true
        );

    /// <summary>
    /// No time has passed, so the 60 seconds before the first interstitial do not hold back a
    /// listed task.
    /// </summary>
    [Fact]
    public void AnInterstitialCanBeShownRightAfterAnEarlyTaskListedInTheConfig() =>
        AssertInterstitialIsAllowed(isAllowed: true, completedTaskCount: FirstTaskWithEarlyInterstitial, playSeconds: 0);

    /// <summary>
    /// Task 3 is in the list of early tasks, so the home screen is what forbids the ad here.
    /// </summary>
    [Fact]
    public void NoInterstitialFollowsAnEarlyTaskOnTheHomeScreen() =>
        AssertInterstitialIsAllowed(
            isAllowed: false,
            completedTaskCount: LastTaskWithEarlyInterstitial,
            playSeconds: 0,
            isOnHomeScreen: true
        );

    /// <summary>
    /// Tasks 1 and 4 lie just outside the listed 2 and 3 and before the fifth. After 61 seconds,
    /// time cannot be the reason for the refusal.
    /// </summary>
    [Theory]
    [InlineData(FirstTaskWithEarlyInterstitial - 1)]
    [InlineData(FirstTaskWithRegularInterstitials - 1)]
    public void NoInterstitialFollowsAnEarlyTaskThatIsNotListedInTheConfig(int completedTaskCount) =>
        AssertInterstitialIsAllowed(isAllowed: false, completedTaskCount, playSeconds: SecondsBeforeFirstInterstitial + 1);

    /// <summary>
    /// Task 2 allows an ad at once with enough energy, so 9 instead of 10 decides the result.
    /// </summary>
    [Fact]
    public void NoInterstitialIsShownToAPlayerWithLessThanTheMinimumOfEnergy() =>
        AssertInterstitialIsAllowed(
            isAllowed: false,
            completedTaskCount: FirstTaskWithEarlyInterstitial,
            playSeconds: 0,
            energy: MinEnergyForInterstitial - 1
        );

    private const int MinEnergyForInterstitial = 10,
        FirstTaskWithEarlyInterstitial = 2,
        LastTaskWithEarlyInterstitial = 3;

    /// <summary>
    /// From the fifth task on, an interstitial can follow each task after 60 seconds of play. Before that, it can follow only the second
    /// and the third task, but at once.
    /// </summary>
    private void AssertInterstitialIsAllowed(
        bool isAllowed,
        int completedTaskCount,
        int playSeconds,
        bool isOnHomeScreen = false,
        int energy = MinEnergyForInterstitial + 40
    )
    {
        // These limits are the same for the callers, which vary the task, the time, the screen and
        // the energy.
        SetInterstitialRules(
            secondsBeforeFirst: SecondsBeforeFirstInterstitial,
            secondsBetween: 30,
            firstTaskNumber: FirstTaskWithRegularInterstitials,
            earlyTaskNumbers: [FirstTaskWithEarlyInterstitial, LastTaskWithEarlyInterstitial],
            minEnergy: MinEnergyForInterstitial,
            maxInterstitialsPerSession: 9
        );
        Game.GameRoot.PlayerSave.BoardTask.CompletedMaxTaskNoInRow = completedTaskCount;
        User.Energy = energy;
        Game.ShiftClock(playSeconds);
        Assert.Equal(isAllowed, AdController.InterstitialRules.CanShowInterstitial(isOnHomeScreen, logsBlockReason: false));
        // The purchase must block the ad even where the rules have just allowed it, so each caller
        // checks this too.
        User.NoAds = true;
        Assert.False(AdController.InterstitialRules.CanShowInterstitial(isOnHomeScreen, logsBlockReason: false));
    }

    [Fact]
    public void NoInterstitialInterruptsATutorial()
    {
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        game.Start();
        // An ad request before the first tutorial step would not show that the step prevents the
        // ad.
        game.RunUntil(() => Tutorials.ActiveStep != null);
        // These rules allow an interstitial at any time.
        SetInterstitialRules();
        AdController.TryShowInterstitial(AnalyticsEvents.AnalyticsReasonPrefix.Board);
        // A permitted interstitial is open after one second, as ShowInterstitial below relies on,
        // so this wait is long enough to notice one.
        game.RunFor(1);
        Assert.False(game.GameRoot.IsAdOpen);
    }

    /// <summary>
    /// The starting point for the tests below: with an interstitial due the prompt is held back,
    /// and each of them changes one condition.
    /// </summary>
    [Fact]
    public void TheRatingPromptIsNotShownIfAnInterstitialIsDue()
    {
        MakeInterstitialDue();
        AssertCanShowRatingPrompt(canShowPrompt: false);
    }

    [Fact]
    public void TheRatingPromptCanBeShownIfThePlayerHasBoughtTheRemovalOfAds()
    {
        MakeInterstitialDue();
        User.NoAds = true;
        AssertCanShowRatingPrompt(canShowPrompt: true);
    }

    [Fact]
    public void TheRatingPromptCanBeShownIfNoInterstitialIsReady()
    {
        MakeInterstitialDue();
        // The rules still allow an interstitial, but no ad is available to show.
        AdCheats.SetAds(LocalAdNetwork.AdBehavior.None);
        AssertCanShowRatingPrompt(canShowPrompt: true);
    }

    [Fact]
    public void TheRatingPromptCanBeShownBeforeTheFirstTaskWithAnInterstitial()
    {
        MakeInterstitialDue();
        // Four completed tasks are one too few, although the time has come.
        Game.GameRoot.PlayerSave.BoardTask.CompletedMaxTaskNoInRow = FirstTaskWithRegularInterstitials - 1;
        AssertCanShowRatingPrompt(canShowPrompt: true);
    }

    [Fact]
    public void TheRatingPromptCanBeShownBeforeTheTimeOfTheFirstInterstitial()
    {
        // The first interstitial is due after a minute of play.
        SetRulesForFirstInterstitial();
        AssertCanShowRatingPrompt(canShowPrompt: true);
    }

    [Fact]
    public void TheRatingPromptIsNotShownAtHomeIfAnInterstitialIsDue()
    {
        MakeInterstitialDue();
        Game.GoHomeAndCloseAllPopups();
        AssertCanShowRatingPrompt(canShowPrompt: false);
    }

    private const int FirstTaskWithRegularInterstitials = 5,
        SecondsBeforeFirstInterstitial = 60;

    private void SetRulesForFirstInterstitial()
    {
        SetInterstitialRules(
            secondsBeforeFirst: SecondsBeforeFirstInterstitial,
            secondsBetween: 30,
            firstTaskNumber: FirstTaskWithRegularInterstitials
        );
        Game.GameRoot.PlayerSave.BoardTask.CompletedMaxTaskNoInRow = FirstTaskWithRegularInterstitials;
        // An earlier purchase would block interstitials whatever the rules say.
        User.NoAds = false;
    }

    private void MakeInterstitialDue()
    {
        SetRulesForFirstInterstitial();
        // 61 seconds pass the limit of 60, so time no longer stands in the way.
        Game.ShiftClock(SecondsBeforeFirstInterstitial + 1);
    }

    private void AssertCanShowRatingPrompt(bool canShowPrompt)
    {
        // The second value of the pair says whether the prompt has to wait; here it must be a
        // clear yes or no without waiting.
        const bool WaitsForTutorial = false;
        Assert.Equal((canShowPrompt, WaitsForTutorial), AdController.InterstitialRules.CheckIfRatingPopupCanOpenOrMustWait());
    }

    /// <summary>
    /// The offer belongs to task 2 alone: after task 3 the same ad closes without it.
    /// </summary>
    [Theory]
    [InlineData(TaskNumberBeforeNoAdsOffer, true)]
    [InlineData(TaskNumberBeforeNoAdsOffer + 1, false)]
    public void TheNoAdsOfferFollowsTheInterstitialOfTheConfiguredTask(int completedTaskCount, bool isOffered)
    {
        SetInterstitialRules(
            taskNumberBeforeNoAdsOffer: TaskNumberBeforeNoAdsOffer,
            // This task number has an effect only before the first task with regular interstitials.
            firstTaskNumber: FirstTaskWithRegularInterstitials
        );
        Game.GameRoot.PlayerSave.BoardTask.CompletedMaxTaskNoInRow = completedTaskCount;
        // Skips the rules, which would refuse an ad after task 2 or 3 as regular ones start at
        // task 5 and no early tasks are listed.
        AdController.ShowInterstitialWithoutRuleCheck("board");
        Game.RunUntil(() => !Game.GameRoot.IsAdOpen);
        // The offer appears after the ad, so the popup is read when the screen has come to rest.
        WaitUntilIdle();
        Assert.Equal(isOffered ? nameof(PackageOfferPopup) : "none", Game.PopupName);
    }

    private const int TaskNumberBeforeNoAdsOffer = 2;

    [Fact]
    public void TheNoAdsOfferFollowsTheThirdOfFourInterstitialsInASession()
    {
        const int SecondsBetween = 30,
            SessionCap = 4;
        // With a cap of 4, the expected popups after the four ads are none, none, the offer, none.
        // The wait before the first ad keeps its default of 0.
        SetInterstitialRules(secondsBetween: SecondsBetween, maxInterstitialsPerSession: SessionCap);
        ShowInterstitial();
        Assert.Equal("none", Game.PopupName);
        WaitForNextInterstitial();
        ShowInterstitial();
        Assert.Equal("none", Game.PopupName);
        WaitForNextInterstitial();
        ShowInterstitial();
        Assert.Equal(nameof(PackageOfferPopup), Game.PopupName);
        // Closes the offer, so that it is out of the way when the fourth interstitial is due.
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        WaitForNextInterstitial();
        ShowInterstitial();
        Assert.Equal("none", Game.PopupName);

        Assert.False(IsInterstitialAllowed());
        // The pause of 30 seconds is over after this, so a refusal now comes from the cap and not
        // from the interval.
        Game.ShiftClock(SecondsBetween + 1);
        Assert.False(IsInterstitialAllowed());
        Assert.Equal(SessionCap, User.DailyInterstitialCount);
        // The testers' page counts the interstitials separately for each session.
        Assert.Equal(
            [0, SessionCap],
            Game.GameRoot.PlayerSave.GetTesterCountersEntity().NormalTaskInterstitialCount.Select(session => session.Counter)
        );

        // Goes through the normal rules, so it also fails if the ad was not allowed, and returns
        // after the ad has closed.
        void ShowInterstitial()
        {
            AdController.TryShowInterstitial(AnalyticsEvents.AnalyticsReasonPrefix.Board);
            Game.RunFor(1);
            Assert.True(Game.GameRoot.IsAdOpen);
            Game.RunUntil(() => !Game.GameRoot.IsAdOpen);
            WaitUntilIdle();
        }

        // The refusal before the shift shows that the interval is in force, and 31 seconds later
        // it must have ended.
        void WaitForNextInterstitial()
        {
            Assert.False(IsInterstitialAllowed());
            Game.ShiftClock(SecondsBetween + 1);
            Assert.True(IsInterstitialAllowed());
        }

        static bool IsInterstitialAllowed() =>
            AdController.InterstitialRules.CanShowInterstitial(isOnHomeScreen: false, logsBlockReason: false);
    }

    [Fact]
    public void OnlyANewSessionResetsTheInterstitialCap()
    {
        // Nothing has been shown yet, so a cap of one still has room. The same question is asked
        // after the restart and after the long absence.
        Assert.True(IsAllowedWithCapOfOne());
        AdController.TryShowInterstitial(AnalyticsEvents.AnalyticsReasonPrefix.Board);
        Game.RunFor(1);
        Game.RunUntil(() => !Game.GameRoot.IsAdOpen);

        // Only the return after five hours begins a new session.
        Game.GameRoot.GameRestart.RestartApp();
        WaitUntilIdle();
        // The count must outlive the restart: one ad was shown and the cap is one.
        Assert.False(IsAllowedWithCapOfOne());

        const int FiveHours = 5 * 3600;
        Game.MinimizeWindowFor(FiveHours);
        WaitUntilIdle();
        Assert.True(IsAllowedWithCapOfOne());

        // A restart loads the default rules.
        bool IsAllowedWithCapOfOne()
        {
            SetInterstitialRules(maxInterstitialsPerSession: 1);
            // The interval between ads is 0 here, so after these two seconds the cap is what can
            // still refuse.
            Game.RunFor(2);
            return AdController.InterstitialRules.CanShowInterstitial(isOnHomeScreen: false, logsBlockReason: false);
        }
    }

    [Fact]
    public void UnlimitedEnergyIsPausedDuringAnInterstitial()
    {
        var usedBefore = StartUnlimitedEnergyAndGetUsedMs();
        // Created before the ad is requested, so that a failure during the request is not missed.
        var failures = new RecordedBusEvents<AnalyticsEvents.InterstitialFailedToShow>();
        AdController.TryShowInterstitial(AnalyticsEvents.AnalyticsReasonPrefix.Board);
        // Ends on either outcome; a failed ad then shows up in the assertions instead of keeping
        // the loop waiting.
        Game.RunUntil(() => Game.GameRoot.IsAdOpen || failures.Count > 0);
        Assert.True(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
        Assert.Empty(failures);

        Game.RunUntil(() => !Game.GameRoot.IsAdOpen);
        Assert.False(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
        // The seconds of the ad do not count as used unlimited energy.
        Assert.InRange(GetUsedUnlimitedEnergyMs() - usedBefore, 0, 1000);
    }

    [Fact]
    public void FailingToShowAnInterstitialDoesNotPauseUnlimitedEnergy()
    {
        var usedBefore = StartUnlimitedEnergyAndGetUsedMs();
        // Makes the ad fail, so the loop below should end through the failure event.
        AdCheats.SetAds(LocalAdNetwork.AdBehavior.Fail);
        var failures = new RecordedBusEvents<AnalyticsEvents.InterstitialFailedToShow>();
        AdController.TryShowInterstitial(AnalyticsEvents.AnalyticsReasonPrefix.Board);
        Game.RunUntil(() => Game.GameRoot.IsAdOpen || failures.Count > 0);
        // Pausing is tied to an ad that really opens; otherwise a failed one could leave the
        // energy paused.
        Assert.False(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
        Assert.Single(failures);

        Game.RunUntil(() => !Game.GameRoot.IsAdOpen);
        Assert.False(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
        Assert.InRange(GetUsedUnlimitedEnergyMs() - usedBefore, 0, 1000);
    }

    private long StartUnlimitedEnergyAndGetUsedMs()
    {
        const int TenMinutesMs = 600_000;
        // Sets just the interval, so with the other defaults the first interstitial is allowed at
        // once.
        SetInterstitialRules(secondsBetween: 30);
        // Ten minutes are far longer than the ad, so the unlimited energy cannot run out during
        // the test.
        Game.GameRoot.PlayerSave.ExtendUnlimitedEnergy(TenMinutesMs);
        Game.GameRoot.EnergyRefill.ResumeUnlimitedEnergy();
        return GetUsedUnlimitedEnergyMs();
    }

    /// <summary>
    /// The time since the stored start. For an ad of 5 seconds to leave it unchanged, the start
    /// must move forward by 5,000 ms as well; otherwise the difference exceeds the 1,000 ms that
    /// the tests tolerate.
    /// </summary>
    private long GetUsedUnlimitedEnergyMs() => DateUtils.GetCurrentUnixMilliseconds() - User.UnlimitedEnergyEntity.StartedTimeStampMs;

    [Fact]
    public void PoppingBubblesShowsInterstitialsWithinTheConfiguredLimits()
    {
        const int MinLevel = 12,
            FirstBubbleWithAd = 3,
            MaxAdsPerSession = 2;
        // Well above the two ads for bubbles, so the general cap cannot be what stops the third.
        const int HigherLimitOfAllInterstitials = 9;
        SetInterstitialRules(maxInterstitialsPerSession: HigherLimitOfAllInterstitials);
        var config = Balance.BubblesConfigOfMainBoard;
        config.BubblePinMinLevel = MinLevel;
        config.MinBubblePinCountForAd = FirstBubbleWithAd;
        config.SessionBubblePinAdLimit = MaxAdsPerSession;

        // Pops 1 and 2 come before the third bubble, the first that can bring an ad.
        for (int bubble = 1; bubble < FirstBubbleWithAd; bubble++)
            Assert.False(IsAdShownAfterPoppingBubble(MinLevel));
        // The third pop would be due by its number, but level 11 is below the minimum of 12.
        Assert.False(IsAdShownAfterPoppingBubble(MinLevel - 1));
        for (int ad = 1; ad <= MaxAdsPerSession; ad++)
            Assert.True(IsAdShownAfterPoppingBubble(MinLevel));
        // Number and level still fit, so the limit of two ads per session must be the reason.
        Assert.False(IsAdShownAfterPoppingBubble(MinLevel));

        bool IsAdShownAfterPoppingBubble(int playerLevel)
        {
            User.Level = playerLevel;
            // Puts a fresh bubble on the board for each call, because confirming the popup uses it
            // up.
            PopupManager.Open<BubblePopPopup>(popup => popup.Initialize(Game.PutItem($"{MakeupLevel3} bubbled", 3, 4)), isAutomatic: true);
            Game.RunFor(1);
            PopupManager.FindActivePopup<BubblePopPopup>()!.OnConfirmClicked();
            Game.RunFor(1.5f);
            // Noted while the ad is open, because the next lines wait until it has closed to leave
            // the screen ready for the next bubble.
            var isAdShown = Game.GameRoot.IsAdOpen;
            Game.RunUntil(() => !Game.GameRoot.IsAdOpen);
            WaitUntilIdle();
            return isAdShown;
        }
    }

    /// <param name="taskNumberBeforeNoAdsOffer">The number of the task after whose ad "no ads" is offered; -1 for none.</param>
    /// <param name="firstTaskNumber">The first task after which an ad can follow, apart from <paramref name="earlyTaskNumbers"/>.</param>
    /// <param name="earlyTaskNumbers">Earlier tasks after which an ad can follow at once.</param>
    private static void SetInterstitialRules(
        int secondsBeforeFirst = 0,
        int secondsBetween = 0,
        int taskNumberBeforeNoAdsOffer = -1,
        int firstTaskNumber = 0,
        int[]? earlyTaskNumbers = null,
        int minEnergy = 0,
        int maxInterstitialsPerSession = int.MaxValue
    )
    {
        const int SecondsAfterAdClip = 0;
        // The position gives each number its meaning, so the order must not change. The early
        // tasks come last because their count varies, and null adds none.
        // AssertInterstitialIsAllowed produces "60,30,0,-1,5,2,3", SetRulesForFirstInterstitial
        // "60,30,0,-1,5".
        int[] values =
        [
            secondsBeforeFirst,
            secondsBetween,
            SecondsAfterAdClip,
            taskNumberBeforeNoAdsOffer,
            firstTaskNumber,
            .. earlyTaskNumbers ?? [],
        ];
        // The minimum energy and the cap per session are separate arguments and not part of the
        // list.
        AdCheats.SetInterstitialRules(string.Join(',', values), minEnergy, maxInterstitialsPerSession);
    }
}
