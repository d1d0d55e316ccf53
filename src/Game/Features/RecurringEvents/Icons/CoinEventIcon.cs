namespace RibbonRoom;

/// <summary>The icon of an event that counts coins.</summary>
public abstract class CoinEventIcon : PopupPaidIcon, IEventReceiver<SpecialTaskEvents.SpecialTaskAnimationStatusChange>
{
    /// <summary>What comes in during a story task's show is counted when that has closed.</summary>
    protected bool IsCovered { get; private set; }

    public void OnEvent(SpecialTaskEvents.SpecialTaskAnimationStatusChange e) => IsCovered = e.IsActive;

    protected override void CountUp(int points, int impact)
    {
        if (!IsCovered)
            base.CountUp(points, impact);
    }
}
