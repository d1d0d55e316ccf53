/*
 * Runs a headless game, writes test rewards into the config of a place and compares three sums:
 * what the config promises, what the view shows and what the claim adds to the player. Each test
 * brings the game into the state that its place needs, builds a RewardSource and passes it to
 * AssertRewardsAreShownAndGranted, which does the comparing. The _game field is shared: event and
 * board week tests dispose of the first game and store another one before they build a source.
 * Sources look up live handlers while they are built, so the game must already run with the
 * feature enabled.
 */
using System.Reflection;
using Tests.RecurringEventsTests;
using Tests.ScreensTests;
using static RibbonRoom.ShopPackagesConfig;

namespace Tests.RewardsTests;

/// <summary>Each place with configured rewards must show exactly those that the player gets.</summary>
public sealed partial class RewardSourceTests : IDisposable
{
    /// <summary>
    /// The currency ids are the numeric values of CollectableType, because the reward helpers take
    /// plain ints.
    /// </summary>
    private const int EnergyId = (int)CollectableType.Energy,
        GemId = (int)CollectableType.Gem,
        CoinId = (int)CollectableType.Coin,
        XpId = (int)CollectableType.XP,
        PinkChestSetId = 170,
        CardPackSetId = 1;

    /// <summary>All features run on the Sunday of the next week.</summary>
    private const double SecondsUntilAllFeaturesRun = 11 * 86400;

    /// <summary>
    /// The order matters, because TestedRewardLists cuts a range out of this array by index.
    /// </summary>
    private static readonly RewardEntry[] OneRewardOfEachKind =
    [
        RewardEntry.CreateForCurrency(EnergyId, 4),
        RewardEntry.CreateForCurrency(GemId, 5),
        RewardEntry.CreateForCurrency(CoinId, 50),
        RewardEntry.CreateForCurrency(XpId, 2),
        RewardEntry.CreateForUnlimitedEnergy(300),
        RewardEntry.CreateForBooster(1, 1),
        RewardEntry.CreateForItem(PinkChestSetId, 1, 3),
        RewardEntry.CreateForItem(CardPackSetId, 2, 1),
    ];

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so each case starts with its
    /// own game. Dispose ends whichever game the field holds by then, so code that replaces the
    /// game must dispose of the old one itself.
    /// </summary>
    private HeadlessGame _game = new(isDeveloper: true);

    /// <summary>
    /// Gives ten lists: each of the eight rewards alone, then none, then six together. The range
    /// [1..7] covers the indexes 1 to 6, from the gems to the pink chest, and leaves out energy and
    /// the card pack. The empty list checks that a place without rewards shows and pays nothing.
    /// </summary>
    private static IEnumerable<RewardEntry[]> TestedRewardLists =>
        OneRewardOfEachKind.Select(kind => new[] { kind }).Append([]).Append(OneRewardOfEachKind[1..7]);

    /// <summary>
    /// Read through _game on each access, so it follows when a test swaps the game.
    /// </summary>
    private PlayerSave Player => _game.GameRoot.PlayerSave;

    private static DailyChallengeDayHandler CurrentDailyChallenge => CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;

    private static CardAlbum CurrentAlbum => CardAlbumManager.Current!.CurrentAlbum!;

    public void Dispose() => _game.Dispose();

    /// <param name="feature">A feature that must be enabled, or empty if the rewards are always available.</param>
    [Theory]
    [InlineData(nameof(CreateDailyCalendarSource), "")]
    [InlineData(nameof(CreateCalendarSurpriseBoxSource), "")]
    [InlineData(nameof(CreatePrizeWheelJackpotSource), "PrizeWheel")]
    [InlineData(nameof(CreateEndlessTreasureStepSource), "EndlessTreasure")]
    [InlineData(nameof(CreateEndlessTreasurePackageSource), "EndlessTreasure")]
    [InlineData(nameof(CreateSeasonPassStepSource), "SeasonPass")]
    [InlineData(nameof(CreateSeasonPassChestSource), "SeasonPass")]
    [InlineData(nameof(CreateDailyChallengeTaskSource), "DailyChallenge")]
    [InlineData(nameof(CreateDailyChallengeBigRewardSource), "DailyChallenge")]
    [InlineData(nameof(CreateDailyChallengeWeekStepSource), "DailyChallenge")]
    [InlineData(nameof(CreateMakeoverTaskSource), "")]
    [InlineData(nameof(CreateInboxMailSource), "Inbox")]
    [InlineData(nameof(CreateStarStoreChestSource), "CardAlbum")]
    [InlineData(nameof(CreateFullCardAlbumSource), "CardAlbum")]
    [InlineData(nameof(CreateSpecialOfferSource), "SpecialOffers")]
    [InlineData(nameof(CreateSpecialTaskSource), "")]
    [InlineData(nameof(CreateCardAlbumPageSource), "CardAlbum")]
    [InlineData(nameof(CreateDailySupplySource), "DailySupplies")]
    [InlineData(nameof(CreateStarterPackSource), "")]
    [InlineData(nameof(CreatePrizeWheelSliceSource), "PrizeWheel")]
    public void AllConfiguredRewardsOfAHomeScreenFeatureAreShownAndGranted(string nameOfSourceMethod, string feature)
    {
        // The order counts: the feature is enabled before the game starts, and the level is set
        // before the restart that leads to the day when all features run.
        HeadlessGame.EnableGameFeatures(feature);
        const int LevelWithAllFeatures = 16;
        _game.Start().SetPlayerLevelAndBoosters(LevelWithAllFeatures, boosters: 3);
        _game.Restart(SecondsUntilAllFeaturesRun);
        GoHome();
        // An attribute can only hold constants, so the factory comes as a name and is found by
        // reflection. It must be a private method without parameters, and it may be static, since
        // Invoke then ignores the target. It is invoked only after GoHome, because it reads the
        // running game at once.
        var sourceMethod = GetType().GetMethod(nameOfSourceMethod, BindingFlags.Instance | BindingFlags.Static | BindingFlags.NonPublic)!;
        AssertRewardsAreShownAndGranted((RewardSource)sourceMethod.Invoke(this, null)!);
    }

    [Theory]
    [InlineData("PinataParty")]
    [InlineData("DateNight")]
    [InlineData("ArtStudio")]
    [InlineData("Rush")]
    [InlineData("GalacticDream")]
    [InlineData("PoolRace")]
    [InlineData("AirRace")]
    [InlineData("GuessWho")]
    public void AllConfiguredRewardsOfAnEventAreShownAndGranted(string eventName) =>
        AssertRewardsAreShownAndGranted(CreateEventStepSource(JoinEvent(eventName)));

    /// <summary>
    /// The three sources share one joined game and run one after another, so each starts with the
    /// save that the previous one left behind.
    /// </summary>
    [Fact]
    public void AllConfiguredRewardsOfHatTrickAreShownAndGranted()
    {
        var hatTrick = (HatTrickHandler)JoinEvent("HatTrick");
        AssertRewardsAreShownAndGranted(CreateEventStepSource(hatTrick));
        AssertRewardsAreShownAndGranted(CreateHatTrickGrandPrizeSource(hatTrick));
        AssertRewardsAreShownAndGranted(CreateHatTrickHatRewardSource(hatTrick));
    }

    /// <summary>
    /// Replaces the game with one in which the named event runs, accepts the invitation and returns
    /// the event's handler. CurrentGame is static, so the old game is disposed of before the new
    /// one is created. The name must be a key of EventIdsAndSecondsUntilStartByName, or the lookup
    /// throws.
    /// </summary>
    private RecurringEventHandlerBase JoinEvent(string eventName)
    {
        _game.Dispose();
        var eventGame = new RecurringEventTestGame(eventName);
        _game = eventGame;
        eventGame.AcceptInvitation();
        WaitUntilRewardsHaveLanded();
        CloseAllPopups();
        return CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(
            RecurringEventTestGame.EventIdsAndSecondsUntilStartByName[eventName].ID
        )!;
    }

    [Fact]
    public void AllConfiguredRewardsOfABoardWeekOfferAreShownAndGranted()
    {
        // Most tests have no board week, so their game is replaced.
        _game.Dispose();
        var boardWeek = new BoardWeeksTests.BoardWeekTestGame(developer: true);
        _game = boardWeek;
        boardWeek.OpenEventBoard();
        AssertRewardsAreShownAndGranted(CreateBoardWeekOfferSource());
    }

    /// <summary>
    /// Runs the whole cycle for each list in the same game. The delegates depend on this order: the
    /// view must open after the config is written, and what it shows is read before the claim can
    /// change it.
    /// </summary>
    private void AssertRewardsAreShownAndGranted(RewardSource source)
    {
        foreach (var rewards in TestedRewardLists)
        {
            // Null means that this place can't hold the list, which is no failure.
            if (source.WriteRewardsToConfig(rewards) is not { } config)
                continue;
            string description = $"{rewards.Length} of {string.Join(", ", rewards.Select(reward => reward.GetDebugDescription()))}";
            var expected = OwnedRewardCounter.SumRewardAmountsByKey(config.GetValidRewards());
            // Both comparisons are evaluated before the ==, so this demands that config and list
            // are either both empty or both filled. Otherwise a config that lost its rewards would
            // compare nothing with nothing and pass.
            Assert.True(expected.Count > 0 == rewards.Length > 0, $"{description}: the config contains {expected.Count}");
            source.OpenView();
            WaitUntilRewardsHaveLanded();
            var shown = OwnedRewardCounter.SumRewardAmountsByKey(source.GetShownRewards());
            // Counted only after the view has opened and flights have landed, so that nothing
            // gained until then is taken for a part of the claim.
            var before = OwnedRewardCounter.CountOwnedRewards(_game.User);
            source.ClaimRewards();
            var gained = _game.User.GetRewardsGainedSince(before);
            // No frames run between the claim and this count, so the rewards must reach the save
            // during the claim itself and not when their flight ends.
            Assert.True(
                HaveEqualRewardAmounts(expected, gained),
                $"{description}: promised {DescribeRewardAmounts(expected)}, paid {DescribeRewardAmounts(gained)}"
            );
            // A surprise isn't visible before the claim, so the first reading is replaced by one
            // taken after the game has run on for a while.
            if (source.AreRewardsShownAfterClaim)
            {
                _game.RunFor(4);
                shown = OwnedRewardCounter.SumRewardAmountsByKey(source.GetShownRewards());
            }
            Assert.True(
                HaveEqualRewardAmounts(expected, shown),
                $"{description}: promised {DescribeRewardAmounts(expected)}, shown {DescribeRewardAmounts(shown)}"
            );
            // The next list must open its view anew, with no popup of this round on top.
            CloseAllPopups();
        }
    }

    /// <summary>
    /// With equal counts it is enough to look up the keys of one side. A missing key reads as 0 and
    /// so differs from a real amount: 2 of one key don't match 3 of it, nor 2 of another.
    /// </summary>
    private static bool HaveEqualRewardAmounts(Dictionary<string, int> first, Dictionary<string, int> second) =>
        first.Count == second.Count && first.All(own => second.GetValueOrDefault(own.Key) == own.Value);

    private static string DescribeRewardAmounts(Dictionary<string, int> rewards) =>
        string.Join(", ", rewards.Select(own => $"{own.Value} {own.Key}"));

    /// <summary>Returns the rewards shown by all descendants of a node, or only by its direct children.</summary>
    private static IEnumerable<RewardEntry> GetRewardsShownInNode(Node? node, bool includesDescendants = true) =>
        node?.GetComponentsInChildren<RewardView>()
            .Where(image => image.Node.Active && (includesDescendants || image.Node.Parent == node))
            .Select(image => image.Reward)
            .OfType<RewardEntry>()
        ?? [];

    /// <summary>
    /// The result is null at run time if no such popup is active, despite the return type. Callers
    /// that can meet this case must test for it.
    /// </summary>
    private static T GetOpenPopup<T>()
        where T : BasePopup => PopupManager.FindActivePopup<T>()!;

    /// <summary>
    /// Popups are closed before each tap and after it, since they can cover the button. The loop
    /// gives up after four taps, so a game that can't reach the home screen doesn't hang here.
    /// </summary>
    private void GoHome()
    {
        WaitUntilRewardsHaveLanded();
        CloseAllPopups();
        for (var tries = 0; _game.ScreenName != "home" && tries < 4; tries++)
        {
            _game.Tap("HomeButton");
            WaitUntilRewardsHaveLanded();
            CloseAllPopups();
        }
    }

    private void WaitUntilRewardsHaveLanded()
    {
        var freeFrames = 0;
        // Counts free frames in a row and starts again at 0 on a busy one, so the wait ends at the
        // 21st. A short gap between two flights therefore doesn't end it.
        _game.RunUntil(() => (freeFrames = _game.AcceptsInput && !_game.GameRoot.RewardFlights.AreRewardsFlying ? freeFrames + 1 : 0) > 20);
    }

    /// <summary>
    /// Closes one popup per round, at most 20, so that popups which keep coming back can't loop
    /// forever.
    /// </summary>
    private void CloseAllPopups()
    {
        for (var tries = 0; _game.PopupName != "none" && tries < 20; tries++)
        {
            // The reward presentation is dismissed by a tap on an empty spot, the others by
            // Escape.
            if (_game.PopupName == nameof(RewardPresentationPopup))
                _game.Tap(ScreenTestBase.EmptyScreenPosition);
            else
                _game.PressKey(Key.Escape);
            // Closing a popup can send rewards flying or bring up the next popup, so the name is
            // read again only when the game is at rest.
            WaitUntilRewardsHaveLanded();
        }
    }

    /// <param name="WriteRewardsToConfig">
    /// Writes the rewards into the config and returns it. Returns null if the config can't contain them.
    /// </param>
    /// <param name="GetShownRewards">Returns the rewards on the screen, also those in tooltips.</param>
    /// <param name="ClaimRewards">Does the same as the button of this place.</param>
    private sealed record RewardSource(
        Func<RewardEntry[], IReward?> WriteRewardsToConfig,
        Action OpenView,
        Func<IEnumerable<RewardEntry>> GetShownRewards,
        Action ClaimRewards
    )
    {
        /// <summary>True if the rewards are a surprise until the player claims them.</summary>
        public bool AreRewardsShownAfterClaim { get; init; }
    }
}
