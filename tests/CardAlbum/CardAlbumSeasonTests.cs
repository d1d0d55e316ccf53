/*
 * Tests the album's rules without starting a game: which albums are scheduled at a given time,
 * when pages and albums count as completed, how an album is shortened, and which albums share
 * their pages. The schedule tests pass a fixed UTC time and the saved albums to
 * CardAlbumScheduler, so they do not depend on the clock. The other tests work on a save entity,
 * on the built-in album configuration or on a manager in which album 1 has been started.
 * TryCompletePage and TryCompleteAlbum change the save and succeed once, so the order of their
 * calls matters.
 */
namespace Tests.CardAlbumTests;

public class CardAlbumSeasonTests
{
    /// <summary>
    /// Counted from the start of one album to the start of the next, so it includes the hour
    /// without an album at the end.
    /// </summary>
    private const int AlbumDurationDays = 56;

    private const int FirstAlbumId = 2001,
        SecondAlbumId = 2002,
        ThirdAlbumId = 2003;
    private static readonly DateTime StartOfSecondAlbum = new(2025, 3, 10, 8, 0, 0, DateTimeKind.Utc);
    private static readonly DateTime TimeDuringSecondAlbum = StartOfSecondAlbum.AddDays(20);

    /// <summary>
    /// The ids and dates above have to match this built-in cycle; if its calendar changes, they
    /// must change too.
    /// </summary>
    private static readonly SeasonalCycleConfig AlbumCycle = BuiltInConfigFiles
        .Load<FeatureCalendarConfig>("default_feature_calendar_config")!
        .CardCollectionCycle!;

    [Fact]
    public void AStartedAlbumRemainsAvailableAfterItsEndUntilThePlayerFinishesIt()
    {
        // At the time used here, the first album ended an hour ago. It stays in the list because
        // it is started and not finished. The same object is changed below, so the second call
        // sees it as finished.
        var startedAlbum = new CardCollectionAlbumEntity { ID = FirstAlbumId, IsStarted = true };
        Assert.Equal(
            [FirstAlbumId, SecondAlbumId, ThirdAlbumId],
            FindScheduledAlbums([startedAlbum], StartOfSecondAlbum).Select(album => album.ID)
        );
        startedAlbum.IsFinishedCompletely = true;
        Assert.Equal([SecondAlbumId, ThirdAlbumId], FindScheduledAlbums([startedAlbum], StartOfSecondAlbum).Select(album => album.ID));
    }

    [Fact]
    public void APlayerWithoutAlbumsGetsOnlyTheCurrentAndTheNextAlbum() =>
        Assert.Equal([SecondAlbumId, ThirdAlbumId], FindScheduledAlbums([], StartOfSecondAlbum).Select(album => album.ID));

    [Fact]
    public void APageIsCompletedOnceWhenItHasAllItsCards()
    {
        var albumSave = new CardCollectionAlbumEntity(BuiltInCardAlbum.LoadConfig());
        foreach (var page in BuiltInCardAlbum.LoadConfig().Categories)
        {
            foreach (var card in page.Cards)
            {
                // Asked before each card is added, so the page must still be incomplete when a
                // single card is missing.
                Assert.False(albumSave.TryCompletePage(page.ID));
                albumSave.TryAddCard(page.ID, card.ID);
            }
            Assert.True(albumSave.TryCompletePage(page.ID));
            Assert.False(albumSave.TryCompletePage(page.ID));
        }
    }

    [Fact]
    public void AnAlbumIsCompletedOnceWhenAllItsPagesAreCompleted()
    {
        var album = BuiltInCardAlbum.LoadConfig();
        var albumSave = new CardCollectionAlbumEntity(BuiltInCardAlbum.LoadConfig());
        foreach (var page in album.Categories)
        {
            Assert.False(albumSave.TryCompleteAlbum(album));
            foreach (var card in page.Cards)
                albumSave.TryAddCard(page.ID, card.ID);
            // Owning the cards is not enough: a page counts after TryCompletePage has recorded it.
            // Even with the cards of the last page, the album is therefore still incomplete here,
            // and it is completed after the loop.
            Assert.False(albumSave.TryCompleteAlbum(album));
            albumSave.TryCompletePage(page.ID);
        }
        Assert.True(albumSave.TryCompleteAlbum(album));
        Assert.False(albumSave.TryCompleteAlbum(album));
    }

    [Fact]
    public void AnAlbumEndsAnHourBeforeTheNextOneStarts()
    {
        var albums = FindScheduledAlbums([], TimeDuringSecondAlbum);
        // 56 days after March 10 is May 5, 2025, at 8:00, so the second album has to end at 7:00
        // on that day.
        var startOfThirdAlbum = StartOfSecondAlbum.AddDays(AlbumDurationDays);
        Assert.Equal(DateUtils.ToUnixMilliseconds(StartOfSecondAlbum), albums[0].StartTime);
        Assert.Equal(DateUtils.ToUnixMilliseconds(startOfThirdAlbum.AddHours(-1)), albums[0].EndTime);
        Assert.Equal(DateUtils.ToUnixMilliseconds(startOfThirdAlbum), albums[1].StartTime);
    }

    [Fact]
    public void AnAlbumAnnouncesItsEndThreeDaysBefore()
    {
        const long ThreeDaysInMs = 3 * 86_400_000L;
        var album = FindScheduledAlbums([], TimeDuringSecondAlbum)[0];
        Assert.Equal(album.EndTime - ThreeDaysInMs, album.AlmostEndTime);
    }

    /// <summary>Each season uses the album with its id, but here no album has the id of a season.</summary>
    [Fact]
    public void APastSeasonGetsTheFirstAlbumOfTheConfigAndLaterSeasonsGetTheNewestAlbum()
    {
        const int PastSeason = FirstAlbumId,
            CurrentSeason = SecondAlbumId,
            NextSeason = ThirdAlbumId;
        // The unlock levels show which album a season uses.
        const int LevelOfFirstAlbum = 1,
            LevelOfNewestAlbum = 2,
            LevelOfOtherAlbum = 3;
        // The newest album is the one with the latest start time.
        List<CardAlbumConfig> albums =
        [
            CreateAlbum(unlockLevel: LevelOfFirstAlbum, startTime: 0),
            CreateAlbum(unlockLevel: LevelOfNewestAlbum, startTime: 9),
            CreateAlbum(unlockLevel: LevelOfOtherAlbum, startTime: 2),
        ];
        // A past season stays scheduled if the player has started but not finished it.
        var startedSeason = new CardCollectionAlbumEntity { ID = PastSeason, IsStarted = true };
        // At this time season 2001 is over, 2002 starts and 2003 is next. The past season falls
        // back to the first entry of the list, and the other two to the entry with start time 9.
        // That entry lies in the middle, so its position cannot explain the result.
        var seasons = CardAlbumScheduler.GetScheduledAlbums(
            albums,
            AlbumCycle,
            [startedSeason],
            DateUtils.ToUnixMilliseconds(StartOfSecondAlbum)
        );
        Assert.Equal(
            [(PastSeason, LevelOfFirstAlbum), (CurrentSeason, LevelOfNewestAlbum), (NextSeason, LevelOfNewestAlbum)],
            seasons.Select(season => (season.ID, season.UnlockLevel))
        );

        static CardAlbumConfig CreateAlbum(int unlockLevel, long startTime)
        {
            var album = BuiltInCardAlbum.LoadConfig();
            const int IdOfNoSeason = 0;
            (album.ID, album.UnlockLevel, album.StartTime) = (IdOfNoSeason, unlockLevel, startTime);
            return album;
        }
    }

    /// <summary>The first pages have only cards with few stars, but packs also need cards with many stars.</summary>
    /// <param name="expectedPages">The numbers that the remaining pages had in the whole album.</param>
    [Theory]
    [InlineData(3, "1 5 9")]
    // The whole album has nine pages.
    [InlineData(9, "1 2 3 4 5 6 7 8 9")]
    // The first and the last page always remain.
    [InlineData(1, "1 2 3 4 5 6 7 8 9")]
    public void AShortenedAlbumTakesItsPagesEvenlyFromTheWholeAlbum(int pageLimit, string expectedPages)
    {
        var album = BuiltInCardAlbum.LoadConfig();
        // The lists of cards are collected before the album is shortened, because the remaining
        // pages get new ids. A page is then recognized by its list of cards: with a limit of 3,
        // the lists at the indexes 0, 4 and 8 remain, which gives "1 5 9".
        var cardsOfAllPages = album.Categories.ConvertAll(page => page.Cards);
        album.LimitPageCount(pageLimit);
        var remainingPages = album.Categories.Select(page => cardsOfAllPages.IndexOf(page.Cards) + 1);
        Assert.Equal(expectedPages, string.Join(' ', remainingPages));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    [InlineData(9)]
    public void ThePagesOfAShortenedAlbumAreNumberedFromOneWithoutGaps(int pageLimit)
    {
        var album = BuiltInCardAlbum.LoadConfig();
        album.LimitPageCount(pageLimit);
        // Compares with the real number of pages, not with the limit, because a limit of 1 leaves
        // all nine pages.
        Assert.Equal(Enumerable.Range(1, album.Categories.Count), album.Categories.Select(page => page.ID));
    }

    /// <summary>The more cards with a star count the player has received, the rarer new ones become.</summary>
    [Fact]
    public void ReceivedCardsAreCountedSeparatelyForEachStarCount()
    {
        var albumSave = new CardCollectionAlbumEntity();
        // Counts one card with 1 star, two with 2 stars and so on up to five with 5 stars. The
        // totals differ, so a card that is counted for the wrong star count shows up.
        for (var stars = 1; stars <= 5; stars++)
        for (var card = 1; card <= stars; card++)
            albumSave.CountCardFromPack(stars);

        for (var stars = 1; stars <= 5; stars++)
            Assert.Equal(stars, albumSave.GetCardCountFromPacksByStars(stars));
        Assert.Equal(0, albumSave.GetCardCountFromPacksByStars(0));
        Assert.Equal(0, albumSave.GetCardCountFromPacksByStars(6));
    }

    [Fact]
    public void AlbumsWithTheSameContentLabelHaveTheSamePages()
    {
        // The labels alternate, so album 3 has the label of album 1.
        var albums = CreateManagerWithFirstAlbumStarted(
            new()
            {
                StartingID = 1,
                SeasonsPerCycle = 2,
                Seasons = [new() { ContentLabel = "gossip" }, new() { ContentLabel = "sea" }],
            }
        );
        // Album 1 is the started one itself, so it does not count as another album. Album 2 has
        // the label "sea", while album 3 begins the next cycle with "gossip" again.
        Assert.False(albums.HasPlayerStartedOtherAlbumWithSamePages(1));
        Assert.False(albums.HasPlayerStartedOtherAlbumWithSamePages(2));
        Assert.True(albums.HasPlayerStartedOtherAlbumWithSamePages(3));
    }

    [Fact]
    public void WithoutAnAlbumCycleAllAlbumsHaveTheSamePages()
    {
        var albums = CreateManagerWithFirstAlbumStarted(albumCycle: null);
        Assert.False(albums.HasPlayerStartedOtherAlbumWithSamePages(1));
        // Without a cycle there are no labels to tell the albums apart, so the started album 1
        // counts for album 2 as well.
        Assert.True(albums.HasPlayerStartedOtherAlbumWithSamePages(2));
        Assert.True(albums.HasPlayerStartedOtherAlbumWithSamePages(3));
    }

    private static CardAlbumManager CreateManagerWithFirstAlbumStarted(SeasonalCycleConfig? albumCycle)
    {
        var player = new PlayerSave
        {
            FeatureEntity = new() { CardCollectionEntity = new() { AlbumEntities = [new() { ID = 1, IsStarted = true }] } },
        };
        return new(player, new(), albumCycle);
    }

    /// <summary>
    /// Passes a single album configuration, so the seasons share it whatever their ids are.
    /// </summary>
    private static List<CardAlbumConfig> FindScheduledAlbums(List<CardCollectionAlbumEntity> savedAlbums, DateTime now) =>
        CardAlbumScheduler.GetScheduledAlbums([BuiltInCardAlbum.LoadConfig()], AlbumCycle, savedAlbums, DateUtils.ToUnixMilliseconds(now));
}
