using System.Text;

namespace Workbench;

/// <summary>How far the player came on every track that ends: seasons, board weeks, events, the challenge's weeks and the album.</summary>
public sealed class Tracks
{
    private readonly List<Track> _tracks = [];

    /// <summary>At the end of a sitting: a share that was reached stays, whatever is settled afterwards.</summary>
    public void Look(int day)
    {
        var features = CurrentGame.Features!;
        if (CurrentGame.Season is { } season)
            Note($"season {season.Config.ID}", season.Record.Point, season.Rules.FindTotalSeasonPoints());

        var weeks = features.BoardWeekHandler;
        if (weeks.CurrentTurn is { } turn && weeks.Find(turn.Index)?.Levels is { } levels)
            Note(
                $"garden of {DateOf(turn.EventStartUnix)}",
                turn.IsAllLevelsCompleted ? 1 : turn.Progress + levels.LevelItems.Take(turn.Step - 1).Sum(level => level.TotalXP),
                turn.IsAllLevelsCompleted ? 1 : levels.LevelItems.Sum(level => level.TotalXP)
            );

        foreach (var record in CurrentGame.Player!.FeatureEntity!.RecurringEventEntities.Where(record => record.IsStarted))
            if (features.GetHandlerWithoutCheck<RecurringEventHandlerBase>(record.ID) is { RecurringEventEntity: not null } handler)
                Note($"{handler.GetType().Name[..^"Handler".Length]} of {DateOf(record.StartUnix)}", PointsOf(handler), GoalOf(handler));

        if (features.GetHandler<DailyChallengeHandlerManager>()?.Week is { Entity: { } week } challenge)
            Note($"challenge of {DateOf(week.StartUnix)}", week.Progress, challenge.Goal);

        if (CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler != null)
            foreach (var album in CurrentGame.Player.FeatureEntity.CardCollectionEntity!.AlbumEntities.Where(album => album.IsStarted))
                Note(
                    $"album {album.ID}",
                    album.GetTotalTakenCardCount(),
                    album.CategoryEntities.Count * CardCollectionCategoryEntity.CategoryCardCount
                );

        void Note(string name, double points, double goal)
        {
            if (goal <= 0)
                return;
            if (_tracks.Find(track => track.Name == name) is not { } track)
                _tracks.Add(track = new(name, day));
            if (points >= goal)
                track.FullOn ??= day;
            (track.Share, track.LastDay) = (Math.Max(track.Share, points / goal), day);
        }
    }

    public string Report()
    {
        var text = new StringBuilder($"{"track", -34}{"days", 8}{"reached", 9}{"full on", 9}\n");
        foreach (var track in _tracks)
            text.Append($"{track.Name, -34}{$"{track.FirstDay}-{track.LastDay}", 8}{track.Share, 9:P0}{track.FullOn, 9}\n");
        return text.ToString();
    }

    private static string DateOf(long unix) => $"{DateTimeOffset.FromUnixTimeMilliseconds(unix):d MMM}";

    /// <summary>Points are counted anew for each step, and may wait to be claimed.</summary>
    private static double PointsOf(RecurringEventHandlerBase handler)
    {
        if (handler is MiniBoardProgressionHandler { MiniBoardProgressionExtraEntity: var house })
            return house.IsLastBoardCompleted ? GoalOf(handler) : house.MiniBoardAreaEntity.BoardIndex;
        // Shelves and walls have no points: they are won one by one.
        var (step, progress) = handler.Rewards.Exists(each => each.NeededPoint > 0)
            ? handler.CalculateClaimableStepProgress()
            : (handler.Step, 0);
        return handler.Rewards.Take(step - 1).Sum(WorthOf) + (step > handler.Rewards.Count ? 0 : progress);
    }

    private static double GoalOf(RecurringEventHandlerBase handler) =>
        handler is MiniBoardProgressionHandler house ? house.ExtraConfig.InitialBoardDataList.Count : handler.Rewards.Sum(WorthOf);

    private static double WorthOf(RecurringRewardData step) => Math.Max(1, step.NeededPoint);

    private sealed record Track(string Name, int FirstDay)
    {
        public int LastDay { get; set; }
        public double Share { get; set; }
        public int? FullOn { get; set; }
    }
}
