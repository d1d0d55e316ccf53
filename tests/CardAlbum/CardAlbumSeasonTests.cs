namespace Tests.CardAlbumTests;

public class CardAlbumSeasonTests
{
    private const int AlbumDays = 56;
    private static readonly DateTime StartOfSecondAlbum = new(2025, 3, 10, 8, 0, 0, DateTimeKind.Utc);
    private static readonly SeasonalCycleConfig Cycle = BuiltInConfigFiles
        .Load<FeatureCalendarConfig>("default_feature_calendar_config")!
        .CardCollectionCycle!;

    [Theory]
    [InlineData(false, false, "2002 2003")]
    [InlineData(true, false, "2001 2002 2003")]
    [InlineData(true, true, "2002 2003")]
    public void TheLastAlbumStaysUntilThePlayerHasFinishedWithIt(bool hasFirstAlbum, bool isFinished, string expectedAlbumIds)
    {
        List<CardCollectionAlbumEntity> albumsOfPlayer = hasFirstAlbum
            ?
            [
                new()
                {
                    ID = 2001,
                    IsStarted = true,
                    IsFinishedCompletely = isFinished,
                },
            ]
            : [];
        Assert.Equal(expectedAlbumIds, string.Join(' ', FindAlbums(albumsOfPlayer, StartOfSecondAlbum).Select(album => album.ID)));
    }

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
    public void SeasonsWithoutTheirOwnAlbumGetTheNewestOrForThePastTheOldest()
    {
        CardAlbumConfig[] albums = [BuiltInAlbum.Load(), BuiltInAlbum.Load(), BuiltInAlbum.Load()];
        foreach (var (i, album) in albums.Index())
            (album.ID, album.UnlockLevel, album.StartTime) = (i, i, i == 1 ? 9 : i);
        var seasons = CardAlbumSeasons.GetScheduledAlbums(
            [.. albums],
            Cycle,
            [new() { ID = 2001, IsStarted = true }],
            DateUtils.ToUnixMilliseconds(StartOfSecondAlbum)
        );
        Assert.Equal([0, 1, 1], seasons.Select(season => season.UnlockLevel));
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
        album.ReducePagesTo(pages);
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

    /// <summary>
    /// The player has started album 1. The themes alternate, and so album 3 has the same theme. Without a calendar, all albums have the
    /// same one.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AlbumsWithTheSameThemeCountAsTheSameAlbum(bool hasCalendar)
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
        Assert.False(albums.HasStartedSameAlbum(1));
        Assert.Equal(!hasCalendar, albums.HasStartedSameAlbum(2));
        Assert.True(albums.HasStartedSameAlbum(3));
    }

    private static List<CardAlbumConfig> FindAlbums(List<CardCollectionAlbumEntity> records, DateTime now) =>
        CardAlbumSeasons.GetScheduledAlbums([BuiltInAlbum.Load()], Cycle, records, DateUtils.ToUnixMilliseconds(now));
}
