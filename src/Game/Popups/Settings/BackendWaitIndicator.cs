namespace RibbonRoom;

/// <summary>The player waits for an answer of the backend.</summary>
internal static class BackendWaitIndicator
{
    /// <summary>Shows that the game is waiting, and says at the place when it was in vain. Whatever happens, the input is free afterwards.</summary>
    public static async Task<bool> TryRunRequest(Node warningPosition, Func<Task<bool>> sendRequest)
    {
        if (!CheckConnectionOrWarn(warningPosition))
            return false;
        using var hold = ScreenInput.Block();
        var isDone = await ShowWhileWaiting(sendRequest());
        if (!isDone)
            ShowWarning(warningPosition, "key_default_error");
        return isDone;
    }

    /// <summary>Whether anybody would answer; if not, it says so at the place.</summary>
    public static bool CheckConnectionOrWarn(Node warningPosition)
    {
        if (!MasterApiController.IsConnected)
            ShowWarning(warningPosition, MasterApiController.IsAccountDeleted ? "key_town_movedout" : "key_no_internet");
        return MasterApiController.IsConnected;
    }

    /// <summary>Turns the heart until the answer has come. What fails counts as none, or the heart would turn for ever.</summary>
    public static async Task<T?> ShowWhileWaiting<T>(Task<T> request)
    {
        if (!request.IsCompleted)
            CircularLoadingPopup.Open();
        T? answer = default;
        try
        {
            answer = await request;
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            LogManager.LogWarningAlways($"The backend did not respond: {failure}");
        }
        PopupManager.Close<CircularLoadingPopup>();
        return answer;
    }

    /// <summary>
    /// Within such a wait, for a page outside the game that she may have closed: she can leave it. What comes after that is dropped, as she
    /// plays on and expects nothing any more.
    /// </summary>
    public static async Task<T?> WaitForWebPage<T>(Task<T?> response)
    {
        if (response.IsCompleted)
            return await response;
        var left = new TaskCompletionSource<T?>();
        CircularLoadingPopup.Open();
        OfferWayOut(() => left.TrySetResult(default));
        var first = await Task.WhenAny(response, left.Task);
        OfferWayOut(null);
        return await first;

        static void OfferWayOut(Action? leave) => PopupManager.FindActivePopup<CircularLoadingPopup>()?.SetCancelAction(leave);
    }

    private static void ShowWarning(Node warningPosition, string textKey)
    {
        if (warningPosition.IsAlive())
            ShopHelper.ShowWarning(warningPosition, textKey);
    }
}
