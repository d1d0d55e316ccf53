using Tests.CardAlbumTests;
using static Tests.ItemCodes;

namespace RulesTests;

public sealed class RandomCardPickerTests : RulesTestBase
{
    private const int PickedCardsPerTest = 30_000;

    /// <summary>Rows in the config's tables of probabilities, counted from 0.</summary>
    private const int MiddleRowOfProbabilityTable = 16,
        LastRowOfProbabilityTable = 32,
        RowBeyondProbabilityTable = 500;

    private readonly CardAlbumConfig _album = BuiltInCardAlbum.LoadConfig();

    public RandomCardPickerTests() => Rng.SetSeed(7);

    /// <param name="expectedPercentages">The percentages of cards with 1 to 5 stars.</param>
    [Theory]
    [InlineData(GreenCardPack, 45, 35, 15, 5, 0)]
    [InlineData(GoldenCardPack, 10, 20, 30, 25, 15)]
    public void StarCountsOfCardsFollowTheProbabilitiesOfTheirPack(string packCode, params int[] expectedPercentages)
    {
        var pack = _album.GetCardPackConfig(packCode);
        var albumSave = new CardCollectionAlbumEntity(_album);
        List<AlbumCard> randomCards = [];
        for (int i = 0; i < PickedCardsPerTest / pack.PackRewards.Count; i++)
        {
            var cards = PickCards(albumSave, pack);
            // The first card always has the pack's star count.
            Assert.Equal(pack.StarCount, cards[0].StarCount);
            randomCards.AddRange(cards.Skip(1));
        }
        for (var stars = 1; stars <= 5; stars++)
        {
            var percentage = 100d * randomCards.Count(card => card.StarCount == stars) / randomCards.Count;
            Assert.Equal(expectedPercentages[stars - 1], percentage, tolerance: 1.5);
        }
    }

    /// <param name="earlierCards">
    /// The number of cards with these stars that the player has received before. The table has a row for each such number, and the last row
    /// is also used for all higher numbers.
    /// </param>
    [Theory]
    [InlineData(4, 0)]
    [InlineData(4, MiddleRowOfProbabilityTable)]
    [InlineData(5, LastRowOfProbabilityTable)]
    [InlineData(5, RowBeyondProbabilityTable)]
    public void NewAndGoldenCardsArePickedWithTheConfiguredProbabilities(int stars, int earlierCards)
    {
        var albumSave = new CardCollectionAlbumEntity(_album);
        AddEverySecondCard();
        (albumSave.FourStarCardCount, albumSave.FiveStarCardCount) = (earlierCards, earlierCards);
        var pack = new NormalCardPackConfig { PackRewards = [new() { StarProbabilities = [new() { StarCount = stars, Rate = 1 }] }] };

        var pickedCards = Enumerable.Range(0, PickedCardsPerTest).Select(_ => PickCards(albumSave, pack)[0]).ToList();

        const double Tolerance = 0.015;
        var row = Math.Min(earlierCards, LastRowOfProbabilityTable);
        var rates = _album.CardProbabilities[stars - 1].OpenRates[row];
        Assert.Equal(rates.NewRate, GetShare(card => card is { IsNewCard: true, IsGolden: false }), Tolerance);
        Assert.Equal(rates.DupeRate, GetShare(card => card is { IsNewCard: false, IsGolden: false }), Tolerance);
        Assert.Equal(rates.NewGoldRate, GetShare(card => card is { IsNewCard: true, IsGolden: true }), Tolerance);

        void AddEverySecondCard()
        {
            foreach (var page in _album.Categories)
            foreach (var card in page.Cards.Where(card => card.ID % 2 == 0))
                albumSave.TryAddCard(page.ID, card.ID);
        }

        double GetShare(Predicate<AlbumCard> condition) => pickedCards.FindAll(condition).Count / (double)PickedCardsPerTest;
    }

    /// <summary>After the end of the table, the last two rows are used in turn: 0 1 2 3 4, 3 4, 3 4 …</summary>
    [Theory]
    [InlineData(2, 2)]
    [InlineData(5, 3)]
    [InlineData(8, 4)]
    public void TheLastRowsOfTheProbabilityTableRepeatAfterItsEnd(int earlierCards, int expectedRow) =>
        Assert.Equal(expectedRow, RandomCardPicker.GetChanceTableRowIndex(earlierCards, rowCount: 5, repeatedRowCount: 2));

    /// <param name="repeatedRows">How many rows at the end repeat: only the last one, or a number that does not fit the five rows.</param>
    [Theory]
    [InlineData(1)]
    [InlineData(0)]
    [InlineData(9)]
    public void AfterTheEndOfTheProbabilityTableItsLastRowIsUsedAgain(int repeatedRows)
    {
        const int RowCount = 5,
            LastRow = RowCount - 1;
        Assert.Equal(LastRow, RandomCardPicker.GetChanceTableRowIndex(pulledCardCount: 99, RowCount, repeatedRows));
    }

    [Fact]
    public void ReplacingTheCardsOfAPackGivesOnlyOtherCards()
    {
        var albumSave = new CardCollectionAlbumEntity(_album);
        var pack = _album.GetCardPackConfig(ShinyGoldenCardPack);
        for (int i = 0; i < 200; i++)
        {
            var cards = PickCards(albumSave, pack);
            var firstCards = cards.ToList();
            new RandomCardPicker(_album, albumSave).PickCards(pack, cards);
            const int CardsPerPack = 8;
            var differentCards = firstCards.Concat(cards).Select(card => (card.PageId, card.ID)).Distinct();
            Assert.Equal(2 * CardsPerPack, differentCards.Count());
            albumSave.AddCards(cards);
        }
    }

    [Fact]
    public void APackThatHasAllCardsOfAStarCountUsesTheNearestStarCount()
    {
        var cardWithFiveStars = new PackCardProbabilities { StarProbabilities = [new() { StarCount = 5, Rate = 1 }] };
        const int MoreFiveStarCardsThanAlbumHas = 14;
        var packWithFiveStarCards = new NormalCardPackConfig
        {
            PackRewards = [.. Enumerable.Repeat(cardWithFiveStars, MoreFiveStarCardsThanAlbumHas)],
        };
        Assert.Equal([5, 4], PickCards(new(_album), packWithFiveStarCards).Select(card => card.StarCount).Distinct());
    }

    /// <summary>
    /// Simulates 100 players who open all packs from tasks and the shop, and spend all stars. On average, they must have 30 to 50 cards
    /// after a week, the first page after 6 to 14 days, and 71 to 79 of the 81 cards at the end.
    /// </summary>
    [Fact]
    public void ADailyPlayerNearlyFillsTheAlbumInItsEightWeeks()
    {
        const int Albums = 100,
            Days = 56,
            CardsPerPage = 9;
        List<(int CardsAfterAWeek, int DayOfFirstFullPage, int CardsAtEnd)> albums = [];
        for (int i = 0; i < Albums; i++)
        {
            var albumSave = new CardCollectionAlbumEntity(_album);
            int cardsAfterAWeek = 0,
                dayOfFirstFullPage = Days;
            for (int day = 1; day <= Days; day++)
            {
                foreach (var item in GetCardPackCodesWonOnAlbumDay(day))
                    albumSave.AddCards(PickCards(albumSave, _album.GetCardPackConfig(item)));
                SpendStarsOnChests(albumSave);
                if (day == 7)
                    cardsAfterAWeek = albumSave.GetTotalOwnedCardCount();
                if (_album.Categories.Exists(category => albumSave.GetOwnedCardCount(category.ID) == CardsPerPage))
                    dayOfFirstFullPage = Math.Min(dayOfFirstFullPage, day);
            }
            albums.Add((cardsAfterAWeek, dayOfFirstFullPage, albumSave.GetTotalOwnedCardCount()));
        }
        Assert.InRange(albums.Average(album => album.CardsAfterAWeek), 30, 50);
        Assert.InRange(albums.Average(album => album.DayOfFirstFullPage), 6, 14);
        Assert.InRange(albums.Average(album => album.CardsAtEnd), 71, 79);
    }

    private static IEnumerable<string> GetCardPackCodesWonOnAlbumDay(int day)
    {
        // One pack is free in the shop, and the others are task rewards.
        string[] packs = [GreenCardPack, GreenCardPack, GreenCardPack, BlueCardPack];
        return packs.Concat(day % 2 == 0 ? [PinkCardPack] : []).Concat(day % 7 >= 5 ? [PurpleCardPack] : []);
    }

    private void SpendStarsOnChests(CardCollectionAlbumEntity albumSave)
    {
        var bestChest = _album.StarStoreConfig.ChestConfigs[^1];
        while (albumSave.StarCount >= bestChest.StarPrice)
        {
            albumSave.StarCount -= bestChest.StarPrice;
            // The sets 1 and 2 are packs.
            foreach (var item in bestChest.Reward!.Items!.Where(item => item.SetIDLevel[0] < '3'))
                albumSave.AddCards(PickCards(albumSave, _album.GetCardPackConfig(item.SetIDLevel)));
            // The player takes a missing card for the chest's joker.
            var missing = _album.Categories.SelectMany(category => category.Cards, (category, card) => (category.ID, Card: card.ID));
            if (missing.FirstOrDefault(card => !albumSave.HasCard(card.ID, card.Card)) is { ID: > 0 } wanted)
                albumSave.TryAddCard(wanted.ID, wanted.Card);
        }
    }

    private List<AlbumCard> PickCards(CardCollectionAlbumEntity albumSave, NormalCardPackConfig pack)
    {
        List<AlbumCard> cards = [];
        new RandomCardPicker(_album, albumSave).PickCards(pack, cards);
        return cards;
    }
}
