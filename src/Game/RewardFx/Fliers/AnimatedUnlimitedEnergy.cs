namespace VevazAzovaz.RewardFx;

/// <summary>Unlimited energy on its way to the energy counter, with its duration in whole minutes or hours.</summary>
public sealed class AnimatedUnlimitedEnergy : Flier
{
    private const long MinuteMs = 60_000,
        HourMs = 60 * MinuteMs;

    public AnimationLoop ShopItemArrivalLoop = null!;
    public AnimationLoop LingerLoop = null!;
    public AnimationLoop ShopItemMetaLoop = null!;

    /// <param name="duration">Milliseconds.</param>
    public void Animate(Node targetUi, long duration, float delay)
    {
        var (unit, key) = duration < HourMs ? (MinuteMs, "key_minutes_m") : (HourMs, "key_hours_h");
        Show(RewardFace.UnlimitedEnergy(0) with { Caption = duration / unit + Localizer.Text(key) });
        Launch(
            async () =>
            {
                await Present(ShopItemArrivalLoop, LingerLoop, delay + 0.2f);
                await FlyTo(targetUi, ShopItemMetaLoop);
            },
            () =>
            {
                Burst();
                if (targetUi.IsAlive())
                    AnimationHelper.AnimateTarget(targetUi, true);
                EventBus<MetaEvent.UnlimitedEnergyAnimationFinished>.Raise(new());
            }
        );
    }
}
