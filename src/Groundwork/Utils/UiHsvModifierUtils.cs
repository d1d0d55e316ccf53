/*
 * Raises a picture's brightness from 1 to 1.5, or lowers it again, through one shared animation
 * that does nothing if the picture isn't alive.
 */
namespace Groundwork;

/// <summary>The highlight flash of a picture.</summary>
public static class UiHsvModifierUtils
{
    public const float ModifierMaxValue = 0.5f;
    public const float ModifierDefaultValue = 0;

    public static void EnableUiHsvModifierWithAnimation(Picture? picture) => Shift(picture, ModifierDefaultValue, ModifierMaxValue);

    public static void DisableUiHsvModifierWithAnimation(Picture? picture) => Shift(picture, ModifierMaxValue, ModifierDefaultValue);

    private static void Shift(Picture? picture, float from, float to)
    {
        if (!picture.IsAlive())
            return;
        var key = (picture, nameof(Picture.Brightness));
        Tweens.Kill(key);
        // Each animation begins at its fixed start value, even if the previous one was stopped
        // halfway.
        picture.Brightness = 1 + from;
        Tween.Value(1 + from, 1 + to, 0.4f, value => picture.Brightness = value, picture.Node).With(Ease.OutCubic).KnownBy(key);
    }
}
