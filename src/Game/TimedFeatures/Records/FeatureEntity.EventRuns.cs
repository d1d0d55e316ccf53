namespace RibbonRoom;

// A clock that is wrong by weeks begins another turn of an event. When it is put right, she finds the true one as she left it.
public partial class FeatureEntity
{
    public List<LeftTurnEntity> LeftTurns = [];

    /// <summary>The event's turn before the one in its record.</summary>
    public RecurringEventEntity? FindPreviousEventRun(int eventID) => LeftTurns.Find(left => left.Record.ID == eventID)?.Record;

    /// <summary>Puts the event's record aside for the turn that begins at that time, and brings back the one that she left there.</summary>
    /// <returns>None if that turn is new to her.</returns>
    internal RecurringEventEntity? SwitchEventRun(RecurringEventEntity currentRun, long start)
    {
        var leftRun = LeftTurns.Find(left => left.Record.ID == currentRun.ID);
        var isReturning = leftRun?.Record.IsOfEventRun(start) == true;
        if (!currentRun.IsStarted && !isReturning)
            return null;
        LeftTurns.Remove(leftRun!);
        var currentExtra = ReplaceExtraEntity(currentRun.ID, newJson: isReturning ? leftRun!.Extra : null);
        if (currentRun.IsStarted)
            LeftTurns.Add(new() { Record = currentRun, Extra = currentExtra });
        var newRun = isReturning ? leftRun!.Record : new() { ID = currentRun.ID };
        RecurringEventEntities[RecurringEventEntities.IndexOf(currentRun)] = newRun;
        return newRun;
    }

    public void RemoveRecurringEvent(int id)
    {
        RecurringEventEntities?.RemoveAll(record => record?.ID == id);
        LeftTurns.RemoveAll(left => left.Record.ID == id);
        ResetExtraEntity(id);
    }

    /// <summary>Each event makes it anew as it is first asked for.</summary>
    internal void ResetExtraEntity(int id) => ReplaceExtraEntity(id, newJson: null);

    /// <summary>What a race keeps besides.</summary>
    internal ref RaceExtraEntity? GetRaceExtraEntity(int id) =>
        ref id == FeatureIDs.PoolRace ? ref PoolRaceExtraEntity : ref AirRaceExtraEntity;

    /// <summary>What an event keeps besides its record.</summary>
    /// <param name="newJson">Takes its place, as text.</param>
    private string? ReplaceExtraEntity(int id, string? newJson) =>
        id switch
        {
            FeatureIDs.ArtStudio => ReplaceFromJson(ref ArtStudioExtraEntity, newJson),
            FeatureIDs.Rush => ReplaceFromJson(ref RushExtraEntity, newJson),
            FeatureIDs.GalacticDream => ReplaceFromJson(ref GalacticDreamExtraEntity, newJson),
            FeatureIDs.HatTrick => ReplaceFromJson(ref HatTrickExtraEntity, newJson),
            FeatureIDs.GuessWho => ReplaceFromJson(ref GuessWhoExtraEntity, newJson),
            FeatureIDs.PoolRace or FeatureIDs.AirRace => ReplaceFromJson(ref GetRaceExtraEntity(id), newJson),
            FeatureIDs.MiniBoardProgression => ReplaceFromJson(ref MiniBoardProgressionExtraEntity, newJson),
            _ => null,
        };

    private static string? ReplaceFromJson<T>(ref T? extra, string? newJson)
        where T : class
    {
        var text = extra == null ? null : JsonUtils.TrySerialize(extra);
        extra = newJson == null ? null : JsonUtils.Deserialize<T>(newJson);
        return text;
    }
}

/// <summary>A turn of an event that another one has followed.</summary>
public class LeftTurnEntity
{
    public RecurringEventEntity Record = new();

    /// <summary>What the event keeps besides.</summary>
    public string? Extra;
}
