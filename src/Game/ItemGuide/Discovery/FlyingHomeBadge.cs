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

    public static void Create(string view, Node target, string text, Action callback, Sprite? picture = null)
    {
        var crown = Views.Create<FlyingHomeBadge>(view, target.GetInParents<ScreenSpace>()!.Node);
        crown.CountText.Text = text;
        crown.Image?.Sprite = picture;
        // It comes from the middle of the screen, for the icons stand at its edges.
        crown.Node.WorldPosition = target.WorldPosition - new Vector2(MathF.CopySign(StartOffset, target.WorldPosition.X), 0);
        crown.Node.SetScale(0);
        Tween
            .Sequence(crown.Node)
            .Append(AnimationLoop.Named("PopIn").StartAnim(crown.Node))
            .AppendInterval(PauseSeconds)
            .Append(crown.Node.Jump(target.WorldPosition, JumpHeight, 1, JumpSeconds))
            .Join(crown.Node.ScaleTo(LandingScale, JumpSeconds).With(Ease.InQuad))
            .OnComplete(() =>
            {
                Effects.Play("HitBurst", target.WorldPosition);
                target.PunchScale(target.Scale * 0.18f, 0.35f);
                SoundRaiser.Raise(SoundController.Sounds.MetaCrown);
                callback();
                crown.Node.Destroy();
            });
    }
}
