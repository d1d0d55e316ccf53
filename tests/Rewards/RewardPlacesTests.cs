using System.Reflection;
using Tests.RecurringEventsTests;
using Tests.ScreensTests;
using static RibbonRoom.BalanceShopConfigModel;

namespace Tests.RewardsTests;

/// <summary>Each place where a designer may put prizes shows them all, and the player gets just these: one of each kind, none, or six.</summary>
public sealed partial class PlacesTests : IDisposable
{
    private const double WeekAndSunday = 11 * 86400;

    private static readonly RewardEntry[] Kinds =
    [
        RewardEntry.CreateCurrency(61, 4),
        RewardEntry.CreateCurrency(62, 5),
        RewardEntry.CreateCurrency(63, 50),
        RewardEntry.CreateCurrency(64, 2),
        RewardEntry.CreateUnlimitedEnergy(300),
        RewardEntry.CreateBooster(1, 1),
        RewardEntry.CreateItem(170, 1, 3),
        RewardEntry.CreateItem(1, 2, 1),
    ];

    private HeadlessGame _game = new(isDeveloper: true);

    private static IEnumerable<RewardEntry[]> Cases => Kinds.Select(kind => new[] { kind }).Append([]).Append(Kinds[1..7]);

    private BoardEntity Player => _game.Master.BoardEntity;

    private static DailyChallengeDayHandler Day => CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;

    private static CardAlbumHandler Book => CardAlbumManager.Current!.CurrentAlbum!;

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(nameof(CalendarDay), "")]
    [InlineData(nameof(CalendarBox), "")]
    [InlineData(nameof(WheelsJackpot), "PrizeWheel")]
    [InlineData(nameof(Trail), "EndlessTreasure")]
    [InlineData(nameof(TrailsSale), "EndlessTreasure")]
    [InlineData(nameof(Season), "SeasonPass")]
    [InlineData(nameof(SeasonsPackedPresent), "SeasonPass")]
    [InlineData(nameof(PartysJob), "DailyChallenge")]
    [InlineData(nameof(PartysBigReward), "DailyChallenge")]
    [InlineData(nameof(PartysWeek), "DailyChallenge")]
    [InlineData(nameof(Makeover), "")]
    [InlineData(nameof(Letter), "Inbox")]
    [InlineData(nameof(StarShop), "CardAlbum")]
    [InlineData(nameof(FullBook), "CardAlbum")]
    [InlineData(nameof(Offer), "SpecialOffers")]
    [InlineData(nameof(StoryChapter), "")]
    [InlineData(nameof(AlbumPage), "CardAlbum")]
    [InlineData(nameof(Supply), "DailySupplies")]
    [InlineData(nameof(StarterPack), "")]
    [InlineData(nameof(WheelsSlice), "PrizeWheel")]
    public void AtHome(string place, string feature)
    {
        HeadlessEngine.EnableFeatures(feature);
        _game.Start().SetLevelAndBoosters(16, 3);
        _game.Restart(WeekAndSunday);
        GoHome();
        Visit((Place)GetType().GetMethod(place, BindingFlags.Instance | BindingFlags.Static | BindingFlags.NonPublic)!.Invoke(this, null)!);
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
    public void InAnEvent(string name)
    {
        _game.Dispose();
        var turn = new TimedEvent(name);
        _game = turn;
        turn.Join();
        Settle();
        Close();
        var handler = CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(TimedEvent.Turns[name].ID)!;
        Visit(EventsStep(handler));
        if (handler is not HatTrickHandler trick)
            return;
        Visit(HatsGrandPrize(trick));
        Visit(HatsSidePrize(trick));
    }

    [Fact]
    public void InTheGarden()
    {
        _game.Dispose();
        var garden = new BoardWeeksTests.EventPlay(developer: true);
        _game = garden;
        garden.Enter();
        Visit(GardensHamper());
    }

    private void Visit(Place place)
    {
        foreach (var prizes in Cases)
        {
            if (place.Deliver(prizes) is not { } record)
                continue;
            string what = $"{prizes.Length} of {string.Join(", ", prizes.Select(prize => prize.GetDescription()))}";
            var expected = PlayersOwn.Sum(record.GetValidEntries());
            Assert.True(expected.Count > 0 == prizes.Length > 0, $"{what}: the record holds {expected.Count}");
            place.Open();
            Settle();
            var shown = PlayersOwn.Sum(place.Shown());
            var before = PlayersOwn.Count(_game.User);
            place.Take();
            var gained = _game.User.Since(before);
            Assert.True(Same(expected, gained), $"{what}: promised {Said(expected)}, paid {Said(gained)}");
            if (place.IsShownAfter)
            {
                _game.RunFor(4);
                shown = PlayersOwn.Sum(place.Shown());
            }
            Assert.True(Same(expected, shown), $"{what}: promised {Said(expected)}, shown {Said(shown)}");
            Close();
        }
    }

    private static bool Same(Dictionary<string, int> one, Dictionary<string, int> other) =>
        one.Count == other.Count && one.All(own => other.GetValueOrDefault(own.Key) == own.Value);

    private static string Said(Dictionary<string, int> prizes) => string.Join(", ", prizes.Select(own => $"{own.Value} {own.Key}"));

    /// <summary>Those in a bubble count though it is still closed.</summary>
    private static IEnumerable<RewardEntry> In(Node? place, bool inDepth = true) =>
        place
            ?.GetComponentsInChildren<RewardView>()
            .Where(image => image.Node.Active && (inDepth || image.Node.Parent == place))
            .Select(image => image.Reward)
            .OfType<RewardEntry>()
        ?? [];

    private static T Top<T>()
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
                _game.Tap(ScreenTest.Anywhere);
            else
                _game.PressKey(Key.Escape);
            Settle();
        }
    }

    /// <param name="Deliver">Writes the prizes into the configuration; null where it has no member for them.</param>
    /// <param name="Shown">What can be seen, or read in a bubble.</param>
    /// <param name="Take">What its button does.</param>
    private sealed record Place(Func<RewardEntry[], IReward?> Deliver, Action Open, Func<IEnumerable<RewardEntry>> Shown, Action Take)
    {
        /// <summary>It is a surprise until then.</summary>
        public bool IsShownAfter { get; init; }
    }
}
