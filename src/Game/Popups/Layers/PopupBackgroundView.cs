namespace RibbonRoom;

/// <summary>How a dim counts when the alphas of a stack are chosen.</summary>
public enum PopupBackgroundAlphaType
{
    Default_08 = 1,
    Custom_09 = 2,
}

/// <summary>The dim under one popup; it catches the taps beside it.</summary>
public sealed class PopupBackgroundView : Component
{
    public Picture Image = null!;

    public PopupBackgroundAlphaType ActiveType { get; set; }
    public bool DisableClick { get; set; }

    public void OnClickPopupBackground()
    {
        if (!DisableClick)
            PopupManager.Service.TapBeside();
    }

    /// <summary>Also ends a running fade.</summary>
    public void SetImageAlpha(float value)
    {
        Node.KillTweens();
        Tweens.Kill(Image);
        Image.Alpha = value;
    }

    public Tween FadeOut(float duration, float delay = 0) => Image.Fade(0, duration).Delay(delay);
}
