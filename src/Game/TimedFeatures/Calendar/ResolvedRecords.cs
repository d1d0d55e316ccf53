namespace RibbonRoom;

/// <summary>The present or next turn of a recurring event. Chapter 0 is none.</summary>
public readonly record struct ResolvedEvent(
    long TeaserStartTime,
    long StartTime,
    long EndTime,
    string ContentLabel,
    string AttributeKey,
    int AttributeValue,
    int Chapter
);

/// <summary>The present or next week of a board week, in milliseconds.</summary>
public readonly record struct ResolvedBoardEvent(long TeaserStartUnix, long EventStartUnix, long EventDurationUnix, int BoardEventIndex);

/// <summary>One season of a feature.</summary>
public readonly record struct ResolvedMonthlyFeature(long StartTime, long EndTime, int ContentID, string ContentLabel);

/// <summary>The part of the week that is under way; a gap before a part has the index -1.</summary>
public readonly record struct CalendarPartInfo(int CycleWeek, int PartIndex, long PartStartMs, long PartEndMs);

/// <summary>The offer of some days.</summary>
public readonly record struct ResolvedOffer(string OfferID, long StartTime, long EndTime);
