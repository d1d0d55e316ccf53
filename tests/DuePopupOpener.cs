namespace Tests;

internal static class DuePopupOpener
{
    /// <summary>Opens the next due popup without waiting for the next frame. Returns whether there was one.</summary>
    public static bool TryOpenDuePopupImmediately()
    {
        PopupManager.RequestCheckForDuePopups();
        return PopupManager.TryOpenDuePopup();
    }
}
