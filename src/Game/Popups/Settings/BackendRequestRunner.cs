namespace RibbonRoom;

internal static class BackendRequestRunner
{
    /// <summary>Sends a request and blocks the input until it ends. Shows a warning at the given node if it fails.</summary>
    public static async Task<bool> TryRunRequest(Node nodeForWarning, Func<Task<bool>> sendRequest)
    {
        if (!CheckConnectionOrWarn(nodeForWarning))
            return false;
        using var inputBlock = InputBlocker.Block();
        var isDone = await ShowSpinnerDuringRequest(sendRequest());
        if (!isDone)
            ShowWarning(nodeForWarning, "key_default_error");
        return isDone;
    }

    /// <summary>Returns true if the backend is reachable, and otherwise shows a warning at the given node.</summary>
    public static bool CheckConnectionOrWarn(Node nodeForWarning)
    {
        if (!BackendClient.IsConnected)
            ShowWarning(nodeForWarning, BackendClient.IsAccountDeleted ? "key_town_movedout" : "key_no_internet");
        return BackendClient.IsConnected;
    }

    /// <summary>
    /// Shows a spinner until the request has ended, and returns its result. If the request fails, returns the default value.
    /// </summary>
    public static async Task<T?> ShowSpinnerDuringRequest<T>(Task<T> request)
    {
        if (!request.IsCompleted)
            CircularLoadingPopup.Open();
        T? response = default;
        try
        {
            response = await request;
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            LogManager.LogWarningAlways($"The backend did not respond: {failure}");
        }
        PopupManager.Close<CircularLoadingPopup>();
        return response;
    }

    /// <summary>
    /// Shows a spinner while the player does something on a web page, and returns the response. If the player cancels, returns the default
    /// value and ignores a later response. The spinner stays open for the next request.
    /// </summary>
    public static async Task<T?> WaitForPlayerOnWebPageAndKeepSpinner<T>(Task<T?> response)
    {
        if (response.IsCompleted)
            return await response;
        var cancellation = new TaskCompletionSource<T?>();
        CircularLoadingPopup.Open();
        SetCancelAction(() => cancellation.TrySetResult(default));
        var firstFinished = await Task.WhenAny(response, cancellation.Task);
        SetCancelAction(null);
        return await firstFinished;

        static void SetCancelAction(Action? cancel) => PopupManager.FindActivePopup<CircularLoadingPopup>()?.SetCancelAction(cancel);
    }

    private static void ShowWarning(Node nodeForWarning, string textKey)
    {
        if (nodeForWarning.IsAlive())
            ShopHelper.ShowWarningAtNode(nodeForWarning, textKey);
    }
}
