namespace VevazAzovaz.Startup;

/// <summary>Answers the back key: closes the top popup, else leaves the board for home, else offers to quit.</summary>
public sealed class BackButtonController : BaseSubscriber,
    IEventReceiver<CanvasEvent.IsScreenInputBlocked>, IEventReceiver<CanvasEvent.ProcessBackClick>
{
    private bool _isInputDisabled;

    public void OnEvent(CanvasEvent.IsScreenInputBlocked e) => _isInputDisabled = e.isBlocked;

    public void OnEvent(CanvasEvent.ProcessBackClick e)
    {
        var scene = SceneController.Instance!;
        if (_isInputDisabled || e.IsEventActive != scene.BoardController.IsEventBoard || ActiveTutorialStepConfig != null) return;

        if (PopupManager.IsAnyPopupActive()) PopupManager.DismissPopupBackButton();
        else if (e.IsMeta) PopupManager.ShowQuitPopup();
        else scene.ScreenNavigator.OpenMetaScreen(true);
    }
}
