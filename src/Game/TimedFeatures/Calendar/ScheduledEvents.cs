namespace RibbonRoom;

/// <summary>The present or next turn of a recurring event. Chapter 0 is none.</summary>
public readonly record struct ScheduledRecurringEvent(
    long TeaserStartTime,
    long StartTime,
    long EndTime,
    string ContentLabel,
    string AttributeKey,
    int AttributeValue,
    int Chapter
);

/// <summary>The present or next week of a board week, in milliseconds.</summary>
public readonly record struct ScheduledBoardWeek(long TeaserStartMs, long EventStartMs, long EventDurationMs, int BoardEventIndex);

/// <summary>One season of a feature.</summary>
public readonly record struct ScheduledSeason(long StartTime, long EndTime, int SeasonId, string ContentLabel);

/// <summary>The part of the week that is under way; a gap before a part has the index -1.</summary>
public readonly record struct CalendarPartInfo(int CycleWeek, int PartIndex, long PartStartMs, long PartEndMs);

/// <summary>The offer of some days.</summary>
public readonly record struct ScheduledOffer(string OfferID, long StartTime, long EndTime);
