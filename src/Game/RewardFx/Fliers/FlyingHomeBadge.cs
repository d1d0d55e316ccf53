namespace RibbonRoom;

/// <summary>Something with a number that leaps into an icon at home: a new level's badge, gems for the safe, or what an event's offer sold.</summary>
public sealed class FlyingHomeBadge : Component
{
    private const float StartOffset = 2,
        JumpHeight = 0.9f,
        JumpSeconds = 0.32f,
        PauseSeconds = 0.02f,
        LandingScale = 0.55f;

    public Label CountText = null!;

    /// <summary>For what looks different each time.</summary>
    public Picture? Image;

    public static void FlyToIcon(string view, Node target, string text, Action callback, Sprite? picture = null)
    {
        var crown = Views.Create<FlyingHomeBadge>(view, target.GetComponentInParents<ScreenSpace>()!.Node);
        crown.CountText.Text = text;
        crown.Image?.Sprite = picture;
        // It comes from the middle of the screen, for the icons stand at its edges.
        crown.Node.WorldPosition = target.WorldPosition - new Vector2(MathF.CopySign(StartOffset, target.WorldPosition.X), 0);
        crown.Node.SetScale(0);
        Tween
            .CreateSequence(crown.Node)
            .Append(AnimationLoop.Named("PopIn").StartAnimation(crown.Node))
            .AppendInterval(PauseSeconds)
            .Append(crown.Node.Jump(target.WorldPosition, JumpHeight, 1, JumpSeconds))
            .Join(crown.Node.ScaleTo(LandingScale, JumpSeconds).SetEase(Ease.InQuad))
            .OnComplete(() =>
            {
                Effects.Play("HitBurst", target.WorldPosition);
                target.PunchScale(target.Scale * 0.18f, 0.35f);
                SoundEffects.Play(SoundController.Sounds.MetaCrown);
                callback();
                crown.Node.Destroy();
            });
    }
}
