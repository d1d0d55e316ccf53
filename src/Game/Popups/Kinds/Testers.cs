namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowTaskDebuggerPopup()
    {
        if (App.IsDeveloper && !IsPopupActive<TaskDebuggerPopup>())
            ShowNow(PopupType.TaskDebugger, () => Factory.Show<TaskDebuggerPopup>(true, popup => popup.RefreshContent()));
    }
}
