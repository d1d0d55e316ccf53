namespace VevazAzovaz.Startup;

// Whoever closes the game while its save cannot be written hears of it once.
public sealed partial class MasterController
{
    private int _flushesAtWarning = -1;

    bool IAppListener.MayClose()
    {
        if (_flushesAtWarning == Store.FlushCount || !IsMainSceneStarted || FinishSaving() || !PopupManager.Service.HasPopupScreen)
            return true;
        _flushesAtWarning = Store.FlushCount;
        PopupManager.ShowQuitPopup();
        return false;
    }
}
