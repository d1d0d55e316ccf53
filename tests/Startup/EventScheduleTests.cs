/*
 * Checks that a clock that was wrong for a while and then corrected leaves no trace in seasons,
 * albums, events, the treasure trail or the safe. The same game is played twice, once without
 * clock changes and once with them, and each run is described as text. The shifts of a test case
 * must add up to zero, as 24 and -24 do, because start times are part of the text and both runs
 * have to end at the same time.
 */
namespace Tests.StartupTests;

public sealed class EventScheduleTests
{
    private const int HoursPerDay = 24,
        SecondsPerHour = 3600;

    /// <param name="clockShiftsInHours">By how many hours the clock is changed, one change after the other.</param>
    [Theory]
    [InlineData(HoursPerDay, -HoursPerDay)]
    [InlineData(-HoursPerDay, HoursPerDay)]
    public void SeasonsAlbumsAndEventsContinueAfterTheClockWasWrong(params int[] clockShiftsInHours)
    {
        // Without arguments the loop over the shifts is skipped, which gives the run to compare
        // with.
        var progressWithCorrectClock = DescribeFeatureProgressAfterClockChanges();
        var progressAfterWrongClock = DescribeFeatureProgressAfterClockChanges(clockShiftsInHours);
        Assert.Equal(progressWithCorrectClock, progressAfterWrongClock);
    }

    private static string DescribeFeatureProgressAfterClockChanges(params int[] clockShiftsInHours)
    {
        using var game = new HeadlessGame();
        HeadlessGame.EnableGameFeatures(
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
        game.StartAtLevel(16, 3 * HoursPerDay * SecondsPerHour);
        game.CloseAllPopups();
        game.GoHomeAndCloseAllPopups();
        // The progress values are not zero, so progress that is lost or started anew changes the
        // text.
        foreach (var season in game.User.SeasonPassEntity.Seasons)
            season.Point = 7;
        (game.User.EndlessTreasureIndex, game.User.PiggyBankEntity.PiggyBankTotalGemCount) = (2, 11);
        foreach (var eventRun in GetEventRuns(game).Where(eventRun => eventRun.IsStarted))
            eventRun.Progress = 3;
        // The restarts below continue from the save, so the progress has to be in it first.
        game.User.SavePlayerData();

        foreach (var hoursToShift in clockShiftsInHours)
        {
            game.Restart(hoursToShift * SecondsPerHour);
            game.CloseAllPopups();
            game.GoHomeAndCloseAllPopups();
        }
        // Both runs end with this restart an hour later, so even the run without shifts loads its
        // progress from the save.
        game.Restart(SecondsPerHour);
        game.GoHomeAndCloseAllPopups();
        // One line per feature makes a difference easy to find. Event runs are sorted by ID, so
        // their order in the save does not matter, and a save without a card collection adds no
        // album lines.
        return string.Join(
            '\n',
            [
                $"trail {game.User.EndlessTreasureIndex + game.User.EndlessTreasureFashionIndex}, safe {game.User.PiggyBankEntity.PiggyBankTotalGemCount}",
                .. game
                    .User.SeasonPassEntity.Seasons.Where(season => season.Point > 0)
                    .Select(season => $"season {season.ID}: {season.Point} {season.Removed} {season.IsFinished}"),
                .. game.GameRoot.PlayerSave.FeatureEntity.CardCollectionEntity?.AlbumEntities.Select(album =>
                    $"album {album.ID}: {album.StartUnix} {album.StarCount} {album.IsFinishedCompletely}"
                ) ?? [],
                .. GetEventRuns(game)
                    .Where(eventRun => eventRun.IsStarted)
                    .OrderBy(eventRun => eventRun.ID)
                    .Select(eventRun =>
                        $"event {eventRun.ID}: {eventRun.StartUnix} step {eventRun.Step} {eventRun.Progress} {eventRun.IsFinishedCompletely}"
                    ),
            ]
        );
    }

    private static List<RecurringEventEntity> GetEventRuns(HeadlessGame game) =>
        game.GameRoot.PlayerSave.FeatureEntity.RecurringEventEntities;
}
