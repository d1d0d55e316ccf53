/*
 * Plays confetti at the node's center and grows a glow from zero scale.
 */
namespace RibbonRoom;

/// <summary>Confetti, and a glow behind a reward.</summary>
public sealed class ConfettiView : Component
{
    public Node Glow = null!;

    public void PlayConfetti() => VisualEffects.Play("ConfettiRain", Node.WorldRect.Center, Node);

    public void ShowGlow()
    {
        // Must be read before the scale is zeroed below.
        var size = Glow.Scale;
        Glow.SetActive(true);
        Glow.SetScale(0);
        Glow.ScaleTo(size, 0.5f);
    }
}
