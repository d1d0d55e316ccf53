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
    private const int Energy = (int)CollectableType.Energy,
        Gem = (int)CollectableType.Gem,
        Coin = (int)CollectableType.Coin,
        Experience = (int)CollectableType.XP,
        PinkChestSet = 170,
        CardPackSet = 1;

    /// <summary>Tests start on a Wednesday, so this brings them to the Sunday of the next week, when all features run.</summary>
    private const double ToSunday = 11 * 86400;

    private static readonly RewardEntry[] RewardKinds =
    [
        RewardEntry.CreateCurrency(Energy, 4),
        RewardEntry.CreateCurrency(Gem, 5),
        RewardEntry.CreateCurrency(Coin, 50),
        RewardEntry.CreateCurrency(Experience, 2),
        RewardEntry.CreateUnlimitedEnergy(300),
        RewardEntry.CreateBooster(1, 1),
        RewardEntry.CreateItem(PinkChestSet, 1, 3),
        RewardEntry.CreateItem(CardPackSet, 2, 1),
    ];

    private HeadlessGame _game = new(isDeveloper: true);

    private static IEnumerable<RewardEntry[]> Cases => RewardKinds.Select(kind => new[] { kind }).Append([]).Append(RewardKinds[1..7]);

    private BoardEntity Player => _game.Master.BoardEntity;

    private static DailyChallengeDayHandler CurrentChallenge => CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;

    private static CardAlbumHandler CurrentAlbum => CardAlbumManager.Current!.CurrentAlbum!;

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(nameof(CalendarDay), "")]
    [InlineData(nameof(CalendarBox), "")]
    [InlineData(nameof(PrizeWheelJackpot), "PrizeWheel")]
    [InlineData(nameof(EndlessTreasureStep), "EndlessTreasure")]
    [InlineData(nameof(EndlessTreasurePackage), "EndlessTreasure")]
    [InlineData(nameof(SeasonPassStep), "SeasonPass")]
    [InlineData(nameof(SeasonPassStepInChest), "SeasonPass")]
    [InlineData(nameof(DailyChallengeTask), "DailyChallenge")]
    [InlineData(nameof(DailyChallengeBigReward), "DailyChallenge")]
    [InlineData(nameof(DailyChallengeWeekStep), "DailyChallenge")]
    [InlineData(nameof(MakeoverTask), "")]
    [InlineData(nameof(InboxMail), "Inbox")]
    [InlineData(nameof(CardStarShopChest), "CardAlbum")]
    [InlineData(nameof(CompleteCardAlbum), "CardAlbum")]
    [InlineData(nameof(SpecialOffer), "SpecialOffers")]
    [InlineData(nameof(StoryTask), "")]
    [InlineData(nameof(CardAlbumPage), "CardAlbum")]
    [InlineData(nameof(DailySupply), "DailySupplies")]
    [InlineData(nameof(StarterPack), "")]
    [InlineData(nameof(PrizeWheelSlice), "PrizeWheel")]
    public void AllRewardsInTheConfigOfAHomeScreenFeatureAreShownAndGranted(string place, string feature)
    {
        HeadlessEngine.EnableFeatures(feature);
        _game.Start().SetLevelAndBoosters(16, 3);
        _game.Restart(ToSunday);
        GoHome();
        CheckPlace(
            (Place)GetType().GetMethod(place, BindingFlags.Instance | BindingFlags.Static | BindingFlags.NonPublic)!.Invoke(this, null)!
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
    [InlineData("HatTrick")]
    [InlineData("GuessWho")]
    public void AllRewardsInTheConfigOfAnEventAreShownAndGranted(string name)
    {
        _game.Dispose();
        var eventGame = new TimedEvent(name);
        _game = eventGame;
        eventGame.Join();
        Settle();
        Close();
        var handler = CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(TimedEvent.EventsByName[name].ID)!;
        CheckPlace(EventStep(handler));
        if (handler is not HatTrickHandler hatTrick)
            return;
        CheckPlace(HatTrickTopReward(hatTrick));
        CheckPlace(HatTrickSideReward(hatTrick));
    }

    [Fact]
    public void AllRewardsInTheConfigOfABoardWeekOfferAreShownAndGranted()
    {
        _game.Dispose();
        var boardWeek = new BoardWeeksTests.BoardWeekGame(developer: true);
        _game = boardWeek;
        boardWeek.OpenEventBoard();
        CheckPlace(BoardWeekOffer());
    }

    private void CheckPlace(Place place)
    {
        foreach (var rewards in Cases)
        {
            if (place.WriteConfig(rewards) is not { } record)
                continue;
            string description = $"{rewards.Length} of {string.Join(", ", rewards.Select(reward => reward.GetDescription()))}";
            var expected = OwnedRewards.SumRewards(record.GetValidEntries());
            Assert.True(expected.Count > 0 == rewards.Length > 0, $"{description}: the record holds {expected.Count}");
            place.Open();
            Settle();
            var shown = OwnedRewards.SumRewards(place.GetShownRewards());
            var before = OwnedRewards.CountOwnedRewards(_game.User);
            place.Claim();
            var gained = _game.User.GetGainsSince(before);
            Assert.True(AreEqual(expected, gained), $"{description}: promised {Describe(expected)}, paid {Describe(gained)}");
            if (place.AreShownAfterClaim)
            {
                _game.RunFor(4);
                shown = OwnedRewards.SumRewards(place.GetShownRewards());
            }
            Assert.True(AreEqual(expected, shown), $"{description}: promised {Describe(expected)}, shown {Describe(shown)}");
            Close();
        }
    }

    private static bool AreEqual(Dictionary<string, int> one, Dictionary<string, int> other) =>
        one.Count == other.Count && one.All(own => other.GetValueOrDefault(own.Key) == own.Value);

    private static string Describe(Dictionary<string, int> rewards) => string.Join(", ", rewards.Select(own => $"{own.Value} {own.Key}"));

    /// <summary>Returns the rewards shown below a node, and those in its tooltips.</summary>
    private static IEnumerable<RewardEntry> GetRewardsBelow(Node? place, bool inDepth = true) =>
        place
            ?.GetComponentsInChildren<RewardView>()
            .Where(image => image.Node.Active && (inDepth || image.Node.Parent == place))
            .Select(image => image.Reward)
            .OfType<RewardEntry>()
        ?? [];

    private static T GetOpenPopup<T>()
        where T : BasePopup => PopupManager.FindActivePopup<T>()!;

    private void GoHome()
    {
        Settle();
        Close();
        for (var tries = 0; _game.ScreenName != "home" && tries < 4; tries++)
        {
            _game.Tap("HomeButton");
            Settle();
            Close();
        }
    }

    private void Settle()
    {
        var freeFrames = 0;
        _game.RunUntil(() => (freeFrames = _game.AcceptsInput && !_game.Master.AreRewardsFlying() ? freeFrames + 1 : 0) > 20);
    }

    private void Close()
    {
        for (var tries = 0; _game.PopupName != "none" && tries < 20; tries++)
        {
            if (_game.PopupName == nameof(RewardsShowPopup))
                _game.Tap(ScreenTest.EmptyPlace);
            else
                _game.PressKey(Key.Escape);
            Settle();
        }
    }

    /// <param name="WriteConfig">Writes the rewards into the config and returns it. Returns null if the config can't contain them.</param>
    /// <param name="GetShownRewards">Returns the rewards on the screen, also those in tooltips.</param>
    /// <param name="Claim">Does the same as the button of this place.</param>
    private sealed record Place(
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
