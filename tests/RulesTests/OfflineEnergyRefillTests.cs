/*
 * Checks how much energy a player gets for the time away and when the next point is due. Calculate
 * receives the current time, the due time and the interval as numbers in milliseconds, so the
 * tests need neither a player nor a clock. The cases lie before, exactly at and after a due time.
 */
namespace RulesTests;

public sealed class OfflineEnergyRefillTests
{
    private const long EnergyRefillIntervalMs = 120_000,
        FirstEnergyDueAtMs = 1_000_000;

    /// <param name="missingToMaximum">Negative if the player has more energy than the maximum.</param>
    [Theory]
    [InlineData(60, 3)]
    [InlineData(1, 1)]
    [InlineData(-20, 0)]
    public void ThreeEnergyPointsAreGrantedUpToTheMaximum(int missingToMaximum, int grantedEnergy)
    {
        const long ThirdEnergyDueAt = FirstEnergyDueAtMs + 2 * EnergyRefillIntervalMs,
            FourthEnergyDueAt = FirstEnergyDueAtMs + 3 * EnergyRefillIntervalMs;
        // At 1,250,000 the points due at 1,000,000, 1,120,000 and 1,240,000 have been reached. Of
        // these three, the player gets no more than are missing, and none if the number is
        // negative. The next due time is 1,360,000 in all cases, so points cut off by the maximum
        // are not granted later.
        Assert.Equal(
            new(grantedEnergy, FourthEnergyDueAt),
            OfflineEnergyRefill.Calculate(
                now: ThirdEnergyDueAt + 10_000,
                nextEnergyDueAt: FirstEnergyDueAtMs,
                EnergyRefillIntervalMs,
                missingToMaximum
            )
        );
    }

    /// <summary>
    /// One millisecond too early, the due time must also stay as it is, or the player would lose
    /// the waiting time so far.
    /// </summary>
    [Fact]
    public void NoEnergyIsGrantedBeforeItIsDue() =>
        Assert.Equal(
            new(RefilledEnergy: 0, NextEnergyDueAtMs: FirstEnergyDueAtMs),
            OfflineEnergyRefill.Calculate(
                now: FirstEnergyDueAtMs - 1,
                nextEnergyDueAt: FirstEnergyDueAtMs,
                EnergyRefillIntervalMs,
                missingEnergy: 60
            )
        );

    /// <summary>Intended: if the game starts in exactly this millisecond, the next energy comes a whole interval later.</summary>
    [Fact]
    public void NoEnergyIsGrantedInTheExactMillisecondWhenItIsDue() =>
        Assert.Equal(
            new(RefilledEnergy: 0, NextEnergyDueAtMs: FirstEnergyDueAtMs + EnergyRefillIntervalMs),
            OfflineEnergyRefill.Calculate(
                now: FirstEnergyDueAtMs,
                nextEnergyDueAt: FirstEnergyDueAtMs,
                EnergyRefillIntervalMs,
                missingEnergy: 60
            )
        );
}
