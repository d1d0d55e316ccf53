namespace RibbonRoom;

public partial class UserEntity
{
    /// <summary>Spins that were paid for, with a clip or with money, until the wheel is stopped.</summary>
    public List<PaidSpin> PaidSpins = [];

    public void ResetPrizeWheelSpins()
    {
        AllDailyJackpotCompleted = false;
        DailyJackpotSpinLevel = 0;
    }
}

/// <summary>A spin that the player is owed.</summary>
/// <param name="Level">Which of the day's spins it was.</param>
/// <param name="Time">When it was paid; it takes nothing from a later day.</param>
/// <param name="IsGolden">It was bought, and turns the golden wheel whatever number that has by now.</param>
public sealed record PaidSpin(int Level, long Time, bool IsGolden = false);
