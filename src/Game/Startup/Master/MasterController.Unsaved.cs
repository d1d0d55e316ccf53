namespace VevazAzovaz.Startup;

// What the player is told of her save: once when it cannot be written as she closes the game, once when it was damaged.
public sealed partial class MasterController
{
    private bool _isSaveRescued;
    private int _flushesAtWarning = -1;

    private static bool IsTaught => ActiveTutorialStepConfig != null || TutorialController.IsHolding;

    bool IAppListener.MayClose()
    {
        if (_flushesAtWarning == Store.FlushCount || !IsMainSceneStarted || FinishSaving() || !PopupManager.Service.HasPopupScreen)
            return true;
        _flushesAtWarning = Store.FlushCount;
        PopupManager.ShowQuitPopup();
        return false;
    }

    /// <summary>At the first moment at which nothing else speaks to her.</summary>
    private async Task TellOfRescuedSave()
    {
        if (!_isSaveRescued)
            return;
        _isSaveRescued = false;
        await Async.Until(() => IsMainSceneStarted && !ScreenInput.IsBusy && !PopupManager.IsAnyPopupActive() && !IsTaught, Life);
        PopupManager.ShowRescuedSave(IsFirstSession);
    }
}
