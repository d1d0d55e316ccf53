/*
 * Checks when a bubbled item expires and how pauses move that moment. The constructor starts a
 * countdown of 60 seconds on `_item`, and most tests pause it, let time pass and then measure the
 * remaining lifetime with `AssertExpiresAfter`. The countdown keeps its state in the item, so
 * tests can also edit or read the item directly.
 */
namespace RulesTests;

public sealed class BubbleCountdownTests : RulesTestBase
{
    private const int LifetimeSeconds = 60;
    private const int PauseSeconds = 1000;

    private readonly ItemEntity _item = new() { IsBubbled = true };
    private readonly BubbleCountdown _countdown;

    public BubbleCountdownTests()
    {
        _countdown = new(_item);
        _countdown.Restart(LifetimeSeconds);
    }

    /// <summary>
    /// Tests the exact boundary: the item is still there one second before the end and has expired
    /// at the end.
    /// </summary>
    private void AssertExpiresAfter(int seconds)
    {
        PassTime(seconds - 1);
        Assert.False(_countdown.HasExpired());
        PassTime(1);
        Assert.True(_countdown.HasExpired());
    }

    [Fact]
    public void AnItemDisappearsAtTheEndOfItsBubblesLifetime() => AssertExpiresAfter(LifetimeSeconds);

    [Fact]
    public void APauseExtendsTheLifetimeOnce()
    {
        _countdown.Pause();
        PassTime(PauseSeconds);
        // Pauses are given in milliseconds. The first call uses up the pause, so the second must
        // not add another 1000 seconds.
        Assert.True(_countdown.TryResume(PauseSeconds * 1000));
        Assert.False(_countdown.TryResume(PauseSeconds * 1000));
        AssertExpiresAfter(LifetimeSeconds);
    }

    [Fact]
    public void ChoosingTheTargetOfABoosterPausesTheCountdown()
    {
        _countdown.PauseWhileBoosterTargeting(isTargeting: true);
        Device.AdvanceVirtualTime(PauseSeconds);
        Assert.True(_countdown.PauseWhileBoosterTargeting(isTargeting: false));
        AssertExpiresAfter(LifetimeSeconds);
    }

    [Fact]
    public void APauseSavedByAnOlderVersionExtendsTheLifetimeOnce()
    {
        // No resume call follows: the saved 1000 seconds are added to the 60, so the item expires
        // after 1060.
        _item.ShopRemainingChargingTick = PauseSeconds * 1000;
        AssertExpiresAfter(LifetimeSeconds + PauseSeconds);
    }

    [Fact]
    public void ItemsWithoutBubbleHaveNoCountdown()
    {
        _item.IsBubbled = false;
        var endBefore = _item.BubbleFinishAtTick;
        _countdown.Pause();
        Assert.False(_countdown.TryResume(PauseSeconds * 1000));
        Assert.False(_countdown.PauseWhileBoosterTargeting(isTargeting: true));
        Assert.False(_countdown.PauseWhileBoosterTargeting(isTargeting: false));
        Assert.Equal(endBefore, _item.BubbleFinishAtTick);
    }
}
