namespace RibbonRoom;

/// <summary>The current or next run of a recurring event. Chapter 0 means that the event has no chapters.</summary>
public readonly record struct ScheduledRecurringEvent(
    long TeaserStartMs,
    long StartMs,
    long EndMs,
    string ContentLabel,
    string PlayerAttributeKeyToSet,
    int PlayerAttributeValueToSet,
    int StoryChapterNumber
)
{
    public long MsUntilTeaser => TeaserStartMs - DateUtils.GetCurrentUnixMilliseconds();
    public long MsUntilStart => StartMs - DateUtils.GetCurrentUnixMilliseconds();
    public long MsUntilEnd => EndMs - DateUtils.GetCurrentUnixMilliseconds();
    public bool HasStarted => MsUntilStart < 0;
    public bool HasEnded => MsUntilEnd < 0;
}

/// <summary>The current or next board week. Its times are in milliseconds.</summary>
public readonly record struct ScheduledBoardWeek(long TeaserStartMs, long EventStartMs, long EventDurationMs, int BoardWeekId);

/// <summary>One scheduled season of a season pass or card album.</summary>
public readonly record struct ScheduledSeason(long StartMs, long EndMs, int SeasonId, string ContentLabel);

/// <summary>The current part of the week. If there is a gap before the next part, the gap is returned with the part index -1.</summary>
public readonly record struct CalendarWeekPart(int WeekIndexInCalendarCycle, int PartIndexInWeek, long PartStartMs, long PartEndMs);

/// <summary>The offer for some days of a week.</summary>
public readonly record struct ScheduledOffer(string OfferID, long StartMs, long EndMs, bool IsSeasonal = false);
