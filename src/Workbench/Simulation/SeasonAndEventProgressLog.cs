/*
 * Keeps one record for each season, event, week or album, with the days it was logged, the best
 * share reached and the first day it was full. LogProgressOfAllEvents asks each kind of feature
 * for its points and its total, and passes both to LogEventProgress, which finds the record by
 * name or adds it. Names carry an ID or a start date, so a later run of the same event gets its
 * own row. CreateReport prints the rows in the order in which they were first logged.
 */
using System.Text;

namespace Workbench;

/// <summary>Records how far the player came in every season, board week, event, challenge week and album.</summary>
public sealed class SeasonAndEventProgressLog
{
    private readonly List<EventProgress> _eventProgress = [];

    /// <summary>Called after each play session. Keeps the highest progress, even if the event resets its points.</summary>
    public void LogProgressOfAllEvents(int day)
    {
        var features = CurrentGame.Features!;
        LogSeasonProgress(day);
        LogBoardWeekProgress(day, features.BoardWeekHandler);
        LogRecurringEventProgress(day, features);
        LogDailyChallengeProgress(day, features);
        LogAlbumProgress(day);
    }

    private void LogSeasonProgress(int day)
    {
        var season = CurrentGame.Season;
        if (season != null)
            LogEventProgress(day, $"season {season.Config.ID}", season.SavedSeasonProgress.Point, season.TrackConfig.GetTotalTrackPoints());
    }

    private void LogRecurringEventProgress(int day, FeatureManager features)
    {
        foreach (var entity in CurrentGame.Player!.FeatureEntity!.RecurringEventEntities.Where(entity => entity.IsStarted))
        {
            var handler = features.FindRecurringEvent<RecurringEventHandlerBase>(entity.ID);
            if (handler is not { CurrentRun.IsSaved: true })
                continue;
            // Cuts the last seven characters of the type name, so MiniBoardProgressionHandler
            // gives MiniBoardProgression. Handler types are expected to end this way.
            var eventName = handler.GetType().Name[..^"Handler".Length];
            LogEventProgress(
                day,
                $"{eventName} of {FormatDate(entity.StartUnix)}",
                GetReachedPoints(handler),
                GetPointsNeededForWholeEvent(handler)
            );
        }
    }

    private void LogDailyChallengeProgress(int day, FeatureManager features)
    {
        var challengeWeek = features.GetHandler<DailyChallengeManager>()?.CurrentWeekHandler;
        if (challengeWeek is { SavedWeek: { } weekEntity })
            LogEventProgress(
                day,
                $"challenge of {FormatDate(weekEntity.StartUnix)}",
                weekEntity.Progress,
                challengeWeek.PointsForFinalReward
            );
    }

    private void LogAlbumProgress(int day)
    {
        // Without a current album nothing is logged, not even for albums started earlier.
        if (CardAlbumManager.Current?.CurrentAlbum == null)
            return;
        foreach (var album in CurrentGame.Player!.FeatureEntity!.CardCollectionEntity!.AlbumEntities.Where(album => album.IsStarted))
        {
            var cardCount = album.CategoryEntities.Count * CardCollectionCategoryEntity.CardsPerPage;
            LogEventProgress(day, $"album {album.ID}", album.GetTotalOwnedCardCount(), cardCount);
        }
    }

    private void LogBoardWeekProgress(int day, BoardWeekHandler boardWeekHandler)
    {
        var eventRun = boardWeekHandler.ShownOrRunningWeekEntity;
        if (eventRun == null || boardWeekHandler.FindWeekConfig(eventRun.Index)?.Levels is not { } levels)
            return;
        var name = $"garden of {FormatDate(eventRun.EventStartUnix)}";
        // A finished run is logged as 1 of 1, so Step and Progress are not needed for it.
        if (eventRun.IsAllLevelsCompleted)
        {
            LogEventProgress(day, name, points: 1, totalPoints: 1);
            return;
        }
        // Step counts from 1, so the levels before it are complete. With levels of 100, 150 and
        // 200 XP, step 3 and a progress of 40, the points are 100 + 150 + 40 = 290 of 450.
        var completedLevels = levels.LevelItems.Take(eventRun.Step - 1);
        var points = eventRun.Progress + completedLevels.Sum(level => level.TotalXP);
        LogEventProgress(day, name, points, levels.LevelItems.Sum(level => level.TotalXP));
    }

    private void LogEventProgress(int day, string name, double points, double totalPoints)
    {
        // A total of 0 would count as full at once and lead to a division by zero below.
        if (totalPoints <= 0)
            return;
        var track = _eventProgress.Find(track => track.Name == name);
        if (track == null)
        {
            track = new(name, day);
            _eventProgress.Add(track);
        }
        // Only the first full day is kept; later calls leave it alone.
        if (points >= totalPoints)
            track.CompletedOnDay ??= day;
        // An event that starts its points again cannot lower the share.
        track.ReachedFraction = Math.Max(track.ReachedFraction, points / totalPoints);
        track.LastLoggedDay = day;
    }

    public string CreateReport()
    {
        var text = new StringBuilder($"{"track", -34}{"days", 8}{"reached", 9}{"full on", 9}\n");
        // A track that was never full has null in the last column, which prints as blanks.
        foreach (var track in _eventProgress)
            text.Append(
                $"{track.Name, -34}{$"{track.FirstLoggedDay}-{track.LastLoggedDay}", 8}{track.ReachedFraction, 9:P0}{track.CompletedOnDay, 9}\n"
            );
        return text.ToString();
    }

    /// <summary>
    /// The day and month are those in UTC, whatever the time zone of the computer.
    /// </summary>
    private static string FormatDate(long unixMs) => $"{DateTimeOffset.FromUnixTimeMilliseconds(unixMs):d MMM}";

    /// <summary>Returns the points of all steps together, because the event counts from 0 in each step.</summary>
    private static double GetReachedPoints(RecurringEventHandlerBase handler)
    {
        // Mini boards are measured in boards, not points: the board index is the number reached,
        // and after the last board it is the full count.
        if (handler is MiniBoardProgressionHandler { SavedProgress: var miniBoards })
            return miniBoards.IsLastBoardCompleted ? GetPointsNeededForWholeEvent(handler) : miniBoards.MiniBoardAreaEntity.BoardIndex;
        // Hat Trick and Guess Who have no points, so each completed step counts as one.
        var hasPoints = handler.Progress.Steps.Exists(reward => reward.NeededPoint > 0);
        // CurrentStepNumber counts from 1, and a step without points is worth 1, so step number 4
        // gives 3.
        if (!hasPoints)
            return handler.Progress.Steps.Take(handler.Progress.CurrentStepNumber - 1).Sum(GetPointsNeededForStep);
        // Beyond the last step the rest is left out, so the sum equals the total. With steps of
        // 10, 20 and 30 points, step 3 with 5 points gives 35 of 60, and step 4 gives 60 whatever
        // the progress is.
        var (step, progress) = handler.Progress.GetProgressAfterClaims();
        var isFinished = step > handler.Progress.Steps.Count;
        return handler.Progress.Steps.Take(step - 1).Sum(GetPointsNeededForStep) + (isFinished ? 0 : progress);
    }

    /// <summary>
    /// Must use the same unit as GetReachedPoints, boards or points, or the share becomes
    /// meaningless.
    /// </summary>
    private static double GetPointsNeededForWholeEvent(RecurringEventHandlerBase handler) =>
        handler is MiniBoardProgressionHandler miniBoards
            ? miniBoards.RoomsAndItemsConfig.InitialBoardDataList.Count
            : handler.Progress.Steps.Sum(GetPointsNeededForStep);

    /// <summary>
    /// The minimum of 1 gives steps without points a weight, so an event that has steps never has a
    /// total of 0.
    /// </summary>
    private static double GetPointsNeededForStep(RecurringEventStepData step) => Math.Max(1, step.NeededPoint);

    private sealed record EventProgress(string Name, int FirstLoggedDay)
    {
        public int LastLoggedDay { get; set; }
        public double ReachedFraction { get; set; }
        public int? CompletedOnDay { get; set; }
    }
}
