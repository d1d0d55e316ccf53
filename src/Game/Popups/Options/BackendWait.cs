namespace VevazAzovaz.Popups;

/// <summary>The player waits for an answer of the backend.</summary>
internal static class BackendWait
{
    /// <summary>Shows that the game is waiting, and says at the place when it was in vain. Whatever happens, the input is free afterwards.</summary>
    public static async Task<bool> For(Node place, Func<Task<bool>> ask)
    {
        if (!MasterApiController.IsConnected)
        {
            Warn(place, MasterApiController.IsForgotten ? "key_town_movedout" : "key_no_internet");
            return false;
        }
        using var hold = ScreenInput.Hold();
        var asking = ask();
        if (!asking.IsCompleted)
            PopupManager.ShowCircularLoadingPopup(false);
        var isDone = await asking;
        PopupManager.DismissCircularLoadingPopup();
        if (!isDone)
            Warn(place, "key_default_error");
        return isDone;
    }

    private static void Warn(Node place, string key)
    {
        if (place.IsAlive())
            ShopHandler.Warn(place, key);
    }
}
