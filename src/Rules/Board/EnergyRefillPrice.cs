namespace RibbonRoom;

/// <summary>
/// The price in gems for filling up the energy. It rises with each refill of the same day. Board weeks have prices of their own.
/// </summary>
public static class EnergyRefillPrice
{
    /// <param name="boardWeek">The board week on whose board the player is, or null on the main board.</param>
    /// <param name="pricesOfBoardWeek">Null if the board week has the normal prices.</param>
    public static (int Next, int AfterNext) GetNextPrices(
        UserEntity user,
        BoardWeekEntity? boardWeek,
        EnergyRefillPriceConfig? pricesOfBoardWeek
    )
    {
        var prices = (boardWeek == null ? null : pricesOfBoardWeek) ?? CurrentGame.Balance.EnergyRefillPriceConfig;
        int paidRefillCount = boardWeek?.CurrentEnergyPriceIndex ?? user.CurrentEnergyPriceIndex;
        return (prices.GetPrice(paidRefillCount), prices.GetPrice(paidRefillCount + 1));
    }

    public static void CountPaidRefill(UserEntity user, BoardWeekEntity? boardWeek)
    {
        if (boardWeek != null)
        {
            boardWeek.CurrentEnergyPriceIndex++;
            return;
        }
        user.CurrentEnergyPriceIndex++;
        if (user.EnergyPriceResetAt == 0)
            user.EnergyPriceResetAt = new DateTimeOffset(DateUtils.GetEndOfToday(useUTC: true), TimeSpan.Zero).ToUnixTimeMilliseconds();
    }
}
