namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowTaskDebuggerPopup()
    {
        if (VeskClient.IsTester() && !IsPopupActive<TaskDebuggerPopup>())
            ShowNow(PopupType.TaskDebugger, () => Factory.Show<TaskDebuggerPopup>(true, popup => popup.RefreshContent()));
    }
}
