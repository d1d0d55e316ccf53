namespace RibbonRoom;

// A clock that is wrong by weeks begins another turn of an event. When it is put right, she finds the true one as she left it.
public partial class FeatureEntity
{
    public List<LeftTurnEntity> LeftTurns = [];

    /// <summary>The event's turn before the one in its record.</summary>
    public RecurringEventEntity? FindLeftTurn(int eventID) => LeftTurns.Find(left => left.Record.ID == eventID)?.Record;

    /// <summary>Puts the event's record aside for the turn that begins at that time, and brings back the one that she left there.</summary>
    /// <returns>None if that turn is new to her.</returns>
    internal RecurringEventEntity? ChangeTurn(RecurringEventEntity record, long start)
    {
        var left = LeftTurns.Find(each => each.Record.ID == record.ID);
        var isBack = left?.Record.IsOfTurn(start) == true;
        if (!record.IsStarted && !isBack)
            return null;
        LeftTurns.Remove(left!);
        var extra = SwapExtra(record.ID, isBack ? left!.Extra : null);
        if (record.IsStarted)
            LeftTurns.Add(new() { Record = record, Extra = extra });
        return RecurringEventEntities[RecurringEventEntities.IndexOf(record)] = isBack ? left!.Record : new() { ID = record.ID };
    }

    public void ForgetRecurringEvent(int id)
    {
        RecurringEventEntities?.RemoveAll(record => record?.ID == id);
        LeftTurns.RemoveAll(left => left.Record.ID == id);
        ForgetExtra(id);
    }

    /// <summary>Each event makes it anew as it is first asked for.</summary>
    internal void ForgetExtra(int id) => SwapExtra(id, other: null);

    /// <summary>What a race keeps besides.</summary>
    internal ref RaceExtraEntity? RaceOf(int id) => ref id == FeatureIDs.PoolRace ? ref PoolRaceExtraEntity : ref AirRaceExtraEntity;

    /// <summary>What an event keeps besides its record.</summary>
    /// <param name="other">Takes its place, as text.</param>
    private string? SwapExtra(int id, string? other) =>
        id switch
        {
            FeatureIDs.ArtStudio => Swap(ref ArtStudioExtraEntity, other),
            FeatureIDs.Rush => Swap(ref RushExtraEntity, other),
            FeatureIDs.GalacticDream => Swap(ref GalacticDreamExtraEntity, other),
            FeatureIDs.HatTrick => Swap(ref HatTrickExtraEntity, other),
            FeatureIDs.GuessWho => Swap(ref GuessWhoExtraEntity, other),
            FeatureIDs.PoolRace or FeatureIDs.AirRace => Swap(ref RaceOf(id), other),
            FeatureIDs.MiniBoardProgression => Swap(ref MiniBoardProgressionExtraEntity, other),
            _ => null,
        };

    private static string? Swap<T>(ref T? extra, string? other)
        where T : class
    {
        var text = extra == null ? null : JsonUtils.GetJsonString(extra);
        extra = other == null ? null : JsonUtils.Deserialize<T>(other);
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
