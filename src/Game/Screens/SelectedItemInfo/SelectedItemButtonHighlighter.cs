/*
 * Draws attention to the visible buttons among those passed in, so callers can pass all candidates
 * without checking first which ones are on offer.
 */
namespace RibbonRoom;

/// <summary>Highlights the buttons of the info area with a pulse and a glow.</summary>
public class SelectedItemButtonHighlighter : Component
{
    public AnimationPreset PulseAnimation = null!;
    public AnimationPreset GlowAnimation = null!;

    public void HighlightButtons(params ReadOnlySpan<SelectedItemActionButton> buttons)
    {
        foreach (var button in buttons)
        {
            if (!button.IsVisible())
                continue;
            var glow = button.Node.FindDescendant("Glow")!;
            // Completes running tweens first, so that a repeated highlight starts from their end
            // state instead of stacking on a half-finished pulse.
            button.Node.KillTweens(complete: true);
            glow.KillTweens(complete: true);
            PulseAnimation.StartAnimation(button.Node);
            GlowAnimation.StartAnimation(glow, fadeComponent: null, glow.GetComponent<Picture>());
        }
    }
}
