/*
 * Takes each reward place through the same cycle: write a reward set, open the place, read what it
 * shows, claim, and compare both results with the written config. A test first starts a suitable
 * game and then creates its place, because the factories look up handlers of the running game. A
 * place consists of delegates, so AssertRewardsAreShownAndGranted needs no knowledge of the
 * features. The helpers wait for flying rewards and close popups, so that each round begins in a
 * quiet state.
 */
using System.Reflection;
using Tests.RecurringEventsTests;
using Tests.ScreensTests;
using static RibbonRoom.BalanceShopConfigModel;

namespace Tests.RewardsTests;

/// <summary>
/// Each place where designers can configure rewards must show all of them, and the player must get exactly these. The tests try one reward
/// of each kind, none, and six.
/// </summary>
public sealed partial class RewardPlacesTests : IDisposable
{
    private const int EnergyId = (int)CollectableType.Energy,
        GemId = (int)CollectableType.Gem,
        CoinId = (int)CollectableType.Coin,
        ExperienceId = (int)CollectableType.XP,
        PinkChestSetId = 170,
        CardPackSetId = 1;

    /// <summary>Tests start on a Wednesday, so this brings them to the Sunday of the next week, when all features run.</summary>
    private const double SecondsUntilSundayOfNextWeek = 11 * 86400;

    /// <summary>
    /// The order matters, because TestedRewards cuts a range out of this array.
    /// </summary>
    private static readonly RewardEntry[] RewardsOfEachKind =
    [
        RewardEntry.CreateCurrency(EnergyId, 4),
        RewardEntry.CreateCurrency(GemId, 5),
        RewardEntry.CreateCurrency(CoinId, 50),
        RewardEntry.CreateCurrency(ExperienceId, 2),
        RewardEntry.CreateUnlimitedEnergy(300),
        RewardEntry.CreateBooster(1, 1),
        RewardEntry.CreateItem(PinkChestSetId, 1, 3),
        RewardEntry.CreateItem(CardPackSetId, 2, 1),
    ];

    /// <summary>
    /// Not readonly, because the tests of events and board weeks dispose of this game and put their
    /// own in its place. Dispose then releases the current one.
    /// </summary>
    private HeadlessGame _game = new(isDeveloper: true);

    /// <summary>
    /// Gives ten sets: eight with a single reward, an empty one, and the range 1..7. That range
    /// holds elements 1 to 6, from the gems to the pink chest, without energy and the card pack.
    /// </summary>
    private static IEnumerable<RewardEntry[]> TestedRewards =>
        RewardsOfEachKind.Select(kind => new[] { kind }).Append([]).Append(RewardsOfEachKind[1..7]);

    /// <summary>
    /// Read from the current game at each access, so it stays right after the game has been
    /// replaced.
    /// </summary>
    private BoardEntity Player => _game.Master.BoardEntity;

    private static DailyChallengeDayHandler CurrentChallenge => CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;

    private static CardAlbumHandler CurrentAlbum => CardAlbumManager.Current!.CurrentAlbum!;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The place is given by the name of its factory, because it can't be created before the game
    /// runs. With nameof, renaming a factory can't silently break a case.
    /// </summary>
    [Theory]
    [InlineData(nameof(CreateCalendarDayPlace), "")]
    [InlineData(nameof(CreateCalendarBoxPlace), "")]
    [InlineData(nameof(CreatePrizeWheelJackpotPlace), "PrizeWheel")]
    [InlineData(nameof(CreateEndlessTreasureStepPlace), "EndlessTreasure")]
    [InlineData(nameof(CreateEndlessTreasurePackagePlace), "EndlessTreasure")]
    [InlineData(nameof(CreateSeasonPassStepPlace), "SeasonPass")]
    [InlineData(nameof(CreateSeasonPassStepInChestPlace), "SeasonPass")]
    [InlineData(nameof(CreateDailyChallengeTaskPlace), "DailyChallenge")]
    [InlineData(nameof(CreateDailyChallengeBigRewardPlace), "DailyChallenge")]
    [InlineData(nameof(CreateDailyChallengeWeekStepPlace), "DailyChallenge")]
    [InlineData(nameof(CreateMakeoverTaskPlace), "")]
    [InlineData(nameof(CreateInboxMailPlace), "Inbox")]
    [InlineData(nameof(CreateCardStarShopChestPlace), "CardAlbum")]
    [InlineData(nameof(CreateCompleteCardAlbumPlace), "CardAlbum")]
    [InlineData(nameof(CreateSpecialOfferPlace), "SpecialOffers")]
    [InlineData(nameof(CreateStoryTaskPlace), "")]
    [InlineData(nameof(CreateCardAlbumPagePlace), "CardAlbum")]
    [InlineData(nameof(CreateDailySupplyPlace), "DailySupplies")]
    [InlineData(nameof(CreateStarterPackPlace), "")]
    [InlineData(nameof(CreatePrizeWheelSlicePlace), "PrizeWheel")]
    public void AllRewardsInTheConfigOfAHomeScreenFeatureAreShownAndGranted(string place, string feature)
    {
        // The features are enabled before the start, so that the game already finds them when it
        // loads.
        HeadlessEngine.EnableFeatures(feature);
        _game.Start().SetLevelAndBoosters(16, 3);
        _game.Restart(SecondsUntilSundayOfNextWeek);
        GoHome();
        // The factories are private and partly static, so both kinds are searched. Invoke ignores
        // the instance for a static method, so passing this works for both.
        AssertRewardsAreShownAndGranted(
            (RewardPlace)
                GetType().GetMethod(place, BindingFlags.Instance | BindingFlags.Static | BindingFlags.NonPublic)!.Invoke(this, null)!
        );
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
    public void AllRewardsInTheConfigOfAnEventAreShownAndGranted(string name) =>
        AssertRewardsAreShownAndGranted(CreateEventStepPlace(JoinEvent(name)));

    [Fact]
    public void AllRewardsInTheConfigOfHatTrickAreShownAndGranted()
    {
        // All three places use the same joined event, one after another. Each check closes its
        // popups before the next begins.
        var hatTrick = (HatTrickHandler)JoinEvent("HatTrick");
        AssertRewardsAreShownAndGranted(CreateEventStepPlace(hatTrick));
        AssertRewardsAreShownAndGranted(CreateHatTrickTopRewardPlace(hatTrick));
        AssertRewardsAreShownAndGranted(CreateHatTrickSideRewardPlace(hatTrick));
    }

    /// <summary>
    /// The name must be a key of EventsByName. The new game goes into the field before the
    /// invitation is accepted, because the waiting and closing helpers work on that field, and
    /// Dispose releases the game even if a later step throws.
    /// </summary>
    private RecurringEventHandlerBase JoinEvent(string name)
    {
        _game.Dispose();
        var eventGame = new TimedEventGame(name);
        _game = eventGame;
        eventGame.AcceptInvitation();
        WaitUntilRewardsHaveLanded();
        CloseAllPopups();
        return CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(TimedEventGame.EventsByName[name].ID)!;
    }

    [Fact]
    public void AllRewardsInTheConfigOfABoardWeekOfferAreShownAndGranted()
    {
        _game.Dispose();
        var boardWeek = new BoardWeeksTests.BoardWeekGame(developer: true);
        _game = boardWeek;
        boardWeek.OpenEventBoard();
        AssertRewardsAreShownAndGranted(CreateBoardWeekOfferPlace());
    }

    private void AssertRewardsAreShownAndGranted(RewardPlace place)
    {
        foreach (var rewards in TestedRewards)
        {
            if (place.WriteConfig(rewards) is not { } record)
                continue;
            string description = $"{rewards.Length} of {string.Join(", ", rewards.Select(reward => reward.GetDescription()))}";
            // The expectation comes from the returned config and not from the set, because a
            // config may lack a member for some of several rewards.
            var expected = OwnedRewardCounter.SumRewards(record.GetValidEntries());
            // Both must be empty or both filled. Without this check, a write that loses all
            // rewards would pass by comparing nothing with nothing.
            Assert.True(expected.Count > 0 == rewards.Length > 0, $"{description}: the record holds {expected.Count}");
            place.Open();
            WaitUntilRewardsHaveLanded();
            // Read before the claim, because claiming can close the popup or change what it shows.
            var shown = OwnedRewardCounter.SumRewards(place.GetShownRewards());
            // Counted after opening, when earlier rewards have landed, so that the difference
            // contains just what Claim pays.
            var before = OwnedRewardCounter.CountOwnedRewards(_game.User);
            place.Claim();
            var gained = _game.User.GetGainsSince(before);
            Assert.True(AreEqual(expected, gained), $"{description}: promised {Describe(expected)}, paid {Describe(gained)}");
            if (place.AreShownAfterClaim)
            {
                // Surprises need time to appear, so the first reading is replaced by one taken
                // four seconds after the claim.
                _game.RunFor(4);
                shown = OwnedRewardCounter.SumRewards(place.GetShownRewards());
            }
            Assert.True(AreEqual(expected, shown), $"{description}: promised {Describe(expected)}, shown {Describe(shown)}");
            CloseAllPopups();
        }
    }

    /// <summary>
    /// The counts must match too, or extra rewards in the second dictionary would go unnoticed. A
    /// missing key reads as 0: 5 gems against 5 coins have equal counts, but the lookup gives 0
    /// instead of 5.
    /// </summary>
    private static bool AreEqual(Dictionary<string, int> one, Dictionary<string, int> other) =>
        one.Count == other.Count && one.All(own => other.GetValueOrDefault(own.Key) == own.Value);

    private static string Describe(Dictionary<string, int> rewards) => string.Join(", ", rewards.Select(own => $"{own.Value} {own.Key}"));

    /// <summary>Returns the rewards shown below a node, and those in its tooltips.</summary>
    private static IEnumerable<RewardEntry> GetRewardsShownInNode(Node? place, bool inDepth = true) =>
        place
            ?.GetComponentsInChildren<RewardView>()
            .Where(image => image.Node.Active && (inDepth || image.Node.Parent == place))
            .Select(image => image.Reward)
            .OfType<RewardEntry>()
        ?? [];

    /// <summary>
    /// The result can be null despite its type, so callers that allow for a closed popup check for
    /// it.
    /// </summary>
    private static T GetOpenPopup<T>()
        where T : BasePopup => PopupManager.FindActivePopup<T>()!;

    private void GoHome()
    {
        WaitUntilRewardsHaveLanded();
        CloseAllPopups();
        // One tap may not be enough to get home, so it is tried up to four times. After that the
        // method returns without an error.
        for (var tries = 0; _game.ScreenName != "home" && tries < 4; tries++)
        {
            _game.Tap("HomeButton");
            WaitUntilRewardsHaveLanded();
            CloseAllPopups();
        }
    }

    private void WaitUntilRewardsHaveLanded()
    {
        // Counts free frames in a row and waits for 21 of them. A single busy frame sets the count
        // back to 0, so a short gap between two flying rewards doesn't end the wait.
        var freeFrames = 0;
        _game.RunUntil(() => (freeFrames = _game.AcceptsInput && !_game.Master.AreRewardsFlying() ? freeFrames + 1 : 0) > 20);
    }

    private void CloseAllPopups()
    {
        // Closing one popup can bring up the next, so this goes on until none is left, for at most
        // 20 tries. The reward show is closed by a tap on an empty spot, the others by Escape.
        for (var tries = 0; _game.PopupName != "none" && tries < 20; tries++)
        {
            if (_game.PopupName == nameof(RewardsShowPopup))
                _game.Tap(ScreenTestBase.EmptyScreenPosition);
            else
                _game.PressKey(Key.Escape);
            WaitUntilRewardsHaveLanded();
        }
    }

    /// <param name="WriteConfig">Writes the rewards into the config and returns it. Returns null if the config can't contain them.</param>
    /// <param name="GetShownRewards">Returns the rewards on the screen, also those in tooltips.</param>
    /// <param name="Claim">Does the same as the button of this place.</param>
    private sealed record RewardPlace(
        Func<RewardEntry[], IReward?> WriteConfig,
        Action Open,
        Func<IEnumerable<RewardEntry>> GetShownRewards,
        Action Claim
    )
    {
        /// <summary>True if the rewards are a surprise until the player claims them.</summary>
        public bool AreShownAfterClaim { get; init; }
    }
}
