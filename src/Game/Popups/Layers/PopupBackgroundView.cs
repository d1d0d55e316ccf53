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
    public Picture DimPicture = null!;

    public PopupBackgroundAlphaType AlphaType { get; set; }
    public bool IgnoresClicks { get; set; }

    public void OnClicked()
    {
        if (!IgnoresClicks)
            PopupManager.PopupService.OnBackgroundClicked();
    }

    /// <summary>Also ends a running fade.</summary>
    public void SetAlpha(float value)
    {
        Node.KillTweens();
        Tweens.Kill(DimPicture);
        DimPicture.Alpha = value;
    }

    public Tween FadeOut(float seconds, float delaySeconds = 0) => DimPicture.Fade(0, seconds).SetDelay(delaySeconds);
}
