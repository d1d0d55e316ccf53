namespace VevazAzovaz.Popups;

/// <summary>How one popup is opened.</summary>
public sealed class ShowPopupOptions
{
    /// <summary>Runs before the trigger, the show record and the opening.</summary>
    public BasePopup.PopupCallback? InitializeAction;

    /// <summary>Runs once the opening has started.</summary>
    public BasePopup.PopupCallback? FinishAction;

    public bool IsOpenImmediate;
    public bool UseSoundHapticOnClick = true;
    public bool PlayShopOpenSound;
}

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
