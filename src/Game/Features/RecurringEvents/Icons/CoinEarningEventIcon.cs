namespace RibbonRoom;

/// <summary>The icon of an event whose points are the coins that the player gains.</summary>
public abstract class CoinEarningEventIcon : SelfUpdatingEventIcon, IEventReceiver<SpecialTaskEvents.SpecialTaskAnimationStartedOrEnded>
{
    /// <summary>
    /// True while the rewards of a special task are presented. Coins that the player gains during this time appear on the icon afterwards.
    /// </summary>
    protected bool IsHiddenBySpecialTask { get; private set; }

    public void OnEvent(SpecialTaskEvents.SpecialTaskAnimationStartedOrEnded e) => IsHiddenBySpecialTask = e.IsPlaying;

    protected override void AnimateProgressToPoints(int points, int hitStrength)
    {
        if (!IsHiddenBySpecialTask)
            base.AnimateProgressToPoints(points, hitStrength);
    }
}
