namespace RibbonRoom;

// Keeps the previous run of each event. The player can continue it when a wrong system clock is corrected.
public partial class FeatureEntity
{
    public List<PreviousEventRunEntity> LeftTurns = [];

    public RecurringEventEntity? FindPreviousEventRun(int eventID) => LeftTurns.Find(left => left.Record.ID == eventID)?.Record;

    /// <summary>
    /// Makes the run with the given start the event's current run and returns it. The run that was current until now is kept as the
    /// previous one.
    /// </summary>
    /// <returns>The restored run or a new one, or null if nothing had to be changed.</returns>
    internal RecurringEventEntity? SwitchToEventRunStartingAt(RecurringEventEntity currentRun, long startMs)
    {
        var onlyPreviousRun = LeftTurns.Find(previous => previous.Record.ID == currentRun.ID);
        var runToRestore = onlyPreviousRun?.Record.BelongsToEventRun(startMs) == true ? onlyPreviousRun : null;
        var canReuseCurrentRun = !currentRun.IsStarted && runToRestore == null;
        if (canReuseCurrentRun)
            return null;

        if (onlyPreviousRun != null)
            LeftTurns.Remove(onlyPreviousRun);
        var additionalDataOfCurrentRun = ReplaceEventSpecificData(currentRun.ID, newJson: runToRestore?.Extra);
        if (currentRun.IsStarted)
            LeftTurns.Add(new() { Record = currentRun, Extra = additionalDataOfCurrentRun });

        var newCurrentRun = runToRestore?.Record ?? new() { ID = currentRun.ID };
        RecurringEventEntities[RecurringEventEntities.IndexOf(currentRun)] = newCurrentRun;
        return newCurrentRun;
    }

    /// <summary>Resets the event's progress and its additional data for a new run.</summary>
    internal RecurringEventEntity StartNewEventRun(RecurringEventMainConfig config, ScheduledRecurringEvent eventRun)
    {
        if (!TryFindRecurringEventEntity(config.ID, out var savedEvent))
        {
            savedEvent = new() { ID = config.ID };
            RecurringEventEntities.Add(savedEvent);
        }
        savedEvent.StartNewEventRun(config, eventRun);
        ReplaceEventSpecificData(config.ID, newJson: null);
        return savedEvent;
    }

    public void RemoveRecurringEvent(int eventId)
    {
        RecurringEventEntities?.RemoveAll(record => record?.ID == eventId);
        LeftTurns.RemoveAll(left => left.Record.ID == eventId);
        ReplaceEventSpecificData(eventId, newJson: null);
    }

    internal ref RaceEventEntity? GetRaceEventEntity(int eventId)
    {
        switch (eventId)
        {
            case FeatureIDs.PoolRace:
                return ref PoolRaceExtraEntity;
            case FeatureIDs.AirRace:
                return ref AirRaceExtraEntity;
            default:
                throw new ArgumentOutOfRangeException(nameof(eventId), eventId, "The save has no data of a race with this id.");
        }
    }

    /// <summary>Replaces the event's additional data and returns the old data as JSON.</summary>
    /// <param name="newJson">The new data as JSON; null for none. The event then creates new data when it needs it.</param>
    private string? ReplaceEventSpecificData(int eventId, string? newJson) =>
        eventId switch
        {
            FeatureIDs.ArtStudio => ReplaceEventDataAndGetOldJson(ref ArtStudioExtraEntity, newJson),
            FeatureIDs.Rush => ReplaceEventDataAndGetOldJson(ref RushExtraEntity, newJson),
            FeatureIDs.GalacticDream => ReplaceEventDataAndGetOldJson(ref GalacticDreamExtraEntity, newJson),
            FeatureIDs.HatTrick => ReplaceEventDataAndGetOldJson(ref HatTrickExtraEntity, newJson),
            FeatureIDs.GuessWho => ReplaceEventDataAndGetOldJson(ref GuessWhoExtraEntity, newJson),
            FeatureIDs.PoolRace or FeatureIDs.AirRace => ReplaceEventDataAndGetOldJson(ref GetRaceEventEntity(eventId), newJson),
            FeatureIDs.MiniBoardProgression => ReplaceEventDataAndGetOldJson(ref MiniBoardProgressionExtraEntity, newJson),
            _ => null,
        };

    private static string? ReplaceEventDataAndGetOldJson<T>(ref T? eventData, string? newJson)
        where T : class
    {
        var text = eventData == null ? null : JsonUtils.TrySerialize(eventData);
        eventData = newJson == null ? null : JsonUtils.Deserialize<T>(newJson);
        return text;
    }
}

public class PreviousEventRunEntity
{
    public RecurringEventEntity Record = new();

    /// <summary>The event's additional data as JSON.</summary>
    public string? Extra;
}
