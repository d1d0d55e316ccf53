/*
 * Finds the offer for the part of the week that contains the given time. The part is looked up
 * first, and its start, not the current time, then goes into the choice of the offer, so the offer
 * stays the same until the part ends. Seasonal offers come before default ones. Overlapping
 * seasons share the weeks through a simulation that is repeated on each call instead of being
 * saved, while default offers rotate by week number.
 */
namespace RibbonRoom;

public static partial class FeatureCalendar
{
    /// <summary>Returns the offer that is scheduled for the given time.</summary>
    public static ScheduledOffer? FindScheduledOffer(FeatureCalendarConfig? calendar, long nowMs)
    {
        // Offer weeks have no cycle of their own. They use the length and start time of the weekly
        // rotation, so without a valid rotation there are no offers.
        if (calendar is not { OfferCalendar: { Weeks: { } weeks } offers, WeeklyRotation: { CycleWeeks: > 0 } rotation })
            return null;

        var currentPart = FindCurrentPartOfOfferWeek(weeks, rotation, nowMs);
        if (currentPart == null)
            return null;
        var (part, start, end) = currentPart.Value;
        var seasonalOfferId = FindSeasonalOfferId(part.SeasonalOfferIDs, offers.SeasonalDateRanges, start);
        return seasonalOfferId != null ? new(seasonalOfferId, start, end, IsSeasonal: true) : FindDefaultOffer(part, offers, start, end);
    }

    private static (OfferWeekPartConfig Part, long StartMs, long EndMs)? FindCurrentPartOfOfferWeek(
        List<OfferWeekConfig> weeks,
        WeeklyRotationConfig rotation,
        long nowMs
    )
    {
        // Includes the previous week, because a week ends some hours after the next Monday begins.
        const int PreviousWeek = -1;
        const int CurrentWeek = 0;
        for (var weekOffset = PreviousWeek; weekOffset <= CurrentWeek; weekOffset++)
        {
            // If weeks start at 08:00, Monday 03:00 already has the new week number, but the new
            // week's start is still five hours away. Offset -1 finds the part that is still
            // running.
            var (weekIndex, weekStart) = GetCycleIndexAndStartOfWeek(rotation, nowMs, weekOffset);
            foreach (var part in weeks.Find(week => week.WeekIndex == weekIndex)?.Parts ?? [])
            {
                var (start, end) = GetEventStartAndEnd(weekStart, part.StartDay, part.DurationDays);
                var isCurrentPart = nowMs >= start && nowMs < end;
                if (isCurrentPart)
                    return (part, start, end);
            }
        }
        return null;
    }

    private static ScheduledOffer? FindDefaultOffer(
        OfferWeekPartConfig part,
        OfferCalendarConfig offers,
        long partStartMs,
        long partEndMs
    ) =>
        part.DefaultOfferIDs is { Count: > 0 }
            ? new(PickDefaultOfferId(part.DefaultOfferIDs, offers, partStartMs), partStartMs, partEndMs)
            : null;

    /// <summary>
    /// The list must not be empty. Both picks use the same week number: in week 7, three ids give
    /// index 1, and if that entry names a group of four, the group gives index 3.
    /// </summary>
    public static string PickDefaultOfferId(List<string> defaultIDs, OfferCalendarConfig offerCalendar, long timeMs) =>
        GetOfferIdOrPickFromGroup(PickOfferIdByWeekNumber(defaultIDs, timeMs), offerCalendar, timeMs);

    public static string GetOfferIdOrPickFromGroup(string offerIdOrGroupName, OfferCalendarConfig offerCalendar, long timeMs)
    {
        var ids = offerIdOrGroupName switch
        {
            "generic_buyall" => offerCalendar.GenericBuyAllOfferIDs,
            "generic_1plus1" => offerCalendar.Generic1Plus1OfferIDs,
            "generic_1plus2" => offerCalendar.Generic1Plus2OfferIDs,
            "miniboard_rotation" => offerCalendar.MiniBoardOfferIDs,
            _ => null,
        };
        // A plain offer id matches no group name and is returned unchanged.
        return ids is { Count: > 0 } ? PickOfferIdByWeekNumber(ids, timeMs) : offerIdOrGroupName;
    }

    /// <summary>
    /// Treats months as 30 days long, which is close enough for sorting seasons and for the number
    /// of weeks to simulate. 20 December to 5 January gives -345, and adding 360 makes it 15.
    /// </summary>
    public static int CountDaysInDateRange(SeasonalOfferDateRange range)
    {
        const int daysPerMonth = 30;
        var days = (range.EndMonth - range.StartMonth) * daysPerMonth + range.EndDay - range.StartDay;
        var crossesNewYear = days < 0;
        return crossesNewYear ? days + 12 * daysPerMonth : days;
    }

    /// <summary>
    /// The list must have an entry, because the cyclic index divides by its count.
    /// </summary>
    private static string PickOfferIdByWeekNumber(List<string> ids, long timeMs) =>
        ids[GetCyclicIndex(GetConsecutiveWeekNumber(timeMs), ids.Count)];

    /// <summary>Returns the seasonal offer for this week. Offers with overlapping seasons alternate.</summary>
    private static string? FindSeasonalOfferId(List<string>? ids, List<SeasonalOfferDateRange>? ranges, long timeMs)
    {
        // Ids without a date range drop out here, and only the first range of an id is used. The
        // shortest season comes first, which matters later because ties go to the first candidate.
        var candidates = (ids ?? [])
            .Select(id => ranges?.Find(range => range.OfferID == id))
            .OfType<SeasonalOfferDateRange>()
            .Where(range => ContainsDate(range, timeMs))
            .OrderBy(CountDaysInDateRange)
            .ToList();
        if (candidates.Count == 0)
            return null;
        // The part can start within a season whose dates miss the middle of the week. The
        // simulation then has no offer for this week, and the shortest season is used.
        var offer = SimulateWeeksToFindCurrentOffer(timeMs, candidates) ?? candidates[0];
        return offer.OfferID;
    }

    /// <summary>
    /// Simulates the previous weeks of the season and this week, to find this week's offer. Each week gets the offer that was shown in the
    /// fewest weeks before.
    /// </summary>
    /// <returns>The offer of this week, or null if no season includes the middle of the week.</returns>
    private static SeasonalOfferDateRange? SimulateWeeksToFindCurrentOffer(long timeMs, List<SeasonalOfferDateRange> offersSortedByLength)
    {
        var shownWeeksByOffer = new Dictionary<SeasonalOfferDateRange, int>();
        var longestSeasonDays = CountDaysInDateRange(offersSortedByLength[^1]);
        const int PartialWeeksAtBothEnds = 2;
        // The division drops the remaining days, and the season can begin and end within a week,
        // so two weeks are added. A season of 15 days gives 2 + 2 = 4 weeks.
        var simulatedWeeks = Math.Clamp(longestSeasonDays / 7, 0, MaxCalendarWeeksToSearch) + PartialWeeksAtBothEnds;
        var currentWeek = GetConsecutiveWeekNumber(timeMs);
        for (var earlierWeek = currentWeek - simulatedWeeks; earlierWeek < currentWeek; earlierWeek++)
        {
            // Weeks before a season count nothing for its offer. If a long season has been shown
            // twice when a short one begins, the short one gets the next three weeks (0, 1, then
            // the tie at 2), and then the long one follows.
            var shownOffer = FindLeastShownOffer(earlierWeek, offersSortedByLength, shownWeeksByOffer);
            if (shownOffer != null)
                shownWeeksByOffer[shownOffer] = shownWeeksByOffer.GetValueOrDefault(shownOffer) + 1;
        }
        return FindLeastShownOffer(currentWeek, offersSortedByLength, shownWeeksByOffer);
    }

    /// <summary>
    /// Returns the offer that was shown in the fewest weeks, of those whose season includes the middle of the given week.
    /// </summary>
    private static SeasonalOfferDateRange? FindLeastShownOffer(
        long week,
        List<SeasonalOfferDateRange> offers,
        Dictionary<SeasonalOfferDateRange, int> shownWeeksByOffer
    )
    {
        // Week numbers start on Monday 00:00 UTC, so this is Thursday 12:00.
        var midweekMs = StartOfWeekZeroMs + week * MsPerWeek + MsPerWeek / 2;
        // MinBy keeps the first of equal counts, so the shorter season wins a tie. It returns null
        // if no season matches.
        return offers.Where(range => ContainsDate(range, midweekMs)).MinBy(shownWeeksByOffer.GetValueOrDefault);
    }
}
