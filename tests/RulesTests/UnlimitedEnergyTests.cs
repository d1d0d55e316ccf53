/*
 * Checks when a period of unlimited energy ends, by moving the test clock between calls. A period
 * is extended first and then unpaused, and TryEndUnlimitedEnergy returns true only once its
 * running time is used up.
 */
namespace RulesTests;

public sealed class UnlimitedEnergyTests : RulesTestBase
{
    private const long TenMinutesMs = 600_000;

    private UnlimitedEnergyEntity Unlimited => Player.User.UnlimitedEnergyEntity;

    /// <summary>Nothing ends the first period here: the player may have been on the board of an event meanwhile.</summary>
    [Fact]
    public void ARewardAfterTheEndOfAPeriodGivesItsFullTime()
    {
        Player.ExtendUnlimitedEnergy(TenMinutesMs);
        Unlimited.TrySetPaused(false);
        PassTime(11 * 60);

        // The first period ran out a minute ago. The new one must still last from now, so 9
        // minutes are too few and 10 are enough.
        Player.ExtendUnlimitedEnergy(TenMinutesMs);
        Unlimited.TrySetPaused(false);
        PassTime(9 * 60);

        Assert.False(Player.TryEndUnlimitedEnergy());
        PassTime(60);
        Assert.True(Player.TryEndUnlimitedEnergy());
        Assert.False(Unlimited.Active);
    }

    [Fact]
    public void APausedPeriodDoesNotEnd()
    {
        Player.ExtendUnlimitedEnergy(TenMinutesMs);
        Unlimited.TrySetPaused(false);
        PassTime(9 * 60);
        Unlimited.TrySetPaused(true);
        // The pause is far longer than the minute that is left, yet that minute still remains
        // afterwards.
        PassTime(60 * 60);
        Assert.False(Player.TryEndUnlimitedEnergy());

        Unlimited.TrySetPaused(false);
        PassTime(60);
        Assert.True(Player.TryEndUnlimitedEnergy());
    }
}
