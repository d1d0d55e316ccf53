/*
 * Tweens a picture's Brightness between 1 and 1.5, up to enable the highlight and down to disable
 * it. Both directions go through Shift, which ignores a picture that is null or gone.
 */
namespace VevazAzovaz.Ui;

/// <summary>The highlight flash of a picture.</summary>
public static class UiHsvModifierUtils
{
    public const float ModifierMaxValue = 0.5f;
    public const float ModifierDefaultValue = 0;

    public static void EnableUiHsvModifierWithAnimation(Picture? picture, float time = 0.4f, Ease ease = Ease.OutCubic) =>
        Shift(picture, ModifierDefaultValue, ModifierMaxValue, time, ease);

    public static void DisableUiHsvModifierWithAnimation(Picture? picture, float time = 0.4f, Ease ease = Ease.OutCubic) =>
        Shift(picture, ModifierMaxValue, ModifierDefaultValue, time, ease);

    private static void Shift(Picture? picture, float from, float to, float time, Ease ease)
    {
        if (!picture.IsAlive())
            return;
        var key = (picture, nameof(Picture.Brightness));
        // Both directions share this key, so a new flash ends the old one rather than competing
        // for Brightness.
        Tweens.Kill(key);
        // Jumps to the start value first, even if the killed tween had stopped halfway.
        picture.Brightness = 1 + from;
        Tween.Value(1 + from, 1 + to, time, value => picture.Brightness = value, picture.Node).With(ease).KnownBy(key);
    }
}
