namespace Tests.CardAlbumTests;

public class CardAlbumSeasonTests
{
    private const int AlbumDays = 56;
    private static readonly DateTime StartOfSecondAlbum = new(2025, 3, 10, 8, 0, 0, DateTimeKind.Utc);
    private static readonly SeasonalCycleConfig AlbumCycle = BuiltInConfigFiles
        .Load<FeatureCalendarConfig>("default_feature_calendar_config")!
        .CardCollectionCycle!;

    [Fact]
    public void AStartedAlbumStaysAfterItsEndUntilThePlayerHasFinishedWithIt()
    {
        var startedAlbum = new CardCollectionAlbumEntity { ID = 2001, IsStarted = true };
        Assert.Equal([2001, 2002, 2003], FindAlbums([startedAlbum], StartOfSecondAlbum).Select(album => album.ID));
        startedAlbum.IsFinishedCompletely = true;
        Assert.Equal([2002, 2003], FindAlbums([startedAlbum], StartOfSecondAlbum).Select(album => album.ID));
    }

    [Fact]
    public void APlayerWithoutAlbumsGetsOnlyTheCurrentAndTheNextOne() =>
        Assert.Equal([2002, 2003], FindAlbums([], StartOfSecondAlbum).Select(album => album.ID));

    [Fact]
    public void AFullPageAndAFullAlbumAreCompletedOnce()
    {
        var (album, record) = (BuiltInAlbum.Load(), new CardCollectionAlbumEntity(BuiltInAlbum.Load()));
        Assert.False(record.TryCompleteAlbum(album));
        foreach (var page in album.Categories)
        {
            foreach (var card in page.Cards)
            {
                Assert.False(record.TryCompleteCategory(page.ID));
                record.TryAddCard(page.ID, card.ID);
            }
            Assert.False(record.TryCompleteAlbum(album));
            Assert.Equal((true, false), (record.TryCompleteCategory(page.ID), record.TryCompleteCategory(page.ID)));
        }
        Assert.Equal((true, false), (record.TryCompleteAlbum(album), record.TryCompleteAlbum(album)));
    }

    [Fact]
    public void AnAlbumLastsAnHourLessThanEightWeeksAndAnnouncesItsEndThreeDaysBefore()
    {
        var (current, next) = (FindAlbums([], StartOfSecondAlbum.AddDays(20))[0], FindAlbums([], StartOfSecondAlbum.AddDays(20))[1]);
        long start = DateUtils.ToUnixMilliseconds(StartOfSecondAlbum),
            end = DateUtils.ToUnixMilliseconds(StartOfSecondAlbum.AddDays(AlbumDays).AddHours(-1));
        const long ThreeDaysInMs = 3 * 86_400_000L;
        Assert.Equal((start, end), (current.StartTime, current.EndTime));
        Assert.Equal(end - ThreeDaysInMs, current.AlmostEndTime);
        Assert.Equal(DateUtils.ToUnixMilliseconds(StartOfSecondAlbum.AddDays(AlbumDays)), next.StartTime);
    }

    [Fact]
    public void SeasonsWithoutTheirOwnAlbumGetTheNewestOneOrTheOldestOneIfTheyArePast()
    {
        // The unlock level shows which album a season gets.
        const int Oldest = 0,
            Newest = 1,
            Middle = 2;
        var seasons = CardAlbumSeasons.GetScheduledAlbums(
            [CreateAlbum(Oldest, startTime: 0), CreateAlbum(Newest, startTime: 9), CreateAlbum(Middle, startTime: 2)],
            AlbumCycle,
            [new() { ID = 2001, IsStarted = true }],
            DateUtils.ToUnixMilliseconds(StartOfSecondAlbum)
        );
        // The past season 2001 is followed by the current one and the next one.
        Assert.Equal([Oldest, Newest, Newest], seasons.Select(season => season.UnlockLevel));

        static CardAlbumConfig CreateAlbum(int number, long startTime)
        {
            var album = BuiltInAlbum.Load();
            (album.ID, album.UnlockLevel, album.StartTime) = (number, number, startTime);
            return album;
        }
    }

    /// <summary>The first pages have only cards with few stars, and packs also need cards with many.</summary>
    [Theory]
    [InlineData(1, "1 2 3 4 5 6 7 8 9")]
    [InlineData(3, "1 5 9")]
    [InlineData(9, "1 2 3 4 5 6 7 8 9")]
    public void AShortenedAlbumTakesItsPagesEvenlyFromTheWholeAlbum(int pages, string expectedPages)
    {
        var album = BuiltInAlbum.Load();
        var all = album.Categories.ConvertAll(page => page.Cards);
        album.LimitPageCount(pages);
        Assert.Equal(expectedPages, string.Join(' ', album.Categories.Select(page => all.IndexOf(page.Cards) + 1)));
        Assert.Equal(Enumerable.Range(1, album.Categories.Count), album.Categories.Select(page => page.ID));
    }

    /// <summary>The more cards of a star count have come, the rarer new ones are.</summary>
    [Fact]
    public void ReceivedCardsAreCountedByTheirStars()
    {
        var record = new CardCollectionAlbumEntity();
        foreach (var stars in Enumerable.Range(1, 5).SelectMany(stars => Enumerable.Repeat(stars, stars)))
            record.IncrementPulledCardCount(stars);
        Assert.Equal([0, 1, 2, 3, 4, 5, 0], Enumerable.Range(0, 7).Select(record.GetPulledCardCount));
    }

    [Fact]
    public void AlbumsWithTheSameThemeCountAsTheSameAlbum()
    {
        // The themes alternate, and so album 3 has the theme of album 1.
        var albums = CreateManagerOfPlayerWhoStartedAlbum1(
            new()
            {
                StartingID = 1,
                SeasonsPerCycle = 2,
                Seasons = [new() { ContentLabel = "gossip" }, new() { ContentLabel = "sea" }],
            }
        );
        Assert.False(albums.HasStartedSameAlbum(1));
        Assert.False(albums.HasStartedSameAlbum(2));
        Assert.True(albums.HasStartedSameAlbum(3));
    }

    [Fact]
    public void WithoutACalendarAllLaterAlbumsCountAsTheSameAlbum()
    {
        var albums = CreateManagerOfPlayerWhoStartedAlbum1(calendar: null);
        Assert.False(albums.HasStartedSameAlbum(1));
        Assert.True(albums.HasStartedSameAlbum(2));
        Assert.True(albums.HasStartedSameAlbum(3));
    }

    private static CardAlbumManager CreateManagerOfPlayerWhoStartedAlbum1(SeasonalCycleConfig? calendar)
    {
        var player = new BoardEntity
        {
            FeatureEntity = new() { CardCollectionEntity = new() { AlbumEntities = [new() { ID = 1, IsStarted = true }] } },
        };
        return new(player, new(), calendar);
    }

    private static List<CardAlbumConfig> FindAlbums(List<CardCollectionAlbumEntity> records, DateTime now) =>
        CardAlbumSeasons.GetScheduledAlbums([BuiltInAlbum.Load()], AlbumCycle, records, DateUtils.ToUnixMilliseconds(now));
}
