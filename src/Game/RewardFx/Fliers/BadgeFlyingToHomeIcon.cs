namespace RibbonRoom;

/// <summary>A badge with a number that jumps onto a home icon, for example for a new level or for gems in the safe.</summary>
public sealed class BadgeFlyingToHomeIcon : Component
{
    private const float StartDistanceFromIcon = 2,
        JumpHeight = 0.9f,
        JumpSeconds = 0.32f,
        PauseBeforeJumpSeconds = 0.02f,
        ScaleAtTarget = 0.55f;

    public Label CountText = null!;

    /// <summary>Shows the sprite that the caller passes. Null if the badge's view has no such picture.</summary>
    public Picture? Image;

    public static void FlyToIcon(string viewName, Node target, string countText, Action onLanded, Sprite? picture = null)
    {
        var badge = ViewFactory.Create<BadgeFlyingToHomeIcon>(viewName, target.GetComponentInParents<ScreenSpaceRoot>()!.Node);
        badge.CountText.Text = countText;
        badge.Image?.Sprite = picture;
        // The badge starts beside the icon, on the side towards the center of the screen, because home icons are at the screen's edges.
        float offsetTowardsScreenCenter = -MathF.CopySign(StartDistanceFromIcon, target.WorldPosition.X);
        badge.Node.WorldPosition = target.WorldPosition + new Vector2(offsetTowardsScreenCenter, 0);
        badge.Node.SetScale(0);
        Tween
            .CreateSequence(badge.Node)
            .Append(AnimationPreset.GetByName("PopIn").StartAnimation(badge.Node))
            .AppendInterval(PauseBeforeJumpSeconds)
            .Append(badge.Node.Jump(target.WorldPosition, JumpHeight, jumps: 1, JumpSeconds))
            .AppendInParallel(badge.Node.ScaleTo(ScaleAtTarget, JumpSeconds).SetEase(Ease.InQuad))
            .OnComplete(() =>
            {
                PlayEffectsOnReachedTarget(target);
                onLanded();
                badge.Node.Destroy();
            });
    }

    private static void PlayEffectsOnReachedTarget(Node target)
    {
        VisualEffects.Play("HitBurst", target.WorldPosition);
        target.PunchScale(target.Scale * 0.18f, 0.35f);
        SoundEffects.Play(SoundController.Sounds.MetaCrown);
    }
}
