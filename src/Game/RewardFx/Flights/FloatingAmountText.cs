/*
 * Creates a short-lived label at a world position, plays its rise animation after a delay and
 * destroys it when the animation completes, so callers keep no reference.
 */
namespace RibbonRoom;

/// <summary>An amount that rises and fades above the flying pieces of a currency.</summary>
public sealed class FloatingAmountText : Component
{
    public Label AmountText = null!;
    public AnimationPreset RiseAnimation = null!;

    public static void Show(Node parent, int amount, Vector2 worldPosition, float delaySeconds)
    {
        var floating = ViewFactory.Create<FloatingAmountText>(nameof(FloatingAmountText), parent);
        floating.Node.WorldPosition = worldPosition;
        floating.AmountText.Text = $"+{NumberFormatter.Format(amount)}";
        // Zero scale keeps the text out of sight while the delay runs.
        floating.Node.SetScale(0);
        floating.RiseAnimation.StartAnimation(floating.Node, floating.AmountText).SetDelay(delaySeconds).OnComplete(floating.Node.Destroy);
    }
}
