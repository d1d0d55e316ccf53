namespace Tests;

internal static class DuePopups
{
    /// <summary>Opens the next due popup at once instead of in the next frame. Returns whether there was one.</summary>
    public static bool TryOpenNext()
    {
        PopupManager.RequestCheckForDuePopups();
        return PopupManager.TryOpenDuePopup();
    }
}
