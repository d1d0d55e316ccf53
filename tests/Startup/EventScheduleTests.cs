namespace Tests.StartupTests;

/// <summary>What follows a calendar of its own stands, once the clock is right again, as if it had never been wrong.</summary>
public sealed class SchedulesTests
{
    private const int Day = 24;

    [Theory]
    [InlineData(Day, -Day)]
    [InlineData(-Day, Day)]
    public void SeasonsAlbumsAndEventsGoOnWhereTheyWere(params int[] hours) => Assert.Equal(StandingAfter(), StandingAfter(hours));

    private static string StandingAfter(params int[] hours)
    {
        using var game = new HeadlessGame();
        HeadlessEngine.EnableFeatures(
            "SeasonPass",
            "CardAlbum",
            "EndlessTreasure",
            "Safe",
            "PinataParty",
            "DateNight",
            "ArtStudio",
            "Rush",
            "PoolRace"
        );
        game.ReturnAt(16, 3 * Day * 3600);
        game.ListenFor(() => false);
        game.ComeHomeTo(() => false);
        foreach (var season in game.User.SeasonPassEntity.Seasons)
            season.Point = 7;
        (game.User.EndlessTreasureIndex, game.User.PiggyBankEntity.PiggyBankTotalGemCount) = (2, 11);
        foreach (var turn in Turns(game).Where(turn => turn.IsStarted))
            turn.Progress = 3;
        game.User.SaveBoard();

        foreach (var trip in hours)
        {
            game.Restart(trip * 3600);
            game.ListenFor(() => false);
            game.ComeHomeTo(() => false);
        }
        game.Restart(3600);
        game.ComeHomeTo(() => false);
        return string.Join(
            '\n',
            [
                $"trail {game.User.EndlessTreasureIndex + game.User.EndlessTreasureFashionIndex}, safe {game.User.PiggyBankEntity.PiggyBankTotalGemCount}",
                .. game
                    .User.SeasonPassEntity.Seasons.Where(season => season.Point > 0)
                    .Select(season => $"season {season.ID}: {season.Point} {season.Removed} {season.IsFinished}"),
                .. game.Master.BoardEntity.FeatureEntity.CardCollectionEntity?.AlbumEntities.Select(album =>
                    $"album {album.ID}: {album.StartUnix} {album.StarCount} {album.IsFinishedCompletely}"
                ) ?? [],
                .. Turns(game)
                    .Where(turn => turn.IsStarted)
                    .OrderBy(turn => turn.ID)
                    .Select(turn => $"event {turn.ID}: {turn.StartUnix} step {turn.Step} {turn.Progress} {turn.IsFinishedCompletely}"),
            ]
        );
    }

    private static List<RecurringEventEntity> Turns(HeadlessGame game) => game.Master.BoardEntity.FeatureEntity.RecurringEventEntities;
}
