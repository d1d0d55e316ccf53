/*
 * Tests the album's rules on plain objects, without steering a running game. Some tests ask
 * CardAlbumSeasons which albums are scheduled at a given moment, mostly through Resolve, which
 * passes one album, the built-in cycle and the player's records. The others work on a record, an
 * album or a manager built by hand: pages and books paid once, pages thinned out, cards counted by
 * stars, albums recognised by their content.
 */
namespace Tests.CardAlbumTests;

public class SeasonTests
{
    private const int Length = 56;
    /// <summary>
    /// The moment when season 2002 begins: resolved here without records, it comes first in the
    /// list.
    /// </summary>
    private static readonly DateTime Second = new(2025, 3, 10, 8, 0, 0, DateTimeKind.Utc);
    private static readonly SeasonalCycleConfig Cycle = BuiltInConfigFiles
        .Load<FeatureCalendarConfig>("default_feature_calendar_config")!
        .CardCollectionCycle!;

    [Theory]
    [InlineData(false, false, "2002 2003")]
    [InlineData(true, false, "2001 2002 2003")]
    [InlineData(true, true, "2002 2003")]
    public void The_last_album_stays_until_it_is_put_away(bool hasRecord, bool isPutAway, string albums)
    {
        List<CardCollectionAlbumEntity> records = hasRecord
            ?
            [
                new()
                {
                    ID = 2001,
                    IsStarted = true,
                    IsFinishedCompletely = isPutAway,
                },
            ]
            : [];
        Assert.Equal(albums, string.Join(' ', Resolve(records, Second).Select(album => album.ID)));
    }

    [Fact]
    public void A_full_page_and_a_full_book_are_paid_once()
    {
        var (album, record) = (Gossip.Album(), new CardCollectionAlbumEntity(Gossip.Album()));
        Assert.False(record.TryCompleteAlbum(album));
        foreach (var page in album.Categories)
        {
            foreach (var card in page.Cards)
            {
                // Asked before the card is added, so with all but the last card in place the page
                // still does not count as full.
                Assert.False(record.TryCompleteCategory(page.ID));
                record.TryAddCard(page.ID, card.ID);
            }
            // On the last page all cards of the book are in, yet it is not complete until that
            // page has been completed too.
            Assert.False(record.TryCompleteAlbum(album));
            Assert.Equal((true, false), (record.TryCompleteCategory(page.ID), record.TryCompleteCategory(page.ID)));
        }
        Assert.Equal((true, false), (record.TryCompleteAlbum(album), record.TryCompleteAlbum(album)));
    }

    [Fact]
    public void An_album_lasts_eight_weeks_less_an_hour_and_calls_for_the_last_time_three_days_before()
    {
        var (current, next) = (Resolve([], Second.AddDays(20))[0], Resolve([], Second.AddDays(20))[1]);
        // The album ends an hour short of 56 days and the next starts at the full 56, so an hour
        // lies between them.
        long start = DateUtils.ToUnixMilliseconds(Second),
            end = DateUtils.ToUnixMilliseconds(Second.AddDays(Length).AddHours(-1));
        Assert.Equal((start, end, end - 3 * 86_400_000L), (current.StartTime, current.EndTime, current.AlmostEndTime));
        Assert.Equal(DateUtils.ToUnixMilliseconds(Second.AddDays(Length)), next.StartTime);
    }

    [Fact]
    public void A_season_without_cards_of_its_own_has_the_newest_and_one_that_is_over_keeps_the_oldest()
    {
        CardAlbumConfig[] albums = [Gossip.Album(), Gossip.Album(), Gossip.Album()];
        // ID and UnlockLevel are the index, but StartTime is 0, 9, 2. So the newest is the middle
        // album, neither the last in the list nor the highest ID, and UnlockLevel tells afterwards
        // which one a season got.
        foreach (var (i, album) in albums.Index())
            (album.ID, album.UnlockLevel, album.StartTime) = (i, i, i == 1 ? 9 : i);
        var seasons = CardAlbumSeasons.GetScheduledAlbums(
            [.. albums],
            Cycle,
            [new() { ID = 2001, IsStarted = true }],
            DateUtils.ToUnixMilliseconds(Second)
        );
        Assert.Equal([0, 1, 1], seasons.Select(season => season.UnlockLevel));
    }

    /// <summary>Or it would lack the stars that packs promise.</summary>
    [Theory]
    [InlineData(1, "1 2 3 4 5 6 7 8 9")]
    [InlineData(3, "1 5 9")]
    [InlineData(9, "1 2 3 4 5 6 7 8 9")]
    public void ASmallBookTakesItsPagesFromAllOfTheAlbum(int pages, string taken)
    {
        var album = Gossip.Album();
        // Kept before the cut, because the pages are numbered anew by it. IndexOf finds a page
        // again by its list of cards, which is compared by reference.
        var all = album.Categories.ConvertAll(page => page.Cards);
        album.ReducePagesTo(pages);
        Assert.Equal(taken, string.Join(' ', album.Categories.Select(page => all.IndexOf(page.Cards) + 1)));
        Assert.Equal(Enumerable.Range(1, album.Categories.Count), album.Categories.Select(page => page.ID));
    }

    /// <summary>The more came, the rarer are new ones.</summary>
    [Fact]
    public void CardsAreCountedByTheirStars()
    {
        var record = new CardCollectionAlbumEntity();
        // One star is counted once, two stars twice, up to five times five; 0 and 6 are never
        // counted and must give 0.
        foreach (var stars in Enumerable.Range(1, 5).SelectMany(stars => Enumerable.Repeat(stars, stars)))
            record.IncrementPulledCardCount(stars);
        Assert.Equal([0, 1, 2, 3, 4, 5, 0], Enumerable.Range(0, 7).Select(record.GetPulledCardCount));
    }

    /// <summary>She has written in the first.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ABookIsKnownByItsPagesAndWithoutACalendarAllAreAlike(bool hasCalendar)
    {
        var cycle = new SeasonalCycleConfig
        {
            StartingID = 1,
            SeasonsPerCycle = 2,
            Seasons = [new() { ContentLabel = "gossip" }, new() { ContentLabel = "sea" }],
        };
        var player = new BoardEntity
        {
            FeatureEntity = new() { CardCollectionEntity = new() { AlbumEntities = [new() { ID = 1, IsStarted = true }] } },
        };
        var albums = new CardAlbumManager(player, new(), hasCalendar ? cycle : null);
        // With two seasons to a cycle, albums 1 and 3 are gossip and 2 is sea. Album 1 is started,
        // but does not count as its own forerunner.
        Assert.Equal(
            (false, !hasCalendar, true),
            (albums.HasStartedSameAlbum(1), albums.HasStartedSameAlbum(2), albums.HasStartedSameAlbum(3))
        );
    }

    private static List<CardAlbumConfig> Resolve(List<CardCollectionAlbumEntity> records, DateTime now) =>
        CardAlbumSeasons.GetScheduledAlbums([Gossip.Album()], Cycle, records, DateUtils.ToUnixMilliseconds(now));
}
