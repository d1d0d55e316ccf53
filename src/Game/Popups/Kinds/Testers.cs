namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowTaskDebuggerPopup()
    {
        if (VeskClient.IsTester() && !IsPopupActive<TaskDebuggerPopup>())
            ShowNow(PopupType.TaskDebugger, () => Factory.Show<TaskDebuggerPopup>(true, popup => popup.RefreshContent()));
    }

    /// <param name="pages">The view of a <see cref="TesterPopup"/>.</param>
    public static void ShowTesterPopup(string pages, ITesterHandler testerHandler) =>
        ShowNow(PopupType.Tester, () => Factory.Show<TesterPopup>(true, popup => popup.Inject(testerHandler), template: pages));
}
