namespace RibbonRoom;

/// <summary>Small services for everything that sells in the shop.</summary>
public static class ShopHandler
{
    private const int PeriodsKept = 7;

    /// <summary>Where the shop is opened from, in the words of analytics.</summary>
    public static string GetTrigger(bool isGameplayIconClick)
    {
        if (CurrentGame.ShownBoard is { IsEventBoard: true } board)
            return $"{board.BoardData.EventData?.EventTag}_{(isGameplayIconClick ? "shop_icon" : "gem_hud")}";
        return CurrentGame.IsHomeChosen ? "gem_hud_meta"
            : isGameplayIconClick ? "shop_icon"
            : "gem_hud_board";
    }

    public static void Warn(Node place, string localizationKey) =>
        MasterController.Instance.CommonFactoryService.WarningTextFactory.Throw(place.WorldPosition, Localizer.Text(localizationKey));

    public static void ShowItemInfo(ItemInfo item) => ItemTreePopup.Open(item, isFromShop: true);

    /// <summary>
    /// The period under way, or else the one that ends at that time. One that was met before keeps its stock, so turning the clock back and forth
    /// restocks nothing.
    /// </summary>
    /// <returns>Its stock, and whether it is new.</returns>
    public static (StockPeriod Stock, bool IsNew) OpenPeriod(Dictionary<DateTime, StockPeriod> periods, long finishTimeMs)
    {
        if (periods.Values.FirstOrDefault(period => period.IsUnderWay()) is { } own)
            return (own, false);
        var finish = DateTime.UnixEpoch.AddMilliseconds(finishTimeMs);
        bool isNew = periods.TryAdd(finish, new() { FinishDateTime = finish });
        periods[finish].StartUnix = DateUtils.CurrentMillisecond();
        ForgetOldPeriods(periods, finish);
        return (periods[finish], isNew);
    }

    /// <summary>Besides the present stock the latest others are kept, however far away: a clock that is put right must not renew them.</summary>
    public static void ForgetOldPeriods<TTime, T>(Dictionary<TTime, T> periods, TTime current)
        where TTime : notnull
    {
        foreach (var finish in periods.Keys.Where(finish => !finish.Equals(current)).OrderDescending().Skip(PeriodsKept).ToList())
            periods.Remove(finish);
    }

    /// <summary>The first point after <paramref name="now"/> of a grid of times that is the same for every player.</summary>
    public static long NextOnGrid(long origin, long period, long now)
    {
        if (period <= 0)
            period = DateUtils.OneDayInMilliSeconds;
        return now + period - ((now - origin) % period + period) % period;
    }
}
