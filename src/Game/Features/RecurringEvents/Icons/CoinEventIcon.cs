namespace RibbonRoom;

/// <summary>The icon of an event that counts coins.</summary>
public abstract class CoinEventIcon : SelfUpdatingEventIcon, IEventReceiver<SpecialTaskEvents.SpecialTaskAnimationToggled>
{
    /// <summary>True during the animation of a special task. Coins gained during the animation are shown after it.</summary>
    protected bool IsHiddenBySpecialTask { get; private set; }

    public void OnEvent(SpecialTaskEvents.SpecialTaskAnimationToggled e) => IsHiddenBySpecialTask = e.IsPlaying;

    protected override void PlayPointsAnimation(int points, int hitStrength)
    {
        if (!IsHiddenBySpecialTask)
            base.PlayPointsAnimation(points, hitStrength);
    }
}
