namespace RibbonRoom;

/// <summary>How one popup is closed.</summary>
public sealed class DismissPopupOptions
{
    public bool PlayButtonSound = true;
    public bool PreventAutoPopup;
    public bool BackButton;

    /// <summary>The next popup's dim appears without a fade, however much later it comes.</summary>
    public bool DontCloseBackground;

    public static DismissPopupOptions GetDefaultValue() => new();
}
