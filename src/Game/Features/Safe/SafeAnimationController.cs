/*
 * Sends a flyer from a fixed start position to the target and destroys it after landing. Send
 * creates it under the target's screen and does not wait; Animate holds input until the whole
 * sequence is over.
 */
namespace RibbonRoom;

/// <summary>A little safe that hops over to the play button when a makeover is done: there is more to save up for.</summary>
public sealed class SafeAnimationController : Component
{
    private const float AdmireSeconds = 0.5f,
        JumpHeight = 1.6f,
        JumpSeconds = 0.55f,
        LandingScale = 0.4f,
        PressedScale = 0.9f,
        PressSeconds = 0.1f;

    public static void Send(Node target)
    {
        var flyer = Views.Create<SafeAnimationController>("SafeFlyer", target.GetInParents<ScreenSpace>()!.Node);
        flyer.Node.WorldPosition = RewardFlights.MetaScreenOffsetY;
        flyer.Animate(target).Forget();
    }

    private async Task Animate(Node target)
    {
        using var hold = ScreenInput.Hold(this);
        await AnimationLoop.Named("Arrive").StartAnim(Node).Wait(Life);
        await Async.Delay(AdmireSeconds, Life);
        Effects.Play("GiftBurst", Node.WorldPosition);
        // Runs alongside the jump and lasts as long, so the safe reaches 0.4 as it lands.
        _ = Node.ScaleTo(LandingScale, JumpSeconds).With(Ease.InQuad);
        await Node.Jump(target.WorldPosition, JumpHeight, 1, JumpSeconds).Wait(Life);

        SoundRaiser.Raise(SoundController.Sounds.ChestPlace);
        Effects.Play("HitBurst", target.WorldPosition);
        // The target is pressed to 0.9 and released to 1; this is not awaited, so the update and
        // save requests below do not wait for it.
        _ = target.ScaleTo(PressedScale, PressSeconds).With(Ease.OutQuad).OnComplete(() => target.ScaleTo(1, PressSeconds));
        EventBusRaiser.RewardAreaUIUpdate();
        EventBusRaiser.SaveBoard();
        Node.Destroy();
    }
}
