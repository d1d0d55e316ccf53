namespace RibbonRoom;

public partial class UserEntity
{
    /// <summary>Spins that the player has paid for with an ad or a purchase, but not used yet.</summary>
    public List<PaidPrizeWheelSpin> PaidSpins = [];

    public void ResetPrizeWheelSpins()
    {
        AllDailyJackpotCompleted = false;
        DailyJackpotSpinLevel = 0;
    }
}

/// <summary>A paid spin that the player has not used yet.</summary>
/// <param name="Level">The number of the spin within its day, from 0.</param>
/// <param name="Time">The time of the payment. A spin that is used on a later day does not count as one of that day's spins.</param>
/// <param name="IsGolden">
/// True if the spin was bought. It always uses the golden wheel, even if a new configuration has changed the number of the golden spin.
/// </param>
public sealed record PaidPrizeWheelSpin(int Level, [field: SavedTime(SavedTimeKind.Date)] long Time, bool IsGolden = false);
