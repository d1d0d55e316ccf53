/*
 * Holds the calendar data that FeatureCalendar reads. The weekly rotation sets the rhythm for
 * events, board weeks and offers, whose weeks are matched by index, while seasons run on their own
 * cycles from an anchor date. Yearly periods then change the look of events, the board week or the
 * offer. Several JSON names differ from the field names, so the attributes must stay for the data
 * to load.
 */
namespace RibbonRoom;

/// <summary>The schedule of all timed features.</summary>
public class FeatureCalendarConfig
{
    /// <summary>
    /// Without it, no events, board weeks or offers are found.
    /// </summary>
    public WeeklyRotationConfig? WeeklyRotation;
    public List<YearlyThemeOverride> YearlyThemeOverrides = [];
    /// <summary>
    /// The first period that contains the start of the board week wins.
    /// </summary>
    public List<BoardWeekInYearlyPeriod> BoardEventYearlyThemes = [];

    /// <summary>
    /// Used in turn by run count. If the list is empty, the slot's BoardEventIndex applies.
    /// </summary>
    [ContentReference(ContentReferenceKind.BoardWeek)]
    public List<int> DefaultBoardEventIndexes = [];

    [ContentReference(ContentReferenceKind.Album)]
    public SeasonalCycleConfig? CardCollectionCycle;

    [ContentReference(ContentReferenceKind.Season)]
    public SeasonalCycleConfig? SeasonPassCycle;
    public OfferCalendarConfig? OfferCalendar;
}

/// <summary>The repeating cycle of weeks.</summary>
public class WeeklyRotationConfig
{
    /// <summary>
    /// Must be above 0, or nothing is scheduled.
    /// </summary>
    public int CycleWeeks;
    /// <summary>
    /// Weeks start at this time on Monday, and run until the same time a week later.
    /// </summary>
    public int StartHourUTC;
    public int StartMinuteUTC;
    public int TeaserOffsetHours;
    public List<EventWeekConfig> Weeks = [];
}

/// <summary>One week of the cycle.</summary>
public class EventWeekConfig
{
    /// <summary>
    /// Counts from 0 to CycleWeeks - 1. An index without an entry is a week without events.
    /// </summary>
    public int WeekIndex;
    /// <summary>
    /// Keep the parts in order of time, because searches return the first match in the list.
    /// </summary>
    public List<EventWeekPartConfig> Parts = [];
    public List<ScheduledEventConfig> FullWeekEvents = [];
}

/// <summary>Several days of a week, and the events that take place on them.</summary>
public class EventWeekPartConfig
{
    /// <summary>
    /// Days after the start of the week, so 0 is Monday at the rotation's start time.
    /// </summary>
    public int StartDay;

    [RequiredContent("these events end as soon as they start")]
    public int DurationDays;
    public List<ScheduledEventConfig> Events = [];
}

/// <summary>One run of a recurring event or a board week.</summary>
public class ScheduledEventConfig
{
    [ContentReference(ContentReferenceKind.Event)]
    public int EventID;

    [JsonProperty("AddressableLabel")]
    [ContentReference(ContentReferenceKind.EventLook)]
    public string ContentLabel = "";
    /// <summary>
    /// Board weeks are only looked up in FullWeekEvents.
    /// </summary>
    public bool IsBoardEvent;

    [ContentReference(ContentReferenceKind.BoardWeek)]
    public int BoardEventIndex;

    [JsonProperty("VeskAttributeKey")]
    public string AttributeKey = "";

    [JsonProperty("VeskAttributeValue")]
    public int AttributeValue;
    public int ChapterCount;
}

/// <summary>
/// Both end days are included. An end before the start crosses the new year: 20 December to 5
/// January contains 25 December and 3 January.
/// </summary>
public class YearlyPeriod
{
    public int StartMonth;
    public int StartDay;
    public int EndMonth;
    public int EndDay;
}

public class YearlyThemeOverride
{
    [ContentReference(ContentReferenceKind.Event)]
    public int EventID;
    public List<ThemePeriod> Periods = [];
}

public class ThemePeriod : YearlyPeriod
{
    [JsonProperty("AddressableLabel")]
    [ContentReference(ContentReferenceKind.EventLook)]
    public string ContentLabel = "";
}

/// <summary>The board week that takes place in a certain period of the year.</summary>
public class BoardWeekInYearlyPeriod : YearlyPeriod
{
    [ContentReference(ContentReferenceKind.BoardWeek)]
    public int BoardEventIndex;
    /// <summary>
    /// If true, odd runs use the defaults and even runs use this theme.
    /// </summary>
    public bool AlternateWithDefaults;
}

/// <summary>Consecutive seasons of equal length, counted from an anchor date.</summary>
public class SeasonalCycleConfig
{
    /// <summary>
    /// The anchor must form a valid date, because the DateTime constructor throws otherwise. No
    /// season exists before it.
    /// </summary>
    public int AnchorYear;
    public int AnchorMonth;
    public int AnchorDay;
    public int StartHourUTC;
    public int StartMinuteUTC;
    public int StartSecondUTC;
    /// <summary>
    /// Taken from the end of the season, not added to it: with 28 days and 3600 seconds, the season
    /// ends one hour before the next begins.
    /// </summary>
    public int EndGapSeconds;
    public int SeasonDurationDays;
    public int SeasonsPerCycle;

    /// <summary>
    /// The id of the season at the anchor. Later ids go up by one, so 5 makes the third season 7.
    /// </summary>
    [RequiredContent("a season or album may not appear")]
    public int StartingID;
    public List<ScheduledSeasonConfig> Seasons = [];
}

public class ScheduledSeasonConfig
{
    [JsonProperty("AddressableLabel")]
    [RequiredContent("nothing happens in this part of the cycle")]
    public string ContentLabel = "";
}

public class OfferCalendarConfig
{
    public List<OfferWeekConfig> Weeks = [];
    public List<SeasonalOfferDateRange> SeasonalDateRanges = [];

    [ContentReference(ContentReferenceKind.Offer)]
    public List<string> GenericBuyAllOfferIDs = [];

    [ContentReference(ContentReferenceKind.Offer)]
    public List<string> Generic1Plus1OfferIDs = [];

    [ContentReference(ContentReferenceKind.Offer)]
    public List<string> Generic1Plus2OfferIDs = [];

    [ContentReference(ContentReferenceKind.Offer)]
    public List<string> MiniBoardOfferIDs = [];
}

public class OfferWeekConfig
{
    /// <summary>
    /// Matched with the week index of the weekly rotation.
    /// </summary>
    public int WeekIndex;
    public List<OfferWeekPartConfig> Parts = [];
}

/// <summary>The offers for some days of a week.</summary>
public class OfferWeekPartConfig
{
    public int StartDay;

    [RequiredContent("the offers end as soon as they start")]
    public int DurationDays;

    /// <summary>
    /// Tried before the defaults. An id also needs an entry in SeasonalDateRanges.
    /// </summary>
    [ContentReference(ContentReferenceKind.Offer)]
    public List<string> SeasonalOfferIDs = [];

    /// <summary>
    /// Can also contain group names such as "generic_buyall", which stand for the lists in
    /// OfferCalendarConfig.
    /// </summary>
    [ContentReference(ContentReferenceKind.Offer)]
    public List<string> DefaultOfferIDs = [];
}

public class SeasonalOfferDateRange : YearlyPeriod
{
    [ContentReference(ContentReferenceKind.Offer)]
    public string OfferID = "";
}
