namespace RibbonRoom;

public partial class UserEntity
{
    /// <summary>Spins that were paid for with an ad or a purchase, until the wheel is stopped.</summary>
    public List<PaidPrizeWheelSpin> PaidSpins = [];

    public void ResetPrizeWheelSpins()
    {
        AllDailyJackpotCompleted = false;
        DailyJackpotSpinLevel = 0;
    }
}

/// <summary>A paid spin that the player has not used yet.</summary>
/// <param name="Level">The number of the spin within its day, from 0.</param>
/// <param name="Time">The time of the payment. If the player uses the spin on a later day, it does not use up a spin of that day.</param>
/// <param name="IsGolden">
/// True if the spin was bought. It always uses the golden wheel, even if a new configuration has moved that wheel.
/// </param>
public sealed record PaidPrizeWheelSpin(int Level, long Time, bool IsGolden = false);
