namespace RibbonRoom;

/// <summary>The player waits for an answer of the backend.</summary>
internal static class BackendWaitIndicator
{
    /// <summary>Shows that the game is waiting, and says at the place when it was in vain. Whatever happens, the input is free afterwards.</summary>
    public static async Task<bool> For(Node place, Func<Task<bool>> ask)
    {
        if (!HasLine(place))
            return false;
        using var hold = ScreenInput.Hold();
        var isDone = await ShowUntil(ask());
        if (!isDone)
            Warn(place, "key_default_error");
        return isDone;
    }

    /// <summary>Whether anybody would answer; if not, it says so at the place.</summary>
    public static bool HasLine(Node place)
    {
        if (!MasterApiController.IsConnected)
            Warn(place, MasterApiController.IsForgotten ? "key_town_movedout" : "key_no_internet");
        return MasterApiController.IsConnected;
    }

    /// <summary>Turns the heart until the answer has come. What fails counts as none, or the heart would turn for ever.</summary>
    public static async Task<T?> ShowUntil<T>(Task<T> asking)
    {
        if (!asking.IsCompleted)
            CircularLoadingPopup.Open();
        T? answer = default;
        try
        {
            answer = await asking;
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            LogManager.LogWarningToAll($"No answer: {failure}");
        }
        PopupManager.Close<CircularLoadingPopup>();
        return answer;
    }

    /// <summary>
    /// Within such a wait, for a page outside the game that she may have closed: she can leave it. What comes after that is dropped, as she
    /// plays on and expects nothing any more.
    /// </summary>
    public static async Task<T?> ForPage<T>(Task<T?> answer)
    {
        if (answer.IsCompleted)
            return await answer;
        var left = new TaskCompletionSource<T?>();
        CircularLoadingPopup.Open();
        OfferWayOut(() => left.TrySetResult(default));
        var first = await Task.WhenAny(answer, left.Task);
        OfferWayOut(null);
        return await first;

        static void OfferWayOut(Action? leave) => PopupManager.GetActivePopup<CircularLoadingPopup>()?.OfferWayOut(leave);
    }

    private static void Warn(Node place, string key)
    {
        if (place.IsAlive())
            ShopHandler.Warn(place, key);
    }
}
