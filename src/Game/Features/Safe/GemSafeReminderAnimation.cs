/*
 * Creates a flyer under the target's screen root, lets it appear, pause and jump onto the target,
 * and then destroys it. PlayTowards starts this without waiting for its end, while AppearAndJumpTo
 * awaits the appearance, the pause and the jump in turn. The landing effects, the rewards update
 * and the save request follow only after the jump.
 */
namespace RibbonRoom;

/// <summary>A small safe that jumps to the play button after a makeover, as a reminder.</summary>
public sealed class GemSafeReminderAnimation : Component
{
    private const float PauseBeforeJumpSeconds = 0.5f,
        JumpHeight = 1.6f,
        JumpSeconds = 0.55f,
        GemSafeScaleAtTarget = 0.4f,
        ShrunkTargetScale = 0.9f,
        TargetShrinkSeconds = 0.1f;

    public static void PlayTowards(Node target)
    {
        var flyer = ViewFactory.Create<GemSafeReminderAnimation>("SafeFlyer", target.GetComponentInParents<ScreenSpaceRoot>()!.Node);
        flyer.Node.WorldPosition = RewardFlights.HomeScreenOffsetFromBoard;
        flyer.AppearAndJumpTo(target).FireAndForget();
    }

    private async Task AppearAndJumpTo(Node target)
    {
        using var inputBlock = InputBlocker.Block(this);
        await AnimationPreset.GetByName("Arrive").StartAnimation(Node).WaitForEnd(DestroyToken);
        await Async.Delay(PauseBeforeJumpSeconds, DestroyToken);
        VisualEffects.Play("GiftBurst", Node.WorldPosition);
        // Not awaited, so the safe shrinks to 0.4 while it jumps; both last JumpSeconds.
        _ = Node.ScaleTo(GemSafeScaleAtTarget, JumpSeconds).SetEase(Ease.InQuad);
        await Node.Jump(target.WorldPosition, JumpHeight, 1, JumpSeconds).WaitForEnd(DestroyToken);

        PlayEffectsOnReachedTarget(target);
        EventRaiser.RequestRewardsAreaUpdate();
        EventRaiser.RequestPlayerDataSave();
        Node.Destroy();
    }

    private static void PlayEffectsOnReachedTarget(Node target)
    {
        SoundEffects.Play(SoundController.Sounds.ChestPlace);
        VisualEffects.Play("HitBurst", target.WorldPosition);
        // Shrinks to 0.9 in 0.1 seconds and returns in another 0.1, to a scale of 1 whatever it
        // was before.
        _ = target
            .ScaleTo(ShrunkTargetScale, TargetShrinkSeconds)
            .SetEase(Ease.OutQuad)
            .OnComplete(() => target.ScaleTo(1, TargetShrinkSeconds));
    }
}
