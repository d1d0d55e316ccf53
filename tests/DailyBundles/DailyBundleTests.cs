/*
 * Checks when the daily bundles open by themselves, when a new day replaces them, and how they
 * share home visits with other offers. Each test starts a headless game with chosen features and
 * moves its clock, by a restart or while it runs. GoHomeAndClosePopupsUntil then plays one home
 * visit and tells whether the awaited popup came up.
 */
using Tests.StartupTests;
using Tests.TasksTests;

namespace Tests.DailyBundleTests;

public class DailyBundleTests
{
    private const int SecondsPerDay = 86_400,
        LevelWithoutDiscoveryBox = 9,
        LevelWithSafeAndTreasureTrail = 14;

    [Fact]
    public void DailyBundlesOpenOnceADayAtTheFirstVisitOfTheHomeScreen()
    {
        using var game = StartGameWithBundles();
        Assert.True(game.GoHomeAndClosePopupsUntil<DailyBundlesPopup>());
        const int OneMinute = 60;
        // Both restarts stay a minute apart, so only the later restart a whole day on may bring
        // the popup back.
        game.Restart(secondsLater: OneMinute);
        Assert.False(game.GoHomeAndClosePopupsUntil<DailyBundlesPopup>());
        game.Restart(secondsLater: OneMinute);
        Assert.False(game.GoHomeAndClosePopupsUntil<DailyBundlesPopup>());

        game.Restart(secondsLater: SecondsPerDay);
        Assert.True(game.GoHomeAndClosePopupsUntil<DailyBundlesPopup>());
    }

    /// <summary>A new day of the bundles starts at midnight UTC.</summary>
    [Fact]
    public void DailyBundlesDoNotOpenAgainAtLocalMidnight()
    {
        const int TwoMinutes = 120;
        using var game = StartGameWithBundles();
        // Set before the first visit, so that the bundles open one minute before local midnight
        // and the shift by two minutes crosses it.
        SetTimeZoneWhoseMidnightIsInAMinute();
        Assert.True(game.GoHomeAndClosePopupsUntil<DailyBundlesPopup>());
        game.CloseAllPopups();
        game.ShiftClock(TwoMinutes);
        // Leaving for the board and returning makes a second home visit, which is when the bundles
        // would open again.
        game.Tap("PlayButton");
        game.RunUntil(() => game.ScreenName == "board");
        Assert.False(game.GoHomeAndClosePopupsUntil<DailyBundlesPopup>());

        static void SetTimeZoneWhoseMidnightIsInAMinute()
        {
            // Local time becomes one minute before midnight. At 15:00 UTC, 540 minutes remain, so
            // the offset is 8:59 and local time is 23:59.
            var minutesToUtcMidnight = DateUtils.GetMillisecondsToMidnight(useUTC: true) / 60_000;
            var offset = TimeSpan.FromMinutes(minutesToUtcMidnight - 1);
            const int LargestOffsetHours = 14;
            // A custom time zone accepts at most 14 hours either way. At 02:00 UTC the offset
            // would be 21:59; a day less gives -2:01, which also leads to 23:59, on the previous
            // date.
            if (offset.TotalHours > LargestOffsetHours)
                offset -= TimeSpan.FromDays(1);
            Device.TimeZone = TimeZoneInfo.CreateCustomTimeZone("Late", offset, null, null);
        }
    }

    [Fact]
    public void OnTheNextDayNewBundlesReplaceTheOpenPopup()
    {
        using var game = StartGameWithBundles();
        Assert.True(game.GoHomeAndClosePopupsUntil<DailyBundlesPopup>());
        // Kept from the first day, because a later lookup could find the popup of the new day
        // instead.
        var popupOfFirstDay = PopupManager.FindActivePopup<DailyBundlesPopup>()!;
        game.ShiftClock(SecondsPerDay);
        game.RunFor(2);
        Assert.False(popupOfFirstDay.IsAlive());
        // The daily gift opens first.
        Assert.True(game.GoHomeAndClosePopupsUntil<DailyBundlesPopup>());
    }

    [Fact]
    public void DailyBundlesDoNotOpenAfterTheSecondStartOfADayEvenIfTheyHaveNotOpenedBefore()
    {
        using var game = StartGameWithBundles();
        game.Restart(secondsLater: SecondsPerDay);
        // After the first start of this day, the player does not visit the home screen, where the bundles would open.
        game.Restart(secondsLater: 60);
        Assert.False(game.GoHomeAndClosePopupsUntil<DailyBundlesPopup>());
        // The bundles can still be bought, so the missing popup comes from the rule about the
        // second start and not from missing bundles.
        Assert.True(DailyBundlesHandler.AreBundlesAvailable);
    }

    [Fact]
    public void APlayerBelowTheUnlockLevelGetsNoDailyBundles()
    {
        using var game = StartGameWithBundles();
        const int LevelWithoutBundles = 1;
        // The game starts at level 9 with bundles, so the drop to level 1 must take effect at
        // once, and the following day must create no new ones.
        game.User.Level = LevelWithoutBundles;
        Assert.False(DailyBundlesHandler.AreBundlesAvailable);
        game.ShiftClock(SecondsPerDay);
        game.RunFor(2);
        Assert.Null(game.GameRoot.PlayerSave.GetShopEntity().DailyBundlesEntity.FindBundlesOfToday());
        Assert.Null(HeadlessEngine.FindVisibleNode("DailyBundlesHomeIcon"));
    }

    [Fact]
    public void ATapOnAnItemOfABundleOpensItsItemTree()
    {
        using var game = StartGameWithBundles();
        Assert.True(game.GoHomeAndClosePopupsUntil<DailyBundlesPopup>());
        // The popup is found before the game accepts input, so the tap has to wait.
        game.RunUntil(() => game.AcceptsInput);
        var bundles = PopupManager.FindActivePopup<DailyBundlesPopup>()!.BundleViews;
        var items = bundles.SelectMany(bundle => bundle.RewardsParent!.GetComponentsInChildren<RewardView>());
        // Only an item with an active info icon is tapped, since that icon marks the items for
        // which this test expects a tree.
        game.TapNode(items.First(item => item.InfoIcon!.Active).Node);
        game.RunFor(1);
        Assert.Equal(nameof(ItemTreePopup), game.PopupName);
    }

    /// <summary>Only one offer opens per visit, and the bundles are due on every day.</summary>
    [Fact]
    public void APlayerWhoComesHomeOnceADayGetsToKnowTheTreasureTrailAndTheSafeBeforeTheBundlesReturn()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessGame.EnableGameFeatures("DailyBundles", "EndlessTreasure", "Safe");
        game.StartAtLevel(LevelWithSafeAndTreasureTrail);
        List<string> offers = [];
        for (var day = 1; day <= 4; day++)
        {
            // Stops at the first of the three offers, so each day adds one name. The restart then
            // ends the visit before another offer could open.
            game.GoHomeAndClosePopupsUntil(() => game.PopupName is "DailyBundlesPopup" or "EndlessTreasurePopup" or "GemSafePopup");
            offers.Add(game.PopupName);
            game.Restart(secondsLater: SecondsPerDay);
        }
        // The bundles give way on the first two days, until each of the other offers has been seen
        // once.
        Assert.Equal(["EndlessTreasurePopup", "GemSafePopup", "DailyBundlesPopup", "DailyBundlesPopup"], offers);
    }

    /// <summary>With all features, two popups with a higher priority open on nearly every day.</summary>
    [Fact]
    public void APlayerWhoComesHomeOnceADayGetsToKnowTheTreasureTrailAndTheSafeWithAllFeatures()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
        game.StartAtLevel(LevelWithSafeAndTreasureTrail);
        HashSet<string> seenPopups = [];
        for (var day = 1; day <= 8; day++)
        {
            game.GoHomeAndClosePopupsUntil(() =>
            {
                // The condition is never met, so the helper closes popup after popup and the set
                // collects the name of each one it checks.
                seenPopups.Add(game.PopupName);
                return false;
            });
            game.Restart(secondsLater: SecondsPerDay);
        }
        Assert.Superset(new HashSet<string> { "EndlessTreasurePopup", "GemSafePopup" }, seenPopups);
    }

    /// <summary>
    /// Features are enabled between construction and start, so the game already starts with them.
    /// The caller owns the game and must dispose it.
    /// </summary>
    private static HeadlessGame StartGameWithBundles()
    {
        var game = new HeadlessGame(isDeveloper: true);
        HeadlessGame.EnableGameFeatures("DailyBundles");
        game.StartAtLevel(LevelWithoutDiscoveryBox);
        return game;
    }
}
