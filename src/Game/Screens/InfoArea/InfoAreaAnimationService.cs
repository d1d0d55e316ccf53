/*
 * Restarts a scale loop on each visible button and a fade loop on its child node named Glow, which
 * an active button must have.
 */
namespace RibbonRoom;

/// <summary>Draws the eye to the strip's buttons with a pulse and a glow.</summary>
public class InfoAreaAnimationService : Component
{
    public AnimationLoop ScaleAnimationLoop = null!;
    public AnimationLoop FadeAnimationLoop = null!;

    public void PlayHighlightAnimation(params ReadOnlySpan<InfoAreaButtonBaseView> buttons)
    {
        foreach (var button in buttons)
        {
            if (!button.IsActive())
                continue;
            var glow = button.Node.Find("Glow")!;
            // Completing the old tweens first puts the node in their end state, so repeated
            // highlights don't start from a half-scaled button.
            button.Node.KillTweens(complete: true);
            glow.KillTweens(complete: true);
            ScaleAnimationLoop.StartAnim(button.Node);
            FadeAnimationLoop.StartAnim(glow, spriteOrMaterial: null, glow.Get<Picture>());
        }
    }
}
