/*
 * Finds the offer whose days include a given time. ResolveOffer looks for the part of the week
 * under way, prefers a seasonal offer and otherwise takes a default one, which may name a group of
 * offers to rotate through. Both choices depend on the start of the part rather than on the
 * current moment, so the offer stays the same until the part ends. Only the yearly counts are
 * written to the player's record, and they don't influence the choice.
 */
namespace RibbonRoom;

public static partial class FeatureCalendarResolver
{
    /// <summary>The offer of the days under way. A seasonal one is counted in the record, once for each turn.</summary>
    public static ScheduledOffer? ResolveOffer(FeatureCalendarConfig? calendar, long nowMs, PopupOffersEntity? popupOffersEntity)
    {
        if (calendar is not { OfferCalendar: { Weeks: { } weeks } offers, WeeklyRotation: { CycleWeeks: > 0 } rotation })
            return null;
        // The previous week comes first, as a part of it may reach into the current one and then
        // wins.
        for (var offset = -1; offset <= 0; offset++)
        {
            var (index, weekStart) = GetWeekOfCycle(rotation, nowMs, offset);
            foreach (var part in weeks.Find(week => week.WeekIndex == index)?.Parts ?? [])
            {
                var (start, end) = GetStartAndEnd(weekStart, part.StartDay, part.DurationDays);
                if (nowMs < start || nowMs >= end)
                    continue;
                // Without a seasonal offer the search ends here, even if the part has no default
                // offers and the result is null.
                if (ResolveSeasonalOfferId(part.SeasonalOfferIDs, offers.SeasonalDateRanges, start) is not { } seasonal)
                    return part.DefaultOfferIDs is { Count: > 0 } ids ? new(ResolveDefaultOfferId(ids, offers, start), start, end) : null;
                if (popupOffersEntity != null)
                    CountSeasonalOfferRun(popupOffersEntity, seasonal, start, nowMs);
                return new(seasonal, start, end);
            }
        }
        return null;
    }

    public static string ResolveDefaultOfferId(List<string> defaultIDs, OfferCalendarConfig offerCalendar, long effectiveTimeMs) =>
        ResolveOfferId(PickOfferIdForWeek(defaultIDs, effectiveTimeMs), offerCalendar, effectiveTimeMs);

    /// <summary>
    /// A group token gives one offer of its list, chosen by week. Any other token, or one whose
    /// list is empty, is returned as it is, so plain offer ids pass through.
    /// </summary>
    public static string ResolveOfferId(string token, OfferCalendarConfig offerCalendar, long effectiveTimeMs)
    {
        var ids = token switch
        {
            "generic_buyall" => offerCalendar.GenericBuyAllOfferIDs,
            "generic_1plus1" => offerCalendar.Generic1Plus1OfferIDs,
            "generic_1plus2" => offerCalendar.Generic1Plus2OfferIDs,
            "miniboard_rotation" => offerCalendar.MiniBoardOfferIDs,
            _ => null,
        };
        return ids is { Count: > 0 } ? PickOfferIdForWeek(ids, effectiveTimeMs) : token;
    }

    public static int GetLengthInDays(SeasonalOfferDateRange range)
    {
        // Counts each month as 30 days, which is enough for sorting and for the look-back. Over
        // the new year the result is negative and gets a year of 360 days added: 20 December to 5
        // January is -330 - 15 = -345, and so 15.
        var days = (range.EndMonth - range.StartMonth) * 30 + range.EndDay - range.StartDay;
        return days < 0 ? days + 360 : days;
    }

    /// <summary>The counts start afresh with each year.</summary>
    public static Dictionary<string, int> GetYearlyOfferCounts(PopupOffersEntity entity, long nowMs)
    {
        var year = DateTime.UnixEpoch.AddMilliseconds(nowMs).Year;
        if (entity.YearlyOfferCountYear != year)
            (entity.YearlyOfferCountYear, entity.YearlyOfferShowCounts) = (year, null);
        // This is the dictionary of the record itself, so what a caller adds to it stays in the
        // record.
        return entity.YearlyOfferShowCounts ??= [];
    }

    /// <summary>
    /// The list must not be empty; ResolveOffer and ResolveOfferId check that first.
    /// </summary>
    private static string PickOfferIdForWeek(List<string> ids, long timeMs) => ids[WrapIndex(GetWeekNumber(timeMs), ids.Count)];

    private static void CountSeasonalOfferRun(PopupOffersEntity entity, string offerID, long startMs, long nowMs)
    {
        // The start of the last counted turn sits beside the counts under its own key, so repeated
        // calls during one turn count it once. It is kept in seconds because milliseconds would
        // not fit an int.
        var (counts, key, turn) = (GetYearlyOfferCounts(entity, nowMs), "last_seasonal_" + offerID, (int)(startMs / 1000));
        if (counts.TryGetValue(key, out var counted) && counted == turn)
            return;
        counts[offerID] = counts.GetValueOrDefault(offerID) + 1;
        counts[key] = turn;
    }

    /// <summary>Offers whose seasons overlap take turns: the past weeks are played through, each going to the least shown.</summary>
    private static string? ResolveSeasonalOfferId(List<string>? ids, List<SeasonalOfferDateRange>? ranges, long timeMs)
    {
        // Ids without a date range drop out. The shortest season comes first, which settles ties
        // below.
        var candidates = (ids ?? [])
            .Select(id => ranges?.Find(range => range.OfferID == id))
            .OfType<SeasonalOfferDateRange>()
            .Where(range => ContainsDate(range, timeMs))
            .OrderBy(GetLengthInDays)
            .ToList();
        if (candidates.Count == 0)
            return null;

        var shown = new Dictionary<SeasonalOfferDateRange, int>();
        var thisWeek = GetWeekNumber(timeMs);
        SeasonalOfferDateRange? pick = null;
        // Looks back over the longest candidate season and two weeks more: 30 days give 4 + 2 = 6
        // past weeks, up to the limit.
        var weeks = Math.Clamp(GetLengthInDays(candidates[^1]) / 7, 0, MaxSearchedWeeks) + 2;
        for (var week = thisWeek - weeks; week <= thisWeek; week++)
        {
            var midweek = WeekAnchorMs + week * MsPerWeek + MsPerWeek / 2;
            // MinBy takes the first of equals. If a long season ran alone for two weeks, a shorter
            // one that joins gets the next two, and the third as well on a tie of 2 to 2.
            pick = candidates.Where(range => ContainsDate(range, midweek)).MinBy(shown.GetValueOrDefault);
            if (pick != null)
                shown[pick] = shown.GetValueOrDefault(pick) + 1;
        }
        // Only the pick of the last round, this week's, counts. If no candidate covers the middle
        // of this week, the shortest season steps in.
        return (pick ?? candidates[0]).OfferID;
    }
}
