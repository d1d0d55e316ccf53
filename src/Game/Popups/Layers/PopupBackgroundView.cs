namespace RibbonRoom;

public enum PopupBackgroundDarkness
{
    Default_08 = 1,
    Custom_09 = 2,
}

/// <summary>The dim background of one popup. It receives the clicks beside the popup.</summary>
public sealed class PopupBackgroundView : Component
{
    public Picture DimPicture = null!;

    public PopupBackgroundDarkness Darkness { get; set; }
    public bool IgnoresClicks { get; set; }

    public void OnClicked()
    {
        if (IgnoresClicks)
            PopupManager.PopupStack.OnIgnoredBackgroundClick();
        else
            PopupManager.PopupStack.OnBackgroundClicked();
    }

    /// <summary>Sets the alpha and stops a running fade.</summary>
    public void SetAlpha(float alpha)
    {
        Node.KillTweens();
        ActiveTweens.KillByTarget(DimPicture);
        DimPicture.Alpha = alpha;
    }

    public Tween FadeOut(float seconds, float delaySeconds = 0) => DimPicture.Fade(0, seconds).SetDelay(delaySeconds);
}
