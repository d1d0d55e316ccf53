/*
 * Tests how packs are turned into cards, mostly by drawing many times from the shipped album and
 * comparing shares or averages with its tables. Draw asks a new CardPicker for cards but does not
 * put them into the record; only Claim and TryAddCard do that. A test thereby chooses whether its
 * draws are independent or build on one another. The remaining tests cover the pure rules: which
 * chance row applies, which page look is used and where cards lie on the screen.
 */
namespace Tests.CardAlbumTests;

public class DrawTests
{
    /// <summary>
    /// A share of one half, measured over 30,000 draws, strays by about 0.003 (one standard
    /// deviation), so a tolerance of 0.015 leaves room for five times that.
    /// </summary>
    private const int Draws = 30_000;

    private readonly CardAlbumConfig _album = Gossip.Album();

    /// <summary>
    /// xUnit creates a new instance for each test case, so each one begins with the same seed,
    /// whatever ran before it.
    /// </summary>
    public DrawTests() => Rng.SetSeed(7);

    [Theory]
    [InlineData("1_1", "45 35 15 5 0")]
    [InlineData("1_5", "10 20 30 25 15")]
    public void Stars_come_as_often_as_the_pack_says(string item, string percent)
    {
        var pack = _album.Pack(item);
        var record = new CardCollectionAlbumEntity(_album);
        var stars = new int[6];
        // Divided by the cards in a pack, so that about 30,000 cards are drawn whatever the pack's
        // size.
        for (int i = 0; i < Draws / pack.PackRewards.Count; i++)
        {
            var cards = Draw(record, pack);
            // The first card has the star count that the pack promises. It is left out of the
            // tally below, which would otherwise lean towards that count.
            Assert.Equal(pack.StarCount, cards[0].StarCount);
            cards.Skip(1).ToList().ForEach(card => stars[card.StarCount]++);
        }
        // The first percentage belongs to one star, hence i + 1: in "45 35 15 5 0" the 45 is
        // compared with stars[1]. Place 0 of the array stays empty.
        foreach (var (i, share) in percent.Split(' ').Select(double.Parse).Index())
            Assert.Equal(share, 100d * stars[i + 1] / stars.Sum(), 1.5);
    }

    /// <summary>With some cards of each kind taken, so that every kind can be had.</summary>
    [Theory]
    [InlineData(4, 0)]
    [InlineData(4, 16)]
    [InlineData(5, 32)]
    [InlineData(5, 500)]
    public void New_and_golden_cards_come_as_often_as_their_row_says(int stars, int tries)
    {
        var record = new CardCollectionAlbumEntity(_album);
        foreach (var category in _album.Categories)
        foreach (var card in category.Cards.Where(card => card.ID % 2 == 0))
            record.TryAddCard(category.ID, card.ID);
        (record.FourStarCardCount, record.FiveStarCardCount) = (tries, tries);
        // One card with a certain star count, so that only new, known and golden are left to
        // chance.
        var pack = new NormalCardPack { PackRewards = [new() { StarProbabilities = [new() { StarCount = stars, Rate = 1 }] }] };

        // Nothing is claimed in between, so all draws meet the same record and the same number of
        // tries.
        var drawn = Enumerable.Range(0, Draws).Select(_ => Draw(record, pack)[0]).ToList();
        // Rows are found by star count less one, then by tries. 16 tries read row 16, while 500
        // are held at row 32.
        var row = _album.CardProbabilities[stars - 1].OpenRates[Math.Min(tries, 32)];
        Assert.Equal(row.NewRate, Share(card => card is { IsNewCard: true, IsGolden: false }), 0.015);
        Assert.Equal(row.DupeRate, Share(card => card is { IsNewCard: false, IsGolden: false }), 0.015);
        Assert.Equal(row.NewGoldRate, Share(card => card is { IsNewCard: true, IsGolden: true }), 0.015);

        double Share(Predicate<AlbumCardInfo> kind) => drawn.FindAll(kind).Count / (double)Draws;
    }

    /// <summary>
    /// Within the table the tries are the row: 2 gives 2. With 5 rows and a gap of 2, rows 3 and 4
    /// alternate from then on, so 5 tries give 3 and 8 give 4. A gap of 1 leaves only the last row,
    /// and the unfitting gaps 0 and 9 also end at row 4 instead of failing.
    /// </summary>
    [Theory]
    [InlineData(2, 5, 2, 2)]
    [InlineData(5, 5, 2, 3)]
    [InlineData(8, 5, 2, 4)]
    [InlineData(99, 5, 1, 4)]
    [InlineData(99, 5, 0, 4)]
    [InlineData(99, 5, 9, 4)]
    public void After_the_end_of_the_table_its_last_rows_take_turns(int tries, int rows, int gap, int row) =>
        Assert.Equal(row, CardPicker.GetChanceRowIndex(tries, rows, gap));

    [Theory]
    [InlineData(1, "garden")]
    [InlineData(2, "street")]
    [InlineData(9, "street")]
    public void Each_page_has_its_own_look_and_those_beyond_the_last_have_that(int category, string backdrop)
    {
        // Categories count from 1, so 2 is the last page here and 9 falls back to it.
        var album = CardAlbumContent.Parse("""{ "Pages": [{ "Backdrop": "garden" }, { "Backdrop": "street" }] }""");
        Assert.Equal(backdrop, album.GetPage(category).Backdrop);
    }

    [Fact]
    public void HoweverManyCardsAPackHoldsNoneHidesAnother()
    {
        var size = new Vector2(300, 400);
        for (var count = 1; count < 14; count++)
        {
            // A placement names the centre of a card, so half the scaled size is taken off to get
            // the corner that Rect wants.
            var cards = CardLayout
                .GetPlacements(count)
                .ConvertAll(card => new Rect(card.Position - size * card.Scale / 2, size * card.Scale));
            Assert.Equal(count, cards.Count);
            // Positions are measured from the middle of the screen, so a card's outer edge may lie
            // at most half the screen's width away.
            Assert.DoesNotContain(cards, card => MathF.Abs(card.Center.X) + card.Width / 2 > Screen.Size.X / 2);
            Assert.DoesNotContain(cards, card => cards.Exists(other => other != card && other.Overlaps(card)));
        }
    }

    [Fact]
    public void A_pack_drawn_anew_holds_other_cards_and_none_twice()
    {
        var record = new CardCollectionAlbumEntity(_album);
        var pack = _album.Pack("2_5");
        for (int i = 0; i < 200; i++)
        {
            var cards = Draw(record, pack);
            // A copy, because PickCards replaces the contents of the list it is given.
            var before = cards.ToList();
            // The list still holds the first hand, which tells the picker what to avoid. The two
            // hands together must make 16 different cards.
            new CardPicker(_album, record).PickCards(pack, cards);
            Assert.Equal(16, before.Concat(cards).Select(card => (card.CategoryID, card.ID)).Distinct().Count());
            // Only the second hand is claimed, so the rule is tried on an empty record first and
            // then on an ever fuller one.
            record.Claim(cards);
        }
    }

    [Fact]
    public void Where_no_card_of_a_star_count_is_left_the_nearest_count_steps_in()
    {
        var one = new CardPackReward { StarProbabilities = [new() { StarCount = 5, Rate = 1 }] };
        var pack = new NormalCardPack { PackRewards = [.. Enumerable.Repeat(one, 14)] };
        // Fourteen five-star cards are more than the album has. Distinct keeps the order of first
        // appearance, so this also shows that the fives come before any four.
        Assert.Equal([5, 4], Draw(new(_album), pack).Select(card => card.StarCount).Distinct());
    }

    /// <summary>What a player who comes every day gets out of 56 days, tasks, shop and stars included.</summary>
    [Fact]
    public void The_book_fills_over_its_weeks_and_the_last_gaps_itch()
    {
        const int Albums = 100,
            Days = 56;
        List<(int Week, int FirstPage, int End)> albums = [];
        for (int i = 0; i < Albums; i++)
        {
            var record = new CardCollectionAlbumEntity(_album);
            // An album that fills no page within the time counts as day 56, which pulls the
            // average up.
            int week = 0,
                firstPage = Days;
            for (int day = 1; day <= Days; day++)
            {
                foreach (var item in PacksOf(day))
                    record.Claim(Draw(record, _album.Pack(item)));
                // Stars are spent before the counting, so that cards from chests belong to the
                // same day.
                SpendStars(record);
                if (day == 7)
                    week = record.GetTotalOwnedCardCount();
                if (_album.Categories.Exists(category => record.GetOwnedCardCount(category.ID) == 9))
                    firstPage = Math.Min(firstPage, day);
            }
            albums.Add((week, firstPage, record.GetTotalOwnedCardCount()));
        }
        Assert.InRange(albums.Average(album => album.Week), 30, 50);
        Assert.InRange(albums.Average(album => album.FirstPage), 6, 14);
        Assert.InRange(albums.Average(album => album.End), 71, 79);
    }

    private static IEnumerable<string> PacksOf(int day)
    {
        // The free one of the shop, and what customers pay with.
        string[] packs = ["1_1", "1_1", "1_1", "1_2"];
        // Day 6 brings six packs: the four daily ones, 1_3 for an even day and 1_4, which comes on
        // days 5 and 6 of each week.
        return packs.Concat(day % 2 == 0 ? ["1_3"] : []).Concat(day % 7 >= 5 ? ["1_4"] : []);
    }

    private void SpendStars(CardCollectionAlbumEntity record)
    {
        // Saves for the last chest alone. Duplicates claimed from it add stars again, which the
        // loop's condition takes into account.
        var best = _album.StarStoreConfig.ChestConfigs[^1];
        while (record.StarCount >= best.StarPrice)
        {
            record.StarCount -= best.StarPrice;
            // Lets through items such as 1_4 or 2_5. Pack throws for an item that is not a normal
            // pack, so the others must not reach it.
            foreach (var item in best.Reward!.Items!.Where(item => item.SetIDLevel[0] < '3'))
                record.Claim(Draw(record, _album.Pack(item.SetIDLevel)));
            // The joker becomes a card that is missing.
            var missing = _album.Categories.SelectMany(category => category.Cards, (category, card) => (category.ID, Card: card.ID));
            // With nothing missing, FirstOrDefault gives a tuple of zeros, which the test for an
            // ID above 0 turns away.
            if (missing.FirstOrDefault(card => !record.HasCard(card.ID, card.Card)) is { ID: > 0 } wanted)
                record.TryAddCard(wanted.ID, wanted.Card);
        }
    }

    private List<AlbumCardInfo> Draw(CardCollectionAlbumEntity record, NormalCardPack pack)
    {
        // Empty, so the picker has no earlier hand to avoid.
        List<AlbumCardInfo> cards = [];
        new CardPicker(_album, record).PickCards(pack, cards);
        return cards;
    }
}
