/*
 * Turns the state of the current game into one row per track, found again by its name.
 * UpdateProgress reads each kind of track as points and a goal, and its local function Note merges
 * their ratio into the row. CreateReport prints the rows in the order in which the tracks first
 * appeared.
 */
using System.Text;

namespace Workbench;

/// <summary>How far the player came on every track that ends: seasons, board weeks, events, the challenge's weeks and the album.</summary>
public sealed class Tracks
{
    private readonly List<TrackProgress> _tracks = [];

    /// <summary>At the end of a sitting: a share that was reached stays, whatever is settled afterwards.</summary>
    public void UpdateProgress(int day)
    {
        var features = CurrentGame.Features!;
        if (CurrentGame.Season is { } season)
            Note($"season {season.Config.ID}", season.SavedProgress.Point, season.TrackConfig.GetTotalTrackPoints());

        var weeks = features.BoardWeekHandler;
        // Progress counts within the current step, so the XP of finished levels is added: at step
        // 3, levels 1 and 2 count in full. A completed week is noted as 1 of 1.
        if (weeks.CurrentEventRun is { } turn && weeks.FindWeek(turn.Index)?.Levels is { } levels)
            Note(
                $"garden of {FormatDate(turn.EventStartUnix)}",
                turn.IsAllLevelsCompleted ? 1 : turn.Progress + levels.LevelItems.Take(turn.Step - 1).Sum(level => level.TotalXP),
                turn.IsAllLevelsCompleted ? 1 : levels.LevelItems.Sum(level => level.TotalXP)
            );

        foreach (var record in CurrentGame.Player!.FeatureEntity!.RecurringEventEntities.Where(record => record.IsStarted))
            if (features.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(record.ID) is { RecurringEventEntity: not null } handler)
                Note(
                    $"{handler.GetType().Name[..^"Handler".Length]} of {FormatDate(record.StartUnix)}",
                    GetPoints(handler),
                    GetTotalPoints(handler)
                );

        if (features.GetHandler<DailyChallengeManager>()?.CurrentWeek is { Entity: { } week } challenge)
            Note($"challenge of {FormatDate(week.StartUnix)}", week.Progress, challenge.GoalPoints);

        if (CardAlbumManager.Current?.CurrentAlbum != null)
            foreach (var album in CurrentGame.Player.FeatureEntity.CardCollectionEntity!.AlbumEntities.Where(album => album.IsStarted))
                Note(
                    $"album {album.ID}",
                    album.GetTotalOwnedCardCount(),
                    album.CategoryEntities.Count * CardCollectionCategoryEntity.CardsPerCategory
                );

        void Note(string name, double points, double goal)
        {
            // A goal of zero would divide by zero and count as reached at once.
            if (goal <= 0)
                return;
            // The name is the key, which is why repeating tracks carry their start date.
            if (_tracks.Find(track => track.Name == name) is not { } track)
                _tracks.Add(track = new(name, day));
            // Keeps the first day on which the goal was met.
            if (points >= goal)
                track.CompletedDay ??= day;
            (track.ReachedShare, track.LastDay) = (Math.Max(track.ReachedShare, points / goal), day);
        }
    }

    public string CreateReport()
    {
        var text = new StringBuilder($"{"track", -34}{"days", 8}{"reached", 9}{"full on", 9}\n");
        foreach (var track in _tracks)
            text.Append($"{track.Name, -34}{$"{track.FirstDay}-{track.LastDay}", 8}{track.ReachedShare, 9:P0}{track.CompletedDay, 9}\n");
        return text.ToString();
    }

    private static string FormatDate(long unix) => $"{DateTimeOffset.FromUnixTimeMilliseconds(unix):d MMM}";

    /// <summary>Points are counted anew for each step, and may wait to be claimed.</summary>
    private static double GetPoints(RecurringEventHandlerBase handler)
    {
        // Boards are counted here instead of points, matching the total below.
        if (handler is MiniBoardProgressionHandler { MiniBoardProgressionExtraEntity: var house })
            return house.IsLastBoardCompleted ? GetTotalPoints(handler) : house.MiniBoardAreaEntity.BoardIndex;
        // Shelves and walls have no points: they are won one by one.
        var (step, progress) = handler.Rewards.Exists(each => each.NeededPoint > 0)
            ? handler.GetProgressAfterClaimingAll()
            : (handler.Step, 0);
        // With steps of 10, 20 and 30 points, step 3 with 5 points gives 10 + 20 + 5 = 35 of 60.
        // Past the last step the sum is already complete, so progress is dropped.
        return handler.Rewards.Take(step - 1).Sum(GetStepPoints) + (step > handler.Rewards.Count ? 0 : progress);
    }

    private static double GetTotalPoints(RecurringEventHandlerBase handler) =>
        handler is MiniBoardProgressionHandler house ? house.ExtraConfig.InitialBoardDataList.Count : handler.Rewards.Sum(GetStepPoints);

    /// <summary>
    /// A reward without points weighs 1, so that two of five won make 40%.
    /// </summary>
    private static double GetStepPoints(RecurringRewardData step) => Math.Max(1, step.NeededPoint);

    private sealed record TrackProgress(string Name, int FirstDay)
    {
        public int LastDay { get; set; }
        public double ReachedShare { get; set; }
        public int? CompletedDay { get; set; }
    }
}
