namespace RibbonRoom;

/// <summary>Small services for everything that sells in the shop.</summary>
public static class ShopHelper
{
    private const int MaxSavedPeriods = 7;

    /// <summary>Where the shop is opened from, in the words of analytics.</summary>
    public static string GetShopOpenLocation(bool isGameplayIconClick)
    {
        if (CurrentGame.ShownBoard is { IsEventBoard: true } board)
            return $"{board.BoardData.EventData?.EventTag}_{(isGameplayIconClick ? "shop_icon" : "gem_hud")}";
        return CurrentGame.IsHomeScreenSelected ? "gem_hud_meta"
            : isGameplayIconClick ? "shop_icon"
            : "gem_hud_board";
    }

    public static void ShowWarning(Node node, string localizationKey) =>
        MasterController.Instance.CommonFactoryService.WarningTextFactory.Show(node.WorldPosition, Localizer.GetText(localizationKey));

    public static void ShowItemInfo(ItemInfo item) => ItemTreePopup.Open(item, isFromShop: true);

    /// <summary>
    /// The period under way, or else the one that ends at that time. One that was met before keeps its stock, so turning the clock back and forth
    /// restocks nothing.
    /// </summary>
    /// <returns>Its stock, and whether it is new.</returns>
    public static (StockPeriod Stock, bool IsNew) GetOrAddStockPeriod(Dictionary<DateTime, StockPeriod> periods, long finishTimeMs)
    {
        var periodInProgress = periods.Values.FirstOrDefault(period => period.IsInProgress());
        if (periodInProgress != null)
            return (periodInProgress, false);
        var finish = DateTime.UnixEpoch.AddMilliseconds(finishTimeMs);
        bool isNew = periods.TryAdd(finish, new() { FinishDateTime = finish });
        periods[finish].StartUnix = DateUtils.GetCurrentMilliseconds();
        RemoveOldPeriods(periods, finish);
        return (periods[finish], isNew);
    }

    /// <summary>Besides the present stock the latest others are kept, however far away: a clock that is put right must not renew them.</summary>
    public static void RemoveOldPeriods<TTime, T>(Dictionary<TTime, T> periods, TTime current)
        where TTime : notnull
    {
        var otherPeriods = periods.Keys.Where(finish => !finish.Equals(current));
        var oldPeriods = otherPeriods.OrderDescending().Skip(MaxSavedPeriods).ToList();
        foreach (var finish in oldPeriods)
            periods.Remove(finish);
    }

    /// <summary>The first point after <paramref name="now"/> of a grid of times that is the same for every player.</summary>
    public static long GetNextPeriodStart(long origin, long periodMs, long now)
    {
        if (periodMs <= 0)
            periodMs = DateUtils.OneDayInMilliSeconds;
        long elapsedInPeriod = ((now - origin) % periodMs + periodMs) % periodMs;
        return now + periodMs - elapsedInPeriod;
    }
}
