/*
 * Animates the brightness between 1 and 1.5 in 0.4 seconds, upward to show the highlight and
 * downward to hide it. Pictures that aren't alive are skipped.
 */
namespace Groundwork;

/// <summary>Briefly highlights a picture by changing its brightness.</summary>
public static class PictureHighlight
{
    public const float MaxBrightnessBoost = 0.5f;
    public const float DefaultBrightnessBoost = 0;

    public static void ShowHighlight(Picture? picture) => StartBrightnessAnimation(picture, DefaultBrightnessBoost, MaxBrightnessBoost);

    public static void HideHighlight(Picture? picture) => StartBrightnessAnimation(picture, MaxBrightnessBoost, DefaultBrightnessBoost);

    private static void StartBrightnessAnimation(Picture? picture, float from, float to)
    {
        if (!picture.IsAlive())
            return;
        var key = (picture, nameof(Picture.Brightness));
        // Ends the running animation under the same key first, otherwise two would write the
        // brightness at once.
        ActiveTweens.KillByTarget(key);
        picture.Brightness = 1 + from;
        Tween.AnimateValue(1 + from, 1 + to, 0.4f, value => picture.Brightness = value, picture.Node).SetEase(Ease.OutCubic).SetTarget(key);
    }
}
