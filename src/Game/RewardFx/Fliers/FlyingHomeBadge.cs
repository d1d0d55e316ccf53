namespace RibbonRoom;

/// <summary>A badge with a number that jumps onto a home icon, for example for a new level or for gems in the safe.</summary>
public sealed class FlyingHomeBadge : Component
{
    private const float StartOffset = 2,
        JumpHeight = 0.9f,
        JumpSeconds = 0.32f,
        PauseSeconds = 0.02f,
        LandingScale = 0.55f;

    public Label CountText = null!;

    /// <summary>A picture that differs each time, if the view has one.</summary>
    public Picture? Image;

    public static void FlyToIcon(string view, Node target, string text, Action callback, Sprite? picture = null)
    {
        var crown = Views.Create<FlyingHomeBadge>(view, target.GetComponentInParents<ScreenSpace>()!.Node);
        crown.CountText.Text = text;
        crown.Image?.Sprite = picture;
        // Starts on the side towards the centre of the screen, because the icons are at the edges.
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
